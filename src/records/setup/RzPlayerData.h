// One racer: who it is, what it drives, and, for a computer's racer, how the simulation drives it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Value;
}

// Indices into the configuration tables; for skins, the ids of their rows.
struct RzEquipment {
  int kartId = 0, kartSkinId = 0, wheelId = 0, charId = 0, charSkinId = 0, charHatId = 0, aerialId = 0,
      paintFacadeId = 0, gasFacadeId = 0, treadFacadeId = 0;
};

struct RzPlayerData : RzEquipment {
  static constexpr uint8_t kNoTeam = 255;

  uint64_t uid = 0;
  std::string playerName;
  int playerLevel = 0, roleLevel = 0;
  int playerIdx = 0;  // index of its kart in the race
  int connId = 0;     // its connection in a race on the local network
  bool isLoaded = false;
  int loadPercent = 0;
  int inGamePos = 0;  // slot of the starting grid; -1: the last one
  bool isAIPlayer = false;
  int aiId = -1, aiKartId = 0;
  std::vector<int> aiTrackData;  // its roads, in the order in which it takes them
  uint8_t teamId = kNoTeam;
  // Strengthening of the kart: ids of items with their counts, and the kart's level.
  std::vector<int> strenDataId, strenDataCount;
  int strenLev = 0;

  void Reset() { *this = {}; }
  // Copies the name and the equipment.
  void SimpleCopyTo(RzPlayerData& other) const;
  // Copies everything but the strengthening.
  void CopyTo(RzPlayerData& other) const;
  // Reads name, level and equipment of the local user from the scripts. Throws when a piece of equipment is not set.
  void LoadSelfFromLua();
  // A racer of an internet race, as the server tells of him.
  static RzPlayerData OfMatch(const engine::Value& entry);
  // Other players send indices into our tables. One that has no row becomes 0, and the answer is false.
  bool UseKnownParts();
};
