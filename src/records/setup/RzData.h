// What the whole program knows about the race to come and the one that runs.
#pragma once

#include <cstdint>

#include "setup/RzInGameData.h"
#include "setup/RzLoadingData.h"
#include "setup/RzUIData.h"

// Which scene shows the result.
enum class RzGameResultSceneType {
  GRS_None,
  GRS_SingleMatch,
  GRS_TeamMatch,
  GRS_LanGameServer,
  GRS_TeamLanGameServer,
  GRS_LanGameClient,
  GRS_TeamLanGameClient,
  GRS_NetGame,
  GRS_TeamNetGame,
  GRS_SingleRank,
  GRS_TeamRank
};
struct RzGlobalData {
  RzGameResultSceneType gRST = RzGameResultSceneType::GRS_None;
  void Reset() { *this = {}; }
};

class RzData {
 public:
  static RzData& Instance();
  void Init();

  RzInGameData ingameData;
  RzLoadingData loadingData;
  RzGlobalData globalData;
  RzUIData menuData;
  // The size of the screen when the program began.
  int InitScreenWidth = 0, InitScreenHeight = 0;
  float InitScreenDpi = 0;
  bool showDebugInfo = false;
  int64_t net_ping = 0;

 private:
  RzData() { Init(); }
};

// The race to come, or the one that runs.
inline RzInGameData& Race() { return RzData::Instance().ingameData; }
