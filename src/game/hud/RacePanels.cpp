/*
 * Turns the values of a race into texts and shows or hides the objects that go with them. Laps,
 * clocks, distance and check points are written as soon as their setters are called. Drift points
 * take longer: SetData stores the total and starts the flight of a section's points, and Update
 * writes the total when that flight ends.
 */
#include "hud/RacePanels.h"

#include "engine/Types.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;

void LapInfoPanelCtrl::SetCurLap(int lap) { Write(curLap, lap); }
// Only the number: the "/" before it is part of the panel's picture.
void LapInfoPanelCtrl::SetTotalLap(int laps) { Write(totalLap, laps); }
// A time of 0 or less means that there is no best lap yet and hides the panel;
// SetSingleBestTimeDefault relies on this.
void LapInfoPanelCtrl::SetSingleBestTime(float seconds) {
  Write(singleBestTime, SecondsText(seconds));
  Show(bestPanel, seconds > 0);
}
void LapInfoPanelCtrl::SetTotalTime(float seconds) { Write(totalCurTime, SecondsText(seconds)); }

void TotalTimePanelCtrl::Start() {
  if (totalTime) totalTime->GetTransform().SetLocalScale(kOne * timeScale);
}
void TotalTimePanelCtrl::SetTotalTime(float seconds) { Write(totalTime, SecondsText(seconds)); }

void RemainTimePanelCtrl::ShowFinal(bool isFinal) {
  Show(normalPanel, !isFinal);
  Show(finalPanel, isFinal);
}

void RemainTimePanelCtrl::SetTotalTime(float seconds, float limit) {
  constexpr int64_t kFinal = 10000;
  if (!normalTime || !finalTime) return;
  // Whole milliseconds, held at 0 once the limit has passed. With a limit of 60, 49.5 seconds
  // leave 10500 and the normal look, 50 seconds leave 10000 and the final one.
  auto left = std::max(static_cast<int64_t>((limit - seconds) * 1000), int64_t{0});
  std::string text = TimeText(left);
  normalTime->SetText(text);
  finalTime->SetText(text);
  ShowFinal(left <= kFinal);
}

void DuelModePanelCtrl::SetDistance(float metres) {
  // The cast cuts toward zero and the sign is judged after it: -0.7 becomes 0 and shows in the
  // upper panel, -3.9 shows 3 in the lower one.
  int whole = static_cast<int>(metres);
  Write(whole < 0 ? downDistance : upDistance, InWords("{0}米", std::abs(whole)));
  Show(upPanel, whole >= 0);
  Show(downPanel, whole < 0);
}

// The member of the same name hides the function, hence the hud:: before it.
void CheckPointPanelCtrl::Write() { hud::Write(numText, "x" + std::to_string(prevNum)); }
void CheckPointPanelCtrl::SetNum(int num) {
  if (num == prevNum) return;
  prevNum = num;
  Write();
}

void DriftModePanelCtrl::Start() {
  if (DrfitScoreText) driftScoreAnimator = DrfitScoreText->GetComponent<Animator>();
  if (DrfitScoreSectionText) driftScoreSectionAnimator = DrfitScoreSectionText->GetComponent<Animator>();
  Write(DrfitScoreText, 0);
}

void DriftModePanelCtrl::SetData(int score, int sectionScore, int level, float curV, float maxV) {
  Write(DrfitLevelText, "x" + std::to_string(level));
  // prevLevel begins at 1, so level 1 does not flash at the start. It follows the level down too,
  // so that a new rise flashes again.
  if (level > prevLevel) {
    hightlightTimer = 0.4f;
    Show(DriftHightlight, true);
  }
  prevLevel = level;
  if (DrfitSkerImg) DrfitSkerImg->SetFillAmount(maxV == 0 ? 0 : std::clamp(curV / maxV, 0.0f, 1.0f));
  // A section score of 0 after points means that the drift is over. The last points are kept for
  // the flight, and its running timer stops further calls from starting a second one.
  if (sectionScore > 0) {
    secScore = sectionScore;
  } else if (secScore > 0 && lastSectionAniTimer <= 0) {
    if (driftScoreSectionAnimator) driftScoreSectionAnimator->SetTrigger("fly");
    lastSectionAniTimer = 0.5f;
  }
  Write(DrfitScoreSectionText, secScore);
  scoreAmount = score;
}

void DriftModePanelCtrl::Update() {
  if (CountDown(lastSectionAniTimer)) {
    // Must be cleared here, or the next SetData with a section score of 0 would let the same
    // points fly again.
    secScore = 0;
    Write(DrfitScoreText, scoreAmount);
    if (driftScoreAnimator) driftScoreAnimator->SetTrigger("blink");
  }
  if (CountDown(hightlightTimer)) Show(DriftHightlight, false);
}

static void DescribeRacePanels() {
  // SetTotalTime is the one setter described as an operation; the other panels list fields alone.
  Describe<LapInfoPanelCtrl>("LapInfoPanelCtrl", "Component")
      .Field("curLap", &LapInfoPanelCtrl::curLap)
      .Field("totalLap", &LapInfoPanelCtrl::totalLap)
      .Field("singleBestTime", &LapInfoPanelCtrl::singleBestTime)
      .Field("totalCurTime", &LapInfoPanelCtrl::totalCurTime)
      .Field("bestPanel", &LapInfoPanelCtrl::bestPanel)
      .Operation("SetTotalTime", &LapInfoPanelCtrl::SetTotalTime);
  Describe<TotalTimePanelCtrl>("TotalTimePanelCtrl", "Component")
      .Field("totalTime", &TotalTimePanelCtrl::totalTime)
      .Field("timeScale", &TotalTimePanelCtrl::timeScale);
  Describe<RemainTimePanelCtrl>("RemainTimePanelCtrl", "Component")
      .Field("normalPanel", &RemainTimePanelCtrl::normalPanel)
      .Field("finalPanel", &RemainTimePanelCtrl::finalPanel)
      .Field("normalTime", &RemainTimePanelCtrl::normalTime)
      .Field("finalTime", &RemainTimePanelCtrl::finalTime);
  Describe<DuelModePanelCtrl>("DuelModePanelCtrl", "Component")
      .Field("upPanel", &DuelModePanelCtrl::upPanel)
      .Field("downPanel", &DuelModePanelCtrl::downPanel)
      .Field("upDistance", &DuelModePanelCtrl::upDistance)
      .Field("downDistance", &DuelModePanelCtrl::downDistance);
  Describe<CheckPointPanelCtrl>("CheckPointPanelCtrl", "Component").Field("numText", &CheckPointPanelCtrl::numText);
  Describe<DriftModePanelCtrl>("DriftModePanelCtrl", "Component")
      .Field("DrfitLevelText", &DriftModePanelCtrl::DrfitLevelText)
      .Field("DrfitSkerText", &DriftModePanelCtrl::DrfitSkerText)
      .Field("DrfitSkerImg", &DriftModePanelCtrl::DrfitSkerImg)
      .Field("DrfitScoreSectionText", &DriftModePanelCtrl::DrfitScoreSectionText)
      .Field("DrfitScoreText", &DriftModePanelCtrl::DrfitScoreText)
      .Field("DriftHightlight", &DriftModePanelCtrl::DriftHightlight);
}
static const engine::Description racePanels(&DescribeRacePanels);
