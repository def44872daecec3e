// Settings of the client, and the version records of downloaded file lists.
#pragma once

#include <string>

#include "core/StringUtils.h"

class Config {
 public:
  static inline std::string res_url;  // of the resource server, ending in "/"

  std::string _ly_name = "mv", _device_location_id = "CN", _device_lang_id = "zh";
  bool _use_last_loc_lang = true, _check_lang_support = false;
  bool _use_local_res_url = true, _use_local_dll_base = true, _use_local_dll_plugin = true;
  int tex_quality = 1;
  bool trace_game_state = false, trace_net = false, trace_bin_sndrcv = false, trace_encdec_detail = false;
  bool trace_www = false, trace_ui = false, trace_ui_create = false;

  void Init();
  void SetAllTraceOff();
  // The fields without a leading "_" are kept in the preference file (MyPlayerPrefs).
  void LoadConfig();
  void SaveConfig();

  static std::string ShareAssetPath() { return "share_assetbundles"; }
  static std::string ShareAssetbundlesUrl() { return PrivateAssetbundlesUrl(ShareAssetPath()); }
  static std::string PrivateAssetbundlesUrl(const std::string& pathname);
  static std::string ServerVersionConfigUrl() { return res_url + "config.txt"; }
};

// Versions of the content on this machine: one for each list, and one for the code ("dll").
class LocalIniFile {
 public:
  void Load(const std::string& path);
  std::string GetDllVer() const { return StringDictUtils::GetString(_dict, "dll"); }
  void SetDllVer(const std::string& value) { SetValue("dll", value, true); }
  std::string GetFlistVer(const std::string& name) const { return StringDictUtils::GetString(_dict, name); }
  void SetFlistVer(const std::string& name, const std::string& value) { SetValue(name, value, true); }
  void SetValue(const std::string& key, const std::string& value, bool save);

 private:
  std::string _pathname;
  StringDict _dict;
};

// Versions that the server offers.
class RemoteIniFile {
 public:
  void Load(const std::string& path, const StringDict& serverConfig);
  std::string GetDllVer() const { return StringDictUtils::GetString(_dict, "dll"); }
  std::string GetFlistVer() const { return StringDictUtils::GetString(_dict, "flist"); }

 private:
  StringDict _dict;
};

// Reads an application's path and version from a text of the server.
struct VersionConfigUtils {
  static bool ParseConfig(int id, const std::string& text, std::string& version, std::string& path);
  static void ParseLine(const std::string& value, std::string& path, std::string& version);
  static std::string ConvertVersion(const std::string& value);
};
