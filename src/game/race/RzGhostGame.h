// The player alone on a course, or against the ghost of an earlier drive.
#pragma once

#include "race/RzLocalGame.h"

class RzGhostGame : public RzLocalGame {
 public:
  RzGhostGame() : RzLocalGame("RzSingleGame") {}
  void OnEnter(RzGameStateEnum prev) override;
  void OnUpdate(float dt) override;
};
