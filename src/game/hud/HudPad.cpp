// One finger on the pad over the buttons presses those that it slides over.
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"

using namespace engine;
using namespace hud;

BrixTouchButton* UIManager::PadButton(int which) const {
  const UseItemPanelCtrl* items = useItemPanelCtrl;
  switch (which) {
    case Pad::LookBack: return lookbackBtn;
    case Pad::Brake: return BreakBtn;
    case Pad::ItemUp: return items ? items->itemUpBtn.Get() : nullptr;
    case Pad::ItemDown: return items ? items->itemDownBtn.Get() : nullptr;
    case Pad::Item: return items ? items->itemBtn.Get() : nullptr;
    case Pad::Begin: return BeginEffectButton;
    case Pad::Drift: return DriftButton;
    case Pad::Special: return SpecialSkillBtn;
    default: return nullptr;
  }
}

// Corners 0 and 2 lie opposite each other. Taking the smaller and larger values keeps the bound in
// order for a mirrored control too: (300, 200) and (100, 50) give (100, 50) to (300, 200).
void UIManager::SetBound(CtrlBound2D& bound, const Vector3 (&corners)[4]) {
  const Vector3 &a = corners[0], &b = corners[2];
  bound = {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

UIManager::CtrlBound2D UIManager::BoundOf(const SceneObject* control) {
  CtrlBound2D bound;
  if (const RectTransform* place = control ? control->GetRect() : nullptr) {
    Vector3 corners[4];
    place->WorldCorners(corners);
    SetBound(bound, corners);
  }
  return bound;
}

void UIManager::InitBound() {
  if (!specialCtrlPad) return;
  // A button that does not exist is skipped and its bound stays as it was.
  for (int i = 0; i < Pad::Count; ++i)
    if (BrixTouchButton* button = PadButton(i)) pad.bounds[i] = BoundOf(&button->Owner());
  pad.trail = BoundOf(driftTrailPanel);
}

// While a finger is on the pad, others reach the buttons below it. The buttons are measured anew: the window or the
// layout may have changed.
void UIManager::OnSpecialCtrl_TouchDown() {
  pad.isDown = true;
  InitBound();
  LetFingersThrough(true);
}

// Until this is called again with false, the pad itself takes no new touch. Each touch down
// therefore needs its touch up.
void UIManager::LetFingersThrough(bool on) {
  if (!specialCtrlPad) return;
  for (Graphic* area : specialCtrlPad->Owner().GetComponentsInChildren<Graphic>(true)) area->raycastTarget = !on;
}

// Enters and leaves a button that is held as long as the finger is on it.
void UIManager::SlideOver(int which, bool inside) {
  struct Held {
    int which;
    void (UIManager::*down)();
    void (UIManager::*up)();
  };
  static constexpr Held kHeld[] = {{Pad::LookBack, &UIManager::OnClickLookBack, &UIManager::OnClickLookUp},
                                   {Pad::Brake, &UIManager::onBrakeDown, &UIManager::onBrakeUp},
                                   {Pad::Begin, &UIManager::onBeginEffectDown, &UIManager::onBeginEffectUp},
                                   {Pad::Drift, &UIManager::onDriftDown, &UIManager::onDriftUp},
                                   {Pad::Special, &UIManager::onSpecialSkillDown, &UIManager::onSpecialSkillUp}};
  // Stores the new state and compares it with the old one in one step. Staying on a button calls
  // nothing, so down and up come once for each visit, although this runs in every update.
  if (std::exchange(pad.touched[which], inside) == inside) return;
  for (const Held& button : kHeld)
    if (button.which == which) (this->*(inside ? button.down : button.up))();
}

// One that a script has switched off is not pressed here either.
static bool IsUsable(const BrixTouchButton* button) { return IsShown(button) && button->IsActivated(); }

void UIManager::UpdateSpecialCtrlPanel() {
  if (!specialCtrlPad) return;
  auto usable = [this](int which) { return IsUsable(PadButton(which)); };
  if (!pad.isDown) {
    for (int which : {Pad::LookBack, Pad::Brake, Pad::Drift, Pad::Special}) SlideOver(which, false);
    if (usable(Pad::Begin)) SlideOver(Pad::Begin, false);
    // Items are only forgotten here, since OnSpecialCtrl_TouchUp has already used the one that was
    // touched.
    for (int which : {Pad::ItemUp, Pad::ItemDown, Pad::Item}) pad.touched[which] = false;
  } else {
    auto x = static_cast<int>(specialCtrlPad->lastTouchWorldPosition.x);
    auto y = static_cast<int>(specialCtrlPad->lastTouchWorldPosition.y);
    auto slide = [&](int which) {
      if (usable(which)) SlideOver(which, pad.bounds[which].IsInBound(x, y));
    };
    slide(Pad::LookBack);
    slide(Pad::Brake);
    UpdateItemTouches(x, y);
    slide(Pad::Begin);
    // A drift lasts until the finger is lifted.
    if (usable(Pad::Drift) && pad.bounds[Pad::Drift].IsInBound(x, y)) {
      // This line and the next read the state before SlideOver sets it: the first update on the
      // button begins the trail, and later ones show the nitro effect.
      if (pad.touched[Pad::Drift]) ShowNitroEffectInDrift();
      pad.isDriftTouchOnce |= !pad.touched[Pad::Drift];
      SlideOver(Pad::Drift, true);
    }
    if (IsShown(driftTrailPanel)) {
      bool inside = pad.trail.IsInBound(x, y);
      // Once the finger has left the trail's area the flag stays false, even if it comes back,
      // until a new drift begins.
      pad.isDriftTouchOnce &= inside;
      Show(driftTrailEffect, pad.isDriftTouchOnce);
      if (pad.isDriftTouchOnce && driftTrailEffect)
        driftTrailEffect->GetTransform().SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
    }
    slide(Pad::Special);
  }
  // The button can become unusable under a resting finger. slide skips it then, so its release has
  // to come from here.
  if (BeginEffectButton && !usable(Pad::Begin)) SlideOver(Pad::Begin, false);
}

// Items are used when the finger leaves them; in speed races at once.
void UIManager::UpdateItemTouches(int x, int y) {
  bool* touched = pad.touched;
  auto usable = [this](int which) { return IsUsable(PadButton(which)); };
  const Rondel* kart = RzVWorld::Instance().main_player;
  bool drifts = kart && kart->IsDrifting();
  for (auto [which, other] : {std::pair{Pad::ItemUp, Pad::ItemDown}, std::pair{Pad::ItemDown, Pad::ItemUp}}) {
    if (!usable(which) || drifts) continue;
    bool inside = pad.bounds[which].IsInBound(x, y), goesOn = usable(other) && pad.bounds[other].IsInBound(x, y);
    // Leaving one arrow uses the item, but not when the finger goes on to the other arrow.
    // touched[Pad::Item] still has its value from the previous update here, as it is renewed
    // further down.
    if (std::exchange(touched[which], inside) && !inside && !goesOn && !touched[Pad::Item]) {
      UseItem(which == Pad::ItemUp ? CTL_FORWARD_USE_ITEM : CTL_BACKWARD_USE_ITEM);
      return ResetItemTouches();
    }
  }
  if (usable(Pad::Item)) {
    bool inside = pad.bounds[Pad::Item].IsInBound(x, y), before = std::exchange(touched[Pad::Item], inside);
    // The loop above has already renewed both arrows, so sliding from the item onto one of them
    // does not count as leaving.
    bool entered = inside && !before, left = !inside && before && !touched[Pad::ItemUp] && !touched[Pad::ItemDown];
    if (IsSpeedRace() ? entered : left) {
      OnClickSkill();
      return ResetItemTouches();
    }
  }
  bool holds = touched[Pad::ItemUp] || touched[Pad::ItemDown] || touched[Pad::Item];
  if (!holds) {
    expand_ = {};
  } else if (!expand_ && useItemPanelCtrl->IsRandomShowFinished && useItemPanelCtrl->toolId != 0) {
    expand_ = StartRoutine(StartExpandDragBtn());
  }
}

// Stops the wait and undoes what StartExpandDragBtn has changed. It leaves pad.touched alone,
// which the callers look after themselves.
void UIManager::ResetItemTouches() {
  expand_ = {};
  if (DriftButton) DriftButton->GetTransform().SetLocalScale(kOne * btnDriftNoPressScaler);
  if (useItemPanelCtrl) useItemPanelCtrl->SetItemUpDownBtnExpand(false);
}

// Held for a moment, an item shows more clearly that it can be thrown both ways.
Routine UIManager::StartExpandDragBtn() {
  co_yield Seconds(0.3f);
  // The finger may have left the items during the wait.
  if (!pad.touched[Pad::ItemUp] && !pad.touched[Pad::ItemDown] && !pad.touched[Pad::Item]) co_return;
  if (useItemPanelCtrl) useItemPanelCtrl->SetItemUpDownBtnExpand(true);
  if (DriftButton) DriftButton->GetTransform().SetLocalScale(kOne * btnDriftShrinkScaler);
}

void UIManager::OnSpecialCtrl_TouchUp() {
  // A second touch up without a touch down in between does nothing, so no item is used twice.
  if (!std::exchange(pad.isDown, false)) return;
  LetFingersThrough(false);
  // At most one item is used: forward goes before backward, and both go before the plain button.
  if (pad.touched[Pad::ItemUp])
    UseItem(CTL_FORWARD_USE_ITEM);
  else if (pad.touched[Pad::ItemDown])
    UseItem(CTL_BACKWARD_USE_ITEM);
  else if (pad.touched[Pad::Item])
    OnClickSkill();
  for (int which : {Pad::ItemUp, Pad::ItemDown, Pad::Item}) pad.touched[which] = false;
  pad.isDriftTouchOnce = false;
  Show(driftTrailEffect, false);
  ResetItemTouches();
  for (BrixTouchButton* button : {BreakBtn.Get(), SpecialSkillBtn.Get()})
    if (button) button->GetTransform().SetLocalScale(kOne);
}

static const Description padOperations(
    [] {
      using U = UIManager;
      Describe<U>()
          .Operation("OnSpecialCtrl_TouchDown", &U::OnSpecialCtrl_TouchDown)
          .Operation("OnSpecialCtrl_TouchUp", &U::OnSpecialCtrl_TouchUp);
    },
    true);
