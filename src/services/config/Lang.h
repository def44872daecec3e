// A second, small set of texts by id, from ini-style sources. Empty until something is loaded.
#pragma once

#include <string>
#include <vector>

#include "engine/Value.h"

class Lang {
 public:
  // Lines of id=text; a repeated id takes the later text.
  static void LoadString(const std::string& text);
  static bool Contains(const std::string& id);
  // A missing id is a line in the log, and "{id}".
  static std::string GetString(const std::string& id);
  static std::string GetString(const std::string& id, engine::Arguments args);
  // In the order in which they were added.
  static std::vector<std::string> FilterId(const std::string& prefix);
  static std::string FirstChar(const std::string& id);
  // A digit in the language of the build.
  static std::string ChineseNum(int n);
};
