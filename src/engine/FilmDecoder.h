// What reads film files. It is a library of its own, loaded with the first film: it brings many others, for which no
// start of the program is to wait.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

struct FilmInfo {
  int width = 0, height = 0;
  double seconds = 0;
  int soundRate = 0;  // 0: it is silent
};
struct FilmPicture {
  double at = 0;                 // seconds from the beginning
  std::vector<uint32_t> pixels;  // as a texture wants them
};
struct FilmSound {
  double at = 0;
  std::vector<int16_t> samples;  // two channels
};

// Throws the reason where a film cannot be read.
class FilmDecoder {
 public:
  static constexpr int kLargest = 2560;        // pixels on one side
  static constexpr double kLongest = 15 * 60;  // seconds

  virtual ~FilmDecoder() = default;
  virtual void Seek(double seconds) = 0;
  // None at the end. What lies before the place where the film goes on only helps to decode it, and comes empty.
  virtual std::optional<FilmPicture> NextPicture() = 0;
  virtual std::optional<FilmSound> NextSound() = 0;

  FilmInfo info;
};

}  // namespace engine
