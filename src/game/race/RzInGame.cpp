#include "race/RzInGame.h"

#include "config/ConfigHelper.h"
#include "core/Log.h"
#include "engine/Bundle.h"
#include "engine/Recycling.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "kart/KartShadows.h"
#include "kart/RaceDisplay.h"
#include "kart/Rondel.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "resource/PatchedCopies.h"
#include "setup/RzData.h"

static RzVWorld& Shown() { return RzVWorld::Instance(); }

// ---- into a race ----

void RzInGame::OnEnter(RzGameStateEnum) {
  RzWorldData world = Begin();
  AddRacers(world);
  CreateWorld(world);
  ShowWorld();
  IntroduceCourse();
}

RzWorldData RzInGame::Begin() {
  RzData::Instance().globalData.gRST = RzGameResultSceneType::GRS_None;
  Shown().StartLibDebugLog();
  Log::LogGameState(std::string(name_) + "(GS_InGame) OnEnter");
  RzWorldData world;
  world.total_lap = static_cast<int16_t>(Race().totalLap);
  world.game_mode = Race().inGameMode;
  world.single_sub_mode = Race().singleGameMode;
  world.debug_mode = Race().debug_mode;
  world.tool_table_id = Race().toolTableId;
  world.repData = Race().replayData;
  return world;
}

void RzInGame::AddRacers(RzWorldData& world) {
  for (RzPlayerData* racer : Race().Racers()) AddPlayerData(world, *racer, {});
}

void RzInGame::AddPlayerData(RzWorldData& world, RzPlayerData& racer, const Extras& extras) {
  bool isMain = racer.playerIdx == Race().GetMainIdx(), isGhost = &racer == &Race().ghostGameData.ghost;
  if (isMain) racer.isLoaded = true;
  if (isGhost) {
    Shown().show_ghost_kart = false;
    ghost_show_timer_ = 0;
  }
  Shown().AddVisKart(racer.playerIdx, racer, isMain, racer.isAIPlayer, racer.inGamePos, isGhost);
  world.kartData.AddKartData(RzWorldKartData::Whole(racer, extras.isDecorated));
  if (extras.hasNameTag && Shown().InGameUIManager) Shown().InGameUIManager->OnCreateNameUI(racer.playerIdx);
}

// A damaged patched level is put aside, and the race goes on the packaged one.
static std::string MakeWorld(RzWorldData& world, const std::string& level) {
  RzLWorld& simulation = RzLWorld::Instance();
  const std::string badLevel = std::string(kRefused) + kBadLevel;
  std::string log;
  do {
    world.lvData.LoadLevel(level);
    simulation.CreateWorld(world, world.multi_mode);
    log = Shown().ParseLog(simulation.GetCommBuffer());
  } while (log.starts_with(badLevel) && PatchedCopies::Refuse(RzWorldLevelData::FileOf(level), log));
  return log;
}

void RzInGame::CreateWorld(RzWorldData& world) {
  LoadSoundBanks();
  if (Shown().shadowMgr) Shown().shadowMgr->StartJobs();
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (!track) throw std::runtime_error("there is no course " + std::to_string(Race().trackId));
  std::string log = MakeWorld(world, track->trackLevelName);
  if (log.starts_with(kRefused)) throw std::runtime_error("the simulation answers: " + log);
  RzLWorld::Instance().UpdateWorld(kStep);
  Race().inGameState = RzInGameState::IGS_Invalid;
  // Frames of a race ask for no memory.
  constexpr size_t kReadyBytes = 256 * 1024;
  engine::Recycling::Reserve(kReadyBytes);
  engine::UnloadUnusedAssets();  // the ground of the course before
  if (Shown().InGameUIManager) Shown().InGameUIManager->Prepare();
}

void RzInGame::ShowWorld() {
  RzLWorld& simulation = RzLWorld::Instance();
  simulation.SerializeDataToBuffer();
  Shown().ParseVisData(simulation.GetCommBuffer());
  simulation.ClearLogicLog();
}

void RzInGame::IntroduceCourse() { Shown().EnableArtSceneCamera(); }

void RzInGame::OnSkipTrackIntro() {
  Race().inGameState = RzInGameState::IGS_Running;
  Shown().EnableCarCamera();
  ShowControls();
}

void RzInGame::ShowControls() {
  if (Shown().InGameUIManager) Shown().InGameUIManager->activeHudUI(false);
}

// ---- while it runs ----

void RzInGame::CountDownToGhost(float seconds) {
  if (Shown().show_ghost_kart || !Shown().InGameUIManager) return;
  ghost_show_timer_ += seconds;
  Shown().show_ghost_kart = ghost_show_timer_ > Shown().InGameUIManager->replay_kart_display_delay_time;
}

// ---- out of it ----

void RzInGame::OnExit(RzGameStateEnum) {
  engine::Time::timeScale = 1;  // slow motion ends with its race
  if (Shown().main_player) Shown().main_player->OnGameExit();
  RzLWorld::Instance().FreeWorld();
  Shown().Reset();
  Log::LogGameState(std::string(name_) + "(GS_InGame) OnExit");
  Shown().FinishLibDebugLog();
  UnloadSoundBanks();
  InGameResManager::Clear();
}

// A course's music is a bank of its own, which has the name of its event.
void RzInGame::LoadSoundBanks() {
  engine::Sound::LoadBank("BGM_Ingame");
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (track && !track->bgmSound.empty()) engine::Sound::LoadBank(music_ = track->bgmSound);
}
void RzInGame::UnloadSoundBanks() {
  engine::Sound::UnloadBank("BGM_Ingame");
  engine::Sound::UnloadBank(std::exchange(music_, {}));
}
