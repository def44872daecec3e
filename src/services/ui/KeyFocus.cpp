#include "ui/KeyFocus.h"

#include <algorithm>
#include <limits>

#include "engine/Input.h"
#include "engine/Types.h"

using namespace engine;

static Rect OnScreen(const Selectable& button) {
  Vector3 corners[4];
  button.GetTransform().AsRect()->WorldCorners(corners);
  Canvas* canvas = Canvas::Of(&button.Owner());
  const Camera* camera = canvas ? canvas->camera.Get() : nullptr;
  Vector2 low = ui::WorldToScreen(camera, corners[0]), size = ui::WorldToScreen(camera, corners[2]) - low;
  return {low.x, low.y, size.x, size.y};
}

static bool CanBePressed(const Selectable& button) {
  return button.IsRunning() && button.IsInteractable() && EventSystem::IsInReach(button.Owner());
}

static ScrollRect* ListOf(const Selectable& button) { return button.Owner().GetComponentInParent<ScrollRect>(); }

// The buttons that can be pressed. If `from` lies in a list, also that list's buttons that are scrolled out of sight:
// choosing one scrolls to it.
static std::vector<Selectable*> Candidates(const Selectable* from) {
  std::vector<Selectable*> found;
  ScrollRect* list = from ? ListOf(*from) : nullptr;
  for (Canvas* canvas : Canvas::All())
    for (Selectable* button : canvas->Owner().GetComponentsInChildren<Selectable>())
      if (button != from && (CanBePressed(*button) || (list && ListOf(*button) == list && button->IsRunning())))
        found.push_back(button);
  return found;
}

// Whether it shows that it is the chosen one of several.
static bool IsChosen(const Selectable& button) {
  for (const char* mark : {"On", "Chosen"})
    if (const Transform* found = button.GetTransform().Find(mark); found && found->Owner().ActiveSelf()) return true;
  return false;
}

// Where the keys begin: at the first button, or if that is one of several to choose from, at the chosen one, which may
// be scrolled out of sight.
static Selectable* First() {
  auto all = Candidates(nullptr);
  Selectable* first = all.empty() ? nullptr : all.front();
  if (!first || IsChosen(*first)) return first;
  for (Selectable* other : Candidates(first))
    if (other->GetTransform().Parent() == first->GetTransform().Parent() && IsChosen(*other)) return other;
  return first;
}

// The nearest button in the direction `way`. One that lies off to the side counts as much farther away: first comes the
// same row or column, and of what lies there, the one whose middle is least aside. A list is walked to its end,
// whatever else is nearer: what comes next there may be scrolled out of sight.
static Selectable* Next(const Selectable& from, Vector2 way) {
  constexpr float kSteepest = 4, kGapCounts = 12, kMiddleCounts = 0.3f, kOutside = 1e5f;
  Selectable* best = nullptr;
  float least = std::numeric_limits<float>::max();
  const Rect start = OnScreen(from);
  const ScrollRect* list = ListOf(from);
  for (Selectable* button : Candidates(&from)) {
    const Rect other = OnScreen(*button);
    Vector2 to = other.Center() - start.Center(), reach = (other.Size() + start.Size()) * 0.5f;
    if (way.y != 0) std::swap(to.x, to.y), std::swap(reach.x, reach.y);
    float along = to.x * (way.x + way.y), beside = std::abs(to.y), gap = std::max(0.0f, beside - reach.y);
    // What reaches over both lies above or below, however far aside its middle is.
    if (along < 1 || gap > along * kSteepest || (gap > 0 && along < reach.x)) continue;
    float cost = along + gap * kGapCounts + beside * kMiddleCounts;
    if (list && (gap > 0 || ListOf(*button) != list)) cost += kOutside;
    if (cost < least) least = cost, best = button;
  }
  return best;
}

static Vector2 PressedArrow() {
  auto isDown = [](const std::string& key) { return Input::GetKeyDown(key) || Input::GetKeyDown("pad " + key); };
  auto axis = [&](const char* less, const char* more) {
    return static_cast<float>(isDown(more)) - static_cast<float>(isDown(less));
  };
  return {axis("left", "right"), axis("down", "up")};
}

void KeyFocus::Choose(Selectable* next) {
  if (!next) return;
  EventSystem::Select(&next->Owner());
  ScrollRect* list = ListOf(*next);
  if (!list || !list->content) return;
  // Where its list does not show the whole button, scrolls it into the middle, as far as the list can be scrolled.
  const RectTransform* window = list->viewport ? list->viewport.Get() : list->GetTransform().AsRect();
  Vector3 corners[4];
  next->GetTransform().AsRect()->WorldCorners(corners);
  const Vector2 low = window->InverseTransformPoint(corners[0]).XY(),
                high = window->InverseTransformPoint(corners[2]).XY();
  const Rect view = window->GetRect();
  const Vector2 room = list->content->Size() - view.Size(), away = (low + high) * 0.5f - view.Center();
  const bool isCutInWidth = room.x > 0 && (low.x < view.x || high.x > view.XMax());
  const bool isCutInHeight = room.y > 0 && (low.y < view.y || high.y > view.YMax());
  if (!isCutInWidth && !isCutInHeight) return;
  Vector2 part = list->NormalizedPosition();
  if (isCutInWidth) part.x = Clamp01(part.x + away.x / room.x);
  if (isCutInHeight) part.y = Clamp01(part.y + away.y / room.y);
  list->SetNormalizedPosition(part);
}

void KeyFocus::Update() {
  // This button brakes in a race, so only menus take it for the way back.
  if (Input::GetKeyDown("pad b")) {
    Input::SetKey("escape", true);
    Input::SetKey("escape", false);
    inUse_ = true;
  }
  Vector2 way = PressedArrow();
  if (Input::TouchCount() > 0) inUse_ = false;
  if (!inUse_ && way == Vector2{} && !Input::GetKeyDown("return")) return;
  SceneObject* selected = EventSystem::Selected();
  auto* now = selected ? selected->GetComponent<Selectable>() : nullptr;
  auto* start = start_ && start_.Get() != selected ? start_->GetComponent<Selectable>() : nullptr;
  // Whoever has sent a line of a chat writes the next one there.
  const bool isWriting = way == Vector2{} && dynamic_cast<InputField*>(now) && CanBePressed(*now);
  if (start && !isWriting && CanBePressed(*start)) {
    inUse_ = true;
    return Choose(start);
  }
  if (way != Vector2{}) start_ = nullptr;
  if (!now || !CanBePressed(*now)) {
    inUse_ = true;
    return Choose(First());
  }
  // Whoever touches a button and then takes the return key sees that it pressed this one again. In a text field, the
  // key only ends the writing.
  if (!dynamic_cast<InputField*>(now) || way != Vector2{}) inUse_ = true;
  if (way == Vector2{}) return;
  auto* slider = dynamic_cast<Slider*>(now);
  if (slider && way.x != 0) {
    const float before = slider->GetValue();
    slider->SetValue(before + way.x * (slider->maxValue - slider->minValue) / 10);
    // At its end they lead on to the switch in its row.
    Selectable* beside = slider->GetValue() == before ? Next(*now, way) : nullptr;
    if (beside && beside->GetTransform().Parent() == now->GetTransform().Parent()) Choose(beside);
    return;
  }
  Selectable* next = Next(*now, way);
  // Left and right move a slider: to what lies beside it lead up and down, where nothing is above or below.
  Choose(next || !slider ? next : Next(*now, {-way.y, 0}));
}

void KeyFocus::LateUpdate() {
  auto* frame = GetComponent<Graphic>();
  SceneObject* selected = inUse_ ? EventSystem::Selected() : nullptr;
  RectTransform* around = selected && selected->ActiveInHierarchy() ? selected->GetRect() : nullptr;
  if (!frame || !Owner().GetRect()) return;
  frame->rendererAlpha = around ? 1 : 0;
  if (!around) return;
  Vector3 corners[4];
  around->WorldCorners(corners);
  Transform& place = GetTransform();
  place.SetPosition((corners[0] + corners[2]) * 0.5f);
  Vector3 size = place.Parent()->InverseTransformPoint(corners[2]) - place.Parent()->InverseTransformPoint(corners[0]);
  constexpr float kAir = 10;
  Owner().GetRect()->SetSize({size.x + kAir * 2, size.y + kAir * 2});
}

static const engine::Description kKeyFocusTypes([] {
  Describe<KeyFocus>("KeyFocus", "Component")
      .Static("BeginAt", &KeyFocus::BeginAt)
      .Static("Choose", &EventSystem::Select)
      .Static(
          "Chosen", +[] { return EventSystem::Selected(); });
});
