// Reading and writing of byte records. After a read past the end a reader gives zeros and Ok() is false: decode a
// record whole, ask Ok(), then apply it.
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

enum class ByteOrder { Little, Big };

using Bytes = std::vector<uint8_t>;

inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
inline std::string_view AsText(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

template <class T>
T SwapIfBig(T value, ByteOrder order) {
  if (order == ByteOrder::Little) return value;
  auto* bytes = reinterpret_cast<uint8_t*>(&value);
  for (size_t i = 0; i < sizeof(T) / 2; ++i) std::swap(bytes[i], bytes[sizeof(T) - 1 - i]);
  return value;
}

class ByteReader {
 public:
  explicit ByteReader(std::span<const uint8_t> data, ByteOrder order = ByteOrder::Little)
      : data_(data), order_(order) {}

  template <class T>
  T Read() {
    static_assert(std::is_arithmetic_v<T>);
    T value{};
    if (!Need(sizeof(T))) return value;
    std::memcpy(&value, data_.data() + position_, sizeof(T));
    position_ += sizeof(T);
    return SwapIfBig(value, order_);
  }
  // A length in groups of seven bits, low ones first. Negative or over-long lengths fail.
  uint32_t ReadLength7();
  // 7-bit length and that many UTF-8 bytes.
  std::string ReadText();
  std::span<const uint8_t> ReadBytes(size_t count);
  // A count of elements that take at least `elementSize` bytes each. A count that cannot fit into the remaining bytes
  // fails and gives 0.
  template <class T>
  size_t ReadCount(size_t elementSize) {
    T count = Read<T>();
    if (count <= 0) return 0;
    return Need(static_cast<size_t>(count), elementSize) ? static_cast<size_t>(count) : 0;
  }
  void Skip(size_t count) { ReadBytes(count); }
  void Fail() { ok_ = false, position_ = data_.size(); }

  bool Ok() const { return ok_; }
  size_t Position() const { return position_; }
  size_t Left() const { return data_.size() - position_; }
  bool AtEnd() const { return Left() == 0; }

 private:
  bool Need(size_t count, size_t size = 1) {
    if (size == 0 || count <= Left() / size) return true;
    Fail();
    return false;
  }

  std::span<const uint8_t> data_;
  ByteOrder order_;
  size_t position_ = 0;
  bool ok_ = true;
};

// Writes to a growing buffer of its own, or to a given one. Past the end of a given one it writes nothing and Ok() is
// false.
class ByteWriter {
 public:
  explicit ByteWriter(ByteOrder order = ByteOrder::Little) : order_(order) {}
  explicit ByteWriter(std::span<uint8_t> target, ByteOrder order = ByteOrder::Little)
      : target_(target), fixed_(true), order_(order) {}

  template <class T>
  void Write(T value) {
    static_assert(std::is_arithmetic_v<T>);
    value = SwapIfBig(value, order_);
    WriteBytes({reinterpret_cast<const uint8_t*>(&value), sizeof(T)});
  }
  void WriteLength7(uint32_t length);
  void WriteText(std::string_view text);
  void WriteBytes(std::span<const uint8_t> bytes);

  bool Ok() const { return ok_; }
  size_t Position() const { return position_; }
  std::span<const uint8_t> Written() const { return {fixed_ ? target_.data() : own_.data(), position_}; }
  Bytes Take() { return position_ = 0, std::move(own_); }

 private:
  std::span<uint8_t> target_;
  Bytes own_;
  bool fixed_ = false;
  ByteOrder order_;
  size_t position_ = 0;
  bool ok_ = true;
};

uint32_t Crc32(std::span<const uint8_t> bytes);

}  // namespace engine
