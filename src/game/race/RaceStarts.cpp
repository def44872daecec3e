// Races that start without a menu's choice: the lessons, the first two driving tests, and a plain one.
#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using enum RzInGameMode;
using enum RzInGameSubType;

// Fills the shared race and loading data for races that are set up in code, and hands them to the
// state machine. A lesson or exam resets the race, sets course and mode, fills in the player, adds
// an opponent, and ends in LoadRace. The way back to the menu uses the same loading request with
// another target state. BeginLesson has to come before the racers are filled in, since it resets
// the race data, and LoadRace has to come last, since it starts the loading.
struct MainGameManager::Lesson {
  int16_t track;
  RzInGameMode mode;
  RzInGameSubType subType;
  int tutorial;
  bool isIntroduced = true;
};

// The menu's profile, or where it has none yet, the scripts.
static std::string OwnName() {
  const std::string& name = RzData::Instance().menuData.UserName;
  return name.empty() ? LuaSystem::LuaValue::Get<std::string>("RzLuaData.strUserName") : name;
}

// ---- the road to a race, and back ----

std::shared_ptr<RzTrackUnitCfg> MainGameManager::KnownCourse(int16_t trackId) {
  // The result is never null, so callers may use it without a test.
  auto track = LuaSystem::ConfigHelper::GetTrackById(trackId);
  if (!track) throw std::runtime_error("there is no course " + std::to_string(trackId));
  return track;
}

void MainGameManager::LoadRace() {
  RzData& data = RzData::Instance();
  // Looked up first, so that an unknown course throws before the racers or the loading request are
  // touched.
  auto track = KnownCourse(data.ingameData.trackId);
  data.ingameData.SetUpRacers();
  // The reset has to come first, because the level's scene is appended to a list below and not
  // assigned.
  data.loadingData.Reset();
  data.loadingData.LoadingSceneName = data.loadingData.LoadingSceneDataName = track->trackArtName;
  data.loadingData.AddingSceneName.push_back(track->trackLevelName);
  data.loadingData.nextState = RzGameStateEnum::GS_InGame;
  RzGame::Instance()->gsMgr.BeginLoading();
}

// Only fills in the request; the caller has to begin the loading.
static void RequestMenu() {
  RzLoadingData& request = RzData::Instance().loadingData;
  request.Reset();
  request.LoadingSceneName = "Game";
  request.nextState = RzGameStateEnum::GS_Menu;
}

void MainGameManager::ChangeToStartScene() {
  // Who waits for the end of a race that is given up must not be told of the next one's.
  if (Race().inGameState < RzInGameState::IGS_Finished) LuaSystem::GhostBattle::OnQuit();
  RequestMenu();
  RzGame::Instance()->gsMgr.BeginLoading();
}

void MainGameManager::FinishInGameToMenu() {
  RequestMenu();
  // Leaves the race's state at once and enters the menu's, which resets the race data.
  // ChangeToStartScene then fills in the request again and loads the menu's scene.
  RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_Menu);
  ChangeToStartScene();
}

void MainGameManager::StartGame() {
  trackFinish = true;
  ResetLastGameScore();
}

// Course and mode are those that the race data already hold, as nothing here resets them. Only
// scores, the player's equipment and the name are set anew.
void MainGameManager::ChangeToGameScene(int) {
  StartGame();
  RzSingleGameData& racers = Race().singleGameData;
  racers.player.kartId = racers.player.wheelId = racers.player.charId = 0;
  racers.player.playerName = OwnName();
  racers.player.playerIdx = 0;
  racers.AIOnly = false;
  LoadRace();
}

// ---- lessons ----

// One lap against one opponent, whom the caller adds.
RzSingleGameData& MainGameManager::BeginLesson(const Lesson& lesson) {
  // Checked before anything is changed, so an unknown course leaves scores and race data as they
  // were.
  KnownCourse(lesson.track);
  StartGame();
  // Lap count and course are held twice, in this manager and in the race data below, and must be
  // set alike.
  lapCount = 1;
  trackId = lesson.track;
  RzInGameData& race = Race();
  race.Reset();
  race.inGameType = RzInGameType::IGT_Single;
  race.inGameMode = lesson.mode;
  race.iGameSubType = lesson.subType;
  race.totalLap = 1;
  race.trackId = lesson.track;
  // Other lessons keep the time that the reset has left.
  if (!lesson.isIntroduced) race.trackIntroTime = 0;
  race.singleGameData.TutourialId = lesson.tutorial;
  race.singleGameData.AIOnly = false;
  return race.singleGameData;
}

void MainGameManager::StartExam(const Lesson& lesson, const RzSectionUnitCfg& exam) {
  RzSingleGameData& racers = BeginLesson(lesson);
  racers.player.LoadSelfFromLua();
  racers.AddOneAIPlayer(1, exam.AIPosition1, exam.AITrack1);
  // Section 3, for example, looks for "LicenceExamAI_3". Without such a text, or without an
  // opponent, no name is changed.
  auto name = LocalizationMgr::GetTextById("LicenceExamAI_" + std::to_string(exam.sectionId));
  if (name && !racers.ai_players.empty()) racers.ai_players[0].playerName = *name;
  LoadRace();
}
void MainGameManager::StartLicenceExam_SpeedNitro(const RzSectionUnitCfg& exam) {
  StartExam({0, IGM_Speed, IGST_Exam, 1}, exam);
}
void MainGameManager::StartLicenceExam_UseTool(const RzSectionUnitCfg& exam) {
  StartExam({1, IGM_Item, IGST_Exam, 2}, exam);
}

void MainGameManager::StartNewPlayerScene(const RzTutorialOpponent& opponent) {
  RzSingleGameData& racers = BeginLesson({0, IGM_Speed, IGST_Normal, 1});
  racers.player.LoadSelfFromLua();
  // Set after LoadSelfFromLua, so that it replaces whatever name that may have brought.
  racers.player.playerName = OwnName();
  racers.AddTutourialAIPlayer(1, opponent);
  LoadRace();
}
void MainGameManager::StartNewPlayerScene_ToolMode(const RzTutorialOpponent& opponent) {
  RzSingleGameData& racers = BeginLesson({1, IGM_Item, IGST_Normal, 2});
  racers.player.LoadSelfFromLua();
  racers.AddTutourialAIPlayer(1, opponent);
  LoadRace();
}
void MainGameManager::StartRegisterTutorial(int kartId, int wheelId, int charId, const RzTutorialOpponent& opponent) {
  // The false leaves out the course's introduction. Kart, wheels and character come from the
  // caller here, not from the scripts.
  RzSingleGameData& racers = BeginLesson({19, IGM_Item, IGST_Normal, 3, false});
  racers.player.kartId = kartId;
  racers.player.wheelId = wheelId;
  racers.player.charId = charId;
  racers.player.playerName = OwnName();
  racers.AddTutourialAIPlayer(1, opponent);
  LoadRace();
}
