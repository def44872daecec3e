// A recorded race, played back. Nobody drives.
#pragma once

#include "race/RzLocalGame.h"

class RzReplayGame : public RzLocalGame {
 public:
  RzReplayGame() : RzLocalGame("RzReplayGame") {}
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override {}

 protected:
  void AddRacers(RzWorldData& world) override;

 private:
  // By the kind of race that was recorded.
  void GenSingleGameWorldReplayData(RzWorldData& wd);
  void OnGhostGameWorldReplayData(RzWorldData& wd);
  void GenWanGameWorldReplayData(RzWorldData& wd);
};
