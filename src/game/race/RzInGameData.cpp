#include "race/RzInGameData.h"

#include "config/RzConfig.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "scripting/LuaValue.h"

void RzInGameData::Reset() {
  RzInGameData fresh;
  fresh.isOffLine = isOffLine;
  fresh.isLan = isLan;
  fresh.isWan = isWan;
  fresh.debug_mode = debug_mode;
  fresh.trackIntroTime = RzConfig::Instance().WorldGlobalCfg.track_introduce_time;
  fresh.singleGameData.TestBatch = singleGameData.TestBatch;
  fresh.singleGameData.AIOnly = singleGameData.AIOnly;
  *this = std::move(fresh);
}

RzPlayerData* RzInGameData::GetPlayerData(int idx) {
  using enum RzInGameType;
  auto drives = [&](RzInGameType type) -> RzPlayerData* {
    switch (type) {
      case IGT_Single:
      case IGT_LevelSingle: return singleGameData.GetPlayerData(idx);
      case IGT_Wan: return wangameData.GetPlayerData(idx);
      default: return nullptr;
    }
  };
  auto againstGhost = [&] { return idx == 0 ? &ghostGameData.player : idx == 1 ? &ghostGameData.ghost : nullptr; };
  switch (inGameType) {
    case IGT_Replay:
    case IGT_LevelReplay: return drives(replayGameData.inGameType);
    case IGT_Ghost:
    case IGT_LevelGhost: return againstGhost();
    case IGT_Lan: return lanGameData.GetPlayerData(idx);
    case IGT_Wan:
      if (replayData.play_version == CUR_REPLAY_VERSION && replayData.play_mode == RzReplayMode::RM_Ghost)
        return againstGhost();
      [[fallthrough]];
    default: return drives(inGameType);
  }
}

RzPlayerData* RzInGameData::GetPlayerDataByUid(uint64_t id) {
  for (RzPlayerData& player : wangameData.allPlayers)
    if (player.uid == id) return &player;
  return nullptr;
}
int RzInGameData::GetPlayerIdxByUid(uint64_t id) {
  const RzPlayerData* player = GetPlayerDataByUid(id);
  return player ? player->playerIdx : -1;
}

int RzInGameData::GetLocalIdx() const {
  const Rondel* kart = RzVWorld::Instance().main_player;
  return kart ? kart->player_idx : -1;
}

bool RzInGameData::IsSelfBatch(int idx) const {
  return idx == (inGameType == RzInGameType::IGT_Wan ? wangameData.localPlayerIdx : 0);
}

RzLuaMenuType RzInGameData::GetCSharpMenuType() const {
  return static_cast<RzLuaMenuType>(LuaSystem::LuaValue::Get<int>("CurrentModel"));
}
