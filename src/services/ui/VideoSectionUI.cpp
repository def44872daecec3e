/*
 * Plays a film and reports each listed moment as the film reaches it, pausing where the moment
 * asks for it. Update compares the player's time with the entry at playIndex alone, so PlaySection
 * must be in order of time. The index starts at -1, and no moment is told before Play has raised
 * it to 0.
 */
#include "ui/VideoSectionUI.h"

#include <algorithm>

#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Panels.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"

using namespace engine;

void VideoSectionUI::Awake() {
  mediaPlayer = GetComponent<FilmPlayer>();
  if (!mediaPlayer) return;
  if (PlayOnShow) mediaPlayer->openAutomatically = true;
  heard_ = ListenToMedia(this, *mediaPlayer);
  VideoUI::CheckMediaHotPatch(mediaPlayer);
}

void VideoSectionUI::OnEnable() {
  // OnDisable restores the rate with the same static oldFrameRate, so the two calls belong
  // together.
  frameRate_.Raise(oldFrameRate);
  if (PlayOnShow) Play();
}

// Tells of one moment in a frame at most.
void VideoSectionUI::Update() {
  if (!mediaPlayer || !mediaPlayer->IsPlaying()) return;
  if (playIndex < 0 || playIndex >= static_cast<int>(PlaySection.size())) return;
  // Holding the pointer keeps the moment alive if a listener changes PlaySection while Tell still
  // refers to its name.
  const std::shared_ptr<VideoSectionEvent> moment = PlaySection[static_cast<size_t>(playIndex)];
  // The player counts milliseconds: a Time of 2.5 is due at 2500.
  if (!moment || mediaPlayer->CurrentTimeMs() < moment->Time * 1000) return;
  // Moves on before telling, so a listener that calls Play at once does not hear the same moment
  // again.
  ++playIndex;
  if (moment->NeedPause) mediaPlayer->Pause();
  Tell(moment->EventName, moment->Time);
}

void VideoSectionUI::Play() {
  if (!PlaySection.empty()) {
    if (playIndex > static_cast<int>(PlaySection.size())) {
      playIndex = 0;
      ReWind(false);
    }
    playIndex = std::max(playIndex, 0);
  }
  if (mediaPlayer) mediaPlayer->Play();
}
void VideoSectionUI::Pause() {
  if (mediaPlayer) mediaPlayer->Pause();
}
void VideoSectionUI::Stop() {
  if (mediaPlayer) mediaPlayer->Stop();
}
void VideoSectionUI::ReWind(bool bPause) {
  if (mediaPlayer) mediaPlayer->Rewind(bPause);
}

// After a failed load the packaged film is tried first, and the error is logged only if that does
// not open either. The end is told with time -1, which no place in the film has.
void VideoSectionUI::OnMediaEvent(FilmEvent event, FilmError error) {
  if (error == FilmError::LoadFailed && VideoUI::OpenPackaged(*mediaPlayer)) return;
  if (error == FilmError::LoadFailed) console::Error("video load failed name = " + mediaPlayer->path);
  if (event == FilmEvent::FinishedPlaying) Tell("end", -1);
}

void VideoSectionUI::Tell(const std::string& name, float time) {
  const auto told = OnPlayEvent;  // it may be replaced meanwhile
  if (told) told(name, time);
}

void VideoSectionUI::OnPanel() {
  if (PellSDKManager::Enable) return;
  // The lower bound avoids a division by zero; a frame of 0.25 seconds shows 4.
  panel::Label({10, 10, 300, 24}, Format("FrameRate {0}, Frame {1}", Time::targetFrameRate,
                                         static_cast<int>(1 / std::max(Time::unscaledDeltaTime, 0.001f))));
}

static void DescribeVideoSections() {
  using V = VideoSectionUI;
  Describe<VideoSectionEvent>("VideoSectionEvent")
      .Constructor<>()
      .Field("EventName", &VideoSectionEvent::EventName)
      .Field("Time", &VideoSectionEvent::Time)
      .Field("NeedPause", &VideoSectionEvent::NeedPause);
  // The player and playIndex stay hidden from scripts, which steer by the operations and hear
  // through OnPlayEvent.
  Describe<V>("VideoSectionUI", "Component")
      .Field("PlayOnShow", &V::PlayOnShow)
      .Field("PlaySection", &V::PlaySection)
      .Field("OnPlayEvent", &V::OnPlayEvent)
      .Operation("Play", &V::Play)
      .Operation("Pause", &V::Pause)
      .Operation("Stop", &V::Stop)
      .Operation("ReWind", &V::ReWind)
      .Operation("OnMediaEvent", &V::OnMediaEvent);
}
static const Description kVideoSectionTypes(&DescribeVideoSections);
