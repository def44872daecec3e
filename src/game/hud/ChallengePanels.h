// Results of challenges. Whoever has the numbers fills them and binds the button; no race does so by itself.
#pragma once

#include <functional>

#include "engine/Text.h"
#include "hud/UIManager.h"

class ChallengePanel : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  using Label = engine::Ref<engine::Text>;
  using Picture = engine::Ref<engine::Image>;
  Object btnContinue;
  float btnDelay = 3;
  void SetContinue(std::function<void(engine::SceneObject*)> continueClick);
};

// The player's place on the world's list, and the time of the rival next to it.
class WorldChallengePanelCtrl : public ChallengePanel {
 public:
  Object titleNewRecord, titleSame, panelNewRecord, panelSame;
  // A better place, or the first one.
  Label nrNewRank, nrUpRank, nrMyName, nrMyTime, nrUpTime, nrOtherName, nrOtherTime;
  Object nrUpRankObj, newRecordObj;
  Picture nrMyIcon, nrOtherIcon;
  // No better place.
  Label sMyRank, sMyName, sMyBestTime, sMyTime;
  Picture sMyIcon;

  void SetData(const UIManager::WorldChallengeResultData& data);
  void PlaySuccessAndChangeAnim() { Play("WorldChallenge_chenggongjiaohuan"); }  // the player has passed the rival
  void PlaySuccessAnim() { Play("WorldChallenge_chenggong"); }
  void PlayFailAnim() { Play("WorldChallen_shibai"); }

 private:
  void Play(const char* state);
};

// What was won, and which of the computer's drivers were slower.
class DevChallengePanelCtrl : public ChallengePanel {
 public:
  Label timeText, playerNameText;
  Picture playerPortrait;
  Object awardItem, moneyTip, expTip, failPanel, winPanel, robotItem;
  engine::Ref<engine::RectTransform> awardList, robotList;
  std::vector<Object> listSepLine;

  void Start() override;
  // `race_time` is in seconds; 0: none, -1: not finished.
  void SetData(float race_time, int weeklyExp, int weeklyExpMax, int weeklyGold, int weeklyGoldMax,
               const std::vector<int>& itemIds, const std::vector<int>& itemCounts);
  // Times are in milliseconds; the three lists have the same order.
  void SetRank(const std::string& playerName, uint64_t playerTime, int playerRid,
               const std::vector<std::string>& robotNameList, const std::vector<uint64_t>& robotTimeList,
               const std::vector<int>& robotRidList);
};
