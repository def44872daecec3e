// What the tables keep as texts: rewards, check-in days, unlock levels, loading tips, materials and hat nodes.
#include <algorithm>

#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "core/Random.h"
#include "core/StringUtils.h"
#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Types.h"

namespace LuaSystem {

namespace {

using config::Rows;

// Text that ParseInt refuses throws here instead of becoming 0, unlike in UnlockLevel; `where`
// tells which row holds it.
int WholeNumber(const std::string& text, const std::string& where) {
  auto number = StringUtils::ParseInt(text);
  if (!number) throw std::invalid_argument(where + ": no whole number \"" + text + "\"");
  return *number;
}

struct LevelRange {
  int lowest, highest;
  Rows<RzLoadingTipsUnitCfg> tips;
};

// Each of these is filled on first use. If that fails halfway, the part that was read stays, and only the first caller
// gets the exception.
struct Caches {
  std::optional<std::vector<LevelRange>> loadingTips;
  std::optional<std::map<int, std::vector<std::shared_ptr<ConfigHelper::UnlockModule>>>> levelUnlockModules;
  std::optional<std::map<int, RewardItems>> rewardGroup;
  std::optional<std::vector<std::shared_ptr<SevenDayCheckInUnit>>> sevenDayCheckInUnits;
};
Caches caches;
// Not part of Caches: ForgetCaches leaves it alone, so new hat rows show up only after another
// InitHatHideShowInfo.
std::map<int, HatHideShowInfo> hatInfo;

// Gives a reference into `list`, so the list must hold at least one element and outlive the use of
// the result.
template <class T>
const T& Any(const std::vector<T>& list) {
  return list[static_cast<size_t>(Random::Range(0, static_cast<int>(list.size())))];
}

// Gives a copy of the value, or none for an unknown key. Where the value is a list of shared
// pointers, its elements are still the cached ones, so changing one changes it for later callers.
template <class Map>
auto FindIn(const Map& map, int key) -> std::optional<typename Map::mapped_type> {
  auto found = map.find(key);
  if (found == map.end()) return {};
  return found->second;
}

}  // namespace

// The next question reads the tables again. References from SevenDayCheckInUnits and pointers from
// RangeOf are dead after this.
void ConfigHelper::ForgetCaches() { caches = {}; }

// An unknown chapter gives an empty list, while a part that is no number throws. "101:102" gives
// 101 and 102.
std::vector<int> ConfigHelper::GetChapSectionList(int id) {
  auto chapter = config::FindRow(Tables().ChapterCfg.chaps, &RzChapterUnitCfg::chapId, id);
  std::vector<int> sections;
  if (!chapter) return sections;
  for (const std::string& part : StringUtils::Split(chapter->allSectionIdList, ':'))
    sections.push_back(WholeNumber(part, "sections of chapter " + std::to_string(id)));
  return sections;
}

// ---- rewards ----

std::shared_ptr<RzItemDescUnitCfg> RewardItem::Cfg() const {
  return config::FindRow(RzConfig::Instance().ItemDescCfg.itemDecs, &RzItemDescUnitCfg::itemId, ItemId);
}

std::string RewardItem::ToDescString() const {
  auto item = Cfg();
  if (!item) throw std::out_of_range("no item " + std::to_string(ItemId));
  return Format("{0} x{1}", item->itemName, Count);
}

RewardItems ConfigHelper::StringToRewardItems(const std::string& val) {
  std::string text = val;
  // With one separator left, ids stand at even places and counts at odd ones: "1001_5:1002_1"
  // becomes "1001_5_1002_1", which is 5 of item 1001 and 1 of item 1002.
  std::replace(text.begin(), text.end(), ':', '_');
  auto parts = StringUtils::Split(text, '_');
  if (parts.size() % 2 != 0) throw std::invalid_argument("reward text without a count: \"" + val + "\"");
  RewardItems items;
  for (size_t i = 0; i < parts.size(); i += 2)
    items.push_back(
        std::make_shared<RewardItem>(RewardItem{WholeNumber(parts[i], "reward"), WholeNumber(parts[i + 1], "reward")}));
  return items;
}

std::optional<RewardItems> ConfigHelper::GetRewardGroup(int groupId) {
  if (!caches.rewardGroup) {
    auto& groups = caches.rewardGroup.emplace();
    for (auto& row : Tables().RewardGroupCfg.rewardGroups)
      if (!groups.emplace(row->rewardId, StringToRewardItems(row->rewardList)).second)
        throw std::invalid_argument("reward group " + std::to_string(row->rewardId) + " exists twice");
  }
  return FindIn(*caches.rewardGroup, groupId);
}

// ---- seven-day check-in ----

std::shared_ptr<RewardItem> SevenDayCheckInUnit::GetItem(int day, int itemIndex) const {
  // Day 0, day 8 and item 0 throw, but an item past the end of that day's list gives null. Day 7,
  // item 1 is Rewards[6][0].
  if (day < 1 || day > static_cast<int>(Rewards.size()) || itemIndex < 1)
    throw std::out_of_range("check-in days and their rewards count from 1, and there are seven days");
  const RewardItems& items = Rewards[static_cast<size_t>(day - 1)];
  return itemIndex <= static_cast<int>(items.size()) ? items[static_cast<size_t>(itemIndex - 1)] : nullptr;
}

std::string SevenDayCheckInUnit::FormatDateString(const std::string& strFormat) const {
  using engine::ValueTraits;
  const engine::Value dates[] = {ValueTraits<DateTime>::To(StartDate), ValueTraits<DateTime>::To(EndDate)};
  return FormatText(strFormat, dates);
}

std::vector<std::shared_ptr<SevenDayCheckInUnit>>& ConfigHelper::SevenDayCheckInUnits() {
  if (!caches.sevenDayCheckInUnits) {
    auto& units = caches.sevenDayCheckInUnits.emplace();
    for (auto& row : Tables().SevenDayCheckInCfg.units) {
      auto unit = std::make_shared<SevenDayCheckInUnit>();
      unit->StartDate = DateTime(row->startYear, row->startMonth, row->startDay);
      // The end day itself still counts, up to its last second.
      unit->EndDate = DateTime(row->endYear, row->endMonth, row->endDay, 23, 59, 59);
      // Adds exactly seven lists in day order; GetItem relies on day n standing at place n - 1.
      for (auto reward : {&row->day1Reward, &row->day2Reward, &row->day3Reward, &row->day4Reward, &row->day5Reward,
                          &row->day6Reward, &row->day7Reward})
        unit->Rewards.push_back(StringToRewardItems(*reward));
      units.push_back(std::move(unit));
    }
  }
  return *caches.sevenDayCheckInUnits;
}

// Where units overlap, the first in the table wins; outside them all the result is null.
std::shared_ptr<SevenDayCheckInUnit> ConfigHelper::GetCurrSevenDayCheckInUnit() {
  DateTime now = DateTime::Now();
  for (auto& unit : SevenDayCheckInUnits())
    if (unit->StartDate <= now && now <= unit->EndDate) return unit;
  return nullptr;
}

// ---- menu modules ----

// The level in a text "kind_level:..."; 0 when it is not a number.
static int UnlockLevel(const RzModuleUnlockUnitCfg& row) {
  // Only the text before the first ":" counts; without a colon, find gives npos and the whole text
  // is taken. "1_12:2_5" is cut to "1_12", whose second part gives level 12.
  auto parts = StringUtils::Split(row._unlockRequire.substr(0, row._unlockRequire.find(':')), '_');
  if (parts.size() < 2)
    throw std::invalid_argument("module " + std::to_string(row.id) + ": no unlock level in \"" + row._unlockRequire +
                                "\"");
  return StringUtils::ParseInt(parts[1]).value_or(0);
}

static const RzModuleUnlockUnitCfg& ModuleAt(int moduleID) {
  auto row = RzConfig::Instance().ModuleUnlockCfg.GetRzModuleUnlockUnitCfg(moduleID);
  if (!row) throw std::out_of_range("no menu module " + std::to_string(moduleID));
  return *row;
}

// Gives the modules that open at exactly this level: one for level 5 is not in the answer for 6.
// Modules whose level is no number stand under 0.
std::optional<std::vector<std::shared_ptr<ConfigHelper::UnlockModule>>> ConfigHelper::GetUnlockModuleByLevel(
    int level) {
  if (!caches.levelUnlockModules) {
    auto& modules = caches.levelUnlockModules.emplace();
    for (auto& row : Tables().ModuleUnlockCfg.module_unlock_list)
      modules[UnlockLevel(*row)].push_back(std::make_shared<UnlockModule>(UnlockModule{row->id, row->_desc}));
  }
  return FindIn(*caches.levelUnlockModules, level);
}

int ConfigHelper::GetModuleUnlockLevel(int moduleID) { return UnlockLevel(ModuleAt(moduleID)); }
bool ConfigHelper::IsModuleInitHide(int moduleID) { return ModuleAt(moduleID)._initHide == 1; }
bool ConfigHelper::NeedAddMaskImg(int moduleID) { return ModuleAt(moduleID)._maskHasImg == 1; }

// ---- loading tips ----

static void ReadLevelRanges(std::vector<LevelRange>& ranges) {
  for (auto& row : RzConfig::Instance().LoadingTipsCfg.loading_tips) {
    std::string where = "loading tip " + std::to_string(row->id);
    auto parts = StringUtils::Split(row->_levelRange, '_');
    if (parts.size() < 2) throw std::invalid_argument(where + ": no level range \"" + row->_levelRange + "\"");
    int lowest = WholeNumber(parts[0], where), highest = WholeNumber(parts[1], where);
    // Rows with equal bounds share one entry: "1_10", "11_20", "1_10" give two ranges, the first
    // with two tips. New ranges go to the end, which keeps the table order that RangeOf needs.
    auto range = std::find_if(ranges.begin(), ranges.end(), [&](const LevelRange& known) {
      return known.lowest == lowest && known.highest == highest;
    });
    // Inserting can move the elements, so `range` is taken anew from the result.
    if (range == ranges.end()) range = ranges.insert(ranges.end(), {lowest, highest, {}});
    // Each range gets its first tip as soon as it is made, so Any never meets an empty list here.
    range->tips.push_back(row);
  }
}

// Where level ranges overlap, the first one in the table counts.
static const LevelRange* RangeOf(int level) {
  if (!caches.loadingTips) ReadLevelRanges(caches.loadingTips.emplace());
  for (const LevelRange& range : *caches.loadingTips)
    if (range.lowest <= level && level <= range.highest) return &range;
  return nullptr;
}

// Draws anew at each call, so two calls for the same level can give different tips.
std::shared_ptr<RzLoadingTipsUnitCfg> ConfigHelper::GetLoadCfgByLev(int lev) {
  const LevelRange* range = RangeOf(lev);
  return range ? Any(range->tips) : nullptr;
}

// The type is that of a tip drawn here, not of one given earlier by GetTipFromLevel or
// GetImgNameFromLev. 0 also stands for a level outside all ranges.
int ConfigHelper::GetTypeByLev(int lev) {
  auto row = GetLoadCfgByLev(lev);
  return row ? row->_typeId : 0;
}

std::optional<std::string> ConfigHelper::GetTipFromLevel(int level, int cntId) {
  const LevelRange* range = RangeOf(level);
  if (!range) return {};
  // `cntId` is a place among this range's tips, not in the whole table; a place that does not
  // exist leads to a random tip.
  auto row = config::RowAt(range->tips, cntId);
  // A tip may be the id of a text.
  const std::string& tip = (row ? row : Any(range->tips))->_cnt;
  return LocalizationMgr::GetTextById(tip).value_or(tip);
}

std::string ConfigHelper::GetRandomPicByCfg(const RzLoadingTipsUnitCfg& cfg) {
  return Any(StringUtils::Split(cfg._showImgs, ':'));
}

std::optional<std::string> ConfigHelper::GetImgNameFromLev(int lev) {
  auto row = GetLoadCfgByLev(lev);
  if (!row) return {};
  return GetRandomPicByCfg(*row);
}

// ---- materials: "object|material:object|material" ----

static std::optional<ConfigHelper::MaterialMap> ReadMaterials(const std::string& text) {
  ConfigHelper::MaterialMap map;
  for (const std::string& entry : StringUtils::Split(text, ':')) {
    auto parts = StringUtils::Split(entry, '|');
    // One entry without exactly two parts drops the whole map, with the entries already read:
    // "body|red:wheel" gives none.
    if (parts.size() != 2) return {};
    // The first material stays: "body|red:body|blue" maps body to red, and reading goes on after
    // the message.
    if (!map.emplace(parts[0], parts[1]).second) engine::console::Error("two materials for one object: " + text);
  }
  return map;
}

template <class Row>
static std::optional<ConfigHelper::MaterialMap> MaterialsOf(const std::shared_ptr<Row>& row, bool inGame) {
  if (!row) return {};
  return ReadMaterials(inGame ? row->_matReplace_ingame : row->_matReplace);
}

std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetKartSkinReplaceMat(int skinId, bool loadInGamePrefab) {
  return MaterialsOf(GetKartSkinCfgBySkinId(skinId), loadInGamePrefab);
}
std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetRoleSkinReplaceMat(int skinId, bool loadInGamePrefab) {
  return MaterialsOf(GetRoleSkinCfgBySkinId(skinId), loadInGamePrefab);
}
std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetHatReplaceMat(int hatId, bool loadInGamePrefab) {
  return MaterialsOf(GetOneHat(hatId), loadInGamePrefab);
}

// ---- hats: names of a driver's nodes, "|" between them; "0" and an empty text are no list ----

std::tuple<ConfigHelper::NodeNames, ConfigHelper::NodeNames> ConfigHelper::GetRoleHatCfg(int hat_id) {
  NodeNames hide, show;
  // There is no stop at the first match: a later row's list replaces an earlier one, while its "0"
  // or empty text leaves that one in place.
  for (auto& row : Tables().RoleHatCfg.role_hat_units) {
    if (row->hat_id != hat_id) continue;
    for (auto [names, text] : {std::pair(&hide, &row->nodes_to_hide), std::pair(&show, &row->nodes_to_show)})
      if (!text->empty() && *text != "0") *names = StringUtils::Split(StringUtils::Trim(*text), '|');
  }
  return {hide, show};
}

void ConfigHelper::InitHatHideShowInfo() {
  hatInfo.clear();
  for (auto& row : Tables().RoleHatCfg.role_hat_units) {
    if (row->hat_id == 0) continue;
    if (hatInfo.contains(row->hat_id)) {
      engine::console::Error("hat " + std::to_string(row->hat_id) + " is placed twice, row " + std::to_string(row->id));
      continue;
    }
    // Made even when both lists are none, so such a hat has empty sets, not a null answer.
    HatHideShowInfo& info = hatInfo[row->hat_id];
    auto [hide, show] = GetRoleHatCfg(row->hat_id);
    // The models' nodes are matched by the end of their names.
    for (const std::string& name : hide.value_or(std::vector<std::string>())) info.HideNode.insert("_" + name);
    for (const std::string& name : show.value_or(std::vector<std::string>())) info.ShowNode.insert("_" + name);
  }
}

// Null until InitHatHideShowInfo has run, and for hats without an entry. The pointer holds until
// the next run, which clears the map.
const HatHideShowInfo* ConfigHelper::GetHatHideShowInfo(int hatId) {
  auto found = hatInfo.find(hatId);
  return found == hatInfo.end() ? nullptr : &found->second;
}

}  // namespace LuaSystem
