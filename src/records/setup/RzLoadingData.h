// What the game is doing, and what it loads.
#pragma once

#include <string>
#include <vector>

// Nothing yet, the menu, loading, or a race of some kind.
enum class RzGameStateEnum { GS_None, GS_Menu, GS_Loading, GS_InGame };

// What is to be loaded, and what comes after it.
struct RzLoadingData {
  std::string LoadingSceneName;              // of a course's scenery, or "Game" for the menu
  std::string LoadingSceneDataName;          // as scripts read it; races load nothing by it
  std::vector<std::string> AddingSceneName;  // the same
  float loadingPercent = 0;                  // 0 to 1, for the loading screen
  RzGameStateEnum nextState = RzGameStateEnum::GS_None;

  void Reset() { *this = {}; }
};
