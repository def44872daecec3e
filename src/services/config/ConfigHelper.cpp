/*
 * Finds rows in the configuration tables for the program and for scripts, and rates a kart with
 * its parts. Lookups by item id first go to the item's row, whose itemTypeId is the key into the
 * strength tables. A score starts from parameter rows added together, passes through a weight for
 * each value, and ends as one number that is compared with the floors of the levels. A static
 * object at the end offers these functions to scripts under fixed names.
 */
#include "config/ConfigHelper.h"

#include <algorithm>

#include "engine/Types.h"

namespace LuaSystem {

using config::FindRow;
using config::Rows;

template <class Row>
using RowRef = ConfigHelper::RowRef<Row>;

// ---- rows by a field of theirs ----

RowRef<RzDecoRoleSkinUnitCfg> ConfigHelper::GetRoleSkinCfgBySkinId(int skinId) {
  return FindRow(Tables().DecoRoleSkinCfg.deco_role_skins, &RzDecoRoleSkinUnitCfg::_skin_id, skinId);
}
RowRef<RzDecoKartSkinUnitCfg> ConfigHelper::GetKartSkinCfgBySkinId(int skinId) {
  return FindRow(Tables().DecoKartSkinCfg.deco_kart_skins, &RzDecoKartSkinUnitCfg::_skin_id, skinId);
}
RowRef<RzDecoRoleHatUnitCfg> ConfigHelper::GetOneHat(int id) {
  return FindRow(Tables().DecoRoleHatCfg.deco_role_hats, &RzDecoRoleHatUnitCfg::id, id);
}
RowRef<RzSectionUnitCfg> ConfigHelper::GetSectionCfg(int id) {
  return FindRow(Tables().SectionCfg.sections, &RzSectionUnitCfg::sectionId, id);
}
RowRef<RzTrackUnitCfg> ConfigHelper::GetTrackUnit(int trackId) {
  return FindRow(Tables().TrackCfg.tracks, &RzTrackUnitCfg::trackId, trackId);
}

template <class Row, class F>
static Rows<Row> Filter(const Rows<Row>& rows, F fits) {
  // The result keeps the order of the table and is empty when nothing fits. Entries are
  // dereferenced without a check, so a table must not hold an empty one.
  Rows<Row> found;
  std::copy_if(rows.begin(), rows.end(), std::back_inserter(found), [&](auto& row) { return fits(*row); });
  return found;
}

// Skin 0 means the driver's or kart's own look.
Rows<RzDecoRoleSkinUnitCfg> ConfigHelper::GetAllRoleSkinsCfg(int roleId) {
  return Filter(Tables().DecoRoleSkinCfg.deco_role_skins,
                [=](auto& row) { return row._role_id == roleId && row._skin_id != 0; });
}
Rows<RzDecoKartSkinUnitCfg> ConfigHelper::GetAllKartSkinsCfg(int kartId) {
  return Filter(Tables().DecoKartSkinCfg.deco_kart_skins,
                [=](auto& row) { return row._kart_id == kartId && row._skin_id != 0; });
}
Rows<StrengthDescUnitCfg> ConfigHelper::GetPosStrenDesData(int pos) {
  // Unlike the two skin lists above, this one leaves out no special row: the position alone
  // decides.
  return Filter(Tables().StrengthDescCfg.StrengthCfg, [=](auto& row) { return row.equipPositionType == pos; });
}

// ---- items ----

RowRef<RzKartUnitCfg> ConfigHelper::GetPropCfg(int paramId) { return Tables().ModelParamCfg.GetRzKartUnitCfg(paramId); }

static RzKartUnitCfg& Given(const RowRef<RzKartUnitCfg>& row) {
  // Scripts can pass an empty reference. It becomes an error with a message here and isn't
  // dereferenced.
  if (!row) throw std::invalid_argument("a parameter row is missing");
  return *row;
}
RowRef<RzKartUnitCfg> ConfigHelper::CopyToSrc(const RowRef<RzKartUnitCfg>& from, const RowRef<RzKartUnitCfg>& to) {
  // Both rows are checked before the copy begins. The comma then returns the target itself,
  // changed in place, so a script can pass the result straight on to AddToSrc.
  return Given(from).CopyTo(Given(to)), to;
}
RowRef<RzKartUnitCfg> ConfigHelper::AddToSrc(const RowRef<RzKartUnitCfg>& from, const RowRef<RzKartUnitCfg>& to) {
  // Changes the target in place as well. Adding the same row twice counts it twice.
  return Given(from).AddTo(Given(to)), to;
}

RowRef<RzKartUnitCfg> ConfigHelper::GetKartUnitCfg(int type, int typeId) {
  // A decoration has no parameters of its own, it names a row of ModelParamCfg. The result is
  // empty when either the decoration or that row can't be found.
  auto bonus = [](const auto& row) { return row ? GetPropCfg(row->_modelParamId) : nullptr; };
  RzConfig& tables = Tables();
  // The number comes unchecked from the caller. One that matches no case, like the types without
  // parameters such as Money, ends at the default and gives an empty reference.
  switch (static_cast<ItemType>(type)) {
    case ItemType::Role: return tables.CharParamCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Kart: return tables.KartCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Tyre: return tables.WheelParamCfg.GetRzKartUnitCfg(typeId);
    // Strength parts have a parameter table of their own and don't take the detour through
    // ModelParamCfg.
    case ItemType::Stren: return tables.StrengthDataCfg.GetRzKartUnitCfg(typeId);
    case ItemType::Aerial: return bonus(tables.DecoAerialCfg.GetRzDecoAerialUnitCfg(typeId));
    case ItemType::Paint: return bonus(tables.DecoPaintCfg.GetRzDecoPaintUnitCfg(typeId));
    case ItemType::Boost: return bonus(tables.DecoNitroCfg.GetRzDecoNitroUnitCfg(typeId));
    case ItemType::Tread: return bonus(tables.DecoTyreCfg.GetRzDecoTyreUnitCfg(typeId));
    case ItemType::Hat: return bonus(tables.DecoRoleHatCfg.GetRzDecoRoleHatUnitCfg(typeId));
    // For both kinds of skin typeId is the skin's id, which is matched against the field _skin_id.
    case ItemType::KSkin: return bonus(GetKartSkinCfgBySkinId(typeId));
    case ItemType::RSkin: return bonus(GetRoleSkinCfgBySkinId(typeId));
    default: return nullptr;
  }
}

int ConfigHelper::GetItemTypeId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  // 0 stands for an unknown item. GetPropertyId passes it on to the next lookup without a check of
  // its own.
  return item ? item->itemTypeId : 0;
}
RowRef<StrengthDescUnitCfg> ConfigHelper::GetStrenCfgByItemId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  // The id of an item and the id of its strength row are different numbers. itemTypeId links the
  // two.
  return item ? GetStrenCfgById(item->itemTypeId) : nullptr;
}
RowRef<StrengthPosUnitCfg> ConfigHelper::GetPosCfgByItemId(int id) {
  // Goes from the item to its strength row and from there to the position. If one link is missing,
  // the result is empty.
  auto strength = GetStrenCfgByItemId(id);
  return strength ? GetPosCfgByPos(strength->equipPositionType) : nullptr;
}
int ConfigHelper::GetPosByItemId(int id) {
  auto strength = GetStrenCfgByItemId(id);
  // 0 is returned for an unknown item and for one without a strength row, so a caller can't tell
  // the two apart.
  return strength ? strength->equipPositionType : 0;
}
int ConfigHelper::GetPropertyId(int itemId) {
  auto strength = GetStrenCfgById(GetItemTypeId(itemId));
  // The value for nothing found is -1 here, not 0 as in GetPosByItemId.
  return strength ? strength->property : -1;
}
RowRef<RzKartUnitCfg> ConfigHelper::GetKartDataByItemId(int id) {
  auto item = Tables().ItemDescCfg.GetRzItemDescUnitCfg(id);
  // Uses the same key as GetStrenCfgByItemId but another table: this one holds the parameters,
  // that one the description.
  return item ? Tables().StrengthDataCfg.GetRzKartUnitCfg(item->itemTypeId) : nullptr;
}
float ConfigHelper::GetValueByItemId(int id) {
  auto row = GetKartDataByItemId(id);
  // An item without parameters is worth 0, so values can be added up without a check.
  return row ? row->Sum() : 0;
}

// ---- power score ----

int ConfigHelper::CalPowerScore(int charId, int kartId, int wheelId) {
  // The sum gets a new row, so the rows of the tables stay as they are.
  auto sum = std::make_shared<RzKartUnitCfg>();
  RzConfig& tables = Tables();
  // A part without a row is left out, and the score is that of the remaining parts. With three
  // unknown ids the values come from an untouched new row.
  for (auto& row : {tables.KartCfg.GetRzKartUnitCfg(kartId), tables.WheelParamCfg.GetRzKartUnitCfg(wheelId),
                    tables.CharParamCfg.GetRzKartUnitCfg(charId)})
    if (row) row->AddTo(*sum);
  return CalPowerScore(sum);
}

int ConfigHelper::CalPowerScore(const RowRef<RzKartUnitCfg>& cfg) {
  // Here a missing row means a score of 0, while CopyToSrc and AddToSrc throw for one.
  if (!cfg) return 0;
  // The position in this list is the id of the weight: CalSensitiveValue is rated by row 0,
  // max_speed by row 1, and speed_mode_nitro_time by row 12. Moving or inserting a value gives
  // those after it the wrong weights unless the table changes too.
  const float values[] = {
      CalSensitiveValue(*cfg),
      cfg->max_speed,
      cfg->drift_nitro_speed,
      cfg->acc,
      cfg->suv,
      cfg->traction,
      cfg->first_boost_time,
      cfg->second_boost_time,
      cfg->first_drift_boost_angle,
      cfg->second_drift_boost_angle,
      cfg->speed_mode_accum_blue,
      cfg->speed_mode_accum_red,
      cfg->speed_mode_nitro_time,
  };
  float sum = 0;
  for (int i = 0; i < static_cast<int>(std::size(values)); ++i) {
    float value = values[i];
    // A value without a weight row enters the sum as it is, neither scaled nor weighted.
    if (auto weight = Tables().ScoreWeightCfg.GetScoreWeightUnitCfg(i)) {
      float range = weight->max_value - weight->min_value;
      // Turns the value into a percentage of its range and weights it. With a range from 100 to
      // 200 and weight 2, the value 150 gives 50 percent and adds 100. Nothing is clamped: 250
      // adds 300, and 50 takes 100 away. An empty range gives 0, which avoids a division by zero.
      value = range == 0 ? 0 : weight->weight * ((value - weight->min_value) / range * 100);
    }
    sum += value;
  }
  // Truncated, and limited to the range of int. 15 is the game's divisor; it is not the number of values.
  return engine::Value(sum / 15).To<int>();
}

float ConfigHelper::CalSensitiveValue(const RzKartUnitCfg& cfg) {
  const RzWorldGlobalCfg& world = Tables().WorldGlobalCfg;
  // The inner drift angle counts twice and the outer one against it. With angles of 30 and 20,
  // slide_angle 10, max_speed_angle 5 and coefficients 1 and 2, the result is (60 - 20) * 1 + (10
  // + 5) * 2 = 70.
  return (2 * cfg.drift_inner_angle - cfg.drift_outer_angle) * world.sensitive_coefficient1 +
         (cfg.slide_angle + cfg.max_speed_angle) * world.sensitive_coefficient2;
}

PowerLevel ConfigHelper::CalPowerLevelByScore(int score) {
  const RzScoreSectionCfg& s = Tables().ScoreSectionCfg;
  // The floors stand in the order of PowerLevel, beginning with the level above B, so the floor at
  // index i belongs to level i + 1.
  const int floors[] = {s.b_plus_floor, s.a_minus_floor, s.a_floor,        s.a_plus_floor, s.s_minus_floor,
                        s.s_floor,      s.s_plus_floor,  s.ss_minus_floor, s.ss_floor,     s.ss_plus_floor};
  // Searches from the top, so the highest floor that is reached decides. With floors of 100, 200,
  // 300 and 400 at the start and higher ones after them, a score of 350 stops at index 2 and gives
  // level 3, which is A. A score equal to a floor reaches it.
  for (int level = static_cast<int>(std::size(floors)); level > 0; --level)
    if (score >= floors[level - 1]) return static_cast<PowerLevel>(level);
  // B has no floor of its own. It takes whatever lies below b_plus_floor, negative scores
  // included.
  return PowerLevel::B;
}

// ---- what scripts see ----

template <class E, size_t count>
static void DescribeNames(const char* name, const char* const (&constants)[count]) {
  engine::DescribeEnum description(name);
  // The position in the list becomes the value of the constant. The names must therefore follow
  // the enum from 0 without a gap, and a new constant in the middle of the enum needs its name at
  // the same place here.
  for (size_t i = 0; i < count; ++i) description.Constant(constants[i], static_cast<E>(i));
}

static void DescribeRecords() {
  using engine::Describe;
  // The texts are the names that scripts use. They are separate from the C++ names, so a member
  // can be renamed in C++ without breaking scripts as long as its text stays.
  Describe<RewardItem>("LuaSystem.RewardItem")
      .Field("ItemId", &RewardItem::ItemId)
      .Field("Count", &RewardItem::Count)
      .Property("Cfg", &RewardItem::Cfg)
      .Operation("ToDescString", &RewardItem::ToDescString);
  Describe<SevenDayCheckInUnit>("LuaSystem.SevenDayCheckInUnit")
      .Field("StartDate", &SevenDayCheckInUnit::StartDate)
      .Field("EndDate", &SevenDayCheckInUnit::EndDate)
      .Field("Rewards", &SevenDayCheckInUnit::Rewards)
      .Operation("GetItem", &SevenDayCheckInUnit::GetItem)
      .Operation("FormatDateString", &SevenDayCheckInUnit::FormatDateString);
  Describe<ConfigHelper::UnlockModule>("LuaSystem.ConfigHelper.UnlockModule")
      .Field("moduleID", &ConfigHelper::UnlockModule::moduleID)
      .Field("moduleDesc", &ConfigHelper::UnlockModule::moduleDesc);
  // Scripts never look into these two, they only pass them on.
  Describe<HatHideShowInfo>("HatHideShowInfo");
  Describe<RzLoadingTipsUnitCfg>("RzLoadingTipsUnitCfg");
  // GetKartUnitCfg takes these constants as plain numbers, so a wrong order here would make
  // scripts ask for the wrong kind of part.
  DescribeNames<ItemType>("ItemType", {"Normal", "Role", "Kart", "Tyre", "Stren", "Money", "Exp", "Aerial", "Paint",
                                       "Boost", "Tread", "Hat", "KSkin", "RSkin", "Packed"});
  // These eleven names cover the ten floors of CalPowerLevelByScore and B below them.
  DescribeNames<PowerLevel>(
      "PowerLevel", {"B", "B_Plus", "A_Minus", "A", "A_Plus", "S_Minus", "S", "S_Plus", "SS_Minus", "SS", "SS_Plus"});
}

static void DescribeConfigHelper() {
  DescribeRecords();
  using H = ConfigHelper;
  using Kart = std::shared_ptr<RzKartUnitCfg>;
  // CalPowerScore is registered twice under one name, for three ids and for a finished row. The
  // casts are needed because the bare name of an overloaded function doesn't say which one is
  // meant. A function that is missing from this list can't be reached through this description.
  engine::Describe<H>("LuaSystem.ConfigHelper")
      .Static("GetRoleSkinCfgBySkinId", &H::GetRoleSkinCfgBySkinId)
      .Static("GetKartSkinCfgBySkinId", &H::GetKartSkinCfgBySkinId)
      .Static("GetOneHat", &H::GetOneHat)
      .Static("GetSectionCfg", &H::GetSectionCfg)
      .Static("GetTrackUnit", &H::GetTrackUnit)
      .Static("GetTrackById", &H::GetTrackById)
      .Static("GetAllRoleSkinsCfg", &H::GetAllRoleSkinsCfg)
      .Static("GetAllKartSkinsCfg", &H::GetAllKartSkinsCfg)
      .Static("GetPosStrenDesData", &H::GetPosStrenDesData)
      .Static("GetChapSectionList", &H::GetChapSectionList)
      .Static("GetOneChapCfg", &H::GetOneChapCfg)
      .Static("GetSectionById", &H::GetSectionById)
      .Static("GetLicenceExamById", &H::GetLicenceExamById)
      .Static("GetPlayerLevData", &H::GetPlayerLevData)
      .Static("GetDetailRzBodyCfg", &H::GetDetailRzBodyCfg)
      .Static("GetEquipPlan", &H::GetEquipPlan)
      .Static("GetOneAerial", &H::GetOneAerial)
      .Static("GetPosCfgByPos", &H::GetPosCfgByPos)
      .Static("GetStrenCfgById", &H::GetStrenCfgById)
      .Static("GetAllChapCfg", &H::GetAllChapCfg)
      .Static("GetAllTrack", &H::GetAllTrack)
      .Static("GetAllTrackUnit", &H::GetAllTrackUnit)
      .Static("GetHatData", &H::GetHatData)
      .Static("GetKartBodyCfgs", &H::GetKartBodyCfgs)
      .Static("GetKartRoleCfgs", &H::GetKartRoleCfgs)
      .Static("GetKartWheelCfgs", &H::GetKartWheelCfgs)
      .Static("GetAllPlans", &H::GetAllPlans)
      .Static("GetAerialData", &H::GetAerialData)
      .Static("GetAllStrenPosData", &H::GetAllStrenPosData)
      .Static("GetAllStrenDescData", &H::GetAllStrenDescData)
      .Static("GetKartSkinReplaceMat", &H::GetKartSkinReplaceMat)
      .Static("GetRoleSkinReplaceMat", &H::GetRoleSkinReplaceMat)
      .Static("GetHatReplaceMat", &H::GetHatReplaceMat)
      .Static("GetKartUnitCfg", &H::GetKartUnitCfg)
      .Static("GetPropCfg", &H::GetPropCfg)
      .Static("NewRzUnit", &H::NewRzUnit)
      .Static("CopyToSrc", &H::CopyToSrc)
      .Static("AddToSrc", &H::AddToSrc)
      .Static("GetItemTypeId", &H::GetItemTypeId)
      .Static("GetStrenCfgByItemId", &H::GetStrenCfgByItemId)
      .Static("GetPosCfgByItemId", &H::GetPosCfgByItemId)
      .Static("GetPosByItemId", &H::GetPosByItemId)
      .Static("GetPropertyId", &H::GetPropertyId)
      .Static("GetKartDataByItemId", &H::GetKartDataByItemId)
      .Static("GetValueByItemId", &H::GetValueByItemId)
      .Static("CalPowerScore", static_cast<int (*)(int, int, int)>(&H::CalPowerScore))
      .Static("CalPowerScore", static_cast<int (*)(const Kart&)>(&H::CalPowerScore))
      .Static("CalSensitiveValue", &H::CalSensitiveValue)
      .Static("CalPowerLevelByScore", &H::CalPowerLevelByScore)
      .Static("CalPowerLevel", &H::CalPowerLevel)
      .Static("StringToRewardItems", &H::StringToRewardItems)
      .Static("GetRewardGroup", &H::GetRewardGroup)
      .StaticProperty("SevenDayCheckInUnits", &H::SevenDayCheckInUnits)
      .Static("GetCurrSevenDayCheckInUnit", &H::GetCurrSevenDayCheckInUnit)
      .Static("GetUnlockModuleByLevel", &H::GetUnlockModuleByLevel)
      .Static("GetModuleUnlockLevel", &H::GetModuleUnlockLevel)
      .Static("IsModuleInitHide", &H::IsModuleInitHide)
      .Static("NeedAddMaskImg", &H::NeedAddMaskImg)
      .Static("GetLoadCfgByLev", &H::GetLoadCfgByLev)
      .Static("GetTypeByLev", &H::GetTypeByLev)
      .Static("GetTipFromLevel", &H::GetTipFromLevel)
      .Static("GetRandomPicByCfg", &H::GetRandomPicByCfg)
      .Static("GetImgNameFromLev", &H::GetImgNameFromLev)
      .Static("GetRandomImgFromLev", &H::GetRandomImgFromLev)
      .Static("GetLoadingCfgById", &H::GetLoadingCfgById)
      .Static("InitHatHideShowInfo", &H::InitHatHideShowInfo)
      .Static("GetHatHideShowInfo", &H::GetHatHideShowInfo)
      .Static("GetRoleHatCfg", &H::GetRoleHatCfg);
}
// Nothing refers to this object by name. Its construction at program start passes the function on,
// so it must stay although it looks unused.
static const engine::Description kConfigHelperTypes(&DescribeConfigHelper);

}  // namespace LuaSystem
