/*
 * Keeps the register of modules and runs their life-cycle operations. The constructor enters a
 * module into a list, which fixes the order of calls, and into a map, which keeps type names
 * unique. InitMVCs and Fire walk the list and call the modules through Guarded, so one that throws
 * is reported and the next still gets its turn.
 */
#include "core/Modules.h"

#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Task.h"

std::vector<ModuleBase*> ModuleBase::ModuleList;
std::map<std::string, ModuleBase*> ModuleBase::ModuleMap;
bool MM::is_init_app = false;

ModuleBase::ModuleBase(const std::string& type) {
  // Tested before either container changes, so a refused module leaves no trace in the register.
  if (ModuleMap.contains(type)) {
    Log::LogError("key exist! key:{0}", type);
    throw std::invalid_argument("module " + type + " exists already");
  }
  ModuleList.push_back(this);
  ModuleMap[type] = this;
}

void Control::HidePanels(engine::Component* panels, engine::SceneObject* obj) {
  if (panels) panels->Owner().SetActive(false);
  if (obj) obj->SetActive(false);
}
void Control::ShowPanels(engine::Component* panels) {
  if (panels) panels->Owner().SetActive(true);
}

MM& MM::Get() {
  static auto* modules = new MM;  // never destroyed: the modules live as long as the process
  return *modules;
}

static void Guarded(ModuleBase& module, void (ModuleBase::*operation)()) {
  Guarded([&] { (module.*operation)(); });
}

engine::Routine MM::InitMVCs() {
  Log::LogGameState("FireOnAppInit");
  // Counts by index, because a module registered during a pause would make iterators into the list
  // invalid.
  for (size_t i = 0; i < ModuleBase::ModuleList.size(); ++i) {
    Guarded(*ModuleBase::ModuleList[i], &ModuleBase::OnAppInit);
    if (FrameTime::IsFrameTimeout()) co_yield nullptr;
  }
  is_init_app = true;
  co_yield 0;
}

static void Fire(const char* name, void (ModuleBase::*operation)()) {
  Log::LogGameState(name);
  for (ModuleBase* module : ModuleBase::ModuleList) Guarded(*module, operation);
  Log::LogGameState(std::string(name) + " done");
}
void MM::FireOnPrepFirstEnterScene() { Fire("FireOnPrepFirstEnterScene", &ModuleBase::OnPrepFirstEnterScene); }
void MM::FireOnPostFirstEnterScene() { Fire("FireOnPostFirstEnterScene", &ModuleBase::OnPostFirstEnterScene); }
