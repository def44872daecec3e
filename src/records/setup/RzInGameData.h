// The race that is set up or runs: launchers fill it, the race states and the HUD read it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Records.h"
#include "record/RzReplayData.h"
#include "record/RzResultData.h"
#include "setup/RzPlayerData.h"
#include "setup/RzSingleGameData.h"
#include "simulation/Contract.h"

enum class RzInGameType {
  IGT_Single,
  IGT_Replay,
  IGT_Ghost,
  IGT_LevelSingle,
  IGT_LevelReplay,
  IGT_LevelGhost,
  IGT_Lan,
  IGT_Wan
};
enum class RzInGameSubType { IGST_Normal, IGST_Exam, IGST_AR };
enum class RzInGameState { IGS_Invalid = -1, IGS_TrackIntro, IGS_Running, IGS_Finished, IGS_GameResult };
// The menu that the scripts came from.
enum class RzLuaMenuType {
  ModelInValid,
  ModelAward,
  ModelChDev,
  ModelChWod,
  ModelMatch,
  ModelLanGm,
  ModelWanGm,
  ModelSigGm,
  ModelRank
};

// The kind of race that is played back.
struct RzReplayGameData {
  RzInGameType inGameType = RzInGameType::IGT_Single;
  void Reset() { *this = {}; }
};

struct RzGhostGameData {
  RzPlayerData player, ghost;
  void Reset() { *this = {}; }
};

// Races over a network: everybody, by the index of their karts.
struct RzNetRacers {
  int localPlayerIdx = 0;
  engine::Records<RzPlayerData> allPlayers;
  RzPlayerData* GetPlayerData(int idx) {
    return idx >= 0 && idx < static_cast<int>(allPlayers.size()) ? &allPlayers[static_cast<size_t>(idx)] : nullptr;
  }
  RzPlayerData* GetLocalPlayerData() { return GetPlayerData(localPlayerIdx); }
};
struct RzLanGameData : RzNetRacers {
  bool isServer = false;
  void Reset() { *this = {}; }
};
struct RzWanGameData : RzNetRacers {
  std::string server_ip;
  uint16_t port = 0;
  uint64_t local_player_uid = 0;
  uint32_t target_battle_id = 0;
  void Reset() { *this = {}; }
  // Which items the boxes hold.
  int16_t GetToolTable() const;
};

struct RzSectionUnitCfg;

struct RzInGameData {
  // Which items the boxes of internet races hold, without teams and with them.
  static constexpr int16_t WAN_GAME_SINGLE_TABLE = 3, WAN_GAME_TEAM_TABLE = 4;

  bool isOffLine = true, isLan = false, isWan = false;
  RzDebugMode debug_mode = RzDebugMode::DM_NONE;
  int sectionId = -1;  // of a chapter or of a driving test
  int16_t trackId = -1;
  int totalLap = 3;
  float trackIntroTime = 0;  // seconds
  int16_t toolTableId = 0;
  float lastBestScore = -1, singleLimitTime = -1;  // seconds; -1: none
  bool isMainRoleFinished = false;
  RzInGameType inGameType = RzInGameType::IGT_LevelSingle;
  RzInGameSubType iGameSubType = RzInGameSubType::IGST_Normal;
  RzInGameMode inGameMode = RzInGameMode::IGM_Item;
  RzSingleGameMode singleGameMode = RzSingleGameMode::SubMode_None;
  RzInGameState inGameState = RzInGameState::IGS_Invalid;
  RzSingleGameData singleGameData;
  RzReplayGameData replayGameData;
  RzGhostGameData ghostGameData;
  RzLanGameData lanGameData;
  RzWanGameData wangameData;
  RzResultData resultData;
  RzReplayData replayData;

  // Resets everything but the settings that hold for all races until the program ends.
  void Reset();

  // ---- who races ----
  // Ends the set-up of a race, whatever its kind: names the opponents, and gives everybody his kart's index and his
  // place on the grid.
  void SetUpRacers();
  // Everybody, by the index of his kart.
  std::vector<RzPlayerData*> Racers();
  // How the race is driven or, when it is played back, how it was.
  RzInGameType GetDrivenType() const;
  // Whose race this device shows.
  int GetMainIdx() const;
  // The karts of some races are loaded together with the course, those of others made when the race begins.
  bool HasLoadedKarts() const;
  // The section or driving test that a single race is about; none for the others.
  std::shared_ptr<RzSectionUnitCfg> GetStage() const;
  // The same, also while the race is played back.
  std::shared_ptr<RzSectionUnitCfg> GetStageRow() const;

  // None without a racer of this index.
  RzPlayerData* GetPlayerData(int idx);
  RzPlayerData* GetPlayerDataByUid(uint64_t id);
  int GetPlayerIdxByUid(uint64_t id);  // -1: nobody
  // The index of the kart that this screen follows; -1 while there is none. kart/RaceShown.cpp knows it.
  int GetLocalIdx() const;
  bool IsSelf(int playerIdx) const { return playerIdx == GetLocalIdx(); }
  // Whether the kart of this index is the player's own. For the batching of models, which runs before there are karts.
  bool IsSelfBatch(int idx) const;
  RzLuaMenuType GetCSharpMenuType() const;
};

// ---- what no race uses, and scripts and old content may name ----

struct RzGameStartData {
  int trackId = -1, totalLap = 3;
  float trackIntroTime = 0, countDownTime = 3;  // seconds
  RzInGameType inGameType = RzInGameType::IGT_LevelSingle;
  RzInGameMode inGameMode = RzInGameMode::IGM_Speed;
  RzInGameState inGameState = RzInGameState::IGS_Invalid;
  RzSingleGameData singleGameData;
  RzLanGameData lanGameData;
  // Resets everything but the mode.
  void Reset() {
    RzInGameMode mode = inGameMode;
    *this = {};
    inGameMode = mode;
  }
};

struct RzGhostData {
  std::string ghostName;
  int ghostKartId = 0;
  void Reset() { *this = {}; }
};

struct RzLuaEnum {};
