/*
 * Fills the result panel after a section or a test and chooses between the win and the fail
 * picture. SetData and SetExamData are two ways into the same objects: both set the stars, move
 * their row, and end with ShowEnd and Explain. SetData first shows the parts that SetExamData may
 * have hidden, so one panel can serve both in turn.
 */
#include "menu/SectionAwardPanelCtrl.h"

#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "engine/Types.h"
#include "hud/AwardPanels.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;
using LuaSystem::ConfigHelper;

// Where the stars stand over the awards, and where without any.
static constexpr float kOverAwards = -133, kAlone = -265;

void SectionAwardPanelCtrl::Start() { Show(cellItem, false); }

// A time of zero or less clears the text, so no earlier time stays on the panel.
void SectionAwardPanelCtrl::SetKartData(bool, float raceTime) {
  Write(timeText, raceTime > 0 ? SecondsText(raceTime) : "");
}

void SectionAwardPanelCtrl::MoveStars(float y) {
  if (starRootTrans) starRootTrans->SetAnchoredPosition({starRootTrans->AnchoredPosition().x, y});
}

void SectionAwardPanelCtrl::ShowEnd(bool isWon) {
  Show(winImg, isWon);
  Show(failImg, !isWon);
}

// The key is made of prefix, number and id: "SectionStar" with id 12 gives "SectionStar1_12" to
// "SectionStar3_12". An unknown id or a missing text writes an empty string, so nothing stays from
// an earlier result.
void SectionAwardPanelCtrl::Explain(const std::string& texts, int id, bool isKnown) {
  int number = 0;
  for (Text* text : {desc1.Get(), desc2.Get(), desc3.Get()}) {
    std::string name = texts + std::to_string(++number) + "_" + std::to_string(id);
    Write(text, isKnown ? LocalizationMgr::GetTextById(name).value_or("") : "");
  }
}

void SectionAwardPanelCtrl::SetExamData(const std::vector<bool>& stars, int examId) {
  Show(tipPanel, false);
  Show(awardText, false);
  MoveStars(kAlone);
  bool isKnown = ConfigHelper::GetLicenceExamById(examId) != nullptr, isWon = true;
  if (isKnown) {
    const Object conditions[] = {cond1, cond2, cond3}, marks[] = {star1, star2, star3};
    // Conditions beyond the given stars are hidden. Every bound mark with a star entry must have
    // its star: {true, false} hides the third condition and fails on the second.
    for (size_t i = 0; i < 3; ++i) {
      Show(conditions[i], i < stars.size());
      if (i >= stars.size()) continue;
      Show(marks[i], stars[i]);
      if (marks[i]) isWon = isWon && stars[i];
    }
  }
  ShowEnd(isWon);
  Explain("LicenceExamStar", examId, isKnown);
}

void SectionAwardPanelCtrl::SetData(int weeklyExp, int weeklyExpMax, int weeklyGold, int weeklyGoldMax,
                                    const std::vector<int>& itemIds, const std::vector<int>& itemCounts,
                                    const std::vector<bool>& stars, int sectionId) {
  for (SceneObject* part : {tipPanel.Get(), cond1.Get(), cond2.Get(), cond3.Get()}) Show(part, true);  // after a test
  ShowGain(moneyTip, weeklyGold, weeklyGoldMax);
  ShowGain(expTip, weeklyExp, weeklyExpMax);
  // The result decides both whether the caption shows and how high the stars stand.
  bool hasAwards = AddAwards(cellItem, awardList, itemIds, itemCounts);
  Show(awardText, hasAwards);
  MoveStars(hasAwards ? kOverAwards : kAlone);
  bool isWon = false;
  // With any other number of stars the marks keep their state and the section shows as lost.
  if (stars.size() == 3) {
    const Object marks[] = {star1, star2, star3};
    for (size_t i = 0; i < 3; ++i) {
      Show(marks[i], stars[i]);
      isWon = isWon || (marks[i] && stars[i]);
    }
  }
  ShowEnd(isWon);
  Explain("SectionStar", sectionId, ConfigHelper::GetSectionById(sectionId) != nullptr);
}

static void DescribeSectionAward() {
  using P = SectionAwardPanelCtrl;
  Describe<P> panel("SectionAwardPanelCtrl", "Component");
  panel.Field("timeText", &P::timeText).Field("cellItem", &P::cellItem).Field("awardList", &P::awardList);
  panel.Field("moneyTip", &P::moneyTip).Field("expTip", &P::expTip).Field("cond1", &P::cond1).Field("cond2", &P::cond2);
  panel.Field("cond3", &P::cond3).Field("star1", &P::star1).Field("star2", &P::star2).Field("star3", &P::star3);
  panel.Field("awardText", &P::awardText).Field("desc1", &P::desc1).Field("desc2", &P::desc2).Field("desc3", &P::desc3);
  panel.Field("tipPanel", &P::tipPanel).Field("winImg", &P::winImg).Field("failImg", &P::failImg);
  panel.Field("starRootTrans", &P::starRootTrans);
}
static const engine::Description sectionAward(&DescribeSectionAward);
