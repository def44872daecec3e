// Here scripts start races, save them, and are told of their end. A start that fails throws, and leaves neither a
// loading screen nor a half-made race behind.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Value.h"
#include "setup/RzInGameData.h"

class FileDownload;

namespace LuaSystem {

class GhostBattle {
 public:
  using Downloaded = std::function<void(std::shared_ptr<FileDownload>)>;

  // Raised when a replay was asked for, but its file is missing, damaged or of another version.
  static inline engine::Function OnGhostFileError;

  // ---- against a recording, or the recording itself ----
  // These download the recording, and tell `func` whether it came. During a download further calls are ignored.
  static void StartLoaclGhostGame(const engine::Value& baseInfor, const engine::Value& ghostEquipData,
                                  engine::Function func);
  static void StartReplayGhostGame(const engine::Value& baseInfor, const engine::Value& ghostEquipData,
                                   engine::Function func);
  // Takes the recording from a file of this device. Without that file the player drives alone. He is recorded.
  static void StartLoaclGhostGame(int16_t trackId, const std::string& ghostFileName);
  // `ghostSrcFile` names a file in the data folder, where a script has saved it, or a packaged one.
  static void ReplayGhostGame(int16_t trackId, const std::string& ghostSrcFile);

  // ---- over the internet ----
  static void StartNetGhostGame(const engine::Value& baseInfor, const engine::Value& ghostEquipData);
  static void StartClientGame(const std::string& ip, int port, uint32_t world_id);
  // The same for any menu: its script, if there is one, hears of it first.
  static void EnterMatch(const std::string& menu, const std::string& ip, int port, uint32_t world_id);
  static void ConnectBattleServer(const std::string& ip, int port, uint32_t world_id) {}

  // ---- against the simulation's drivers ----
  static void StartInstanceGame(int section);
  static void StartExamGame(int id);
  static void StartARGame(int trackId, int lap, engine::Function callback);
  static void OnTempStartGame(int16_t trackId, int lapCount, int type, int aiType);

  // ---- files ----
  // Saves the race that runs or has just ended.
  static void SaveGhostFile(const std::string& path);
  static void DownloadGhostFile(const std::string& ghostFileName, Downloaded callback);

  // ---- the end ----
  // The first kart's RzKartResult, as a value for scripts; none before there is a result.
  static engine::Value FirstResult();
  // `func` is called once, at the end of the race, with the first kart's result.
  static void SetGameEndHandle(engine::Function func) { onBattleEnd = std::move(func); }
  static bool OnBattleEnd();
  static void OnQuit() { onBattleEnd = nullptr; }

 private:
  // Calls `start` under the loading screen.
  static void StartCovered(const std::function<void()>& start);
  static void OnNoRace();
  static void StartDownloaded(RzInGameType kind, const engine::Value& baseInfor, const std::string& ghostName,
                              engine::Function func);
  static void StartStage(RzInGameSubType subType, int id, const RzSectionUnitCfg* stage);
  static void StartGame(const std::string& file, const std::string& ghostName);
  static bool SetUpFromFile(const std::string& file, const std::string& ghostName);
  static const std::string& ghost_save_file_name();

  static inline RzInGameType type = RzInGameType::IGT_Single;
  static inline int16_t mapId = 0;
  static inline bool is_download_file = false;
  static inline std::string server_ip;
  static inline uint16_t server_port = 0;
  static inline uint32_t server_battle_id = 0;
  static inline engine::Function onBattleEnd;
};

}  // namespace LuaSystem
