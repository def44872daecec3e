// What a finished section of the career or a driving test has brought: time, gold, experience, awards and stars.
#pragma once

#include "engine/Text.h"

class SectionAwardPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  engine::Ref<engine::Text> timeText, desc1, desc2, desc3;
  Object cellItem, moneyTip, expTip, cond1, cond2, cond3, star1, star2, star3, awardText, tipPanel, winImg, failImg;
  engine::Ref<engine::RectTransform> awardList, starRootTrans;

  void Start() override;
  void SetKartData(bool isFinished, float raceTime);  // seconds; none shows no time
  // A test is passed with all its stars.
  void SetExamData(const std::vector<bool>& stars, int examId);
  // A section is won with any star.
  void SetData(int weeklyExp, int weeklyExpMax, int weeklyGold, int weeklyGoldMax, const std::vector<int>& itemIds,
               const std::vector<int>& itemCounts, const std::vector<bool>& stars, int sectionId);

 private:
  void ShowEnd(bool isWon);
  void Explain(const std::string& texts, int id, bool isKnown);
  void MoveStars(float y);
};
