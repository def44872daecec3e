// Races against the simulation's drivers: sections of a chapter, driving tests, lessons, tests of a course, and races
// seen through the device's camera.
#pragma once

#include "race/RzLocalGame.h"

struct RzEquipment;
struct RzSectionUnitCfg;

class RzSingleGame : public RzLocalGame {
 public:
  RzSingleGame() : RzLocalGame("RzSingleGame") {}
  void OnEnter(RzGameStateEnum prev) override;
  void OnSkipTrackIntro() override;
  // In some duels everybody drives the same: that, in place of what the racer has.
  static void LockEquipment(const RzSectionUnitCfg& stage, RzEquipment& own);

 private:
  void OnEnterNormalSection(RzWorldData& wd);
  void OnEnterLicenceExam(RzWorldData& wd);
  void OnEnterAR(RzWorldData& wd);
  void OnEnterTutorial(RzWorldData& wd);
  void OnEnterTrackTest(RzWorldData& wd);
  void TakeStage(RzWorldData& wd, const RzSectionUnitCfg* stage);
  void AddField(RzWorldData& wd, const Seat& each);
  bool BeginStory();
};
