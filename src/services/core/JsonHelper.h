// JSON for the scripts, and between the program's values and JSON text.
#pragma once

#include <string>
#include <string_view>

#include "engine/Value.h"

struct JsonHelper {
  // Objects and arrays are shared; numbers keep 64 bits when they are whole. Throws on text that is no JSON.
  static engine::Value Parse(std::string_view text);
  // Indented when asked for.
  static std::string Write(const engine::Value& value, int indent = -1);

  // The top level must be an object.
  static engine::Value StringToJson(const std::string& strJson);
  // Finds a member regardless of upper and lower case, because servers differ in it.
  static engine::Value Member(const engine::Value& json, std::string_view name);
  static engine::Value GetData(const engine::Value& values, const std::string& key);
  // A missing member is an empty text or 0; objects and arrays come as indented text.
  static std::string GetString(const engine::Value& values, const std::string& key);
  static int GetInt(const engine::Value& values, const std::string& key);
  static int64_t GetLong(const engine::Value& values, const std::string& key);
  // The direct children, in a new list.
  static engine::Value ToList(const engine::Value& values);
  // Adding a key that is there throws.
  static engine::Value AddString(const engine::Value& json, const std::string& key, const std::string& val);
  static engine::Value AddInt(const engine::Value& json, const std::string& key, int val);
  static engine::Value AddNumber(const engine::Value& json, const std::string& key, double val);
};
