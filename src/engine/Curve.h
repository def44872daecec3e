// Numbers and colours that follow from a number: over time, over a distance, over anything.
#pragma once

#include <vector>

#include "engine/Math.h"

namespace engine {

// Goes smoothly through its keys, and holds the first and the last value beyond them.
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

  // From a list of time, value, time, value ... Smooth: level where the curve turns, and without a kink where its end
  // meets its beginning. Straight: from key to key. Steps: every value until the next key.
  void SetSmooth(const std::vector<float>& points);
  void SetStraight(const std::vector<float>& points);
  void SetSteps(const std::vector<float>& points);
  // With the slopes: time, value, in, out ...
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
