// Reads and writes the scripts' global data by dotted path. Without a script host everything answers its default.
#pragma once

#include <cstdint>
#include <string>
#include <type_traits>

#include "engine/Types.h"

namespace LuaSystem {

class LuaValue {
 public:
  // Script numbers are truncated to whole ones. A value of another kind throws, except that texts are read as 64-bit
  // integers.
  template <class T>
  static T To(const engine::Value& value) {
    if (value.IsNone()) return T{};
    constexpr bool kNumber = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;
    if constexpr (std::is_same_v<T, engine::Value>) {
      return value;
    } else if constexpr (kNumber) {
      bool longFromText = std::is_integral_v<T> && sizeof(T) == 8 && value.Is(engine::Value::Kind::Text);
      if (!value.IsNumber() && !longFromText) engine::ThrowMismatch("number", value);
      // Types shorter than 32 bits keep the low bits.
      if constexpr (std::is_integral_v<T> && sizeof(T) < 4) return static_cast<T>(value.To<int32_t>());
      return value.To<T>();
    } else {
      if (std::is_same_v<T, std::string> && !value.Is(engine::Value::Kind::Text)) engine::ThrowMismatch("text", value);
      return value.To<T>();
    }
  }

  template <class T>
  static T Get(const std::string& fullPath) {
    return To<T>(Read(fullPath));
  }
  // Like Get, but a missing value is written to the log.
  template <class T>
  static T GetPb(const std::string& fullPath) {
    return To<T>(Walk(fullPath));
  }
  static void Set(const std::string& fullPath, const engine::Value& value);
  // False when one of the tables in the path does not exist.
  static bool SetPb(const std::string& fullPath, const engine::Value& value);
  static engine::Value GetTable(const std::string& tableName);

  // Rounds numbers to the nearest whole one, and reads texts as decimal numbers.
  static int64_t GetLongData(const std::string& fullPath);
  static uint64_t GetULongData(const std::string& fullPath) { return static_cast<uint64_t>(GetLongData(fullPath)); }
  // Reads a hexadecimal text; 0 for everything else.
  static uint64_t TempConvertUid(const engine::Value& value);
  static int GetLuaEnum(const std::string& path) { return Get<int>(path); }
  static engine::Transform* GetTrans(const engine::Value& value);

 private:
  static engine::Value Read(const std::string& fullPath);
  static engine::Value Walk(const std::string& fullPath);
};

}  // namespace LuaSystem
