/*
 * Fills the result panels with values handed in by the caller; nothing is kept between calls. For
 * teams, SetData writes each side's total, marks the winner and rebuilds the rows, with one
 * TeamScoreItemCtrl filling each line. For a training run, SetScore shows up to two times and the
 * mark of a record.
 */
#include "hud/ScorePanels.h"

#include <algorithm>

#include "core/GameObjectUtils.h"
#include "engine/Types.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;

void TeamScoreItemCtrl::SetData(const std::string& name, int score) {
  WriteName(txtName, name);
  Write(txtScore, score);
}

// Adds up in 64 bits and narrows at the end: two scores of 2,000,000,000 make 4,000,000,000, which
// is held at 2,147,483,647 instead of wrapping to a negative total. An empty team gives 0.
int TeamScorePanelCtrl::GetTotalScore(const Team& team) {
  int64_t sum = 0;
  for (const auto& player : team) sum += player.score;
  return static_cast<int>(std::clamp<int64_t>(sum, INT32_MIN, INT32_MAX));
}

void TeamScorePanelCtrl::SetData(bool isTeam0Win, const Team& team0, const Team& team1) {
  const Team* teams[] = {&team1, &team0};  // as the panel shows them
  for (size_t side : {0u, 1u}) {
    if (TotalScore.size() == 2) Write(TotalScore[side], GetTotalScore(*teams[side]));
    // Side 1 holds team 0, so when team 0 wins the comparison is true for side 1 and false for
    // side 0: one mark is on, the other off.
    if (WinImg.size() == 2) Show(WinImg[side], isTeam0Win == (side == 1));
    if (ListItem.size() != 2 || ListParent.size() != 2 || !ListItem[side] || !ListParent[side]) continue;
    // The rows of an earlier call go first, or a second call would add its players below the old
    // ones.
    GameObjectUtils::DestroyChildren(ListParent[side]->Owner());
    for (const auto& player : *teams[side]) {
      SceneObject* row = Instantiate(*ListItem[side], ListParent[side]);
      if (auto* line = row->GetComponent<TeamScoreItemCtrl>()) line->SetData(player.playerName, player.score);
      row->SetActive(true);
    }
  }
}

void TrainingResPanelCtrl::SetScore(float myTime, float oldTime) {
  auto show = [](SceneObject* root, Text* text, float time) {
    Show(root, time != 0);
    if (time != 0) Write(text, SecondsText(time));
  };
  show(myScoreRoot, myScore, myTime);
  show(oldScoreRoot, oldScore, oldTime);
  // Strictly less, so a run that equals the record does not count as a new one.
  Show(newRecObj, myTime < oldTime);
}

static void DescribeScores() {
  Describe<TeamScoreItemCtrl>("TeamScoreItemCtrl", "Component")
      .Field("txtName", &TeamScoreItemCtrl::txtName)
      .Field("txtScore", &TeamScoreItemCtrl::txtScore);
  using T = TeamScorePanelCtrl;
  Describe<T>("TeamScorePanelCtrl", "Component")
      .Field("TotalScore", &T::TotalScore)
      .Field("WinObj", &T::WinObj)
      .Field("LoseObj", &T::LoseObj)
      .Field("WinImg", &T::WinImg)
      .Field("ListItem", &T::ListItem)
      .Field("ListParent", &T::ListParent)
      .Field("ConfirmButton", &T::ConfirmButton)
      .Operation("SetData", &T::SetData);
  using R = TrainingResPanelCtrl;
  Describe<R>("TrainingResPanelCtrl", "Component")
      .Field("myScoreRoot", &R::myScoreRoot)
      .Field("oldScoreRoot", &R::oldScoreRoot)
      .Field("myScore", &R::myScore)
      .Field("oldScore", &R::oldScore)
      .Field("newRecObj", &R::newRecObj)
      .Field("btnContinue", &R::btnContinue)
      .Operation("SetScore", &R::SetScore);
}
static const engine::Description scores(&DescribeScores);
