/*
 * Turns touches into steering and drift requests for the HUD, and in replays moves the buttons as
 * the kart was driven. Presses come from the registered touch operations or from ReadTouches, and
 * Count passes on only a side's first press and last release. From these each layout picks a
 * steering value, 0 for left, 100 for straight and 200 for right, while jumpReq remembers whether
 * a drift was requested. The last part puts shared buttons where a layout's markers lie.
 */
#include "hud/TouchLayouts.h"

#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"

using namespace engine;

static bool IsTurning(KartTurnStatus turn) {
  const Rondel* kart = RzVWorld::Instance().main_player;
  return kart && kart->CheckTurnStatus(turn);
}

// ---- replays ----

void HUD_Type_0::UpdateHudFromCtrl() {
  const Rondel* kart = RzVWorld::Instance().main_player;
  if (!kart) return;
  UpdateSteer(static_cast<uint8_t>(kart->GetSteer()));
  UpdateBtn(drift_btn, kart->CheckKartCtrl(CTL_JUMP));
  UpdateBtn(special_skill_btn, kart->CheckKartCtrl(CTL_SPECIAL_SKILL));
  UpdateBtn(break_btn, kart->CheckKartCtrl(CTL_BRAKE));
}

void HUD_Type_0::UpdateSteer(uint8_t steer) {
  // Straight steering lifts both buttons; any other value presses exactly one.
  UpdateBtn(left_steer, steer < kSteerStraight);
  UpdateBtn(right_steer, steer > kSteerStraight);
}

void HUD_Type_0::UpdateBtn(BrixTouchButton* btn, bool is_down) {
  // The button hears only of changes. Replays call this every frame, and a held button would
  // otherwise be pressed anew each time.
  if (btn && btn->IsOnTouch() != is_down) is_down ? btn->OnPointerDown() : btn->OnPointerUp();
}

void HUD_Type_0::SetItemBtnPos(int, int) {
  if (!my_use_item_btn) return;
  my_use_item_btn->SetAnchoredPosition({-137, 466});
  if (use_item_btn) use_item_btn->SetAnchoredPosition(my_use_item_btn->AnchoredPosition());
}

// ---- counting ----

void TouchLayout::OnEnable() {
  // Touches counted before the layout was hidden are forgotten here, as OnDisable leaves the
  // counts alone.
  leftTouchCnt = rightTouchCnt = 0;
  jumpReq = false;
  drift_nitro_delay_timer = 0;
  if (!use_item_btn || !my_use_item_btn) return;
  use_item_btn->SetParent(my_use_item_btn);
  use_item_btn->SetLocalPosition({});
}

// Ends the drift and steers straight: nobody tells a hidden layout when the fingers on it are lifted.
void TouchLayout::OnDisable() {
  // The drift ends first because EndDrift makes the HUD steer by its own stick; the straight
  // steering must come after it.
  if (jumpReq) EndDrift();
  if (!IsIdle()) Steer(kSteerStraight);
}

void TouchLayout::Count(bool left, bool down) {
  // Only count is a reference; other is a copy. With two fingers on one side, the second press and
  // the first lift change nothing but the count, and the second lift calls OnRelease. A lift
  // without a press is ignored, so the count can't go below 0.
  int &count = left ? leftTouchCnt : rightTouchCnt, other = left ? rightTouchCnt : leftTouchCnt;
  if (down) {
    OnEveryPress();
    if (++count == 1) OnPress(left, other > 0);
  } else if (count > 0 && --count == 0) {
    OnRelease(left, other > 0);
  }
}

// Steering falls to the side that is still held: with the left lifted and the right held it is
// 200, with both lifted 100.
void TouchLayout::OnRelease(bool left, bool otherHeld) { Steer(!otherHeld ? 100 : left ? 200 : 0); }

void TouchLayout::Steer(int steer) {
  if (mgr) mgr->OnSteerUpdate(static_cast<uint8_t>(steer));
}
void TouchLayout::RequestDrift() {
  jumpReq = true;
  if (mgr) mgr->onDriftDown();
}
void TouchLayout::EndDrift() {
  jumpReq = false;
  if (mgr) mgr->onDriftUp();
}

void TouchLayout::EndDriftInTime() {
  // The timer is not reset here. Layouts that use it set it to 0 on a press, so the delay is
  // counted anew after each touch.
  drift_nitro_delay_timer += Time::deltaTime;
  if (drift_nitro_delay_timer > drift_nitro_delay_time) EndDrift();
}

bool TouchLayout::CheckPointValid(Vector2 point) const {
  // Hidden buttons block no touches, and with an empty list every point is valid.
  return std::none_of(rectTrans.begin(), rectTrans.end(), [&](const Ref<RectTransform>& button) {
    return button && button->Owner().ActiveInHierarchy() && ui::ContainsScreenPoint(*button, point, nullptr);
  });
}

void TouchLayout::ReadTouches() {
  const std::vector<Touch>& touches = Input::Touches();
  // In a pause they belong to its menu; a race with others goes on.
  bool paused = mgr && mgr->IsInPause(), resumes = std::exchange(wasPaused, paused) && !paused;
  if (touches.empty() || paused) {
    for (bool left : {true, false}) {
      int& count = left ? leftTouchCnt : rightTouchCnt;
      // Setting the count to 1 lets a single lift bring it to 0, so OnRelease comes once, however
      // many fingers were counted. If both sides were held, lifting the left steers to 200 for a
      // moment, then lifting the right steers straight.
      if (count > 0) count = 1, Count(left, false);
    }
    return;
  }
  const Canvas* screen = canvas ? canvas.Get() : Canvas::Of(&Owner());
  float middle = screen ? screen->PixelSize().x / 2 : 0;
  for (const Touch& touch : touches) {
    bool ended = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    // After a pause a thumb that stayed down steers again. The finger that closed the menu never did.
    if (resumes ? ended : !ended && touch.phase != TouchPhase::Began) continue;
    if (CheckPointValid(touch.position)) Count(touch.position.x < middle, !ended);
  }
}

// ---- the three ----

void HUD_Type_1::OnPress(bool left, bool otherHeld) {
  drift_nitro_delay_timer = 0;
  Steer(otherHeld ? 100 : left ? 0 : 200);
}

void HUD_Type_1::OnDriftDown() {
  // The button is a switch: it ends a requested drift or requests one.
  if (jumpReq) drift_nitro_delay_timer = 0;
  jumpReq ? EndDrift() : RequestDrift();
  // Steering is sent again because both calls above make the HUD steer by its own stick. Held
  // fingers would otherwise lose their effect until the next touch.
  if (!IsIdle()) Steer(leftTouchCnt > 0 && rightTouchCnt > 0 ? 100 : leftTouchCnt > 0 ? 0 : 200);
}

void HUD_Type_1::Update() {
  // The delay runs only while the kart really drifts and no finger is down. A request that has not
  // become a drift yet stays open.
  if (IsIdle() && jumpReq && (IsTurning(TS_DRIFT_LEFT) || IsTurning(TS_DRIFT_RIGHT))) EndDriftInTime();
}

void HUD_Type_2::OnPress(bool left, bool otherHeld) {
  // The second side begins the drift, and the steering goes straight after the request. Lifting
  // and touching again while jumpReq holds requests nothing new.
  if (otherHeld && !jumpReq) RequestDrift();
  Steer(otherHeld ? 100 : left ? 0 : 200);
}

void HUD_Type_2::Update() {
  // Touches are read first, so the delay begins in the same frame in which the last finger is
  // lifted.
  ReadTouches();
  if (IsIdle() && jumpReq) EndDriftInTime();
}

void HUD_Type_3::OnPress(bool left, bool otherHeld) {
  if (!otherHeld) return Steer(left ? 0 : 200);
  // The new touch steers against the drift: while the kart drifts right, either side gives 0, and
  // while it drifts left, either side gives 200.
  if (jumpReq) return Steer(IsTurning(left ? TS_DRIFT_RIGHT : TS_DRIFT_LEFT) == left ? 0 : 200);
  // The side touched first gives the direction. If the right is held and the left joins, 101 leans
  // right.
  RequestDrift();
  // One step off the middle: the HUD takes the drift's side from the steering, and straight would have none.
  Steer(left ? 101 : 99);
}

void HUD_Type_3::OnRelease(bool left, bool otherHeld) {
  TouchLayout::OnRelease(left, otherHeld);
  // Here the drift ends at once with the last lift, without any delay.
  if (otherHeld || !jumpReq) return;
  EndDrift();
}

// ---- places ----

static void Place(const Ref<RectTransform>& marker, const Component* target) {
  RectTransform* place = marker && target ? target->Owner().GetRect() : nullptr;
  if (place) place->SetAnchoredPosition(marker->AnchoredPosition());
}

void UIManagerBtnPosConfig::ConfigBtns(UIManager* parent) {
  if (!parent) return;
  // Place needs a component to reach the object's rectangle, so scene objects are passed by their
  // transform, and missing ones as null, which Place skips.
  auto transform = [](SceneObject* object) { return object ? &object->GetTransform() : nullptr; };
  Place(ItemPanelPos, parent->useItemPanelCtrl);
  Place(ResetBtnPos, transform(parent->respawnButton));
  Place(RoleSkillBtnPos, transform(parent->roleSkillPanel));
}

void UIManagerBtnPos::ConfigBtns(UIManager* parent, int which) {
  const Ref<UIManagerBtnPosConfig> configs[] = {TypeConfig1, TypeConfig2, TypeConfig3, TypeConfig4};
  // Layouts count from 1. Any other number, or a layout without a config, leaves the buttons where
  // they are.
  if (which >= 1 && which <= 4 && configs[which - 1]) configs[which - 1]->ConfigBtns(parent);
}

static void DescribeTouchLayouts() {
  using Z = HUD_Type_0;
  Describe<Z>("HUD_Type_0", "Component")
      .Field("use_item_btn", &Z::use_item_btn)
      .Field("my_use_item_btn", &Z::my_use_item_btn)
      .Field("my_use_item_btn2", &Z::my_use_item_btn2)
      .Field("my_use_item_left", &Z::my_use_item_left)
      .Field("left_steer", &Z::left_steer)
      .Field("right_steer", &Z::right_steer)
      .Field("drift_btn", &Z::drift_btn)
      .Field("special_skill_btn", &Z::special_skill_btn)
      .Field("break_btn", &Z::break_btn);
  using T = TouchLayout;
  Describe<T>("TouchLayout", "Component")
      .Field("mgr", &T::mgr)
      .Field("canvas", &T::canvas)
      .Field("rectTrans", &T::rectTrans)
      .Field("use_item_btn", &T::use_item_btn)
      .Field("my_use_item_btn", &T::my_use_item_btn)
      .Field("drift_nitro_delay_time", &T::drift_nitro_delay_time)
      .Operation("LeftTouchDown", &T::LeftTouchDown)
      .Operation("LeftTouchUp", &T::LeftTouchUp)
      .Operation("RightTouchDown", &T::RightTouchDown)
      .Operation("RightTouchUp", &T::RightTouchUp);
  // The other two layouts need no drift operation, as they begin the drift from the touches
  // themselves.
  Describe<HUD_Type_1>("HUD_Type_1", "TouchLayout").Operation("OnDriftDown", &HUD_Type_1::OnDriftDown);
  Describe<HUD_Type_2>("HUD_Type_2", "TouchLayout");
  Describe<HUD_Type_3>("HUD_Type_3", "TouchLayout");
  using C = UIManagerBtnPosConfig;
  Describe<C>("UIManagerBtnPosConfig", "Component")
      .Field("ItemPanelPos", &C::ItemPanelPos)
      .Field("ResetBtnPos", &C::ResetBtnPos)
      .Field("LookBackBtnPos", &C::LookBackBtnPos)
      .Field("RoleSkillBtnPos", &C::RoleSkillBtnPos);
  using B = UIManagerBtnPos;
  Describe<B>("UIManagerBtnPos", "Component")
      .Field("TypeConfig1", &B::TypeConfig1)
      .Field("TypeConfig2", &B::TypeConfig2)
      .Field("TypeConfig3", &B::TypeConfig3)
      .Field("TypeConfig4", &B::TypeConfig4);
}
static const engine::Description touchLayouts(&DescribeTouchLayouts);
