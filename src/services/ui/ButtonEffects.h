// What a button shows while it is pressed.
#pragma once

#include <memory>

#include "engine/Records.h"
#include "engine/Tween.h"
#include "ui/GraphicColors.h"

enum class ButtonEffectType { Scale, Brightness };

struct ButtonEffect {
  struct Unit {
    ButtonEffectType EffectType;
    float From, To, Duration, Delay;
  };
  engine::Records<Unit> PointerDownEffect, PointerUpEffect;
};

// Effects by number, written by the scripts for all buttons. They outlive a restart, so scripts clear them first.
struct ButtonEffectMgr {
  static void Add(int id, bool isDown, ButtonEffectType type, float from, float to, float duration, float delay);
  static std::shared_ptr<ButtonEffect> Get(int id);
  static void Clear();
};

class IBtnEffect {
 public:
  virtual ~IBtnEffect() = default;
  virtual void PlayDown() = 0;
  virtual void PlayUp() = 0;
  // Before every press: at rest at once. What is at rest stays as others have changed it since.
  virtual void Reset() = 0;
};

// Grows, shrinks and changes its brightness.
class BtnGradualEffect : public IBtnEffect {
 public:
  BtnGradualEffect(engine::SceneObject& go, int id, bool effectChild);
  ~BtnGradualEffect() override;
  void PlayDown() override;
  void PlayUp() override;
  void Reset() override;
  // Red, green and blue of the colour; its alpha stays.
  static void DoBrightness(engine::Graphic& graphic, engine::Color color, float brightness);

 private:
  void Play(const engine::Records<ButtonEffect::Unit>& units, float start);
  bool IsAtRest() const;
  engine::Ref<engine::SceneObject> effectObj;
  int effectTypeID;
  bool effectChild;
  engine::Vector3 scaleCache;
  GraphicColors colorCache;
  std::shared_ptr<engine::Sequence> sequence;
  float length_ = 0;                  // of the sequence, in seconds
  float scale_ = 1, brightness_ = 1;  // at its end
  bool isDown_ = false;
};

// Another picture.
class BtnImgReplaceEffect : public IBtnEffect {
 public:
  BtnImgReplaceEffect(engine::SceneObject& go, engine::Sprite* sprite);
  void PlayDown() override;
  void PlayUp() override;
  void Reset() override { PlayUp(); }

 private:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Sprite> spriteReplace, spriteCache;
};

// Something appears or disappears.
class BtnObjActiveEffect : public IBtnEffect {
 public:
  BtnObjActiveEffect(engine::SceneObject& go, bool active);
  void PlayDown() override;
  void PlayUp() override;
  void Reset() override;

 private:
  engine::Ref<engine::SceneObject> obj;
  bool isActiveOnDown, activeCache, isDown_ = false;
};
