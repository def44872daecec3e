#include "race/RzReplayGame.h"

#include "config/RzConfig.h"
#include "race/RzLWorld.h"
#include "setup/RzData.h"

void RzReplayGame::AddRacers(RzWorldData& world) {
  RzInGameData& race = Race();
  if (race.GetDrivenType() == RzInGameType::IGT_Wan)
    world.tool_table_id = race.wangameData.GetToolTable();
  else
    race.trackIntroTime = 0;
  // In the recording of a single race the player drove himself.
  RzPlayerData& player = race.singleGameData.player;
  player.isAIPlayer = false;
  player.aiId = player.aiKartId = -1;
  player.teamId = RzPlayerData::kNoTeam;
  // Whatever level they had: in a recording all of them have their skills.
  for (RzPlayerData* racer : race.Racers())
    racer->playerLevel = RzConfig::Instance().WorldGlobalCfg.role_skill_min_level + 1;
  RzLocalGame::AddRacers(world);
}

void RzReplayGame::OnUpdate(float dt) {
  if (!IsRunning(dt)) return;
  for (update_timer += dt; update_timer >= kStep; update_timer -= kStep) RzLWorld::Instance().UpdateWorld(kStep);
  ShowWorld();
}
