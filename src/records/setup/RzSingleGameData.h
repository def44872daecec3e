// The racers of a race that one device runs alone: the player, and opponents that the simulation drives.
#pragma once

#include <string>

#include "engine/Records.h"
#include "setup/RzPlayerData.h"

struct RzSectionUnitCfg;

// How a lesson sets up its one opponent.
struct RzTutorialOpponent {
  int aiId = 0, aiKartId = 0, kartId = 0, wheelId = 0, charId = 0;
  std::string path;  // ids of roads with colons between them
};

struct RzSingleGameData {
  bool TestBatch = false;  // a test scene drives the models: the race states build no world and do not step
  bool AIOnly = false;     // nobody plays: the first opponent is the main kart
  int TutourialId = 0;     // 0: no lesson
  RzPlayerData player;
  engine::Records<RzPlayerData> ai_players;  // in the order of the start

  // TestBatch and AIOnly stay.
  void Reset();
  void ClearAIPlayer() { ai_players.clear(); }
  RzPlayerData* GetPlayerData(int idx);

  // Replace the opponents by those of a chapter section or of a driving test. Slots that are empty or faulty are left
  // out.
  void AddAIBySectionId(int sectionId);
  void AddAIByLicenceExamId(int sectionId);
  // `posStr` is "behaviour:kart physics:kart:driver:wheels", and may have seven decorations behind that.
  void AddOneAIPlayer(int idx, const std::string& posStr, const std::string& trackStr);
  void AddTutourialAIPlayer(int idx, const RzTutorialOpponent& opponent);

  // For tests.
  void AddRandomAIPlayer(int num);
  void AddTestAIPlayer(const RzTutorialOpponent& opponent);

 private:
  void AddStage(const RzSectionUnitCfg* stage, const std::string& namesText);
  void ReplaceDouble();
};
