#include "engine/PackedSound.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

namespace {

// A wave in blocks: how large a step is, and then for each sample by how many steps it differs from where the wave was
// going. The middle of both channels and their difference are such waves, whose blocks take turns. The last ones are
// shorter.
constexpr size_t kBlock = 64;
constexpr int kMost = 127;
int Size(uint8_t code) { return 1 + code * code / 16; }

struct Wave {
  int value = 0, before = 0;
  int Expected() const { return value + (value - before) / 2; }
  void Move(int way) {
    const int next = std::clamp(Expected() + way, -32768, 32767);
    before = value, value = next;
  }
};

// Writes a block with the smallest steps that can follow the wave.
void Pack(Wave& wave, std::span<const int> samples, Bytes& out) {
  out.resize(out.size() + 1 + samples.size());
  uint8_t* const block = &out[out.size() - 1 - samples.size()];
  for (uint8_t size = 0;; ++size) {
    Wave made = wave;
    bool follows = true;
    for (size_t i = 0; i < samples.size() && follows; ++i) {
      const int way = samples[i] - made.Expected(), half = Size(size) / 2;
      const int steps = (way < 0 ? way - half : way + half) / Size(size);
      follows = std::abs(steps) <= kMost || size == 255;
      block[1 + i] = static_cast<uint8_t>(std::clamp(steps, -kMost, kMost));
      made.Move(static_cast<int8_t>(block[1 + i]) * Size(size));
    }
    if (!follows) continue;
    block[0] = size;
    wave = made;
    return;
  }
}

}  // namespace

Bytes PackSound(std::span<const int16_t> samples) {
  Bytes packed;
  Wave middle, side;
  for (size_t count = samples.size() / 2, from = 0; from < count; from += kBlock) {
    const size_t length = std::min(kBlock, count - from);
    int sums[kBlock], differences[kBlock];
    for (size_t i = 0; i < length; ++i) {
      const int left = samples[(from + i) * 2], right = samples[(from + i) * 2 + 1];
      sums[i] = (left + right) / 2, differences[i] = (left - right) / 2;
    }
    Pack(middle, {sums, length}, packed);
    Pack(side, {differences, length}, packed);
  }
  return packed;
}

size_t PackedLength(std::span<const uint8_t> packed) {
  constexpr size_t kWhole = 2 * (1 + kBlock);
  return packed.size() / 2 - (packed.size() + kWhole - 1) / kWhole;
}

std::vector<int16_t> UnpackSound(std::span<const uint8_t> packed) {
  std::vector<int16_t> samples(PackedLength(packed) * 2);
  Wave middle, side;
  auto out = samples.begin();
  for (size_t left = samples.size() / 2; left > 0;) {
    const size_t length = std::min(kBlock, left);
    const auto sums = packed.first(1 + length), differences = packed.subspan(1 + length, 1 + length);
    for (size_t i = 1; i <= length; ++i) {
      middle.Move(static_cast<int8_t>(sums[i]) * Size(sums[0]));
      side.Move(static_cast<int8_t>(differences[i]) * Size(differences[0]));
      *out++ = static_cast<int16_t>(std::clamp(middle.value + side.value, -32768, 32767));
      *out++ = static_cast<int16_t>(std::clamp(middle.value - side.value, -32768, 32767));
    }
    packed = packed.subspan(2 * (1 + length));
    left -= length;
  }
  return samples;
}

}  // namespace engine
