// What the menus know of the player. Nothing sets his name, level and experience yet: scripts keep their own.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/Tables.h"

// A server's answer about an account. No server sends one yet.
struct AccountInfoRegion {
  int err_id = 0;
  std::string err_msg, account, region_token;
  int accid = 0;
};

struct RzUIData {
  using Counts = std::map<int, int>;  // how many the player has, by id

  int64_t UserID = 0;
  std::string UserName;
  uint32_t UserLev = 0;
  uint64_t UserExp = 0;

  std::map<uint32_t, int> OwnAllData;
  Counts KartBodyData, RoleData, WheelData;
  std::map<int, std::vector<int>> EquipsData;       // strengthening parts by the place they belong to
  Counts FactoryAssembleItemsDict;                  // parts chosen on the assembly panel
  static constexpr float SkillInfoDispearTime = 3;  // seconds

  // Icons of all race items, in the order of their table; made at the first call.
  const std::vector<std::string>& GetSkillIconNames();
  static std::shared_ptr<RzItemDescUnitCfg> GetItemCfgDetail(int itemId);
  void UpdateKartBodyData(int id) { ++KartBodyData[id]; }
  void UpdateRoleData(int id) { ++RoleData[id]; }
  void UpdateWheelData(int id, int count) { WheelData[id] += count; }
  void UpdateOwnItemData(uint32_t itemID, int num) { OwnAllData[itemID] = num; }
  static void ResetRzKartBase(RzKartUnitCfg& cfg) { cfg = {}; }
  // A strengthening part has no figures of its own yet.
  static void AddTo(RzKartUnitCfg& other, const StrengthDescUnitCfg& owner) {}
  void Reset() {}  // it lives as long as the program
  void InitTestData();
  // As if the player owned every strengthening part.
  void OnTestStrengthData();

 private:
  std::vector<std::string> SkillIconNameList;
};
