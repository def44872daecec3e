/*
 * Puts the race data back between races and answers who is who in an internet match.
 */
#include "setup/RzInGameData.h"

#include "config/RzConfig.h"
#include "scripting/LuaValue.h"

void RzInGameData::Reset() {
  // What survives is copied into a fresh object first. A new field is therefore reset unless it
  // gets a line here.
  RzInGameData fresh;
  fresh.isOffLine = isOffLine;
  fresh.isLan = isLan;
  fresh.isWan = isWan;
  fresh.debug_mode = debug_mode;
  // Taken from the configuration as it is now, not from the race before.
  fresh.trackIntroTime = RzConfig::Instance().WorldGlobalCfg.track_introduce_time;
  fresh.singleGameData.TestBatch = singleGameData.TestBatch;
  fresh.singleGameData.AIOnly = singleGameData.AIOnly;
  *this = std::move(fresh);
}

RzPlayerData* RzInGameData::GetPlayerDataByUid(uint64_t id) {
  for (RzPlayerData& player : wangameData.allPlayers)
    if (player.uid == id) return &player;
  return nullptr;
}
int RzInGameData::GetPlayerIdxByUid(uint64_t id) {
  const RzPlayerData* player = GetPlayerDataByUid(id);
  // This is the stored index, not the place in the list; SetUpRacers gives it out.
  return player ? player->playerIdx : -1;
}

bool RzInGameData::IsSelfBatch(int idx) const {
  return idx == (inGameType == RzInGameType::IGT_Wan ? wangameData.localPlayerIdx : 0);
}

RzLuaMenuType RzInGameData::GetCSharpMenuType() const {
  return static_cast<RzLuaMenuType>(LuaSystem::LuaValue::Get<int>("CurrentModel"));
}
