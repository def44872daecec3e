// Little-endian, packed records. Reading beyond the end gives zeros, writing beyond it writes nothing; after either
// `Ok` is false.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

#include "simulation/DetMath.h"

namespace sim {

class In {
 public:
  In(const uint8_t* data, size_t size) : at_(data), end_(data + size) {}
  template <class T>
  T Take() {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    T value{};
    if (!Has(sizeof(T))) return value;
    std::memcpy(&value, at_, sizeof(T));
    at_ += sizeof(T);
    if constexpr (std::is_floating_point_v<T>)
      if (!std::isfinite(value)) return ok_ = false, T{};
    return value;
  }
  V3 TakeV3() {
    V3 v;
    v.x = Take<float>(), v.y = Take<float>(), v.z = Take<float>();
    return v;
  }
  Q4 TakeQ4() {
    Q4 q;
    q.x = Take<float>(), q.y = Take<float>(), q.z = Take<float>(), q.w = Take<float>();
    return q;
  }
  std::string_view TakeBytes(size_t size) {
    if (!Has(size)) return {};
    std::string_view bytes(reinterpret_cast<const char*>(at_), size);
    at_ += size;
    return bytes;
  }
  // Seven bits a byte, so that small numbers are short.
  uint32_t TakeShort() {
    uint32_t value = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      auto byte = Take<uint8_t>();
      value |= static_cast<uint32_t>(byte & 0x7f) << shift;
      if (!(byte & 0x80)) break;
    }
    return value;
  }
  std::string TakeText() { return std::string(TakeBytes(TakeShort())); }
  // The length of a list whose elements have at least this size. A list that cannot fit into the rest is a failure, and
  // has the length 0.
  template <class T>
  size_t TakeCount(size_t elementSize, size_t most = ~size_t{0}) {
    auto count = static_cast<int64_t>(Take<T>());
    if (count < 0 || static_cast<size_t>(count) > most || static_cast<size_t>(count) * elementSize > Left())
      return Fail(), 0;
    return static_cast<size_t>(count);
  }
  size_t Left() const { return static_cast<size_t>(end_ - at_); }
  bool Ok() const { return ok_; }
  void Fail() { ok_ = false, at_ = end_; }

 private:
  bool Has(size_t size) {
    if (Left() >= size) return true;
    Fail();
    return false;
  }
  const uint8_t *at_, *end_;
  bool ok_ = true;
};

class Out {
 public:
  Out(uint8_t* data, size_t size) : begin_(data), at_(data), end_(data + size) {}
  template <class T>
  Out& Put(T value) {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    return PutBytes(&value, sizeof(T));
  }
  Out& PutShort(uint32_t value) {
    for (; value >= 0x80; value >>= 7) Put(static_cast<uint8_t>(value | 0x80));
    return Put(static_cast<uint8_t>(value));
  }
  Out& Put(V3 v) { return Put(v.x).Put(v.y).Put(v.z); }
  Out& Put(Q4 q) { return Put(q.x).Put(q.y).Put(q.z).Put(q.w); }
  Out& PutBytes(const void* data, size_t size) {
    if (static_cast<size_t>(end_ - at_) < size) {
      ok_ = false;
    } else if (size > 0) {
      std::memcpy(at_, data, size);
      at_ += size;
    }
    return *this;
  }
  size_t Size() const { return static_cast<size_t>(at_ - begin_); }
  bool Ok() const { return ok_; }
  // Writes over something that is there already.
  template <class T>
  void Patch(size_t offset, T value) {
    if (offset + sizeof(T) <= Size()) std::memcpy(begin_ + offset, &value, sizeof(T));
  }

 private:
  uint8_t *begin_, *at_, *end_;
  bool ok_ = true;
};

}  // namespace sim
