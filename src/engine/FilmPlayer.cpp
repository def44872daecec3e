#include "engine/FilmPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "engine/Types.h"

namespace engine {

static constexpr double kSoundAhead = 0.4;   // seconds of sound given to the device in advance
static constexpr double kLongestStep = 0.1;  // seconds; after a longer stall the film goes on where it was
static constexpr double kUnnoticed = 0.02;   // seconds; smaller differences to the sound are corrected gradually
static constexpr double kEarly = 0.02;       // seconds that a picture may come early, so that on average it is on time

// ---- the surface ----

void FilmSurface::Show(int width, int height, std::vector<uint32_t> pixels) {
  if (picture_ && picture_->Width() == width && picture_->Height() == height)
    return picture_->SetPixels(std::move(pixels));
  Destroy(picture_);
  texture = picture_ = Texture::Create(width, height, std::move(pixels));
  SetAllDirty();
}

void FilmSurface::Clear() {
  if (!picture_) return;
  Destroy(picture_);
  texture = picture_ = nullptr;
  SetAllDirty();
}

void FilmSurface::OnPopulateMesh(std::vector<UiVertex>& quads) {
  Rect room = PixelAdjustedRect();
  if (!texture || room.width <= 0 || room.height <= 0) return;
  RawImage::OnPopulateMesh(quads);
  float wider = PreferredSize().x / PreferredSize().y / (room.width / room.height);
  for (UiVertex& corner : quads) {
    float &x = corner.position.x, &y = corner.position.y;
    x = Lerp(room.Center().x, x, std::min(wider, 1.0f));
    y = Lerp(room.Center().y, y, std::min(1 / wider, 1.0f));
  }
}

// ---- the player ----

void FilmPlayer::Start() {
  if (openAutomatically && !film_) Open(location, path, startAutomatically || wantsToPlay_);
}

void FilmPlayer::Open(FilmLocation where, const std::string& file, bool start) {
  location = where;
  path = file;
  const std::string& folder =
      where == FilmLocation::StreamingAssets ? files::PackagedFolder() : files::PersistentFolder();
  info_ = {};
  sound_ = {};
  time_ = 0;
  wantsToPlay_ = start;
  hasFailed_ = false;
  pictureAt_ = {};
  if (auto* surface = GetComponent<FilmSurface>()) surface->Clear();
  // A path that leads out of the folder is replaced by an empty one, which fails to open.
  film_ = std::make_unique<Film>(files::IsPlainRelative(file) ? folder + "/" + file : "");
}

void FilmPlayer::Play() {
  if (info_ && time_ >= info_->seconds) Seek(0);
  wantsToPlay_ = true;
  if (sound_) sound_->Play();
}
void FilmPlayer::Pause() {
  wantsToPlay_ = false;
  if (sound_) sound_->Pause();
}
void FilmPlayer::Stop() {
  Rewind(true);
  pictureAt_ = {};
}
void FilmPlayer::Rewind(bool paused) {
  Seek(0);
  if (paused) Pause();
}

void FilmPlayer::Seek(double milliseconds) {
  if (!info_) return;
  time_ = std::clamp(milliseconds / 1000, 0.0, info_->seconds);
  film_->Seek(time_);
  sound_ = {};
}

void FilmPlayer::OnEnable() {
  if (sound_ && wantsToPlay_) sound_->Play();
}
void FilmPlayer::OnDisable() {
  if (sound_) sound_->Pause();
}

// Raises at most one event in a frame, because a listener may open another film.
void FilmPlayer::Update() {
  if (!film_) return;
  if (std::string problem = film_->Problem(); !problem.empty()) return Fail(problem);
  if (!info_) {
    // Frames of fixed length run faster than the clock, so they must wait for the decoder.
    info_ = film_->GetInfo(Time::IsFixed());
    if (info_) events.Raise(FilmEvent::ReadyToPlay, FilmError::None);
    return;
  }
  if (wantsToPlay_) Advance();
  if (ShowPicture()) return events.Raise(FilmEvent::FirstFrameReady, FilmError::None);
  if (!wantsToPlay_ || time_ < info_->seconds || !film_->IsOver()) return;
  time_ = info_->seconds;
  Pause();
  events.Raise(FilmEvent::FinishedPlaying, FilmError::None);
}

void FilmPlayer::Fail(const std::string& problem) {
  console::Info("the film " + path + " " + problem);
  film_ = {};
  info_ = {};
  sound_ = {};
  hasFailed_ = true;
  events.Raise(FilmEvent::Error, FilmError::LoadFailed);
}

// Pictures follow the sound where there is any, because corrections are easier to hear than to see.
void FilmPlayer::Advance() {
  FeedSound();
  time_ += Time::IsFixed() ? Time::unscaledDeltaTime : std::min<double>(Time::unscaledDeltaTime, kLongestStep);
  std::optional<double> heard = HeardMs();
  if (!heard || Time::IsFixed()) return;
  double behind = *heard / 1000 - time_;
  time_ = std::max(time_ + (std::abs(behind) > kUnnoticed ? behind : behind * 0.1), 0.0);
}

std::optional<double> FilmPlayer::HeardMs() const {
  std::optional<double> heard = sound_ ? sound_->Heard() : std::nullopt;
  if (heard) *heard = (soundFrom_ + *heard) * 1000;
  return heard;
}

void FilmPlayer::FeedSound() {
  while (!sound_ || sound_->Waiting() < kSoundAhead) {
    // The first piece is taken when it is due, later ones ahead. Without a device nothing limits how much sound is
    // taken, so this keeps it near the pictures.
    std::optional<FilmSound> next = film_->TakeSound(time_ + (sound_ ? 2 * kSoundAhead : kUnnoticed));
    if (!next) return;
    if (!sound_) {
      sound_ = std::make_unique<SoundStream>(info_->soundRate);
      sound_->Play();
      soundFrom_ = next->at;
    }
    sound_->Add(next->samples);
  }
}

bool FilmPlayer::ShowPicture() {
  std::optional<FilmPicture> picture = film_->TakePicture(time_ + kEarly, Time::IsFixed());
  if (!picture) return false;
  if (auto* surface = GetComponent<FilmSurface>())
    surface->Show(info_->width, info_->height, std::move(picture->pixels));
  return !std::exchange(pictureAt_, picture->at);
}

void DescribeFilms() {
  DescribeEnum("FilmLocation")
      .Constant("StreamingAssets", FilmLocation::StreamingAssets)
      .Constant("PersistentData", FilmLocation::PersistentData);
  DescribeEnum("FilmEvent")
      .Constant("ReadyToPlay", FilmEvent::ReadyToPlay)
      .Constant("FirstFrameReady", FilmEvent::FirstFrameReady)
      .Constant("FinishedPlaying", FilmEvent::FinishedPlaying)
      .Constant("Error", FilmEvent::Error);
  Describe<FilmSurface>("FilmSurface", "RawImage");
  Describe<FilmPlayer>("FilmPlayer", "Component")
      .Field("location", &FilmPlayer::location)
      .Field("path", &FilmPlayer::path)
      .Field("openAutomatically", &FilmPlayer::openAutomatically)
      .Field("startAutomatically", &FilmPlayer::startAutomatically)
      .Field("events", &FilmPlayer::events)
      .Property("canPlay", &FilmPlayer::CanPlay)
      .Property("isPlaying", &FilmPlayer::IsPlaying)
      .Property("currentTimeMs", &FilmPlayer::CurrentTimeMs)
      .Property("durationMs", &FilmPlayer::DurationMs)
      .Operation("Pause", &FilmPlayer::Pause)
      .Operation("Seek", &FilmPlayer::Seek);
}

}  // namespace engine
