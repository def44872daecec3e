// Eases: how a value gets from one number to another in a given time.
#pragma once

#include <functional>

namespace easing {

using EaseFunc = std::function<float(float time, float begin, float change, float duration)>;

enum class EaseType { Linear, Back, Bounce, Circ, Cubic, Expo, Quad, Quart, Quint, Sine, Strong };
enum class InOutType { In, Out, InOut };

// The value at `time` of a change from `begin` by `change` that takes `duration`.
float ValueAt(EaseType type, InOutType kind, float time, float begin, float change, float duration);

// The same with each ease by its name, as in easing::Back::easeOut(time, begin, change, duration).
template <EaseType type>
struct Ease {
  static float easeIn(float t, float b, float c, float d) { return ValueAt(type, InOutType::In, t, b, c, d); }
  static float easeOut(float t, float b, float c, float d) { return ValueAt(type, InOutType::Out, t, b, c, d); }
  static float easeInOut(float t, float b, float c, float d) { return ValueAt(type, InOutType::InOut, t, b, c, d); }
};
struct Linear : Ease<EaseType::Linear> {
  static float easeNone(float t, float b, float c, float d) { return easeIn(t, b, c, d); }
};
using Back = Ease<EaseType::Back>;
using Bounce = Ease<EaseType::Bounce>;
using Circ = Ease<EaseType::Circ>;
using Cubic = Ease<EaseType::Cubic>;
using Expo = Ease<EaseType::Expo>;
using Quad = Ease<EaseType::Quad>;
using Quart = Ease<EaseType::Quart>;
using Quint = Ease<EaseType::Quint>;
using Sine = Ease<EaseType::Sine>;
using Strong = Ease<EaseType::Strong>;

struct EaseUtils {
  // Throws for numbers that are not in the enumerations.
  static EaseFunc GetEaseFunc(EaseType type, InOutType kind);
  // The share of the way, usually 0 to 1. With a duration of 0 the end is reached at once.
  static float GetRate(float time_pass, float duration, const EaseFunc& func);
};

}  // namespace easing
