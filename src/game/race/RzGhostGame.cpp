#include "race/RzGhostGame.h"

#include "core/Log.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

void RzGhostGame::OnEnter(RzGameStateEnum prev) {
  Race().trackIntroTime = 0;
  try {
    RzLocalGame::OnEnter(prev);
  } catch (const std::exception& problem) {
    RzReplayData& recording = Race().replayData;
    if (recording.play_mode != RzReplayMode::RM_Ghost) throw;
    // The recording may be damaged, which only the simulation can tell. Then the race is driven without it.
    Log::LogError("the race is loaded again without its ghost: {0}", problem.what());
    recording.play_mode = RzReplayMode::RM_None;
    recording.replayData.clear();
    MainGameManager::LoadRace();
  }
}

void RzGhostGame::OnUpdate(float dt) {
  RzLocalGame::OnUpdate(dt);
  if (!isPauseGame) CountDownToGhost(RzVWorld::Instance().Logic_fps_factor() * dt);
}
