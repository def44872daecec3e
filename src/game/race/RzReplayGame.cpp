#include "race/RzReplayGame.h"

#include "config/RzConfig.h"
#include "race/RzLWorld.h"
#include "setup/RzData.h"

void RzReplayGame::AddRacers(RzWorldData& world) {
  // Whatever level they had: in a recording all of them have their skills.
  for (RzPlayerData* racer : Race().Racers())
    racer->playerLevel = RzConfig::Instance().WorldGlobalCfg.role_skill_min_level + 1;
  using enum RzInGameType;
  switch (Race().GetDrivenType()) {
    case IGT_Wan: return GenWanGameWorldReplayData(world);
    case IGT_Ghost:
    case IGT_LevelGhost: OnGhostGameWorldReplayData(world); break;
    default: GenSingleGameWorldReplayData(world);
  }
  Race().trackIntroTime = 0;
}

// He drove himself, and is shown alone.
void RzReplayGame::GenSingleGameWorldReplayData(RzWorldData& wd) {
  RzPlayerData& player = Race().singleGameData.player;
  player.isAIPlayer = false;
  player.aiId = player.aiKartId = -1;
  player.teamId = RzPlayerData::kNoTeam;
  player.inGamePos = -1;
  AddPlayerData(wd, player, {});
}

void RzReplayGame::OnGhostGameWorldReplayData(RzWorldData& wd) { AddPlayerData(wd, Race().ghostGameData.player, {}); }

void RzReplayGame::GenWanGameWorldReplayData(RzWorldData& wd) {
  wd.tool_table_id = Race().wangameData.GetToolTable();
  RzLocalGame::AddRacers(wd);
}

void RzReplayGame::OnUpdate(float dt) {
  if (!IsRunning(dt)) return;
  owed.Owe(dt);
  while (owed.Take(kStep)) RzLWorld::Instance().UpdateSingleWorld(kStep);
  ShowWorld();
}
