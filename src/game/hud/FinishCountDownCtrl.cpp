/*
 * Shows the closing countdown and then the player's result in its place. SetCount puts up a number
 * and starts countTimer, and Update hides the number when that has run out. ShowRank sets
 * isShowRank, which nothing here clears, so later counts are ignored.
 */
#include "hud/FinishCountDownCtrl.h"

#include "engine/Types.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;

// Called once a second, this shows a number for 0.9 seconds and leaves a short gap before the
// next. Any number outside 1 to 9 hides the countdown at once.
void FinishCountDownCtrl::SetCount(int n) {
  if (isShowRank) return;
  bool shown = n >= 1 && n <= 9 && countDownText;
  if (shown) {
    countTimer = 0.9f;
    Write(countDownText, n);
  }
  Show(countdownRoot, shown);
}

void FinishCountDownCtrl::Update() {
  if (CountDown(countTimer)) Show(countdownRoot, false);
}

// For -1 it returns before isShowRank is set, so the countdown can go on.
void FinishCountDownCtrl::ShowRank(int r) {
  constexpr int kNotFinished = -2, kNothing = -1, kMedals = 3;
  if (r == kNothing) return;
  Show(countdownRoot, false);
  // For any other number the medals and signs stay as they are.
  if (r > 0 || r == kNotFinished) {
    const Object medals[] = {rank1Obj, rank2Obj, rank3Obj};
    for (int i = 0; i < kMedals; ++i) Show(medals[i], r == i + 1);
    Show(rank123Root, r > 0 && r <= kMedals);
    Show(rankFinishObj, r > kMedals);
    Show(rankNotFinishObj, r == kNotFinished);
  }
  Show(rankRoot, true);
  isShowRank = true;
}

static void DescribeFinishDisplay() {
  using F = FinishCountDownCtrl;
  Describe<F>("FinishCountDownCtrl", "Component")
      .Field("countDownText", &F::countDownText)
      .Field("countdownRoot", &F::countdownRoot)
      .Field("rankRoot", &F::rankRoot)
      .Field("rank123Root", &F::rank123Root)
      .Field("rank1Obj", &F::rank1Obj)
      .Field("rank2Obj", &F::rank2Obj)
      .Field("rank3Obj", &F::rank3Obj)
      .Field("rankFinishObj", &F::rankFinishObj)
      .Field("rankNotFinishObj", &F::rankNotFinishObj);
}
static const engine::Description finishDisplay(&DescribeFinishDisplay);
