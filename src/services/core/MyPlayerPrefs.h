// Small data kept in files: settings as ini text, and each user's text caches for the scripts.
#pragma once

#include <optional>
#include <string>

#include "core/StringUtils.h"
#include "engine/Types.h"

// Has one preference file open at a time. Call Load first.
struct MyPlayerPrefs {
  static void Load(const std::string& pathname);
  // Writes only if something has changed. False when that failed; the next call tries again.
  static bool Save();

  static int GetInt(const std::string& key, int def_value = 0);
  static int64_t GetLong(const std::string& key, int64_t def_value = 0);
  static float GetFloat(const std::string& key, float def_value = 0);
  static std::string GetString(const std::string& key, const std::string& def_value = {});
  static bool GetBoolean(const std::string& name, bool defaultValue = false);
  static void SetInt(const std::string& key, int value);
  static void SetLong(const std::string& key, int64_t value);
  static void SetFloat(const std::string& key, float value);
  static void SetString(const std::string& key, const std::string& value);
  static void SetBoolean(const std::string& name, bool value) { SetInt(name, value); }
  static void Remove(const std::string& key);

  // Loads or saves an object's described int and bool fields as "name.field". Fields that begin with "_" are left out.
  static void LoadObject(const std::string& name, const engine::Value& obj);
  static void SaveObject(const std::string& name, const engine::Value& obj, const std::string& prefix_has = {});
  // All described fields of the object, those of its bases first.
  static const std::vector<const engine::FieldInfo*>& GetFields(const engine::Value& obj);
};

struct CacheDataHelper {
  static std::string CachePath();
  // The user id and the file name are refused when they would lead out of the cache folder.
  static void SaveCacheData(const std::string& userId, const std::string& fileName, const std::string& data);
  static std::optional<std::string> ReadCacheData(const std::string& userId, const std::string& fileName);
  // Answers what `change` does. Other games of this machine wait with theirs: none saves over what it has not read.
  static engine::Value Alone(const engine::Function& change);
  static std::string GetUserCachFilePath(const std::string& userId, const std::string& fileName);
};
