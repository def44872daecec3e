// The ways to steer with two thumbs. Each lies on an object of UIManager.hudCtrls and tells the HUD what it makes of
// the touches; the HUD makes the control word.
#pragma once

#include "engine/Ui.h"

class BrixTouchButton;
class UIManager;

// In replays the buttons move as the replayed driver's did.
class HUD_Type_0 : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> use_item_btn, my_use_item_btn, my_use_item_btn2, my_use_item_left;
  engine::Ref<BrixTouchButton> left_steer, right_steer, drift_btn, special_skill_btn, break_btn;
  void UpdateHudFromCtrl();
  void UpdateSteer(uint8_t steer);
  static void UpdateBtn(BrixTouchButton* btn, bool is_down);
  void SetItemBtnPos(int which, int side);
};

// Counts the touches on both sides of the screen; each layout says what their change means.
class TouchLayout : public engine::Component {
 public:
  engine::Ref<UIManager> mgr;
  engine::Ref<engine::Canvas> canvas;                         // none: the canvas that this object lies on
  std::vector<engine::Ref<engine::RectTransform>> rectTrans;  // buttons: touches on them steer nothing
  engine::Ref<engine::RectTransform> use_item_btn, my_use_item_btn;
  float drift_nitro_delay_time = 0;  // seconds that a drift goes on after the last finger was lifted

  void LeftTouchDown() { Count(true, true); }
  void LeftTouchUp() { Count(true, false); }
  void RightTouchDown() { Count(false, true); }
  void RightTouchUp() { Count(false, false); }
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void OnPress(bool left, bool otherHeld) = 0;
  virtual void OnRelease(bool left, bool otherHeld);
  virtual void OnEveryPress() {}
  void Count(bool left, bool down);
  void RequestDrift();
  void EndDrift();
  // Call it after RequestDrift or EndDrift: both make the HUD steer by its own stick.
  void Steer(int steer);
  bool IsIdle() const { return leftTouchCnt == 0 && rightTouchCnt == 0; }
  void EndDriftInTime();
  void ReadTouches();

  int leftTouchCnt = 0, rightTouchCnt = 0;
  bool jumpReq = false;
  float drift_nitro_delay_timer = 0;

 private:
  bool CheckPointValid(engine::Vector2 point) const;

  bool wasPaused = false;
};

// Steers with an area on each side; a button begins and ends the drift.
class HUD_Type_1 : public TouchLayout {
 public:
  HUD_Type_1() { drift_nitro_delay_time = 0.1f; }
  void OnDriftDown();
  void Update() override;

 protected:
  void OnPress(bool left, bool otherHeld) override;
};

// Steers with the two halves of the screen; both touched at once begin a drift.
class HUD_Type_2 : public TouchLayout {
 public:
  HUD_Type_2() { drift_nitro_delay_time = 0.2f; }
  void Update() override;

 protected:
  void OnPress(bool left, bool otherHeld) override;
  void OnEveryPress() override { drift_nitro_delay_timer = 0; }
};

// As HUD_Type_2, but the drift goes towards the half that was touched first. While it lasts, each new touch steers
// against it.
class HUD_Type_3 : public TouchLayout {
 public:
  void Update() override { ReadTouches(); }

 protected:
  void OnPress(bool left, bool otherHeld) override;
  void OnRelease(bool left, bool otherHeld) override;
};

// Where one layout places the buttons that all layouts share.
class UIManagerBtnPosConfig : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> ItemPanelPos, ResetBtnPos, LookBackBtnPos, RoleSkillBtnPos;
  void ConfigBtns(UIManager* parent);
};

class UIManagerBtnPos : public engine::Component {
 public:
  engine::Ref<UIManagerBtnPosConfig> TypeConfig1, TypeConfig2, TypeConfig3, TypeConfig4;
  void ConfigBtns(UIManager* parent, int which);
};
