#include "race/RzLocalGame.h"

#include "config/ConfigHelper.h"
#include "core/Log.h"
#include "engine/Recycling.h"
#include "engine/Time.h"
#include "hud/UIManager.h"
#include "kart/RaceServices.h"
#include "kart/Rondel.h"
#include "race/RzData.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"

static RzVWorld& Shown() { return RzVWorld::Instance(); }

// ---- setting up ----

RzWorldData RzLocalGame::Begin() {
  RzData::Instance().globalData.gRST = RzGameResultSceneType::GRS_None;
  Shown().StartLibDebugLog();
  Log::LogGameState(std::string(name_) + "(GS_InGame) OnEnter");
  isPauseGame = false;
  trackIntroTime = update_timer = 0;
  RzWorldData world;
  world.total_lap = static_cast<int16_t>(Race().totalLap);
  world.game_mode = Race().inGameMode;
  world.single_sub_mode = Race().singleGameMode;
  world.debug_mode = Race().debug_mode;
  world.tool_table_id = Race().toolTableId;
  world.repData = Race().replayData;
  return world;
}

void RzLocalGame::AddKart(RzWorldData& world, const RzPlayerData& racer, const Seat& seat) {
  Shown().AddVisKart(seat.playerIdx, racer, seat.isMain, racer.isAIPlayer, seat.startPos, seat.isGhost);
  RzWorldKartData kart = RzWorldKartData::Of(racer, seat.startPos);
  kart.CopyTrackData(racer.aiTrackData);
  kart.CopyStrenData(racer.strenLev);
  kart.CopyRoleStrengthData(racer.charId, racer.roleLevel);
  if (seat.isDecorated) kart.CopyAllPropertyId(racer);
  kart.GenKartPhys();
  world.kartData.AddKartData(std::move(kart));
  if (seat.hasNameTag && Shown().InGameUIManager) Shown().InGameUIManager->OnCreateNameUI(seat.playerIdx);
}

void RzLocalGame::CreateWorld(RzWorldData& world) {
  LoadSoundBanks();
  if (Shown().shadowMgr) Shown().shadowMgr->StartJobs();
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (!track) throw std::runtime_error("there is no course " + std::to_string(Race().trackId));
  world.lvData.LoadLevel(track->trackLevelName);
  RzLWorld& simulation = RzLWorld::Instance();
  simulation.CreateWorld(world);
  std::string log(simulation.CreationLog());
  Shown().WriteLogToFile(log);
  if (!log.empty() && !simulation.lib.get_logic_result()) throw std::runtime_error("the simulation answers: " + log);
  simulation.UpdateWorld(kStep);
  Race().inGameState = RzInGameState::IGS_Invalid;
  // Frames of a race ask for no memory.
  constexpr size_t kReadyBytes = 256 * 1024;
  engine::Recycling::Reserve(kReadyBytes);
  if (Shown().InGameUIManager) Shown().InGameUIManager->Prepare();
}

void RzLocalGame::ShowWorld() {
  RzLWorld& simulation = RzLWorld::Instance();
  simulation.SerializeDataToBuffer();
  Shown().ParseVisData(simulation.GetCommBuffer());
  simulation.ClearLogicLog();
}

void RzLocalGame::BeginIntro() {
  if (Race().trackIntroTime <= 0) return OnSkipTrackIntro();
  trackIntroTime = Race().trackIntroTime;
  Shown().EnableArtSceneCamera();
}

void RzLocalGame::ShowControls(bool isStory) {
  if (Shown().InGameUIManager) Shown().InGameUIManager->activeHudUI(isStory);
}

// ---- driving ----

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
  // In slow motion the steps are shorter, not fewer. What is owed is counted in time of the clock: what is left from
  // before would be thousands of the shortest steps.
  float scale = engine::Time::timeScale, step = kStep * scale;
  if (scale > 0) update_timer += Shown().Logic_fps_factor() * dt / scale;
  int steps = 0;
  // A record may end the race: then there is no world any more.
  while (step > 0 && update_timer >= kStep && simulation.lib.HasWorld()) {
    update_timer -= kStep;
    if (Race().inGameState != RzInGameState::IGS_GameResult) simulation.UpdateWorld(step);
    if (++steps % kBatch == 0) ShowWorld();
  }
  if (steps % kBatch != 0 && simulation.lib.HasWorld()) ShowWorld();
}

void RzLocalGame::OnInput(uint32_t input) {
  if (trackIntroTime == 0) RzLWorld::Instance().SyncSingleCtrl_Single(Race().singleGameData.player.playerIdx, input);
}

void RzLocalGame::OnExit(RzGameStateEnum) {
  if (Shown().main_player) Shown().main_player->OnGameExit();
  RzLWorld::Instance().FreeWorld();
  Shown().Reset();
  Log::LogGameState(std::string(name_) + "(GS_InGame) OnExit");
  Shown().FinishLibDebugLog();
  UnloadSoundBanks();
  InGameResManager::Clear();
}
