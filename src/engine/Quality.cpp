#include "engine/Quality.h"

#include <algorithm>
#include <iterator>

#include "engine/Screen.h"

namespace engine {

const Quality& Quality::Now() {
  static constexpr Quality kLevels[] = {
      // In races, from the plainest to the richest.
      {.reach = 0.45f, .particles = 0.4f, .mirrors = 0, .samples = 1},
      {.reach = 0.55f, .particles = 0.5f, .mirrors = 0, .samples = 1},
      {.reach = 0.8f, .particles = 0.75f, .mirrors = 20, .samples = 2},
      {.reach = 1, .particles = 1, .mirrors = 26, .samples = 4},
      // In menus, which show few things, and show them from nearby.
      {.reach = 0.8f, .particles = 0.75f, .mirrors = 0, .samples = 1},
      {.reach = 1, .particles = 1, .mirrors = 20, .samples = 2},
      {.reach = 1, .particles = 1, .mirrors = 32, .samples = 4},
  };
  return kLevels[std::clamp(Screen::qualityLevel, 0, static_cast<int>(std::size(kLevels)) - 1)];
}

}  // namespace engine
