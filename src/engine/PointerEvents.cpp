#include "engine/PointerEvents.h"

#include <algorithm>
#include <deque>

#include "engine/Console.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Ui.h"

namespace engine {

namespace {

struct State {
  std::vector<std::shared_ptr<PointerEvent>> pointers;
  std::vector<std::vector<Ref<SceneObject>>> hovered;  // for each pointer, the objects under it, innermost first
  Ref<SceneObject> selected;
  struct {
    Ref<SceneObject> target;
    Vector2 position;
    float time = -1;
  } lastClick;
};
State& Get() {
  static auto* state = new State;
  return *state;
}

std::vector<Ref<SceneObject>> ChainOf(SceneObject* object) {
  std::vector<Ref<SceneObject>> chain;
  for (; object; object = object->Parent()) chain.emplace_back(object);
  return chain;
}
bool IsChainOf(const std::vector<Ref<SceneObject>>& chain, SceneObject* object) {
  for (const Ref<SceneObject>& entry : chain) {
    if (!object || entry.Get() != object) return false;
    object = object->Parent();
  }
  return !object;
}

bool Contains(const std::vector<Ref<SceneObject>>& chain, SceneObject* object) {
  return std::any_of(chain.begin(), chain.end(), [&](auto& entry) { return entry.Get() == object; });
}

// Sends Exit to objects that are no longer under the pointer, then Enter to new ones.
void Hover(PointerEvent& event, std::vector<Ref<SceneObject>>& hovered, SceneObject* hit) {
  if (IsChainOf(hovered, hit)) return;
  auto chain = ChainOf(hit);
  auto before = std::exchange(hovered, chain);
  for (auto& object : before)
    if (object && !Contains(chain, object)) EventSystem::Send(object, UiEventKind::Exit, event);
  for (auto& object : chain)
    if (object && !Contains(before, object)) EventSystem::Send(object, UiEventKind::Enter, event);
}

// A part of the screen's shorter side, in pixels.
float OfScreen(float part) { return std::min(Screen::Size().x, Screen::Size().y) * part; }

// The second tap of a double tap means what the first one has pressed, not what has come in its place since.
bool IsMeantForLastClick(const PointerEvent& event) {
  constexpr float kSeconds = 0.3f, kApart = 0.05f;
  const auto& last = Get().lastClick;
  return last.time >= 0 && Time::unscaledTime - last.time < kSeconds &&
         (event.position - last.position).Length() < OfScreen(kApart) &&
         !(last.target && last.target->ActiveInHierarchy());
}

void Press(PointerEvent& event, std::vector<Ref<SceneObject>>& hovered, SceneObject* hit) {
  event.eligibleForClick = true;
  event.dragging = false;
  event.pressPosition = event.position;
  Hover(event, hovered, hit);
  EventSystem::Select(EventSystem::FindListener(hit, UiEventKind::Select));
  // Sent even when a handler of Enter has already taken the pointer over, because that control still expects a press.
  if (SceneObject* pressed = EventSystem::FindListener(hit, UiEventKind::Down)) {
    event.pressTarget = pressed;
    EventSystem::Send(pressed, UiEventKind::Down, event);
  }
  event.clickTarget = IsMeantForLastClick(event) ? nullptr : EventSystem::FindListener(hit, UiEventKind::Click);
  if (!event.pressTarget) event.pressTarget = event.clickTarget;
  if (!event.dragTarget) event.dragTarget = EventSystem::FindListener(hit, UiEventKind::Drag);
  if (event.dragTarget) EventSystem::Send(event.dragTarget, UiEventKind::PotentialDrag, event);
}

// How far a finger goes before it drags. A thumb that taps a button in a list slips by more than a millimetre, which is
// many pixels on a dense screen.
float DragBegins(const PointerEvent& event) {
  constexpr float kSlip = 0.02f;
  const SceneObject* pressed = event.pressTarget.Get();
  const bool isTapped = pressed && (pressed != event.dragTarget.Get() || pressed == event.clickTarget.Get());
  if (!isTapped) return EventSystem::dragThreshold;
  return std::max(EventSystem::dragThreshold, OfScreen(kSlip));
}

void Move(PointerEvent& event) {
  if (event.delta == Vector2{} || !event.dragTarget) return;
  if (!event.dragging) {
    if ((event.position - event.pressPosition).Length() < DragBegins(event)) return;
    event.delta = event.position - event.pressPosition;  // includes the way below the threshold
    event.dragging = true;
    EventSystem::Send(event.dragTarget, UiEventKind::BeginDrag, event);
  }
  if (event.pressTarget && event.pressTarget.Get() != event.dragTarget.Get()) {
    EventSystem::Send(event.pressTarget, UiEventKind::Up, event);
    event.pressTarget = nullptr;
    event.eligibleForClick = false;
  }
  if (event.dragTarget) EventSystem::Send(event.dragTarget, UiEventKind::Drag, event);
}

void Release(PointerEvent& event, std::vector<Ref<SceneObject>>& hovered, SceneObject* hit, bool canceled) {
  if (event.pressTarget) EventSystem::Send(event.pressTarget, UiEventKind::Up, event);
  SceneObject* clicked = EventSystem::FindListener(hit, UiEventKind::Click);
  if (!canceled && event.eligibleForClick && clicked && clicked == event.clickTarget.Get()) {
    Get().lastClick = {clicked, event.position, Time::unscaledTime};
    EventSystem::Send(clicked, UiEventKind::Click, event);
  } else if (!canceled && event.dragging) {
    if (SceneObject* under = EventSystem::FindListener(hit, UiEventKind::Drop))
      EventSystem::Send(under, UiEventKind::Drop, event);
  }
  if (event.dragging && event.dragTarget) EventSystem::Send(event.dragTarget, UiEventKind::EndDrag, event);
  Hover(event, hovered, nullptr);
}

void Follow(const Touch& touch) {
  State& state = Get();
  auto known = std::find_if(state.pointers.begin(), state.pointers.end(),
                            [&](auto& pointer) { return pointer->id == touch.fingerId; });
  size_t index = static_cast<size_t>(known - state.pointers.begin());
  if (known == state.pointers.end()) {
    auto made = std::make_shared<PointerEvent>();
    made->id = touch.fingerId;
    state.pointers.push_back(std::move(made));
    state.hovered.emplace_back();
  }
  // Handlers may start and end other pointers, so this keeps the event itself and finds its list by index each time.
  auto event = state.pointers[index];
  event->position = touch.position;
  event->delta = touch.deltaPosition;
  Graphic* graphic = EventSystem::GraphicAt(touch.position);
  SceneObject* hit = graphic ? &graphic->Owner() : nullptr;
  event->hit = hit;
  if (touch.phase == TouchPhase::Began) {
    if (Canvas* canvas = graphic ? graphic->GetCanvas() : nullptr) event->pressCamera = canvas->camera;
    return Press(*event, state.hovered[index], hit);
  }
  if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
    Move(*event);
    Release(*event, state.hovered[index], hit, touch.phase == TouchPhase::Canceled);
    state.pointers.erase(state.pointers.begin() + static_cast<long>(index));
    state.hovered.erase(state.hovered.begin() + static_cast<long>(index));
    return;
  }
  Hover(*event, state.hovered[index], hit);  // things may appear and vanish under a resting finger too
  Move(*event);
}

// As when the window loses its focus.
void CancelAll() {
  State& state = Get();
  while (!state.pointers.empty()) {
    auto event = std::move(state.pointers.back());
    auto hovered = std::move(state.hovered.back());
    state.pointers.pop_back();
    state.hovered.pop_back();
    Release(*event, hovered, nullptr, true);
  }
}

void SendScroll() {
  if (Input::ScrollDelta() == Vector2{}) return;
  PointerEvent event;
  event.position = Input::MousePosition();
  event.scroll = Input::ScrollDelta();
  Graphic* graphic = EventSystem::GraphicAt(event.position);
  if (!graphic) return;
  if (SceneObject* target = EventSystem::FindListener(&graphic->Owner(), UiEventKind::Scroll))
    EventSystem::Send(target, UiEventKind::Scroll, event);
}

void SendToSelected() {
  Ref<SceneObject> selected = Get().selected;
  if (!selected) return;
  PointerEvent event;
  EventSystem::Send(selected, UiEventKind::UpdateSelected, event);
  event.delta = {Input::GetKeyDown("right")  ? 1.0f
                 : Input::GetKeyDown("left") ? -1.0f
                                             : 0,
                 Input::GetKeyDown("up")     ? 1.0f
                 : Input::GetKeyDown("down") ? -1.0f
                                             : 0};
  if (event.delta != Vector2{}) EventSystem::Send(selected, UiEventKind::Move, event);
  if (Input::GetKeyDown("return") && EventSystem::IsInReach(*selected)) {
    Input::TakeKeyDown("pad a");  // which is the same button: it is not to drive, too, when this has ended a pause
    EventSystem::Send(selected, UiEventKind::Submit, event);
  }
  if (Input::GetKeyDown("escape")) EventSystem::Send(selected, UiEventKind::Cancel, event);
}

}  // namespace

bool EventSystem::Send(SceneObject* object, UiEventKind kind, PointerEvent& event) {
  if (!object) return false;
  bool heard = false;
  Ref<SceneObject> keep = object;
  // A copy of the components, because a handler may change them. Handlers may send events too, so each nested event has
  // its own list.
  static std::deque<std::vector<Component*>> lists;
  static size_t depth = 0;
  if (depth == lists.size()) lists.emplace_back();
  auto& components = lists[depth++] = object->Components();
  struct Leave {
    ~Leave() { --depth; }
  } leave;
  for (Component* component : components) {
    auto* listener = dynamic_cast<UiListener*>(component);
    // A component that was told BeginDrag also gets EndDrag, even if it was hidden meanwhile.
    bool hears = component->IsRunning() || (kind == UiEventKind::EndDrag && !IsDying(component));
    if (!listener || !hears || !(listener->ListensTo() & MaskOf(kind))) continue;
    heard = true;
    try {
      listener->OnUiEvent(kind, event);
    } catch (...) {
      console::CaughtException(object->name + ", pointer event");
    }
    if (!keep) break;  // the handler has destroyed the object
  }
  return heard;
}

SceneObject* EventSystem::FindListener(SceneObject* from, UiEventKind kind) {
  for (; from; from = from->Parent())
    for (Component* component : from->Components())
      if (auto* listener = dynamic_cast<UiListener*>(component);
          listener && component->IsRunning() && (listener->ListensTo() & MaskOf(kind)))
        return from;
  return nullptr;
}

SceneObject* EventSystem::Selected() { return Get().selected; }
void EventSystem::Select(SceneObject* object) {
  Ref<SceneObject> before = Get().selected;
  if (before.Get() == object) return;
  Get().selected = object;
  PointerEvent event;
  Send(before, UiEventKind::Deselect, event);
  Send(object, UiEventKind::Select, event);
}

bool EventSystem::IsInReach(const SceneObject& object) {
  const RectTransform* rect = object.GetTransform().AsRect();
  if (!rect) return false;
  Vector3 corners[4];
  rect->WorldCorners(corners);
  const Canvas* canvas = Canvas::Of(&object);
  const Graphic* top =
      GraphicAt(ui::WorldToScreen(canvas ? canvas->camera.Get() : nullptr, (corners[0] + corners[2]) * 0.5f));
  const SceneObject* found = top ? &top->Owner() : nullptr;
  while (found && found != &object) found = found->Parent();
  return found != nullptr;
}

void EventSystem::Process() {
  if (!hears_) return CancelAll();
  static std::vector<Touch> touches;
  touches = Input::Touches();  // a handler may have cancelled the touches
  for (const Touch& touch : touches) Follow(touch);
  SendScroll();
  SendToSelected();
}

void DescribeEventSystem() { Describe<EventSystem>("EventSystem", "Component"); }

}  // namespace engine
