// What the whole program knows about the race to come and the one that runs.
#pragma once

#include <cstdint>

#include "race/RzInGameData.h"

struct RzLoadingData {
  RzLoadingData& Reset() { return *this = {}; }
};

struct RzGlobalData {
  RzGlobalData& Reset() { return *this = {}; }
};

// What the menus know of the player.
struct RzUIData {
  void Reset() {}
  void InitTestData() {}  // there is no profile to fill yet
};

class RzData {
 public:
  static RzData& Instance();
  void Init();

  RzInGameData ingameData;
  RzLoadingData loadingData;
  RzGlobalData globalData;
  RzUIData menuData;
  // The screen as it was at first.
  int InitScreenWidth = 0, InitScreenHeight = 0;
  float InitScreenDpi = 0;
  bool showDebugInfo = false;
  int64_t net_ping = 0;

 private:
  RzData() { Init(); }
};
