/*
 * Passes the life cycle and the clicks of a view object on to the script table that has the
 * object's name. Awake puts this component and its transform into that table and OnDestroy takes
 * them out again; in between, a view that is hidden may swap its pictures out and gets them back
 * when it is shown. Button functions are held in shared pointers, so they can be released while
 * the buttons live on. ThreadManager keeps a bounded queue of events under a lock.
 */
#include "scripting/LuaBehaviour.h"

#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "scripting/SoundManager.h"
#include "ui/SpriteReplace.h"

using namespace engine;

namespace LuaSystem {

// A device with 1024 megabytes switches the swapping on, one with 1536 does not.
void LuaBehaviour::Init() { UseViewSpriteReplace = Device::SystemMemoryMegabytes() < 1536; }

void LuaBehaviour::BindView(bool bind) {
  // The name is read at each call, so renaming the object between Awake and OnDestroy would leave
  // the old table bound.
  std::string view = Owner().name;
  if (LuaValue::GetTable(view).IsNone()) return;
  LuaValue::Set(view + ".luaBehaviour", bind ? Value(this) : Value());
  LuaValue::Set(view + ".transform", bind ? Value(&GetTransform()) : Value());
}

void LuaBehaviour::Awake() {
  // Comes first, so that the script's Awake can already use luaBehaviour and transform.
  BindView(true);
  LuaUtil::CallMethod(Owner().name, "Awake", &Owner());
}
void LuaBehaviour::Start() { LuaUtil::CallMethod(Owner().name, "Start"); }

void LuaBehaviour::OnEnable() {
  // The pictures are back before the script's OnEnable runs. The helper is removed once nothing is
  // replaced any more; the next hiding adds a new one.
  if (auto* swapped = GetComponent<SpriteReplaceRoot>(); swapped && Owner().name.ends_with("View")) {
    swapped->RevertSprite(false);
    if (!swapped->IsReplaced()) DestroyNow(swapped);
  }
  LuaUtil::CallMethod(Owner().name, "OnEnable");
}
void LuaBehaviour::OnDisable() {
  // The script runs before the pictures are swapped out. The swap is for objects directly below
  // one whose name ends in "Panel".
  LuaUtil::CallMethod(Owner().name, "OnDisable");
  if (!UseViewSpriteReplace || !Owner().Parent() || !Owner().Parent()->name.ends_with("Panel")) return;
  auto* swapped = GetComponent<SpriteReplaceRoot>();
  if (!swapped) {
    swapped = Owner().AddComponent<SpriteReplaceRoot>();
    swapped->DisableAuto = true;
    SpriteReplaceMgr::RemoveRoot(swapped);
  }
  swapped->Replace();
}

void LuaBehaviour::OnDestroy() {
  // The script's Destroy still finds its table bound, as unbinding comes after it. Memory is
  // cleared last, when these references are gone.
  ClearClick();
  LuaUtil::CallMethod(Owner().name, "Destroy");
  BindView(false);
  LuaUtil::ClearMemory();
  console::Info("~" + Owner().name + " was destroy!");
}

void LuaBehaviour::OnClick() { LuaUtil::CallMethod(Owner().name, "OnClick"); }
void LuaBehaviour::OnClickEvent(SceneObject* object) { LuaUtil::CallMethod(Owner().name, "OnClick", object); }

void LuaBehaviour::AddClick(SceneObject* object, Function function, int soundIdx) {
  if (!object || !function) return;
  auto handler = std::make_shared<Function>(std::move(function));
  buttons.emplace(object->name, handler);
  object->GetOrAddComponent<Button>().onClick.event.Add([object = Ref<SceneObject>(object), handler, soundIdx] {
    // The number just switches the sound: 0 and 5 play the same one.
    if (soundIdx >= 0) SoundManager::PlayUISound("Play_ui_click", object);
    if (*handler)
      (*handler)(object);
    else
      console::Warning("click on a button whose function was released");
  });
}

void LuaBehaviour::RemoveClick(SceneObject* object) {
  // A name that was not remembered leaves the button untouched. Otherwise Clear takes off all its
  // listeners, not just the one added first.
  if (!object || !buttons.erase(object->name)) return;
  if (auto* button = object->GetComponent<Button>()) button->onClick.event.Clear();
}

void LuaBehaviour::ClearClick() {
  // Empties the function inside the shared pointer, since dropping the map's share alone would
  // leave the listener's copy of the pointer holding it.
  for (auto& [name, handler] : buttons) *handler = {};
  buttons.clear();
}

std::mutex ThreadManager::m_lockObject;
std::queue<ThreadEvent> ThreadManager::events;
std::function<void(const NotiData&)> ThreadManager::func;

void ThreadManager::AddEvent(const ThreadEvent& ev, std::function<void(const NotiData&)> fun) {
  std::lock_guard lock(m_lockObject);
  // The newest callback replaces the former one for the whole queue. The 101st event pushes out
  // the oldest, so at most 100 stay.
  func = std::move(fun);
  events.push(ev);
  if (events.size() > kMost) events.pop();
}

static void DescribeLuaBehaviour() {
  using B = LuaBehaviour;
  Describe<B>("LuaSystem.LuaBehaviour", "Component")
      .StaticField("UseViewSpriteReplace", &B::UseViewSpriteReplace)
      .Static("Init", &B::Init)
      .Operation("AddClick", &B::AddClick)
      .Operation("RemoveClick", &B::RemoveClick)
      .Operation("ClearClick", &B::ClearClick)
      .Operation("OnClick", &B::OnClick)
      .Operation("OnClickEvent", &B::OnClickEvent);
  Describe<ThreadEvent>("ThreadEvent")
      .Constructor<>()
      .Field("Key", &ThreadEvent::Key)
      .Field("evParams", &ThreadEvent::evParams);
  Describe<NotiData>("NotiData").Field("evName", &NotiData::evName).Field("evParam", &NotiData::evParam);
  Describe<ThreadManager>("LuaSystem.ThreadManager", "Component").Static("AddEvent", &ThreadManager::AddEvent);
}
static const engine::Description kLuaBehaviourTypes(&DescribeLuaBehaviour);

}  // namespace LuaSystem
