/*
 * Makes the shared data on the first call of Instance, where the constructor runs Init. Nothing
 * that Init calls may use Instance or Race(), as the object is still being built then.
 */
#include "setup/RzData.h"

#include "engine/Screen.h"

RzData& RzData::Instance() {
  static RzData instance;
  return instance;
}

void RzData::Init() {
  // A later Init measures the screen again, too.
  InitScreenWidth = engine::Screen::width;
  InitScreenHeight = engine::Screen::height;
  InitScreenDpi = engine::Screen::dpi;
  ingameData.Reset();
  loadingData.Reset();
  globalData.Reset();
  menuData.Reset();
  showDebugInfo = false;
  net_ping = 0;
}
