// Sound in two channels that takes half the space, which is how music is kept.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Bytes.h"

namespace engine {

// Unpacks it piece by piece. The samples of both channels take turns.
class PackedSound {
 public:
  static Bytes Pack(std::span<const int16_t> samples);
  // In samples of one channel.
  static size_t Length(std::span<const uint8_t> packed);

  explicit PackedSound(std::span<const uint8_t> packed) : all_(packed), rest_(packed) {}
  // Goes on by at least so many samples of each channel, if there are so many.
  std::vector<int16_t> Take(size_t count);
  bool IsOver() const { return rest_.empty(); }
  void Rewind() { *this = PackedSound(all_); }

 private:
  struct Wave {
    int value = 0, before = 0;
    int Expected() const { return value + (value - before) / 2; }
    void Move(int way);
    void Pack(std::span<const int> samples, Bytes& out);
  };
  std::span<const uint8_t> all_, rest_;
  Wave middle_, side_;
};

}  // namespace engine
