#include "race/RzLoading.h"

#include <algorithm>

#include "core/App.h"
#include "core/Log.h"
#include "effects/RzGFXQuality.h"
#include "engine/Renderer.h"
#include "engine/Time.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "race/SceneControl.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using LuaSystem::LuaValue;
using enum RzGameStateEnum;

static RzLoadingData& Request() { return RzData::Instance().loadingData; }
static void ShowLoading(bool show) {
  if (App::uiManager) App::uiManager->ShowLoading(show, false, nullptr, false);
}

RzLoading::RzLoading() {
  gs_ = GS_Loading;
  SceneControl& scene = *MM::Get().scene;
  ready_ = scene.SceneReady.Connect([this] { OnResRdy(); });
  failed_ = scene.SceneFailed.Connect([this](const std::string& reason) {
    if (loadPhase != LoadPhase::LP_End) RzGame::Instance()->gsMgr.OnRaceFailed(reason);
  });
}

static bool IsRaceNext() { return Request().nextState == GS_InGame; }
bool RzLoading::IsLoadingLanGame() { return IsRaceNext() && Race().inGameType == RzInGameType::IGT_Lan; }
bool RzLoading::IsLoadingWanGame() { return IsRaceNext() && Race().inGameType == RzInGameType::IGT_Wan; }

void RzLoading::SetLanGamePlayerLoadPercent(int playerIdx, float percent) {
  if (RzPlayerData* racer = Race().lanGameData.GetPlayerData(playerIdx))
    racer->loadPercent = static_cast<int>(std::clamp(percent, 0.0f, 1.0f) * 100);
}

void RzLoading::OnEnter(RzGameStateEnum) {
  if (App::soundManager) App::soundManager->ChangeMusic("Play_BGM_Preparing_ok");
  if (IsRaceNext()) {
    SceneControl::loadingStartTimeStamp = engine::Time::unscaledTime;
    RzGFXQuality::Instance().OnEnterGameMode();
  } else {
    RzGFXQuality::Instance().OnExitGameMode();
  }
  // A race through the device's camera has no scenery to load: SceneReady ends the loading.
  isARMode = IsRaceNext() && LuaValue::Get<bool>("ARControl.isArRace");
  if (isARMode) {
    loadPhase = LoadPhase::LP_ScenePhase;
    return;
  }
  if (LuaValue::Get<int>("RzLuaData.CreatState") != 0 || Request().nextState == GS_Menu) ShowLoading(true);
  engine::scenes::Load("Loading");
  LoadingOp = nullptr;
  loadPhase = LoadPhase::LP_PreparePhase;
  localTimer = 0;
  Request().loadingPercent = 0;
}

void RzLoading::OnUpdate(float dt) {
  // The race that was left may have been paused or slowed down: that would hold up the loading, too.
  engine::Time::timeScale = 1;
  switch (loadPhase) {
    case LoadPhase::LP_PreparePhase: loadPhase = LoadPhase::LP_LoadingPhase; break;
    case LoadPhase::LP_LoadingPhase:
      engine::Lightmap::all.clear();  // those of what was there before
      if (!Request().LoadingSceneName.empty()) LoadingOp = engine::scenes::Load(Request().LoadingSceneName, true);
      loadPhase = LoadPhase::LP_AdditivePhase;
      break;
    case LoadPhase::LP_AdditivePhase: LoadScenery(); break;
    case LoadPhase::LP_ScenePhase: break;
    case LoadPhase::LP_FinishPhase: OnLoadFinish(); break;
    case LoadPhase::LP_WaitStartPhase:
      localTimer += dt;
      Request().loadingPercent = 1;
      if (localTimer > 0.25f) OnWaitStartEnd();
      break;
    case LoadPhase::LP_End: break;
  }
}

void RzLoading::LoadScenery() {
  if (LoadingOp) {
    Request().loadingPercent = LoadingOp->progress * processLoading;
    if (!LoadingOp->isDone) return;
    if (LoadingOp->Failed() && IsRaceNext()) return RzGame::Instance()->gsMgr.OnRaceFailed(LoadingOp->error);
  }
  // Called in every frame, but the module builds the scene only once. SceneReady ends this phase.
  if (IsRaceNext())
    MM::Get().scene->OnEnterScene();
  else
    loadPhase = LoadPhase::LP_FinishPhase;
}

void RzLoading::OnLoadFinish() {
  Request().loadingPercent = processKartArt + processAdding + processLoading;
  loadPhase = LoadPhase::LP_WaitStartPhase;
  localTimer = 0;
}

void RzLoading::OnWaitStartEnd() {
  if (!isARMode) {
    ShowLoading(false);
    engine::scenes::Unload("Loading");
  }
  LuaSystem::LuaUtil::ClearMemory();
  // Set before the next state begins, since that may begin another loading at once.
  loadPhase = LoadPhase::LP_End;
  localTimer = 0;
  RzGameStateEnum next = Request().nextState;
  RzGame& game = *RzGame::Instance();
  game.SetCurGameState(next);
  if (game.GetCurGameState() == next) MM::Get().scene->SendSceneAction();
}

void RzLoading::OnExit(RzGameStateEnum) {
  // Loading is given up half-way: take down what has been built.
  if (loadPhase != LoadPhase::LP_End) RzVWorld::Instance().Reset();
  LoadingOp = nullptr;
  SceneControl::loadingEndTimeStamp = engine::Time::unscaledTime;
  Log::LogGameState("RzLoading OnExit");
}
