/*
 * Plays a driving test's film and switches between the page of words and the page of the film.
 * InitData loads both and hands its handlers to the video. Until the ready handler has set
 * isVideoReady_, playing, pausing, rewinding and seeking do nothing. Update redraws the signs, the
 * clock and the slider from the film's real state, so the operations only have to drive the film.
 */
#include "hud/ExamVideoPanelCtrl.h"

#include "config/LocalizationMgr.h"
#include "config/Tables.h"
#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "ui/VideoUI.h"

using namespace engine;
using namespace hud;

bool ExamVideoPanelCtrl::InitData(const RzSectionUnitCfg& exam) {
  const std::string film = "video/" + exam.storyPrefab + ".mp4";
  // This comes before any change, so a false result leaves the words, the video and its handlers
  // as they were.
  if (!VideoUI::Exists(film)) {
    console::Warning("driving test " + std::to_string(exam.sectionId) + " begins without its film " + film);
    return false;
  }
  const std::string id = "LicenceExam_InGame_" + std::to_string(exam.sectionId);
  Write(textIntro, LocalizationMgr::GetTextById(id).value_or(""));
  if (!video) return true;
  video->DoInit();
  // The handlers are in place before SetVideo names the film, so its ready signal cannot come
  // before someone listens.
  video->RegistEvent([this](VideoUI* ready) { OnVideoReady(ready); }, [this](VideoUI* ended) { OnVideoFinish(ended); },
                     {});
  video->SetVideo(film);
  return true;
}

// It can be seen again at once.
void ExamVideoPanelCtrl::OnVideoFinish(VideoUI* ended) { ended->ReWind(true); }

void ExamVideoPanelCtrl::ShowPage(bool isFilm) {
  Show(rootIntro, !isFilm);
  Show(rootVideo, isFilm);
}

void ExamVideoPanelCtrl::OnInGameOpen() {
  ShowPage(true);
  DoPlay();
}

void ExamVideoPanelCtrl::DoPlay() {
  if (video && isVideoReady_) video->Play();
}
void ExamVideoPanelCtrl::DoPause() {
  if (video && isVideoReady_) video->Pause();
}
void ExamVideoPanelCtrl::DoRestart() {
  if (video && isVideoReady_) video->ReWind(false);
  DoPlay();
}

// ShowProgress moves the slider too, and noEvent_ drops the call that this causes; without it the
// panel would seek in its own film at every update. A part of 0.25 in a film of 60000 ms seeks to
// 15000 ms.
void ExamVideoPanelCtrl::DoMoveSlider(float part) {
  if (!isVideoReady_ || noEvent_ || !video) return;
  FilmPlayer& film = *video->MediaControl();
  film.Seek(film.DurationMs() * Clamp01(part));
}

void ExamVideoPanelCtrl::Update() {
  if (!video) return;
  ShowButtons();
  if (IsShown(rootVideo)) ShowProgress();
}

// Until the film is ready the play signs show, but the big one stays hidden. Update has checked
// `video` before it calls this.
void ExamVideoPanelCtrl::ShowButtons() const {
  const bool isPlaying = isVideoReady_ && video->MediaControl()->IsPlaying();
  for (const auto& sign : {objPlay, objPlayBtn}) Show(sign, !isPlaying);
  for (const auto& sign : {objPause, objPauseBtn}) Show(sign, isPlaying);
  Show(objBigPlay, isVideoReady_ && !isPlaying);
}

void ExamVideoPanelCtrl::ShowProgress() {
  double total = 0, now = 0;  // milliseconds
  if (isVideoReady_) {
    // At least 1 ms, so that a film that reports no length does not lead to a division by zero
    // below.
    total = std::max(video->MediaInfo()->DurationMs(), 1.0);
    now = video->MediaControl()->CurrentTimeMs();
  }
  // Fractions are cut off: 75500 of 130000 ms give 75 and 130 seconds, shown as "01:15/02:10".
  const int seconds = static_cast<int>(now / 1000), all = static_cast<int>(total / 1000);
  Write(txtTimer, Format("{0:D2}:{1:D2}/{2:D2}:{3:D2}", seconds / 60, seconds % 60, all / 60, all % 60));
  if (!progressSlider) return;
  noEvent_ = true;
  progressSlider->SetValue(isVideoReady_ ? Clamp01(static_cast<float>(now / total)) : 0);
  noEvent_ = false;
  progressSlider->interactable = isVideoReady_;
}

static void DescribeExamVideoPanel() {
  using P = ExamVideoPanelCtrl;
  Describe<P>("ExamVideoPanelCtrl", "Component")
      .Field("rootIntro", &P::rootIntro)
      .Field("rootVideo", &P::rootVideo)
      .Field("textIntro", &P::textIntro)
      .Field("video", &P::video)
      .Field("objPlay", &P::objPlay)
      .Field("objPause", &P::objPause)
      .Field("objBigPlay", &P::objBigPlay)
      .Field("objPlayBtn", &P::objPlayBtn)
      .Field("objPauseBtn", &P::objPauseBtn)
      .Field("txtTimer", &P::txtTimer)
      .Field("progressSlider", &P::progressSlider)
      .Operation("OnContinueClick", &P::OnContinueClick)
      .Operation("DoPlay", &P::DoPlay)
      .Operation("DoPause", &P::DoPause)
      .Operation("DoRestart", &P::DoRestart)
      .Operation("DoMoveSlider", &P::DoMoveSlider);
}
static const Description examVideoPanelType(&DescribeExamVideoPanel);
