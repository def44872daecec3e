// Films in the interface: a player, and beside it on the same object the surface that shows its pictures. Films run on
// real time, whatever the game's time does.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/Film.h"
#include "engine/Sound.h"
#include "engine/Ui.h"

namespace engine {

// The whole picture in its own shape, as large as there is room. Nothing before the first one.
class FilmSurface : public RawImage {
 public:
  void Show(int width, int height, std::vector<uint32_t> pixels);
  void OnPopulateMesh(std::vector<UiVertex>& quads) override;
  void OnDestroy() override { Destroy(picture_); }

 private:
  Ref<Texture> picture_;
};

enum class FilmLocation { StreamingAssets, PersistentData };
enum class FilmEvent { ReadyToPlay, FirstFrameReady, FinishedPlaying, Error };
enum class FilmError { None, LoadFailed };

class FilmPlayer : public Component {
 public:
  FilmLocation location = FilmLocation::StreamingAssets;
  std::string path;  // below the folder of its location
  bool openAutomatically = true, startAutomatically = false;
  UiEvent<FilmEvent, FilmError> events;

  // Answers with an event: ready, or an error.
  void Open(FilmLocation where, const std::string& file, bool start);
  void Play();
  void Pause();
  void Stop() { Rewind(true); }
  void Rewind(bool paused);
  void Seek(double milliseconds);

  bool CanPlay() const { return info_.has_value(); }
  bool IsPlaying() const { return CanPlay() && wantsToPlay_; }
  bool HasFailed() const { return hasFailed_; }
  double CurrentTimeMs() const { return time_ * 1000; }
  // Where in the film sound and picture are; there is no sound while it is silent.
  std::optional<double> HeardMs() const;
  double PictureMs() const { return pictureAt_.value_or(0) * 1000; }
  double DurationMs() const { return info_ ? info_->seconds * 1000 : 0; }

  void Start() override;
  void Update() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Fail(const std::string& problem);
  void Advance();
  void FeedSound();
  // True with the first one.
  bool ShowPicture();

  std::unique_ptr<Film> film_;
  std::optional<FilmInfo> info_;
  std::unique_ptr<SoundStream> sound_;
  double time_ = 0, soundFrom_ = 0;  // seconds of the film; where its sound began
  std::optional<double> pictureAt_;  // of the one that is shown
  bool wantsToPlay_ = false, hasFailed_ = false;
};

void DescribeFilms();

}  // namespace engine
