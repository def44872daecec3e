/*
 * Shows the item that the player holds: its icon, count, cooldown, tip and the forward and
 * backward buttons, or the nitro icon in its place. The roll is a chain: StartRandomSkillShow sets
 * the pace, OnShowRandomIcon shows one icon and starts a tween whose end calls it again, and
 * OnFinishRandomShow closes it. toolId must be set before the roll starts, because the final icon
 * is looked up then. Item icons go through SetItemIcon; if the sprites are not there yet, Update
 * tries again, and it also advances the cooldown.
 */
#include "hud/UseItemPanelCtrl.h"

#include <cmath>

#include "config/RzConfig.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/Types.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// Ids that differ only within one kItemIdStep share a configuration entry, as the quotient is the
// key.
static auto ItemOf(int toolId) { return RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(toolId / kItemIdStep); }

void UseItemPanelCtrl::Start() {
  itemIcons.Load(*this);
  SetDragBtnsOn(skillDir != 0);
}

// `used` has two roles: none means that the button is released, otherwise it is the event to
// raise. Without an item (toolId below 1) the button still looks pressed, but nothing is raised.
void UseItemPanelCtrl::Press(BrixTouchButton* button, Event<>* used) {
  if (button) button->OnChangePressImage(used ? BrixTouchAxis::KeyDown : BrixTouchAxis::KeyUp);
  if (used && toolId >= 1) used->Raise();
}

void UseItemPanelCtrl::SetItemIcon(bool enable, const std::string& iconName) {
  Show(emptyLook, !enable);
  // Whatever is asked for now replaces an icon that was still waiting for its sprite.
  lateIcon_.clear();
  if (!SkillIconImg) return;
  if (!enable) {
    SkillIconImg->SetSprite(nullptr);
    SkillIconImg->color = {0, 0, 0, 0};
    Show(itemCD, false);
    Show(ToolTipObj, false);
  } else if (Sprite* icon = itemIcons.Find(iconName)) {
    SkillIconImg->SetSprite(icon);
    SkillIconImg->color = {};
  } else if (itemIcons.sprites.empty()) {
    // No sprites are loaded yet, so the name is kept for Update. Once there are some, an unknown
    // name leaves the image as it is.
    lateIcon_ = iconName;
  }
}

// From 2 to 99 the item counts as several: 7 shows "7", 10 and more show "9+". Any other number
// gets the single background and no text.
void UseItemPanelCtrl::SetItemNum(int num) {
  bool several = num >= 2 && num <= 99;
  Show(ItemBKSingle, !several);
  Show(ItemBKMulti, several);
  Show(ItemBKCount, several);
  Write(ItemCountText, !several ? "" : num < 10 ? std::to_string(num) : "9+");
}

void UseItemPanelCtrl::StartItemCD(float seconds) {
  itemCDTime = seconds;
  // Despite its name this counts up, from 0 to itemCDTime.
  itemCDRemain = 0;
  Show(itemCD, true);
}

void UseItemPanelCtrl::Update() {
  // The name must be moved out first: SetItemIcon takes a reference and clears lateIcon_ before it
  // looks the name up.
  if (!lateIcon_.empty() && !itemIcons.sprites.empty()) SetItemIcon(true, std::exchange(lateIcon_, {}));
  // Time stands still while the cooldown is hidden. Past this line itemCDTime is above
  // itemCDRemain, which starts at 0, so the division below is never by zero.
  if (!itemCD || !itemCD->ActiveSelf() || itemCDTime <= itemCDRemain) return;
  itemCDRemain += Time::deltaTime;
  if (itemCDRemain >= itemCDTime) {
    itemCDTime = itemCDRemain = 0;
    Show(itemCD, false);
  } else if (itemCDProgressBar) {
    // The bar fills up: 1 second into a cooldown of 4 gives 0.25.
    itemCDProgressBar->SetFillAmount(itemCDRemain / itemCDTime);
  }
}

// ---- forward and backward ----

static void PointAt(const UseItemPanelCtrl& panel, bool pressed) {
  for (Animator* pointer : {panel.UpItemPointerAni.Get(), panel.DownItemPointerAni.Get()})
    if (pointer) pointer->SetBool("press", pressed);
}

void UseItemPanelCtrl::SetDragBtnsOn(bool enable) {
  Show(UpDragBtn, enable);
  Show(DownDragBtn, enable);
  // Released while still shown, so that the pointers do not come back pressed.
  if (!enable) PointAt(*this, false);
  Show(UpItemPointerAni, enable);
  Show(DownItemPointerAni, enable);
}

// Changes height and vertical position together and keeps width and x. With one of the two buttons
// absent, neither is changed.
void UseItemPanelCtrl::SetItemUpDownBtnExpand(bool enable) {
  if (!UpDragBtn || !DownDragBtn) return;
  for (const Object& button : {UpDragBtn, DownDragBtn}) {
    RectTransform* place = button->GetRect();
    if (!place) continue;
    place->SetSizeDelta({place->SizeDelta().x, enable ? upDownItemPressHeight : upDownItemInitHeight});
    place->SetAnchoredPosition({place->AnchoredPosition().x, enable ? upDownItemPressPosY : upDownItemInitPosY});
  }
  if (IsShown(UpItemPointerAni) && IsShown(DownItemPointerAni)) PointAt(*this, enable);
}

void UseItemPanelCtrl::ShowTip(const std::string& tip) {
  // An empty tip keeps the text that is already there; the end of the roll relies on this.
  if (!tip.empty()) Write(ToolTipText, tip);
  Show(ToolTipObj, true);
}

// ---- nitro ----

void UseItemPanelCtrl::ShowNitro() {
  Show(emptyLook, false);
  // The effect stands in for the icon only when both flags are set; the image is then left alone.
  // Nitro alone, nightmare alone and neither have a sprite each.
  Show(PelhamEffect, isInPelhamEffect && isNitroGot);
  if (isInPelhamEffect && isNitroGot) return;
  SetSprite(SkillIconImg, isNitroGot ? SpeedNitroIcon : isInPelhamEffect ? NoNitroPelham : NpSpeedNitroIcon);
  // The colour may still be the transparent one from SetItemIcon. It is restored only if there is
  // a sprite, or an empty image would become visible.
  if (SkillIconImg && SkillIconImg->sprite) SkillIconImg->color = {};
}

void UseItemPanelCtrl::SetNitroGot(bool hasGot) {
  isNitroGot = hasGot;
  ShowNitro();
  // Losing the nitro ends the effect, but getting it does not start it here.
  if (!hasGot) PlaySpeedModeEffect(false);
}

void UseItemPanelCtrl::ChangeNitroIconToNightmare(bool enableD) {
  isInPelhamEffect = enableD;
  ShowNitro();
}

// ---- the roll ----

float UseItemPanelCtrl::GetStepValue(int num, float start, float sum) {
  // The divisor is the sum of i * (i - 1) for i from 1 to num; for 3 it is 0 + 2 + 6 = 8.
  int a = num * (num + 1), divisor = a * (2 * num + 1) / 6 - a / 2;
  // Gives the step with which num terms of start + step * i * (i - 1) add up to sum. With num 3,
  // start 0.1 and sum 1.1 it is 0.1, and the terms are 0.1, 0.3 and 0.7. For num 0 or 1 the
  // divisor is 0, hence the check.
  return divisor == 0 ? 0 : (sum - static_cast<float>(num) * start) / static_cast<float>(divisor);
}

void UseItemPanelCtrl::StartRandomSkillShow() {
  if (auto item = ItemOf(toolId)) _realName = item->iconName;
  auto count = static_cast<int>(RzData::Instance().menuData.GetSkillIconNames().size());
  _randomStep = GetStepValue(count, _startTime, RzConfig::Instance().WorldGlobalCfg.tool_roll_time);
  _testIdx = 0;
  _countTime = 1;
  IsRandomShowFinished = false;
  // The new number makes the tweens of an earlier roll end without effect.
  OnShowRandomIcon(++roll_);
}

void UseItemPanelCtrl::OnShowRandomIcon(int roll) {
  if (roll != roll_) return;
  const std::vector<std::string>& names = RzData::Instance().menuData.GetSkillIconNames();
  auto count = static_cast<int>(names.size());
  // The roll skips the icon of the item that the player gets: it is shown last.
  if (_testIdx < count - 1 && names[static_cast<size_t>(_testIdx)] == _realName) ++_testIdx;
  const Rondel* kart = RzVWorld::Instance().main_player;
  // The kart has lost its item during the roll, so no further icon is shown.
  if (kart && kart->kartToolId < 1) return OnFinishRandomShow();
  bool last = _testIdx >= count;
  SetItemIcon(true, last ? _realName : names[static_cast<size_t>(_testIdx)]);
  float seconds = GetRandomTime(_countTime++);
  ++_testIdx;
  if (!SkillIconImg) return OnFinishRandomShow();
  // The tween ends when this panel does.
  StartTween(
      this, seconds, {},
      [this](float t) {
        // Five swings that die away: the scale peaks near 1.24 and is back at exactly 1 or very
        // close to it when t reaches 1.
        if (SkillIconImg)
          SkillIconImg->GetTransform().SetLocalScale(kOne * (1 + 0.25f * (1 - t) * std::sin(t * 10 * 3.14159265f)));
      })
      ->SetEase(Ease::Linear)
      ->RealTime()
      ->OnComplete([this, roll] { OnShowRandomIcon(roll); });
  // Comes after SetItemIcon, as finishing clears _realName. The last tween still plays out, but
  // its callback finds another roll number and returns.
  if (last) OnFinishRandomShow();
}

void UseItemPanelCtrl::OnFinishRandomShow() {
  constexpr int kFirstWithTip = 11, kLastWithTip = 12;
  ++roll_;
  _realName.clear();
  IsRandomShowFinished = true;
  SetDragBtnsOn(skillDir != 0);
  int kind = toolId / kItemIdStep;
  if (kind >= kFirstWithTip && kind <= kLastWithTip) ShowTip("");
}

// The strings are the names under which fields and operations are registered, so they are separate
// from the C++ names and do not follow when a member is renamed.
static void DescribeItemPanel() {
  using P = UseItemPanelCtrl;
  Describe<P>("UseItemPanelCtrl", "Component")
      .Field("UpItemPointerAni", &P::UpItemPointerAni)
      .Field("DownItemPointerAni", &P::DownItemPointerAni)
      .Field("UpDragBtn", &P::UpDragBtn)
      .Field("DownDragBtn", &P::DownDragBtn)
      .Field("ItemBKSingle", &P::ItemBKSingle)
      .Field("ItemBKMulti", &P::ItemBKMulti)
      .Field("emptyLook", &P::emptyLook)
      .Field("SkillIconImg", &P::SkillIconImg)
      .Field("PelhamEffect", &P::PelhamEffect)
      .Field("ItemBKCount", &P::ItemBKCount)
      .Field("ItemCountText", &P::ItemCountText)
      .Field("speedMod", &P::speedMod)
      .Field("NitroAccumProgressBar", &P::NitroAccumProgressBar)
      .Field("itemCD", &P::itemCD)
      .Field("itemCDProgressBar", &P::itemCDProgressBar)
      .Field("SpeedNitroIcon", &P::SpeedNitroIcon)
      .Field("NpSpeedNitroIcon", &P::NpSpeedNitroIcon)
      .Field("NoNitroPelham", &P::NoNitroPelham)
      .Field("itemBtn", &P::itemBtn)
      .Field("itemUpBtn", &P::itemUpBtn)
      .Field("itemDownBtn", &P::itemDownBtn)
      .Field("speedModeEffect", &P::speedModeEffect)
      .Field("ToolTipObj", &P::ToolTipObj)
      .Field("ToolTipText", &P::ToolTipText)
      .Field("upDownItemInitHeight", &P::upDownItemInitHeight)
      .Field("upDownItemPressHeight", &P::upDownItemPressHeight)
      .Field("upDownItemInitPosY", &P::upDownItemInitPosY)
      .Field("upDownItemPressPosY", &P::upDownItemPressPosY)
      .Operation("OnItemButtonDown", &P::OnItemButtonDown)
      .Operation("OnItemButtonUp", &P::OnItemButtonUp)
      .Operation("OnItemUpButtonDown", &P::OnItemUpButtonDown)
      .Operation("OnItemUpButtonUp", &P::OnItemUpButtonUp)
      .Operation("OnItemDownButtonDown", &P::OnItemDownButtonDown)
      .Operation("OnItemDownButtonUp", &P::OnItemDownButtonUp);
}
static const engine::Description itemPanel(&DescribeItemPanel);
