/*
 * Hands the game's services to scripts, calls script functions after a delay, and leads back to
 * the launch scene. The getters look a service up at each call, so a script gets the one that
 * exists at that moment, or none. A delayed call goes from CallTimeFunc into the routine
 * OneTimeCall, which the task scheduler drives. The table at the end makes all this known to
 * scripts under fixed names.
 */
#include "facade/LuaTransBase.h"

#include "core/App.h"
#include "core/Modules.h"
#include "core/Task.h"
#include "core/Vibration.h"
#include "engine/Console.h"
#include "engine/SceneLoading.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "net/NetworkControl.h"
#include "online/LuaLanControl.h"
#include "platform/YIM.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "showroom/UI3DControl.h"
#include "ui/PanelManager.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace LuaSystem {

static Routine OpenLaunch() {
  co_yield EndOfFrame();
  scenes::Load("launch");
}

// Scripts may open another scene later in the same frame. The launch scene comes last, so that it is the one that
// stays.
void LuaTransBase::Destory() {
  // The wait for the end of the frame needs a component to run the routine. Without App::main
  // there is none, so the scene is loaded at once.
  if (App::main)
    App::main->StartRoutine(OpenLaunch());
  else
    scenes::Load("launch");
  // With App::main this runs before the launch scene is loaded, because OpenLaunch is still
  // waiting for the end of the frame.
  App::DoDestory();
}

LuaTimerManager& LuaTimerManager::Instance() {
  static LuaTimerManager manager;
  return manager;
}

// The coroutine takes its parameters by value, so the reference to the object and the function
// outlive this call.
void LuaTimerManager::CallTimeFunc(float time, Object* obj, Function func) {
  Task::Run(OneTimeCall(time, obj, std::move(func)));
}

Routine LuaTimerManager::OneTimeCall(float time, Ref<Object> obj, Function func) {
  // Even with a time of 0 or less, the function is not called from within CallTimeFunc but in a
  // later step of the task.
  co_yield 0;
  // Each pass waits one second, which is 10000 units of the task clock. A time of 2.5 passes the
  // test at 2.5, 1.5 and 0.5, so it waits three seconds.
  for (; time > 0; time -= 1) co_yield 10000;
  func(obj.Get());
}

static void DescribeLuaTransBase() {
  // Services that a start of the game creates are none until then. So scripts that load earlier never get a service of
  // the start before.
  auto onJson = +[](const std::string& data, const Function& func) {
    // Counts UTF-16 units, not bytes: a text of one "é" has length 1 here, though it takes two
    // bytes in UTF-8. OnCallLuaFunc below logs bytes.
    console::Warning("OnJsonCallback data:>>" + data + " lenght:>>" + std::to_string(ToUtf16(data).size()));
    if (func) func(data);
  };
  auto onBytes = +[](const std::string& data, const Function& func) {
    if (func) func(data);
    console::Warning("OnCallLuaFunc length:>>" + std::to_string(data.size()));
  };
  // Returns the name itself when the type is known and none otherwise, so scripts can only use it
  // to test whether a type exists.
  auto getType = +[](const std::string& name) {
    const TypeInfo* type = FindType(name);
    return type ? Value(name) : Value();
  };
  Describe<LuaTransBase>("LuaSystem.LuaTransBase")
      .Static(
          "GetYIMManager", +[] { return App::yimManager; })
      .Static(
          "GetPanelManager", +[] { return App::main ? App::panleManager : nullptr; })
      .Static(
          "GetNetManager", +[] { return MM::Get().network; })
      .Static(
          "GetRzData", +[] { return &RzData::Instance(); })
      .Static(
          "GetSystemUIManager", +[] { return App::main ? App::uiManager : nullptr; })
      .Static(
          "GetVibrationMgr", +[] { return &Vibration::Instance(); })
      .Static(
          "GetSoundManager", +[] { return App::soundManager; })
      .Static(
          "GetLuaTimerMgr", +[] { return &LuaTimerManager::Instance(); })
      .Static(
          "GetMagicShow", +[] { return MM::Get().MagicShow; })
      .Static(
          "GetLuaUpdControl", +[] { return &LuaLanControl::Instance(); })
      .Static("GetType", getType)
      .Static("OnCallLuaFunc", onBytes)
      .Static("OnJsonCallFunc", onJson)
      .Static("Destory", &LuaTransBase::Destory);
  // The property "Instance" and GetLuaTimerMgr above lead to the same object.
  Describe<LuaTimerManager>("LuaSystem.LuaTimerManager")
      .StaticProperty("Instance", &LuaTimerManager::Instance)
      .Operation("CallTimeFunc", &LuaTimerManager::CallTimeFunc);
}
static const engine::Description kLuaTransBaseTypes(&DescribeLuaTransBase);

}  // namespace LuaSystem
