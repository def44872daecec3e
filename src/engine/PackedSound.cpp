#include "engine/PackedSound.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

// A wave is kept in blocks: how large a step is, and then for each sample by how many steps it differs from where the
// wave was going. The middle of both channels and their difference are such waves, whose blocks take turns. The last
// ones are shorter.
constexpr size_t kBlock = 64;
constexpr int kMostSteps = 127;
static int StepSize(uint8_t code) { return 1 + code * code / 16; }

void PackedSound::Wave::Move(int way) {
  const int next = std::clamp(Expected() + way, -32768, 32767);
  before = value, value = next;
}

// Writes a block with the smallest steps that can follow the samples.
void PackedSound::Wave::Pack(std::span<const int> samples, Bytes& out) {
  out.resize(out.size() + 1 + samples.size());
  uint8_t* const block = &out[out.size() - 1 - samples.size()];
  for (uint8_t code = 0;; ++code) {
    const int size = StepSize(code);
    Wave made = *this;
    bool follows = true;
    for (size_t i = 0; i < samples.size() && follows; ++i) {
      const int way = samples[i] - made.Expected(), half = size / 2;
      const int steps = (way < 0 ? way - half : way + half) / size;
      follows = std::abs(steps) <= kMostSteps || code == 255;
      block[1 + i] = static_cast<uint8_t>(std::clamp(steps, -kMostSteps, kMostSteps));
      made.Move(static_cast<int8_t>(block[1 + i]) * size);
    }
    if (!follows) continue;
    block[0] = code;
    *this = made;
    return;
  }
}

Bytes PackedSound::Pack(std::span<const int16_t> samples) {
  Bytes packed;
  Wave middle, side;
  for (size_t count = samples.size() / 2, from = 0; from < count; from += kBlock) {
    const size_t length = std::min(kBlock, count - from);
    int sums[kBlock], differences[kBlock];
    for (size_t i = 0; i < length; ++i) {
      const int left = samples[(from + i) * 2], right = samples[(from + i) * 2 + 1];
      sums[i] = (left + right) / 2, differences[i] = (left - right) / 2;
    }
    middle.Pack({sums, length}, packed);
    side.Pack({differences, length}, packed);
  }
  return packed;
}

constexpr size_t kPackedBlock = 2 * (1 + kBlock);
size_t PackedSound::Length(std::span<const uint8_t> packed) {
  return packed.size() / 2 - (packed.size() + kPackedBlock - 1) / kPackedBlock;
}

std::vector<int16_t> PackedSound::Take(size_t count) {
  std::vector<int16_t> samples;
  samples.reserve((std::min(count, Length(rest_)) + kBlock) * 2);
  while (samples.size() < count * 2 && !rest_.empty()) {
    const std::span<const uint8_t> block = rest_.first(std::min(kPackedBlock, rest_.size()));
    const std::span<const uint8_t> sums = block.first(block.size() / 2), differences = block.subspan(sums.size());
    rest_ = rest_.subspan(block.size());
    for (size_t i = 1; i < sums.size(); ++i) {
      middle_.Move(static_cast<int8_t>(sums[i]) * StepSize(sums[0]));
      side_.Move(static_cast<int8_t>(differences[i]) * StepSize(differences[0]));
      for (int sample : {middle_.value + side_.value, middle_.value - side_.value})
        samples.push_back(static_cast<int16_t>(std::clamp(sample, -32768, 32767)));
    }
  }
  return samples;
}

}  // namespace engine
