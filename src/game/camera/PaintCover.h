// Paint on the screen, after another player's item has hit: how long it lasts, and the cover before the race's camera.
#pragma once

#include <algorithm>

#include "engine/SceneObject.h"

// How long paint comes, covers the view and fades. Another total changes only how long it stays: one second at least.
struct PaintTimes {
  float totalTime = 8, beginTime = 1.25f, stayTime = 0, endTime = 1;  // seconds
  void SetTotal(float seconds) {
    stayTime = std::max(seconds - beginTime - endTime, 1.0f);
    totalTime = beginTime + stayTime + endTime;
  }
};

// This only keeps the time; the camera reads `State` and takes the cover away.
class PenqiCtrl : public engine::Component, public PaintTimes {
 public:
  PenqiCtrl() { stayTime = 1; }
  void SetEffectTotalTime(float seconds) { SetTotal(seconds); }
  int State() const { return state; }
  void Update() override;

 private:
  float timer = 0;
  int state = 0;  // 0: comes, 1: stays, 2: fades, 3: is over
};
