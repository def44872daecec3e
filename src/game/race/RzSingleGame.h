// Races against the simulation's drivers: sections of a chapter, driving tests, lessons, tests of a course, and races
// seen through the device's camera.
#pragma once

#include "race/RzLocalGame.h"

class RzSingleGame : public RzLocalGame {
 public:
  RzSingleGame() : RzLocalGame("RzSingleGame") {}
  void OnEnter(RzGameStateEnum prev) override;

 protected:
  void AddRacers(RzWorldData& world) override;
  void ShowControls() override;

 private:
  void OnEnterNormalSection(RzWorldData& wd);
  void OnEnterLicenceExam(RzWorldData& wd);
  void OnEnterAR(RzWorldData& wd);
  void OnEnterTutorial(RzWorldData& wd);
  void OnEnterTrackTest(RzWorldData& wd);
  void AddField(RzWorldData& wd, const Extras& extras);
  void SetLevels(int level);
};
