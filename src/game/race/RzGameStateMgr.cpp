/*
 * Moves the game between its idle, loading, menu and race states by leaving the old state and then
 * entering the new one. If a race throws while it is entered, the reason is kept and the menu is
 * loaded, whose state passes the reason on to the scripts.
 */
#include "race/RzGameStateMgr.h"

#include "core/App.h"
#include "core/Log.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using enum RzGameStateEnum;

// ---- states without much to do ----

void RzGameState::OnEnter(RzGameStateEnum) { Log::LogGameState("RzGameState(GS_None) OnEnter"); }
void RzGameState::OnExit(RzGameStateEnum) { Log::LogGameState("RzGameState(GS_None) OnExit"); }

// If a race could not begin, tells the menu's script why.
static void TellFailure() {
  std::string failure = RzGame::Instance()->gsMgr.TakeFailure();
  if (!failure.empty()) LuaSystem::LuaUtil::CallMethod("Game", "OnRaceFailed", failure);
}

void RzMenu::OnEnter(RzGameStateEnum) {
  Race().Reset();
  Log::LogGameState("RzMenu OnEnter");
  if (!App::uiManager) return;
  // The flag is cleared as it is read, so only the first menu after a tutorial takes this way.
  if (std::exchange(App::uiManager->isTutorial, false)) {
    LuaSystem::LuaUtil::CallMethod("Game", "TutourialToLogin");
    return TellFailure();
  }
  App::uiManager->OpenGameScene(&TellFailure);
}
void RzMenu::OnExit(RzGameStateEnum) { Log::LogGameState("RzMenu OnExit"); }

// ---- the machine ----

RzGameState& RzGameStateMgr::GetState(RzGameStateEnum state) {
  using enum RzInGameType;
  switch (state) {
    case GS_None: return gsNone;
    case GS_Loading: return gsLoading;
    case GS_InGame: break;
    default: return gsMenu;
  }
  // The race's type must be set before its state is entered, as it decides which object runs it.
  // Types not listed here run as single races.
  switch (Race().inGameType) {
    case IGT_Replay:
    case IGT_LevelReplay: return gsReplayGame;
    case IGT_Ghost:
    case IGT_LevelGhost: return gsGhostGame;
    case IGT_Lan: return *gsLanGame;
    case IGT_Wan: return *gsWanGame;
    default: return gsSingleGame;
  }
}

void RzGameStateMgr::SetCurState(RzGameStateEnum state) {
  RzGameStateEnum previous = GetCurState();
  if (state == previous) return;
  curState->OnExit(state);
  // Switched before OnEnter runs, so that a failed race already counts as the present state and
  // OnRaceFailed can change from it to loading.
  curState = &GetState(state);
  try {
    curState->OnEnter(previous);
  } catch (const std::exception& problem) {
    if (state != GS_InGame) throw;
    OnRaceFailed(problem.what());
  }
}

void RzGameStateMgr::OnRaceFailed(const std::string& reason) {
  Log::LogError("the race cannot begin: {0}", reason);
  failure_ = reason;
  LuaSystem::GhostBattle::OnQuit();  // who waits for the end of this race must not be told of the next one's
  MainGameManager::Instance().ChangeToStartScene();
}

void RzGameStateMgr::BeginLoading() {
  if (GetCurState() != GS_Loading) return SetCurState(GS_Loading);
  // SetCurState ignores a change to the present state, so a new request during loading restarts
  // that state by hand.
  gsLoading.OnExit(GS_Loading);
  gsLoading.OnEnter(GS_Loading);
}

void RzGameStateMgr::PauseGame() {
  // A state that is not an RzLocalGame ignores the call.
  if (auto* race = dynamic_cast<RzLocalGame*>(curState)) race->PauseGame();
}
void RzGameStateMgr::ResumeGame() {
  if (auto* race = dynamic_cast<RzLocalGame*>(curState)) race->ResumeGame();
}

void RzGameStateMgr::AddInputEvent(int ievtId, int ievtTarget, int ievtData) {
  RzLWorld::Instance().AddInputEvent(ievtId, ievtTarget, ievtData);
}
