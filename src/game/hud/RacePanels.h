// The numbers of a race: laps, clocks, and those of races with rules of their own. UIManager feeds them.
#pragma once

#include "engine/Animator.h"
#include "engine/Text.h"

class LapInfoPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> curLap, totalLap, singleBestTime, totalCurTime;
  engine::Ref<engine::SceneObject> bestPanel;  // shown once a lap has been completed
  void SetCurLap(int lap);
  void SetTotalLap(int laps);
  void SetSingleBestTime(float seconds);
  void SetTotalTime(float seconds);
  void SetSingleBestTimeDefault() { SetSingleBestTime(0); }
  void SetTotalTimeDefault() { SetTotalTime(0); }
};

class TotalTimePanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> totalTime;
  float timeScale = 1;  // how large the text is shown
  void Start() override;
  void SetTotalTime(float seconds);
};

// The time that is left. It changes its look in the last ten seconds.
class RemainTimePanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> normalPanel, finalPanel;
  engine::Ref<engine::Text> normalTime, finalTime;
  void Start() override { ShowFinal(false); }
  void SetTotalTime(float seconds, float limit);

 private:
  void ShowFinal(bool isFinal);
};

// How far the opponent of a duel is ahead or behind.
class DuelModePanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> upPanel, downPanel;
  engine::Ref<engine::Text> upDistance, downDistance;
  void SetDistance(float metres);
};

class CheckPointPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> numText;
  void Start() override { Write(); }
  void SetNum(int num);

 private:
  void Write();
  int prevNum = 0;
};

// Points for drifting. When a drift ends, its points fly to the total, which changes only then.
class DriftModePanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> DrfitLevelText, DrfitSkerText, DrfitScoreSectionText, DrfitScoreText;
  engine::Ref<engine::Image> DrfitSkerImg;
  engine::Ref<engine::SceneObject> DriftHightlight;
  void Start() override;
  void Update() override;
  void SetData(int score, int sectionScore, int level, float curV, float maxV);

 private:
  engine::Ref<engine::Animator> driftScoreAnimator, driftScoreSectionAnimator;
  int secScore = 0, prevLevel = 1, scoreAmount = 0;
  float hightlightTimer = 0, lastSectionAniTimer = 0;
};
