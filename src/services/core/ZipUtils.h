#pragma once

#include <string>
#include <string_view>

#include "engine/Bytes.h"

struct ZipUtils {
  // Decompresses in place, with the routine "decompressFast" of the library mvcrashhandler. When one of them is missing
  // it throws, and the bytes stay as they are.
  static engine::Bytes& DecompressFast(engine::Bytes& data);
  // Decompresses zlib or gzip data. Throws for anything else, and when the result is larger than `kLargest`.
  static constexpr size_t kLargest = 256 << 20;
  static engine::Bytes Decompress(const engine::Bytes& data) { return Decompress(data, 0, data.size()); }
  static engine::Bytes Decompress(const engine::Bytes& data, size_t offset, size_t count);
  static engine::Bytes Decompress2(engine::Bytes data) { return Decompress(DecompressFast(data)); }
  // As texts. The program knows no encoding but "utf-8".
  static std::string Decompress(const engine::Bytes& data, std::string_view enc);
  static std::string Decompress2(engine::Bytes data, std::string_view enc) {
    return Decompress(DecompressFast(data), enc);
  }
};
