// What a finished race brings.
#pragma once

#include <functional>

#include "engine/PointerEvents.h"
#include "engine/Text.h"

namespace hud {
// In seconds; 0: none, -1: not finished.
std::string RaceTimeText(float seconds);
// What was won this week and the most that can be, in the texts "Got" and "All" of a line that is hidden for 0.
void ShowGain(engine::SceneObject* line, int won, int most);
// One cell for each item, drawn by the scripts. False when there is nothing to show, or nowhere to show it.
bool AddAwards(engine::SceneObject* cell, engine::Transform* list, const std::vector<int>& itemIds,
               const std::vector<int>& itemCounts);
}  // namespace hud

// A button that may be pressed only after a while.
class DelayedButtonPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> btnContinue;
  float btnDelay = 3;  // seconds
  void OnEnable() override { btnDelayTimer = btnDelay; }

 protected:
  void StepDelay();
  float btnDelayTimer = 0;
};

class DriftResultPanelCtrl : public DelayedButtonPanel {
 public:
  engine::Ref<engine::Text> txtDriftScore, txtDriftTime, txtTimeScore, txtTotalScore;
  void SetData(int driftScore, int timeScore, int totalScore, int timeMS);
  void Update() override { StepDelay(); }
};

class CommonAwardPanelCtrl : public DelayedButtonPanel {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  engine::Ref<engine::Text> timeText, moneyText, countDownTimeText, curRankText, upRankText, downRankText;
  Object awardItem, moneyTip, rankObj, changeRankObj, rankUpObj, rankDownObj, rankFirstObj, rankNoChangeObj, tipObject,
      textReward, textFinish;
  engine::Ref<engine::RectTransform> awardList;

  // `race_time` is in seconds; 0: none, -1: not finished. `weeklyGoldMax` is the most gold that a player can win in a
  // week.
  void SetData(float race_time, int weeklyGold, int weeklyGoldMax, const std::vector<int>& itemIds,
               const std::vector<int>& itemCounts);
  // The same, with the player's rank before the race and after it; -1: none.
  void SetData(float race_time, int oldRank, int curRank, int wheeklyGold, int weeklyGoldMax,
               const std::vector<int>& itemIds, const std::vector<int>& itemCounts);
  void SetContinue(std::function<void(engine::SceneObject*)> continueClick);
  void SetCountDownTimer(int v);
  int GetCountDownTimer() const { return countDownTimer; }
  void Update() override;

 private:
  void AddAward(int itemId, int count);
  bool continueType = false;
  int countDownTimer = 0;
};

class ChapterCell : public engine::Component, public engine::UiListener {
 public:
  void InitCell(uint32_t id) { _chapId = id; }
  uint32_t ChapID() const { return _chapId; }
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 private:
  uint32_t _chapId = 0;
};
