// A recorded race, played back. Nobody drives.
#pragma once

#include "race/RzLocalGame.h"

class RzReplayGame : public RzLocalGame {
 public:
  RzReplayGame() : RzLocalGame("RzReplayGame") {}
  void OnEnter(RzGameStateEnum prev) override;
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override {}
  void OnSkipTrackIntro() override;

 private:
  void GenSingleGameWorldReplayData(RzWorldData& wd);
  void OnGhostGameWorldReplayData(RzWorldData& wd);
  void GenWanGameWorldReplayData(RzWorldData& wd);
  void AddRecorded(RzWorldData& wd, RzPlayerData racer, const Seat& seat);
};
