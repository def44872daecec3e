#include "resource/Config.h"

#include "core/Log.h"
#include "core/MyPlayerPrefs.h"
#include "engine/Files.h"
#include "engine/Types.h"
#include "resource/VersionHelper.h"

void Config::Init() {
  _ly_name = _device_location_id = _device_lang_id = "";
  _use_last_loc_lang = _check_lang_support = true;
  _use_local_res_url = _use_local_dll_base = _use_local_dll_plugin = false;
  tex_quality = 1;
  SetAllTraceOff();
  trace_game_state = trace_net = true;
}

void Config::SetAllTraceOff() {
  trace_game_state = trace_net = trace_bin_sndrcv = trace_encdec_detail = trace_www = trace_ui = trace_ui_create =
      false;
}

void Config::LoadConfig() {
  Log::LogGameState("Config.LoadConfig");
  MyPlayerPrefs::LoadObject("config", engine::ValueTraits<Config*>::To(this));
}
void Config::SaveConfig() {
  Log::LogGameState("Config.SaveConfig");
  MyPlayerPrefs::SaveObject("config", engine::ValueTraits<Config*>::To(this));
}

std::string Config::PrivateAssetbundlesUrl(const std::string& pathname) {
  return res_url + pathname + "/" + BuilderConfig::os_name + "/";
}

void LocalIniFile::Load(const std::string& path) {
  _pathname = path;
  _dict = TextParser::ParseIni(engine::files::ReadText(path).value_or(""));
}
void LocalIniFile::SetValue(const std::string& key, const std::string& value, bool save) {
  _dict[key] = value;
  if (save) engine::files::Write(_pathname, TextParser::SaveIni(_dict));
}

void RemoteIniFile::Load(const std::string& path, const StringDict& serverConfig) {
  std::string key = Format("[version]{0}/{1}", path, BuilderConfig::os_name);
  if (auto found = serverConfig.find(key); found != serverConfig.end())
    TextParser::ParseUrl(found->second, _dict);
  else
    Log::LogError("RemoteIniFile.Load failed! path:{0}, key:{1}", path, key);
}

static bool IsQuery(const std::string& value) {
  size_t equal = value.find('=');
  return equal != value.npos && equal >= 1;
}

void VersionConfigUtils::ParseLine(const std::string& value, std::string& path, std::string& version) {
  if (IsQuery(value)) {
    StringDict query;
    TextParser::ParseUrl(value, query);
    path = StringDictUtils::GetString(query, "path");
    std::string os = BuilderConfig::os_name;
    version = StringDictUtils::GetString(query, BuilderConfig::ly_name + std::string("-") + os,
                                         StringDictUtils::GetString(query, os));
    return;
  }
  auto pieces = StringUtils::Split(value, ',');
  if (pieces.size() != 2) return Log::LogError("val error:" + value);
  if (!pieces[0].empty()) path = pieces[0];
  if (!pieces[1].empty()) version = pieces[1];
}

bool VersionConfigUtils::ParseConfig(int id, const std::string& text, std::string& version, std::string& path) {
  std::string defaultPath, defaultVersion;
  path.clear();
  version.clear();
  for (const std::string& raw : StringUtils::Split(text, '\n')) {
    std::string line = StringUtils::Trim(raw);
    if (line.empty() || line[0] == '#') continue;
    size_t colon = line.find(':');
    if (colon == line.npos) {
      Log::LogError("line error:" + line);
      continue;
    }
    std::string key = line.substr(0, colon), value = line.substr(colon + 1);
    if (key.empty() || value.empty()) {
      Log::LogError("key val error:" + line);
    } else if (key == "default") {
      ParseLine(value, defaultPath, defaultVersion);
    } else {
      size_t dash = key.find('-');
      auto low = StringUtils::ParseInt(key.substr(0, dash)),
           high = dash == key.npos ? low : StringUtils::ParseInt(key.substr(dash + 1));
      if (!low || !high || id < *low || id > *high) continue;
      ParseLine(value, path, version);
      break;
    }
  }
  if (path.empty()) path = defaultPath;
  if (version.empty()) version = defaultVersion;
  return !path.empty() && !version.empty();
}

std::string VersionConfigUtils::ConvertVersion(const std::string& value) {
  if (!IsQuery(value)) return value;
  std::string path, version;
  ParseLine(value, path, version);
  return version;
}

static void DescribeConfig() {
  engine::Describe<Config>("Config")
      .Field("tex_quality", &Config::tex_quality)
      .Field("trace_game_state", &Config::trace_game_state)
      .Field("trace_net", &Config::trace_net)
      .Field("trace_bin_sndrcv", &Config::trace_bin_sndrcv)
      .Field("trace_encdec_detail", &Config::trace_encdec_detail)
      .Field("trace_www", &Config::trace_www)
      .Field("trace_ui", &Config::trace_ui)
      .Field("trace_ui_create", &Config::trace_ui_create);
}
static const engine::Description kConfigTypes(&DescribeConfig);
