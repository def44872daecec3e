// Turns touches into events of the interface, before any component updates.
#pragma once

#include <optional>

#include "engine/Camera.h"
#include "engine/SceneObject.h"

namespace engine {

class Graphic;

enum class UiEventKind {
  Enter,
  Exit,
  Down,
  Up,
  Click,
  PotentialDrag,
  BeginDrag,
  Drag,
  EndDrag,
  Drop,
  Scroll,
  Select,
  Deselect,
  UpdateSelected,
  Move,
  Submit,
  Cancel
};
using UiEventMask = uint32_t;
constexpr UiEventMask MaskOf(UiEventKind kind) { return 1u << static_cast<int>(kind); }
template <class... Kinds>
constexpr UiEventMask MaskOf(UiEventKind first, Kinds... more) {
  return MaskOf(first) | MaskOf(more...);
}

// One for each pointer, from touch to release. Handlers may write to it: a control takes over a pointer by setting
// `pressTarget` and `dragTarget` while it handles `Enter`.
struct PointerEvent {
  static constexpr int kNone = -1;  // the id of events that code sends: no pointer has it
  int id = kNone;
  Vector2 position, delta, pressPosition, scroll;
  Ref<Camera> pressCamera;
  Ref<SceneObject> hit;          // under the pointer now
  Ref<SceneObject> pressTarget;  // got the press, and will get the release
  Ref<SceneObject> clickTarget;
  Ref<SceneObject> dragTarget;
  bool dragging = false;
  bool eligibleForClick = false;
};

// Implemented by components that listen. An event goes to the hit object, or the nearest one above it that has a
// listener for its kind.
class UiListener {
 public:
  virtual ~UiListener() = default;
  virtual UiEventMask ListensTo() const = 0;
  virtual void OnUiEvent(UiEventKind kind, PointerEvent& event) = 0;
};
// Sends an event from code. Described as an operation, so that scripts can call it. Changes to the event are dropped.
template <class Listener, UiEventKind kind>
void TellListener(Listener& listener, std::optional<PointerEvent> event) {
  if (!event) event.emplace();  // clicks need none
  listener.OnUiEvent(kind, *event);
}

// All that decides who hears a pointer. Content may have one as a component: while it is hidden or disabled, the
// interface hears neither touches nor keys.
class EventSystem : public Component {
 public:
  static inline float dragThreshold = 10;  // pixels

  void OnEnable() override { hears_ = true; }
  void OnDisable() override { hears_ = false; }
  void OnDestroy() override { hears_ = true; }

  // The frame's pointer step.
  static void Process();
  // The topmost graphic under a point of the screen.
  static Graphic* GraphicAt(Vector2 position);

  static SceneObject* Selected();
  static void Select(SceneObject* object);
  // Whether a finger on its middle would find it, or a part of it: nothing lies over it, and no mask hides it.
  static bool IsInReach(const SceneObject& object);
  // Calls all listeners of one object; false when there are none.
  static bool Send(SceneObject* object, UiEventKind kind, PointerEvent& event);
  static SceneObject* FindListener(SceneObject* from, UiEventKind kind);

 private:
  static inline bool hears_ = true;
};

void DescribeEventSystem();

}  // namespace engine
