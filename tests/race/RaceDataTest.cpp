// The plain data around a race: who drives, how long the laps took, who came in when, and the file that keeps it all.
#include <gtest/gtest.h>

#include <filesystem>
#include <utility>

#include "app/Types.h"
#include "config/RzConfig.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/OwedSteps.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"

using namespace engine;

namespace {

// Rows are named by their place in the table, so the order of the calls decides the ids: the first
// row added is 0.
template <class Row>
std::shared_ptr<Row> Add(config::Rows<Row>& rows) {
  return rows.emplace_back(std::make_shared<Row>());
}

// Both references lead to objects that the whole program shares, so each test starts from emptied
// tables and leaves them empty. SetUp fills in just enough: behaviours 0 and 1, one driver called
// Mika, and karts, wheels and characters 0 to 2. An id of 3 or more therefore names nothing.
struct RaceDataTest : testing::Test {
  RzConfig& tables = RzConfig::Instance();
  RzInGameData& race = RzData::Instance().ingameData;

  static void SetUpTestSuite() {
    files::SetFolders(CONTENT_DIR, "", "");
    app::RegisterAllTypes();
  }
  void SetUp() override {
    tables = {};
    for (const char* name : {"Slow", "Quick"}) {
      auto behaviour = Add(tables.AIActionCfg.ai_actions);
      behaviour->_name = name;
      behaviour->_aiPlayerLevel = 4;
    }
    Add(tables.KartRoleCfg.kart_roles)->_name = "Mika";
    for (auto* table : {&tables.KartCfg.karts, &tables.WheelParamCfg.wheels, &tables.CharParamCfg.chars})
      for (int i = 0; i < 3; ++i) Add(*table);
    race.Reset();
  }
  void TearDown() override {
    tables = {};
    race.Reset();
  }
};

// Notes whose items it is told of.
struct HitHud : UIManager {
  std::vector<int> skills;
  void OnUpdateSkillInfo(int skill, int, std::span<const int16_t>) override { skills.push_back(skill); }
};

// A record of a race without karts, in which kart 0 has hit kart 1.
Bytes HitRecord(int skill, int flag) {
  // ParseVisData reads the values in exactly this order and with these widths, so a changed type
  // here moves everything behind it.
  ByteWriter out;
  out.Write(1.0f);
  out.Write(uint8_t{0});
  out.Write(int16_t{1});
  out.Write(int32_t{5});
  for (int value : {skill, flag, 0, 0, 1, 1}) out.Write(static_cast<int16_t>(value));
  // The number of states comes first and then the states themselves, which ToolboxStates gives
  // back as 1 and 0.
  out.Write(uint8_t{2}), out.Write(uint8_t{1}), out.Write(uint8_t{0});
  for (int i = 0; i < 6; ++i) out.Write(uint8_t{0});
  return out.Take();
}

}  // namespace

TEST_F(RaceDataTest, OpponentsComeFromTheSlotsOfASection) {
  auto section = Add(tables.SectionCfg.sections);
  section->sectionId = 999;  // no text names its opponents
  // Behaviour 1, then 0 for aiKartId, kart 2, driver 0 and wheel 1. The track list "3:1" becomes 3
  // and 1.
  section->AIPosition1 = "1:0:2:0:1", section->AITrack1 = "3:1";
  // Driver 7 is not in the table, so the name comes from behaviour 0. Longer slots go on with what
  // the racer wears: the sixth field is the skin, the eighth the hat and the last the tread.
  section->AIPosition3 = "0:2:1:7:0:1:2:3:4:5:6:8", section->AITrack3 = "2";
  section->AIPosition4 = "0:2:1", section->AITrack4 = "2";      // too short
  section->AIPosition5 = "9:2:1:0:0", section->AITrack5 = "2";  // nobody behaves like this
  section->AIPosition6 = "x:2:1:0:0", section->AITrack6 = "2";
  RzSingleGameData& racers = race.singleGameData;
  // The 0 is the place of the row in the table, not its sectionId, which is 999.
  racers.AddAIBySectionId(0);
  ASSERT_EQ(racers.ai_players.size(), 2u);
  const RzPlayerData &first = racers.ai_players[0], &second = racers.ai_players[1];
  EXPECT_EQ(std::tuple(first.playerIdx, first.aiId, first.aiKartId, first.kartId, first.charId, first.wheelId),
            std::tuple(1, 1, 0, 2, 0, 1));
  EXPECT_EQ(first.aiTrackData, (std::vector<int>{3, 1}));
  EXPECT_EQ(first.playerLevel, 4);
  EXPECT_EQ(second.playerIdx, 3) << "that of its slot";
  EXPECT_EQ(second.playerName, "Slow") << "drivers that nobody knows go by their behaviour";
  EXPECT_EQ(std::tuple(second.charSkinId, second.charHatId, second.treadFacadeId), std::tuple(1, 3, 8));

  race.inGameType = RzInGameType::IGT_Single;
  EXPECT_EQ(race.GetPlayerData(0), &racers.player);
  // The player comes first and the opponents follow in the order of their list, whatever their
  // playerIdx: place 2 is the second opponent, although his slot was 3.
  EXPECT_EQ(race.GetPlayerData(2), &second);
  EXPECT_EQ(race.GetPlayerData(3), nullptr);
  racers.AIOnly = true;
  EXPECT_EQ(race.GetPlayerData(0), &first);
  racers.AIOnly = false;
  Add(tables.KartRoleCfg.kart_roles)->_name = "Bram";
  racers.AddAIBySectionId(0);
  // The slot still asks for driver 0, but the player has that one. Before Bram was added there was
  // nobody to change to, so it stayed 0.
  EXPECT_EQ(racers.ai_players[0].charId, 1) << "the player is Mika himself";
  EXPECT_EQ(racers.ai_players[0].playerName, "Bram");
  // There is no such row, and the opponents of the last section must not be left over.
  racers.AddAIBySectionId(5);
  EXPECT_TRUE(racers.ai_players.empty());
}

// Loading, the race and the HUD go by one list, whatever the kind of race.
TEST_F(RaceDataTest, EveryKindOfRaceHasItsRacers) {
  using enum RzInGameType;
  // The names show which of the lists a racer came from, and the 5 below shows whether a starting
  // place that was already given is kept.
  race.singleGameData.player.playerName = "Ada";
  race.singleGameData.ai_players.resize(2);
  race.ghostGameData.player.playerName = "Bo";
  race.ghostGameData.ghost.playerName = "Bo's ghost";
  race.lanGameData.allPlayers.resize(3), race.lanGameData.localPlayerIdx = 2;
  race.wangameData.allPlayers.resize(4), race.wangameData.localPlayerIdx = 1;
  for (RzNetRacers* match :
       {static_cast<RzNetRacers*>(&race.lanGameData), static_cast<RzNetRacers*>(&race.wangameData)})
    for (RzPlayerData& racer : match->allPlayers) racer.playerName = "Cy", racer.inGamePos = 5;
  struct {
    RzInGameType type, recorded;
    RzReplayMode mode;
    size_t racers;
    const char* first;
    int main, firstSlot;
  } const cases[] = {
      {IGT_LevelSingle, {}, RzReplayMode::RM_None, 3, "Ada", 0, 0},
      {IGT_Replay, IGT_Single, RzReplayMode::RM_Replay, 3, "Ada", 0, 0},
      {IGT_Lan, {}, RzReplayMode::RM_None, 3, "Cy", 2, 5},
      {IGT_Wan, {}, RzReplayMode::RM_None, 4, "Cy", 1, 5},
      {IGT_Replay, IGT_Wan, RzReplayMode::RM_Replay, 4, "Cy", 1, 5},
      {IGT_Ghost, {}, RzReplayMode::RM_None, 1, "Bo", 0, -1},
      {IGT_Ghost, {}, RzReplayMode::RM_Ghost, 2, "Bo", 0, -1},
      {IGT_Replay, IGT_Ghost, RzReplayMode::RM_Replay, 1, "Bo", 0, -1},
  };
  // A single race has the player and two opponents, which makes three. A ghost race has two only
  // if a ghost is really being played, otherwise the player is alone. A replay goes by the kind of
  // race that was recorded.
  for (const auto& c : cases) {
    SCOPED_TRACE(static_cast<int>(&c - cases));
    race.inGameType = c.type;
    race.replayGameData.inGameType = c.recorded;
    race.replayData.play_mode = c.mode;
    if (c.first == std::string("Bo")) race.singleGameData.ai_players.clear();
    race.SetUpRacers();
    auto racers = race.Racers();
    ASSERT_EQ(racers.size(), c.racers);
    EXPECT_EQ(racers[0]->playerName, c.first);
    EXPECT_EQ(racers[0]->inGamePos, c.firstSlot);
    // Racers are numbered by their place in the list, so the last of four has 3.
    EXPECT_EQ(racers.back()->playerIdx, static_cast<int>(c.racers) - 1);
    EXPECT_EQ(race.GetMainIdx(), c.main);
    bool hasNames = c.type != IGT_Replay || c.recorded != IGT_Ghost;
    // A replay of a ghost race has a racer to show, but no data that can be asked for by number.
    EXPECT_EQ(race.GetPlayerData(0), hasNames ? racers[0] : nullptr);
  }
}

TEST_F(RaceDataTest, InADuelThePlayerDrivesWhatTheStageSays) {
  auto section = Add(tables.SectionCfg.sections);
  // The second, third and fourth fields are character 3, kart 5 and wheel 2.
  section->lockScheme = "1_3_5_2_0_0_0_0_0_0";
  race.inGameType = RzInGameType::IGT_Single;
  race.sectionId = 0;
  RzPlayerData& player = race.singleGameData.player;
  player.paintFacadeId = 7;
  // The race without a duel goes first, because the duel writes into the same player. The paint is
  // not part of what the stage decides and stays 7 both times.
  for (bool isDuel : {false, true}) {
    section->gameSubMode =
        static_cast<int16_t>(isDuel ? RzSingleGameMode::SubMode_Duel : RzSingleGameMode::SubMode_Speed);
    race.SetUpRacers();
    EXPECT_EQ(std::tuple(player.charId, player.kartId, player.wheelId, player.paintFacadeId),
              isDuel ? std::tuple(3, 5, 2, 7) : std::tuple(0, 0, 0, 7));
    EXPECT_EQ(player.inGamePos, -1) << "alone, he starts from the last slot";
  }
}

TEST_F(RaceDataTest, LapTimesAreKeptAsTheyRun) {
  MainGameManager& laps = MainGameManager::Instance();
  laps.ResetLastGameScore();
  race.totalLap = 4;
  // The second time for the same lap replaces the first, so 31 counts and not 41.
  for (float running : {10.0f, 31.0f}) laps.RecordSingleLapScore(0, running, 0);
  laps.RecordSingleLapScore(0, 29.5f, 1);
  laps.RecordSingleLapScore(0, 30.2f, 2);
  laps.RecordSingleLapScore(0, 12.0f, 3);
  // With four laps the last index is 3, so this time is dropped. The sum stays 31 + 29.5 + 30.2 +
  // 12 = 102.7.
  laps.RecordSingleLapScore(0, 99, 4);  // after the finish
  EXPECT_FLOAT_EQ(laps.GetPlayerFinishTime(0), 102.7f);
  EXPECT_EQ(laps.GetPlayerFinishTime(1), 0);
  // Only finished laps compete. After three of them the best is 29.5, although the 12 of the
  // running lap is lower. Once that is finished too it becomes 12, and before the first is
  // finished there is no best time, which gives 0.
  const std::pair<int, float> best[] = {{4, 12}, {3, 29.5f}, {1, 31}, {0, 0}};
  for (auto [lap, time] : best) {
    laps.UpdateAllLapTime(0, lap, 102.7f);
    EXPECT_EQ(laps.BestLapTime(), time) << lap;
  }
}

TEST_F(RaceDataTest, OnlySomeHitsAreTold) {
  RzVWorld& shown = RzVWorld::Instance();
  auto* hud = SceneObject::Create("HUD")->AddComponent<HitHud>();
  shown.InGameUIManager = hud;
  struct {
    // The item alone does not decide: 3 is told with -1 but not with 0, and 1 with 0 but not with
    // 1.
    int skill, flag;
    bool isTold;
  } const cases[] = {{3, -1, true}, {3, 0, false}, {1001, 0, true}, {1, 0, true}, {1, 1, false}};
  for (auto [skill, flag, isTold] : cases) {
    SCOPED_TRACE(skill);
    hud->skills.clear();
    shown.ParseVisData(HitRecord(skill, flag));
    EXPECT_EQ(hud->skills, isTold ? std::vector<int>{skill} : std::vector<int>());
  }
  EXPECT_EQ(shown.ToolboxStates(), (std::vector<uint8_t>{1, 0}));
  // Paint takes a second of the game to fly.
  hud->skills.clear();
  shown.ParseVisData(HitRecord(5, 0));
  // The first frame ends at 0.9 seconds, just before the hit is due, and the next one at 1.1, just
  // after.
  frame::Run(0.9f);
  EXPECT_TRUE(hud->skills.empty());
  frame::Run(0.2f);
  EXPECT_EQ(hud->skills, std::vector<int>{5});
  // A damaged record changes nothing.
  Bytes damaged = HitRecord(1, 0);
  // One byte is missing at the very end, after the hit has been written. The hit must still not be
  // told, so the record has to be read as a whole before it has any effect.
  damaged.pop_back();
  shown.ParseVisData(damaged);
  EXPECT_EQ(hud->skills.size(), 1u);
  EXPECT_EQ(shown.ToolboxStates().size(), 2u);
  DestroyNow(&hud->Owner());
}

TEST_F(RaceDataTest, RowsThatNameNobodyAreLeftOutOfTheRanking) {
  RzVWorld& shown = RzVWorld::Instance();
  SceneObject* karts = SceneObject::Create("Karts");
  for (int i = 0; i < 3; ++i) {
    auto* kart = SceneObject::Create("Kart", &karts->GetTransform())->AddComponent<Rondel>();
    kart->player_idx = i;
    kart->kart_name = "Racer " + std::to_string(i);
    // Kart 1 leads, kart 0 is second and kart 2 is third, so that the order of the ranking differs
    // from the order of the karts.
    kart->kartRank = i == 0 ? 2 : i == 1 ? 1 : 3;
    // Kart 0 is in lap 3 of 2 and so has finished, while kart 2 is still in lap 1.
    kart->cur_lap = 3 - i;
    shown.allVisKarts.push_back(kart);
  }
  race.totalLap = 2;
  MainGameManager::Instance().ResetLastGameScore();
  MainGameManager::Instance().RecordSingleLapScore(1, 83.4567f, 0);
  shown.MakeRankArray(shown.AllKartInGame());
  ASSERT_EQ(shown.rankArray.size(), 3u);
  EXPECT_EQ(shown.rankArray[0].idx, 1);
  // Seconds become whole thousandths, cut and not rounded: 83.4567 gives 83456.
  EXPECT_EQ(shown.rankArray[0].time, 83456u);
  EXPECT_EQ(shown.rankArray[1].playerName, "Racer 0");
  EXPECT_TRUE(shown.rankArray[1].isFinish);
  EXPECT_FALSE(shown.rankArray[2].isFinish);

  // The scene had no model for the leader: the last one keeps his place.
  auto withoutLeader = shown.AllKartInGame();
  withoutLeader[1] = nullptr;
  shown.MakeRankArray(withoutLeader);
  ASSERT_EQ(shown.rankArray.size(), 3u);
  // The array still has three rows. Closing the gap would have moved him up to second.
  EXPECT_EQ(shown.rankArray[2].playerName, "Racer 2");

  // Out of a packet: ranks and players may be anything.
  std::vector<UIManager::OwnerResultData> received(3);
  // Row 0 names kart 2, row 1 a kart that does not exist, and row 2 has a rank that cannot be a
  // place in the array. Such rows stay without a name, and nothing is written outside the array.
  received[0].idx = 2, received[1].idx = 70, received[2].rank = -5;
  shown.MakeRankArray(received);
  EXPECT_EQ(shown.rankArray[0].playerName, "Racer 2");
  EXPECT_EQ(shown.rankArray[1].playerName + shown.rankArray[2].playerName, "");
  // RzVWorld outlives this test and holds pointers to these karts, so they leave its list before
  // they are destroyed.
  shown.allVisKarts.clear();
  shown.rankArray.clear();
  DestroyNow(karts);
}

// A drive without opponents' details, written by hand.
TEST_F(RaceDataTest, ReplayFilesKeepTheirForm) {
  char path[] = "/tmp/replay-test-XXXXXX";
  std::string folder = mkdtemp(path), file = folder + "/own.bytes";
  race.inGameType = RzInGameType::IGT_Ghost;
  race.inGameMode = RzInGameMode::IGM_Speed;
  race.trackId = 1;
  race.trackIntroTime = 0;
  race.ghostGameData.player.playerName = "Ada";
  race.ghostGameData.player.kartId = 2;
  RzUtility::SaveReplayFile(file, race);
  EXPECT_FALSE(files::Exists(file)) << "it was not recorded";
  race.replayData.record_mode = RzRecordMode::Own;
  race.replayData.play_mode = RzReplayMode::RM_Ghost;
  race.replayData.replayData = {0xaa, 0xbb};
  RzUtility::SaveReplayFile(file, race);
  Bytes expected = {2, 0,    0xff, 0xff, 0xff, 0xff, 1, 0, 3, 0, 0, 0, 0, 0, 0, 0,    0,    0,    0,
                    0, 0x80, 0xbf, 2,    0,    0,    0, 0, 0, 0, 0, 1, 0, 0, 0, 0xff, 0xff, 0xff, 0xff};
  // Writes each number as four bytes with the lowest first: 2 becomes 2, 0, 0, 0, and -1 becomes
  // four times 255.
  auto numbers = [&](std::initializer_list<int> list) {
    for (int number : list)
      for (int shift = 0; shift < 32; shift += 8) expected.push_back(static_cast<uint8_t>(number >> shift));
  };
  numbers({0, 0});  // account
  // Text is kept as its length, here 3, followed by its letters.
  for (char letter : {'\3', 'A', 'd', 'a'}) expected.push_back(static_cast<uint8_t>(letter));
  numbers({0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, -1, 0, 0, 0, 0});
  expected.insert(expected.end(), {255, 1, 0, 2, 0, 0, 0, 0xaa, 0xbb});
  EXPECT_EQ(*files::Read(file), expected);

  RzInGameData loaded;
  // The name given here replaces the one in the file, so Ada comes back as Rival.
  RzUtility::LoadReplayFile(file, loaded, "Rival");
  EXPECT_EQ(loaded.trackId, 1);
  EXPECT_EQ(loaded.ghostGameData.player.playerName, "Rival");
  EXPECT_EQ(loaded.ghostGameData.player.kartId, 2);
  EXPECT_EQ(loaded.replayData.replayData, (Bytes{0xaa, 0xbb}));
  EXPECT_TRUE(RzUtility::PrepareGhostData(loaded));
  // The player is racer 0, so the ghost becomes racer 1.
  EXPECT_EQ(loaded.ghostGameData.ghost.playerIdx, 1);

  // Cut anywhere, or with a kart that does not exist, it changes nothing.
  expected[54] = 77;
  // Byte 54 is the lowest of the kart's number: 38 bytes of head, 8 of account, 4 of name and 4 of
  // the number before it. It was 2 and is now 77, where the table ends at 2. The sizes run from
  // the whole file, which fails only for that kart, down to 2 bytes.
  for (size_t size = expected.size() + 1; size-- > 2;) {
    RzInGameData untouched;
    files::Write(file, std::span(expected).first(size));
    EXPECT_ANY_THROW(RzUtility::LoadReplayFile(file, untouched, "")) << size;
    // Still the value of a new object, so nothing may be stored before the whole file has been
    // read and checked.
    EXPECT_EQ(untouched.trackId, -1);
  }
  files::Write(file, Bytes{1, 0});
  // A file of version 1 is no error: the version is noted, and the missing rest does not throw.
  RzUtility::LoadReplayFile(file, loaded, "");
  EXPECT_EQ(loaded.replayData.play_version, 1);
  RzUtility::LoadReplayFile(folder + "/none", loaded, "");
  // Nor does a file that is not there throw. It shows as version -1.
  EXPECT_EQ(loaded.replayData.play_version, -1);
  std::filesystem::remove_all(folder);
}

// A display that shows 59.94 pictures a second, each of them measured a little too early or too late.
TEST(OwedStepsTest, PicturesThatComeUnevenlyMoveEvenly) {
  OwedSteps owed;
  int steps = 0, uneven = 0;
  float late = 0;
  for (int picture = 0; picture < 5994; ++picture) {
    // Each picture comes 0 to 1 milliseconds late, and the lateness of the one before is taken off
    // again: picture 1 is late by 0.7 and picture 2 by 0.3, so the second step is 0.4 shorter than
    // it should be. The errors cancel out and do not add up over the run.
    float before = std::exchange(late, static_cast<float>(picture * 7 % 11) * 1e-4f);
    owed.Owe(1 / 59.94f + late - before);
    int taken = 0;
    while (owed.Take(1.0f / 60)) ++taken;
    steps += taken, uneven += taken != 1;
  }
  // 5994 pictures at 59.94 a second last 100 seconds, which are 6000 steps of a sixtieth. That is
  // 6 more than there are pictures, so about six pictures have to take two steps, and all others
  // should take exactly one.
  EXPECT_NEAR(steps, 6000, 1);
  EXPECT_LE(uneven, 6) << "only what the display is behind";
}
