/*
 * Answers the game's questions about its configuration tables and offers the answers to scripts.
 * Most functions are look-ups that go to the tables on each call and report a missing row as null,
 * zero or an empty result. Data that needs parsing or grouping is built once into a shared cache
 * and kept until ForgetCaches. The hat node lists are separate: InitHatHideShowInfo has to fill
 * them before GetHatHideShowInfo can find anything. Texts that should hold numbers but don't
 * mostly end in an exception.
 */
#include "config/ConfigHelper.h"

#include <algorithm>
#include <cmath>

#include "core/Log.h"
#include "core/Random.h"
#include "core/StringUtils.h"
#include "engine/Types.h"

namespace LuaSystem {

namespace {

using config::Rows;

RzConfig& Tables() { return RzConfig::Instance(); }

// Scans the rows in table order and returns the first whose field equals id, or null. The result
// shares the row with the table, so a change made through it is seen by everyone. No row pointer
// in the list may be null.
template <class Row, class Id>
std::shared_ptr<Row> FindBy(const Rows<Row>& rows, Id Row::*field, int id) {
  for (auto& row : rows)
    if (row.get()->*field == id) return row;
  return nullptr;
}

// Copies the pointers and not the rows, and keeps the table order.
template <class Row, class F>
Rows<Row> Filter(const Rows<Row>& rows, F fits) {
  Rows<Row> found;
  std::copy_if(rows.begin(), rows.end(), std::back_inserter(found), [&](auto& row) { return fits(*row); });
  return found;
}

// The parameter what goes into the exception text to tell which kind of table text was malformed.
int WholeNumber(const std::string& text, const char* what) {
  auto number = StringUtils::ParseInt(text);
  if (!number) throw std::invalid_argument(std::string(what) + ": no whole number \"" + text + "\"");
  return *number;
}

// "object|material:object|material"; anything else replaces nothing.
std::optional<ConfigHelper::MaterialMap> ReadMaterials(const std::string& text) {
  ConfigHelper::MaterialMap map;
  // "body|red:wheel|black" gives two entries, body to red and wheel to black.
  for (const std::string& entry : StringUtils::Split(text, ':')) {
    auto parts = StringUtils::Split(entry, '|');
    // One malformed entry discards the whole text, including the pairs already read.
    if (parts.size() != 2) return {};
    // A repeated object is only logged; emplace keeps the first material.
    if (!map.emplace(parts[0], parts[1]).second) Log::LogError("material text names {0} twice: {1}", parts[0], text);
  }
  return map;
}
template <class Row>
std::optional<ConfigHelper::MaterialMap> MaterialsOf(const std::shared_ptr<Row>& row, bool inGame) {
  // A missing row and an unreadable text give the same empty result, so callers can't tell them
  // apart.
  if (!row) return {};
  return ReadMaterials(inGame ? row->_matReplace_ingame : row->_matReplace);
}

// Names of model nodes, "|" between them; "0" and an empty text are none.
std::vector<std::string> NodeNames(const std::string& text) {
  // Without this check "0" would come back as a node of that name.
  if (text.empty() || text == "0") return {};
  return StringUtils::Split(StringUtils::Trim(text), '|');
}

// Both bounds belong to the range. All tips with exactly the same two bounds share one entry.
struct LevelRange {
  int lowest, highest;
  Rows<RzLoadingTipsUnitCfg> tips;
};

// What is derived from the tables, each made at its first use.
struct Caches {
  // An optional tells "not built yet" from "built and empty", so a table without rows isn't worked
  // through again on every call.
  std::optional<std::vector<LevelRange>> loadingTips;
  std::optional<std::map<int, std::vector<std::shared_ptr<ConfigHelper::UnlockModule>>>> levelUnlockModules;
  std::optional<std::map<int, RewardItems>> rewardGroup;
  std::optional<std::vector<std::shared_ptr<SevenDayCheckInUnit>>> sevenDayCheckInUnits;
};
// Some functions hand out pointers and references into these containers, which hold only until
// ForgetCaches replaces them.
Caches caches;
// Filled by InitHatHideShowInfo alone and not touched by ForgetCaches.
std::map<int, HatHideShowInfo> hatInfo;

// The list must not be empty, since there is no element to return then. The result refers into the
// list, so the list has to outlive it.
template <class T>
const T& Any(const std::vector<T>& list) {
  return list[static_cast<size_t>(Random::Range(0, static_cast<int>(list.size())))];
}

// Finds the tips for a level, or null if no range covers it. For the text "1_10" the levels 1 and
// 10 both fit. Where ranges overlap, the one whose first tip stands earlier in the table wins.
const LevelRange* RangeOf(int level) {
  if (!caches.loadingTips) {
    // Built in a local and moved to the cache at the end: if a row throws, the cache stays unset
    // and the next call starts afresh instead of using half a list.
    std::vector<LevelRange> ranges;
    for (auto& row : Tables().LoadingTipsCfg.loading_tips) {
      auto parts = StringUtils::Split(row->_levelRange, '_');
      if (parts.size() < 2) throw std::invalid_argument("loading tip " + std::to_string(row->id) + ": no level range \"" + row->_levelRange + "\"");
      int lowest = WholeNumber(parts[0], "loading tip"), highest = WholeNumber(parts[1], "loading tip");
      // Ranges are joined only if both bounds are equal; "1_10" and "1_20" stay apart.
      auto known = std::find_if(ranges.begin(), ranges.end(), [&](auto& range) { return range.lowest == lowest && range.highest == highest; });
      if (known == ranges.end()) known = ranges.insert(ranges.end(), {lowest, highest, {}});
      known->tips.push_back(row);
    }
    caches.loadingTips = std::move(ranges);
  }
  for (const LevelRange& range : *caches.loadingTips)
    if (range.lowest <= level && level <= range.highest) return &range;
  return nullptr;
}

// "kind_level:..." holds the level of the first requirement.
std::string UnlockLevelText(const RzModuleUnlockUnitCfg& row) {
  // "2_15:3_4" is cut to "2_15" and yields "15". Without a colon find returns npos and substr
  // keeps the whole text.
  auto parts = StringUtils::Split(row._unlockRequire.substr(0, row._unlockRequire.find(':')), '_');
  if (parts.size() < 2) throw std::invalid_argument("module " + std::to_string(row.id) + ": no unlock level in \"" + row._unlockRequire + "\"");
  return parts[1];
}

// Throws for an unknown module, so the callers can use the row without a check.
const RzModuleUnlockUnitCfg& ModuleAt(int moduleID) {
  auto row = Tables().ModuleUnlockCfg.GetRzModuleUnlockUnitCfg(moduleID);
  if (!row) throw std::out_of_range("no menu module " + std::to_string(moduleID));
  return *row;
}

}  // namespace

// ---- rewards and check-in ----

std::shared_ptr<RzItemDescUnitCfg> RewardItem::Cfg() const { return FindBy(Tables().ItemDescCfg.itemDecs, &RzItemDescUnitCfg::itemId, ItemId); }
// Gives texts such as "Coin x3". Cfg searches the item table on each call, hence the local; an
// item that isn't in the table throws.
std::string RewardItem::ToDescString() const {
  auto item = Cfg();
  if (!item) throw std::out_of_range("no item " + std::to_string(ItemId));
  return Format("{0} x{1}", item->itemName, Count);
}

// Day and index both count from 1. With three rewards on day 2, index 3 gives the last one and
// index 4 gives null. Day 0 turns into a huge unsigned index, which at() rejects with an
// exception, as it does a day past the end.
std::shared_ptr<RewardItem> SevenDayCheckInUnit::GetItem(int day, int itemIndex) const {
  const RewardItems& items = Rewards.at(static_cast<size_t>(day - 1));
  if (itemIndex < 1) throw std::out_of_range("rewards count from 1");
  return itemIndex <= static_cast<int>(items.size()) ? items[static_cast<size_t>(itemIndex - 1)] : nullptr;
}
// In the format text {0} stands for the start date and {1} for the end date.
std::string SevenDayCheckInUnit::FormatDateString(const std::string& strFormat) const {
  using engine::ValueTraits;
  const engine::Value dates[] = {ValueTraits<DateTime>::To(StartDate), ValueTraits<DateTime>::To(EndDate)};
  return FormatText(strFormat, dates);
}

// Both separators are treated alike: "101_5:102_10" becomes 101, 5, 102, 10 and then two rewards,
// 5 of item 101 and 10 of item 102. An odd number of parts or a part that is no whole number
// throws. The untouched val is kept for the message.
RewardItems ConfigHelper::StringToRewardItems(const std::string& val) {
  std::string text = val;
  std::replace(text.begin(), text.end(), ':', '_');
  auto parts = StringUtils::Split(text, '_');
  if (parts.size() % 2 != 0) throw std::invalid_argument("reward text without a count: \"" + val + "\"");
  RewardItems items;
  for (size_t i = 0; i < parts.size(); i += 2)
    items.push_back(std::make_shared<RewardItem>(RewardItem{WholeNumber(parts[i], "reward"), WholeNumber(parts[i + 1], "reward")}));
  return items;
}

// The first call parses all groups, so one malformed or repeated row makes the request for any
// group throw. The pointer leads into the cache and is null for an unknown group.
const RewardItems* ConfigHelper::GetRewardGroup(int groupId) {
  if (!caches.rewardGroup) {
    std::map<int, RewardItems> groups;
    for (auto& row : Tables().RewardGroupCfg.rewardGroups)
      if (!groups.emplace(row->rewardId, StringToRewardItems(row->rewardList)).second)
        throw std::invalid_argument("reward group " + std::to_string(row->rewardId) + " exists twice");
    caches.rewardGroup = std::move(groups);
  }
  auto found = caches.rewardGroup->find(groupId);
  return found == caches.rewardGroup->end() ? nullptr : &found->second;
}

// Returns the cached list itself and not a copy, so changes made by a caller remain until
// ForgetCaches.
std::vector<std::shared_ptr<SevenDayCheckInUnit>>& ConfigHelper::SevenDayCheckInUnits() {
  if (!caches.sevenDayCheckInUnits) {
    std::vector<std::shared_ptr<SevenDayCheckInUnit>> units;
    for (auto& row : Tables().SevenDayCheckInCfg.units) {
      auto unit = std::make_shared<SevenDayCheckInUnit>();
      unit->StartDate = DateTime(row->startYear, row->startMonth, row->startDay);
      // The end date reaches to the last second of its day, so that the whole day still counts in
      // GetCurrSevenDayCheckInUnit.
      unit->EndDate = DateTime(row->endYear, row->endMonth, row->endDay, 23, 59, 59);
      // Pushed in day order, because GetItem finds a day by its place in Rewards.
      for (auto* reward : {&row->day1Reward, &row->day2Reward, &row->day3Reward, &row->day4Reward, &row->day5Reward, &row->day6Reward, &row->day7Reward})
        unit->Rewards.push_back(StringToRewardItems(*reward));
      units.push_back(std::move(unit));
    }
    caches.sevenDayCheckInUnits = std::move(units);
  }
  return *caches.sevenDayCheckInUnits;
}

// Both ends of a period count. If periods overlap, the earlier table row wins; between periods the
// result is null.
std::shared_ptr<SevenDayCheckInUnit> ConfigHelper::GetCurrSevenDayCheckInUnit() {
  DateTime now = DateTime::Now();
  for (auto& unit : SevenDayCheckInUnits())
    if (unit->StartDate <= now && now <= unit->EndDate) return unit;
  return nullptr;
}

// ---- plain look-ups ----

ConfigHelper::RowRef<RzDecoRoleSkinUnitCfg> ConfigHelper::GetRoleSkinCfgBySkinId(int skinId) {
  return FindBy(Tables().DecoRoleSkinCfg.deco_role_skins, &RzDecoRoleSkinUnitCfg::_skin_id, skinId);
}
ConfigHelper::RowRef<RzDecoKartSkinUnitCfg> ConfigHelper::GetKartSkinCfgBySkinId(int skinId) {
  return FindBy(Tables().DecoKartSkinCfg.deco_kart_skins, &RzDecoKartSkinUnitCfg::_skin_id, skinId);
}
ConfigHelper::RowRef<RzDecoRoleHatUnitCfg> ConfigHelper::GetOneHat(int id) {
  return FindBy(Tables().DecoRoleHatCfg.deco_role_hats, &RzDecoRoleHatUnitCfg::id, id);
}
ConfigHelper::RowRef<RzSectionUnitCfg> ConfigHelper::GetSectionCfg(int id) {
  return FindBy(Tables().SectionCfg.sections, &RzSectionUnitCfg::sectionId, id);
}
ConfigHelper::RowRef<RzTrackUnitCfg> ConfigHelper::GetTrackUnit(int trackId) {
  return FindBy(Tables().TrackCfg.tracks, &RzTrackUnitCfg::trackId, trackId);
}

Rows<RzDecoRoleSkinUnitCfg> ConfigHelper::GetAllRoleSkinsCfg(int roleId) {
  // Rows with skin id 0 are left out even if they belong to the role.
  return Filter(Tables().DecoRoleSkinCfg.deco_role_skins, [=](auto& row) { return row._role_id == roleId && row._skin_id != 0; });
}
Rows<RzDecoKartSkinUnitCfg> ConfigHelper::GetAllKartSkinsCfg(int kartId) {
  return Filter(Tables().DecoKartSkinCfg.deco_kart_skins, [=](auto& row) { return row._kart_id == kartId && row._skin_id != 0; });
}
Rows<StrengthDescUnitCfg> ConfigHelper::GetPosStrenDesData(int pos) {
  return Filter(Tables().StrengthDescCfg.StrengthCfg, [=](auto& row) { return row.equipPositionType == pos; });
}

// An unknown chapter gives an empty list, while a part of the list that is no whole number throws.
std::vector<int> ConfigHelper::GetChapSectionList(int id) {
  auto chapter = FindBy(Tables().ChapterCfg.chaps, &RzChapterUnitCfg::chapId, id);
  std::vector<int> sections;
  if (!chapter) return sections;
  for (const std::string& part : StringUtils::Split(chapter->allSectionIdList, ':')) sections.push_back(WholeNumber(part, "chapter"));
  return sections;
}

// The flag selects which of the row's two material texts is read, the one for in-game models or
// the other.
std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetKartSkinReplaceMat(int skinId, bool loadInGamePrefab) {
  return MaterialsOf(GetKartSkinCfgBySkinId(skinId), loadInGamePrefab);
}
std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetRoleSkinReplaceMat(int skinId, bool loadInGamePrefab) {
  return MaterialsOf(GetRoleSkinCfgBySkinId(skinId), loadInGamePrefab);
}
std::optional<ConfigHelper::MaterialMap> ConfigHelper::GetHatReplaceMat(int hatId, bool loadInGamePrefab) {
  return MaterialsOf(GetOneHat(hatId), loadInGamePrefab);
}

// ---- items ----

ConfigHelper::RowRef<RzKartUnitCfg> ConfigHelper::GetPropCfg(int paramId) { return Tables().ModelParamCfg.GetRzKartUnitCfg(paramId); }

// Finds the driving values behind an item. Roles, karts, tyres and strength parts have such a row
// in a table of their own. Decorations only name one: their row is looked up first, and its
// _modelParamId then leads to the shared parameter table. Types without driving values, such as
// Money, give null.
ConfigHelper::RowRef<RzKartUnitCfg> ConfigHelper::GetKartUnitCfg(int type, int typeId) {
  // Passes a missing decoration on as null instead of reading its parameter id.
  auto bonus = [](const auto& row) { return row ? GetPropCfg(row->_modelParamId) : nullptr; };
  RzConfig& tables = Tables();
  switch (static_cast<ItemType>(type)) {
    case ItemType::Role: return tables.CharParamCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Kart: return tables.KartCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Tyre: return tables.WheelParamCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Stren: return tables.StrengthDataCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Aerial: return bonus(tables.DecoAerialCfg.GetRzDecoAerialUnitCfg(typeId));
    case ItemType::Paint: return bonus(tables.DecoPaintCfg.GetRzDecoPaintUnitCfg(typeId));
    case ItemType::Boost: return bonus(tables.DecoNitroCfg.GetRzDecoNitroUnitCfg(typeId));
    case ItemType::Tread: return bonus(tables.DecoTyreCfg.GetRzDecoTyreUnitCfg(typeId));
    case ItemType::Hat: return bonus(tables.DecoRoleHatCfg.GetRzDecoRoleHatUnitCfg(typeId));
    // Skins are searched by skin id, unlike the decorations above, which go through their table's
    // own getter.
    case ItemType::KSkin: return bonus(GetKartSkinCfgBySkinId(typeId));
    case ItemType::RSkin: return bonus(GetRoleSkinCfgBySkinId(typeId));
    default: return nullptr;
  }
}

// Returns 0 for an unknown item, so a caller can't tell that from a type id of 0.
int ConfigHelper::GetItemTypeId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  return item ? item->itemTypeId : 0;
}
// Goes from the item to its itemTypeId, which is the key into the strength table. The position
// functions below build on this and pass a missing row on as null or 0.
ConfigHelper::RowRef<StrengthDescUnitCfg> ConfigHelper::GetStrenCfgByItemId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  return item ? Tables().StrengthDescCfg.GetStrengthDescUnitCfg(item->itemTypeId) : nullptr;
}
ConfigHelper::RowRef<StrengthPosUnitCfg> ConfigHelper::GetPosCfgByItemId(int id) {
  auto strength = GetStrenCfgByItemId(id);
  return strength ? Tables().StrengthPosCfg.GetStrengthPosUnitCfg(strength->equipPositionType) : nullptr;
}
int ConfigHelper::GetPosByItemId(int id) {
  auto strength = GetStrenCfgByItemId(id);
  return strength ? strength->equipPositionType : 0;
}
// -1 means that there is no strength row, which keeps a property of 0 distinct. An unknown item is
// looked up with type id 0, as GetItemTypeId returns that.
int ConfigHelper::GetPropertyId(int itemId) {
  auto strength = Tables().StrengthDescCfg.GetStrengthDescUnitCfg(GetItemTypeId(itemId));
  return strength ? strength->property : -1;
}
// Uses the same key as GetStrenCfgByItemId, but reads the table of driving values rather than that
// of descriptions.
ConfigHelper::RowRef<RzKartUnitCfg> ConfigHelper::GetKartDataByItemId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  return item ? Tables().StrengthDataCfg.GetRzKartUnitCfg(item->itemTypeId) : nullptr;
}

// Walks by pointer from mass to drift_tilt, both included. This depends on the order of the
// members in RzKartUnitCfg: a member of another type between the two would be read as a float, and
// a float placed after drift_tilt would be left out.
static float SumOfNumbers(const RzKartUnitCfg& row) {
  // All floats stand in one run, `mass` first.
  const float* first = &row.mass;
  float sum = 0;
  for (const float* number = first; number <= &row.drift_tilt; ++number) sum += *number;
  return sum;
}
float ConfigHelper::GetValueByItemId(int id) {
  auto row = GetKartDataByItemId(id);
  return row ? SumOfNumbers(*row) : 0;
}

// ---- power score ----

int ConfigHelper::CalPowerScore(int charId, int kartId, int wheelId) {
  // Starts from a fresh row, because AddTo writes to its argument and the table rows must stay as
  // they are. A part without a row adds nothing, so the score is then that of the remaining parts.
  auto sum = std::make_shared<RzKartUnitCfg>();
  RzConfig& tables = Tables();
  for (auto& row : {tables.KartCfg.GetRzKartUnitCfg(kartId), tables.WheelParamCfg.GetRzKartUnitCfg(wheelId), tables.CharParamCfg.GetRzKartUnitCfg(charId)})
    if (row) row->AddTo(*sum);
  return CalPowerScore(sum);
}

// Scales each value to a percentage of its configured range, weighs it and adds it up. With a
// range of 100 to 200 and weight 2, a value of 150 lies at 50 percent and adds 100. A total of
// 1000 gives 1000 / 15, truncated to 66.
int ConfigHelper::CalPowerScore(const RowRef<RzKartUnitCfg>& cfg) {
  if (!cfg) return 0;
  // The place in this array is the id of the weight row, so inserting or moving a value shifts the
  // weights of the ones after it.
  const float values[] = {CalSensitiveValue(*cfg),     cfg->max_speed,         cfg->drift_nitro_speed,
                          cfg->acc,                    cfg->suv,               cfg->traction,
                          cfg->first_boost_time,       cfg->second_boost_time, cfg->first_drift_boost_angle,
                          cfg->second_drift_boost_angle, cfg->speed_mode_accum_blue, cfg->speed_mode_accum_red,
                          cfg->speed_mode_nitro_time};
  float sum = 0;
  for (int i = 0; i < static_cast<int>(std::size(values)); ++i) {
    float value = values[i];
    // A value without a weight row goes into the sum unscaled.
    if (auto weight = Tables().ScoreWeightCfg.GetScoreWeightUnitCfg(i)) {
      float range = weight->max_value - weight->min_value;
      // Equal bounds would divide by zero, so such a value counts as 0. Values outside the range
      // aren't clamped and can give less than 0 or more than 100 percent.
      value = range == 0 ? 0 : weight->weight * ((value - weight->min_value) / range * 100);
    }
    sum += value;
  }
  return static_cast<int>(sum / 15);  // truncated; the divisor is not the number of values
}

// With inner angle 30, outer angle 20 and a first coefficient of 0.5, the first part is (60 - 20)
// * 0.5 = 20. The sum of the other two angles, times the second coefficient, is added to that.
float ConfigHelper::CalSensitiveValue(const RzKartUnitCfg& cfg) {
  const RzWorldGlobalCfg& world = Tables().WorldGlobalCfg;
  return (2 * cfg.drift_inner_angle - cfg.drift_outer_angle) * world.sensitive_coefficient1 +
         (cfg.slide_angle + cfg.max_speed_angle) * world.sensitive_coefficient2;
}

// Checks the floors from the highest down and takes the first one reached. A score that reaches
// a_floor but not a_plus_floor stops at level 3, which is A. B has no floor and takes all that is
// left.
PowerLevel ConfigHelper::CalPowerLevelByScore(int score) {
  const RzScoreSectionCfg& s = Tables().ScoreSectionCfg;
  // Must follow the order of PowerLevel, starting one above B, since the place plus one is cast to
  // the level. The floors are expected to rise.
  const int floors[] = {s.b_plus_floor, s.a_minus_floor, s.a_floor,       s.a_plus_floor, s.s_minus_floor,
                        s.s_floor,      s.s_plus_floor,  s.ss_minus_floor, s.ss_floor,     s.ss_plus_floor};
  for (int level = static_cast<int>(std::size(floors)); level > 0; --level)
    if (score >= floors[level - 1]) return static_cast<PowerLevel>(level);
  return PowerLevel::B;
}

// ---- unlocks and tips ----

const std::vector<std::shared_ptr<ConfigHelper::UnlockModule>>* ConfigHelper::GetUnlockModuleByLevel(int level) {
  // Groups the modules by the level of their first requirement, in table order. A level text that
  // is no number puts the module under level 0, while a requirement without a level part throws.
  if (!caches.levelUnlockModules) {
    std::map<int, std::vector<std::shared_ptr<UnlockModule>>> modules;
    for (auto& row : Tables().ModuleUnlockCfg.module_unlock_list)
      modules[StringUtils::ParseInt(UnlockLevelText(*row)).value_or(0)].push_back(std::make_shared<UnlockModule>(UnlockModule{row->id, row->_desc}));
    caches.levelUnlockModules = std::move(modules);
  }
  auto found = caches.levelUnlockModules->find(level);
  return found == caches.levelUnlockModules->end() ? nullptr : &found->second;
}
// Reads the level just as GetUnlockModuleByLevel does, so both agree on it. An unknown module
// throws here and in the two functions below.
int ConfigHelper::GetModuleUnlockLevel(int moduleID) { return StringUtils::ParseInt(UnlockLevelText(ModuleAt(moduleID))).value_or(0); }
bool ConfigHelper::IsModuleInitHide(int moduleID) { return ModuleAt(moduleID)._initHide == 1; }
bool ConfigHelper::NeedAddMaskImg(int moduleID) { return ModuleAt(moduleID)._maskHasImg == 1; }

// Draws anew on each call. GetTypeByLev and GetImgNameFromLev each draw for themselves, so their
// answers for one level may come from different tips.
ConfigHelper::RowRef<RzLoadingTipsUnitCfg> ConfigHelper::GetLoadCfgByLev(int lev) {
  const LevelRange* range = RangeOf(lev);
  return range ? Any(range->tips) : nullptr;
}
int ConfigHelper::GetTypeByLev(int lev) {
  auto row = GetLoadCfgByLev(lev);
  return row ? row->_typeId : 0;
}
// Takes the tip that RowAt finds for cntId within the range, and a random one if it finds none.
// The result is empty only if no range covers the level.
std::optional<std::string> ConfigHelper::GetTipFromLevel(int level, int cntId) {
  const LevelRange* range = RangeOf(level);
  if (!range) return {};
  auto row = config::RowAt(range->tips, cntId);
  return (row ? row : Any(range->tips))->_cnt;
}
// The split list is a temporary; returning by value copies the name before the list is gone.
std::string ConfigHelper::GetRandomPicByCfg(const RzLoadingTipsUnitCfg& cfg) { return Any(StringUtils::Split(cfg._showImgs, ':')); }
std::optional<std::string> ConfigHelper::GetImgNameFromLev(int lev) {
  auto row = GetLoadCfgByLev(lev);
  if (!row) return {};
  return GetRandomPicByCfg(*row);
}

// ---- hats ----

void ConfigHelper::InitHatHideShowInfo() {
  // Starts from nothing, so it can be called again after the tables have changed.
  hatInfo.clear();
  for (auto& row : Tables().RoleHatCfg.role_hat_units) {
    if (row->hat_id == 0) continue;
    // A second row for the same hat is logged but still used: if it lists only nodes to show, the
    // nodes to hide from the first row remain.
    auto [entry, isNew] = hatInfo.try_emplace(row->hat_id);
    if (!isNew) Log::LogError("hat {0} is placed twice, row {1}", row->hat_id, row->id);
    auto fill = [](std::set<std::string>& nodes, const std::string& text) {
      auto names = NodeNames(text);
      if (!names.empty()) nodes.clear();  // of several rows the last one with a list counts
      // "hair|ear" is stored as "_ear" and "_hair". The underscore is added only here;
      // GetRoleHatCfg returns the names as they stand in the table.
      for (const std::string& name : names) nodes.insert("_" + name);
    };
    fill(entry->second.HideNode, row->nodes_to_hide);
    fill(entry->second.ShowNode, row->nodes_to_show);
  }
}
// Null for an unknown hat, and for every hat before InitHatHideShowInfo has run.
const HatHideShowInfo* ConfigHelper::GetHatHideShowInfo(int hatId) {
  auto found = hatInfo.find(hatId);
  return found == hatInfo.end() ? nullptr : &found->second;
}
// Reads the table directly and so doesn't depend on InitHatHideShowInfo. The nodes to hide come
// first, then those to show. As there, a later row replaces a list only if its own isn't empty; an
// unknown hat gives two empty lists.
std::tuple<std::vector<std::string>, std::vector<std::string>> ConfigHelper::GetRoleHatCfg(int hat_id) {
  std::vector<std::string> hide, show;
  for (auto& row : Tables().RoleHatCfg.role_hat_units) {
    if (row->hat_id != hat_id) continue;
    if (auto names = NodeNames(row->nodes_to_hide); !names.empty()) hide = std::move(names);
    if (auto names = NodeNames(row->nodes_to_show); !names.empty()) show = std::move(names);
  }
  return {hide, show};
}

// Needed when the tables change, as the caches would otherwise keep the old content. Pointers and
// references obtained from them earlier are invalid afterwards.
void ConfigHelper::ForgetCaches() { caches = {}; }

// ---- what scripts see ----

static void DescribeRecords() {
  engine::Describe<RewardItem>("LuaSystem.RewardItem")
      .Field("ItemId", &RewardItem::ItemId)
      .Field("Count", &RewardItem::Count)
      .Property("Cfg", &RewardItem::Cfg)
      .Operation("ToDescString", &RewardItem::ToDescString);
  engine::Describe<SevenDayCheckInUnit>("LuaSystem.SevenDayCheckInUnit")
      .Field("StartDate", &SevenDayCheckInUnit::StartDate)
      .Field("EndDate", &SevenDayCheckInUnit::EndDate)
      .Field("Rewards", &SevenDayCheckInUnit::Rewards)
      .Operation("GetItem", &SevenDayCheckInUnit::GetItem)
      .Operation("FormatDateString", &SevenDayCheckInUnit::FormatDateString);
  engine::Describe<ConfigHelper::UnlockModule>("LuaSystem.ConfigHelper.UnlockModule")
      .Field("moduleID", &ConfigHelper::UnlockModule::moduleID)
      .Field("moduleDesc", &ConfigHelper::UnlockModule::moduleDesc);
  engine::Describe<HatHideShowInfo>("HatHideShowInfo");
  engine::Describe<RzLoadingTipsUnitCfg>("RzLoadingTipsUnitCfg");
  auto types = engine::DescribeEnum("ItemType");
  // The place in the array is the enum value given to scripts, Kart being 2, so the names must
  // keep the order of ItemType.
  const char* const names[] = {"Normal", "Role", "Kart", "Tyre", "Stren", "Money", "Exp", "Aerial", "Paint", "Boost", "Tread", "Hat", "KSkin", "RSkin", "Packed"};
  for (int i = 0; i < static_cast<int>(std::size(names)); ++i) types.Constant(names[i], static_cast<ItemType>(i));
  auto levels = engine::DescribeEnum("PowerLevel");
  // Likewise tied to PowerLevel: the 3 found by CalPowerLevelByScore has to be "A" here.
  const char* const grades[] = {"B", "B_Plus", "A_Minus", "A", "A_Plus", "S_Minus", "S", "S_Plus", "SS_Minus", "SS", "SS_Plus"};
  for (int i = 0; i < static_cast<int>(std::size(grades)); ++i) levels.Constant(grades[i], static_cast<PowerLevel>(i));
}

// Places in a list and whole lists need no function of their own beside the table's.
template <auto table, auto list>
static auto& Whole() {
  // Returns a reference to the table's own list and not a copy.
  return Tables().*table.*list;
}
template <auto table, auto list>
static auto At(int id) {
  // Compares no id field, unlike FindBy: the number is handed to RowAt as a place in the list.
  return config::RowAt(Tables().*table.*list, id);
}

void DescribeConfigHelper() {
  DescribeRecords();
  using H = ConfigHelper;
  using C = RzConfig;
  // Overloaded functions need a cast to pick one signature. Functions that return a pointer into a
  // cache are wrapped, so that scripts get a copy in an optional, or nothing for null.
  engine::Describe<H>("LuaSystem.ConfigHelper")
      .Static("GetRoleSkinCfgBySkinId", &H::GetRoleSkinCfgBySkinId)
      .Static("GetKartSkinCfgBySkinId", &H::GetKartSkinCfgBySkinId)
      .Static("GetOneHat", &H::GetOneHat)
      .Static("GetSectionCfg", &H::GetSectionCfg)
      .Static("GetTrackUnit", &H::GetTrackUnit)
      .Static("GetTrackById", &H::GetTrackById)
      .Static("GetAllRoleSkinsCfg", &H::GetAllRoleSkinsCfg)
      .Static("GetAllKartSkinsCfg", &H::GetAllKartSkinsCfg)
      .Static("GetChapSectionList", &H::GetChapSectionList)
      .Static("GetPosStrenDesData", &H::GetPosStrenDesData)
      .Static("GetOneChapCfg", &At<&C::ChapterCfg, &RzChapterCfg::chaps>)
      .Static("GetSectionById", &At<&C::SectionCfg, &RzSectionCfg::sections>)
      .Static("GetLicenceExamById", &At<&C::LicenceExamCfg, &RzLicenceExamCfg::licenceExam>)
      .Static("GetPlayerLevData", &At<&C::PlayerLevCfg, &RzPlayerLevCfg::playerLevs>)
      .Static("GetDetailRzBodyCfg", &At<&C::KartBodyCfg, &RzKartBodyCfg::kart_bodies>)
      .Static("GetEquipPlan", &At<&C::EquipPlanCfg, &RzEquipPlanCfg::equip_plans>)
      .Static("GetOneAerial", &At<&C::DecoAerialCfg, &RzDecoAerialCfg::deco_aerials>)
      .Static("GetPosCfgByPos", &At<&C::StrengthPosCfg, &RzStrengthPosCfg::StrengthPosCfg>)
      .Static("GetStrenCfgById", &At<&C::StrengthDescCfg, &RzStrengthDescCfg::StrengthCfg>)
      .Static("GetAllChapCfg", &Whole<&C::ChapterCfg, &RzChapterCfg::chaps>)
      .Static("GetAllTrack", &Whole<&C::TrackCfg, &RzTrackCfg::tracks>)
      .Static("GetAllTrackUnit", &Whole<&C::TrackCfg, &RzTrackCfg::tracks>)
      .Static("GetHatData", &Whole<&C::DecoRoleHatCfg, &RzDecoRoleHatCfg::deco_role_hats>)
      .Static("GetKartBodyCfgs", &Whole<&C::KartBodyCfg, &RzKartBodyCfg::kart_bodies>)
      .Static("GetKartRoleCfgs", &Whole<&C::KartRoleCfg, &RzKartRoleCfg::kart_roles>)
      .Static("GetKartWheelCfgs", &Whole<&C::KartWheelCfg, &RzKartWheelCfg::kart_wheels>)
      .Static("GetAllPlans", &Whole<&C::EquipPlanCfg, &RzEquipPlanCfg::equip_plans>)
      .Static("GetAerialData", &Whole<&C::DecoAerialCfg, &RzDecoAerialCfg::deco_aerials>)
      .Static("GetAllStrenPosData", &Whole<&C::StrengthPosCfg, &RzStrengthPosCfg::StrengthPosCfg>)
      .Static("GetAllStrenDescData", &Whole<&C::StrengthDescCfg, &RzStrengthDescCfg::StrengthCfg>)
      .Static("GetKartSkinReplaceMat", &H::GetKartSkinReplaceMat)
      .Static("GetRoleSkinReplaceMat", &H::GetRoleSkinReplaceMat)
      .Static("GetHatReplaceMat", &H::GetHatReplaceMat)
      .Static("GetKartUnitCfg", &H::GetKartUnitCfg)
      .Static("GetPropCfg", &H::GetPropCfg)
      .Static("NewRzUnit", +[] { return std::make_shared<RzKartUnitCfg>(); })
      .Static("CopyToSrc", +[](RzKartUnitCfg& from, std::shared_ptr<RzKartUnitCfg> to) { return from.CopyTo(*to), to; })
      .Static("AddToSrc", +[](RzKartUnitCfg& from, std::shared_ptr<RzKartUnitCfg> to) { return from.AddTo(*to), to; })
      .Static("GetItemTypeId", &H::GetItemTypeId)
      .Static("GetStrenCfgByItemId", &H::GetStrenCfgByItemId)
      .Static("GetPosCfgByItemId", &H::GetPosCfgByItemId)
      .Static("GetPosByItemId", &H::GetPosByItemId)
      .Static("GetPropertyId", &H::GetPropertyId)
      .Static("GetKartDataByItemId", &H::GetKartDataByItemId)
      .Static("GetValueByItemId", &H::GetValueByItemId)
      .Static("CalPowerScore", static_cast<int (*)(int, int, int)>(&H::CalPowerScore))
      .Static("CalPowerScore", static_cast<int (*)(const H::RowRef<RzKartUnitCfg>&)>(&H::CalPowerScore))
      .Static("CalSensitiveValue", &H::CalSensitiveValue)
      .Static("CalPowerLevelByScore", &H::CalPowerLevelByScore)
      .Static("CalPowerLevel", &H::CalPowerLevel)
      .Static("StringToRewardItems", &H::StringToRewardItems)
      .Static("GetRewardGroup", +[](int id) { return H::GetRewardGroup(id) ? std::optional(*H::GetRewardGroup(id)) : std::nullopt; })
      .StaticProperty("SevenDayCheckInUnits", &H::SevenDayCheckInUnits)
      .Static("GetCurrSevenDayCheckInUnit", &H::GetCurrSevenDayCheckInUnit)
      .Static("GetUnlockModuleByLevel",
              +[](int level) { return H::GetUnlockModuleByLevel(level) ? std::optional(*H::GetUnlockModuleByLevel(level)) : std::nullopt; })
      .Static("GetModuleUnlockLevel", &H::GetModuleUnlockLevel)
      .Static("IsModuleInitHide", &H::IsModuleInitHide)
      .Static("NeedAddMaskImg", &H::NeedAddMaskImg)
      .Static("GetLoadCfgByLev", &H::GetLoadCfgByLev)
      .Static("GetTypeByLev", &H::GetTypeByLev)
      .Static("GetTipFromLevel", &H::GetTipFromLevel)
      .Static("GetRandomPicByCfg", &H::GetRandomPicByCfg)
      .Static("GetImgNameFromLev", &H::GetImgNameFromLev)
      .Static("GetRandomImgFromLev", +[](int) { return std::string(); })
      .Static("GetLoadingCfgById", +[] {})
      .Static("InitHatHideShowInfo", &H::InitHatHideShowInfo)
      .Static("GetRoleHatCfg", &H::GetRoleHatCfg);
}

}  // namespace LuaSystem
