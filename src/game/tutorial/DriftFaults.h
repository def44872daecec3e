// What goes wrong when somebody drifts on his own.
#pragma once

#include <optional>
#include <utility>

enum class DriftFault { NotSteered, TooSlow, TooEarly, TooLate, WrongSide };

// How player and kart are in one frame. Sides are -1 left, 1 right, 0 none.
struct DriftMoment {
  bool isHeld = false;  // the button
  bool isSteered = false;
  bool isReady = false;  // letting go would boost
  int side = 0;          // of the drift
};

// Follows the tries, and says of each one that fails, as it ends, why.
class DriftTries {
 public:
  // `bend` is the side to which the road turns.
  std::optional<DriftFault> Follow(const DriftMoment& now, int bend) {
    const DriftMoment before = std::exchange(before_, now);
    if (now.isHeld && !before.isHeld) press_ = {};
    press_.isSteered |= now.isHeld && now.isSteered;
    press_.hasDrifted |= now.side != 0;
    if (before.side != 0 && now.side == 0) {
      if (before.side * bend < 0) return DriftFault::WrongSide;
      if (now.isHeld) return DriftFault::TooLate;  // it has come to its end by itself, and without a boost
      if (!before.isReady) return DriftFault::TooEarly;
    }
    if (before.isHeld && !now.isHeld && !press_.hasDrifted)
      return press_.isSteered ? DriftFault::TooSlow : DriftFault::NotSteered;
    return std::nullopt;
  }

 private:
  DriftMoment before_;
  struct {
    bool isSteered = false, hasDrifted = false;
  } press_;  // of the button, the last one
};
