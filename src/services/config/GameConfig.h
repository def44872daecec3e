// The small settings file that is read before anything else: "game_cfg.json", patched or built in.
#pragma once

#include <string>

#include "config/LocalizationMgr.h"

struct GameConfig {
  int Language = 0;  // the first language, a LanguageType
  bool SdkDebugEnv = false;
  std::string VersionServer;  // empty: the publisher's own

  // Read once in a process.
  static GameConfig& Instance();
  static GameConfig Load();
  LanguageType GetInitLanguage() const { return static_cast<LanguageType>(Language); }
  // For the project's own copy.
  void Save(const std::string& path = "Assets/Resources/game_cfg.json") const;
};
