// The race as it is shown: puts the karts on the grid, passes on what the simulation records, and ranks the racers.
#pragma once

#include <fstream>
#include <span>
#include <string_view>
#include <vector>

#include "engine/Routine.h"
#include "engine/Value.h"
#include "kart/RaceShown.h"

class RzVWorld : public RzRaceShown {
 public:
  static RzVWorld& Instance();

  engine::Ref<engine::Transform> GhostPlayer;
  // Of the last match over the internet, until the next one.
  engine::Records<NewMatchRankPlayerData> playerDatas;
  bool isTeam0Win = false;

  // ---- karts ----
  // `startPos` is a slot of the grid; -1: the last one. Takes the kart that was loaded with the course, or makes one.
  void AddVisKart(int playerIdx, const RzPlayerData& data, bool isMainPlayer, bool isAIPlayer, int startPos,
                  bool isGhost);
  void AddVisGhost(const RzPlayerData& data, int startPos);

  // ---- the simulation's records ----
  void ParseVisData(std::span<const uint8_t> buffer);

  // ---- what happens ----
  void OnFinishRace();
  void HandleToolHitEvent(const VisToolHit& hit);
  static engine::Routine DelayHandleToolHitEvent(float seconds, VisToolHit hit);
  void PlayCelebrateAnim(int ownerKartId);
  // The scene with the result begins: from now on records are ignored.
  void OnSwitchScene();
  void Reset();

  // ---- results; rows that name no racer or no rank are left out ----
  // Index, rank, time and whether he has finished, for each kart.
  static std::vector<OwnerResultData> ResultsOf(const std::vector<engine::Ref<Rondel>>& kartData);
  void MakeRankArray(const std::vector<engine::Ref<Rondel>>& kartData);
  void MakeRankArray(const std::vector<OwnerResultData>& lanResult);
  void MakeRankArray(const engine::Value& matchResult);
  void MakeTeamRankArray(const engine::Value& teamResult);
  void MakeTeamScoreArray(const engine::Value& teamResult);
  void MakeNewMatchResult(const engine::Value& matchResult);
  void MakeNewTeamMatchResult(const engine::Value& teamMatchResult);
  static bool CheckIsFriend(const std::string& uid);

  // ---- the simulation's own log, kept when the race asks for it ----
  void StartLibDebugLog();
  // Returns what the simulation has reported while it made the world. The first record overwrites it.
  std::string ParseLog(std::span<const uint8_t> buffer);
  void WriteLogToFile(std::string_view text);
  void FinishLibDebugLog() { log_fs.close(); }

 private:
  Rondel* TakeKart(int playerIdx, engine::Transform& slot);
  void SetUpMainPlayer(Rondel& kart);
  void ShowKarts(const VisualRecord& record);
  void ShowEvent(const VisEvent& event);
  void ShowSkillObjects();
  std::vector<OwnerResultData> Ranked(std::vector<OwnerResultData> rows, size_t places = 0) const;

  VisualRecord next_;
  int races_ = 0;  // races ended so far: tells whether an event's handler has ended this one
  std::ofstream log_fs;
};
