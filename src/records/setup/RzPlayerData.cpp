/*
 * Fills racers from script values, either the local user's globals or one entry of a match list,
 * and copies them whole or in part. Ids arrive as plain numbers. OfMatch hands them to
 * UseKnownParts, which looks them up in the configuration tables and zeroes those without a
 * fitting row, while LoadSelfFromLua takes the ids as the scripts give them.
 */
#include "setup/RzPlayerData.h"

#include "config/ConfigHelper.h"
#include "config/RzConfig.h"
#include "core/Log.h"
#include "engine/Types.h"
#include "scripting/LuaValue.h"

using engine::Value;
using LuaSystem::LuaValue;

void RzPlayerData::SimpleCopyTo(RzPlayerData& other) const {
  other.playerName = playerName;
  // The cast picks the assignment of the base struct, so uid, levels, grid slot and team of the
  // other racer stay as they were.
  static_cast<RzEquipment&>(other) = *this;
}

void RzPlayerData::CopyTo(RzPlayerData& other) const {
  // The strengthening of the target is moved into the copy before the copy replaces the target.
  // This order also lets a racer be copied onto itself without losing anything.
  RzPlayerData copy = *this;
  copy.strenDataId = std::move(other.strenDataId);
  copy.strenDataCount = std::move(other.strenDataCount);
  copy.strenLev = other.strenLev;
  other = std::move(copy);
}

void RzPlayerData::LoadSelfFromLua() {
  playerName = LuaValue::Get<std::string>("RzLuaData.strUserName");
  playerLevel = LuaValue::Get<int>("RzLuaData.uintUserLev");
  struct Piece {
    ItemType kind;
    int RzEquipment::*id;
    const char* key = nullptr;
    int* value = nullptr;
  };
  // Only driver and kart carry a level. The other rows leave key and value null, and the loop then
  // reads nothing but the id.
  const Piece pieces[] = {
      {ItemType::Role, &RzPlayerData::charId, "roleLevel", &roleLevel},
      {ItemType::Kart, &RzPlayerData::kartId, "strenLev", &strenLev},
      {ItemType::Tyre, &RzPlayerData::wheelId},
      {ItemType::Aerial, &RzPlayerData::aerialId},
      {ItemType::RSkin, &RzPlayerData::charSkinId},
      {ItemType::KSkin, &RzPlayerData::kartSkinId},
      {ItemType::Hat, &RzPlayerData::charHatId},
      {ItemType::Paint, &RzPlayerData::paintFacadeId},
      {ItemType::Boost, &RzPlayerData::gasFacadeId},
      {ItemType::Tread, &RzPlayerData::treadFacadeId},
  };
  engine::Value worn = LuaValue::GetTable("RzLuaData.currentEquip");
  for (const Piece& piece : pieces) {
    int kind = static_cast<int>(piece.kind);
    engine::Value entry = worn[kind - 1];  // the scripts count from 1
    // When this throws, the name, the level and the pieces before this one are already set.
    if (!entry.If<std::shared_ptr<engine::List>>())
      throw std::runtime_error("RzLuaData.currentEquip[" + std::to_string(kind) + "] is no table");
    this->*piece.id = LuaValue::To<int>(entry["id"]);
    if (piece.key) *piece.value = LuaValue::To<int>(entry[piece.key]);
  }
}

// With a key, takes that field of each element instead of the element itself.
static std::vector<int> Numbers(const Value& list, const char* key = nullptr) {
  std::vector<int> numbers;
  for (int i = 0, count = list.Count(); i < count; ++i)
    numbers.push_back(LuaValue::To<int>(key ? list[i][key] : list[i]));
  return numbers;
}

RzPlayerData RzPlayerData::OfMatch(const Value& entry) {
  auto number = [&](const char* key) { return LuaValue::To<int>(entry[key]); };
  RzPlayerData player;
  player.inGamePos = number("inGamePos");
  // The helper above yields an int, which is too narrow for this 64-bit id.
  player.uid = LuaValue::To<uint64_t>(entry["uid"]);
  player.playerName = LuaValue::To<std::string>(entry["playerName"]);
  player.playerLevel = number("playerLevel");
  player.charId = number("roleId"), player.charSkinId = number("roleSkinId"), player.charHatId = number("roleHatId");
  player.roleLevel = number("roleLevel");
  player.kartId = number("kartBody"), player.kartSkinId = number("kartSkinId"), player.wheelId = number("tyreId");
  player.aiId = number("aiId"), player.aiKartId = number("aiKartId");
  player.paintFacadeId = number("paintFacadeId"), player.gasFacadeId = number("gasFacadeId");
  player.treadFacadeId = number("treadFacadeId"), player.aerialId = number("aerialId");
  // A side of -1 wraps to 255, which is kNoTeam.
  player.teamId = static_cast<uint8_t>(number("teamSide"));
  player.strenLev = number("strenLev");
  if (entry["pathIdList"].IsNone()) throw std::runtime_error("a player of the room has no pathIdList");
  player.aiTrackData = Numbers(entry["pathIdList"]);
  // Both lists come from the same elements in the same order, so an id and its count share an
  // index.
  player.strenDataId = Numbers(entry["propertyList"], "propertyId");
  player.strenDataCount = Numbers(entry["propertyList"], "count");
  // Runs last because it checks the ids read above. The racer stays in the race, with 0 for what
  // is unknown.
  if (!player.UseKnownParts()) Log::LogWarning("{0} drives a kart with unknown parts", player.playerName);
  return player;
}

bool RzPlayerData::UseKnownParts() {
  const RzConfig& tables = RzConfig::Instance();
  bool areKnown = true;
  auto keep = [&](int& id, const auto& row) {
    // An id of 0 counts as known even where its table has no row 0.
    if (id != 0 && !row) id = 0, areKnown = false;
  };
  keep(kartId, tables.KartCfg.GetRzKartUnitCfg(kartId));
  keep(wheelId, tables.WheelParamCfg.GetRzKartUnitCfg(wheelId));
  keep(charId, tables.CharParamCfg.GetRzKartUnitCfg(charId));
  // A skin fits one kart or driver.
  auto kartSkin = LuaSystem::ConfigHelper::GetKartSkinCfgBySkinId(kartSkinId);
  auto charSkin = LuaSystem::ConfigHelper::GetRoleSkinCfgBySkinId(charSkinId);
  // The kart and the driver must be settled before their skins. If kart 77 is unknown, kartId is 0
  // by now, so a skin made for kart 77 no longer fits and becomes 0 too.
  keep(kartSkinId, kartSkin && kartSkin->_kart_id == kartId);
  keep(charSkinId, charSkin && charSkin->_role_id == charId);
  keep(charHatId, tables.DecoRoleHatCfg.GetRzDecoRoleHatUnitCfg(charHatId));
  keep(aerialId, tables.DecoAerialCfg.GetRzDecoAerialUnitCfg(aerialId));
  keep(paintFacadeId, tables.DecoPaintCfg.GetRzDecoPaintUnitCfg(paintFacadeId));
  keep(gasFacadeId, tables.DecoNitroCfg.GetRzDecoNitroUnitCfg(gasFacadeId));
  keep(treadFacadeId, tables.DecoTyreCfg.GetRzDecoTyreUnitCfg(treadFacadeId));
  return areKnown;
}
