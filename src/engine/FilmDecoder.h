// The interface of the library that reads film files. It is loaded with the first film, because it depends on many
// other libraries that would slow down the start of the program.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

struct FilmInfo {
  int width = 0, height = 0;
  double seconds = 0;
  int soundRate = 0;  // 0: the film is silent
};
struct FilmPicture {
  double at = 0;                 // seconds from the beginning
  std::vector<uint32_t> pixels;  // in the order of a Texture
};
struct FilmSound {
  double at = 0;
  std::vector<int16_t> samples;  // two channels
};

// All functions throw the reason when a film cannot be read.
class FilmDecoder {
 public:
  static constexpr int kLargest = 2560;        // pixels on one side
  static constexpr double kLongest = 15 * 60;  // seconds

  virtual ~FilmDecoder() = default;
  virtual void Seek(double seconds) = 0;
  // None at the end of the film. After a seek, pictures before the wanted place are needed for decoding only: they come
  // without pixels.
  virtual std::optional<FilmPicture> NextPicture() = 0;
  virtual std::optional<FilmSound> NextSound() = 0;

  FilmInfo info;
};

}  // namespace engine
