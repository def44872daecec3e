#pragma once

#include <functional>

namespace LuaSystem {

// Races against recorded drives.
struct GhostBattle {
  // Raised for a recording of an old version.
  static inline std::function<void()> OnGhostFileError;
};

}  // namespace LuaSystem
