// Races from a script's request to the menu again: the game's own states and the real simulation, with a small scene
// and HUD in place of the great ones.
#include <gtest/gtest.h>
#include <malloc.h>

#include <filesystem>

#include "app/Main.h"
#include "app/Types.h"
#include "config/RzConfig.h"
#include "core/Folders.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/SceneLoading.h"
#include "engine/TemplateData.h"
#include "engine/Time.h"
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "scripting/LuaManager.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "simrun/SmallRace.h"

using namespace engine;
using enum RzGameStateEnum;
namespace fs = std::filesystem;

namespace {

// Stands in for the game's menu scripts. OnInitOK opens the menu scene, told gathers what the game
// reports, and menus counts how often the menu got ready. SetBattleEnd writes "end" and leaves the
// race, which the first test needs, as its own end handle merely keeps the result. The tests
// change these globals freely, so a new global is seen by the tests after it too.
constexpr char kScripts[] = R"lua(
told = {}
RzLuaData = {strUserName = "Ada", uintUserLev = 5, CreatState = 1, int64UserID = 10023, currentEquip = {}}
for _, kind in ipairs {1, 2, 3, 7, 8, 9, 10, 11, 12, 13} do RzLuaData.currentEquip[kind] = {id = 0, roleLevel = 0, strenLev = 0} end
Ghosts = LuaSystem.GhostBattle
function Facade() return LuaSystem.LuaTransBase.GetSystemUIManager() end
Game = {}
function Game.OnInitOK() Facade():OpenGameScene() end
function Game.OnGameSceneReady() menus = (menus or 0) + 1 end
function Game.OnRaceFailed(reason) told[#told + 1] = reason end
BattleHelper = {}
function BattleHelper.SetBattleEnd() told[#told + 1] = "end" Facade():FinishInGame() end
)lua";

// One game is started for the whole suite and each test goes on with it, as starting it takes a
// folder, packed content and many frames. A test therefore has to begin and end in the menu, and
// to put back what it changes in the tables, in the race record or in Lua. SetUp resets just the
// scene's failure switch and told.
class RacesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // An array and no pointer to a literal, because mkdtemp writes the chosen letters over the
    // X's.
    char path[] = "/tmp/races-test-XXXXXX";
    folder = mkdtemp(path);
    files::SetFolders(folder + "/content", folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
    PackContent();
    if (Bundle* other = Bundle::Find("builtin.ab")) other->Unload(true);  // of another test

    // Installed before Main is added, so that the small scene is in place when the game first asks
    // for one.
    scene = &SmallScene::Install();

    auto* root = SceneObject::Create("GameRootView");
    SceneObject::Create("Main", &root->GetTransform())->AddComponent<Main>();
    // One second of the game, in which the script's OnInitOK has to bring up the scene "Game".
    Frames(30);
    ASSERT_EQ(scenes::Active().name, "Game");
  }
  static void TearDownTestSuite() {
    App::StopWatchdog();
    // Frames end before Lua goes, and the app's pointer is cleared before the manager is
    // destroyed, so that no frame and no caller reaches a manager that is gone.
    frame::Shutdown();
    App::luaManager = nullptr;
    LuaSystem::LuaManager::DoDestroy();
    fs::remove_all(folder);
  }

  // Tables and courses of the sample content, with empty scenes.
  static void PackContent() {
    // Copies the text assets of the sample bundle into a builtin bundle of the suite's own, adds
    // the scenes, and writes the script bundle with the manifest that lists it. All of it has to
    // be on disk before Main starts.
    std::string error;
    Bundle* sample = Bundle::Open(*files::Read(CONTENT_DIR "/builtin.ab"), "sample", error);
    BundleWriter builtin, scripts, list;
    for (const std::string& name : sample->Names(TypeOf<TextAsset>())) {
      // A reference into the loaded asset. The bytes are copied into the new bundle here because
      // the sample is unloaded with its assets right after the loop.
      const std::string& text = sample->Load<TextAsset>(name)->text;
      builtin.items.push_back({name, "text", Bytes(text.begin(), text.end())});
    }
    sample->Unload(true);
    // The two Art names have to agree with trackArtName in the track table; course 0 uses
    // Art_palm_bay. Without its scene a course fails with "missing scene", as
    // FailedStartsLeadBackToTheMenu shows.
    for (const char* name : {"Game", "Loading", "Art_palm_bay", "Art_owl_pass"}) {
      TemplateData content;
      content.name = name;
      builtin.items.push_back({name, "scene", content.Write()});
    }
    files::Write(folder + "/content/builtin.ab", builtin.Write());
    // The last element of the array is the terminating zero of the literal, which is no part of
    // the script.
    scripts.items.push_back({"Game.lua.bytes", "text", Bytes(std::begin(kScripts), std::end(kScripts) - 1)});
    files::Write(folder + "/content/lua/lua_logics.ab", scripts.Write());
    BundleManifest manifest;
    // The key repeats the path below the content folder to which the script bundle was written
    // just above.
    manifest.bundles["lua/lua_logics.ab"] = {"00", {}};
    std::string text = manifest.ToText();
    list.items.push_back({"AssetBundleManifest", "manifest", Bytes(text.begin(), text.end())});
    files::Write(folder + "/content/StreamingAssets", list.Write());
  }

  // The scene is mended here as well, in case the test of failed starts stopped between breaking
  // it and mending it.
  void SetUp() override {
    scene->fails = false;
    Run("told = {}");
  }
  // An error in the script comes out as a C++ exception, which the tests of refused requests count
  // on. The "=" makes Lua use the rest of the chunk's name as it stands in its messages.
  static Value Run(const std::string& source) { return App::luaManager->Lua()->Run(source, "=test"); }
  static std::string Told() { return Run("return table.concat(told, ', ')").ToText(); }
  static void Frames(int count) {
    // Each frame is given a thirtieth of a second however long it really took, so 30 frames are a
    // second of the game and waits don't depend on the speed of the machine.
    for (int i = 0; i < count; ++i) frame::Run(1.0f / 30);
  }
  static RzGameStateEnum State() { return RzGame::Instance()->GetCurGameState(); }
  // False when it does not come to that within so many seconds of the game.
  static bool WaitFor(const std::function<bool()>& reached, int seconds = 5) {
    // The condition is tested before each frame, so one that already holds costs no frame, and
    // once more after the last. Five seconds are at most 150 frames.
    for (int i = 0; i < seconds * 30 && !reached(); ++i) Frames(1);
    return reached();
  }
  static bool WaitFor(RzGameStateEnum state, int seconds = 5) {
    return WaitFor([=] { return State() == state; }, seconds);
  }
  // The state can turn to the menu before its scene is active, so both are waited for, one after
  // the other. What must be gone by then, namely the race's scene, the simulated world and the
  // karts, is looked at once without waiting: a late cleanup counts as a failure.
  static bool IsBackInMenu() {
    return WaitFor(GS_Menu) && WaitFor([] { return scenes::Active().name == "Game"; }) && scenes::Open().size() == 1 &&
           !RzLWorld::Instance().lib.HasWorld() && RzVWorld::Instance().AllKartInGame().empty();
  }

  // Made by SetUpTestSuite and shared by the tests; the whole folder is deleted when the suite
  // ends.
  static inline std::string folder;
  static inline SmallScene* scene = nullptr;
};

}  // namespace

TEST_F(RacesTest, ASectionIsRacedFromItsRequestToTheMenu) {
  // This handle keeps the result in two globals, read at the end of the test, and doesn't leave
  // the race. That is left to SetBattleEnd.
  Run("Ghosts.SetGameEndHandle(function(result) rank, time = result.kart_rank, result.kart_race_time end)");
  Run("Ghosts.StartInstanceGame(0)");
  EXPECT_EQ(State(), GS_Loading);
  ASSERT_TRUE(WaitFor(GS_InGame));
  // This and the HUD's counts below are compared with fixed numbers, so this test should stay the
  // first one that races. AFasterRivalEndsNoExam compares with counts taken beforehand instead.
  EXPECT_EQ(scene->builds, 1);
  EXPECT_EQ(scenes::Active().name, "Art_palm_bay");
  RzVWorld& shown = RzVWorld::Instance();
  // The computer drivers and the player, who is kart 0.
  size_t karts = RzData::Instance().ingameData.singleGameData.ai_players.size() + 1;
  ASSERT_EQ(shown.AllKartInGame().size(), karts);
  EXPECT_GT(karts, 3u);
  EXPECT_EQ(SmallHud::nameTags, static_cast<int>(karts));
  EXPECT_EQ(shown.GetKart(0)->kart_name, "Ada");

  // The course is introduced first; then everybody waits for the start, and drives off.
  EXPECT_EQ(SmallHud::controls, 0);
  ASSERT_TRUE(WaitFor([] { return SmallHud::controls == 1; }, 10));
  ASSERT_TRUE(WaitFor([] { return SmallHud::starts == 1; }, 10));
  // Measured from the start signal: within two seconds he has to be more than 10 units away in a
  // straight line.
  Vector3 start = shown.GetKart(0)->GetTransform().Position();
  Frames(60);
  EXPECT_GT(Distance(shown.GetKart(0)->GetTransform().Position(), start), 10);

  // A pause stops it all.
  RzGame::Instance()->PauseGame();
  // One frame passes before the position is noted. The ten after it must leave the position
  // exactly the same, not merely close.
  Frames(1);
  Vector3 stopped = shown.GetKart(0)->GetTransform().Position();
  Frames(10);
  EXPECT_EQ(shown.GetKart(0)->GetTransform().Position(), stopped);
  RzGame::Instance()->ResumeGame();

  // The script leaves while the record is still being worked through that told it of the end.
  ASSERT_TRUE(WaitFor([] { return State() != GS_InGame; }, 400));
  // Proof that the race was left through SetBattleEnd, and that no failure was reported on the
  // way.
  EXPECT_EQ(Told(), "end");
  EXPECT_GE(SmallHud::finishes, 1);
  EXPECT_TRUE(IsBackInMenu());
  EXPECT_GT(Run("return rank").To<int>(), 0);
  EXPECT_GT(Run("return time").To<float>(), 60);
}

// Goes through the life of a ghost in three races: driven without one and saved, raced against,
// and played back alone. Each needs the file of the one before.
TEST_F(RacesTest, TheOwnGhostIsKeptRacedAndPlayedBack) {
  // Waits for the race and sees it through to the menu; 400 seconds leave room for all its laps.
  // An ASSERT that fails in here leaves the lambda, not the test.
  auto finish = [] {
    ASSERT_TRUE(WaitFor(GS_InGame));
    ASSERT_TRUE(WaitFor([] { return State() != GS_InGame; }, 400));
    EXPECT_TRUE(IsBackInMenu());
  };
  // Saves before it leaves, while the race whose recording it wants is still there. The second
  // race writes over the same file.
  Run("keep = function() Ghosts.SaveGhostFile(LuaSystem.LuaUtil.DataPath .. 'own.bytes') Facade():FinishInGame() end");
  Run("Ghosts.SetGameEndHandle(keep) Ghosts.StartLoaclGhostGame(0, LuaSystem.LuaUtil.DataPath .. 'own.bytes')");
  EXPECT_EQ(RzData::Instance().ingameData.replayData.play_mode, RzReplayMode::RM_None) << "there is none yet";
  finish();
  EXPECT_TRUE(files::Exists(Folders::DataPath() + "own.bytes"));

  Run("Ghosts.SetGameEndHandle(keep) Ghosts.StartLoaclGhostGame(0, LuaSystem.LuaUtil.DataPath .. 'own.bytes')");
  ASSERT_TRUE(WaitFor(GS_InGame));
  RzVWorld& shown = RzVWorld::Instance();
  // The player and the ghost, with no computer drivers between them.
  ASSERT_EQ(shown.AllKartInGame().size(), 2u);
  EXPECT_TRUE(shown.GetKart(1)->IsReplayKart());
  // Until its time comes the ghost is kept far outside the course, below -9000 in x, so the
  // position tells whether it has appeared. Seven seconds are allowed for that.
  EXPECT_LT(shown.GetKart(1)->rondel_parent->GetTransform().Position().x, -9000) << "it appears a little later";
  EXPECT_TRUE(WaitFor([&] { return shown.GetKart(1)->rondel_parent->GetTransform().Position().x > -9000; }, 7));
  finish();

  // Playback takes the bare name and finds own.bytes in the data folder, where the trial above was
  // given the full path. One kart is then on the course, the recorded one.
  Run("Ghosts.SetGameEndHandle(function() Facade():FinishInGame() end) Ghosts.ReplayGhostGame(0, 'own')");
  ASSERT_TRUE(WaitFor(GS_InGame));
  ASSERT_EQ(shown.AllKartInGame().size(), 1u);
  EXPECT_EQ(RzData::Instance().ingameData.ghostGameData.player.playerName, "Ada");
  finish();
  // Had SetBattleEnd been called in one of the three races, there would be an "end" here.
  EXPECT_EQ(Told(), "") << "only the given function leads out of these";

  // A folder in the way, as a full disk would be: nothing is played back, rather than the recording before it.
  std::filesystem::create_directories(files::PersistentFolder() + "/ghost.bytes" + files::kUnfinished +
                                      std::to_string(getpid()));
  Run("Ghosts.OnGhostFileError = function() told[#told + 1] = 'old' end");
  // own.bytes itself is good. What fails is writing ghost.bytes, since the folder occupies the
  // name under which it is first written. The request has to end in the menu with the error
  // handler called.
  Run("Ghosts.ReplayGhostGame(0, 'own')");
  EXPECT_EQ(State(), GS_Menu);
  EXPECT_EQ(Told(), "old");
  // The Lua state outlives the test, so the handler and its word are taken away again.
  Run("Ghosts.OnGhostFileError, told = nil, {}");
}

// Any finish that the HUD hears of ends an exam, so it hears of the player's own only, who comes second here.
TEST_F(RacesTest, AFasterRivalEndsNoExam) {
  Run("Ghosts.SetGameEndHandle(function(result) rank = result.kart_rank Facade():FinishInGame() end)");
  // The row belongs to the shared tables. It is changed before the request and put back as soon as
  // the race is loaded, yet the rival must stay fast: the change has to be taken over while
  // loading.
  auto rival = RzConfig::Instance().AIActionCfg.GetRzAIActionUnitCfg(0);
  rival->_isSpeedDown = 0;  // he does not wait for the player
  Run("Ghosts.StartExamGame(2)");
  ASSERT_TRUE(WaitFor(GS_InGame));
  rival->_isSpeedDown = 1;
  // Taken before the race gets going, so that the expectations speak of this race alone.
  int before = SmallHud::finishes, starts = SmallHud::starts;
  ASSERT_TRUE(WaitFor([=] { return SmallHud::starts > starts; }, 20));
  // He lets go of the wheel for a while.
  RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_END_MANAGED), 0, 0);
  // Twenty seconds without steering are the lead that lets the rival finish first.
  Frames(600);
  RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_START_MANAGED), 0, 0);
  ASSERT_TRUE(WaitFor([] { return State() != GS_InGame; }, 400));
  EXPECT_EQ(Run("return rank").To<int>(), 2);
  // Two karts have crossed the line by then, the rival before the player, but the HUD may have
  // heard of one.
  EXPECT_EQ(SmallHud::finishes, before + 1);
  EXPECT_TRUE(IsBackInMenu());
}

// Whatever goes wrong on the way leads back to the menu, with a word about it.
TEST_F(RacesTest, FailedStartsLeadBackToTheMenu) {
  RzConfig& tables = RzConfig::Instance();
  struct {
    const char* what;
    // What a case breaks, its mends has to restore exactly, since tables and Lua state go on to
    // the next case and the next test. The reason is the full text that OnRaceFailed gets.
    std::function<void()> breaks, mends;
    const char* reason;
  } const cases[] = {
      {"the scene", [] { scene->fails = true; }, [] { scene->fails = false; }, "no grid"},
      {"the scenery", [&] { tables.TrackCfg.tracks[0]->trackArtName = "Nowhere"; },
       [&] { tables.TrackCfg.tracks[0]->trackArtName = "Art_palm_bay"; }, "missing scene Nowhere"},
      {"the course", [&] { tables.TrackCfg.tracks[0]->trackLevelName = "nowhere"; },
       [&] { tables.TrackCfg.tracks[0]->trackLevelName = "palm_bay"; }, "no level data for the course \"nowhere\""},
      {"the player's kart", [] { Run("RzLuaData.currentEquip[2].id = 99"); },
       [] { Run("RzLuaData.currentEquip[2].id = 0"); }, "no physics for kart 99"},
  };
  for (auto& broken : cases) {
    SCOPED_TRACE(broken.what);
    Run("told = {}");
    broken.breaks();
    // Would put its own words into told if it were called. It also gives the failed start
    // something to forget: OnBattleEnd returns false below once no handle is waiting.
    Run("Ghosts.SetGameEndHandle(function() told[#told + 1] = 'the next race' end)");
    Run("Ghosts.StartInstanceGame(0)");
    EXPECT_TRUE(WaitFor([] { return !Told().empty(); }));
    EXPECT_EQ(Told(), broken.reason);
    EXPECT_FALSE(Run("return Ghosts.OnBattleEnd()").To<bool>()) << "nobody waits for the end any more";
    EXPECT_TRUE(IsBackInMenu());
    // Mended after the return, so the way back to the menu is gone with the fault still in place.
    broken.mends();
  }
  // Requests that make no sense stop the script that made them, and the game stays where it is.
  for (const char* request : {"Ghosts.StartInstanceGame(999)", "Ghosts.StartExamGame(999)",
                              "Ghosts.StartLoaclGhostGame(777, 'none')", "Ghosts.ReplayGhostGame(0, '../own')"}) {
    EXPECT_ANY_THROW(Run(request)) << request;
    // A request that is accepted turns the state to GS_Loading at once, as the first test shows,
    // so no frame has to pass before this check.
    EXPECT_EQ(State(), GS_Menu) << request;
  }
}

TEST_F(RacesTest, ADamagedPatchedLevelGivesWayToThePackagedOne) {
  // A level in the data folder is preferred to the packaged one of the same name. When it is
  // damaged, the race has to start from the packaged one and the file has to be deleted, so that
  // it isn't tried again.
  const std::string patched = Folders::DataPath() + "Levels/palm_bay.bytes";
  // Two kinds of damage: nothing to read at all, and enough bytes that the length alone doesn't
  // give it away.
  for (const char* damaged : {"", "no level, but long enough to have a header"}) {
    files::Write(patched, std::string_view(damaged));
    Run("Ghosts.StartInstanceGame(0)");
    EXPECT_TRUE(WaitFor(GS_InGame)) << Told();
    EXPECT_FALSE(files::Exists(patched));
    Run("Facade():QuitInGame()");
    EXPECT_TRUE(IsBackInMenu());
  }
}

TEST_F(RacesTest, ARaceMayBeLeftHalfWay) {
  Run("Ghosts.StartInstanceGame(0)");
  ASSERT_TRUE(WaitFor(GS_InGame));
  Frames(100);
  // The race doesn't mind what cannot begin.
  for (const char* request :
       {"Ghosts.StartInstanceGame(999)", "Ghosts.StartExamGame(999)", "Ghosts.StartLoaclGhostGame(777, 'none')",
        "Ghosts.ReplayGhostGame(0, 'none')", "Ghosts.OnTempStartGame(777, 1, 0, 0)"}) {
    // pcall keeps the error inside Lua, where a real script might swallow it too. The record of
    // the running race must then be untouched: a request has to be checked before it writes its
    // own type or drivers there.
    Run("pcall(function() " + std::string(request) + " end)");
    EXPECT_EQ(RzData::Instance().ingameData.inGameType, RzInGameType::IGT_Single) << request;
    EXPECT_EQ(RzData::Instance().ingameData.singleGameData.ai_players.size(), 5u) << request;
  }

  // The driver's word as the simulation gets it, with what was asked for since the last one.
  RzLWorld& world = RzLWorld::Instance();
  // Drops what the race has gathered so far, so that exactly the two events below are counted.
  world.ClearInputEvent();
  for (bool networked : {false, true}) {
    world.AddInputEvent(1, 0, 0);
    world.AddInputEvent(3, 0, 5);
    // A leading 1, the first argument 2, then 0x464 in four bytes with the lowest first, and the
    // number of events. Each event follows as three numbers of four bytes: 1, 0, 0 and 3, 0, 5.
    // That makes 7 + 2 * 12 = 31 bytes.
    Bytes expected = {1, 2, 0x64, 4, 0, 0, 2, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0, 0, 0, 0, 0, 5, 0, 0, 0};
    // The networked form ends after the seventh byte and gives no events, although two were added.
    if (networked) expected.resize(7), expected[6] = 0;
    networked ? world.SyncSingleCtrl(2, 0x464) : world.SyncSingleCtrl_Single(2, 0x464);
    // The buffer may be longer than the record, so just the expected length is compared.
    EXPECT_EQ(Bytes(world.GetCommBuffer().begin(), world.GetCommBuffer().begin() + expected.size()), expected);
  }
  // The two events added before the networked call weren't in its record, and they must not turn
  // up in this one either.
  world.SyncSingleCtrl_Single(0, 100);
  EXPECT_EQ(world.GetCommBuffer()[6], 0) << "events travel once";

  // The slowest motion takes as many steps as any other.
  int steps = world.lib.cur_frame;
  // Three frames at almost no speed: the number of simulation steps must stay within 7 rather than
  // grow as the scale shrinks. The scale is global and is set back at once.
  engine::Time::timeScale = 1e-8f;
  Frames(3);
  engine::Time::timeScale = 1;
  EXPECT_LE(world.lib.cur_frame - steps, 7);

  Run("Facade():QuitInGame()");
  EXPECT_TRUE(WaitFor(GS_Loading, 1));
  EXPECT_TRUE(IsBackInMenu());
  // Leaving half way is neither an end nor a failure, so the script hears of neither.
  EXPECT_EQ(Told(), "");

  for (const char* way : {"Facade():FinishInGame()", "Facade():FinishInGameToMenu()"}) {
    Run("Ghosts.SetGameEndHandle(function() end) Ghosts.StartInstanceGame(0)");
    ASSERT_TRUE(WaitFor(GS_InGame));
    Run(way);
    EXPECT_TRUE(WaitFor(GS_Loading, 1));
    EXPECT_TRUE(IsBackInMenu());
    // The handle was set for the race just left. If it were kept, it would answer for a race it
    // wasn't meant for.
    EXPECT_FALSE(Run("return Ghosts.OnBattleEnd()").To<bool>()) << way << ": nobody waits for the end of the next race";
  }
}

TEST_F(RacesTest, AKartThatCannotBeShownCostsTheOthersNothing) {
  Run("Ghosts.StartInstanceGame(0)");
  ASSERT_TRUE(WaitFor(GS_InGame));
  RzVWorld& shown = RzVWorld::Instance();
  // Waits for real speed, so that two seconds later progress can be told from standing still.
  ASSERT_TRUE(WaitFor([&] { return shown.GetKart(1)->cur_speed_kmh > 50; }, 30));
  // Destroys the object that carries kart 2 in the middle of the race. Its place in the list has
  // to stay, empty, so that the other karts keep their numbers.
  DestroyNow(&shown.GetKart(2)->Owner());
  std::vector<float> ways;
  // An empty place gets a 0, which keeps the index in ways equal to the number of the kart.
  for (const auto& kart : shown.AllKartInGame()) ways.push_back(kart ? kart->kartFloatLapDistance : 0);
  Frames(60);
  for (size_t i = 0; i < ways.size(); ++i) {
    Rondel* kart = shown.GetKart(static_cast<int>(i));
    EXPECT_EQ(kart != nullptr, i != 2);
    if (!kart) continue;
    EXPECT_GT(kart->kartFloatLapDistance, ways[i]) << "kart " << i;
    // The lower bound shows that the kart still moves on, the upper one that its distance didn't
    // jump, as it might if it were given another kart's numbers.
    EXPECT_LT(kart->kartFloatLapDistance, ways[i] + 200) << "kart " << i;
  }
  Run("Facade():QuitInGame()");
  EXPECT_TRUE(IsBackInMenu());
}

TEST_F(RacesTest, ACourseIsTestedByComputersAlone) {
  Run("Ghosts.StartInstanceGame(0)");
  RzInGameData& race = RzData::Instance().ingameData;
  // No frame has run since the request, so the race is still to be loaded and takes these changes
  // with it.
  race.inGameType = RzInGameType::IGT_LevelSingle;
  race.singleGameData.AIOnly = true;
  ASSERT_TRUE(WaitFor(GS_InGame));
  // One kart fewer than in an ordinary race: there is none for the player.
  EXPECT_EQ(RzVWorld::Instance().AllKartInGame().size(), race.singleGameData.ai_players.size());
  Run("Facade():QuitInGame()");
  EXPECT_TRUE(IsBackInMenu());
  // The record is shared by the races that follow, which need their player back.
  race.singleGameData.AIOnly = false;
}

TEST_F(RacesTest, AFailedStartIsNotInTheWayOfTheNext) {
  Run("told = {} RzLuaData.WanRoomData = {mapId = 0, lapCount = 1} RzLuaData.WanPlayerData = {}");
  Run("for i = 1, 9 do RzLuaData.WanPlayerData[i] = {pathIdList = {}} end");  // one more than can race
  Run("Ghosts.StartClientGame('127.0.0.1', 9, 1)");
  EXPECT_TRUE(WaitFor([] { return !Told().empty(); }));
  EXPECT_TRUE(IsBackInMenu());
  // Here the request itself throws, before the menu is left, while the nine players above are
  // accepted at first and fail on the way.
  EXPECT_THROW(Run("RzLuaData.WanPlayerData = {} Ghosts.StartClientGame('127.0.0.1', 9, 1)"), std::exception)
      << "without a kart there is no way out of the race";
  EXPECT_EQ(State(), GS_Menu);
  // An unknown course does not disturb the race that is being loaded.
  Run("Ghosts.StartInstanceGame(0) pcall(Ghosts.OnTempStartGame, 55, 1, 1, 0)");
  ASSERT_TRUE(WaitFor(GS_InGame));
  Run("Facade():QuitInGame()");
  EXPECT_TRUE(IsBackInMenu());
}

TEST_F(RacesTest, TheLastWishCountsWhileAnotherIsLoaded) {
  // The gaps between the wishes are varied so that each one meets the loading of the one before at
  // another stage. Race, menu, race, menu, race: the last must win.
  for (int frames : {1, 3, 6}) {
    SCOPED_TRACE(frames);
    Run("Ghosts.StartInstanceGame(0)");
    ASSERT_TRUE(WaitFor(GS_InGame));
    Run("Facade():QuitInGame()");
    Frames(frames);
    Run("Ghosts.StartInstanceGame(0)");
    Frames(frames);
    Run("Facade():FinishInGameToMenu()");
    Frames(frames);
    Run("Ghosts.StartInstanceGame(0)");
    ASSERT_TRUE(WaitFor(GS_InGame));
    EXPECT_EQ(scenes::Active().name, "Art_palm_bay");
    Run("Facade():QuitInGame()");
    EXPECT_TRUE(IsBackInMenu());
  }
}

// On the way to a race, in it, and on the way back.
TEST_F(RacesTest, TheMenuMayBeAskedForAtAnyTime) {
  for (const char* way : {"Ghosts.StartInstanceGame(0)", "Facade():FinishInGameToMenu()"}) {
    // From 0 to 13 frames, so that the wish for the menu falls on a different moment each time.
    for (int frames = 0; frames < 14; ++frames) {
      SCOPED_TRACE(std::string(way) + " " + std::to_string(frames));
      Run("ready = 0 " + std::string(way));
      Frames(frames);
      Run("Facade():OpenGameScene(function() ready = ready + 1 end)");
      EXPECT_TRUE(IsBackInMenu());
      // A second opening that comes late would show now, as another scene or as a second call of
      // the function.
      Frames(5);
      EXPECT_EQ(scenes::Open().size(), 1u);
      EXPECT_EQ(Run("return ready").To<int>(), 1);
    }
  }
}

TEST_F(RacesTest, ScriptsReadAndWriteTheRecords) {
  // Sets fields from Lua and reads them in C++, then fills records in C++ and reads them in Lua.
  // The twelve bytes are three numbers with the lowest byte first, 7, 2 and 1; the first becomes
  // skill_id and is the 7 at the end of the joined result.
  Run(R"(
    local race = LuaSystem.LuaTransBase.GetRzData().ingameData
    race.totalLap, race.singleGameData.player.playerName = 7, "Bo"
    made, copy = RzPlayerData(), RzPlayerData()
    made:LoadSelfFromLua()
    made.aiTrackData:Add(3)
    made.strenLev = 2
    made:CopyTo(copy)
    skill = RzSkillResult()
    skill:ParseResultDataEx(string.char(7, 0, 0, 0, 2, 0, 0, 0, 1, 0, 0, 0))
    result = copy.playerName .. #copy.aiTrackData .. copy.strenLev .. copy.teamId .. skill.skill_id
  )");
  EXPECT_EQ(RzData::Instance().ingameData.totalLap, 7);
  EXPECT_EQ(RzData::Instance().ingameData.singleGameData.player.playerName, "Bo");
  EXPECT_EQ(Run("return result").ToText(), "Ada102557");
  // The record is shared, and seven laps would otherwise be carried along.
  RzData::Instance().ingameData.Reset();
}

TEST_F(RacesTest, TheMenuOpensOnceAfterARace) {
  for (const char* leave : {"Facade():FinishInGame()", "Facade():FinishInGameToMenu()"}) {
    SCOPED_TRACE(leave);
    Run("Ghosts.StartInstanceGame(0)");
    ASSERT_TRUE(WaitFor(GS_InGame));
    // With the scale at 0 no scaled time passes, so the way back to the menu must not wait for
    // any.
    engine::Time::timeScale = 0;  // as in the pause menu
    // The count is cleared in the same script that leaves, so it covers this return alone. The ten
    // frames below give a second opening time to show.
    Run(std::string("menus = 0 ") + leave);
    EXPECT_TRUE(WaitFor(GS_Loading, 1));
    EXPECT_TRUE(IsBackInMenu());
    Frames(10);
    EXPECT_EQ(Run("return menus").To<int>(), 1);
  }
}

// As a missing one: the player drives alone, and nothing is played back.
TEST_F(RacesTest, ADamagedGhostIsNoGhost) {
  Run("Ghosts.OnGhostFileError = function() told[#told + 1] = 'old' end");
  // Three damaged files, the last one empty. Each is tried as a playback, which has to be refused
  // in the menu, and then as a rival, without which the race has to go on.
  for (const Bytes& file : {Bytes{1, 0, 9}, Bytes{2, 0, 9}, Bytes{}}) {
    Run("told = {}");
    files::Write(Folders::DataPath() + "bad.bytes", file);
    Run("Ghosts.SetGameEndHandle(function() end) Ghosts.ReplayGhostGame(0, 'bad')");
    EXPECT_EQ(State(), GS_Menu);
    EXPECT_EQ(Told(), "old");
    EXPECT_FALSE(Run("return Ghosts.OnBattleEnd()").To<bool>()) << "nobody waits for the end of the next race";
    Run("Ghosts.StartLoaclGhostGame(0, LuaSystem.LuaUtil.DataPath .. 'bad.bytes')");
    ASSERT_TRUE(WaitFor(GS_InGame));
    EXPECT_EQ(RzVWorld::Instance().AllKartInGame().size(), 1u);
    Run("Facade():QuitInGame()");
    EXPECT_TRUE(IsBackInMenu());
  }

  // Of this one only the simulation can tell.
  RzInGameData race;
  // Saved through the game's own function, so the file around it is in order and just the three
  // bytes of the recording are useless. Reading the file therefore can't refuse it.
  race.inGameType = RzInGameType::IGT_Ghost;
  race.trackId = 0;
  race.replayData.record_mode = RzRecordMode::Own;
  race.replayData.play_mode = RzReplayMode::RM_Ghost;
  race.replayData.replayData = {1, 2, 3};
  RzUtility::SaveReplayFile(Folders::DataPath() + "bad.bytes", race);
  Run("Ghosts.StartLoaclGhostGame(0, LuaSystem.LuaUtil.DataPath .. 'bad.bytes')");
  ASSERT_TRUE(WaitFor([] { return RzVWorld::Instance().AllKartInGame().size() == 1; }));
  EXPECT_EQ(State(), GS_InGame);
  // The ghost is given up, but the player's own drive is still to be recorded.
  EXPECT_EQ(RzData::Instance().ingameData.replayData.record_mode, RzRecordMode::Own);
  Run("Facade():QuitInGame()");
  EXPECT_TRUE(IsBackInMenu());
}

TEST_F(RacesTest, AGhostTrialThatWasGivenUpIsNotInTheWayOfADownloadedGhost) {
  // There is no such file, so this is a trial with the player alone, and it is left without a
  // result.
  Run("Ghosts.StartLoaclGhostGame(0, 'none')");
  ASSERT_TRUE(WaitFor(GS_InGame));
  Run("Facade():QuitInGame()");
  EXPECT_TRUE(IsBackInMenu());
  // The address leads to a local folder that isn't there, so the download fails without a network.
  // The first of the two calls has to be told so, with "1" and "false" joined; the second comes
  // while the first is under way and gets no answer.
  Run(R"(
    FileDownload.KS3NoneCDNUrl = "file:///nowhere/"
    Ghosts.SetGameEndHandle(function() end)
    pcall(Ghosts.StartLoaclGhostGame, {ghostFileName = 5}, {})  -- no name of a file: nothing is downloaded
    for call = 1, 2 do
      Ghosts.StartLoaclGhostGame({tackId = 0, ghostFileName = "a"}, {}, function(came) told[#told + 1] = call .. tostring(came) end)
    end
  )");
  EXPECT_TRUE(WaitFor([] { return !Told().empty(); }));
  EXPECT_EQ(Told(), "1false") << "one download at a time";
  EXPECT_FALSE(Run("return Ghosts.OnBattleEnd()").To<bool>()) << "nobody waits for the end of the next race";
}

TEST_F(RacesTest, TenRacesTakeNoMoreMemoryThanTwo) {
  // Twenty seconds of each race are driven, so that what grows while driving is counted along with
  // loading and leaving.
  auto race = [] {
    Run("Ghosts.StartInstanceGame(0)");
    ASSERT_TRUE(WaitFor(GS_InGame));
    Frames(600);
    Run("Facade():QuitInGame()");
    ASSERT_TRUE(IsBackInMenu());
  };
  size_t second = 0;
  for (int i = 1; i <= 10; ++i) {
    race();
    // Lua's garbage is cleared first, or the number would depend on when it last collected.
    Run("collectgarbage()");
    // Taken after the second race, when what is loaded once and kept has had its chance to be
    // loaded. Eight more races may add less than 2,000,000 bytes in all, about 250,000 each.
    if (i == 2) second = mallinfo2().uordblks;
  }
  EXPECT_LT(mallinfo2().uordblks, second + 2000000);
}
