// Ways to get from one value to another in a given time.
#pragma once

#include <functional>

namespace easing {

using EaseFunc = std::function<float(float time, float begin, float change, float duration)>;

enum class EaseType { Linear, Back, Bounce, Circ, Cubic, Expo, Quad, Quart, Quint, Sine, Strong };
enum class InOutType { In, Out, InOut };

struct EaseUtils {
  // Throws for values outside of the enumerations.
  static EaseFunc GetEaseFunc(EaseType type, InOutType kind);
  // How far it has come, 0 to 1 for most ways; a duration of 0 is over at once.
  static float GetRate(float time_pass, float duration, const EaseFunc& func);
};

}  // namespace easing
