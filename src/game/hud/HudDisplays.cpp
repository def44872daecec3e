// The numbers of the race, the item, and the driver's skill.
#include "config/RzConfig.h"
#include "engine/Time.h"
#include "hud/HudTools.h"
#include "hud/NitroPanels.h"
#include "hud/PaintPanels.h"
#include "hud/RacePanels.h"
#include "hud/RankPanelCtrl.h"
#include "hud/SkillPanels.h"
#include "hud/SmallPanels.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// Brings the state of the race to the texts and panels of the screen. UpdateDisplays polls the
// kart, the clocks and the ping, while most other methods are told of an event and pass its values
// on to a panel. News of items is dropped when it concerns another player, and ends in
// ResetSkillGUI when nothing is left to use. A speed race shows nitro where other races show an
// item's icon, which is why the item methods ask IsSpeedRace. What was shown last is kept in run,
// so that texts are not rewritten needlessly and lap hints do not come twice.
static Rondel* Kart() { return RzVWorld::Instance().main_player; }

void UIManager::UpdateDisplays() {
  UpdateCountDown();
  UpdateSpeedText();
  UpdateDuelModelPanel();
  UpdateSlowMat();
  UpdateLapHintObj();
  FormatLapText();
  RefreshPingDisplay(false);
}

// ---- speed and distance ----

// The number glides to the kart's speed. While the speed is steady the number trembles by up to 2 km/h, as a needle
// does.
void UIManager::UpdateSpeedText() {
  if (!speedText) return;
  // Without a kart the target is 0, and the number glides down to it.
  float target = Kart() ? Kart()->GetCurSpeedKmh() * RzConfig::Instance().WorldGlobalCfg.speed_display_scale : 0;
  auto whole = [](float speed) { return static_cast<int>(speed); };
  float shown;
  // Steady means that the whole number is the same as in the last call and that the gliding number
  // has reached it. 0 is left out, so a standing kart shows a calm 0.
  if (target != 0 && whole(target) == whole(run.lastTargetSpeed) && whole(target) == whole(run.chaseSpeed)) {
    run.chaseSpeed = target;
    // The sine takes away between 0 and 2: for a target of 100.5 and a timer of 0.26 it is nearly
    // 1, and 98 is shown. The limit at 0 keeps a very slow kart from showing a negative speed.
    shown = std::max(target - 2 * std::fabs(std::sin(6 * run.speedDisplayTimer)), 0.0f);
    run.speedDisplayTimer += Time::deltaTime;
  } else {
    // Each call closes a part of the gap: with a deltaTime of 0.02 that is 4 percent, so from 0
    // towards 100 the number goes to 4, then to 7.84. The limit of 1 keeps a frame longer than
    // half a second from overshooting.
    run.chaseSpeed += (target - run.chaseSpeed) * std::min(Time::deltaTime * 2, 1.0f);
    // Steps that shrink with the gap would never quite arrive, so the last 0.05 is jumped.
    if (std::fabs(run.chaseSpeed - target) < 0.05f) run.chaseSpeed = target;
    shown = run.chaseSpeed;
    // The tremble starts from a sine of 0, so the number does not leap when the speed becomes
    // steady.
    run.speedDisplayTimer = 0;
  }
  run.lastTargetSpeed = target;
  // The fraction is cut off, not rounded, and the text is written just when the whole number
  // differs from the one shown.
  if (std::exchange(run.shownSpeed, whole(shown)) != whole(shown)) Write(speedText, whole(shown));
}

// The text itself changes with the next UpdateSpeedText, from where the number climbs again.
void UIManager::ShowStanding() { run.chaseSpeed = 0; }

void UIManager::UpdateDuelModelPanel() {
  if (!duelModePanelCtrl || !duelModePanelCtrl->Owner().ActiveSelf() || !IsRaceStart) return;
  const Rondel *first = RzVWorld::Instance().GetKart(0), *second = RzVWorld::Instance().GetKart(1);
  if (!first || !second) return;
  // Positive while kart 0 has gone further, whichever of the two the player drives.
  DuelDistance = first->kartFloatLapDistance - second->kartFloatLapDistance;
  duelModePanelCtrl->SetDistance(DuelDistance);
}

void UIManager::UpdateSlowMat() {
  if (const Rondel* kart = Kart(); OnSlowMat && kart)
    Show(OnSlowMat, kart->CheckKartStatus(KS_SLOW_STATE) && !kart->IsInPolice());
}

// ---- laps and clocks ----

Routine UIManager::DelayHideObj(float t, Ref<SceneObject> obj) {
  // The reference is taken by value, as the caller has long returned when the routine goes on.
  co_yield Seconds(t);
  Show(obj, false);
}

void UIManager::UpdateLapHintObj() {
  int total = Race().totalLap;
  // A drift race and a race of a single lap give no hints.
  if (Race().singleGameMode == RzSingleGameMode::SubMode_Drift || !Kart() || total <= 1) return;
  auto hint = [this](SceneObject* object, bool& shown) {
    // The missing object is tested first, so its mark stays unset. Otherwise the mark is set at
    // once, and later calls during the same lap do nothing.
    if (!object || std::exchange(shown, true)) return;
    Show(object, true);
    StartRoutine(DelayHideObj(3, object));
  };
  // CurLap counts from 0, so the last of 3 laps is 2. The last lap is tested before the second: in
  // a race of 2 laps, lap 1 is both, and the hint for the last one wins.
  if (Kart()->CurLap() == total - 1)
    hint(lastLapObj, run.lastLapShow);
  else if (Kart()->CurLap() == 1)
    hint(secLapObj, run.secLapShow);
}

void UIManager::FormatLapText() {
  if (!Kart() || !lapInfoPanelCtrl) return;
  const MainGameManager& times = MainGameManager::Instance();
  // Lap 0 is shown as 1. A kart that has finished 3 laps would come to 4, so the number stops at
  // the total.
  lapInfoPanelCtrl->SetCurLap(std::min(Kart()->CurLap() + 1, Race().totalLap));
  lapInfoPanelCtrl->SetTotalLap(Race().totalLap);
  lapInfoPanelCtrl->SetSingleBestTime(times.BestLapTime());
  if (totalTimePanel && totalTimePanel->ActiveSelf() && totalTimePanelCtrl)
    totalTimePanelCtrl->SetTotalTime(times.AllLapTime());
  if (remainTimePanel && remainTimePanel->ActiveSelf() && remainTimePanelCtrl)
    remainTimePanelCtrl->SetTotalTime(times.AllLapTime(), Race().singleLimitTime);
}

void UIManager::ShowBestRecord(float seconds) {
  if (!BestTimePanel || !BestTimeText) return;
  Show(BestTimePanel, true);
  Write(BestTimeText, SecondsText(seconds));
}

// ---- the network ----

void UIManager::RefreshPingDisplay(bool force) {
  int64_t ping = RzData::Instance().net_ping;
  // Without a panel the ping is not remembered, so it is still news once there is one. force
  // writes even an unchanged value.
  if ((!force && run.pingTime_ == ping) || !wifiPanelCtrl) return;
  run.pingTime_ = ping;
  wifiPanelCtrl->SetPing(ping);
}
void UIManager::SetWifiStatus(bool isWeak) {
  if (wifiAnimeCtrl) wifiAnimeCtrl->SetWifiStatus(isWeak);
}

// ---- what karts tell ----

void UIManager::InitRankInGameView() {
  if (inGameRankCtrl) inGameRankCtrl->InitData(RzVWorld::Instance().AllKartInGame());
}

void UIManager::OnSpeedAccumDisplay(float value, int playerIdx) {
  if (speedNitroPanelCtrl && RzVWorld::Instance().IsSelf(playerIdx)) speedNitroPanelCtrl->SetSpeedNitro(value);
}
void UIManager::OnHandleRankInGame(int, int, int) {
  // The three numbers are not used; the mark alone tells the panel that the order has changed.
  if (inGameRankCtrl) inGameRankCtrl->isRankChanged = true;
}
void UIManager::UpdateDriftScore(int score, int sectionScore, int level, float value, float nextLevel) {
  if (driftModePanelCtrl && driftModePanelCtrl->Owner().ActiveSelf())
    driftModePanelCtrl->SetData(score, sectionScore, level, value, nextLevel);
}
void UIManager::UpdateCheckPointNum(int num) {
  if (checkPointPanelCtrl && checkPointPanelCtrl->Owner().ActiveSelf()) checkPointPanelCtrl->SetNum(num);
}
void UIManager::ShowCombo(int combo, RzComboType reason) {
  if (!comboPanelCtrl) return;
  comboPanelCtrl->ShowCombo(combo);
  comboPanelCtrl->ShowSkill(reason);
  // A combo of 1 is a single move, so the nitro panel joins in from 2 on.
  if (combo > 1 && IsShown(speedNitroPanelCtrl)) speedNitroPanelCtrl->ComboShow();
}
void UIManager::ShowComboNitro() {
  if (comboPanelCtrl) comboPanelCtrl->ShowComboNitro();
}
void UIManager::ShowPerfectBegin() {
  if (comboPanelCtrl) comboPanelCtrl->ShowPerfectBegin();
}
void UIManager::SetReversePanel(bool wrongWay) { Show(ReversePanel, wrongWay); }
void UIManager::SetElephantSkillEffect(bool show) { Show(elephantSkillEffect, show); }
void UIManager::SetWendleSkillEffect(bool show) {
  if (roleSkillPanelCtrl) roleSkillPanelCtrl->SetWendleEffect(show);
}
void UIManager::PlayBrumblySkillEffect() {
  if (roleSkillPanelCtrl) roleSkillPanelCtrl->PlayBrumblyEffect();
}

void UIManager::SetScreenEffect(int which, bool enable) {
  // As a size_t, a negative number becomes a huge one, so this one comparison turns away -1 as
  // well as an index past the end.
  if (auto index = static_cast<size_t>(which); index < screenEffects.size() && screenEffects[index])
    screenEffects[index]->SetActive(enable);
}

void UIManager::ShowPaint(int paintId) {
  if (!paintRoot || !paintUIUnit) return;
  // Each call makes another copy under paintRoot, so several paints can be there together. The
  // copy is switched on in case the pattern itself is hidden.
  SceneObject* made = Instantiate(*paintUIUnit, &paintRoot->GetTransform());
  made->SetActive(true);
  if (auto* paint = made->GetComponent<PaintInGame>()) {
    paint->SetEffectTotalTime(8);
    paint->AddPaint(paintId);
  }
}

// ---- the item ----

void UIManager::ShowNitroEffectInDrift() {
  if (useItemPanelCtrl && Kart() && Kart()->IsDrifting()) useItemPanelCtrl->SetNitroEffectOn(true);
}

void UIManager::OnHandleSkillChange(int prevToolId, int curToolId, bool randShow, int playerIdx, int curToolNum) {
  if (!useItemPanelCtrl || !RzVWorld::Instance().IsSelf(playerIdx)) return;
  // Ids are grouped in steps of kItemIdStep; the whole division drops the rest, so every id within
  // a step finds the same config. An id without a config empties the panel.
  auto item = RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(curToolId / kItemIdStep);
  if (!item) return ResetSkillGUI();
  UseItemPanelCtrl& panel = *useItemPanelCtrl;
  panel.skillDir = item->dir;
  panel.toolId = curToolId;
  // Empty means a count of 0, or a change from some item to id 0. Going from 0 to 0 with a count
  // above 0 is not such a change and goes on.
  if (curToolNum == 0 || (curToolId == 0 && prevToolId != 0)) return ResetSkillGUI();
  // The icon is not set yet, as the random show comes before it. skillDir and toolId already hold
  // the real item.
  if (randShow) return panel.StartRandomSkillShow();
  panel.IsRandomShowFinished = true;
  if (IsSpeedRace()) {
    panel.SetNitroGot(true);
    ShowNitroEffectInDrift();
  } else {
    panel.SetItemIcon(true, item->iconName);
    // Dragging chooses a direction, so an item with a skillDir of 0 has no buttons for it.
    panel.SetDragBtnsOn(panel.skillDir != 0);
  }
}

void UIManager::OnHandleSkillNum(int num, int playerIdx) {
  // The test for the own player is here alone: whoever calls OnHandleUISkillNum directly must
  // already know that the count is the player's.
  if (RzVWorld::Instance().IsSelf(playerIdx)) OnHandleUISkillNum(num);
}
void UIManager::OnHandleUISkillNum(int num) {
  if (!useItemPanelCtrl) return;
  useItemPanelCtrl->SetItemNum(num);
  // The count is written in every race, but it decides about the picture just where that is nitro.
  if (!IsSpeedRace()) return;
  if (num == 0) return ResetSkillGUI();
  useItemPanelCtrl->SetNitroGot(true);
  ShowNitroEffectInDrift();
}

void UIManager::OnShowRealSkillIcon() {
  if (useItemPanelCtrl) useItemPanelCtrl->SetItemIcon(true, _realName);
}

void UIManager::ResetSkillGUI() {
  if (!useItemPanelCtrl) return;
  UseItemPanelCtrl& panel = *useItemPanelCtrl;
  for (BrixTouchButton* button : {panel.itemBtn.Get(), panel.itemUpBtn.Get(), panel.itemDownBtn.Get()})
    if (button) button->OnChangePressImage(BrixTouchAxis::KeyUp);
  panel.SetDragBtnsOn(false);
  // With 0, OnClickSkill falls back to using items forwards.
  panel.skillDir = 0;
  // A speed race keeps toolId and the icon and merely takes the nitro away.
  if (IsSpeedRace()) return panel.SetNitroGot(false);
  panel.toolId = 0;
  panel.SetItemIcon(false, "");
}

void UIManager::StartItemCD(float seconds) {
  if (useItemPanelCtrl) useItemPanelCtrl->StartItemCD(seconds);
}
// In other races the panel has an item in place of the nitro, and keeps its picture.
void UIManager::SetInPelhamNightmare(bool enable) {
  if (useItemPanelCtrl && IsSpeedRace()) useItemPanelCtrl->ChangeNitroIconToNightmare(enable);
}

// ---- the driver's skill ----

void UIManager::InitRoleSkill(const RzRoleSkillUnitCfg& skill) {
  if (!roleSkillPanelCtrl || !roleSkillPanel) return;
  Show(roleSkillPanel, true);
  roleSkillPanelCtrl->isHasSkill = true;
  roleSkillPanelCtrl->SetIsActvie(skill.is_active == 0);
  roleSkillPanelCtrl->SetSkillIcon(skill.role_id);
  // A role_id of 7 asks for the tip "RoleSkill_7".
  roleSkillPanelCtrl->InitTip("RoleSkill_" + std::to_string(skill.role_id));
}

void UIManager::SetRoleSkillData(float startTimer, float rechargeTimer, float inuseTimer, float clickTimer, int16_t num,
                                 const RzRoleSkillUnitCfg& skill) {
  if (!roleSkillPanelCtrl || IsInReplay) return;  // recordings know nothing of charges
  roleSkillPanelCtrl->SetSkillNum(num);
  // A timer runs while it is above 0. The start and click timers are passed as yes or no, the
  // other two also with their full length, so that a share can be worked out: 3 with a recharge_cd
  // of 12 is a quarter.
  roleSkillPanelCtrl->SetTimer(startTimer > 0, rechargeTimer > 0, clickTimer > 0, inuseTimer > 0, rechargeTimer,
                               skill.recharge_cd, inuseTimer, skill.skill_time, num);
}

void UIManager::OnRoleSkillBtnDown() {
  // The bit is set even without a panel, so the skill does not depend on its picture.
  ctrl |= CTL_ROLE_SKILL;
  if (roleSkillPanelCtrl) roleSkillPanelCtrl->OnUseSkill();
}
