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
  engine::Ref<engine::Canvas> canvas;                         // none: the one it lies on
  std::vector<engine::Ref<engine::RectTransform>> rectTrans;  // buttons: touches on them steer nothing
  engine::Ref<engine::RectTransform> use_item_btn, my_use_item_btn;
  float drift_nitro_delay_time = 0;  // a drift lasts so long after the last finger was lifted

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
  // The HUD takes its own steering when a drift begins or ends: this one's comes after that.
  void Steer(int steer);
  bool IsIdle() const { return leftTouchCnt == 0 && rightTouchCnt == 0; }
  void EndDriftInTime();
  void ReadTouches();

  int leftTouchCnt = 0, rightTouchCnt = 0;
  bool jumpReq = false;
  float drift_nitro_delay_timer = 0;

 private:
  bool CheckPointValid(engine::Vector2 point) const;
};

// Two areas and a button that begins and ends a drift.
class HUD_Type_1 : public TouchLayout {
 public:
  HUD_Type_1() { drift_nitro_delay_time = 0.1f; }
  void OnDriftDown();
  void Update() override;

 protected:
  void OnPress(bool left, bool otherHeld) override;
};

// Both halves of the screen at once drift.
class HUD_Type_2 : public TouchLayout {
 public:
  HUD_Type_2() { drift_nitro_delay_time = 0.2f; }
  void Update() override;

 protected:
  void OnPress(bool left, bool otherHeld) override;
  void OnEveryPress() override { drift_nitro_delay_timer = 0; }
};

// The same, towards the half that was touched first; touched again it steers against the drift.
class HUD_Type_3 : public TouchLayout {
 public:
  void Update() override { ReadTouches(); }

 protected:
  void OnPress(bool left, bool otherHeld) override;
  void OnRelease(bool left, bool otherHeld) override;
};

// Where a layout wants the buttons that all of them share.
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
