/*
 * Keeps the current language and its texts, and refreshes the localized components below
 * registered roots when the language changes. The language is determined on first use, from the
 * saved preference or else the game settings, and setting it loads the matching column of the
 * language table. Lang is a second, separate store, filled from ini-style texts, that doesn't
 * change with the language.
 */
#include "config/LocalizationMgr.h"

#include <algorithm>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Bytes.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "engine/SceneLoading.h"
#include "resource/GameConfig.h"
#include "scripting/LuaUtil.h"

using namespace engine;

namespace {

constexpr char kPreference[] = "LanguageType";

// The texts always belong to _Language; None means that no valid language has been chosen yet.
struct State {
  std::map<std::string, std::string> IdTextMap;
  std::vector<Ref<SceneObject>> RootGo;
  LanguageType _Language = LanguageType::None;
};
State state;

// Column 0 holds the text ids, column n the texts of the language with the value n.
using TextTable = std::vector<std::vector<std::string>>;

// A file in the data path takes precedence over the built-in resource. Both have the same layout:
// the number of rows, then for each row the number of its texts and the texts.
TextTable LoadTable() {
  std::string path = LuaSystem::LuaUtil::DataPath() + "config/language.bytes", content;
  if (auto patched = files::ReadText(path)) {
    content = std::move(*patched);
  } else {
    auto* builtin = resources::Load<TextAsset>("Config/language");
    if (!builtin) throw std::runtime_error("missing resource Config/language");
    content = builtin->text;
  }
  ByteReader reader(AsBytes(content));
  TextTable table;
  int32_t rows = reader.Read<int32_t>();
  for (int32_t i = 0; i < rows && reader.Ok(); ++i) {
    auto& row = table.emplace_back(reader.ReadCount<int32_t>(1));
    for (std::string& text : row) text = reader.ReadText();
  }
  // A negative row count would skip the loop without a reader error, so it is checked by itself.
  if (rows < 0 || !reader.Ok()) throw std::runtime_error("the language table is damaged at row " + std::to_string(table.size()));
  return table;
}

void FillTexts(const TextTable& table, size_t column) {
  state.IdTextMap.clear();
  // The first row decides whether the table has this language. If not, the map stays empty and
  // GetTextById returns the ids.
  if (table.empty() || column >= table[0].size()) return;
  for (auto& row : table) {
    if (column >= row.size()) throw std::runtime_error("a row of the language table is too short: " + (row.empty() ? "" : row[0]));
    // The first text of a repeated id is kept.
    if (!state.IdTextMap.emplace(row[0], row[column]).second) console::Error("语言表重复的key = " + row[0]);
  }
}

bool IsLanguage(LanguageType type) { return type > LanguageType::None && type < LanguageType::MAX_COUNT; }

constexpr const char* kFlags[] = {"", "cn", "en", "tw"};

}  // namespace

LanguageType LocalizationMgr::Language() {
  if (state._Language == LanguageType::None) {
    int fromSettings = GameConfig::Instance().Language;
    int chosen = Preferences::GetInt(kPreference, fromSettings);
    // A saved 0 is None and counts as not chosen.
    if (chosen == 0) chosen = fromSettings;
    RestoreLanguage(static_cast<LanguageType>(chosen));
  }
  return state._Language;
}

void LocalizationMgr::RestoreLanguage(LanguageType type) {
  // An invalid value changes nothing, so after a bad setting the language stays None and the next
  // call of Language tries again.
  if (type == state._Language || !IsLanguage(type)) return;
  // Set before ReLoad, which asks for the language again; with None still in place that would lead
  // back here without end.
  state._Language = type;
  Preferences::SetInt(kPreference, static_cast<int>(type));
  ReLoad();
}

// Language() runs first, so the saved choice is loaded before it is compared. Unlike
// RestoreLanguage this also refreshes what is on screen.
void LocalizationMgr::SetLanguage(LanguageType type) {
  if (type == Language() || !IsLanguage(type)) return;
  RestoreLanguage(type);
  UpdateAll();
}

void LocalizationMgr::Init() {
  Language();
  UpdateAll();
}

void LocalizationMgr::ReLoad() {
  state.IdTextMap.clear();
  // Asking for the language may have loaded the texts already; then this is one more time with the same result.
  if (LanguageType language = Language(); language != LanguageType::None) FillTexts(LoadTable(), static_cast<size_t>(language));
}

// An unknown id is returned as its own text. The result is empty only while there is no language.
std::optional<std::string> LocalizationMgr::GetTextById(const std::string& strId) {
  if (Language() == LanguageType::None) return {};
  auto found = state.IdTextMap.find(strId);
  return found == state.IdTextMap.end() ? strId : found->second;
}

std::string LocalizationMgr::Format(const std::string& strId, const std::vector<std::string>& param) {
  std::vector<Value> values(param.begin(), param.end());
  return FormatText(GetTextById(strId).value_or(strId), values);
}

void LocalizationMgr::RegistRoot(SceneObject* root) { state.RootGo.push_back(root); }
void LocalizationMgr::UnRegistRoot(SceneObject* root) {
  // Removes one entry, so a root registered twice stays registered once.
  auto found = std::find_if(state.RootGo.begin(), state.RootGo.end(), [&](auto& known) { return known.Get() == root; });
  if (found != state.RootGo.end()) state.RootGo.erase(found);
}

void LocalizationMgr::UpdateAll() {
  // Works on a copy, so the loop stays valid if a Refresh registers or removes a root.
  auto roots = state.RootGo;
  for (auto& root : roots)
    if (root)
      for (LocalizedComponent* component : root->GetComponentsInChildren<LocalizedComponent>(true)) component->Refresh();
}

std::string LocalizationMgr::LanguageTypeToFlag(LanguageType type) { return IsLanguage(type) ? kFlags[static_cast<int>(type)] : ""; }
LanguageType LocalizationMgr::FlagToLanguageType(const std::string& flag) {
  // Starts at 1, so that an empty flag gives None.
  for (int i = 1; i < static_cast<int>(std::size(kFlags)); ++i)
    if (flag == kFlags[i]) return static_cast<LanguageType>(i);
  return LanguageType::None;
}

// ---- texts from ini-style sources ----

namespace {
std::vector<std::pair<std::string, std::string>> dict;  // in the order of adding

// The pointer holds only until the next entry is added, as the vector may move its contents.
const std::string* FindText(const std::string& id) {
  for (auto& [key, text] : dict)
    if (key == id) return &text;
  return nullptr;
}
}  // namespace

// A later source replaces the text of a known id, which keeps its place in the order.
void Lang::LoadString(const std::string& text) {
  for (auto& [id, value] : TextParser::ParseIni(text)) {
    if (const std::string* known = FindText(id))
      *const_cast<std::string*>(known) = value;
    else
      dict.emplace_back(id, value);
  }
}
bool Lang::Contains(const std::string& id) { return FindText(id) != nullptr; }
std::string Lang::GetString(const std::string& id) {
  if (const std::string* text = FindText(id)) return *text;
  Log::LogError("GetString, lost id:{0}", id);
  return "{" + id + "}";
}
std::string Lang::GetString(const std::string& id, Arguments args) { return Contains(id) ? FormatText(GetString(id), args) : GetString(id); }
std::vector<std::string> Lang::FilterId(const std::string& prefix) {
  std::vector<std::string> ids;
  for (auto& [id, text] : dict)
    if (id.starts_with(prefix)) ids.push_back(id);
  return ids;
}
std::string Lang::FirstChar(const std::string& id) {
  std::string text = GetString(id);
  // Starts at 1, so the first byte is taken in any case; an empty text gives an empty result.
  size_t end = 1;
  while (end < text.size() && (text[end] & 0xc0) == 0x80) ++end;  // the rest of one UTF-8 character
  return text.substr(0, end);
}
std::string Lang::ChineseNum(int n) {
  static const std::map<std::string, std::string> digits = {{"cn", "零一二三四五六七八九"}, {"tw", "靈壹贰叁肆伍陆柒捌玖"}};
  if (n < 0 || n > 9) return "?";
  auto found = digits.find(LocalizationMgr::LanguageTypeToFlag(LocalizationMgr::Language()));
  // Each of these digits takes three bytes in UTF-8, so 3 is found at bytes 9 to 11. Languages
  // without an entry get the Arabic digit.
  return found == digits.end() ? std::to_string(n) : found->second.substr(static_cast<size_t>(n) * 3, 3);
}

void DescribeLocalization() {
  using L = LocalizationMgr;
  DescribeEnum("LanguageType")
      .Constant("None", LanguageType::None)
      .Constant("CN", LanguageType::CN)
      .Constant("EN", LanguageType::EN)
      .Constant("TW", LanguageType::TW);
  Describe<L>("LocalizationMgr")
      .StaticProperty("Language", &L::Language)
      .Static("GetLanguage", &L::GetLanguage)
      .Static("SetLanguage", &L::SetLanguage)
      .Static("Init", &L::Init)
      .Static("ReLoad", &L::ReLoad)
      .Static("GetTextById", &L::GetTextById)
      .Static("Format", &L::Format)
      .Static("RegistRoot", &L::RegistRoot)
      .Static("UnRegistRoot", &L::UnRegistRoot)
      .Static("LanguageTypeToFlag", &L::LanguageTypeToFlag)
      .Static("FlagToLanguageType", &L::FlagToLanguageType);
}
