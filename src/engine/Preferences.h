// The player's settings: numbers and texts by key, saved on request and at exit.
#pragma once

#include <string>
#include <string_view>

namespace engine {

struct Preferences {
  static int GetInt(std::string_view key, int otherwise = 0);
  static float GetFloat(std::string_view key, float otherwise = 0);
  static std::string GetString(std::string_view key, std::string_view otherwise = {});
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetString(std::string_view key, std::string_view value);
  static bool HasKey(std::string_view key);
  static void DeleteKey(std::string_view key);
  // Writes the changes to disk. False when that failed; the next call tries again.
  static bool Save();
  // Forgets what is in memory; the file is read again at the next use.
  static void Reload();
};

}  // namespace engine
