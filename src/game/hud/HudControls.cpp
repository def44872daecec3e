// What the player's hands do becomes the control word, sent to the race every frame.
#include "camera/CameraManager.h"
#include "engine/Types.h"
#include "hud/ControlWord.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"

using namespace engine;
using namespace hud;

// Turns what buttons, stick and keys do into two values, the wheel in steer and the bits in ctrl,
// which go to the race together. The handlers change joy_stick, steer and ctrl; ComposeInput then
// adds the drift side, the driving aid and what a lesson or an automatic drift forces, and hands
// the result to RzGame. LateUpdate clears the kTaps bits afterwards, so it has to run after
// ComposeInput, or the race would miss a tap. The player's kart is looked up anew at each use and
// may be null, for instance before there is one.
static Rondel* Kart() { return RzVWorld::Instance().main_player; }

static void SetLook(BrixTouchButton* button, bool down) {
  if (button) button->OnChangePressImage(down ? BrixTouchAxis::KeyDown : BrixTouchAxis::KeyUp);
}
static void SetScale(const Component* button, float scale) {
  if (button) button->GetTransform().SetLocalScale(kOne * scale);
}

// ---- steering ----

void UIManager::SteerByStick() { steer = SteerOf(joy_stick.x); }

// A drift that begins or ends reads the wheel again: it must find there what the layout said.
void UIManager::OnSteerUpdate(uint8_t st) {
  // The stick gets the matching position as well: 50 steps above kSteerStraight become 0.5,
  // kSteerStraight itself becomes 0.
  steer = st;
  joy_stick.x = static_cast<float>(st - kSteerStraight) / 100.0f;
}

void UIManager::onTouchMove(Vector2 direction) {
  constexpr double kStill = 0.01;
  joy_stick = direction;
  // A sideways lean below 0.01 counts as straight, so 0.004 does not turn the wheel. The y part is
  // kept as it came.
  if (std::fabs(static_cast<double>(direction.x)) < kStill) joy_stick.x = 0;
  SteerByStick();
}

void UIManager::onTouchMoveEnd() {
  // The stick is cleared along with the wheel: onDriftDown and onDriftUp call SteerByStick, and an
  // old lean would turn the wheel again.
  joy_stick = {};
  steer = kSteerStraight;
}

// A side of -1 or 1 is a press, 0 is a release. On a release the side is worked out from the
// buttons still touched: with the right one held it is 1 - 0 = 1, with both or neither it is 0.
void UIManager::Turn(BrixTouchButton* button, int side) {
  bool down = side != 0;
  SetLook(button, down);
  // Another finger may still hold the other button.
  if (!down) side = (RightButton && RightButton->IsOnTouch()) - (leftButton && leftButton->IsOnTouch());
  joy_stick.x = static_cast<float>(side);
  SteerByStick();
  // The wheel is already set here, so steering works in a layout that lacks the button.
  if (!button) return;
  // The picture of the left one is that of the right one in a mirror.
  Transform* art = button->GetTransform().Child(0);
  Vector3 scale = kOne * (down ? btnCtrlPressScaler : btnCtrlNoPressScaler);
  // SetLocalScale replaces all three axes, so a left button without a child picture must get its
  // negative x each time, or a press would turn the picture round. With a child, the button's own
  // scale is left alone.
  if (!art && button == leftButton) scale.x = -scale.x;
  (art ? *art : button->GetTransform()).SetLocalScale(scale);
}

void UIManager::onLeftDown() { Turn(leftButton, -1); }
void UIManager::onLeftUp() { Turn(leftButton, 0); }
void UIManager::onRightDown() { Turn(RightButton, 1); }
void UIManager::onRightUp() { Turn(RightButton, 0); }

// ---- drift, brake, start ----

void UIManager::onDriftDown() {
  SetLook(DriftButton, true);
  Show(driftAni, true);
  SteerByStick();
  // With driftButtonEnabled off, the button still looks and animates as pressed, but no jump is
  // asked for.
  if (driftButtonEnabled) ctrl |= CTL_JUMP;
  SetScale(DriftButton, btnDriftPressScaler);
}

void UIManager::onDriftUp() {
  SetScale(DriftButton, btnDriftNoPressScaler);
  SetLook(DriftButton, false);
  if (useItemPanelCtrl) useItemPanelCtrl->SetNitroEffectOn(false);
  Show(driftAni, false);
  // An automatic drift outlives the finger: the button looks released, but the jump and side bits
  // stay until ResetAutoDrift takes them out.
  if (isAutoHoldDrift) return;
  ctrl &= ~(CTL_JUMP | kDriftSides);
  SteerByStick();
}

void UIManager::Brake(bool down) {
  SetLook(BreakBtn, down);
  ctrl = Switched(ctrl, CTL_BRAKE, down);
  if (Kart()) Kart()->PlayBrakeSound(down);
  SetScale(BreakBtn, down ? btnCtrlPressScaler : 1);
}

void UIManager::Rev(bool down) {
  SetLook(BeginEffectButton, down);
  if (!BeginEffectRoot || !BeginEffectRoot->ActiveSelf()) return;
  ctrl = Switched(ctrl, CTL_BEGIN, down);
  if (Kart()) Kart()->SetKartEngineHumState(down);
}

// ---- items and skills ----

void UIManager::UseItem(uint32_t direction) { ctrl = (ctrl & ~kItemUse) | direction; }
void UIManager::OnClickSkill() {
  // A negative skillDir sends the item backwards. Zero, a positive value or a missing panel sends
  // it forwards. UseItem clears kItemUse first, so a new direction replaces the old one.
  UseItem(useItemPanelCtrl && useItemPanelCtrl->skillDir < 0 ? CTL_BACKWARD_USE_ITEM : CTL_FORWARD_USE_ITEM);
}

void UIManager::UseSpecialSkill(bool down) {
  ctrl = Switched(ctrl, CTL_SPECIAL_SKILL, down);
  SetScale(SpecialSkillBtn, down ? btnCtrlPressScaler : 1);
}

void UIManager::SetSpecialSkillState(bool enable) {
  BrixTouchAxis::AxisState look = enable ? BrixTouchAxis::KeySpeical : BrixTouchAxis::KeyUp;
  // Nothing happens while the look is already right, so repeated calls do not set the picture and
  // the effect again.
  if (!SpecialSkillBtn || SpecialSkillBtn->axis.axisState == look) return;
  SpecialSkillBtn->OnChangePressImage(look);
  Show(SpecialSkillBtnEffect, enable);
}

// ---- the rest ----

void UIManager::LookBack(bool down) {
  SetLook(lookbackBtn, down);
  if (CameraManager* camera = RzVWorld::Instance().CarCamera) camera->LookBack(down);
}

void UIManager::OnReset() {
  ctrl |= CTL_RESPAWN;
  EventSystem::Select(nullptr);  // the mouse has chosen the button: the return key or a gamepad would press it again
}
void UIManager::OnClickAssist() {
  MainGameManager& settings = MainGameManager::Instance();
  // Anything but 1 counts as off and becomes 1. The setting is read back below, so the respawn
  // follows the value that was really stored.
  settings.SetDriverAssist(settings.DriverAssist() == 1 ? 0 : 1);
  if (settings.DriverAssist() == 1) DoAssistRespawn();
}

// ---- lessons ----

void UIManager::ForceDirButtonTouch(int direction) { forceDirButtonTouch = direction; }
void UIManager::CancelForceDirButtonTouch() {
  // joy_stick is not touched, so the next SteerByStick brings back the direction that the player
  // still holds.
  forceDirButtonTouch = 0;
  steer = kSteerStraight;
}

void UIManager::ForceHoldTutorialButton(TutorialKey key) {
  // ComposeInput takes these marks and sets them back to 0, so a lesson that wants a button held
  // has to call this again for each frame. Other keys are ignored.
  if (key == TutorialKey::Key_ToolButton) forceToolButtonTouch = 1;
  if (key == TutorialKey::Key_SpecialButton) forceSpecialButtonTouch = 1;
}

BrixTouchButton* UIManager::GetTutorialButton(TutorialKey key) const {
  switch (key) {
    case TutorialKey::Key_LeftButton: return leftButton;
    case TutorialKey::Key_RightButton: return RightButton;
    case TutorialKey::Key_DriftButton: return DriftButton;
    // The item buttons belong to the panel and go missing with it. Callers must expect null, here
    // and for a key without a button.
    case TutorialKey::Key_ToolButton: return useItemPanelCtrl ? useItemPanelCtrl->itemBtn.Get() : nullptr;
    case TutorialKey::Key_ToolDownButton: return useItemPanelCtrl ? useItemPanelCtrl->itemDownBtn.Get() : nullptr;
    case TutorialKey::Key_SpecialButton: return SpecialSkillBtn;
    case TutorialKey::Key_BeginButton: return BeginEffectButton;
    default: return nullptr;
  }
}

void UIManager::SetAutoDrift(int leftOrRight) {
  isAutoHoldDrift = true;
  // 0 means the side of the present drift. Just the right bit alone gives 1; no side at all gives
  // -1, the left. A value other than -1, 0 and 1 leaves autoDriftFlag as it was.
  if (leftOrRight == 0) leftOrRight = (ctrl & kDriftSides) == CTL_DRIFT_RIGHT ? 1 : -1;
  if (leftOrRight == -1) autoDriftFlag = CTL_DRIFT_LEFT;
  if (leftOrRight == 1) autoDriftFlag = CTL_DRIFT_RIGHT;
}

void UIManager::ResetAutoDrift() {
  isAutoHoldDrift = false;
  autoDriftFlag = 0;
  // onDriftUp may have skipped these bits while the automatic drift was on, so they are cleared
  // here. A finger still on the button has to press again to drift.
  ctrl &= ~(CTL_JUMP | kDriftSides);
}

// ---- each frame ----

void UIManager::ComposeInput() {
  MainGameManager& settings = MainGameManager::Instance();
  const Rondel* kart = Kart();
  // The side follows the player's own wheel, not the one that a lesson forces below. autoDriftFlag
  // is added later, so WithDriftSide cannot change it.
  ctrl = WithDriftSide(ctrl, kart ? std::optional(kart->GetKartTurnStatus()) : std::nullopt, steer);
  // The first lesson has the aid whatever the setting says and even where the run has switched it
  // off.
  bool helped = (settings.DriverAssist() == 1 && !run.isDisalbeAssist) || IsFirstLesson();
  ctrl = Switched(ctrl, CTL_USE_DRIVE_FIXER, helped);
  if (std::exchange(forceSpecialButtonTouch, 0) >= 1) ctrl |= CTL_SPECIAL_SKILL;
  if (std::exchange(forceToolButtonTouch, 0) >= 1) ctrl |= CTL_FORWARD_USE_ITEM;
  if (isAutoHoldDrift) ctrl |= autoDriftFlag;
  UpdateSpecialCtrlPanel();
  // The button stays down: a drift that was held at the start begins when it may.
  bool mayJump = settings.AllLapTime() > disableJumpBtnTime;
  // A lesson turns the wheel for one frame; where the player holds it stays known.
  int side = std::exchange(forceDirButtonTouch, 0);
  // 0 is the far left and kSteerRight the far right. With side -1 the race gets 0 this time, while
  // steer keeps its value for the next call.
  uint8_t wheel = side == 1 ? kSteerRight : side == -1 ? 0 : steer;
  RzGame::Instance()->OnInput(wheel, mayJump ? ctrl : ctrl & ~CTL_JUMP);
}

void UIManager::LateUpdate() {
  KeepTagsApart();
  // A value of 1 in isPauseLateUpdate spares the taps for one call and then becomes 0. The order
  // of these two lines matters: swapped, the taps would be cleared in the same call. Other values
  // but 0 keep them until someone changes the field.
  if (run.isPauseLateUpdate == 0) ctrl &= ~kTaps;
  if (run.isPauseLateUpdate == 1) run.isPauseLateUpdate = 0;
}

static const Description controlOperations(
    [] {
      using U = UIManager;
      // The operations are known by these strings, so renaming a method does not rename its
      // operation. Their spelling varies, as in OnRoleSkillBtnDown and onRoleSkillBtnUp.
      Describe<U>()
          .Operation("onTouchMove", &U::onTouchMove)
          .Operation("onTouchMoveEnd", &U::onTouchMoveEnd)
          .Operation("onLeftDown", &U::onLeftDown)
          .Operation("onLeftUp", &U::onLeftUp)
          .Operation("onRightDown", &U::onRightDown)
          .Operation("onRightUp", &U::onRightUp)
          .Operation("onDriftDown", &U::onDriftDown)
          .Operation("onDriftUp", &U::onDriftUp)
          .Operation("onLeftDriftDown", &U::onLeftDriftDown)
          .Operation("onRightDriftDown", &U::onRightDriftDown)
          .Operation("onBrakeDown", &U::onBrakeDown)
          .Operation("onBrakeUp", &U::onBrakeUp)
          .Operation("onBeginEffectDown", &U::onBeginEffectDown)
          .Operation("onBeginEffectUp", &U::onBeginEffectUp)
          .Operation("onSpecialSkillDown", &U::onSpecialSkillDown)
          .Operation("onSpecialSkillUp", &U::onSpecialSkillUp)
          .Operation("OnRoleSkillBtnDown", &U::OnRoleSkillBtnDown)
          .Operation("onRoleSkillBtnUp", &U::onRoleSkillBtnUp)
          .Operation("OnClickSkill", &U::OnClickSkill)
          .Operation("OnDragUpSkill", &U::OnDragUpSkill)
          .Operation("OnDragDownSkill", &U::OnDragDownSkill)
          .Operation("OnDragSkill", &U::OnDragSkill)
          .Operation("OnDragSkillBtn", &U::OnDragSkillBtn)
          .Operation("OnItemButtonPressed", &U::OnItemButtonPressed)
          .Operation("ResetItemCtrl", &U::ResetItemCtrl)
          .Operation("ResetSkillIcon", &U::ResetSkillIcon)
          .Operation("OnShowRealSkillIcon", &U::OnShowRealSkillIcon)
          .Operation("OnClickLookBack", &U::OnClickLookBack)
          .Operation("OnClickLookUp", &U::OnClickLookUp)
          .Operation("OnReset", &U::OnReset)
          .Operation("OnClickAssist", &U::OnClickAssist)
          .Operation("DoAssistRespawn", &U::DoAssistRespawn);
    },
    true);
