/*
 * Keeps one language for the whole process, the texts loaded for it and the screens to tell about
 * a change. The language is settled at first need: Language() takes the saved number or the one in
 * GameConfig and passes it to RestoreLanguage, which stores it and has ReLoad fill the map.
 * Language() and ReLoad call each other, and this ends only because the language is stored before
 * the texts are loaded. SetLanguage takes the same path and then refreshes the components of the
 * registered screens.
 */
#include "config/LocalizationMgr.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "config/GameConfig.h"
#include "core/TextFormat.h"
#include "engine/Bytes.h"
#include "engine/Console.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "resource/PatchedCopies.h"

using namespace engine;

namespace {

constexpr char kPreference[] = "LanguageType";
// Indexed by the value of LanguageType, so the order must follow the enum: EN is 2 and gives "en".
// A new language needs its flag here too, or LanguageTypeToFlag would read past the end.
constexpr const char* kFlags[] = {"", "cn", "en", "tw"};

struct State {
  std::map<std::string, std::string> IdTextMap;
  std::vector<Ref<SceneObject>> RootGo;
  LanguageType _Language = LanguageType::None;
};
State state;

// None passes this test and MAX_COUNT does not, so a caller that needs a real language must rule
// out None itself.
bool Exists(LanguageType type) { return type >= LanguageType::None && type < LanguageType::MAX_COUNT; }

std::vector<std::vector<std::string>> ParseTable(const std::string& text) {
  ByteReader reader(AsBytes(text));
  std::vector<std::vector<std::string>> table;
  int32_t rows = reader.Read<int32_t>();
  for (int32_t i = 0; i < rows && reader.Ok(); ++i) {
    // The row joins the table before its texts are read, so after a failure the size includes the
    // row in progress.
    auto& row = table.emplace_back(reader.ReadCount<int32_t>(1));
    for (std::string& column : row) column = reader.ReadText();
  }
  // If the third row is cut off, the size is 3 and the message names row 2, counted from 0. The
  // maximum keeps an empty table from wrapping around below zero. A negative count never enters
  // the loop and needs its own test.
  if (rows < 0 || !reader.Ok())
    throw std::runtime_error("the language table is damaged at row " +
                             std::to_string(std::max<size_t>(table.size(), 1) - 1));
  return table;
}

}  // namespace

void LanguageCfg::Load() {
  allTxts.clear();
  // ParseTable gives a whole table or throws, so allTxts is either replaced completely or stays
  // empty.
  bool found = PatchedCopies::Read("config/language.bytes", "Config/language",
                                   [this](const std::string& text) { allTxts = ParseTable(text); });
  if (!found) throw std::runtime_error("missing resource Config/language");
}

void LanguageCfg::ToMap(std::map<std::string, std::string>& idTextMap, int index) const {
  const auto column = static_cast<size_t>(index);
  // A negative index turns into a huge number in the cast and is turned away here as well.
  if (allTxts.empty() || column >= allTxts[0].size()) return;
  idTextMap.clear();
  for (auto& row : allTxts) {
    if (column >= row.size())
      console::Error("the language table has no text for " + (row.empty() ? "a row without an id" : row[0]));
    else if (!idTextMap.emplace(row[0], row[column]).second)
      console::Error("语言表重复的key = " + row[0]);
  }
}

LanguageType LocalizationMgr::Language() {
  if (state._Language == LanguageType::None) {
    const auto chosen = static_cast<LanguageType>(Preferences::GetInt(kPreference));
    const bool isChosen = chosen != LanguageType::None && Exists(chosen);
    // If the settings name no language either, RestoreLanguage returns at once because None is
    // already the current value, and the next call tries again.
    RestoreLanguage(isChosen ? chosen : static_cast<LanguageType>(GameConfig::Instance().Language));
  }
  return state._Language;
}

// The loaded texts stay as they are, so they match the new language only after ReLoad.
void LocalizationMgr::Language(LanguageType type) {
  if (type == LanguageType::None || !Exists(type)) return;
  state._Language = type;
  Preferences::SetInt(kPreference, static_cast<int>(type));
}

void LocalizationMgr::RestoreLanguage(LanguageType type) {
  if (type == state._Language || !Exists(type)) return;
  // Must come before ReLoad, which reads the column of the stored language and would otherwise
  // load the old one.
  Language(type);
  ReLoad();
}

void LocalizationMgr::SetLanguage(LanguageType type) {
  // Asking for the current language settles it first if needed. Choosing the same one again costs
  // neither a load nor a refresh.
  if (type == Language() || !Exists(type)) return;
  RestoreLanguage(type);
  UpdateAll();
}

void LocalizationMgr::Init() {
  // Called for its effect: it loads the texts that the refresh below will show.
  Language();
  UpdateAll();
}

void LocalizationMgr::ReLoad() {
  // Emptied first, so that a throw from Load leaves no texts behind from the previous language.
  state.IdTextMap.clear();
  // Asking for the language also loads its texts.
  if (state._Language == LanguageType::None) {
    Language();
    return;
  }
  LanguageCfg table;
  table.Load();
  table.ToMap(state.IdTextMap, static_cast<int>(state._Language));
}

std::optional<std::string> LocalizationMgr::GetTextById(const std::optional<std::string>& strId) {
  // The first lookup with an id may load the whole table here, which is why the language is asked
  // for before the map is searched.
  if (!strId || Language() == LanguageType::None) return {};
  auto found = state.IdTextMap.find(*strId);
  return found == state.IdTextMap.end() ? strId : found->second;
}

std::string LocalizationMgr::Format(const std::string& strId, const std::vector<std::string>& param) {
  // While there is no language the id itself serves as the pattern, so the parameters are still
  // filled in.
  return FormatText(GetTextById(strId).value_or(strId), std::vector<Value>(param.begin(), param.end()));
}

void LocalizationMgr::RegistRoot(SceneObject* root) { state.RootGo.push_back(root); }

void LocalizationMgr::UnRegistRoot(SceneObject* root) {
  auto found = std::find_if(state.RootGo.begin(), state.RootGo.end(), [&](auto& known) { return known.Get() == root; });
  // Takes out one entry only: a screen that was registered twice must be unregistered twice.
  if (found != state.RootGo.end()) state.RootGo.erase(found);
}

// A text with a fault must not keep the others in the old language.
static void Refresh(LocalizedComponent& component) {
  try {
    component.Refresh();
  } catch (...) {
    console::CaughtException(component.Name());
  }
}
void LocalizationMgr::UpdateAll() {
  // A copy, because screens may open or close during the refresh.
  auto roots = state.RootGo;
  for (auto& root : roots)
    if (root)
      for (auto* component : root->GetComponentsInChildren<LocalizedComponent>(true)) Refresh(*component);
}

std::string LocalizationMgr::LanguageTypeToFlag(LanguageType type) {
  return Exists(type) ? kFlags[static_cast<int>(type)] : "";
}

LanguageType LocalizationMgr::FlagToLanguageType(const std::string& flag) {
  // The position found is the enum value, so "tw" at position 3 gives TW. An empty flag matches
  // the first entry and gives None, just like an unknown one.
  auto found = std::find(std::begin(kFlags), std::end(kFlags), flag);
  return found == std::end(kFlags) ? LanguageType::None : static_cast<LanguageType>(found - std::begin(kFlags));
}

static void DescribeLocalization() {
  using L = LocalizationMgr;
  DescribeEnum("LanguageType")
      .Constant("None", LanguageType::None)
      .Constant("CN", LanguageType::CN)
      .Constant("EN", LanguageType::EN)
      .Constant("TW", LanguageType::TW)
      .Constant("MAX_COUNT", LanguageType::MAX_COUNT);
  // Language is overloaded, and the cast picks the getter.
  Describe<L>("LocalizationMgr")
      .StaticProperty("Language", static_cast<LanguageType (*)()>(&L::Language))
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
static const engine::Description kLocalizationTypes(&DescribeLocalization);
