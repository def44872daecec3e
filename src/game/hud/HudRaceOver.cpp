// From the first kart across the line to the scene that shows the result, and every way back to the menu.
#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "core/Modules.h"
#include "core/MyExpception.h"
#include "engine/Preferences.h"
#include "engine/SceneLoading.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/FinishCountDownCtrl.h"
#include "hud/Goals.h"
#include "hud/HudTools.h"
#include "hud/SmallPanels.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "race/SceneControl.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace hud;
using LuaSystem::LuaUtil;
using enum RzInGameType;
using enum RzGameResultSceneType;

// Takes a race from the finish countdown to the result scene or back to the menu. The finish
// handlers show a place and hide the HUD, which sets run.isGameFinish, and they stamp two times in
// run from which SecondsToResult derives the wait. Each race-over handler first has the world
// build its ranking, then goes through ShowResultScene, which stores the result's type, clears the
// HUD and starts the load. The ways out tell the scripts what ended before they leave for the
// start scene or the menu state.
static constexpr int kNotFinished = -2, kFinished = 6;  // of the finish display

// False, with a line in the log, in a race of another kind.
static bool IsRace(RzInGameType wanted, const char* name) {
  // Indexed by the numeric value of the type, so the names must stand in the order of the enum,
  // and a new type needs its name here.
  static constexpr const char* kNames[] = {"IGT_Single",      "IGT_Replay",     "IGT_Ghost", "IGT_LevelSingle",
                                           "IGT_LevelReplay", "IGT_LevelGhost", "IGT_Lan",   "IGT_Wan"};
  auto text = [](RzInGameType type) { return kNames[static_cast<int>(type)]; };
  if (Race().inGameType == wanted) {
    Log::LogInfo("<color=yellow>{0}</color>", name);
    return true;
  }
  Log::LogInfo("<color=red>{0}:</color>Cur={1},Req={2}", name, text(Race().inGameType), text(wanted));
  return false;
}

// A script that fails here must not keep the player in his race.
static void TellScripts(const char* module, const char* function) {
  Guarded([&] { LuaUtil::CallMethod(module, function); });
}

// ---- the finish ----

bool UIManager::HasReachedGoals() const {
  // With no stage or no goals panel there is nothing to miss, so the goals count as reached.
  if (!Race().GetStage() || !starConditionPanelCtrl) return true;
  // An exam asks for all its conditions, another race for what IsConditionOK accepts.
  const bool isExam = Race().iGameSubType == RzInGameSubType::IGST_Exam;
  return isExam ? starConditionPanelCtrl->IsAllConditionOK() : starConditionPanelCtrl->IsConditionOK();
}

// Then there are no places, and so no medal.
static bool DrivesAlone() { return RzVWorld::Instance().AllKartInGame().size() == 1; }

// The count carries two messages: -1 means that this player is home, with his place in rank, and a
// positive number is the seconds left for those who still drive. Zero does nothing here. Outside
// normal races the HUD is hidden whatever the count says.
void UIManager::OnHandleFinishCountDown(int count, int rank) {
  if (Race().iGameSubType != RzInGameSubType::IGST_Normal) return HideUIForGameFinish();
  if (!finishCountDownCtrl) return;
  Show(finishCountDownCtrl, true);
  if (count == -1) {
    // SecondsToResult compares this stamp with FinishCountDownTime, and zero there means not
    // finished.
    run.FinishSelfTime = Time::RealtimeSinceStartup();
    // Whoever drives alone learns only afterwards whether it was enough.
    finishCountDownCtrl->ShowRank(DrivesAlone() ? kFinished : rank);
    HideUIForGameFinish();
    // In a net race others may still be driving, so part of the HUD comes back once the finish
    // display has played.
    if (Race().inGameType == IGT_Wan || Race().inGameType == IGT_Lan) StartRoutine(ShowIngameAfterFinish());
  } else if (count > 0) {
    finishCountDownCtrl->SetCount(count);
    run.FinishCountDownTime = Time::RealtimeSinceStartup();
    StartRoutine(_FinishCountDown(count));
  }
}

// For those who still drive. The race may end before their time is up, and whoever is home sees no seconds.
Routine UIManager::_FinishCountDown(int maxCount) {
  // Counts down before it shows: started with 12, the first number is 11, and the clicks begin at
  // 9. Started with 3, it shows 2, 1 and 0, each with a click. The conditions are looked at once a
  // second, so a finish in between ends the loop on its next pass.
  while (--maxCount >= 0 && !run.isGameFinish && Race().inGameState != RzInGameState::IGS_Finished) {
    if (maxCount == 0) co_yield 0;
    if (finishCountDownCtrl) finishCountDownCtrl->SetCount(maxCount);
    if (maxCount < 10) Post("Play_countdown_click");  // as long as the seconds are seen
    co_yield Seconds(1);
  }
}

// The flag set at the end does more than note the finish: it stops _FinishCountDown and keeps
// OnTutourialEnd from bringing the controls back.
void UIManager::HideUIForGameFinish() {
  Show(hudRoot, false);
  Show(NomalPanel, false);
  if (paintRoot) GameObjectUtils::DestroyChildren(*paintRoot);
  run.isGameFinish = true;
}
void UIManager::HideFinishCountDownPanel() { Show(finishCountDownCtrl, false); }

// What the HUD still shows to a player who has finished and watches the others.
void UIManager::ShowIngameAfterFinish2() {
  if (!NomalPanel) return;
  for (Transform* child : NomalPanel->GetTransform().Children()) Show(child, false);
  Show(pauseButton, false);
  Show(wifiAnimeCtrl, false);
  if (microphoneBtn && speakerBtn) Show(microphoneBtn, false), Show(speakerBtn, false);
  // After the loop, which hides the direct children of the panel and would otherwise hide these
  // again. During a lesson with a number this call shows nothing.
  activeLeftRightTopPanel();
  Show(NomalPanel, true);
}
Routine UIManager::ShowIngameAfterFinish() {
  // Leaves the finish display its time. Afterwards its rank goes, not the whole panel.
  co_yield Seconds(finishAnimeTime);
  if (finishCountDownCtrl) Show(finishCountDownCtrl->rankRoot, false);  // it stands before the driver's face
  ShowIngameAfterFinish2();
}

// Ends races other than those over the net, which have a handler of their own below. A plain race
// shows a place, a lesson hides the panel, and an exam leaves the panel as it is.
void UIManager::OnHandleAfterCountDownFinishRaceSingleGame() {
  if (Race().inGameType == IGT_Wan) return;
  if (IsFirstLesson()) {
    Preferences::SetInt("TutourialFinish", 1);
    Preferences::Save();
  }
  bool isPlain = !IsInTutourial && Race().iGameSubType != RzInGameSubType::IGST_Exam;
  if (isPlain && finishCountDownCtrl) {
    const Rondel* kart = RzVWorld::Instance().main_player;
    const bool passed = HasReachedGoals();
    // Three steps, each of which may replace the code of the one before. With the goals reached
    // and kartRank 2 the code is 2; if he drove alone, it becomes 6; with the goals missed it is
    // -2. Drift looks at the goals alone, so a player who did not cross the line but reached them
    // still goes from -2 to 6.
    int code = passed && Race().isMainRoleFinished && kart ? kart->kartRank : kNotFinished;
    if (DrivesAlone() && code != kNotFinished) code = kFinished;
    if (Race().singleGameMode == RzSingleGameMode::SubMode_Drift) code = passed ? kFinished : kNotFinished;
    Show(finishCountDownCtrl, true);
    finishCountDownCtrl->ShowRank(code);
  } else if (IsInTutourial) {
    HideFinishCountDownPanel();
  }
  // The result shows the goals as they stand now.
  if (starConditionPanelCtrl) starConditionPanelCtrl->Update();
  HideUIForGameFinish();
}

// For the player whose time ran out on the way. Whoever is home was handled by
// OnHandleFinishCountDown and keeps the place shown there.
void UIManager::OnHandleAfterCountDownFinishRaceWanGame() {
  if (Race().inGameType != IGT_Wan || Race().isMainRoleFinished) return;
  // Stamped here too, as if he had just finished; else SecondsToResult would take the full delay
  // for him.
  run.FinishSelfTime = Time::RealtimeSinceStartup();
  if (finishCountDownCtrl) {
    Show(finishCountDownCtrl, true);
    finishCountDownCtrl->ShowRank(kNotFinished);
  }
  HideUIForGameFinish();
  StartRoutine(ShowIngameAfterFinish());
}

// ---- the ghost to race against next time ----

void UIManager::SaveGhostFile() { StartRoutine(SaveGhostFileProcess()); }

// Works in the background, a second after it is asked for. Record modes other than Own and All
// write nothing.
Routine UIManager::SaveGhostFileProcess() {
  co_yield Seconds(1);
  RzReplayData& replay = Race().replayData;
  RzRecordMode mode = replay.record_mode;
  if (mode != RzRecordMode::Own && mode != RzRecordMode::All) co_return;
  // What these two return is dropped. They stay before the winner is read from resultData and
  // before the race is written to the file.
  RzLWorld::Instance().GetLogicResult();
  RzLWorld::Instance().GetLogicReplay();
  // The index of the racer to play back: the winner if all were recorded, else 0.
  replay.play_champion_idx = mode == RzRecordMode::All ? Race().resultData.GetWinnerIdx() : uint8_t{0};
  RzUtility::SaveReplayFile(RzUtility::GetPersistentPath() + "/loc_ghost.bytes", Race());
}

// ---- to the scene of the result ----

void UIManager::OnEndOperate() {
  // The name tags are destroyed first and the lists that keep track of them emptied after, so that
  // no entry outlives its tag.
  HideUIForGameFinish();
  ResetAllHud();
  Show(ScreenHeadRoot, false);
  if (PlayerNameParent) GameObjectUtils::DestroyChildren(*PlayerNameParent);
  headNames.clear();
  screenNames.clear();
  markerRow.clear();
}

// The scripts hear of the change first, then the old scene and the world are left, and the load
// comes last. Its handle is kept in loadGameResult.
void UIManager::OnShowRankSwitchScene(const std::string& toScene) {
  TellScripts("Game", "OnShowResultScene");
  MM::Get().scene->OnExistScene();
  RzVWorld::Instance().OnSwitchScene();
  loadGameResult = scenes::Load(toScene);
}

// The type is stored before the load starts, because the scene's name does not tell the results
// apart: "GameResult" serves single, net and LAN races. Callers build the ranking before they come
// here, as the world is told to switch scenes on the way.
void UIManager::ShowResultScene(RzGameResultSceneType type, const char* scene) {
  RzData::Instance().globalData.gRST = type;
  OnEndOperate();
  OnShowRankSwitchScene(scene);
}

// Seconds until the result is shown: not before the countdown for those who still drive has ended.
float UIManager::SecondsToResult() const {
  // Zero stands for a stamp not taken. Without a countdown there is no wait; with one, but without
  // a finish of his own, the wait is the full FinishGameDelay.
  if (run.FinishCountDownTime == 0) return 0;
  if (run.FinishSelfTime == 0) return FinishGameDelay;
  // Grows with the time between the start of the countdown and his own finish, less five seconds.
  // Countdown at 100 and finish at 108 give 3 seconds; a finish at 103 gives -2, which becomes 0.
  // FinishGameDelay is the upper limit.
  auto late = static_cast<float>(run.FinishSelfTime - run.FinishCountDownTime - 5);
  return std::clamp(late, 0.0f, FinishGameDelay);
}

// The wait is worked out now and handed to the routine by value, so later stamps do not change it.
void UIManager::OnHandleMatchGameRaceOver(bool isRank) {
  if (IsRace(IGT_Wan, "OnHandleMatchGameRaceOver")) StartRoutine(OpenMatchResult(SecondsToResult(), isRank, false));
}
void UIManager::OnHandleTeamMatchGameRaceOver(bool isRank) {
  if (IsRace(IGT_Wan, "OnHandleTeamMatchGameRaceOver")) StartRoutine(OpenMatchResult(SecondsToResult(), isRank, true));
}

Routine UIManager::OpenMatchResult(float wait, bool isRank, bool isTeam) {
  Time::timeScale = 1;  // it stands still while the line to the race is lost
  co_yield Seconds(wait);
  RzVWorld& race = RzVWorld::Instance();
  if (isTeam) {
    // Read from the scripts' table after the wait, so it must be filled by then, and before
    // ShowResultScene leaves the race.
    race.MakeNewTeamMatchResult(LuaSystem::LuaValue::GetTable("RzLuaData.TeamMatchPlayersResult"));
    ShowResultScene(isRank ? GRS_TeamRank : GRS_TeamMatch, "GameResult_team");
  } else {
    OpenPodium(isRank);
  }
}

void UIManager::OpenPodium(bool isRank) {
  RzVWorld::Instance().MakeNewMatchResult(LuaSystem::LuaValue::GetTable("RzLuaData.MatchPlayersResult"));
  Post("Stop_BGM");
  ShowResultScene(isRank ? GRS_SingleRank : GRS_SingleMatch, "GameResult");
}

// The ranking comes ready from the scripts, and the scene changes without a wait.
void UIManager::OnLuaHandleRaceOverNoAward() {
  if (!IsRace(IGT_Wan, "OnLuaHandleRaceOverNoAward")) return;
  RzVWorld::Instance().MakeRankArray(LuaSystem::LuaValue::GetTable("RzLuaData.MatchRankResult"));
  ShowResultScene(GRS_NetGame, "GameResult");
}

// A client does not rank the karts itself: the rows are handed in. The server, below, ranks those
// of its own race.
void UIManager::OnShowLanClientGameRanking(const std::vector<OwnerResultData>& rows) {
  Log::LogInfo("<color=yellow>OnShowLanClientGameRanking</color>");
  RzVWorld::Instance().MakeRankArray(rows);
  ShowResultScene(GRS_LanGameClient, "GameResult");
}

void UIManager::OnHandleRaceOverLanServerGame() {
  if (!IsRace(IGT_Lan, "OnHandleRaceOverLanServerGame")) return;
  RzVWorld::Instance().MakeRankArray(RzVWorld::Instance().AllKartInGame());
  ShowResultScene(GRS_LanGameServer, "GameResult");
}

void UIManager::OnHandleRaceOverLanServerGameAfterResult() {
  if (IsRace(IGT_Lan, "OnHandleRaceOverLanServerGameAfterResult")) OnShowRealRanking();
}
void UIManager::OnLuaHandleRaceOverNoAwardAfterResult() {
  if (IsRace(IGT_Wan, "OnLuaHandleRaceOverNoAwardAfterResult")) OnShowRealRanking();
}
void UIManager::OnShowLanClientGameRankingAfterResult() {
  Log::LogInfo("<color=yellow>OnShowLanClientGameRankingAfterResult</color>");
}

// In a net race the ranking comes from the scripts' data; elsewhere the normal panel is just
// hidden.
void UIManager::OnShowRealRanking() { Race().inGameType == IGT_Wan ? OnShowRanking_LuaData() : OnShowRanking(); }
void UIManager::OnShowRanking() { Show(NomalPanel, false); }

// ---- the ways out ----

void UIManager::OnHandleRaceErrorMsg(const std::string& msg) {
  // The click may come when this HUD is gone, so the handler holds a Ref and looks at it first
  // instead of keeping a bare pointer.
  ShowTipView(1, msg, [self = Ref<UIManager>(this)](SceneObject* clicked) {
    if (self) self->OnRankConfirmClick(clicked);
  });
}

void UIManager::OnRankConfirmClick(SceneObject*) {
  // A level race goes straight to the menu state, past the reports to the scripts and the loading
  // view below.
  if (Race().inGameType == IGT_LevelSingle) return RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_Menu);
  // The first two lessons report their end as a step, lesson 2 for example as "T2".
  if (IsInTutourial && (TutourialId == 1 || TutourialId == 2))
    mygui::UguiManager::SendMarkStep("T" + std::to_string(TutourialId), 0, 0, "Finish");
  if (!App::uiManager) return;
  if (Race().GetCSharpMenuType() == RzLuaMenuType::ModelMatch) TellScripts("MatchControl", "OnQuitMatchGame");
  if (Race().inGameType == IGT_Lan) TellScripts("CreateroomControl", "OnLanRaceOver");
  FinishInGameToMenu();
}

void UIManager::FinishInGameToMenu() {
  if (App::uiManager) App::uiManager->isTutorial = false;
  StartRoutine(waitChangeScene());
}

Routine UIManager::waitChangeScene() {
  co_yield 0;
  RzLoadingData& request = RzData::Instance().loadingData;
  // Before the fields are filled, since a reset after that would wipe the request.
  request.Reset();
  if (App::uiManager) App::uiManager->ShowLoading(true, false, {}, true);
  // The loading state reads in a later frame what it is to load: by then it is the menu.
  request.LoadingSceneName = "Loading";
  request.nextState = RzGameStateEnum::GS_Loading;
  RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_Loading);
  MainGameManager::Instance().ChangeToStartScene();
}

void UIManager::OnQuit(bool force_immadiate) {
  // Before the HUD's first frame a quit is just noted; FirstUpdate calls again when it has set
  // everything up. Forced, it goes ahead at once.
  if (!run.updateOnce && !force_immadiate) {
    run.WaiteQuit = true;
    return;
  }
  run.WaiteQuit = false;
  // Any value below -1 makes UpdateCountDown return on its first line.
  run.startCountDownTimer = -2;  // time runs again below, and the countdown's sounds go with the race
  CarryGoals(false);
  Post("LastRound_clear");
  Time::timeScale = 1;
  RzLuaMenuType menu = Race().GetCSharpMenuType();
  if (menu == RzLuaMenuType::ModelMatch || menu == RzLuaMenuType::ModelRank) {
    TellScripts("MatchControl", "OnQuitWanGame");
    TellScripts("MatchControl", "OnQuitMatchGame");
  }
  if (menu == RzLuaMenuType::ModelLanGm) TellScripts("CreateroomControl", "OnLanRaceOver");
  if (Race().inGameType == IGT_Single) SectionLeft.Raise(Race().sectionId);
  LuaSystem::GhostBattle::OnQuit();
  MainGameManager::Instance().ChangeToStartScene();
}

static const Description endOperations(
    [] {
      using U = UIManager;
      // Makes the click handlers known by name. The compiler does not compare these strings with
      // their users, so a renamed method should keep its string.
      Describe<U>()
          .Operation("OnQuit", &U::OnQuit)
          .Operation("OnRankConfirmClick", &U::OnRankConfirmClick)
          .Operation("OnTutourialContinueClick", &U::OnTutourialContinueClick);
    },
    true);
