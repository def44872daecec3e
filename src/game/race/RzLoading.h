// The way between the menu and a race, in both directions: the loading screen, the scenes, and the hand-over.
#pragma once

#include "engine/SceneLoading.h"
#include "race/RzGameState.h"

class RzLoading : public RzGameState {
 public:
  RzLoading();
  void OnEnter(RzGameStateEnum prev) override;
  void OnExit(RzGameStateEnum next) override;
  void OnUpdate(float dt) override;

 private:
  enum class LoadPhase {
    LP_PreparePhase,
    LP_LoadingPhase,
    LP_AdditivePhase,
    LP_ScenePhase,  // waits for SceneReady
    LP_FinishPhase,
    LP_WaitStartPhase,
    LP_End
  };
  // Each part's share of loadingPercent. The rest is added when everything is loaded.
  static constexpr float processLoading = 0.2f, processAdding = 0.2f, processKartArt = 0.3f;

  bool IsRaceNext() const;
  void LoadScenery();
  void OnLoadFinish();
  void OnWaitStartEnd();

  engine::SceneLoad LoadingOp;
  LoadPhase loadPhase = LoadPhase::LP_LoadingPhase;
  float localTimer = 0;
  bool isARMode = false;
  engine::Connection ready_, failed_;  // of the race scene
};
