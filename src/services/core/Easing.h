// Eases: how a value gets from one number to another in a given time.
#pragma once

#include <functional>

namespace easing {

using EaseFunc = std::function<float(float time, float begin, float change, float duration)>;

enum class EaseType { Linear, Back, Bounce, Circ, Cubic, Expo, Quad, Quart, Quint, Sine, Strong };
enum class InOutType { In, Out, InOut };

struct EaseUtils {
  // Throws for numbers that are not in the enumerations.
  static EaseFunc GetEaseFunc(EaseType type, InOutType kind);
  // The share of the way, usually 0 to 1. With a duration of 0 the end is reached at once.
  static float GetRate(float time_pass, float duration, const EaseFunc& func);
};

}  // namespace easing
