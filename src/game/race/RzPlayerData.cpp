#include "race/RzPlayerData.h"

#include "config/ConfigHelper.h"
#include "config/RzConfig.h"
#include "engine/Types.h"
#include "scripting/LuaValue.h"

using LuaSystem::LuaValue;

void RzPlayerData::SimpleCopyTo(RzPlayerData& other) const {
  other.playerName = playerName;
  static_cast<RzEquipment&>(other) = *this;
}

void RzPlayerData::CopyTo(RzPlayerData& other) const {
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
    if (!entry.If<std::shared_ptr<engine::List>>())
      throw std::runtime_error("RzLuaData.currentEquip[" + std::to_string(kind) + "] is no table");
    this->*piece.id = LuaValue::To<int>(entry["id"]);
    if (piece.key) *piece.value = LuaValue::To<int>(entry[piece.key]);
  }
}

bool RzPlayerData::UseKnownParts() {
  const RzConfig& tables = RzConfig::Instance();
  bool isKnown = true;
  auto check = [&](int& id, const auto& table) {
    if (!table.GetRzKartUnitCfg(id)) id = 0, isKnown = false;
  };
  check(kartId, tables.KartCfg);
  check(wheelId, tables.WheelParamCfg);
  check(charId, tables.CharParamCfg);
  return isKnown;
}
