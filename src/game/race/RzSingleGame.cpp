#include "race/RzSingleGame.h"

#include "config/ConfigHelper.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Preferences.h"
#include "hud/UIManager.h"
#include "race/RzData.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "scripting/LuaUtil.h"
#include "tutorial/StoryManager.h"

using LuaSystem::ConfigHelper;

static RzSingleGameData& Racers() { return Race().singleGameData; }

void RzSingleGame::OnEnter(RzGameStateEnum) {
  RzWorldData world = Begin();
  if (Racers().TestBatch) return;
  if (Race().inGameType == RzInGameType::IGT_LevelSingle)
    OnEnterTrackTest(world);
  else if (Racers().TutourialId >= 1)
    OnEnterTutorial(world);
  else if (Race().iGameSubType == RzInGameSubType::IGST_AR)
    OnEnterAR(world);
  else if (Race().iGameSubType == RzInGameSubType::IGST_Exam)
    OnEnterLicenceExam(world);
  else
    OnEnterNormalSection(world);
  CreateWorld(world);
  ShowWorld();
  // A course is only introduced to a whole field.
  if (Racers().ai_players.size() <= 1) Race().trackIntroTime = 0;
  BeginIntro();
}

// ---- the kinds ----

// The local kart, if there is one, and then the opponents. The first slot is the player's; alone he starts from the
// last one.
void RzSingleGame::AddField(RzWorldData& wd, const Seat& each) {
  Seat seat = each;
  Racers().player.teamId = RzPlayerData::kNoTeam;
  if (!Racers().AIOnly || Race().inGameType != RzInGameType::IGT_LevelSingle) {
    seat.playerIdx = Racers().player.playerIdx;
    seat.startPos = Racers().ai_players.empty() ? -1 : 0;
    seat.isMain = true;
    AddKart(wd, Racers().player, seat);
  }
  seat.isDecorated = false;
  int first = seat.isMain ? 1 : 0;
  for (size_t i = 0; i < Racers().ai_players.size(); ++i) {
    seat.playerIdx = seat.startPos = static_cast<int>(i) + first;
    seat.isMain = seat.playerIdx == 0;
    AddKart(wd, Racers().ai_players[i], seat);
  }
}

// "1" and nine ids.
void RzSingleGame::LockEquipment(const RzSectionUnitCfg& stage, RzEquipment& own) {
  std::vector<std::string> parts = StringUtils::Split(stage.lockScheme, '_');
  if (parts.size() != 10 || parts[0] != "1" || stage.gameSubMode != static_cast<int>(RzSingleGameMode::SubMode_Duel))
    return;
  RzEquipment locked = own;
  int* const fields[] = {&locked.charId,      &locked.kartId,        &locked.wheelId,
                         &locked.charSkinId,  &locked.kartSkinId,    &locked.aerialId,
                         &locked.gasFacadeId, &locked.treadFacadeId, &locked.charHatId};
  for (size_t i = 0; i < std::size(fields); ++i) {
    auto id = StringUtils::ParseInt(parts[i + 1]);
    if (!id) return Log::LogError("section {0}: lockScheme \"{1}\" is ignored", stage.sectionId, stage.lockScheme);
    *fields[i] = *id;
  }
  own = locked;
}

void RzSingleGame::TakeStage(RzWorldData& wd, const RzSectionUnitCfg* stage) {
  if (!stage) return;
  Race().toolTableId = wd.tool_table_id = stage->toolTableId;
  Race().singleLimitTime = wd.singlegame_time_limit = stage->timeLimit;
  wd.nitro_angle_multiply = stage->nitroMultiply;
  wd.enable_checkpoint = stage->enableCheckpoint;
  LockEquipment(*stage, Racers().player);
}

void RzSingleGame::OnEnterNormalSection(RzWorldData& wd) {
  Racers().AddAIBySectionId(Race().sectionId);
  TakeStage(wd, ConfigHelper::GetSectionById(Race().sectionId).get());
  AddField(wd, {});
}

void RzSingleGame::OnEnterLicenceExam(RzWorldData& wd) {
  Racers().AddAIByLicenceExamId(Race().sectionId);
  // The first two tests are for beginners: no skills.
  if (Race().sectionId == 0 || Race().sectionId == 1) Racers().player.playerLevel = 0;
  TakeStage(wd, ConfigHelper::GetLicenceExamById(Race().sectionId).get());
  AddField(wd, {});
}

void RzSingleGame::OnEnterAR(RzWorldData& wd) {
  RzPlayerData player = Racers().player;
  player.playerLevel = player.roleLevel = 0;
  player.teamId = RzPlayerData::kNoTeam;
  player.aiTrackData.clear();
  AddKart(wd, player, {.playerIdx = player.playerIdx, .startPos = 0, .isMain = true, .hasNameTag = false});
  LuaSystem::LuaUtil::CallMethod("ARControl", "OnPreArRaceStart");
}

void RzSingleGame::OnEnterTutorial(RzWorldData& wd) {
  constexpr int kWithoutCountDown = 3;
  wd.tutorial_id = static_cast<uint8_t>(Racers().TutourialId);
  wd.skip_count_down = Racers().TutourialId == kWithoutCountDown;
  Racers().player.playerLevel = 0;
  int index = 0;
  for (RzPlayerData& opponent : Racers().ai_players) opponent.playerLevel = 0, opponent.playerIdx = ++index;
  AddField(wd, {.hasNameTag = false, .isDecorated = false});
}

void RzSingleGame::OnEnterTrackTest(RzWorldData& wd) {
  constexpr int kTestLevel = 10;
  Racers().player.playerLevel = kTestLevel;
  Racers().player.playerIdx = 0;
  for (RzPlayerData& opponent : Racers().ai_players) opponent.playerLevel = kTestLevel;
  AddField(wd, {.hasNameTag = !Racers().AIOnly});
}

// ---- the start ----

void RzSingleGame::OnSkipTrackIntro() {
  RzVWorld& shown = RzVWorld::Instance();
  Race().inGameState = RzInGameState::IGS_Running;
  trackIntroTime = 0;
  shown.EnableCarCamera();
  if (Race().iGameSubType == RzInGameSubType::IGST_Exam) {
    auto exam = ConfigHelper::GetLicenceExamById(Race().sectionId);
    if (UIManager* hud = shown.InGameUIManager; hud && hud->TutourialId == 0 && exam && !exam->storyPrefab.empty()) {
      hud->InitExamVideoPanel(*exam);
      hud->OpenExamVideoPanel_FirstTime();
    }
  } else if (Race().inGameType != RzInGameType::IGT_LevelSingle && Race().sectionId != -1 && BeginStory()) {
    return;
  }
  ShowControls();
}

// False when this section has none.
bool RzSingleGame::BeginStory() {
  const std::string storyPrefabDir = "SectionStory/";
  UIManager* hud = RzVWorld::Instance().InGameUIManager;
  if (!hud) return false;
  Log::LogGameState("load story");
  StoryManager* story = hud->CreateStoryRoot(InGameResManager::LoadPrefab(storyPrefabDir + "Story_Common"));
  if (!story) return false;
  hud->activeHudUI(true);
  if (engine::Preferences::GetInt(StoryManager::FinishedKey(Race().sectionId)) == 1)
    hud->CreateSkipStoryButton(InGameResManager::LoadPrefab(storyPrefabDir + "SkipRoot"));
  story->EnterStory(Race().sectionId);
  return true;
}
