// The interface: canvases, and the graphics on them. Drawing order is the tree's order, later siblings on top.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Camera.h"
#include "engine/Graphics.h"
#include "engine/PointerEvents.h"
#include "engine/SceneObject.h"

namespace engine {

struct CanvasDrawing;

// Root of an interface. Without a camera one world unit is one pixel, and the origin is the bottom left of the screen.
// With a camera it fills what that camera sees, and the camera decides when it is drawn.
class Canvas : public Component {
 public:
  int sortOrder = 0;
  Ref<Camera> camera;
  Vector2 referenceResolution{1920, 1080};
  float match = 1;       // 0: the width fits, 1: the height
  float leastWidth = 0;  // in its own units; a narrower screen makes everything smaller
  // All of the reference fits, whatever the screen's shape; on an upright screen it stands upright too.
  bool fitsWhole = false;
  float planeDistance = 100;  // before the camera
  bool takesTouches = true;

  void OnEnable() override;
  void OnDisable() override;
  void Start() override;
  Vector2 PixelSize() const;  // of the screen, or of what its camera draws into
  float ScaleFactor() const;  // pixels for one unit of the canvas
  // Brings size and place in line with the screen.
  void Fit();
  // Makes room for everything on it, hidden graphics too, and draws the letters of its texts and all digits: what is
  // shown later for the first time asks for no memory.
  void Prepare();

  // A canvas inside another one is drawn and touched as a part of that.
  bool IsNested() const;

  static const std::vector<Canvas*>& All();  // by sort order
  static Canvas* Of(const SceneObject* object);
  // The frame's step between the last update and drawing: layout and texts.
  static void UpdateAll();
  // Those that a camera shows, when it is its turn; and those without a camera, on top of everything.
  static void DrawFor(const Camera& camera);
  static void DrawOverlays();

 private:
  void Draw();
  std::shared_ptr<CanvasDrawing> drawing_;
};

// Alpha for a subtree, and whether it can be touched.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;
  bool blocksRaycasts = true;
  CanvasGroup() { uiRole = UiRole::Group; }
};

// Clips what lies below it, for the eye and the finger.
class RectMask : public Component {
 public:
  RectMask() { uiRole = UiRole::Mask; }
};

// Anything drawn. A graphic is hit when it is shown, enabled, marked touchable and inside of its masks; whether it is
// transparent plays no part.
class Graphic : public Component {
 public:
  Color color;
  bool raycastTarget = true;
  float rendererAlpha = 1;  // beside colour and groups; 0 hides it without leaving the layout
  // Its colour, and scale and offset of its picture; its shader may glow. None: as the graphic is.
  Ref<Material> material;
  Graphic() { uiRole = UiRole::Graphic; }

  // The graphic's quads in local coordinates, four vertices each in ring order.
  virtual void OnPopulateMesh(std::vector<UiVertex>& quads) = 0;
  virtual Texture* MainTexture() const { return nullptr; }
  virtual bool IsText() const { return false; }
  virtual Vector2 PreferredSize() { return {}; }

  void SetAllDirty() { version_ = ++lastVersion_; }
  // Another one whenever the quads may be others; also notices fields that content and scripts wrote directly.
  virtual uint32_t MeshVersion() { return version_; }
  static uint32_t LastVersion() { return lastVersion_; }
  void OnEnable() override { SetAllDirty(); }
  Canvas* GetCanvas() const { return Canvas::Of(&Owner()); }
  Rect PixelAdjustedRect() const;

 protected:
  uint32_t version_ = 1;

 private:
  friend struct CanvasDrawing;
  // Counts for all graphics: one that is made in another's place is never taken for it.
  static inline uint32_t lastVersion_ = 1;
  // Its quads as it made them last, and what they hold for.
  struct Made {
    uint32_t version = 0;
    Rect rect;
    float scale = 0;
    bool operator==(const Made&) const = default;
  };
  Made made_;
  std::vector<UiVertex> quads_;
};

enum class FillMethod { None, Horizontal, Vertical, Radial };

class Image : public Graphic {
 public:
  Ref<Sprite> sprite;  // without one it is a plain rectangle
  bool sliced = true;  // stretches only what lies inside the sprite's border
  bool preserveAspect = false;
  FillMethod fillMethod = FillMethod::None;
  float fillAmount = 1;

  void SetSprite(Sprite* value);
  void SetFillAmount(float value);
  void SetNativeSize();
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  uint32_t MeshVersion() override;
  Texture* MainTexture() const override { return sprite ? sprite->texture.Get() : nullptr; }
  Vector2 PreferredSize() override;

 private:
  struct Drawn {
    const void* sprite;
    bool sliced, preserveAspect;
    FillMethod fillMethod;
    float fillAmount;
    bool operator==(const Drawn&) const = default;
  };
  Drawn drawn_{};
};

class RawImage : public Graphic {
 public:
  Ref<Texture> texture;
  Rect uvRect{0, 0, 1, 1};
  bool covers = false;  // keeps the picture's shape and cuts off what is too much, instead of stretching it
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  uint32_t MeshVersion() override;
  Texture* MainTexture() const override { return texture; }
  Vector2 PreferredSize() override;

 private:
  Rect drawn_;
};

// Can be touched and is not seen.
class TouchArea : public Graphic {
 public:
  void OnPopulateMesh(std::vector<UiVertex>&) override {}
};

// What content binds to an event: an operation of a component, with a fixed argument or the event's own ones.
struct UiCallback {
  Ref<SceneObject> target;
  std::string operation;  // "Component.Operation"
  Value argument;
  void Repoint();
  void Call(Arguments arguments) const;
};
template <>
struct ValueTraits<UiCallback> {
  static const char* Name() { return "callback"; }
  static Value To(const UiCallback& value);
  static Fit Fits(const Value& value) { return value["call"].IsNone() ? NoFit : GoodFit; }
  static UiCallback From(const Value& value);
};

// An event that content, code and scripts listen to; those of the content come first.
template <class... Args>
struct UiEvent {
  std::vector<UiCallback> callbacks;
  Event<Args...> event;
  void Raise(Args... args) {
    const Value values[] = {ValueTraits<std::decay_t<Args>>::To(args)..., Value()};
    for (size_t i = 0; i < callbacks.size(); ++i) callbacks[i].Call({values, sizeof...(Args)});
    event.Raise(args...);
  }
  void Repoint() {
    for (UiCallback& callback : callbacks) callback.Repoint();
  }
};
// Content writes an event as one callback or a list of them.
template <class... Args>
struct ValueTraits<UiEvent<Args...>> {
  using E = UiEvent<Args...>;
  static const char* Name() { return "callbacks"; }
  static const TypeInfo* Type() { return &TypeOf<E>(); }
  static E* Find(const Value& value) {
    auto* record = value.If<Record>();
    return record && record->type == Type() ? static_cast<E*>(record->Get()) : nullptr;
  }
  static Value To(const E& value) { return ValueTraits<std::vector<UiCallback>>::To(value.callbacks); }
  static Fit Fits(const Value& value) { return Find(value) || value.IsNone() || value.Count() > 0 ? GoodFit : NoFit; }
  static E From(const Value& value) {
    E made;
    if (E* same = Find(value)) return *same;
    if (!value["call"].IsNone())
      made.callbacks.push_back(ValueTraits<UiCallback>::From(value));
    else
      made.callbacks = ValueTraits<std::vector<UiCallback>>::From(value);
    return made;
  }
};

namespace ui {

// Through a camera, or none for canvases without one. False when the rectangle's plane is not met; the point is then
// (0, 0).
bool ScreenPointToLocal(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector2& local);
bool ScreenPointToWorld(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector3& world);
bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen, const Camera* camera);
Vector2 WorldToScreen(const Camera* camera, Vector3 world);

}  // namespace ui

void DescribeUi();

}  // namespace engine
