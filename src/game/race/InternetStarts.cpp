// Starts races over the internet. The scripts know the room and its players.
#include "core/Log.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using engine::Value;

namespace LuaSystem {

// StartGame is handed only a file and a player's name, so the course and the server must be in the
// statics before it runs.
void GhostBattle::StartNetGhostGame(const Value& baseInfor, const Value& ghostEquipData) {
  type = RzInGameType::IGT_Wan;
  mapId = LuaValue::To<int16_t>(baseInfor["tackId"]);
  server_ip = LuaValue::To<std::string>(baseInfor["ip"]);
  server_port = static_cast<uint16_t>(LuaValue::To<int>(baseInfor["port"]));
  server_battle_id = LuaValue::To<uint32_t>(baseInfor["world_id"]);
  StartCovered([&] { StartGame(ghost_save_file_name(), LuaValue::To<std::string>(ghostEquipData["playerName"])); });
}

// The current menu type picks the script that is told: "MatchControl" for ModelMatch,
// "RankControl" for every other.
void GhostBattle::StartClientGame(const std::string& ip, int port, uint32_t world_id) {
  bool isMatch = Race().GetCSharpMenuType() == RzLuaMenuType::ModelMatch;
  EnterMatch(isMatch ? "MatchControl" : "RankControl", ip, port, world_id);
}

void GhostBattle::EnterMatch(const std::string& menu, const std::string& ip, int port, uint32_t world_id) {
  type = RzInGameType::IGT_Wan;  // the end of a race against a ghost is told to fewer
  StartCovered([&] {
    RzInGameData& race = Race();
    // Called before the reset and before the room is read, so what the script changes in RzLuaData
    // here still counts.
    if (!menu.empty()) LuaUtil::CallMethod(menu, "OnEnterGame");
    MainGameManager::Instance().ResetLastGameScore();
    race.Reset();
    race.inGameType = RzInGameType::IGT_Wan;
    // Zero is an item race, every other room type a speed race.
    const bool isSpeed = LuaValue::GetPb<int>("RzLuaData.WanRoomData.roomType") != 0;
    race.inGameMode = isSpeed ? RzInGameMode::IGM_Speed : RzInGameMode::IGM_Item;
    race.trackId = LuaValue::GetPb<int16_t>("RzLuaData.WanRoomData.mapId");
    race.totalLap = LuaValue::GetPb<int16_t>("RzLuaData.WanRoomData.lapCount");
    // The room holds whole thousandths: 83456 becomes 83.456.
    race.lastBestScore = static_cast<float>(LuaValue::GetPb<uint32_t>("RzLuaData.WanRoomData.lastBestScore")) * 0.001f;
    Log::LogInfo("服务器下发的历史最佳:{0}", race.lastBestScore);

    RzWanGameData& match = race.wangameData;
    match.server_ip = ip;
    match.port = static_cast<uint16_t>(port);
    match.target_battle_id = world_id;
    match.local_player_uid = LuaValue::GetULongData("RzLuaData.int64UserID");
    Value players = LuaValue::GetTable("RzLuaData.WanPlayerData");
    for (int i = 0, count = players.Count(); i < count; ++i) {
      // playerIdx is the player's position in allPlayers only if that list was empty before the
      // loop. The reference holds until the next emplace_back, which may move the elements.
      RzPlayerData& player = match.allPlayers.emplace_back(RzPlayerData::OfMatch(players[i]));
      player.playerIdx = i;
      if (player.uid == match.local_player_uid) match.localPlayerIdx = i;
    }
    // Checked before LoadRace, so that a room without players never gets as far as loading a
    // course.
    if (match.allPlayers.empty()) throw std::runtime_error("nobody drives in this race");
    MainGameManager::LoadRace();
  });
}

}  // namespace LuaSystem
