/*
 * Fills the panels that follow a race with times, gains, ranks and awards. RaceTimeText, ShowGain
 * and AddAwards are shared with other panels, while CommonAwardPanelCtrl builds simpler award
 * entries of its own through AddAward. Both kinds of entry are copies of a template cell, and
 * those of an earlier call are removed first. The continue button is governed by a timer that
 * OnEnable starts and StepDelay follows. In CommonAwardPanelCtrl that happens only while
 * continueType is set, so SetContinue and SetCountDownTimer switch between two ways of waiting.
 */
#include "hud/AwardPanels.h"

#include "engine/Types.h"
#include "hud/HudTools.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "ui/EventTriggerListener.h"

using namespace engine;
using namespace hud;

std::string hud::RaceTimeText(float seconds) {
  // The two markers are compared exactly, which works because a float holds 0 and -1 without
  // rounding. A value such as 0.5 is formatted as a time.
  return seconds == 0 ? "" : seconds == -1 ? InWords("未完成") : SecondsText(seconds);
}

void hud::ShowGain(SceneObject* line, int won, int most) {
  Show(line, won != 0);
  if (!line || won == 0) return;
  auto write = [line](const char* child, const std::string& text) {
    if (Transform* place = line->GetTransform().Find(child)) Write(place->GetComponent<Text>(), text);
  };
  // With 30 won of 200, "Got" reads "30" and "All" reads "/200". A child that is not found is
  // passed over.
  write("Got", std::to_string(won));
  write("All", "/" + std::to_string(most));
}

// The awards of an earlier race. The cell itself may lie in the list, too.
static void RemoveAwards(const SceneObject& cell, const Transform& list) {
  // Copies are recognised by the name of the cell alone. Another child of the list with that name
  // would go too, and a renamed copy would stay.
  for (Transform* child : list.Children())
    if (&child->Owner() != &cell && child->Name() == cell.name) Destroy(&child->Owner());
}

bool hud::AddAwards(SceneObject* cell, Transform* list, const std::vector<int>& itemIds,
                    const std::vector<int>& itemCounts) {
  constexpr float kSize = 0.75f;
  if (!cell || !list) return false;
  // Comes before the check of the lists, so a call without items still clears the awards of the
  // last race. Three ids with two counts show nothing, since they cannot be paired.
  RemoveAwards(*cell, *list);
  if (itemIds.empty() || itemIds.size() != itemCounts.size()) return false;
  for (size_t i = 0; i < itemIds.size(); ++i) {
    SceneObject* award = Instantiate(*cell, list);
    award->GetTransform().SetLocalPosition({});
    award->GetTransform().SetLocalScale({kSize, kSize, kSize});
    LuaSystem::LuaUtil::CallMethod("ItemHelper", "AddItem", &award->GetTransform(), kSize, itemIds[i], itemCounts[i],
                                   Value(), true);
    award->SetActive(true);
  }
  return true;
}

void DelayedButtonPanel::StepDelay() {
  // At 0 or below the button is left as it is, so a btnDelay of 0 never shows or hides it here.
  if (btnDelayTimer <= 0) return;
  Show(btnContinue, CountDown(btnDelayTimer));
}

void DriftResultPanelCtrl::SetData(int driftScore, int timeScore, int totalScore, int timeMS) {
  Write(txtDriftScore, driftScore);
  Write(txtTimeScore, timeScore);
  Write(txtTotalScore, totalScore);
  // TimeText takes milliseconds, unlike RaceTimeText, which takes seconds.
  Write(txtDriftTime, TimeText(timeMS));
}

// ---- awards ----

void CommonAwardPanelCtrl::AddAward(int itemId, int count) {
  // Needs awardItem and awardList to be set; SetData checks both before its loop.
  SceneObject* entry = Instantiate(*awardItem, awardList);
  Transform *icon = entry->GetTransform().Find("Icon"), *num = entry->GetTransform().Find("Num");
  if (icon) SetItemIcon(-1, itemId, icon->GetComponent<Image>());
  if (num) Write(num->GetComponent<Text>(), count);
  entry->GetTransform().SetLocalScale(kOne);
  entry->GetTransform().SetLocalPosition({});
  entry->SetActive(true);
}

void CommonAwardPanelCtrl::SetData(float race_time, int weeklyGold, int weeklyGoldMax, const std::vector<int>& itemIds,
                                   const std::vector<int>& itemCounts) {
  Write(timeText, RaceTimeText(race_time));
  Show(moneyTip, weeklyGold != 0);
  if (weeklyGold != 0) Write(moneyText, std::to_string(weeklyGold) + "/" + std::to_string(weeklyGoldMax));
  if (awardItem && awardList) {
    RemoveAwards(*awardItem, *awardList);
    // The sizes are compared in the loop condition, so lists of unequal length add no entry,
    // although the old ones are already gone.
    for (size_t i = 0; itemIds.size() == itemCounts.size() && i < itemIds.size(); ++i)
      AddAward(itemIds[i], itemCounts[i]);
  }
  // This is the look without ranks. The longer SetData calls this one first and turns these parts
  // round only when both ranks are known.
  for (const Object& part : {rankObj, changeRankObj, textFinish}) Show(part, false);
  Show(textReward, true);
}

void CommonAwardPanelCtrl::SetData(float race_time, int oldRank, int curRank, int wheeklyGold, int weeklyGoldMax,
                                   const std::vector<int>& itemIds, const std::vector<int>& itemCounts) {
  SetData(race_time, wheeklyGold, weeklyGoldMax, itemIds, itemCounts);
  if (oldRank == -1 || curRank == -1) return;
  for (const Object& part : {rankObj, changeRankObj, textFinish}) Show(part, true);
  Show(textReward, false);
  Write(curRankText, curRank);
  // Both differences are written, whatever their sign. From rank 5 to rank 3, down gets -2 and up
  // gets 2, and rankUpObj is the one shown below.
  Write(downRankText, curRank - oldRank);
  Write(upRankText, oldRank - curRank);
  // An old rank of 0 is taken before any comparison, so exactly one of the four is shown. From 0
  // to 7 it is rankFirstObj, not rankDownObj; from 7 to 7 it is rankNoChangeObj.
  Show(rankFirstObj, oldRank == 0);
  Show(rankDownObj, oldRank != 0 && oldRank < curRank);
  Show(rankUpObj, oldRank != 0 && curRank < oldRank);
  Show(rankNoChangeObj, oldRank != 0 && curRank == oldRank);
}

void CommonAwardPanelCtrl::SetContinue(std::function<void(SceneObject*)> continueClick) {
  // Lets Update run StepDelay again. The button is not shown here, because its delay may not be
  // over.
  continueType = true;
  Show(tipObject, false);
  if (btnContinue) mygui::EventTriggerListener::Get(btnContinue.Get(), true)->onClick = std::move(continueClick);
}

void CommonAwardPanelCtrl::SetCountDownTimer(int v) {
  // Stops StepDelay, which could otherwise show the button again after it is hidden below. The
  // panel does not count `v` down itself; the caller passes each new value.
  continueType = false;
  Show(tipObject, true);
  Show(btnContinue, false);
  countDownTimer = v;
  Write(countDownTimeText, v);
}

void CommonAwardPanelCtrl::Update() {
  if (continueType) StepDelay();
}

// ---- chapters ----

UiEventMask ChapterCell::ListensTo() const { return MaskOf(UiEventKind::Click); }
// The kind of event is not looked at, since ListensTo asks for clicks only.
void ChapterCell::OnUiEvent(UiEventKind, PointerEvent&) {
  LuaSystem::SoundManager::PlayUISound("Play_ui_click", &Owner());
}

static void DescribeAwards() {
  using D = DriftResultPanelCtrl;
  Describe<DelayedButtonPanel>("DelayedButtonPanel", "Component")
      .Field("btnContinue", &DelayedButtonPanel::btnContinue)
      .Field("btnDelay", &DelayedButtonPanel::btnDelay);
  Describe<D>("DriftResultPanelCtrl", "DelayedButtonPanel")
      .Field("txtDriftScore", &D::txtDriftScore)
      .Field("txtDriftTime", &D::txtDriftTime)
      .Field("txtTimeScore", &D::txtTimeScore)
      .Field("txtTotalScore", &D::txtTotalScore)
      .Operation("SetData", &D::SetData);
  using C = CommonAwardPanelCtrl;
  using Numbers = const std::vector<int>&;
  // Both SetData overloads are registered under one name, and the casts pick them by signature. A
  // change to either parameter list has to be made here as well.
  Describe<C>("CommonAwardPanelCtrl", "DelayedButtonPanel")
      .Field("timeText", &C::timeText)
      .Field("awardItem", &C::awardItem)
      .Field("awardList", &C::awardList)
      .Field("moneyTip", &C::moneyTip)
      .Field("moneyText", &C::moneyText)
      .Field("countDownTimeText", &C::countDownTimeText)
      .Field("rankObj", &C::rankObj)
      .Field("changeRankObj", &C::changeRankObj)
      .Field("curRankText", &C::curRankText)
      .Field("rankUpObj", &C::rankUpObj)
      .Field("rankDownObj", &C::rankDownObj)
      .Field("rankFirstObj", &C::rankFirstObj)
      .Field("rankNoChangeObj", &C::rankNoChangeObj)
      .Field("upRankText", &C::upRankText)
      .Field("downRankText", &C::downRankText)
      .Field("tipObject", &C::tipObject)
      .Field("textReward", &C::textReward)
      .Field("textFinish", &C::textFinish)
      .Operation("SetData", static_cast<void (C::*)(float, int, int, Numbers, Numbers)>(&C::SetData))
      .Operation("SetData", static_cast<void (C::*)(float, int, int, int, int, Numbers, Numbers)>(&C::SetData))
      .Operation("SetContinue", &C::SetContinue)
      .Operation("SetCountDownTimer", &C::SetCountDownTimer)
      .Operation("GetCountDownTimer", &C::GetCountDownTimer);
  Describe<ChapterCell>("ChapterCell", "Component")
      .Operation("InitCell", &ChapterCell::InitCell)
      .Property("ChapID", &ChapterCell::ChapID);
}
static const engine::Description awards(&DescribeAwards);
