#pragma once

#include <string>

#include "engine/Bytes.h"

struct ZipUtils {
  // Rewrites the bytes in place by the routine "decompressFast" of the companion library mvcrashhandler; throws, with
  // the bytes unchanged, when the library or the routine is not there.
  static engine::Bytes& DecompressFast(engine::Bytes& data);
  // Zlib or gzip data. Throws for anything else, and for more than `kLargest` bytes of content.
  static constexpr size_t kLargest = 256 << 20;
  static engine::Bytes Decompress(const engine::Bytes& data) { return Decompress(data, 0, data.size()); }
  static engine::Bytes Decompress(const engine::Bytes& data, size_t offset, size_t count);
  static engine::Bytes Decompress2(engine::Bytes data) { return Decompress(DecompressFast(data)); }
};
