// Reads fields of a simulation record, one after the other. The type of a field is its width in the record.
#pragma once

#include <type_traits>

#include "engine/Bytes.h"
#include "engine/Math.h"

class RecordFields {
 public:
  explicit RecordFields(engine::ByteReader& in) : in_(in) {}

  template <class... T>
  void operator()(T&... fields) const {
    (Take(fields), ...);
  }

 private:
  void Take(bool& value) const { value = in_.Read<uint8_t>() != 0; }
  void Take(engine::Vector3& value) const { (*this)(value.x, value.y, value.z); }
  void Take(engine::Quaternion& value) const { (*this)(value.x, value.y, value.z, value.w); }
  template <class T>
  void Take(T& value) const {
    if constexpr (std::is_enum_v<T>)
      value = static_cast<T>(in_.Read<std::underlying_type_t<T>>());
    else
      value = in_.Read<T>();
  }

  engine::ByteReader& in_;
};
