#include "race/RzGhostGame.h"

#include "core/Log.h"
#include "hud/UIManager.h"
#include "race/MainGameManager.h"
#include "race/RzData.h"
#include "race/RzVWorld.h"

void RzGhostGame::OnEnter(RzGameStateEnum) {
  RzInGameData& race = Race();
  RzVWorld& shown = RzVWorld::Instance();
  RzWorldData world = Begin();
  AddKart(world, race.ghostGameData.player, {.playerIdx = 0, .isMain = true});
  if (race.replayData.play_mode == RzReplayMode::RM_Ghost)
    AddKart(world, race.ghostGameData.ghost, {.playerIdx = 1, .isGhost = true});
  try {
    CreateWorld(world);
  } catch (const std::exception& problem) {
    if (race.replayData.play_mode != RzReplayMode::RM_Ghost) throw;
    // The recording may be damaged, which only the simulation can tell. Then the race is driven without it.
    Log::LogError("the race is loaded again without its ghost: {0}", problem.what());
    race.replayData.play_mode = RzReplayMode::RM_None;
    race.replayData.replayData.clear();
    return MainGameManager::LoadRace();
  }
  shown.show_ghost_kart = false;
  ghost_show_timer_ = 0;
  ShowWorld();
  race.trackIntroTime = 0;
  BeginIntro();
}

void RzGhostGame::OnUpdate(float dt) {
  RzLocalGame::OnUpdate(dt);
  RzVWorld& shown = RzVWorld::Instance();
  if (isPauseGame || shown.show_ghost_kart || !shown.InGameUIManager) return;
  ghost_show_timer_ += shown.Logic_fps_factor() * dt;
  shown.show_ghost_kart = ghost_show_timer_ > shown.InGameUIManager->replay_kart_display_delay_time;
}

void RzGhostGame::OnSkipTrackIntro() {
  Race().inGameState = RzInGameState::IGS_Running;
  trackIntroTime = 0;
  RzVWorld::Instance().EnableCarCamera();
  ShowControls();
}
