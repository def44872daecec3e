// Questions about the loaded tables, asked by the game and by scripts. Getters named ById, ByPos or with a plain index
// take a place in the list; the others search for a row's own id. Missing rows are none.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "config/RzConfig.h"
#include "core/DateTime.h"

enum class ItemType {
  Normal,
  Role,
  Kart,
  Tyre,
  Stren,
  Money,
  Exp,
  Aerial,
  Paint,
  Boost,
  Tread,
  Hat,
  KSkin,
  RSkin,
  Packed
};
enum class PowerLevel { B, B_Plus, A_Minus, A, A_Plus, S_Minus, S, S_Plus, SS_Minus, SS, SS_Plus };

struct HatHideShowInfo {
  std::set<std::string> HideNode, ShowNode;
};

namespace LuaSystem {

struct RewardItem {
  int ItemId = 0;
  int Count = 0;
  std::shared_ptr<RzItemDescUnitCfg> Cfg() const;
  std::string ToDescString() const;
};
using RewardItems = std::vector<std::shared_ptr<RewardItem>>;

struct SevenDayCheckInUnit {
  DateTime StartDate, EndDate;
  std::vector<RewardItems> Rewards;
  // Both count from 1.
  std::shared_ptr<RewardItem> GetItem(int day, int itemIndex) const;
  std::string FormatDateString(const std::string& strFormat) const;
};

class ConfigHelper {
 public:
  template <class Row>
  using RowRef = std::shared_ptr<Row>;
  using MaterialMap = std::map<std::string, std::string>;

  struct UnlockModule {
    int moduleID = 0;
    std::string moduleDesc;
  };

  // These search for the first row with this value in one of its fields.
  static RowRef<RzDecoRoleSkinUnitCfg> GetRoleSkinCfgBySkinId(int skinId);
  static RowRef<RzDecoKartSkinUnitCfg> GetKartSkinCfgBySkinId(int skinId);
  static RowRef<RzDecoRoleHatUnitCfg> GetOneHat(int id);
  static RowRef<RzSectionUnitCfg> GetSectionCfg(int id);
  static RowRef<RzTrackUnitCfg> GetTrackUnit(int trackId);
  static RowRef<RzTrackUnitCfg> GetTrackById(int id) { return GetTrackUnit(id); }

  // All matching rows, in a new list.
  static config::Rows<RzDecoRoleSkinUnitCfg> GetAllRoleSkinsCfg(int roleId);
  static config::Rows<RzDecoKartSkinUnitCfg> GetAllKartSkinsCfg(int kartId);
  static config::Rows<StrengthDescUnitCfg> GetPosStrenDesData(int pos);
  static std::vector<int> GetChapSectionList(int id);

  // `id` is the place in the list.
  static RowRef<RzChapterUnitCfg> GetOneChapCfg(int id) { return Tables().ChapterCfg.GetRzChapterUnitCfg(id); }
  static RowRef<RzSectionUnitCfg> GetSectionById(int id) { return Tables().SectionCfg.GetRzSectionUnitCfg(id); }
  static RowRef<RzSectionUnitCfg> GetLicenceExamById(int id) { return Tables().LicenceExamCfg.GetRzSectionUnitCfg(id); }
  static RowRef<RzPlayerLevUnitCfg> GetPlayerLevData(int idx) {
    return Tables().PlayerLevCfg.GetRzPlayerLevUnitCfg(idx);
  }
  static RowRef<RzKartBodyUnitCfg> GetDetailRzBodyCfg(int id) { return Tables().KartBodyCfg.GetRzKartBodyUnitCfg(id); }
  static RowRef<RzEquipPlanUnitCfg> GetEquipPlan(int idx) { return Tables().EquipPlanCfg.GetRzEquipPlanUnitCfg(idx); }
  static RowRef<RzDecoAerialUnitCfg> GetOneAerial(int idx) {
    return Tables().DecoAerialCfg.GetRzDecoAerialUnitCfg(idx);
  }
  static RowRef<StrengthPosUnitCfg> GetPosCfgByPos(int pos) {
    return Tables().StrengthPosCfg.GetStrengthPosUnitCfg(pos);
  }
  static RowRef<StrengthDescUnitCfg> GetStrenCfgById(int id) {
    return Tables().StrengthDescCfg.GetStrengthDescUnitCfg(id);
  }

  // The tables themselves: changes to these lists change the configuration until the next load.
  static config::Rows<RzChapterUnitCfg>& GetAllChapCfg() { return Tables().ChapterCfg.chaps; }
  static config::Rows<RzTrackUnitCfg>& GetAllTrack() { return Tables().TrackCfg.tracks; }
  static config::Rows<RzTrackUnitCfg>& GetAllTrackUnit() { return Tables().TrackCfg.tracks; }
  static config::Rows<RzDecoRoleHatUnitCfg>& GetHatData() { return Tables().DecoRoleHatCfg.deco_role_hats; }
  static config::Rows<RzKartBodyUnitCfg>& GetKartBodyCfgs() { return Tables().KartBodyCfg.kart_bodies; }
  static config::Rows<RzKartRoleUnitCfg>& GetKartRoleCfgs() { return Tables().KartRoleCfg.kart_roles; }
  static config::Rows<RzKartWheelUnitCfg>& GetKartWheelCfgs() { return Tables().KartWheelCfg.kart_wheels; }
  static config::Rows<RzEquipPlanUnitCfg>& GetAllPlans() { return Tables().EquipPlanCfg.equip_plans; }
  static config::Rows<RzDecoAerialUnitCfg>& GetAerialData() { return Tables().DecoAerialCfg.deco_aerials; }
  static config::Rows<StrengthPosUnitCfg>& GetAllStrenPosData() { return Tables().StrengthPosCfg.StrengthPosCfg; }
  static config::Rows<StrengthDescUnitCfg>& GetAllStrenDescData() { return Tables().StrengthDescCfg.StrengthCfg; }

  // The materials that replace those of a model's objects, by object name; none when nothing is replaced.
  static std::optional<MaterialMap> GetKartSkinReplaceMat(int skinId, bool loadInGamePrefab);
  static std::optional<MaterialMap> GetRoleSkinReplaceMat(int skinId, bool loadInGamePrefab);
  static std::optional<MaterialMap> GetHatReplaceMat(int hatId, bool loadInGamePrefab);

  // The driving parameters that an item brings. Items of the lists below are given by their place in the item table.
  static RowRef<RzKartUnitCfg> GetKartUnitCfg(int type, int typeId);
  static RowRef<RzKartUnitCfg> GetPropCfg(int paramId);
  // For sums of such parameters; both give `to`.
  static RowRef<RzKartUnitCfg> NewRzUnit() { return std::make_shared<RzKartUnitCfg>(); }
  static RowRef<RzKartUnitCfg> CopyToSrc(const RowRef<RzKartUnitCfg>& from, const RowRef<RzKartUnitCfg>& to);
  static RowRef<RzKartUnitCfg> AddToSrc(const RowRef<RzKartUnitCfg>& from, const RowRef<RzKartUnitCfg>& to);
  static int GetItemTypeId(int id);
  static RowRef<StrengthDescUnitCfg> GetStrenCfgByItemId(int id);
  static RowRef<StrengthPosUnitCfg> GetPosCfgByItemId(int id);
  static int GetPosByItemId(int id);
  static int GetPropertyId(int itemId);
  static RowRef<RzKartUnitCfg> GetKartDataByItemId(int id);
  static float GetValueByItemId(int id);

  // How good a kart is, as a number and as a grade.
  static int CalPowerScore(int charId, int kartId, int wheelId);
  static int CalPowerScore(const RowRef<RzKartUnitCfg>& cfg);
  static float CalSensitiveValue(const RzKartUnitCfg& cfg);
  static PowerLevel CalPowerLevelByScore(int score);
  static PowerLevel CalPowerLevel(int charId, int kartId, int wheelId) {
    return CalPowerLevelByScore(CalPowerScore(charId, kartId, wheelId));
  }

  // Pairs of item id and count; "_" and ":" separate alike.
  static RewardItems StringToRewardItems(const std::string& val);
  static std::optional<RewardItems> GetRewardGroup(int groupId);
  static std::vector<RowRef<SevenDayCheckInUnit>>& SevenDayCheckInUnits();
  static RowRef<SevenDayCheckInUnit> GetCurrSevenDayCheckInUnit();
  static std::optional<std::vector<RowRef<UnlockModule>>> GetUnlockModuleByLevel(int level);
  static int GetModuleUnlockLevel(int moduleID);
  static bool IsModuleInitHide(int moduleID);
  static bool NeedAddMaskImg(int moduleID);

  // Loading-screen tips for a player's level, drawn by chance.
  static RowRef<RzLoadingTipsUnitCfg> GetLoadCfgByLev(int lev);
  static int GetTypeByLev(int lev);
  static std::optional<std::string> GetTipFromLevel(int level, int cntId);
  static std::string GetRandomPicByCfg(const RzLoadingTipsUnitCfg& cfg);
  static std::optional<std::string> GetImgNameFromLev(int lev);
  static std::string GetRandomImgFromLev(int lev) { return {}; }
  static void GetLoadingCfgById() {}

  static void InitHatHideShowInfo();
  static const HatHideShowInfo* GetHatHideShowInfo(int hatId);
  // Names of the nodes to hide and to show.
  using NodeNames = std::optional<std::vector<std::string>>;
  static std::tuple<NodeNames, NodeNames> GetRoleHatCfg(int hat_id);

  // Call it when the tables were read anew.
  static void ForgetCaches();

 private:
  static RzConfig& Tables() { return RzConfig::Instance(); }
};

}  // namespace LuaSystem
