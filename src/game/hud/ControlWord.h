// How what the hands say becomes the control word: values into values.
#pragma once

#include <cmath>
#include <optional>

#include "simulation/Contract.h"

namespace hud {

constexpr uint32_t kDriftSides = CTL_DRIFT_LEFT | CTL_DRIFT_RIGHT;
constexpr uint32_t kItemUse = CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM;
constexpr uint32_t kTaps = kItemUse | CTL_RESPAWN;  // sent once

// To the nearest step, halves to the even one.
inline uint8_t SteerOf(float x) { return static_cast<uint8_t>(std::nearbyint(x * 100.0f + 100.0f)); }

// A drift that has begun keeps its side; before that, the wheel says it. Without a kart nobody drifts.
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
