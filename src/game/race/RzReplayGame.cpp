#include "race/RzReplayGame.h"

#include <algorithm>

#include "config/RzConfig.h"
#include "race/RzData.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"

void RzReplayGame::OnEnter(RzGameStateEnum) {
  using enum RzInGameType;
  RzWorldData world = Begin();
  RzInGameType recorded = Race().replayGameData.inGameType;
  if (recorded == IGT_Single || recorded == IGT_LevelSingle)
    GenSingleGameWorldReplayData(world);
  else if (recorded == IGT_Ghost || recorded == IGT_LevelGhost)
    OnGhostGameWorldReplayData(world);
  else if (recorded == IGT_Wan)
    GenWanGameWorldReplayData(world);
  CreateWorld(world);
  ShowWorld();
  BeginIntro();
}

// Whatever their level was: all of them have their skills.
void RzReplayGame::AddRecorded(RzWorldData& wd, RzPlayerData racer, const Seat& seat) {
  racer.playerLevel = RzConfig::Instance().WorldGlobalCfg.role_skill_min_level + 1;
  AddKart(wd, racer, seat);
}

void RzReplayGame::GenSingleGameWorldReplayData(RzWorldData& wd) {
  RzPlayerData player = Race().singleGameData.player;
  player.teamId = RzPlayerData::kNoTeam;
  player.isAIPlayer = false;
  player.aiId = player.aiKartId = -1;
  AddRecorded(wd, player, {.playerIdx = player.playerIdx, .isMain = true});
  Race().trackIntroTime = 0;
}

void RzReplayGame::OnGhostGameWorldReplayData(RzWorldData& wd) {
  AddRecorded(wd, Race().ghostGameData.player, {.playerIdx = 0, .isMain = true});
  Race().trackIntroTime = 0;
}

void RzReplayGame::GenWanGameWorldReplayData(RzWorldData& wd) {
  RzWanGameData& match = Race().wangameData;
  bool hasTeams = std::any_of(match.allPlayers.begin(), match.allPlayers.end(),
                              [](const RzPlayerData& player) { return player.teamId < 2; });
  wd.tool_table_id = hasTeams ? RzInGameData::WAN_GAME_TEAM_TABLE : RzInGameData::WAN_GAME_SINGLE_TABLE;
  for (size_t i = 0; i < match.allPlayers.size(); ++i) {
    RzPlayerData& player = match.allPlayers[i];
    bool isLocal = static_cast<int>(i) == match.localPlayerIdx;
    player.isLoaded |= isLocal;
    AddRecorded(wd, player, {.playerIdx = player.playerIdx, .startPos = player.inGamePos, .isMain = isLocal});
  }
}

void RzReplayGame::OnUpdate(float dt) {
  if (!IsRunning(dt)) return;
  for (update_timer += dt; update_timer >= kStep; update_timer -= kStep) RzLWorld::Instance().UpdateWorld(kStep);
  ShowWorld();
}

void RzReplayGame::OnSkipTrackIntro() {
  Race().inGameState = RzInGameState::IGS_Running;
  trackIntroTime = 0;
  ShowControls();
  RzVWorld::Instance().EnableCarCamera();
}
