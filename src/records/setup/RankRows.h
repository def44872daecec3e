// Lines of the rankings that a finished race shows.
#pragma once

#include <string>

#include "engine/Records.h"
#include "setup/RzPlayerData.h"

// One racer's line in the ranking of a finished race.
struct OwnerResultData {
  bool is_main = false;
  int idx = 0;
  std::string playerName;
  uint8_t team_id = 0;
  int rank = 0;       // from 0 on
  uint32_t time = 0;  // milliseconds
  bool isFinish = false;
  int score = 0;
  RzPlayerData data;
};
struct OwnerTeamData {
  int idx = 0;
  std::string playerName;
  uint8_t team_id = 0;
  int score = 0;
};
// The same of a match over the internet.
struct NewMatchRankPlayerData {
  std::string playerUid;
  uint32_t robotId = 0;
  bool isMyFriend = false;
  int rank = 0, player_idx = 0;
  bool is_main_player = false;
  int roleId = 0;
  std::string playerName;
  bool isFinish = false;
  float raceTime = 0;
  RzPlayerData player_data;
  int maxComboNum = 0, driftNum = 0, jumpNitroNum = 0, mistakeNum = 0;
  int teamId = -1;
  int teamScore = 0, indexMvpScore = 0, attackMvpScore = 0, defenceMvpScore = 0, flag = 0;
};

struct NewMatchRankResultData {
  engine::Records<NewMatchRankPlayerData> playerDatas;
};
// A run for a place on the world's list, beside that of a rival.
struct WorldChallengeResultData {
  std::string myName;
  int oldRank = -1, curRank = -1;         // -1: not set
  uint64_t oldTimeMS = 0, curTimeMS = 0;  // milliseconds
  int roleId = 0;
  std::string otherName;
  uint64_t otherTimeMS = 0;
  int otherRoleId = 0;
};
