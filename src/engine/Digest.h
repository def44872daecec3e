/*
 * Offers MD5 as text, for raw bytes and for strings viewed as bytes.
 */
#pragma once

#include <span>
#include <string>

#include "engine/Bytes.h"

namespace engine {

// 32 lower-case hexadecimal digits.
std::string Md5Hex(std::span<const uint8_t> bytes);
inline std::string Md5Hex(std::string_view text) { return Md5Hex(AsBytes(text)); }

}  // namespace engine
