/*
 * Keeps the driving choices in the engine's preferences and holds no copy of its own, so each
 * getter sees what was last set there.
 */
#pragma once

#include "engine/Preferences.h"

// What the player chose for driving.
struct MainGameManager {
  static int GameCtrlSelect() { return engine::Preferences::GetInt("CtrlSelect"); }
  static void SetGameCtrlSelect(int layout) { engine::Preferences::SetInt("CtrlSelect", layout); }
  // Only a stored 1 counts as on; any other number reads as off.
  static bool DriverAssist() { return engine::Preferences::GetInt("DriverAssist") == 1; }
  static void SetDriverAssist(bool on) { engine::Preferences::SetInt("DriverAssist", on); }
};
