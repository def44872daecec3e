/*
 * Looks up item rows and icons for the menus, and fills in possessions for tests.
 */
#include "setup/RzUIData.h"

#include "config/RzConfig.h"

const std::vector<std::string>& RzUIData::GetSkillIconNames() {
  // The list is kept once it has entries, so later changes to the table do not show. An empty
  // table is asked again next time.
  if (SkillIconNameList.empty())
    for (const auto& item : RzConfig::Instance().ToolCfg.tools) SkillIconNameList.push_back(item->iconName);
  return SkillIconNameList;
}

std::shared_ptr<RzItemDescUnitCfg> RzUIData::GetItemCfgDetail(int itemId) {
  return config::FindRow(RzConfig::Instance().ItemDescCfg.itemDecs, &RzItemDescUnitCfg::itemId, itemId);
}

void RzUIData::InitTestData() {
  UserLev = 10;
  UpdateOwnItemData(8, 2);
  UpdateOwnItemData(9, 3);
}

void RzUIData::OnTestStrengthData() {
  for (const auto& part : RzConfig::Instance().StrengthDescCfg.StrengthCfg)
    EquipsData[part->equipPositionType].push_back(part->id);
}
