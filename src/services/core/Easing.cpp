/*
 * Turns elapsed time into a value by way of a curve on the share of time. A table holds the curves
 * by ease and direction; GetEaseFunc picks one and wraps it with the scaling to begin and change,
 * and ValueAt calls the wrapped function at once. Most curves are written only in their
 * slow-starting form, from which the templates derive the other directions by mirroring.
 */
#include "core/Easing.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace easing {

namespace {

// Maps the share of time that has passed to the share of the way, both 0 to 1. Each ease is made from the one that
// begins slowly.
using Way = float (*)(float part);

constexpr float kPi = 3.14159265f, kOvershoot = 1.70158f, kOvershootBothWays = kOvershoot * 1.525f;

float Linear(float t) { return t; }
template <int Power>
float PowerOf(float t) {
  float result = t;
  for (int i = 1; i < Power; ++i) result *= t;
  return result;
}
template <bool BothWays>
float Back(float t) {
  constexpr float s = BothWays ? kOvershootBothWays : kOvershoot;
  // Negative while t is below s / (s + 1), so the value first moves backwards: with the smaller s,
  // t = 0.5 gives about -0.088.
  return t * t * ((s + 1) * t - s);
}
float Circ(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float SineBothWays(float t) { return 1 - std::cos(t * kPi); }  // of the first half, which is given as 0 to 1
float Bounce(float t) {
  constexpr float kHeight = 7.5625f, kWidth = 2.75f;
  // The parabolas describe the bounce at the end of the way, so time and result are both mirrored
  // to get the slow start. Neighbouring pieces meet at height 1: at u = 1 / 2.75 the first gives
  // 7.5625 / 7.5625.
  float u = 1 - t;
  float out = 0;
  if (u < 1 / kWidth)
    out = kHeight * u * u;
  else if (u < 2 / kWidth)
    u -= 1.5f / kWidth, out = kHeight * u * u + 0.75f;
  else if (u < 2.5f / kWidth)
    u -= 2.25f / kWidth, out = kHeight * u * u + 0.9375f;
  else
    u -= 2.625f / kWidth, out = kHeight * u * u + 0.984375f;
  return 1 - out;
}

template <Way In>
float EaseIn(float t) {
  return In(t);
}
template <Way In>
float EaseOut(float t) {
  return 1 - In(1 - t);
}
template <Way In>
float EaseInOut(float t) {
  // Each half runs the curve at double speed and half height. For the square, t = 0.25 gives 0.125
  // and t = 0.75 gives 0.875.
  return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

// The exponential curve never reaches 0 and 1 by itself, so its ends are set.
float ExpoIn(float t) { return t == 0 ? 0 : std::pow(2.0f, 10 * (t - 1)) - 0.001f; }
float ExpoOut(float t) { return t == 1 ? 1 : 1 - std::pow(2.0f, -10 * t); }
float ExpoInOut(float t) {
  if (t == 0 || t == 1) return t;
  float u = 2 * t - 1;
  return u < 0 ? std::pow(2.0f, 10 * u) / 2 : 1 - std::pow(2.0f, -10 * u) / 2;
}
// A half wave of the cosine already covers both halves, so nothing is mirrored; it runs from 0 to
// 2 and is halved.
float SineInOut(float t) { return SineBothWays(t) / 2; }

template <Way In, Way BothWays = In>
constexpr std::array<Way, 3> kKinds{&EaseIn<In>, &EaseOut<In>, &EaseInOut<BothWays>};

// Indexed by EaseType, then by InOutType.
constexpr std::array<std::array<Way, 3>, 11> kWays{{
    kKinds<&Linear>,
    kKinds<&Back<false>, &Back<true>>,
    kKinds<&Bounce>,
    kKinds<&Circ>,
    kKinds<&PowerOf<3>>,
    {&ExpoIn, &ExpoOut, &ExpoInOut},
    kKinds<&PowerOf<2>>,
    kKinds<&PowerOf<4>>,
    kKinds<&PowerOf<5>>,
    {&EaseIn<&Sine>, &EaseOut<&Sine>, &SineInOut},
    kKinds<&PowerOf<5>>,
}};

}  // namespace

float ValueAt(EaseType type, InOutType kind, float time, float begin, float change, float duration) {
  return EaseUtils::GetEaseFunc(type, kind)(time, begin, change, duration);
}

EaseFunc EaseUtils::GetEaseFunc(EaseType type, InOutType kind) {
  // Both lookups check the range, and a negative number becomes a huge index, so it throws as
  // well.
  Way way = kWays.at(static_cast<size_t>(type)).at(static_cast<size_t>(kind));
  return [way](float time, float begin, float change, float duration) { return begin + change * way(time / duration); };
}

float EaseUtils::GetRate(float time_pass, float duration, const EaseFunc& func) {
  // Must come before the division. The share is clamped here, whereas the functions from
  // GetEaseFunc take time as it is.
  if (duration <= 0) return 1;
  float part = std::clamp(time_pass / duration, 0.0f, 1.0f);
  return func ? func(part, 0, 1, 1) : part;
}

}  // namespace easing
