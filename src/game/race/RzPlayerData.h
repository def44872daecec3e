// One racer: who it is, what it drives, and how the simulation drives it when it is a computer's.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Rows of the configuration tables, except for the skins, which are ids of their own.
struct RzEquipment {
  int kartId = 0, kartSkinId = 0, wheelId = 0, charId = 0, charSkinId = 0, charHatId = 0, aerialId = 0,
      paintFacadeId = 0, gasFacadeId = 0, treadFacadeId = 0;
};

struct RzPlayerData : RzEquipment {
  static constexpr uint8_t kNoTeam = 255;

  uint64_t uid = 0;
  std::string playerName;
  int playerLevel = 0, roleLevel = 0;
  int playerIdx = 0;  // of its kart in the race
  int connId = 0;     // in a race among friends
  bool isLoaded = false;
  int loadPercent = 0;
  int inGamePos = 0;  // slot of the starting grid; -1: the last one
  bool isAIPlayer = false;
  int aiId = -1, aiKartId = 0;
  std::vector<int> aiTrackData;  // its roads, in the order in which it takes them
  uint8_t teamId = kNoTeam;
  // What raises its kart's values: items with their counts, and the kart's level.
  std::vector<int> strenDataId, strenDataCount;
  int strenLev = 0;

  void Reset() { *this = {}; }
  // The name and what it drives.
  void SimpleCopyTo(RzPlayerData& other) const;
  // Everything but the strengthening.
  void CopyTo(RzPlayerData& other) const;
  // The local user, as the scripts know him. Throws at the first piece of equipment that they have not set.
  void LoadSelfFromLua();
};
