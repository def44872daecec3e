/*
 * Gives an object handlers for pointer and selection events, set by the game, by scripts or as
 * entries of a template. ListensTo works out from the handlers present which events to ask for,
 * and OnUiEvent hands each one first to the entries, then to the game's handlers, then to the
 * script's function. isDrag lasts from BeginDrag to EndDrag or OnDisable, and clicks are dropped
 * meanwhile, so whoever hears the beginning must hear the end.
 */
#include "ui/EventTriggerListener.h"

#include "core/App.h"
#include "scripting/SoundManager.h"

using namespace engine;
using K = UiEventKind;

namespace mygui {

EventTriggerListener* EventTriggerListener::Get(Needed<SceneObject> go, bool isBaseSound) {
  auto& listener = go->GetOrAddComponent<EventTriggerListener>();
  // A second call gives the same listener and overwrites isSound, with false when the argument is
  // left out.
  listener.isSound = isBaseSound;
  return &listener;
}

EventTriggerListener* EventTriggerListener::GetTab(Needed<SceneObject> go) {
  auto& listener = go->GetOrAddComponent<EventTriggerListener>();
  listener.isTab = true;
  return &listener;
}

EventTriggerListener* EventTriggerListener::LuaGet(Needed<SceneObject> go, int idx) {
  auto& listener = go->GetOrAddComponent<EventTriggerListener>();
  // A graphic that is no raycast target lets touches through, and the listener would not hear of
  // them.
  if (auto* graphic = go->GetComponent<Graphic>()) graphic->raycastTarget = true;
  listener.btnSoundIdx = idx;
  return &listener;
}

// Entries of a kind outside this mask, such as Click, are neither listened for nor called.
static constexpr UiEventMask kEntryKinds =
    MaskOf(K::PotentialDrag, K::BeginDrag, K::EndDrag, K::Drop, K::Scroll, K::Deselect, K::Move, K::Submit, K::Cancel);

UiEventMask EventTriggerListener::ListensTo() const {
  UiEventMask mask = 0;
  auto add = [&](bool wanted, K kind) { mask |= wanted ? MaskOf(kind) : 0; };
  bool drags = !onDrag.Empty() || !onDragWithData.Empty() || onLuaDragWithData || onLuaBeginDrag || onLuaEndDrag;
  add(!onClick.Empty() || onLuaClick, K::Click);
  add(!onDown.Empty() || onLuaDown, K::Down);
  add(!onUp.Empty() || onLuaUp, K::Up);
  add(!onEnter.Empty() || onLuaEnter, K::Enter);
  add(!onExit.Empty() || onLuaExit, K::Exit);
  add(!onSelect.Empty(), K::Select);
  add(!onUpdateSelect.Empty(), K::UpdateSelected);
  for (const Entry& entry : entries) mask |= MaskOf(entry.kind) & kEntryKinds;
  // A release goes to who got the press, and what follows a selection to who was selected.
  add((mask & MaskOf(K::Up)) != 0, K::Down);
  // An entry for Submit alone thus asks for Submit and Select.
  add((mask & MaskOf(K::UpdateSelected, K::Deselect, K::Move, K::Submit, K::Cancel)) != 0, K::Select);
  // An entry for BeginDrag alone asks for BeginDrag, Drag and EndDrag together; a beginning
  // without its end would leave isDrag set.
  drags |= (mask & MaskOf(K::PotentialDrag, K::BeginDrag, K::EndDrag)) != 0;
  add(isDrag, K::EndDrag);  // also when its last handler has left during the drag: clicks wait for it
  return drags ? mask | MaskOf(K::BeginDrag, K::Drag, K::EndDrag) : mask;
}

void EventTriggerListener::Click() {
  if (isDrag) return;
  // A handler may end the object, so a Ref holds it and is tested again before the sound.
  Ref<SceneObject> go = &Owner();
  onClick.Raise(go);
  if (!onLuaClick) return;
  // Read before the call, in which the script may change it. 0 plays the click, 3 the switch and
  // -1 nothing; without onLuaClick there is no sound.
  int sound = btnSoundIdx;
  onLuaClick(go.Get());
  if (sound >= 0 && go && App::soundManager)
    LuaSystem::SoundManager::PlayUISound(sound == 0 ? "Play_ui_click" : "Play_ui_switch", go);
}

void EventTriggerListener::CallEntries(K kind, const PointerEvent& event) {
  if (!(MaskOf(kind) & kEntryKinds)) return;
  // By index, with the size read each time, because a callback may add or remove entries.
  for (size_t i = 0; i < entries.size(); ++i)
    if (entries[i].kind == kind) entries[i].callback.Raise(event);
}

void EventTriggerListener::OnUiEvent(K kind, PointerEvent& event) {
  SceneObject* go = &Owner();
  CallEntries(kind, event);
  // A handler may replace or end what is being called.
  auto script = [&](Function function, const auto&... arguments) {
    if (function) function(arguments...);
  };
  // Built on demand, since only Down and Drag hand the event to a script.
  auto data = [&] { return ValueTraits<PointerEvent>::To(event); };
  switch (kind) {
    case K::Click: return Click();
    case K::Down: return onDown.Raise(go), script(onLuaDown, go, data());
    case K::Up: return onUp.Raise(go), script(onLuaUp, go);
    case K::Enter: return onEnter.Raise(go), script(onLuaEnter, go);
    case K::Exit: return onExit.Raise(go), script(onLuaExit, go);
    // The flag changes before the script's function runs, here and at EndDrag, so ListensTo sees
    // the new state if it is asked from there.
    case K::BeginDrag: return isDrag = true, script(onLuaBeginDrag, go);
    case K::Drag:
      onDrag.Raise(go);
      onDragWithData.Raise(go, event);
      return script(onLuaDragWithData, go, data());
    case K::EndDrag: return isDrag = false, script(onLuaEndDrag, go);
    case K::Select: return onSelect.Raise(go);
    case K::UpdateSelected: return onUpdateSelect.Raise(go);
    // The other kinds have no handlers of their own; CallEntries has served them.
    default: return;
  }
}

void EventTriggerListener::OnDestroy() {
  // Lets go of the script functions; the game's handlers are not cleared here.
  onLuaClick = onLuaDown = onLuaUp = onLuaDragWithData = {};
  onLuaExit = onLuaEnter = onLuaBeginDrag = onLuaEndDrag = {};
}

static void DescribeListener() {
  using L = EventTriggerListener;
  Describe<PointerEvent>("PointerEventData")
      .Field("pointerId", &PointerEvent::id)
      .Field("position", &PointerEvent::position)
      .Field("delta", &PointerEvent::delta)
      .Field("pressPosition", &PointerEvent::pressPosition)
      .Field("dragging", &PointerEvent::dragging)
      .Field("eligibleForClick", &PointerEvent::eligibleForClick);
  // The same kinds as in kEntryKinds; the two lists have to change together.
  DescribeEnum("UiEventKind")
      .Constant("PotentialDrag", K::PotentialDrag)
      .Constant("BeginDrag", K::BeginDrag)
      .Constant("EndDrag", K::EndDrag)
      .Constant("Drop", K::Drop)
      .Constant("Scroll", K::Scroll)
      .Constant("Deselect", K::Deselect)
      .Constant("Move", K::Move)
      .Constant("Submit", K::Submit)
      .Constant("Cancel", K::Cancel);
  Describe<L::Entry>("mygui.EventTriggerListener.Entry")
      .Field("kind", &L::Entry::kind)
      .Field("callback", &L::Entry::callback);
  // A Handlers field reads back the function last assigned, not those the game added, and
  // assigning one removes them all.
  Describe<L>("mygui.EventTriggerListener", "Component")
      .Field("entries", &L::entries)
      .Static("Get", &L::Get)
      .Static("GetTab", &L::GetTab)
      .Static("LuaGet", &L::LuaGet)
      .Field("onClick", &L::onClick)
      .Field("onDown", &L::onDown)
      .Field("onEnter", &L::onEnter)
      .Field("onExit", &L::onExit)
      .Field("onUp", &L::onUp)
      .Field("onSelect", &L::onSelect)
      .Field("onUpdateSelect", &L::onUpdateSelect)
      .Field("onDrag", &L::onDrag)
      .Field("onDragWithData", &L::onDragWithData)
      .Field("onLuaClick", &L::onLuaClick)
      .Field("onLuaDown", &L::onLuaDown)
      .Field("onLuaUp", &L::onLuaUp)
      .Field("onLuaDragWithData", &L::onLuaDragWithData)
      .Field("onLuaExit", &L::onLuaExit)
      .Field("onLuaEnter", &L::onLuaEnter)
      .Field("onLuaBeginDrag", &L::onLuaBeginDrag)
      .Field("onLuaEndDrag", &L::onLuaEndDrag)
      .Operation("OnPointerClick", &TellListener<L, K::Click>)
      .Operation("OnPointerDown", &TellListener<L, K::Down>)
      .Operation("OnPointerUp", &TellListener<L, K::Up>)
      .Operation("OnPointerEnter", &TellListener<L, K::Enter>)
      .Operation("OnPointerExit", &TellListener<L, K::Exit>)
      .Operation("OnBeginDrag", &TellListener<L, K::BeginDrag>)
      .Operation("OnDrag", &TellListener<L, K::Drag>)
      .Operation("OnEndDrag", &TellListener<L, K::EndDrag>)
      .Operation("OnDrop", &TellListener<L, K::Drop>)
      .Operation("OnSelect", &TellListener<L, K::Select>)
      .Operation("OnUpdateSelected", &TellListener<L, K::UpdateSelected>);
}
static const engine::Description kListenerTypes(&DescribeListener);

}  // namespace mygui
