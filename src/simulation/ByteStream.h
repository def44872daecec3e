// Little-endian bytes without gaps, as all records of the simulation are written. A reader throws MalformedBytes at the
// first thing that cannot be: a missing byte, a number that is not finite, a count that the rest cannot hold.
#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

namespace sim {

static_assert(std::endian::native == std::endian::little);

struct MalformedBytes : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class ByteReader {
 public:
  explicit ByteReader(std::span<const uint8_t> bytes) : bytes_(bytes) {}

  template <typename T>
  T Read() {
    static_assert(std::is_arithmetic_v<T>);
    T value;
    std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
    if constexpr (std::is_floating_point_v<T>)
      if (!std::isfinite(value))
        throw MalformedBytes("a number is not finite at byte " + std::to_string(at_ - sizeof(T)));
    return value;
  }

  // How many entries follow. `entrySize` is the least that one of them takes.
  template <typename T>
  size_t ReadCount(size_t entrySize, size_t limit = SIZE_MAX) {
    auto count = static_cast<int64_t>(Read<T>());
    if (count < 0 || static_cast<size_t>(count) > limit || static_cast<size_t>(count) > Left() / entrySize)
      throw MalformedBytes("a count of " + std::to_string(count) + " is impossible at byte " +
                           std::to_string(at_ - sizeof(T)));
    return static_cast<size_t>(count);
  }

  std::span<const uint8_t> Take(size_t size) {
    if (size > Left()) throw MalformedBytes("the bytes end at " + std::to_string(bytes_.size()) + ", too early");
    at_ += size;
    return bytes_.subspan(at_ - size, size);
  }

  size_t Position() const { return at_; }
  size_t Left() const { return bytes_.size() - at_; }

 private:
  std::span<const uint8_t> bytes_;
  size_t at_ = 0;
};

class ByteWriter {
 public:
  template <typename T>
  void Write(T value) {
    static_assert(std::is_arithmetic_v<T>);
    const auto* from = reinterpret_cast<const uint8_t*>(&value);
    bytes.insert(bytes.end(), from, from + sizeof(T));
  }
  void Write(std::span<const uint8_t> more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

  std::vector<uint8_t> bytes;
};

}  // namespace sim
