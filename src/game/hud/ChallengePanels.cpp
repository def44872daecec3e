/*
 * Fills the panels that tell how a challenge ended, against a ranking or against robots.
 * WorldChallengePanelCtrl decides whether the rank got better, fills only the half of the panel
 * that belongs to the answer, and starts its animation. DevChallengePanelCtrl takes its data in
 * two calls: SetData for time, gains and awards, SetRank for the player and the robots he beat.
 * The two write to different fields, so neither has to come first. Rows and award cells are copies
 * of templates that Start hides.
 */
#include "hud/ChallengePanels.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Types.h"
#include "hud/AwardPanels.h"
#include "hud/HudTools.h"
#include "ui/UIHelper.h"

using namespace engine;
using namespace hud;

static void ShowPortrait(int roleId, Image* image) {
  constexpr int kCharacter = 1;
  SetItemIcon(kCharacter, roleId, image);
}
static std::string Clock(uint64_t milliseconds) {
  // TimeText gets a signed number here. Without the limit, the largest unsigned value would turn
  // into -1.
  return TimeText(static_cast<int64_t>(std::min(milliseconds, uint64_t{INT64_MAX})));
}

void ChallengePanel::SetContinue(std::function<void(SceneObject*)> continueClick) {
  UIHelper::SetClick(btnContinue, std::move(continueClick), {}, true);
}

// ---- the world's list ----

void WorldChallengePanelCtrl::Play(const char* state) {
  if (auto* animator = GetComponent<Animator>()) animator->Play(state);
}

void WorldChallengePanelCtrl::SetData(const UIManager::WorldChallengeResultData& data) {
  // Without both ranks nothing is written and no animation starts, so the panel stays as it was.
  if (data.oldRank == -1 || data.curRank == -1) return;
  // A smaller rank is better, and an old rank of 0 counts as none. From 0 to 50 is better, and so
  // is 8 to 5; 8 to 8 is not.
  bool isFirst = data.oldRank == 0, isBetter = isFirst || data.curRank < data.oldRank;
  for (const Object& part : {titleNewRecord, panelNewRecord}) Show(part, isBetter);
  for (const Object& part : {titleSame, panelSame}) Show(part, !isBetter);
  if (!isBetter) {
    Write(sMyRank, data.curRank);
    ShowPortrait(data.roleId, sMyIcon);
    WriteName(sMyName, data.myName);
    Write(sMyBestTime, Clock(data.oldTimeMS));
    Write(sMyTime, Clock(data.curTimeMS));
    return PlayFailAnim();
  }
  Write(nrNewRank, data.curRank);
  Show(nrUpRankObj, !isFirst);
  // Left out for an old rank of 0, which would give a negative number. From 8 to 5 it writes 3;
  // the subtraction is done in 64 bits.
  if (!isFirst) Write(nrUpRank, int64_t{data.oldRank} - data.curRank);
  WriteName(nrMyName, data.myName);
  Write(nrMyTime, Clock(data.curTimeMS));
  Show(newRecordObj, data.curTimeMS < data.oldTimeMS);
  // A better rank need not mean a better time, so this has a test of its own. It also keeps the
  // difference above zero, as Clock takes an unsigned number: 65000 after 67500 gives 2500
  // milliseconds.
  if (data.curTimeMS < data.oldTimeMS) Write(nrUpTime, Clock(data.oldTimeMS - data.curTimeMS));
  ShowPortrait(data.roleId, nrMyIcon);
  WriteName(nrOtherName, data.otherName);
  Write(nrOtherTime, Clock(data.otherTimeMS));
  ShowPortrait(data.otherRoleId, nrOtherIcon);
  // This compares with the other player's time, not with the player's own earlier one. Equal times
  // play PlaySuccessAnim.
  data.curTimeMS < data.otherTimeMS ? PlaySuccessAndChangeAnim() : PlaySuccessAnim();
}

// ---- against the computer's drivers ----

void DevChallengePanelCtrl::Start() {
  Show(robotItem, false);
  Show(awardItem, false);
}

void DevChallengePanelCtrl::SetData(float race_time, int weeklyExp, int weeklyExpMax, int weeklyGold, int weeklyGoldMax,
                                    const std::vector<int>& itemIds, const std::vector<int>& itemCounts) {
  Write(timeText, RaceTimeText(race_time));
  ShowGain(moneyTip, weeklyGold, weeklyGoldMax);
  ShowGain(expTip, weeklyExp, weeklyExpMax);
  AddAwards(awardItem, awardList, itemIds, itemCounts);
}

void DevChallengePanelCtrl::SetRank(const std::string& playerName, uint64_t playerTime, int playerRid,
                                    const std::vector<std::string>& robotNameList,
                                    const std::vector<uint64_t>& robotTimeList, const std::vector<int>& robotRidList) {
  // Slower robots, the slowest first. With the same time the player is ahead.
  std::vector<size_t> beaten;
  // Only robots that have an entry in all three lists are counted: with three names, three times
  // and two ids, the third robot is ignored.
  size_t known = std::min({robotNameList.size(), robotTimeList.size(), robotRidList.size()});
  for (size_t robot = 0; robot < known; ++robot)
    if (robotTimeList[robot] >= playerTime) beaten.push_back(robot);
  // For a player time of 60000 and robots with 59000, 61000, 60000 and 63000, robots 3, 1 and 2
  // remain, in that order. Robots with equal times keep the order of the lists.
  std::stable_sort(beaten.begin(), beaten.end(),
                   [&](size_t a, size_t b) { return robotTimeList[a] > robotTimeList[b]; });
  Show(failPanel, beaten.empty());
  Show(winPanel, !beaten.empty());
  // A separator is shown only if a row follows it: none for one beaten robot, the first for two,
  // both for three or more.
  for (int line : {0, 1}) Show(At(listSepLine, line), static_cast<int>(beaten.size()) > line + 1);
  for (size_t robot : beaten) {
    if (!robotItem || !robotList) break;
    SceneObject* row = Instantiate(*robotItem, robotList);
    Transform *image = row->GetTransform().Find("Mask/Image"), *text = row->GetTransform().Find("Text");
    // A row that lacks either child is still shown, but with neither name nor portrait filled in.
    if (image && text) {
      WriteName(text->GetComponent<Text>(), robotNameList[robot]);
      ShowPortrait(robotRidList[robot], image->GetComponent<Image>());
    }
    row->SetActive(true);
    row->GetTransform().SetLocalScale(kOne);
    row->GetTransform().SetLocalPosition({});
  }
  // Written whether or not a robot was beaten, since the loop above may not run at all.
  ShowPortrait(playerRid, playerPortrait);
  WriteName(playerNameText, playerName);
}

static void DescribeChallenges() {
  Describe<ChallengePanel>("ChallengePanel", "Component")
      .Field("btnContinue", &ChallengePanel::btnContinue)
      .Field("btnDelay", &ChallengePanel::btnDelay);
  using W = WorldChallengePanelCtrl;
  // Kept in a variable so that the fields can be added over several statements. A new field of the
  // panel needs its own entry here.
  Describe<W> world("WorldChallengePanelCtrl", "ChallengePanel");
  world.Field("titleNewRecord", &W::titleNewRecord).Field("titleSame", &W::titleSame);
  world.Field("panelNewRecord", &W::panelNewRecord).Field("panelSame", &W::panelSame).Field("nrNewRank", &W::nrNewRank);
  world.Field("nrUpRankObj", &W::nrUpRankObj).Field("nrUpRank", &W::nrUpRank).Field("nrMyName", &W::nrMyName);
  world.Field("nrMyTime", &W::nrMyTime).Field("newRecordObj", &W::newRecordObj).Field("nrUpTime", &W::nrUpTime);
  world.Field("nrMyIcon", &W::nrMyIcon).Field("nrOtherName", &W::nrOtherName).Field("nrOtherTime", &W::nrOtherTime);
  world.Field("nrOtherIcon", &W::nrOtherIcon).Field("sMyRank", &W::sMyRank).Field("sMyIcon", &W::sMyIcon);
  world.Field("sMyName", &W::sMyName).Field("sMyBestTime", &W::sMyBestTime).Field("sMyTime", &W::sMyTime);
  using D = DevChallengePanelCtrl;
  Describe<D> dev("DevChallengePanelCtrl", "ChallengePanel");
  dev.Field("timeText", &D::timeText).Field("playerNameText", &D::playerNameText);
  dev.Field("playerPortrait", &D::playerPortrait).Field("awardItem", &D::awardItem).Field("awardList", &D::awardList);
  dev.Field("moneyTip", &D::moneyTip).Field("expTip", &D::expTip).Field("failPanel", &D::failPanel);
  dev.Field("winPanel", &D::winPanel).Field("robotList", &D::robotList).Field("robotItem", &D::robotItem);
  dev.Field("listSepLine", &D::listSepLine);
}
static const engine::Description challenges(&DescribeChallenges);
