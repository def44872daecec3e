// The root of the application: brings the game up, tears it down for a restart, and holds what lives across scenes.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/SceneObject.h"

namespace LuaSystem {
class LuaManager;
class PanelManager;
class SoundManager;
}  // namespace LuaSystem
namespace mygui {
class UguiManager;
}
class YIM;

// An event whose listeners may be added and removed on any thread, without a lock.
template <class... Args>
class AppEvent {
 public:
  using Handler = std::shared_ptr<std::function<void(Args...)>>;
  Handler Add(std::function<void(Args...)> call) {
    auto handler = std::make_shared<std::function<void(Args...)>>(std::move(call));
    Change([&](List& list) { list.push_back(handler); });
    return handler;
  }
  void Remove(const Handler& handler) {
    Change([&](List& list) { std::erase(list, handler); });
  }
  void Raise(Args... args) const {
    if (auto list = handlers_.load())
      for (const Handler& handler : *list) (*handler)(args...);
  }

 private:
  using List = std::vector<Handler>;
  template <class Edit>
  void Change(Edit edit) {
    auto seen = handlers_.load();
    std::shared_ptr<const List> changed;
    do {
      List list = seen ? *seen : List();
      edit(list);
      changed = std::make_shared<const List>(std::move(list));
    } while (!handlers_.compare_exchange_weak(seen, changed));
  }
  std::atomic<std::shared_ptr<const List>> handlers_;
};

struct App {
  static inline engine::Ref<engine::Component> main;  // none after a teardown
  static inline std::shared_ptr<mygui::UguiManager> uiManager;
  static inline LuaSystem::LuaManager* luaManager = nullptr;  // none unless scripts are running
  static inline std::shared_ptr<LuaSystem::PanelManager> panleManager;
  static inline std::shared_ptr<LuaSystem::SoundManager> soundManager;
  static inline std::shared_ptr<YIM> yimManager;
  static inline bool isFirstInit = true;

  static inline AppEvent<> PrepUpdateEvent, UpdateEvent, LateUpdateEvent, FixedUpdateEvent, OnGUIEvent, OnGUIEvent2,
      OnApplicationQuitEvent;
  static inline AppEvent<bool> OnApplicationFocusEvent, OnApplicationPauseEvent;

  // Starts the whole game, with the process or after a restart.
  static engine::Routine InitGame(engine::Ref<engine::Component> root);
  static void InitOnce();
  static engine::Routine InitEveryTime();
  static void InitEventHandlers();
  // Starts the watchdog.
  static void DoStart();
  // Asked by components that start the game. If it runs already, the second starter is destroyed and this gives true.
  static bool EndsSecond(engine::Component& starter);
  // Ends everything but what belongs to the process, at the end of this frame.
  static void DoDestory();
  static engine::Routine Destory();

  // Called by a program that raises UpdateEvent itself instead of running the root component.
  static void OnUpdate();
  static void OnAppQuit() {}
  static void UpdateConfig() {}
  static void CheckBuildOptions() {}  // only an editor has something to say here

  static const std::string& GetPersistentPath();
  // The folder of this name, created when it is missing.
  static std::string GetLocalSavePath(const std::string& folder);
  static const std::string& GetAssetPath();

  // Raised regularly by whoever wants to be watched. If it stays the same for 3 seconds, the watchdog calls the hook.
  static inline std::atomic<int> _update_count = 0;
  static void DumpDeadLoop() {}
  static void DeamonThread();  // the watchdog's work
  // Stops the watchdog when the process ends.
  static void StopWatchdog();
};

// Copies of the engine's clocks, taken when the game started.
struct AppTime {
  static inline float time = 0, deltaTime = 0, realtimeSinceStartup = 0, unscaledTime = 0, unscaledDeltaTime = 0;
  static void OnRefresh();
};

// Facts about the device, found when the graphics tier was chosen. The root component carries them.
struct DeviceProfile {
  static inline std::string deviceModel = "Default";
  static inline int systemMem = 0, coreNum = 0, cpuFreq = 0;
};
