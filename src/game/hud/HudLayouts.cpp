// Where the controls are, and how the driver of a replay moves them.
#include "core/Log.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "hud/ControlWord.h"
#include "hud/HudTools.h"
#include "hud/SettingPanelCtrl.h"
#include "hud/TouchLayouts.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"

using namespace engine;
using namespace hud;

// For the races that follow, too.
void UIManager::ChooseLayout(int layout) {
  // Lessons and replays are held to layout 1 by RefreshHudType, so a choice made there must not
  // replace the player's own. A layout above 4 is used but not stored.
  if (!IsInTutourial && !IsInReplay && layout <= 4) MainGameManager::Instance().SetGameCtrlSelect(layout);
  SetLayout(layout);
}

void UIManager::SetLayout(int layout) {
  onTouchMoveEnd();  // what steered may be gone, and then tells of no end
  run.hud_type = layout;
  RefreshHudType();
}

void UIManager::ResetAllHud() { Show(hudType0, false); }

void UIManager::SetJoyActive(int which) {
  // One object at most is shown; an index outside the list hides them all.
  for (int i = 0; i < static_cast<int>(hudCtrls.size()); ++i) Show(At(hudCtrls, i), i == which);
}

void UIManager::RefreshHudType() {
  if (IsInReplay || IsInTutourial) run.hud_type = 1;
  ResetAllHud();
  for (const auto& root : {DriftRoot_CtrlLR, BreakRoot_CtrlLR, SpecialSkillRoot_CtrlLR}) Show(root, true);
  // Layouts 1 and 2 share object 0; layout 3 reads entry 2 and shows object 2.
  constexpr int kObjects[] = {0, 0, 2, 3};  // by layout
  // This also guards the table. With any other layout hudType0 stays hidden, as ResetAllHud left
  // it.
  if (run.hud_type >= 1 && run.hud_type <= 4) {
    Show(hudType0, true);
    SetJoyActive(kObjects[run.hud_type - 1]);
  }
  if (leftCtrlPad && rightCtrlPad) ShowPads(run.hud_type == CtrlType_LeftRight);
  if (btnConfig) btnConfig->ConfigBtns(this, run.hud_type);
  // The panel marks the stored choice, which can differ from hud_type in a lesson or a replay.
  if (settingPanelCtrl) settingPanelCtrl->SetCtrlSelect(MainGameManager::Instance().GameCtrlSelect());
  ShowSpeedMode();
}

// ---- two pads: the second one begins a drift towards the first ----

// They stand in the place of the two buttons that steer.
void UIManager::ShowPads(bool on) {
  // Both pads are let go before they are hidden, which ends a turn or a drift that they still
  // held.
  if (!on) TouchPads(false, false);
  Show(leftCtrlPad, on);
  Show(rightCtrlPad, on);
  if (IsInTutourial) return;  // a lesson decides itself which buttons there are
  Show(leftButton, !on);
  Show(RightButton, !on);
}

void UIManager::TouchPads(bool left, bool right) {
  if (left == run.isLeftCtrlDown && right == run.isRightCtrlDown) return;
  run.isLeftCtrlDown = left;
  run.isRightCtrlDown = right;
  HandleCtrlState(left, right);
}

void UIManager::OnLeftCtrl_Move(Vector2 position) { Log::LogUI("{0}", position.x); }

// Works on changes of the two pads. Left alone steers left. When right joins it, the wheel stays
// left, CTL_JUMP is set and do_drift_dir becomes -1. When right lets go, the drift bits are
// cleared and the wheel follows the pad that is left, here left again.
void UIManager::HandleCtrlState(bool left, bool right) {
  constexpr int kLeft = 16, kRight = 1, kBoth = kLeft | kRight;
  int now = (left ? kLeft : 0) | (right ? kRight : 0), before = std::exchange(run.type5StateMask, now);
  if (now == before) return;
  auto steerTo = [this](int side) {
    joy_stick.x = static_cast<float>(side);
    SteerByStick();
  };
  int side = now == kLeft ? -1 : now == kRight ? 1 : 0;
  if (now == kBoth) {
    steerTo(before == kLeft ? -1 : before == kRight ? 1 : 0);
    // Both pads in one call name no first one, so the wheel goes straight and no drift begins.
    if (before == 0) return;
    ctrl |= CTL_JUMP;
    run.do_drift_dir = before == kLeft ? -1 : 1;
  } else if (before == 0 || now == 0 || before == kBoth) {
    // Both were down without a drift: letting go of one keeps the wheel straight until the pads
    // change again.
    if (before == kBoth && run.do_drift_dir == 0) return;
    if (std::exchange(run.do_drift_dir, 0) != 0) ctrl &= ~(CTL_JUMP | kDriftSides);
    steerTo(side);
  }
}

void UIManager::UpdateHudTypeLeftRight() {
  constexpr float kFar = 3;
  const Rondel* kart = RzVWorld::Instance().main_player;
  if (!kart) return;
  struct Side {
    bool down;
    const Ref<BrixTouchTouchPad>& pad;
    const Ref<Image>& image;
    const Ref<Text>& text;
    // The sides are crossed: a drift to the right began with the right pad, so the left one,
    // pressed second, steers it.
    int drift;  // that it can steer
    KartTurnStatus turn;
  };
  const Side sides[] = {{run.isLeftCtrlDown, leftCtrlPad, leftImage, leftText, 1, TS_DRIFT_RIGHT},
                        {run.isRightCtrlDown, rightCtrlPad, rightImage, rightText, -1, TS_DRIFT_LEFT}};
  for (const Side& side : sides) {
    if (side.image) side.image->color = side.down ? Color{1, 0, 0, 1} : Color{};
    float value = side.pad ? side.pad->axisX.axisValue : 0;
    Write(side.text, side.down && side.pad ? Value(value).ToText() : "");
    // do_drift_dir is what the pads asked for, the turn status what the kart really does. A pad
    // steers when both agree.
    if (run.do_drift_dir != side.drift || !side.pad || !kart->CheckTurnStatus(side.turn)) continue;
    // Beyond 3 the wheel goes fully to that side: -4 gives -1. A smaller value, such as 2, keeps
    // the last direction, so a trembling finger does not swing it.
    if (std::fabs(value) > kFar) joy_stick.x = value < 0 ? -1 : 1;
    SteerByStick();
  }
}

// ---- replays ----

void UIManager::UpdateHudFromCtrl() {
  if (hudType0) hudType0->UpdateHudFromCtrl();
  const Rondel* kart = RzVWorld::Instance().main_player;
  if (!kart) return;
  // The two item buttons are updated together or not at all. Their state comes from the kart's
  // control word, not from ctrl, which holds the input of this screen.
  if (useItemPanelCtrl && useItemPanelCtrl->itemBtn && useItemPanelCtrl->itemDownBtn) {
    HUD_Type_0::UpdateBtn(useItemPanelCtrl->itemBtn, kart->CheckKartCtrl(CTL_FORWARD_USE_ITEM));
    HUD_Type_0::UpdateBtn(useItemPanelCtrl->itemDownBtn, kart->CheckKartCtrl(CTL_BACKWARD_USE_ITEM));
  }
  if (roleSkillPanel && roleSkillBtn) HUD_Type_0::UpdateBtn(roleSkillBtn, kart->CheckKartCtrl(CTL_ROLE_SKILL));
}

static const Description layoutOperations(
    [] {
      using U = UIManager;
      // The layout's number is a template argument, so each layout needs an operation of its own.
      Describe<U>()
          .Operation("OnCtrl1Change", &U::OnCtrlChange<1>)
          .Operation("OnCtrl2Change", &U::OnCtrlChange<2>)
          .Operation("OnCtrl3Change", &U::OnCtrlChange<3>)
          .Operation("OnCtrl4Change", &U::OnCtrlChange<4>)
          .Operation("OnCtrl5Change", &U::OnCtrlChange<5>)
          .Operation("OnToolSideChanged", &U::OnToolSideChanged)
          .Operation("OnLeftCtrl_TouchDown", &U::OnLeftCtrl_TouchDown)
          .Operation("OnLeftCtrl_TouchUp", &U::OnLeftCtrl_TouchUp)
          .Operation("OnRightCtrl_TouchDown", &U::OnRightCtrl_TouchDown)
          .Operation("OnRightCtrl_TouchUp", &U::OnRightCtrl_TouchUp)
          .Operation("OnLeftCtrl_Move", &U::OnLeftCtrl_Move)
          .Operation("OnRightCtrl_Move", &U::OnRightCtrl_Move);
    },
    true);
