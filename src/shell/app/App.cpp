/*
 * Brings the game up, drives it frame by frame and takes it down again so that it can start anew.
 * Main::Awake turns away a second root; Main::Start runs App::InitGame, which does the one-time
 * setup on the first run and the rest on each run. App::Destory undoes the latter at the end of a
 * frame and clears the static main, which allows the next root to start. Beside this, a watchdog
 * thread observes the update counter and calls DumpDeadLoop when it stands still.
 */
#include "app/Main.h"

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <thread>

#include "app/GameLoader.h"
#include "config/LocalizationMgr.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Task.h"
#include "core/TimerHelper.h"
#include "engine/BundleFetch.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "facade/LuaTransBase.h"
#include "launch/Launch.h"
#include "net/NetworkControl.h"
#include "net/TcpManager.h"
#include "online/LanNetwork.h"
#include "online/LuaLanControl.h"
#include "platform/YIM.h"
#include "race/GhostBattle.h"
#include "race/RzGame.h"
#include "resource/PatchedCopies.h"
#include "resource/ResourceManager.h"
#include "resource/VersionHelper.h"
#include "scripting/LuaManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "tutorial/TutorialManager.h"
#include "ui/Badges.h"
#include "ui/ItemCell.h"
#include "ui/PanelManager.h"
#include "ui/ScreenFit.h"
#include "ui/UguiManager.h"

using engine::Routine;
using LuaSystem::ResourceManager;

// ---- coming up ----

Routine App::InitGame(engine::Ref<engine::Component> root) {
  // What InitOnce sets up outlives a restart of the game. A second run would add the event
  // handlers twice.
  if (isFirstInit) {
    InitOnce();
    isFirstInit = false;
  }
  main = root;
  Task::host = root;
  // The root's parent is kept, not just the root itself; Destory later destroys the same parent.
  engine::Persist(*root->Owner().Parent());
  co_yield InitEveryTime();
}

void App::InitOnce() {
  Patch::VersionHelper::Init();
  static engine::Connection messages =
      engine::console::OnMessage().Connect([](const engine::console::Message& message) {
        MyExpception::OnLogCallback(message.text, message.stack, message.kind);
      });
  AppTime::OnRefresh();
  InitEventHandlers();
  soundManager = std::make_shared<LuaSystem::SoundManager>();
  yimManager = std::make_shared<YIM>();
  MM::Get().m_gameLoader->StartDownloadAndLoadRes();
}

void App::InitEventHandlers() {
  UpdateEvent.Add(&App::OnUpdate);
  OnApplicationQuitEvent.Add(&App::OnAppQuit);
}

void App::OnUpdate() {
  // Until the flag is set, neither the clock nor the tasks advance here.
  if (!MM::is_init_app) return;
  FrameTime::StartFrame(engine::Time::targetFrameRate);
  AppTime::OnRefresh();
  // The tasks count in whole milliseconds: 1.5 seconds become 1500.
  Task::UpdateAll(static_cast<int64_t>(engine::Time::time * 1000.0f));
}

Routine App::InitEveryTime() {
  uiManager = std::make_shared<mygui::UguiManager>();
  uiManager->Init();
  luaManager = &LuaSystem::LuaManager::Instance();
  panleManager = std::make_shared<LuaSystem::PanelManager>();
  RzGame::DoDestory();  // it may have read the tables before they were updated
  if (!RzGame::Instance()) {
    Log::LogError("No RzGame Instance. Will quit");
    engine::frame::Quit(1);
  }
  LocalizationMgr::Init();
  // The order matters from here on: the scripts start only after the resources are up, and the
  // managers below only after the scripts have started.
  co_yield ResourceManager::Init();
  co_yield luaManager->AsynInitStart(true);
  RedPointManager::Init();
  NewTagManager::Init();
  TutorialManager::Init();
  ItemCellHelper::Init();
  luaManager->LuaGC();
  engine::UnloadUnusedAssets();
}

// True means that the starter is already destroyed, so the caller must return at once without
// touching its members.
bool App::EndsSecond(engine::Component& starter) {
  if (!main) return false;
  engine::console::Error("the game runs already; nothing is started by " + starter.Name());
  engine::DestroyNow(&starter);
  return true;
}

// ---- going down ----

void App::DoDestory() {
  if (main) main->StartRoutine(Destory());
}

Routine App::Destory() {
  // Waiting for the end of the frame keeps objects from vanishing while other components are still
  // being updated in it.
  co_yield engine::EndOfFrame();
  // Checked again after the wait, since another Destory may have cleared it in the meantime. The
  // resets below the block are done in either case.
  if (main) {
    ResourceManager::Clear(false);
    if (luaManager) LuaSystem::LuaManager::DoDestroy();
    luaManager = nullptr;
    engine::DestroyNow(main->Owner().Parent());  // this routine belongs to the root, but still runs to its end
    main = nullptr;
    LuaSystem::LuaLanControl::Instance().CloseUpd();  // others would wait in the room until the game is back
  }
  LuaSystem::GhostBattle::OnGhostFileError = nullptr;
  RzGame::DoDestory();
  engine::Time::timeScale = 1;  // a race may have stood still
  TimerHelper::StopAll();       // also stops timers that the root's components started while they ended
}

// ---- the watchdog ----

namespace {

struct Watchdog {
  std::thread thread;
  std::mutex mutex;
  std::condition_variable wake;
  bool stop = false;

  // True after the full time, false as soon as a stop is asked for. The predicate also covers
  // wakeups without a cause and a stop that came before the wait began.
  bool Sleep(int milliseconds) {
    std::unique_lock lock(mutex);
    return !wake.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return stop; });
  }
  ~Watchdog() { Stop(); }
  void Stop() {
    {
      // The flag changes under the lock. Otherwise the notification could fall between the
      // sleeper's check and its wait, and the sleeper would notice the stop only after its full
      // time.
      std::lock_guard lock(mutex);
      stop = true;
    }
    wake.notify_all();
    // Stop can run twice, through StopWatchdog and then the destructor; the second time there is
    // no thread left to join. Destroying a std::thread that is still joinable would terminate the
    // program.
    if (thread.joinable()) thread.join();
  }
};
Watchdog watchdog;

}  // namespace

// Looks every three seconds whether the counter has grown. If it is 500 at two checks in a row,
// there is one dump, and then the thread waits until the counter differs from 500. So one
// standstill gives one dump, however long it lasts.
void App::DeamonThread() {
  int last = _update_count;
  while (watchdog.Sleep(3000)) {
    int now = _update_count;
    if (now > last) {
      last = now;
      continue;
    }
    DumpDeadLoop();
    while (_update_count == last)
      if (!watchdog.Sleep(1000)) return;
  }
}

void App::DoStart() {
  CheckBuildOptions();
  // A second call starts no second thread. After StopWatchdog the stop flag remains set, so the
  // watchdog does not come back either.
  if (!watchdog.thread.joinable() && !watchdog.stop) watchdog.thread = std::thread(&App::DeamonThread);
}
void App::StopWatchdog() { watchdog.Stop(); }

// ---- folders ----

const std::string& App::GetPersistentPath() { return engine::files::PersistentFolder(); }

std::string App::GetLocalSavePath(const std::string& folder) {
  if (folder.empty()) return GetPersistentPath();
  std::string path = GetPersistentPath() + "/" + folder;
  // Does nothing if the folder exists, and throws if it cannot be created.
  std::filesystem::create_directories(path);
  return path;
}

const std::string& App::GetAssetPath() {
  static std::string path;
  if (path.empty()) {
    // The slash at the end is kept in the result, so a file name can be appended directly.
    path = GetLocalSavePath("assets/");
    Log::LogGameState("GetAssetPath, init:{0}", path);
  }
  return path;
}

void AppTime::OnRefresh() {
  time = engine::Time::time;
  deltaTime = engine::Time::deltaTime;
  realtimeSinceStartup = engine::Time::RealtimeSinceStartup();
  unscaledTime = engine::Time::unscaledTime;
  unscaledDeltaTime = engine::Time::unscaledDeltaTime;
}

// ---- the root component ----

void Main::Awake() {
  if (App::EndsSecond(*this)) return;
  ScreenFit::Init();
  LuaSystem::SoundManager::Init();
  Log::LogInfo("Main awake");
  engine::ClearBundleCache();
}

void Main::Start() { StartRoutine(Run()); }

Routine Main::Run() {
  Log::LogInfo("Main start");
  // The routine is started by its handle and polled each frame, so that its failure can be read
  // here afterwards.
  engine::RoutineHandle start = StartRoutine(App::InitGame(this));
  while (!start->done) co_yield nullptr;
  engine::Transform* loading = GetTransform().Find("LoadingRoot");
  // An inactive LoadingRoot counts as the sign that the menu is up. If it is missing or still
  // active, a failure leads back to the launch screen.
  bool hasMenu = loading && !loading->Owner().ActiveSelf();
  if (!start->failed || hasMenu) co_return;
  // Returns to the launch screen, which reports the failure.
  Launch::HasFailed = !PatchedCopies::RefuseAll("the game does not come up");
  LuaSystem::LuaTransBase::Destory();
}

void Main::Update() {
  // Others wait for nobody who looks away, and their game server may begin a race at any time.
  MM::Get().network->Update();
  RzInGameType race = Race().inGameType;
  if (!isFoucs && race != RzInGameType::IGT_Lan && race != RzInGameType::IGT_Wan) return;
  TcpManager::Update();
  TutorialManager::Update();
  Task::UpdateAll(TaskClock(engine::Time::time));
}

void Main::OnApplicationFocus(bool focused) {
  isFoucs = focused;
  LuaSystem::LuaUtil::CallMethod("Game", "OnApplicationFocus", focused);
}
void Main::OnApplicationPause(bool paused) { LuaSystem::LuaUtil::CallMethod("Game", "OnApplicationPause", paused); }

// The scripts are told last, when the voice login and the network connections have already been
// given up. The voice manager is null if the game quits before InitOnce.
void Main::OnApplicationQuit() {
  Log::LogInfo("Main quit");
  if (App::yimManager) App::yimManager->LogOut();
  MM::Get().network->Close();
  LanNetwork::Instance().CloseHost();
  LuaSystem::LuaUtil::CallMethod("Game", "OnApplicationQuit");
}

void Main::DisableEventSystem(bool disable) {
  if (engine::Transform* events = Owner().Parent()->GetTransform().Find("EventSystem"))
    events->Owner().SetActive(!disable);
}

void StartGame::Awake() {
  if (RzGame::Instance()) return;
  engine::console::Error("No RzGame Instance. Will quit");
  engine::frame::Quit(1);
}

static void DescribeApp() {
  engine::Describe<Main>("Main", "Component");
  engine::Describe<StartGame>("StartGame", "Component");
}
static const engine::Description kAppTypes(&DescribeApp);
