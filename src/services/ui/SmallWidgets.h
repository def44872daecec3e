// Small parts that a screen's content places and binds by itself.
#pragma once

#include "engine/Animator.h"
#include "engine/Material.h"
#include "engine/Routine.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/Widgets.h"

// Copies what a clip animates into the material of its image.
class UIAnimCtrl : public engine::Component {
 public:
  bool enableColor = false, enableOffset = false;
  engine::Color animColor;
  engine::Vector2 animOffset;
  void Update() override;
  void OnDestroy() override;

 private:
  engine::Ref<engine::Material> own_;  // for an image without one
  engine::Color myColor;
  engine::Vector2 myOffset;  // as written last
};

// Shows the next of three objects with each click.
class UIChange : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> joy1, joy2, joy3;
  void onClick();

 private:
  int i = 1;
};

// Counts down with each jump, and plays an animation when none is left. The race HUD has one on its own object.
class AnimatorManager : public engine::Component {
 public:
  float turnSpeed = 3;
  engine::Ref<engine::Text> itemCountText;
  engine::Ref<engine::Animator> itemCountAnimator;
  int itemCount = 3;
  void Start() override;
  void onJump();
};

// A button with an event of its own in place of the usual one.
class TouchButton : public engine::Button {
 public:
  using ButtonDownEvent = engine::UiEvent<>;
  ButtonDownEvent onButtonDown;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
};

// A stick for the left half of the screen; on its knob.
class Joystick : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> joyStick, bkg, up, down;
  float move_range = 50;
  engine::Vector2 cur_dir;
  float MaxSendMessageTimer = 0.1f;  // seconds between two directions

  void Start() override;
  void Update() override;

 private:
  void ShowTouched(bool touched);
  void Release();
  engine::Vector3 origin_pos;
  float mCurTimer = 0;
  int down_touch_id = engine::PointerEvent::kNone;
};

// One step of a tween that changes a size several times.
struct ScaleUnit {
  engine::Vector3 To;
  float Time = 0;  // seconds
  engine::Ease EaseMode = engine::Ease::Linear;
  float DelayTime = 0;
  int Loop = 0;
};

// On a chat message with pictures: has it laid out again once their sizes are known.
class ImgLateUpdate : public engine::Component {
 public:
  enum class RefreshState { wait, refresh, done };
  RefreshState refreshStatus = RefreshState::wait;
  void NoOneFrameLate();
  void Start() override;

 private:
  engine::Routine ShowLayout();
};

// Has nothing to do: texts notice by themselves when their font's texture is made anew. Scenes still place it, one at
// most.
class FontTextureRebuild : public engine::Component {
 public:
  void Awake() override;

 private:
  static inline engine::Ref<FontTextureRebuild> m_Instance;
};

// Pictures by their numbers.
struct SpriteData : engine::Component {
  using Sprites = std::vector<engine::Ref<engine::Sprite>>;
  Sprites kartTexture, wheelTexture, charTexture;
  engine::Sprite* GetKartImage(int i) const { return At(kartTexture, i); }
  engine::Sprite* GetWheelImage(int i) const { return At(wheelTexture, i); }
  engine::Sprite* GetCharImage(int i) const { return At(charTexture, i); }

 private:
  static engine::Sprite* At(const Sprites& sprites, int i);
};

struct ToggleGroupExtension {
  // The toggle of the group that is on.
  static engine::Toggle* GetActive(engine::ToggleGroup* group);
  static void SetActiveToggle(engine::ToggleGroup* group, engine::Toggle* obj);
};
