// A film file, decoded a few pictures ahead by a thread of its own.
#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/FilmDecoder.h"

namespace engine {

class Film {
 public:
  explicit Film(std::string path);
  ~Film();
  Film(const Film&) = delete;

  // None until the file is open. With `waits`, this and TakePicture block until they have an answer.
  std::optional<FilmInfo> GetInfo(bool waits);
  std::string Problem() const;  // why no more will come; empty while all is well
  bool IsOver() const;          // its last picture has been taken
  void Seek(double seconds);
  // The newest picture due at `time`, unless it was taken before.
  std::optional<FilmPicture> TakePicture(double time, bool waits);
  // The next piece of sound, if it begins before `time`.
  std::optional<FilmSound> TakeSound(double time);

 private:
  void Run();
  void Decode();
  bool WantsPicture() const;
  bool WantsSound() const;

  std::string path_;
  mutable std::mutex lock_;
  std::condition_variable wanted_, arrived_;
  // Guarded by the lock.
  std::optional<FilmInfo> info_;
  std::string problem_;
  std::deque<FilmPicture> pictures_;
  std::deque<FilmSound> sounds_;
  std::optional<double> seekTo_;
  bool hasAllPictures_ = false, hasAllSounds_ = false, ends_ = false;

  std::thread thread_;
};

}  // namespace engine
