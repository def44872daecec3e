/*
 * Holds the game's settings, read from game_cfg.json at the first use and kept for the rest of the
 * run. A missing or damaged file leads to the defaults, so callers of Instance needn't handle a
 * failure. Save writes the same three keys that Load reads.
 */
#include "resource/GameConfig.h"

#include "core/JsonHelper.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"
#include "resource/ResourceManager.h"

GameConfig& GameConfig::Instance() {
  // The language runs this initialization once, even when several threads arrive together.
  static GameConfig instance = Load();
  return instance;
}

GameConfig GameConfig::Load() {
  GameConfig config;
  auto text = LuaSystem::ResourceManager::ReadString("game_cfg.json");
  if (!text) return config;
  try {
    engine::Value json = JsonHelper::StringToJson(*text);
    config.Language = JsonHelper::Member(json, "Language").To<int>();
    config.SdkDebugEnv = JsonHelper::Member(json, "SdkDebugEnv").To<bool>();
    config.VersionServer = JsonHelper::Member(json, "VersionServer").ToText();
  } catch (const std::exception& error) {
    engine::console::Error(std::string("damaged game_cfg.json, its defaults are used: ") + error.what());
    // A new object is returned, since config may already hold some values from the damaged file.
    return {};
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
