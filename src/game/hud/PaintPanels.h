// Paint on the screen, after another player's item has hit.
#pragma once

#include "engine/Ui.h"

// How long paint comes, covers the view and fades. Another total changes only how long it stays: one second at least.
struct PaintTimes {
  float totalTime = 8, beginTime = 1.25f, stayTime = 0, endTime = 1;  // seconds
  void SetTotal(float seconds) {
    stayTime = std::max(seconds - beginTime - endTime, 1.0f);
    totalTime = beginTime + stayTime + endTime;
  }
};

// Paint as a picture on the HUD. Its object ends when the paint has faded.
class PaintInGame : public engine::Component, public PaintTimes {
 public:
  enum State { Waiting, Shown, Fading, Over };
  engine::Ref<engine::RawImage> paintImg;
  void SetEffectTotalTime(float seconds) { SetTotal(seconds); }
  void AddPaint(int paintId);
  void SetPenqiAlpha(float alpha);
  void Start() override;
  void Update() override;

 private:
  float timer = 0;
  int state = Waiting;
};

// Paint as a cover before the race camera. This only keeps the time; the camera reads `State` and fades the cover.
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

// Paint on screens that scripts build. A touch wipes it off early.
class PaintUIControl : public engine::Component {
 public:
  enum State { none, show, stay, fade };
  engine::Ref<engine::RawImage> paint;
  engine::Ref<engine::Image> background;
  float stayTime = 0, targetBkAlpha = 0, initAlpha = 0, alphaChangeSpeed = 2.5f;
  State state = none;
  void PlayPaintAni(int paintID);
  void Update() override;
  void OnDisable() override;

 private:
  bool Approach(float& alpha, float target, engine::Graphic* graphic, float shade) const;
  float currentBkAlpha = 0, currentPaintAlpha = 0, currentStayedTime = 0;
};
