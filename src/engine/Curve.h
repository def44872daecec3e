// Curves and gradients: a number or a colour as a function of time, distance or any other number.
#pragma once

#include <vector>

#include "engine/Math.h"

namespace engine {

// Passes smoothly through its keys. Before the first key and after the last one it keeps their value.
struct Curve {
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slopes before and after the key
  };
  std::vector<Key> keys;  // in the order of time

  static Curve EaseInOut(float fromTime, float from, float toTime, float to);
  static Curve Linear(float fromTime, float from, float toTime, float to);

  float At(float time) const;
  bool Empty() const { return keys.empty(); }

  // All three take a list of time, value, time, value ... Smooth: level where the curve turns, and without a kink where
  // a loop closes. Straight: straight lines between the points. Steps: keeps each value until the next point.
  void SetSmooth(const std::vector<float>& points);
  void SetStraight(const std::vector<float>& points);
  void SetSteps(const std::vector<float>& points);
  // With slopes: time, value, in, out, time, value ...
  void SetKeys(const std::vector<float>& numbers);
  std::vector<float> Keys() const;
};

struct Gradient {
  std::vector<float> times;  // ascending, one for each colour
  std::vector<Color> colors;

  // White when it has no colours.
  Color At(float time) const;
};

void DescribeCurves();

}  // namespace engine
