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

  // The scene of the race stands.
  void OnResRdy() { loadPhase = LoadPhase::LP_FinishPhase; }
  static bool IsLoadingLanGame();
  static bool IsLoadingWanGame();

  // ---- how far the players of a race in a room have loaded, from 0 to 1 ----
  static void SetLanGamePlayerLoadPercent(int playerIdx, float percent);
  // The host tells the others, and a client tells the host. online/RzLanGame.cpp has these two.
  static void SendProgressSC(int playerIdx, float value);
  static void SendProgressCS(int playerIdx, float value);

  // ---- nothing to do here ----
  static void SendWanProgressCS(int playerIdx, float value) {}
  static void LoadAddedScene() {}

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

  void LoadScenery();
  void OnLoadFinish();
  void OnWaitStartEnd();

  engine::SceneLoad LoadingOp;
  LoadPhase loadPhase = LoadPhase::LP_LoadingPhase;
  float localTimer = 0;
  bool isARMode = false;
  engine::Connection ready_, failed_;  // of the race scene
};
