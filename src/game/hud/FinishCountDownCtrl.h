// The end of the race: the last seconds for those who still drive, then how it went for the player.
#pragma once

#include "engine/Text.h"

class FinishCountDownCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  engine::Ref<engine::Text> countDownText;
  Object countdownRoot, rankRoot, rank123Root, rank1Obj, rank2Obj, rank3Obj, rankFinishObj, rankNotFinishObj;

  // Shows the seconds that are left, each for most of a second.
  void SetCount(int n);
  // Shows the player's rank: a medal for 1 to 3, "finished" above, "not finished" for -2, nothing for -1. The countdown
  // does not come back after it.
  void ShowRank(int r);
  void Update() override;

 private:
  bool isShowRank = false;
  float countTimer = 0;
};
