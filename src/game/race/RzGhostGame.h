// The player alone on a course, or against the ghost of an earlier drive.
#pragma once

#include "race/RzLocalGame.h"

class RzGhostGame : public RzLocalGame {
 public:
  RzGhostGame() : RzLocalGame("RzSingleGame") {}
  void OnEnter(RzGameStateEnum prev) override;
  void OnUpdate(float dt) override;
  void OnSkipTrackIntro() override;

 private:
  float ghost_show_timer_ = 0;  // seconds of the race; the ghost appears a little later
};
