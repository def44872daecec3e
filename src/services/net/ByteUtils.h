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

  // Which byte-order mark stands in front: 1 UTF-8, 2 and 3 UTF-32, 4 and 5 UTF-16 (big-endian first), 0 none.
  static int GetBomb(Bytes data);
  // True when `data` begins with all of `values`.
  static bool IsEqual(Bytes data, Bytes values);
  // Low seven bits first; moves `start` on. Throws when the fifth byte promises another one, or the bytes end.
  static int32_t Read7BitEncodedInt(Bytes buff, int& start);
};
