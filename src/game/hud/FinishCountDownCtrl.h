// The end of the race: the last seconds for those who still drive, then how it went for the player.
#pragma once

#include "engine/Text.h"

class FinishCountDownCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  engine::Ref<engine::Text> countDownText;
  Object countdownRoot, rankRoot, rank123Root, rank1Obj, rank2Obj, rank3Obj, rankFinishObj, rankNotFinishObj;

  // Shown for most of a second.
  void SetCount(int n);
  // 1 to 3: a medal; more: finished; -2: not finished; -1: nothing. From then on no second is shown.
  void ShowRank(int r);
  void Update() override;

 private:
  bool isShowRank = false;
  float countTimer = 0;
};
