// The whole application without a window: its start, its pump and its restart, with a small script in place of the
// menus.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/GameLoader.h"
#include "app/Main.h"
#include "app/Types.h"
#include "core/Immortal.h"
#include "core/Log.h"
#include "core/Task.h"
#include "engine/Bundle.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Time.h"
#include "online/LanNetwork.h"
#include "race/RzGame.h"
#include "race/SceneControl.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr char kGame[] = R"lua(
Game = {}
function Game.OnInitOK() Log.AddTempLog("started") end
function Game.OnApplicationFocus(on) Log.AddTempLog("focus " .. tostring(on)) end
function Game.OnApplicationPause(on) Log.AddTempLog("pause " .. tostring(on)) end
)lua";

Bytes BytesOf(std::string_view text) { return Bytes(text.begin(), text.end()); }

// Counts how often it ended, and starts a timer while it does.
struct LastWords : Component {
  static inline int said = 0;
  static inline bool timerRan = false;
  static Routine Late() {
    co_yield Seconds(0.1f);
    timerRan = true;
  }
  void OnDestroy() override {
    ++said;
    Immortal::StartCoroutine(Late());
  }
};

class AppTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    char path[] = "/tmp/app-test-XXXXXX";
    folder = mkdtemp(path);
    std::string packaged = folder + "/content";
    files::SetFolders(packaged, folder + "/data", folder + "/cache");
    fs::create_directories(packaged);
    fs::copy_file(CONTENT_DIR "/builtin.ab", packaged + "/builtin.ab");
    BundleWriter scripts;
    scripts.items.push_back({"Game.lua.bytes", "text", BytesOf(kGame)});
    files::Write(packaged + "/lua/lua_logics.ab", scripts.Write());
    BundleManifest manifest;
    manifest.bundles["lua/lua_logics.ab"] = {"00", {}};
    BundleWriter list;
    list.items.push_back({"AssetBundleManifest", "manifest", BytesOf(manifest.ToText())});
    files::Write(packaged + "/StreamingAssets", list.Write());
    app::RegisterAllTypes();
  }
  static void TearDownTestSuite() {
    App::StopWatchdog();
    frame::Shutdown();
    fs::remove_all(folder);
  }

  // As the launch scene does it when it is done.
  static void PlaceGameRoot() {
    auto* root = SceneObject::Create("GameRootView");
    SceneObject::Create("Main", &root->GetTransform())->AddComponent<Main>();
    root->AddComponent<LastWords>();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) frame::Run(0.01f);
  }
  static inline std::string folder;
};

}  // namespace

TEST_F(AppTest, StartsRunsAndStartsAgain) {
  // The modules' first work is a task. It begins in the first pass, which is the first frame's, and takes three.
  PlaceGameRoot();
  EXPECT_FALSE(MM::is_init_app);
  Frames(1);
  EXPECT_TRUE(MM::is_init_app);
  EXPECT_TRUE(scenes::FindObject("TrackRoot"));
  GameLoaderModel& loader = *MM::Get().m_gameLoader->model;
  Frames(1);
  EXPECT_EQ(loader.state, PluginState::None);
  Frames(1);
  EXPECT_EQ(loader.state, PluginState::StartPlugin);
  EXPECT_EQ(loader.contorl, nullptr);
  EXPECT_EQ(MM::Get().scene->model->control, MM::Get().scene);
  auto modules = ModuleBase::ModuleList;
  EXPECT_EQ(modules, (std::vector<ModuleBase*>{ModuleBase::ModuleMap["GameNet.NetworkControl"], MM::Get().m_gameLoader,
                                               &loader, ModuleBase::ModuleMap["UI3DControl"], MM::Get().scene,
                                               MM::Get().scene->model.get()}));
  EXPECT_ANY_THROW(SceneControl());
  EXPECT_EQ(ModuleBase::ModuleList, modules) << "a second one of a kind is refused";
  Frames(20);
  EXPECT_EQ(Log::GetTempLog(), "started");

  // Without focus the tasks stand still; the scripts hear of it.
  int steps = 0;
  Task::DelayCall("", 1, [&] { ++steps; });  // a tenth of a second
  frame::SetFocused(false);
  Frames(30);
  EXPECT_EQ(steps, 0);
  frame::SetFocused(true);
  Frames(3);
  EXPECT_EQ(steps, 1);
  frame::SetPaused(true);
  frame::SetPaused(false);
  EXPECT_EQ(Log::GetTempLog(), "started\r\nfocus false\r\nfocus true\r\npause true\r\npause false");

  // The teardown takes what belongs to one start and leaves what belongs to the process.
  Ref<SceneObject> host = &RzGame::Instance()->Owner();
  auto interface = App::uiManager;
  ASSERT_TRUE(LanNetwork::Instance().InitClientHost(0));
  App::DoDestory();
  EXPECT_TRUE(App::main) << "at the end of the frame";
  Frames(1);
  EXPECT_FALSE(App::main);
  EXPECT_EQ(App::luaManager, nullptr);
  EXPECT_FALSE(scenes::FindObject("GameRootView"));
  EXPECT_EQ(App::uiManager, interface);
  EXPECT_TRUE(LanNetwork::Instance().IsNoLanState()) << "others on the network are not kept waiting";
  EXPECT_TRUE(host);
  Frames(30);
  EXPECT_EQ(LastWords::said, 1);
  EXPECT_FALSE(LastWords::timerRan) << "timers end with the teardown, also those started during it";

  PlaceGameRoot();
  Frames(20);
  EXPECT_NE(App::uiManager, interface);
  EXPECT_EQ(&RzGame::Instance()->Owner(), host);
  EXPECT_EQ(ModuleBase::ModuleList, modules);
  EXPECT_TRUE(Log::GetTempLog().ends_with("pause false\r\nstarted")) << "the scripts began anew";
}

TEST_F(AppTest, FoldersAreMadeWhenTheyAreAskedFor) {
  EXPECT_EQ(App::GetLocalSavePath(""), files::PersistentFolder());
  EXPECT_TRUE(fs::is_directory(App::GetAssetPath()));
  EXPECT_EQ(Main::TaskClock(1.23456f), 12345);
}
