// Looking at raw bytes.
#pragma once

#include <cstdint>
#include <span>
#include <string>

struct ByteUtils {
  using Bytes = std::span<const uint8_t>;

  // Sixteen bytes a line, behind their offset.
  static std::string FormatBytes(Bytes bytes);
  static std::string FormatBytes(Bytes bytes, int start, int length);

  // The byte-order mark at the start: 1 UTF-8, 2 and 3 UTF-32, 4 and 5 UTF-16 (big-endian first), 0 none.
  static int GetBomb(Bytes data);
  // True when `data` begins with all of `values`.
  static bool IsEqual(Bytes data, Bytes values);
  // Reads groups of seven bits, low ones first, and moves `start` on. Throws when the number has more than five bytes
  // or is cut off.
  static int32_t Read7BitEncodedInt(Bytes buff, int& start);
};
