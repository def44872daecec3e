#include "race/RzLocalGame.h"

#include "engine/Time.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

void RzLocalGame::OnEnter(RzGameStateEnum prev) {
  isPauseGame = false;
  trackIntroTime = 0;
  owed = {};
  RzInGame::OnEnter(prev);
}

void RzLocalGame::IntroduceCourse() {
  trackIntroTime = Race().trackIntroTime;
  if (trackIntroTime <= 0) return OnSkipTrackIntro();
  RzInGame::IntroduceCourse();
}

void RzLocalGame::OnSkipTrackIntro() {
  trackIntroTime = 0;
  RzInGame::OnSkipTrackIntro();
}

bool RzLocalGame::IsRunning(float dt) {
  if (Race().inGameState == RzInGameState::IGS_Invalid) Race().inGameState = RzInGameState::IGS_TrackIntro;
  if (trackIntroTime <= 0) return !isPauseGame;
  trackIntroTime -= dt;
  if (trackIntroTime <= 0) OnSkipTrackIntro();
  return false;
}

void RzLocalGame::OnUpdate(float dt) {
  constexpr int kBatch = 10;
  if (Race().singleGameData.TestBatch || !IsRunning(dt)) return;
  RzLWorld& simulation = RzLWorld::Instance();
  // Slow motion takes as many steps as any other, but shorter ones. So the time owed is real time: counted in time of
  // the race, a change to the slowest motion would turn what is left of a step into thousands of the shortest.
  float scale = engine::Time::timeScale, step = kStep * scale;
  if (scale > 0) owed.Owe(RzVWorld::Instance().Logic_fps_factor() * dt / scale);
  int steps = 0;
  // A record may end the race: then there is no world any more.
  while (step > 0 && simulation.lib.HasWorld() && owed.Take(kStep)) {
    if (Race().inGameState != RzInGameState::IGS_GameResult) simulation.UpdateSingleWorld(step);
    if (++steps % kBatch == 0) ShowWorld();
  }
  if (steps % kBatch != 0 && simulation.lib.HasWorld()) ShowWorld();
}

void RzLocalGame::OnInput(uint32_t input) {
  if (trackIntroTime == 0) RzLWorld::Instance().SyncSingleCtrl_Single(Race().GetMainIdx(), input);
}
