// The film that shows what a driving test asks for. It opens before the test, behind a few words about it, and later
// from a button of the HUD; the race stands still meanwhile.
#pragma once

#include "engine/SceneObject.h"
#include "engine/Widgets.h"

class VideoUI;
struct RzSectionUnitCfg;

class ExamVideoPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> rootIntro, rootVideo;  // the two pages
  engine::Ref<engine::Text> textIntro;
  engine::Ref<VideoUI> video;
  engine::Ref<engine::SceneObject> objPlay, objPause, objBigPlay, objPlayBtn, objPauseBtn;
  engine::Ref<engine::Text> txtTimer;
  engine::Ref<engine::Slider> progressSlider;

  // False when the test's film is not there.
  bool InitData(const RzSectionUnitCfg& exam);
  void OnActiveHUI() { ShowPage(false); }
  void OnContinueClick() { ShowPage(true); }
  void OnInGameOpen();
  void DoPlay();
  void DoPause();
  void DoRestart();
  void DoMoveSlider(float part);  // of the film
  void OnVideoReady(VideoUI*) { isVideoReady_ = true; }
  void OnVideoFinish(VideoUI* ended);

  void Update() override;

 private:
  void ShowPage(bool isFilm);
  void ShowButtons() const;
  void ShowProgress();

  bool isVideoReady_ = false;
  bool noEvent_ = false;  // the panel itself moves the slider
};
