/*
 * Shows the state of the driver's own skill and reports hits. RoleSkillPanelCtrl is fed from
 * outside with charges and times; it keeps the last number of charges to notice changes, and its
 * Update runs the tip for first use. The hit displays work from a tool id: SkillTipHudCtrl shows
 * one hit, SkillAttackPanelCtrl a short list whose lines count down their own time. Both ask for
 * their icons again in each frame, because loading may end after the hit.
 */
#include "hud/SkillPanels.h"

#include "config/LocalizationMgr.h"
#include "config/RzConfig.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// The preference stays 0 until the skill is first used, then OnUseSkill sets it to 1 and InitTip
// no longer asks for the tip.
static constexpr char kTipSeen[] = "UseRoleSkillTip";

// ---- the own skill ----

void RoleSkillPanelCtrl::SetIsActvie(bool isActive) {
  // InitTip narrows needShowTip afterwards by what the player has already seen. It must therefore
  // run after this method; the other way round, the tip would be wanted again.
  isActiveSkill = needShowTip = isActive;
  for (const Object& part : {bkActive, numBK, roleSkillBtnObject}) Show(part, isActive);
  for (const Object& part : {bkPassive, markPassive}) Show(part, !isActive);
  for (const Object& state : {panelUse, panelClick, panelRecharge}) Show(state, false);
  // This panel stays on until OnRaceStart hides it.
  Show(panelBegin, true);
}

void RoleSkillPanelCtrl::SetSkillIcon(int roleId) { SetSprite(roleSkillIcon, At(roleSkillIcons, roleId)); }

void RoleSkillPanelCtrl::InitTip(const std::string& skillName) {
  // A passive skill needs no tip, as there is no button to explain. A missing skill name becomes
  // an empty string below, so the tip still gets its sentence.
  needShowTip = isActiveSkill && Preferences::GetInt(kTipSeen) == 0;
  if (!needShowTip) return Show(TipObj, false);
  std::string name = LocalizationMgr::GetTextById(skillName).value_or("");
  Write(TipText, LocalizationMgr::Format("RoleSkill_UseRoleSkillTip", {name}));
}

// Static, with its arguments by value: the routine goes on after ShowFor has returned, so it must
// not refer to that call's variables.
Routine RoleSkillPanelCtrl::HideLater(Ref<SceneObject> effect, float seconds) {
  co_yield Seconds(seconds);
  Show(effect, false);
}
void RoleSkillPanelCtrl::ShowFor(SceneObject* effect, float seconds) {
  if (!effect || !IsShown(this)) return;  // nothing would hide it again
  Show(effect, true);
  StartRoutine(HideLater(effect, seconds));
}

// Compares the new number with the last one. From 0 to 2 the short effect plays and the lasting
// one goes on; from 2 to 1 neither changes; from 1 to 0 the lasting one goes off. skillNum is
// therefore stored last, after both comparisons.
void RoleSkillPanelCtrl::SetSkillNum(int num) {
  Write(textNum, num);
  if (skillNum == 0 && num > 0) {
    ShowFor(cdReadyEffect, cdReadyEffectTime);
    Show(skillReadyEffect, true);
  } else if (skillNum > 0 && num == 0) {
    Show(skillReadyEffect, false);
  }
  skillNum = num;
}

void RoleSkillPanelCtrl::SetTimer(bool isInStart, bool isInRecharge, bool isInClick, bool isInUse, float rechargeTime,
                                  float maxRechargeTime, float useTime, float maxUseTime, int num) {
  // The flags may overlap, so they are ranked: a click beats use, and use beats recharging. If all
  // are set, panelClick alone is shown.
  bool clicked = isInStart || isInClick, used = !clicked && isInUse, recharging = !clicked && !used && isInRecharge;
  Show(panelClick, clicked);
  Show(panelUse, used);
  Show(panelRecharge, recharging);
  // With no charge left this is skipped, since SetSkillNum has already put the effect out and it
  // must not come back here.
  if (skillNum > 0) Show(skillReadyEffect, !clicked && !used);
  // A maximum of 0 gives 0 instead of a division by zero, and the result stays between 0 and 1.
  auto share = [](float part, float all) { return all > 0 ? std::clamp(part / all, 0.0f, 1.0f) : 0.0f; };
  if (used) {
    // The picture empties as useTime grows: 2 of 8 seconds leave 1 - 0.25 = 0.75. A maximum of 0
    // means no duration to show, so the number is hidden as well.
    if (imgUse) imgUse->SetFillAmount(maxUseTime == 0 ? 0 : 1 - share(useTime, maxUseTime));
    if (maxUseTime == 0)
      Show(textUse, false);
    else
      Write(textUse, static_cast<int>(useTime));
  } else if (recharging && num >= 0) {
    if (imgRecharge) {
      // Without a charge the cover is darker and the seconds are shown, cut to whole ones: 7.9
      // reads 7. With a charge left the skill can still be used, so the cover is lighter and has
      // no number.
      imgRecharge->color = num == 0 ? dark1 : dark2;
      imgRecharge->SetFillAmount(share(rechargeTime, maxRechargeTime));
    }
    Show(textRecharge, num == 0);
    if (num == 0) Write(textRecharge, static_cast<int>(rechargeTime));
  }
}

void RoleSkillPanelCtrl::OnUseSkill() {
  // A press that cannot use the skill does not count as having learned it, so the tip remains due.
  if (!needShowTip || !IsUsable()) return;
  Preferences::SetInt(kTipSeen, 1);
  needShowTip = false;
  Show(TipObj, false);
}

void RoleSkillPanelCtrl::OnRaceStart() {
  Show(panelBegin, false);
  // Until this is set the timer is 0, which keeps the tip hidden before the start.
  tipTimer_ = 6;
}

// Once in a race, as soon as the skill can be used, a tip is shown for some seconds.
void RoleSkillPanelCtrl::Update() {
  if (!needShowTip) return;
  // Time runs only while the skill is usable, so waiting for a first charge does not use up the
  // six seconds.
  if (IsUsable()) CountDown(tipTimer_);
  Show(TipObj, IsUsable() && tipTimer_ > 0);
}

// ---- who hit whom ----

static constexpr int kQuillonSkill = 1001;
static auto ItemRow(int toolId) { return RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(toolId); }

void SkillTipHudCtrl::Init() {
  // The flag is set in the same step as it is tested, so repeated calls load the icons once.
  if (!std::exchange(inited, true)) itemIcons.Load(*this);
}

// Keeps the id, not the picture, so that Update can look for the icon again. A new hit replaces
// the old one and starts the three seconds afresh.
void SkillTipHudCtrl::SetData(const std::string& a, const std::string& b, int toolId, bool isAttack) {
  WriteName(attackName, a);
  WriteName(hitedName, b);
  toolId_ = toolId;
  ShowIcon();
  Show(AtkBK, isAttack);
  Show(DefBK, !isAttack);
  hideTimer = 3;
}

// Skill icons are borrowed from the panel of the own skill, so without it there is none. The
// division drops the rest: ids from 3 * kSkillIdStep to just below 4 * kSkillIdStep give index 2.
static Sprite* IconOfSkill(int skill) {
  const UIManager* hud = UIManager::Instance();
  const RoleSkillPanelCtrl* skills = hud ? hud->roleSkillPanelCtrl.Get() : nullptr;
  return skills ? At(skills->roleSkillIcons, skill / kSkillIdStep - 1) : nullptr;
}

void SkillTipHudCtrl::ShowIcon() {
  auto row = ItemRow(toolId_);
  // The order matters: the one special id comes first, then the tool table, and an id without a
  // row there is taken for a driver's skill.
  Sprite* icon = toolId_ == kQuillonSkill ? SkillQuillon.Get()
                 : row                    ? itemIcons.Find(row->iconName)
                                          : IconOfSkill(toolId_);
  // Runs each frame, so the picture is touched only when it differs. While no icon is found, the
  // earlier one stays.
  if (toolIcon && icon && toolIcon->sprite.Get() != icon) toolIcon->SetSprite(icon), toolIcon->color = {};
}

void SkillTipHudCtrl::Update() {
  ShowIcon();  // again, since the icons may have been loaded after the hit
  if (CountDown(hideTimer)) Show(this, false);
}

// Colours the name as well, so that the player finds himself among the others. An index without
// player data leaves the text as it is.
void SkillAttackPanelItemCtrl::WritePlayer(Text* text, int playerIdx) const {
  const RzPlayerData* player = Race().GetPlayerData(playerIdx);
  if (!text || !player) return;
  WriteName(text, player->playerName);
  text->color = RzVWorld::Instance().IsSelf(playerIdx) ? selfColor : normalColor;
}

void SkillAttackPanelItemCtrl::SetData(int toolId, int attackerIdx, std::span<const int16_t> targets,
                                       const ItemIcons& itemIcons) {
  remainTime = 5;
  auto row = ItemRow(toolId);
  if (!row) return;
  WritePlayer(AttckerName, attackerIdx);
  // Kept so that the panel can have the icon looked up again in later frames.
  iconName_ = row->iconName;
  ShowIcon(itemIcons);
  if (targets.size() == 1) return WritePlayer(TargetName, targets.front());
  // A number stands for several players, so it takes the normal colour even if the own player is
  // among them.
  if (TargetName) TargetName->color = normalColor;
  Write(TargetName, InWords("{0}个玩家", static_cast<int64_t>(targets.size())));
}

void SkillAttackPanelItemCtrl::ShowIcon(const ItemIcons& itemIcons) { SetSprite(itemIcon, itemIcons.Find(iconName_)); }

// Counts only; the panel's LateUpdate removes the line once the time is up.
void SkillAttackPanelItemCtrl::Update() { CountDown(remainTime); }

// The third argument is not read; the number of players hit comes from the list. With lines A, B
// and C, a fourth hit D destroys A and leaves B, C, D.
void SkillAttackPanelCtrl::AddData(int toolId, int attackerIdx, int, const std::vector<int16_t>& targets) {
  constexpr size_t kMost = 3;
  if (!skillAttackItem || !content) return;
  if (items.size() == kMost) {
    if (items.front()) Destroy(&items.front()->Owner());
    items.erase(items.begin());
  }
  SceneObject* made = Instantiate(*skillAttackItem, content);
  made->GetTransform().SetLocalScale(kOne);
  made->SetActive(true);
  auto* item = made->GetComponent<SkillAttackPanelItemCtrl>();
  if (item) item->SetData(toolId, attackerIdx, targets, itemIcons);
  items.push_back(item);
}

void SkillAttackPanelCtrl::LateUpdate() {
  // Takes out lines whose time is up and entries whose line has already gone, so the loop below
  // can use each item without a test.
  std::erase_if(items, [](const Ref<SkillAttackPanelItemCtrl>& item) {
    if (item && item->remainTime > 0) return false;
    if (item) Destroy(&item->Owner());
    return true;
  });
  // Again, since the icons may have been loaded after the hit.
  for (const auto& item : items) item->ShowIcon(itemIcons);
}

static void DescribeSkillPanels() {
  using R = RoleSkillPanelCtrl;
  Describe<R>("RoleSkillPanelCtrl", "Component")
      .Field("bkPassive", &R::bkPassive)
      .Field("markPassive", &R::markPassive)
      .Field("bkActive", &R::bkActive)
      .Field("roleSkillIcon", &R::roleSkillIcon)
      .Field("roleSkillIcons", &R::roleSkillIcons)
      .Field("panelBegin", &R::panelBegin)
      .Field("panelRecharge", &R::panelRecharge)
      .Field("imgRecharge", &R::imgRecharge)
      .Field("textRecharge", &R::textRecharge)
      .Field("panelClick", &R::panelClick)
      .Field("imgClick", &R::imgClick)
      .Field("panelUse", &R::panelUse)
      .Field("imgUse", &R::imgUse)
      .Field("textUse", &R::textUse)
      .Field("numBK", &R::numBK)
      .Field("textNum", &R::textNum)
      .Field("roleSkillBtnObject", &R::roleSkillBtnObject)
      .Field("wendleEffect", &R::wendleEffect)
      .Field("brumblyEffect", &R::brumblyEffect)
      .Field("cdReadyEffect", &R::cdReadyEffect)
      .Field("skillReadyEffect", &R::skillReadyEffect)
      .Field("cdReadyEffectTime", &R::cdReadyEffectTime)
      .Field("TipObj", &R::TipObj)
      .Field("TipText", &R::TipText);
  using T = SkillTipHudCtrl;
  Describe<T>("SkillTipHudCtrl", "Component")
      .Field("SkillQuillon", &T::SkillQuillon)
      .Field("AtkBK", &T::AtkBK)
      .Field("DefBK", &T::DefBK)
      .Field("attackName", &T::attackName)
      .Field("hitedName", &T::hitedName)
      .Field("toolIcon", &T::toolIcon);
  using I = SkillAttackPanelItemCtrl;
  Describe<I>("SkillAttackPanelItemCtrl", "Component")
      .Field("BKNormal", &I::BKNormal)
      .Field("BKAttack", &I::BKAttack)
      .Field("itemIcon", &I::itemIcon)
      .Field("AttckerName", &I::AttckerName)
      .Field("TargetName", &I::TargetName)
      .Field("normalColor", &I::normalColor)
      .Field("selfColor", &I::selfColor);
  Describe<SkillAttackPanelCtrl>("SkillAttackPanelCtrl", "Component")
      .Field("content", &SkillAttackPanelCtrl::content)
      .Field("scrollView", &SkillAttackPanelCtrl::scrollView)
      .Field("skillAttackItem", &SkillAttackPanelCtrl::skillAttackItem)
      .Operation("AddData", &SkillAttackPanelCtrl::AddData);
}
static const engine::Description skillPanels(&DescribeSkillPanels);
