// Makes any object of the interface answer to fingers, for the game and for scripts.
#pragma once

#include <functional>

#include "engine/PointerEvents.h"
#include "engine/Records.h"
#include "engine/Ui.h"

namespace mygui {

// Handlers in the order of adding. Assigning a function puts it in place of them all.
template <class... A>
class Handlers : public engine::Event<A...> {
 public:
  using Call = std::function<void(A...)>;
  Handlers() = default;
  Handlers(const Handlers&) {}
  Handlers& operator=(const Handlers&) { return *this; }
  Handlers& operator=(Call call) {
    this->Clear();
    assigned = call;
    if (call) this->Add(std::move(call));
    return *this;
  }
  Call assigned;  // what a script reads
};

class EventTriggerListener : public engine::Component, public engine::UiListener {
 public:
  using VoidDelegate = std::function<void(engine::SceneObject*)>;
  using DragDelegate = std::function<void(engine::SceneObject*, const engine::PointerEvent&)>;

  Handlers<engine::SceneObject*> onClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect, onDrag;
  Handlers<engine::SceneObject*, const engine::PointerEvent&> onDragWithData;
  // A click of a script makes a sound.
  engine::Function onLuaClick, onLuaDown, onLuaUp, onLuaDragWithData, onLuaExit, onLuaEnter, onLuaBeginDrag,
      onLuaEndDrag;
  // What a template binds. It hears the kinds that have no handlers above, and drags as they begin and end.
  struct Entry {
    engine::UiEventKind kind = engine::UiEventKind::Drop;
    engine::UiEvent<const engine::PointerEvent&> callback;
    void Repoint() { callback.Repoint(); }
  };
  engine::Records<Entry> entries;
  bool isTab = false, isSound = true;  // recorded only
  int btnSoundIdx = 0;                 // less than 0: none, 0: the click, more: the switch

  // On the object, added when missing.
  static EventTriggerListener* Get(engine::Needed<engine::SceneObject> go, bool isBaseSound = false);
  static EventTriggerListener* GetTab(engine::Needed<engine::SceneObject> go);
  static EventTriggerListener* LuaGet(engine::Needed<engine::SceneObject> go, int idx);

  // Only to the events that have a handler; all others go on to the objects around this one.
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
  void OnDisable() override { isDrag = false; }
  void OnDestroy() override;

 private:
  void Click();
  void CallEntries(engine::UiEventKind kind, const engine::PointerEvent& event);
  bool isDrag = false;
};

}  // namespace mygui

template <class... A>
struct engine::ValueTraits<mygui::Handlers<A...>> {
  using Call = std::function<void(A...)>;
  static const char* Name() { return "function"; }
  static Value To(const mygui::Handlers<A...>& value) { return ValueTraits<Call>::To(value.assigned); }
  static Fit Fits(const Value& value) { return ValueTraits<Call>::Fits(value); }
  static Call From(const Value& value) { return ValueTraits<Call>::From(value); }
};
