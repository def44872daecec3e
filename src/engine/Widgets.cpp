/*
 * Turns pointer, key and scroll events into widget state, pictures and change events. The
 * pressable widgets pass each event to Selectable first, which handles the pressed look, sound and
 * click, and then add their own reaction. Setters store the new state and show it before they
 * raise their event, so listeners read what is already true. Scroll areas move their content on
 * events and glide or spring back in LateUpdate, where the recycling list also assigns its cells.
 * The last function describes the types and their members by name.
 */
#include "engine/Widgets.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Input.h"
#include "engine/Sound.h"
#include "engine/Time.h"

namespace engine {

using K = UiEventKind;

// ---- pressing ----

UiEventMask Selectable::ListensTo() const { return MaskOf(K::Down, K::Up, K::Click, K::Select, K::Submit, K::Exit); }

// Starts at the element's own object and goes up to the root; one CanvasGroup that is switched off
// on the way is enough. The answer is worked out anew each time, so a change in a group counts
// from the next event on.
bool Selectable::IsInteractable() const {
  if (!interactable) return false;
  for (const SceneObject* at = &Owner(); at; at = at->Parent())
    if (auto* group = at->GetComponent<CanvasGroup>(); group && !group->interactable) return false;
  return true;
}

// Whoever moves or fades the element meanwhile has the last word: only what the press has changed is taken back.
void Selectable::ShowPressed(bool pressed) {
  // Without this, a second press in a row would store the scaled and tinted look as the plain one,
  // and the release would no longer lead back.
  if (pressed_ == pressed) return;
  pressed_ = pressed;
  Transform& place = GetTransform();
  Graphic* shown = targetGraphic ? targetGraphic.Get() : GetComponent<Graphic>();
  if (pressed) {
    plainScale_ = place.LocalScale();
    place.SetLocalScale(plainScale_ * pressedScale);
    if (shown) plain_ = shown->color, shown->color = plain_ * pressedTint;
    return;
  }
  // The exact comparison works because the same stored factors give the same product. With a plain
  // scale of 1 and a pressedScale of 0.5, the scale goes back to 1 only if it is still 0.5.
  if (place.LocalScale() == plainScale_ * pressedScale) place.SetLocalScale(plainScale_);
  if (!shown) return;
  const Color held = plain_ * pressedTint;
  // Each channel is judged alone. If a fade has changed only the alpha during the press, red,
  // green and blue go back and the alpha stays as the fade left it.
  for (float Color::*part : {&Color::r, &Color::g, &Color::b, &Color::a})
    if (shown->color.*part == held.*part) shown->color.*part = plain_.*part;
}

void Selectable::OnUiEvent(UiEventKind kind, PointerEvent&) {
  // Comes before the test for interactable, so that an element switched off while it is held still
  // loses its pressed look.
  if (kind == K::Up || kind == K::Exit) return ShowPressed(false);
  if (!IsInteractable()) return;
  if (kind == K::Down) ShowPressed(true);
  // Submit counts as a click but shows no pressed look, since only Down sets that.
  if (kind != K::Click && kind != K::Submit) return;
  if (!sound.empty()) Sound::PostEvent(sound, &Owner());
  OnClicked();
}

// ---- switches ----

void Toggle::Show() {
  // Hides the mark through the renderer's alpha and leaves the graphic's own colour alone.
  if (graphic) graphic->rendererAlpha = isOn ? 1 : 0;
}

// The group keeps no list of members: it goes through the toggles found in the scenes and takes
// those that point to it. It calls Set rather than SetIsOn, because SetIsOn would refuse to switch
// off where allowSwitchOff is false.
void ToggleGroup::SwitchOffOthers(const Toggle& than) {
  for (Toggle* other : scenes::FindComponents<Toggle>(true))
    if (other != &than && other->group.Get() == this) other->Set(false);
}

void Toggle::Set(bool on) {
  if (isOn == on) return;
  isOn = on;
  Show();
  // The others are switched off, and raise their events, before this toggle raises its own. Their
  // listeners already find this one on. Switching off does not come back to the group, so there is
  // no endless round.
  if (on && group) group->SwitchOffOthers(*this);
  onValueChanged.Raise(on);
}
// While running, a request to switch off is dropped if the group does not allow it. Before that,
// the state is only stored and shown, with no event and no effect on the group.
void Toggle::SetIsOn(bool on) {
  if (IsRunning()) {
    if (on || !group || group->allowSwitchOff) Set(on);
    return;
  }
  isOn = on;
  Show();
}

// ---- sliders ----

UiEventMask Slider::ListensTo() const {
  return Selectable::ListensTo() | MaskOf(K::PotentialDrag, K::BeginDrag, K::Drag, K::EndDrag);
}

// Needs minValue <= maxValue, as std::clamp demands. With wholeNumbers, 3.2 and 3.4 both give 3,
// so a drag between them raises nothing after the first.
void Slider::SetValue(float newValue) {
  newValue = std::clamp(newValue, minValue, maxValue);
  if (wholeNumbers) newValue = std::round(newValue);
  if (newValue == value) return;
  value = newValue;
  Show();
  onValueChanged.Raise(value);
}

void Slider::Show() {
  // The value's share of the range: 15 between 10 and 20 gives 0.5. An empty range gives 0 instead
  // of dividing by zero.
  float part = maxValue > minValue ? (value - minValue) / (maxValue - minValue) : 0;
  if (fill) fill->SetAnchorMax({part, fill->AnchorMax().y});
  if (handle) {
    // Both anchors get the same x, so the handle moves without being stretched, while the fill
    // above moves only its right edge.
    handle->SetAnchorMin({part, handle->AnchorMin().y});
    handle->SetAnchorMax({part, handle->AnchorMax().y});
  }
}

void Slider::Follow(const PointerEvent& event) {
  // The handle's anchors are shares of its parent, so the pointer is measured along that parent;
  // otherwise along the slider itself.
  Transform* way = handle && handle->Parent() ? handle->Parent() : &GetTransform();
  Vector2 local;
  if (!way->AsRect() || !ui::ScreenPointToLocal(*way->AsRect(), event.position, event.pressCamera, local)) return;
  Rect rect = way->AsRect()->GetRect();
  // rect.x is the left edge in local units. With a width of 200, a left edge of -100 and the
  // pointer at 50, the share is 0.75, which is 7.5 on a range from 0 to 10.
  if (rect.width > 0) SetValue(minValue + (maxValue - minValue) * Clamp01((local.x - rect.x) / rect.width));
}

void Slider::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  Selectable::OnUiEvent(kind, event);
  // Down counts as well as Drag, so a tap on the track brings the value there at once.
  if (IsInteractable() && (kind == K::Down || kind == K::Drag)) Follow(event);
  if (IsInteractable() && kind == K::Submit) SetValue(value);
}

// ---- fields ----

UiEventMask InputField::ListensTo() const {
  return Selectable::ListensTo() | MaskOf(K::Deselect, K::UpdateSelected, K::Cancel);
}

void InputField::SetText(const std::string& value) {
  std::u16string units = ToUtf16(value);
  // The limit counts UTF-16 units, so a character outside the basic plane takes two. With a limit
  // of 3, two letters and such a character are cut to two letters, because half a pair is no valid
  // text. A limit of 0 or less means none.
  if (characterLimit > 0 && static_cast<int>(units.size()) > characterLimit) {
    units.resize(static_cast<size_t>(characterLimit));
    if (units.back() >= 0xd800 && units.back() < 0xdc00) units.pop_back();  // the first half of a pair
  }
  std::string next = ToUtf8(units);
  // An unchanged text returns without a Show. Callers that have changed editing_ must therefore
  // call Show themselves.
  if (next == text_) return;
  text_ = next;
  Show();
  onValueChanged.Raise(text_);
}

void InputField::Show() {
  if (textComponent) textComponent->SetText(text_);
  if (placeholder) placeholder->Owner().SetActive(text_.empty() && !editing_);
  // Restarts the blinking, so that the bar is visible right after each change.
  editedAt_ = Time::unscaledTime;
  ShowCursor();
}

// A bar behind the last letter. It blinks, but not while somebody types.
void InputField::ShowCursor() {
  constexpr float kBlink = 1, kSeen = 0.6f, kWide = 5, kGap = 3;
  // The bar is first made when editing begins. Once it exists, the rest also runs when nobody
  // edits, because the last line is what hides it.
  if (!textComponent || (!cursor_ && !editing_)) return;
  if (!cursor_) {
    cursor_ = SceneObject::Create("Cursor", &textComponent->GetTransform(), true);
    cursor_->SetLayerRecursively(textComponent->Owner().layer);
    auto* bar = cursor_->AddComponent<Image>();
    bar->color = {1, 0.54f, 0.24f, 1};
    // The bar lies over the field and must not catch the pointer in its place.
    bar->raycastTarget = false;
  }
  Rect area = textComponent->GetTransform().AsRect()->GetRect();
  // The remainder 0, 1 or 2 becomes 0, 0.5 or 1: the share of the free width that lies to the left
  // of the words. In an area 200 wide, words 80 wide in the middle column end at 140, and the bar
  // starts at 143.
  float column = static_cast<float>(static_cast<int>(textComponent->alignment) % 3) * 0.5f;
  float words = textComponent->PreferredWidth(), end = area.x + (area.width - words) * column + words + kGap;
  RectTransform& bar = *cursor_->GetRect();
  bar.SetSize({kWide, static_cast<float>(textComponent->fontSize) * 1.1f});
  // Words wider than the area would push the bar out of it, so it stops at the right edge. Half
  // its width turns the left edge into the middle.
  bar.SetLocalPosition({std::min(end, area.XMax() - kWide) + kWide / 2, area.Center().y, 0});
  cursor_->SetActive(editing_ && std::fmod(Time::unscaledTime - editedAt_, kBlink) < kSeen);
}

void InputField::Edit() {
  // Typing goes into a copy. SetText can then compare it with text_, apply the limit and raise the
  // event only for a real change.
  std::string next = text_;
  Input::TypeInto(next);
  SetText(textComponent ? textComponent->Drawable(next) : next);
}

void InputField::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  Selectable::OnUiEvent(kind, event);
  // Whoever has come by keys may press the return key before he types: it does not end what has not begun.
  bool ends = editing_ && (kind == K::Deselect || (kind == K::Submit && text_ != before_));
  // A tap or the return key also starts editing a field that is still selected, because the return key ends editing but
  // keeps the selection.
  bool begins = kind == K::Select || kind == K::Click || (kind == K::Submit && !editing_);
  if (begins && IsInteractable()) {
    // The text to go back to is stored only on entering the editing state. A second tap while
    // editing does not overwrite it with half-typed text.
    if (!std::exchange(editing_, true)) before_ = text_;
    Show();
  }
  if (kind == K::UpdateSelected && editing_) {
    // ShowCursor is called even if no letter came, since Edit reaches it only through a changed
    // text and the bar has to go on blinking.
    Edit(), ShowCursor();
    // Whoever wants to go back to a letter does not mean the next button.
    if (text_ != before_) Input::TakeKeyDown("left"), Input::TakeKeyDown("right");
  }
  // The escape key takes back what was typed, and does no more than that. Where nothing was, it leads on.
  if (kind == K::Cancel && editing_) {
    if (text_ != before_) Input::TakeKeyDown("escape");
    // Switched off before SetText, so that the placeholder can appear if the old text was empty.
    // The Show afterwards is for the case where nothing was typed and SetText returns early.
    // Cancelling does not raise onEndEdit.
    editing_ = false;
    SetText(before_);
    Show();
  }
  if (ends) {
    // Read before the event, because the listener may empty the field. Only a text that was there
    // and is gone afterwards means that a line was sent.
    const bool hadText = !text_.empty();
    editing_ = false;
    Show();
    onEndEdit.Raise(text_);
    // If the listener has emptied the field (a chat line that was sent), editing goes on with the next line.
    editing_ = kind == K::Submit && hadText && text_.empty();
    // The next round of editing compares with what the listener left, not with the text from
    // before this one.
    before_ = text_;
    if (editing_) Show();
  }
}

// ---- scrolling ----

UiEventMask ScrollRect::ListensTo() const {
  return MaskOf(K::PotentialDrag, K::BeginDrag, K::Drag, K::EndDrag, K::Scroll);
}
RectTransform& ScrollRect::View() const {
  return *Needed<RectTransform>(viewport ? viewport.Get() : GetTransform().AsRect());
}

// How far the content's edge was dragged into the view: positive for its left or lower edge. Content that is smaller
// than the view stays at the part of it that its pivot names.
Vector2 ScrollRect::Overshoot() const {
  // Needs content; the callers check it. Edges are compared in the view's units, so the content's
  // scale is applied to its own rectangle first.
  Rect view = View().GetRect(), own = content->GetRect();
  Vector3 place = content->LocalPosition();
  Vector2 scale = content->LocalScale().XY(), pivot = content->Pivot();
  auto axis = [](float low, float high, float viewLow, float viewHigh, float part) {
    // Pivot 0 lines up the low edges, pivot 1 the high ones. Content from 0 to 40 with pivot 1 in
    // a view from 0 to 100 gives -60, and moving it by the opposite brings it to 60 to 100.
    if (high - low <= viewHigh - viewLow) return Lerp(low - viewLow, high - viewHigh, part);
    // In the same view, content from 10 to 210 gives 10 and content from -150 to 90 gives -10.
    // Both edges cannot be inside at once, since the content is larger here.
    return low > viewLow ? low - viewLow : high < viewHigh ? high - viewHigh : 0.0f;
  };
  return {
      horizontal ? axis(place.x + own.x * scale.x, place.x + own.XMax() * scale.x, view.x, view.XMax(), pivot.x) : 0,
      vertical ? axis(place.y + own.y * scale.y, place.y + own.YMax() * scale.y, view.y, view.YMax(), pivot.y) : 0};
}

// Returns the way that was really taken. A locked axis comes back as 0, so dragging builds up no
// speed along it.
Vector2 ScrollRect::MoveBy(Vector2 way) {
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  content->SetAnchoredPosition(content->AnchoredPosition() + way);
  return way;
}

// 0 is the left or lower end, 1 the right or upper one. With content 300 high in a view of 100,
// 200 units are hidden; if all of them lie below, y is 1. Content that fits reports the left and
// the top.
Vector2 ScrollRect::NormalizedPosition() const {
  if (!content) return {0, 1};
  Rect view = View().GetRect(), own = content->GetRect();
  Vector3 place = content->LocalPosition();
  auto part = [](float hidden, float room, float otherwise) {
    return room > 0.01f ? Clamp01(hidden / room) : otherwise;
  };
  return {part(view.x - (place.x + own.x), own.width - view.width, 0),
          part(view.y - (place.y + own.y), own.height - view.height, 1)};
}

// Works out the position that hides the wanted share and moves there by the difference, so that
// locked axes stay put. Content that fits is placed by its pivot, as in Overshoot. The event is
// left to LateUpdate, which notices the new position.
void ScrollRect::SetNormalizedPosition(Vector2 position) {
  if (!content) return;
  Rect view = View().GetRect(), own = content->GetRect();
  Vector3 place = content->LocalPosition();
  auto hidden = [](float part, float room, float pivot) { return room * (room > 0 ? part : pivot); };
  Vector2 wanted{view.x - own.x - hidden(position.x, own.width - view.width, content->Pivot().x),
                 view.y - own.y - hidden(position.y, own.height - view.height, content->Pivot().y)};
  MoveBy(wanted - place.XY());
  velocity_ = {};
}

void ScrollRect::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  if (!content) return;
  constexpr float kRest = 0.1f;  // seconds; a finger that has rested so long throws nothing
  const float sinceMove = Time::unscaledTime - draggedAt_;
  if (kind == K::PotentialDrag) {
    // Whoever stops a list does not mean what was gliding by under his finger.
    constexpr float kGlides = 100;  // units a second
    // Must be read before the next line clears the speed.
    if (velocity_.Length() > kGlides) event.eligibleForClick = false;
    velocity_ = {};
    draggedAt_ = Time::unscaledTime;
  }
  if (kind == K::BeginDrag) dragging_ = true;
  if (kind == K::EndDrag) dragging_ = false;
  if (kind == K::EndDrag && sinceMove > kRest) velocity_ = {};
  // A positive scroll.y moves the content down and so brings its upper part into view, 60 units
  // for each unit of scroll.
  if (kind == K::Scroll) MoveBy(event.scroll * Vector2{60, -60});
  if (kind != K::Drag) return;
  Vector2 now, before;
  // Both ends of the movement are converted, not the difference, because the way from screen to
  // view depends on scale and camera.
  ui::ScreenPointToLocal(View(), event.position, event.pressCamera, now);
  ui::ScreenPointToLocal(View(), event.position - event.delta, event.pressCamera, before);
  Vector2 way = now - before, over = Overshoot();
  if (over.x != 0) way.x *= 0.4f;  // dragging past the end moves the content less
  if (over.y != 0) way.y *= 0.4f;
  // The speed is taken from the way after damping and locking. 20 units in 0.02 seconds are 1000 a
  // second; starting from rest, half of that is taken over, 500. Averaging this way evens out
  // single jumps. Two drags at the same time value would divide by zero, so the second leaves the
  // speed alone.
  way = MoveBy(way);
  // The first way is the whole one since the touch, however long that took.
  if (sinceMove > 0) velocity_ = Lerp(velocity_, way / sinceMove, 0.5f);
  draggedAt_ = Time::unscaledTime;
}

void ScrollRect::LateUpdate() {
  if (!content) return;
  if (!dragging_) {
    float seconds = Time::unscaledDeltaTime;
    Vector2 over = Overshoot();
    if (over != Vector2{}) {
      // The exponent makes the return independent of the frame rate: at 60 frames a second about a
      // fifth of the distance goes in each. Less than half a unit is closed in one step, as the
      // curve alone would not arrive.
      float back = std::abs(over.x) + std::abs(over.y) < 0.5f ? 1 : 1 - std::exp(-14 * seconds);
      MoveBy(-over * back);
      // A glide that has passed the end stops there and does not work against the return.
      velocity_ = {};
    } else if (velocity_.Length() > 2) {
      MoveBy(velocity_ * seconds);
      // decelerationRate is the share of speed left after one second. At 0.25, half a second
      // leaves half the speed, however many frames it took.
      velocity_ = velocity_ * std::pow(decelerationRate, seconds);
    }
  }
  Vector2 position = NormalizedPosition();
  if (position == told_) return;
  // Stored before the event, so that a listener who moves the content again is told of it in a
  // later frame.
  told_ = position;
  onValueChanged.Raise(position);
}

// ---- recycling lists ----

void LoopScrollRect::ClearCells() {
  // The model is kept, so the next update fills the view with new cells.
  for (Cell& cell : cells_) End(cell);
  cells_.clear();
}

// Hides the cell at once: it is destroyed only at the end of the frame, and another cell takes its place in this
// picture.
void LoopScrollRect::End(const Cell& cell) {
  if (!cell.object) return;
  cell.object->SetActive(false);
  Destroy(cell.object);
}

// Cells in view are placed again and handed to cellItemCreatedFunc again, which is how changed
// data or a changed totalCount gets onto the screen.
void LoopScrollRect::RefreshCells() { UpdateCells(true); }

void LoopScrollRect::LateUpdate() {
  // Comes first because it sets the content's height, by which the scrolling then judges the ends
  // and the position.
  UpdateCells(false);
  ScrollRect::LateUpdate();
}

// Keeps cells only for the rows in view. It sets the content's height, finds the first and last
// visible row, frees the cells outside them and gives these to rows that have none. With `all`,
// cells that stay are shown again too.
void LoopScrollRect::UpdateCells(bool all) {
  if (!content) return;
  // The content's first child serves as the pattern for the cells and is itself hidden. Until
  // there is a child, nothing happens.
  if (!model_) {
    if (content->ChildCount() == 0) return;
    model_ = &content->Child(0)->Owner();
    model_->SetActive(false);
  }
  Vector2 cellSize = Needed<RectTransform>(model_->GetRect())->Size();
  float step = cellSize.y + spacing;
  // The row numbers come from dividing by this step, so it must be positive.
  if (step <= 0) return;
  // The last cell has no gap after it: 10 cells of 50 with a spacing of 10 make 590, not 600. An
  // empty list gives 0 instead of a negative height.
  content->SetSize({content->Size().x, std::max(0.0f, static_cast<float>(totalCount) * step - spacing)});
  if (all) MoveBy(-Overshoot());  // a list that has become shorter shows its end, not the nothing below it
  // The height of the content above the view.
  float top = content->LocalPosition().y + content->GetRect().YMax() - View().GetRect().YMax();
  // With a step of 60, 130 units above the view and a view 200 high, rows 2 to 5 are seen. Content
  // pulled below the top gives a negative number, which becomes row 0. An empty list makes last
  // -1, so no row is filled.
  int first = std::max(0, static_cast<int>(std::floor(top / step)));
  int last = std::min(totalCount - 1, static_cast<int>(std::floor((top + View().Size().y) / step)));
  std::vector<Cell> free;
  for (size_t i = 0; i < cells_.size();) {
    bool seen = cells_[i].object && cells_[i].index >= first && cells_[i].index <= last;
    if (seen) {
      ++i;
      continue;
    }
    // A cell whose object was destroyed elsewhere is dropped and its row gets another. Erasing
    // moves the next cell to i, so i does not advance.
    if (cells_[i].object) free.push_back(cells_[i]);
    cells_.erase(cells_.begin() + static_cast<long>(i));
  }
  auto show = [&](Cell& cell) {
    RectTransform* rect = cell.object->GetRect();
    // Anchored to the content's top edge, so rows count downwards. Row 2 with a step of 60, a
    // height of 50 and a pivot of 0.5 lies at -145.
    rect->SetAnchorMin({rect->AnchorMin().x, 1});
    rect->SetAnchorMax({rect->AnchorMax().x, 1});
    rect->SetAnchoredPosition(
        {rect->AnchoredPosition().x, -static_cast<float>(cell.index) * step - cellSize.y * (1 - rect->Pivot().y)});
    // A reused cell still carries the row it showed before; this call is what lets the owner of
    // the list fill it anew.
    if (cellItemCreatedFunc) cellItemCreatedFunc(cell.object, cell.index);
  };
  if (all)
    for (size_t i = 0; i < cells_.size(); ++i) show(cells_[i]);
  for (int index = first; index <= last; ++index) {
    // Rows that already have a cell are left alone, so scrolling calls the function only for rows
    // that newly come into view.
    if (std::any_of(cells_.begin(), cells_.end(), [=](const Cell& cell) { return cell.index == index; })) continue;
    Cell cell{nullptr, index};
    if (!free.empty()) {
      cell.object = free.back().object;
      free.pop_back();
    } else {
      cell.object = Instantiate(*model_, content);
      // The copy is made from the hidden model and has to be switched on.
      cell.object->SetActive(true);
    }
    cells_.push_back(cell);
    show(cells_.back());
  }
  // More cells were freed than rows needed them, as when the list has become shorter.
  for (Cell& cell : free) End(cell);
}

void DescribeWidgets() {
  Describe<Selectable>("Selectable", "Component")
      .Field("interactable", &Selectable::interactable)
      .Field("targetGraphic", &Selectable::targetGraphic)
      .Field("pressedTint", &Selectable::pressedTint)
      .Field("pressedScale", &Selectable::pressedScale)
      .Field("sound", &Selectable::sound);
  Describe<UiEvent<>>("UiEvent").Field("callbacks", &UiEvent<>::callbacks).Event("event", &UiEvent<>::event);
  Describe<UiEvent<bool>>("UiEvent.bool")
      .Field("callbacks", &UiEvent<bool>::callbacks)
      .Event("event", &UiEvent<bool>::event);
  Describe<UiEvent<float>>("UiEvent.float")
      .Field("callbacks", &UiEvent<float>::callbacks)
      .Event("event", &UiEvent<float>::event);
  Describe<UiEvent<std::string>>("UiEvent.text")
      .Field("callbacks", &UiEvent<std::string>::callbacks)
      .Event("event", &UiEvent<std::string>::event);
  Describe<UiEvent<Vector2>>("UiEvent.vector")
      .Field("callbacks", &UiEvent<Vector2>::callbacks)
      .Event("event", &UiEvent<Vector2>::event);
  Describe<Button>("Button", "Selectable").Field("onClick", &Button::onClick);
  Describe<ToggleGroup>("ToggleGroup", "Component").Field("allowSwitchOff", &ToggleGroup::allowSwitchOff);
  // The same member has two names: startsOn writes it directly, without events or group, while
  // isOn goes through SetIsOn.
  Describe<Toggle>("Toggle", "Selectable")
      .Field("startsOn", &Toggle::isOn)
      .Property("isOn", &Toggle::IsOn, &Toggle::SetIsOn)
      .Field("graphic", &Toggle::graphic)
      .Field("group", &Toggle::group)
      .Field("onValueChanged", &Toggle::onValueChanged)
      .Operation("Set", &Toggle::Set);
  // startValue likewise writes the number as it is; value goes through SetValue, with its limits,
  // rounding and event.
  Describe<Slider>("Slider", "Selectable")
      .Field("minValue", &Slider::minValue)
      .Field("maxValue", &Slider::maxValue)
      .Field("startValue", &Slider::value)
      .Field("wholeNumbers", &Slider::wholeNumbers)
      .Field("fill", &Slider::fill)
      .Field("handle", &Slider::handle)
      .Field("onValueChanged", &Slider::onValueChanged)
      .Property("value", &Slider::GetValue, &Slider::SetValue);
  // The text is offered only as a property, so a write by name passes through SetText and its
  // limit.
  Describe<InputField>("InputField", "Selectable")
      .Field("textComponent", &InputField::textComponent)
      .Field("placeholder", &InputField::placeholder)
      .Field("characterLimit", &InputField::characterLimit)
      .Field("onValueChanged", &InputField::onValueChanged)
      .Field("onEndEdit", &InputField::onEndEdit)
      .Property("text", &InputField::GetText, &InputField::SetText);
  Describe<ScrollRect>("ScrollRect", "Component")
      .Field("content", &ScrollRect::content)
      .Field("viewport", &ScrollRect::viewport)
      .Field("horizontal", &ScrollRect::horizontal)
      .Field("vertical", &ScrollRect::vertical)
      .Field("onValueChanged", &ScrollRect::onValueChanged)
      .Property("normalizedPosition", &ScrollRect::NormalizedPosition, &ScrollRect::SetNormalizedPosition);
  Describe<LoopScrollRect>("LoopScrollRect", "ScrollRect")
      .Field("totalCount", &LoopScrollRect::totalCount)
      .Field("spacing", &LoopScrollRect::spacing)
      .Field("cellItemCreatedFunc", &LoopScrollRect::cellItemCreatedFunc)
      .Operation("ClearCells", &LoopScrollRect::ClearCells)
      .Operation("RefreshCells", &LoopScrollRect::RefreshCells);
}

}  // namespace engine
