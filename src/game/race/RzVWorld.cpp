/*
 * Puts the karts on the grid, and carries out the end of a race and the change to the result
 * scene. AddVisKart takes a kart that SceneControl loaded with the course, or makes one, and ties
 * it to a start slot and to its index in allVisKarts. The race as shown lives in the RzRaceShown
 * base, which Reset replaces as a whole. Every Reset also raises races_, by which ParseVisData
 * notices that a handler has ended its race.
 */
#include "race/RzVWorld.h"

#include <filesystem>

#include "camera/CameraManager.h"
#include "core/Log.h"
#include "core/Modules.h"
#include "core/MyExpception.h"
#include "engine/Files.h"
#include "kart/BatchManager.h"
#include "kart/CGhost.h"
#include "kart/KartShadows.h"
#include "kart/RaceDisplay.h"
#include "kart/Rondel.h"
#include "race/GhostBattle.h"
#include "race/SceneControl.h"
#include "resource/InGameResManager.h"
#include "setup/RzData.h"
#include "ui/SmallWidgets.h"

using namespace engine;
using enum RzInGameType;

RzVWorld& RzVWorld::Instance() {
  // Created on first use and never deleted, so code that runs while the program shuts down can
  // still reach it.
  static auto* instance = new RzVWorld;
  return *instance;
}
RzRaceShown& ShownRace() { return RzVWorld::Instance(); }

// ---- karts ----

static void PutAt(Transform& node, Transform& parent) {
  node.SetParent(&parent);
  node.SetLocalPosition({});
  node.SetLocalRotation({});
}

Rondel* RzVWorld::TakeKart(int playerIdx, Transform& slot) {
  if (Race().HasLoadedKarts()) {
    // Null when SceneControl has no kart with this player_idx, for example because its prefab was
    // not found. AddVisKart then leaves the entry in allVisKarts empty.
    Rondel* kart = MM::Get().scene->GetPlayer(playerIdx);
    if (kart) PutAt(kart->GetTransform(), slot);
    return kart;
  }
  SceneObject* source = InGameResManager::LoadPrefab("kart_InGame");
  if (!source) return nullptr;
  SceneObject* made = Instantiate(*source, &slot);
  PutAt(made->GetTransform(), slot);
  return made->GetComponent<Rondel>();
}

void RzVWorld::AddVisKart(int playerIdx, const RzPlayerData& data, bool isMainPlayer, bool isAIPlayer, int startPos,
                          bool isGhost) {
  // Each kart of the race needs its place in the list, even if it cannot be shown: records are read by that count.
  auto index = static_cast<size_t>(std::max(playerIdx, 0));
  if (index >= allVisKarts.size()) allVisKarts.resize(index + 1);
  // With 6 slots, a startPos of -1 gives slot 5. With no slots the subtraction wraps to a huge
  // number, which the test below refuses before anything is indexed.
  size_t slots = allStartTransforms.size(), slot = startPos < 0 ? slots - 1 : static_cast<size_t>(startPos);
  if (playerIdx < 0 || index >= slots || slot >= slots)
    return Log::LogError("RzVWorld : Player Start Transform is not set");
  // A kart moves the slot that it is attached to. So the ghost gets slot 0, put where the last slot is: the player's
  // kart is attached to that one.
  if (startPos == -1 && isGhost) {
    // The position is copied before the kart is attached, since TakeKart sets the kart to the
    // origin of its slot.
    allStartTransforms[0]->SetPosition(allStartTransforms[slot]->Position());
    allStartTransforms[0]->SetRotation(allStartTransforms[slot]->Rotation());
    slot = 0;
  }
  Transform& start = *allStartTransforms[slot];
  Rondel* kart = TakeKart(playerIdx, start);
  if (!kart) return;
  // Until records arrive, the rank is the index counted from 1.
  kart->kartRank = playerIdx + 1;
  kart->rondel_parent = &start.Owner();
  allVisKarts[index] = kart;
  kart->player_idx = playerIdx;
  kart->team_id = data.teamId;
  kart->IsAIPlayer = isAIPlayer;
  // A kart loaded with the course got its art and its batch from SceneControl, so those steps are
  // for fresh karts alone.
  bool fresh = !Race().HasLoadedKarts();
  if (fresh)
    kart->UpdateKartArt(data);
  else
    kart->SetLevel(data.playerLevel);  // some races allow no skills, whatever the driver has learnt
  kart->StartUpdate();
  if (fresh && BatchMgr) Guarded([&] { BatchMgr->BatchInEditor(playerIdx, kart->Owner()); });
  if (isMainPlayer)
    SetUpMainPlayer(*kart);
  else
    kart->ProcessAllEffectPlayer();
  kart->ConfigCarEffect(data);
  kart->GenerateShadow();
  kart->isGhostPlayer = isGhost;
  if (isGhost) kart->SetGhostColor();
}

void RzVWorld::SetUpMainPlayer(Rondel& kart) {
  if (MainPlayeranimMgr) MainPlayeranimMgr->Owner().SetActive(true);
  kart.real_transform = MainPlayerRealTransform;
  kart.cam_hook = CameraHook;
  kart.camMgr = CarCamera;
  kart.animMgr = MainPlayeranimMgr;
  if (CarCamera) {
    CarCamera->SetTarget(CameraHook);
    CarCamera->owner = &kart;
  }
  main_player = &kart;
  kart.InitSelfKart();
}

void RzVWorld::AddVisGhost(const RzPlayerData& data, int startPos) {
  // An empty grid wraps here as in AddVisKart; the size test below catches it.
  size_t slot = startPos < 0 ? allStartTransforms.size() - 1 : static_cast<size_t>(startPos);
  SceneObject* source = InGameResManager::LoadPrefab("ghost_InGame");
  if (slot >= allStartTransforms.size() || !GhostPlayer || !source) return;
  GhostPlayer->SetPosition(allStartTransforms[slot]->Position());
  GhostPlayer->SetRotation(allStartTransforms[slot]->Rotation());
  SceneObject* made = Instantiate(*source, GhostPlayer);
  PutAt(made->GetTransform(), *GhostPlayer);
  ghost = made->GetComponent<CGhost>();
  if (!ghost) return;
  ghost->UpdateKartArt(data);
  ghost->StartUpdate();
  // The camera is aimed at the GhostPlayer node and not at the new object, which hangs at that
  // node's origin.
  if (CarCamera) CarCamera->SetTarget(GhostPlayer);
  ghost->ConfigCarEffect(data);
  ghost->GenerateShadow();
}

// ---- the end of a race ----

void RzVWorld::OnFinishRace() {
  // The state is set before any handler runs. A break leads to the OnBattleEnd at the bottom,
  // while a return skips it; the cases that return after karts() have already called it
  // themselves, so it runs at most once.
  RzInGameData& race = Race();
  race.inGameState = RzInGameState::IGS_Finished;
  bool isPlain = race.iGameSubType == RzInGameSubType::IGST_Normal;
  auto karts = [&] {
    // A handler may reset the race and empty allVisKarts, so the loop walks a copy.
    auto present = allVisKarts;
    for (auto& kart : present)
      if (kart) kart->OnHandleGameFinish();
  };
  switch (race.inGameType) {
    case IGT_Single:
      if (!isPlain && race.iGameSubType != RzInGameSubType::IGST_Exam) break;
      karts();
      LuaSystem::GhostBattle::OnBattleEnd();
      if (InGameUIManager) InGameUIManager->OnHandleAfterCountDownFinishRaceSingleGame();
      return;
    case IGT_Wan:
      if (!isPlain) break;
      karts();
      LuaSystem::GhostBattle::OnBattleEnd();
      if (InGameUIManager) InGameUIManager->OnHandleAfterCountDownFinishRaceWanGame();
      return;
    case IGT_Replay:
    case IGT_Ghost: break;
    case IGT_LevelSingle:
    case IGT_LevelGhost:
      if (race.replayData.record_mode != RzRecordMode::None && InGameUIManager) InGameUIManager->SaveGhostFile();
      return;
    case IGT_LevelReplay:
    case IGT_Lan: return;
  }
  LuaSystem::GhostBattle::OnBattleEnd();
}

void RzVWorld::OnSwitchScene() {
  // ParseVisData returns at once while this is false.
  isSceneValid = false;
  Race().inGameState = RzInGameState::IGS_GameResult;
}

void RzVWorld::Reset() {
  // Raised before anything is torn down, so that a ParseVisData further up the call stack stops
  // showing events of the old race.
  ++races_;
  if (shadowMgr) shadowMgr->Reset();
  // Assigns the base part alone: playerDatas, next_, races_ and log_fs belong to RzVWorld and
  // outlive the race.
  static_cast<RzRaceShown&>(*this) = {};
  EventSkillObjectUpdate.Clear();  // an event keeps its subscribers when it is assigned
  MM::Get().scene->OnExistScene();
}

// ---- the simulation's own log ----

void RzVWorld::StartLibDebugLog() {
  if (Race().debug_mode != RzDebugMode::DM_LOG) return;
  // An ofstream creates no folders, so this has to come before open.
  std::filesystem::create_directories(files::PersistentFolder() + "/logs");
  log_fs.open(files::PersistentFolder() + "/logs/plugin_log.txt", std::ios::trunc | std::ios::binary);
}

std::string RzVWorld::ParseLog(std::span<const uint8_t> buffer) {
  ByteReader in(buffer);
  // The text follows its own length, a 32-bit count.
  std::string text(AsText(in.ReadBytes(in.ReadCount<int32_t>(1))));
  WriteLogToFile(text);
  return text;
}

void RzVWorld::WriteLogToFile(std::string_view text) {
  // Flushed after each piece, so what has been written is still in the file if the process dies.
  // Does nothing unless StartLibDebugLog has opened the file.
  if (log_fs.is_open()) log_fs << text << std::flush;
}
