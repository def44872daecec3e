// Films in the interface. FilmPlayer plays; a FilmSurface on the same object shows the pictures. Films follow real
// time, whatever the game's time does.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/Film.h"
#include "engine/Sound.h"
#include "engine/Ui.h"

namespace engine {

// Shows the whole picture undistorted, as large as the rectangle allows, and nothing before the first picture.
class FilmSurface : public RawImage {
 public:
  void Show(int width, int height, std::vector<uint32_t> pixels);
  void Clear();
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

  // Raises an event when the film is ready or has failed.
  void Open(FilmLocation where, const std::string& file, bool start);
  void Play();
  void Pause();
  void Stop();  // the film is as if it had just been opened
  void Rewind(bool paused);
  void Seek(double milliseconds);

  bool CanPlay() const { return info_.has_value(); }
  bool IsPlaying() const { return CanPlay() && wantsToPlay_; }
  bool WantsToPlay() const { return wantsToPlay_; }  // also before it can, and after it has failed
  bool HasFailed() const { return hasFailed_; }
  double CurrentTimeMs() const { return time_ * 1000; }
  // Milliseconds into the film of the sound being heard (none while it is silent) and of the picture being shown.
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
  // True when it has shown the first picture of the film.
  bool ShowPicture();

  std::unique_ptr<Film> film_;
  std::optional<FilmInfo> info_;
  std::unique_ptr<SoundStream> sound_;
  double time_ = 0, soundFrom_ = 0;  // seconds into the film: now, and where the sound stream began
  std::optional<double> pictureAt_;  // time of the picture that is shown
  bool wantsToPlay_ = false, hasFailed_ = false;
};

void DescribeFilms();

}  // namespace engine
