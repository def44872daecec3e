/*
 * Fills the world data for races on this device, choosing the set-up by the kind of race.
 * AddRacers picks one branch, which first changes the shared data in Race() (levels, limits, team)
 * and then hands the racers to AddPlayerData, so a change made after that step would come too late
 * for the call. ShowControls runs separately and may put a film or a story before the controls of
 * RzLocalGame.
 */
#include "race/RzSingleGame.h"

#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"

static RzSingleGameData& Field() { return Race().singleGameData; }

void RzSingleGame::OnEnter(RzGameStateEnum prev) {
  if (Field().TestBatch)
    Begin();
  else
    RzLocalGame::OnEnter(prev);
}

// ---- the kinds ----

void RzSingleGame::AddRacers(RzWorldData& wd) {
  // The first match wins. A test of a course ignores TutourialId, and a lesson ignores the sub
  // type: with TutourialId 2 and IGST_Exam the lesson is set up, with TutourialId 0 the exam.
  if (Race().inGameType == RzInGameType::IGT_LevelSingle)
    OnEnterTrackTest(wd);
  else if (Field().TutourialId >= 1)
    OnEnterTutorial(wd);
  else if (Race().iGameSubType == RzInGameSubType::IGST_AR)
    OnEnterAR(wd);
  else if (Race().iGameSubType == RzInGameSubType::IGST_Exam)
    OnEnterLicenceExam(wd);
  else
    OnEnterNormalSection(wd);
  // A course is only introduced to a whole field.
  if (Field().ai_players.size() <= 1) Race().trackIntroTime = 0;
}

// Only the player's own decorations count.
void RzSingleGame::AddField(RzWorldData& wd, const Extras& extras) {
  // Just the player's team is cleared here; the other racers keep the teamId they came with.
  Field().player.teamId = RzPlayerData::kNoTeam;
  for (RzPlayerData* racer : Race().Racers())
    AddPlayerData(wd, *racer, {extras.hasNameTag, extras.isDecorated && racer == &Field().player});
}

void RzSingleGame::SetLevels(int level) {
  for (RzPlayerData* racer : Race().Racers()) racer->playerLevel = level;
}

void RzSingleGame::OnEnterLicenceExam(RzWorldData& wd) {
  // The first two tests are for beginners: no skills.
  if (Race().sectionId == 0 || Race().sectionId == 1) Field().player.playerLevel = 0;
  // The level must be lowered before this call, because AddField passes the player on.
  OnEnterNormalSection(wd);
}

void RzSingleGame::OnEnterNormalSection(RzWorldData& wd) {
  // Without a stage the limits already in wd and Race() stay. The table and the time limit are
  // stored in both, so the two must be changed together.
  if (auto stage = Race().GetStage()) {
    Race().toolTableId = wd.tool_table_id = stage->toolTableId;
    Race().singleLimitTime = wd.singlegame_time_limit = stage->timeLimit;
    wd.nitro_angle_multiply = stage->nitroMultiply;
    wd.enable_checkpoint = stage->enableCheckpoint;
  }
  AddField(wd, {});
}

void RzSingleGame::OnEnterAR(RzWorldData& wd) {
  RzPlayerData& player = Field().player;
  player.playerLevel = player.roleLevel = 0;
  // The player is the sole racer added here, so he takes place 0 and needs no aiTrackData.
  player.inGamePos = 0;
  player.aiTrackData.clear();
  AddPlayerData(wd, player, {.hasNameTag = false});
  LuaSystem::LuaUtil::CallMethod("ARControl", "OnPreArRaceStart");
}

void RzSingleGame::OnEnterTutorial(RzWorldData& wd) {
  constexpr int kWithoutCountDown = 3;
  wd.tutorial_id = static_cast<uint8_t>(Field().TutourialId);
  // Lesson 3 skips the countdown, lessons 1 and 2 keep it.
  wd.skip_count_down = Field().TutourialId == kWithoutCountDown;
  SetLevels(0);
  AddField(wd, {.hasNameTag = false, .isDecorated = false});
}

void RzSingleGame::OnEnterTrackTest(RzWorldData& wd) {
  constexpr int kTestLevel = 10;
  Race().SetUpRacers();  // whoever tests may have said AIOnly while the course was loaded
  SetLevels(kTestLevel);
  AddField(wd, {.hasNameTag = !Field().AIOnly});
}

// ---- the start ----

// A test may begin with a film, and a section with a story, which shows the controls at its end.
void RzSingleGame::ShowControls() {
  RaceDisplay* hud = ShownRace().InGameUIManager;
  // A film does not replace the controls: an exam goes on to the base class below. A story that
  // has begun returns early instead.
  if (Race().iGameSubType == RzInGameSubType::IGST_Exam) {
    auto exam = Race().GetStage();
    if (hud && hud->TutourialId == 0 && exam && !exam->storyPrefab.empty()) {
      hud->InitExamVideoPanel(*exam);
      hud->OpenExamVideoPanel_FirstTime();
    }
  } else if (Race().inGameType != RzInGameType::IGT_LevelSingle && Race().sectionId != -1) {
    if (hud && hud->BeginStory(Race().sectionId)) return;
  }
  RzLocalGame::ShowControls();
}
