// What all races have in common that one device runs alone: the simulation is stepped at a fixed rate, shown after
// every batch of steps, and can be paused.
#pragma once

#include "race/OwedSteps.h"
#include "race/RzInGame.h"

class RzLocalGame : public RzInGame {
 public:
  using RzInGame::RzInGame;
  void OnEnter(RzGameStateEnum prev) override;
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override;
  void OnSkipTrackIntro() override;
  void PauseGame() { isPauseGame = true; }
  void ResumeGame() { isPauseGame = false; }

 protected:
  // For as long as the set-up says.
  void IntroduceCourse() override;
  // False while the introduction lasts, or the race is paused.
  bool IsRunning(float dt);

  float trackIntroTime = 0;  // seconds left
  OwedSteps owed;
  bool isPauseGame = false;
};
