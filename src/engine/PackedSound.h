// Sound in two channels that takes half the space, which is how music is kept.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Bytes.h"

namespace engine {

// The samples of both channels take turns.
Bytes PackSound(std::span<const int16_t> samples);
std::vector<int16_t> UnpackSound(std::span<const uint8_t> packed);
size_t PackedLength(std::span<const uint8_t> packed);  // in samples of one channel

}  // namespace engine
