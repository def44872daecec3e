// Makes the control word, which the simulation reads, from the player's steering and buttons.
#pragma once

#include <cmath>
#include <optional>

#include "simulation/Contract.h"

namespace hud {

constexpr uint32_t kDriftSides = CTL_DRIFT_LEFT | CTL_DRIFT_RIGHT;

// The stick's x, -1 to 1, as the control word has it: 0 to 200, rounded to the nearest, halves to the even number.
inline uint8_t SteerOf(float x) { return static_cast<uint8_t>(std::nearbyint(x * 100.0f + 100.0f)); }

// Adds the side of the drift to the word. A drift that has begun keeps its side; a new one takes the side that the
// player steers to. `turn` is the kart's KartTurnStatus; without a kart there is no drift.
inline uint32_t WithDriftSide(uint32_t ctrl, std::optional<uint32_t> turn, uint8_t steer) {
  if (!(ctrl & CTL_JUMP)) return ctrl;
  if (!turn) return ctrl & ~kDriftSides;
  if (*turn == TS_DRIFT_LEFT) return ctrl & ~CTL_DRIFT_RIGHT;
  if (*turn == TS_DRIFT_RIGHT) return ctrl & ~CTL_DRIFT_LEFT;
  ctrl &= ~kDriftSides;
  return steer < kSteerStraight ? ctrl | CTL_DRIFT_LEFT : steer > kSteerStraight ? ctrl | CTL_DRIFT_RIGHT : ctrl;
}

inline uint32_t Switched(uint32_t ctrl, uint32_t bits, bool on) { return on ? ctrl | bits : ctrl & ~bits; }

}  // namespace hud
