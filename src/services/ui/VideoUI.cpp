/*
 * Plays a film on an interface object and prefers a newer copy in the writable data folder to the
 * packaged film. Awake finds the player and surface, redirects the player if such a copy exists,
 * and hides the surface until Play, unless the settings show it from the start. SetVideo takes the
 * same path for another film. What the player reports arrives in OnMediaEvent, which passes it on
 * to the registered callbacks or, after a failed load, falls back to the packaged film.
 */
#include "ui/VideoUI.h"

#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "resource/PatchedCopies.h"

using namespace engine;

static constexpr std::string_view kPatched = "rondel/";  // the folder of newer copies, below the persistent data

void VideoFrameRate::Raise(int& oldFrameRate) {
  // Rates above 40 are left alone: 30 is remembered and becomes 60, while 60 stays and Restore
  // then has nothing to undo.
  isRaised_ = Time::targetFrameRate <= 40;
  if (!isRaised_) return;
  oldFrameRate = Time::targetFrameRate;
  Time::targetFrameRate = 60;
}
void VideoFrameRate::Restore(int oldFrameRate) {
  // The exchange clears the mark, so a second Restore without a Raise between them does not write
  // the old rate again.
  if (std::exchange(isRaised_, false)) Time::targetFrameRate = oldFrameRate;
}

static bool HasNewerCopy(const std::string& film) { return files::IsPlainRelative(film) && PatchedCopies::Has(film); }
bool VideoUI::Exists(const std::string& film) {
  return HasNewerCopy(film) || (files::IsPlainRelative(film) && files::Exists(files::PackagedFolder() + "/" + film));
}

void VideoUI::CheckMediaHotPatch(FilmPlayer* media) {
  if (!media) return;
  // Only a packaged location is looked up. Once redirected, the location is PersistentData, so a
  // repeated call cannot put the prefix in front twice.
  const bool isPatched = media->location == FilmLocation::StreamingAssets && HasNewerCopy(media->path);
  if (isPatched) {
    media->location = FilmLocation::PersistentData;
    // For example, "video/intro.mp4" becomes "rondel/video/intro.mp4". OpenPackaged relies on this
    // prefix to recognize a newer copy and to find the packaged name again.
    media->path.insert(0, kPatched);
  }
  // A player that opens automatically and has no newer copy is not opened here; SetVideo does that
  // itself after this call.
  if (isPatched || !media->openAutomatically) media->Open(media->location, media->path, media->startAutomatically);
}

bool VideoUI::OpenPackaged(FilmPlayer& media) {
  if (media.location != FilmLocation::PersistentData || !media.path.starts_with(kPatched)) return false;
  const std::string packaged = media.path.substr(kPatched.size());
  // If the copy cannot be refused, the result is false and the caller reports the load error
  // instead of trying the packaged film.
  if (!PatchedCopies::Refuse(packaged, "it cannot be played")) return false;
  media.Open(FilmLocation::StreamingAssets, packaged, media.WantsToPlay());
  return true;
}

void VideoUI::Awake() {
  Bind();
  CheckMediaHotPatch(mediaPlayer);
  HideUntilPlayed();
}
void VideoUI::DoInit() {
  Bind();
  HideUntilPlayed();
}

void VideoUI::Bind() {
  displayUI = GetComponent<FilmSurface>();
  mediaPlayer = GetComponent<FilmPlayer>();
  if (mediaPlayer) heard_ = ListenToMedia(this, *mediaPlayer);
}

void VideoUI::HideUntilPlayed() {
  // With ShowWhenReady or an automatic start the surface stays as it is. Once hidden here, it is
  // enabled again by Play.
  if (displayUI && !ShowWhenReady && !(mediaPlayer && mediaPlayer->startAutomatically)) displayUI->SetEnabled(false);
}

void VideoUI::SetVideo(const std::string& videoName) {
  Stop();
  // Otherwise RegistEvent would report the first frame of the previous film for the new one.
  isFirstFrameReady = false;
  const std::string path = videoName.find('/') == videoName.npos ? "video/" + videoName : videoName;
  if (!mediaPlayer || mediaPlayer->path == path) return;
  mediaPlayer->path = path;
  // The previous film may have been redirected to the data folder. CheckMediaHotPatch looks for
  // newer copies of packaged films only, so the location has to be set back first.
  mediaPlayer->location = FilmLocation::StreamingAssets;
  CheckMediaHotPatch(mediaPlayer);
  // If a newer copy of the film was downloaded, CheckMediaHotPatch has opened that one already.
  if (mediaPlayer->openAutomatically && mediaPlayer->location == FilmLocation::StreamingAssets)
    mediaPlayer->Open(mediaPlayer->location, mediaPlayer->path, mediaPlayer->startAutomatically);
  HideUntilPlayed();
}

void VideoUI::OnMediaEvent(FilmEvent event, FilmError error) {
  // The fallback comes before the error message: a broken newer copy stays unreported here if the
  // packaged film could be opened in its place.
  if (error == FilmError::LoadFailed && OpenPackaged(*mediaPlayer)) return;
  if (error == FilmError::LoadFailed) return console::Error("video load failed name = " + mediaPlayer->path);
  // Set before any callback runs, so that a callback which calls RegistEvent already finds the
  // first frame marked as ready.
  if (event == FilmEvent::FirstFrameReady) isFirstFrameReady = true;
  if (event == FilmEvent::FinishedPlaying) Tell(onPlayEnd);
  if (event == FilmEvent::FirstFrameReady) Tell(onFirstFrameReady);
  if (event == FilmEvent::ReadyToPlay) Tell(onPrePare);
}

void VideoUI::Tell(Callback callback) {
  if (callback) callback(this);
}

void VideoUI::RegistEvent(Callback prepared, Callback end, Callback firstFrame) {
  onPrePare = std::move(prepared);
  onPlayEnd = std::move(end);
  onFirstFrameReady = std::move(firstFrame);
  if (mediaPlayer && mediaPlayer->CanPlay()) Tell(onPrePare);
  if (isFirstFrameReady) Tell(onFirstFrameReady);
}

void VideoUI::Play() {
  if (displayUI) displayUI->SetEnabled(true);
  if (mediaPlayer) mediaPlayer->Play();
}
void VideoUI::Pause() {
  if (mediaPlayer) mediaPlayer->Pause();
}
void VideoUI::Stop() {
  if (mediaPlayer) mediaPlayer->Stop();
}
void VideoUI::ReWind(bool bPause) {
  if (mediaPlayer) mediaPlayer->Rewind(bPause);
}

static void DescribeVideoUI() {
  Describe<VideoUI>("VideoUI", "Component")
      .Field("ShowWhenReady", &VideoUI::ShowWhenReady)
      .StaticField("ShowFrameRate", &VideoUI::ShowFrameRate)
      .Property("MediaInfo", &VideoUI::MediaInfo)
      .Property("MediaControl", &VideoUI::MediaControl)
      .Operation("DoInit", &VideoUI::DoInit)
      .Operation("SetVideo", &VideoUI::SetVideo)
      .Operation("Play", &VideoUI::Play)
      .Operation("Pause", &VideoUI::Pause)
      .Operation("Stop", &VideoUI::Stop)
      .Operation("ReWind", &VideoUI::ReWind)
      .Operation("RegistEvent", &VideoUI::RegistEvent)
      .Operation("OnMediaEvent", &VideoUI::OnMediaEvent)
      .Static("CheckMediaHotPatch", &VideoUI::CheckMediaHotPatch);
}
static const Description kVideoTypes(&DescribeVideoUI);
