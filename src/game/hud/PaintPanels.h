// Paint on the screen, after another player's item has hit.
#pragma once

#include "camera/PaintCover.h"
#include "engine/Ui.h"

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

// Paint on screens that scripts build. A touch wipes it off early.
class PaintUIControl : public engine::Component {
 public:
  enum State { none, show, stay, fade };
  engine::Ref<engine::RawImage> paint;
  engine::Ref<engine::Image> background;
  float stayTime = 0, targetBkAlpha = 0, alphaChangeSpeed = 2.5f;
  float initAlpha = 0;  // for templates that have it; paint begins as its pictures are
  State state = none;
  void PlayPaintAni(int paintID);
  void Update() override;
  void OnDisable() override;

 private:
  bool Approach(float& alpha, float target, engine::Graphic* graphic, float shade) const;
  float currentBkAlpha = 0, currentPaintAlpha = 0, currentStayedTime = 0;
};
