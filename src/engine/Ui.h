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

// The root of an interface. Without a camera, one world unit is one pixel, counted from the bottom left of the screen.
// With a camera, the canvas fills the camera's view and is drawn when the camera draws.
class Canvas : public Component {
 public:
  int sortOrder = 0;
  Ref<Camera> camera;
  Vector2 referenceResolution{1920, 1080};
  float match = 1;       // 0: the width fits, 1: the height
  float leastWidth = 0;  // in canvas units; on a narrower screen everything gets smaller
  // Fits the whole reference resolution into any screen. On an upright screen, width and height are swapped.
  bool fitsWhole = false;
  float planeDistance = 100;  // distance from the camera
  bool takesTouches = true;

  void OnEnable() override;
  void OnDisable() override;
  void Start() override;
  Vector2 PixelSize() const;  // of the screen, or of the camera's target
  float ScaleFactor() const;  // pixels for one unit of the canvas
  // Adapts size and position to the screen.
  void Fit();
  // Reserves memory for everything on the canvas, hidden graphics included, and draws the letters of its texts and all
  // digits in advance, so that showing them later allocates nothing.
  void Prepare();

  // A canvas inside another one is drawn and touched as part of the outer one.
  bool IsNested() const;

  static const std::vector<Canvas*>& All();  // by sort order
  static Canvas* Of(const SceneObject* object);
  // The frame's step between the last update and drawing: updates layouts and texts.
  static void UpdateAll();
  // DrawFor draws the canvases of a camera, when that camera draws; DrawOverlays draws those without a camera, on top
  // of all.
  static void DrawFor(const Camera& camera);
  static void DrawOverlays();

 private:
  void Draw();
  std::shared_ptr<CanvasDrawing> drawing_;
};

// Sets transparency for everything below it, and whether that can be touched.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;
  bool blocksRaycasts = true;
  CanvasGroup() { uiRole = UiRole::Group; }
};

// Clips everything below it, both for drawing and for touches.
class RectMask : public Component {
 public:
  RectMask() { uiRole = UiRole::Mask; }
};

// Base of everything drawn in the interface. Touches hit a graphic when it is shown, enabled, marked as raycastTarget
// and inside its masks, even where it is transparent.
class Graphic : public Component {
 public:
  Color color;
  bool raycastTarget = true;
  float rendererAlpha = 1;  // multiplies the alpha; 0 hides the graphic but keeps its place in layouts
  // Optional. Adds its colour and the scale and offset of its texture; an additive shader makes the graphic glow.
  Ref<Material> material;
  Graphic() { uiRole = UiRole::Graphic; }

  // The graphic's quads in local coordinates, four vertices each in ring order.
  virtual void OnPopulateMesh(std::vector<UiVertex>& quads) = 0;
  virtual Texture* MainTexture() const { return nullptr; }
  virtual bool IsText() const { return false; }
  virtual Vector2 PreferredSize() { return {}; }

  void SetAllDirty() { version_ = ++lastVersion_; }
  // Changes whenever the quads may have changed, also when content or scripts wrote to a field directly.
  virtual uint32_t MeshVersion() { return version_; }
  static uint32_t LastVersion() { return lastVersion_; }
  void OnEnable() override { SetAllDirty(); }
  Canvas* GetCanvas() const { return Canvas::Of(&Owner()); }
  Rect PixelAdjustedRect() const;

 protected:
  uint32_t version_ = 1;

 private:
  friend struct CanvasDrawing;
  // Shared by all graphics, so that a new graphic at a freed one's address never has the same version.
  static inline uint32_t lastVersion_ = 1;
  // The version, rectangle and scale for which quads_ were made.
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
  Ref<Sprite> sprite;           // without a sprite it is a plain rectangle
  bool waitsForSprite = false;  // or, if a script loads its sprite, nothing until that is there
  bool sliced = true;           // keeps the sprite's borders at their size and stretches only what is inside them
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
  bool covers = false;  // fills the rectangle by cutting off edges instead of stretching
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  uint32_t MeshVersion() override;
  Texture* MainTexture() const override { return texture; }
  Vector2 PreferredSize() override;

 private:
  Rect drawn_;
};

// An invisible graphic that can be touched.
class TouchArea : public Graphic {
 public:
  void OnPopulateMesh(std::vector<UiVertex>&) override {}
};

// What content binds to an event: an operation of a component, called with a fixed argument or else with the event's
// own ones.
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

// An event that content, code and scripts can listen to. Callbacks bound in content are called first.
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
// Content writes an event's callbacks as one callback or a list of them.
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

// `camera` is none for canvases without one. Gives false and the point (0, 0) when the ray from the screen does not
// meet the rectangle's plane.
bool ScreenPointToLocal(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector2& local);
bool ScreenPointToWorld(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector3& world);
bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen, const Camera* camera);
Vector2 WorldToScreen(const Camera* camera, Vector3 world);

}  // namespace ui

void DescribeUi();

}  // namespace engine
