/*
 * Unpacks bytes, through a native library's routine or with zlib. The zlib paths end in the
 * Decompress that takes an offset, which grows the result by blocks of up to 16 KB and accepts
 * only a stream that reaches its end.
 */
#include "core/ZipUtils.h"

#include <dlfcn.h>
#include <zlib.h>

#include <algorithm>
#include <stdexcept>

using engine::Bytes;

Bytes& ZipUtils::DecompressFast(Bytes& data) {
  using Routine = int (*)(uint8_t * bytes, int length);
  // Looked up once; a failed lookup is kept as well, so later calls throw again without a new try.
  static void* library = dlopen("libmvcrashhandler.so", RTLD_NOW);
  static auto routine = library ? reinterpret_cast<Routine>(dlsym(library, "decompressFast")) : nullptr;
  if (!routine) throw std::runtime_error("missing routine decompressFast of the library mvcrashhandler");
  routine(data.data(), static_cast<int>(data.size()));
  return data;
}

Bytes ZipUtils::Decompress(const Bytes& data, size_t offset, size_t count) {
  if (offset > data.size()) throw std::out_of_range("compressed data begins behind its end");
  z_stream stream{};
  stream.next_in = const_cast<Bytef*>(data.data() + offset);
  stream.avail_in = static_cast<uInt>(std::min(count, data.size() - offset));
  // 15 is the largest window, and adding 32 lets zlib detect by itself which of the two headers it
  // has.
  constexpr int kEitherHeader = 15 + 32;
  if (inflateInit2(&stream, kEitherHeader) != Z_OK) throw std::runtime_error("no memory to decompress");
  Bytes result;
  int state = Z_OK;
  // Cut-off input ends the loop with a state other than Z_OK, and a result that reaches the limit
  // too early leaves it at Z_OK; both fail the test for Z_STREAM_END below.
  while (state == Z_OK && result.size() < kLargest) {
    uint8_t buffer[16384];
    stream.next_out = buffer;
    stream.avail_out = sizeof(buffer);
    state = inflate(&stream, Z_NO_FLUSH);
    result.insert(result.end(), buffer, stream.next_out);
  }
  inflateEnd(&stream);
  if (state != Z_STREAM_END) throw std::runtime_error("damaged compressed data");
  return result;
}

std::string ZipUtils::Decompress(const Bytes& data, std::string_view enc) {
  if (enc != "utf-8") throw std::invalid_argument("unknown encoding " + std::string(enc));
  const Bytes text = Decompress(data);
  return {text.begin(), text.end()};
}
