/*
 * Reads the settings from JSON and writes them back. Instance calls Load on first use and keeps
 * that result; Load fills the settings in a callback and turns an exception into a logged error.
 * Save must write the same keys that Load reads.
 */
#include "config/GameConfig.h"

#include "core/JsonHelper.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"
#include "resource/ResourceManager.h"

GameConfig& GameConfig::Instance() {
  static GameConfig instance = Load();
  return instance;
}

GameConfig GameConfig::Load() {
  GameConfig config;
  try {
    LuaSystem::ResourceManager::ReadString("game_cfg.json", [&](const std::string& text) {
      engine::Value json = JsonHelper::StringToJson(text);
      // All members are read before the assignment, so a bad one leaves every default untouched.
      config = {JsonHelper::Member(json, "Language").To<int>(), JsonHelper::Member(json, "SdkDebugEnv").To<bool>(),
                JsonHelper::Member(json, "VersionServer").ToText()};
    });
  } catch (const std::exception& error) {
    engine::console::Error(std::string("damaged game_cfg.json, its defaults are used: ") + error.what());
  }
  return config;
}

void GameConfig::Save(const std::string& path) const {
  auto json = std::make_shared<engine::Map>();
  json->Set("Language", Language);
  json->Set("SdkDebugEnv", SdkDebugEnv);
  json->Set("VersionServer", VersionServer);
  engine::files::Write(path, JsonHelper::Write(json, 2));
}
