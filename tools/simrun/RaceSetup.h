// Describes a race for the simulation, from the packed tables, as the game does.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "simulation/World.h"

struct RzWorldData;

struct RaceSetup {
  std::string track = "palm_bay";
  int karts = 8, laps = 3, humans = 0;
  RzInGameMode mode = RzInGameMode::IGM_Item;
  RzSingleGameMode subMode = RzSingleGameMode::SubMode_None;
  RzMultiMode kind = RzMultiMode::MM_SIGNLE;
  uint8_t self = 0;
  int16_t checkpointGroup = 0;
  float timeLimit = -1;
  bool skipCountDown = false;
  uint32_t seed = 1;  // decides which karts and drivers are chosen
  int strength = -1;  // of the computer drivers: 0 strong, 1 middle, 2 weak, -1 mixed
  int section = -1;   // a race of the story, which decides course, rules and opponents; the player has the first kart
  RzRecordMode recordMode{};
  RzReplayMode playMode{};
  std::vector<uint8_t> replay;

  // Reads the build's tables and levels. Throws when they are missing.
  static void Open(const std::string& contentFolder);
  std::vector<uint8_t> Describe() const;
  sim::WorldDesc Read() const;
  // The same for a race that the game has described.
  static std::vector<uint8_t> Describe(const RzWorldData& world);
  static sim::WorldDesc Read(const RzWorldData& world);

 private:
  void TakeAll(RzWorldData& world) const;
  void TakeSection(RzWorldData& world) const;
  void AddField(RzWorldData& world) const;
};
