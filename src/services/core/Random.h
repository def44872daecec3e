// Random numbers for the game and its scripts. The race simulation has its own, so that races are repeatable.
#pragma once

#include <random>

struct Random {
  static std::mt19937& Generator() {
    static std::mt19937 generator{std::random_device{}()};
    return generator;
  }
  // min up to, not including, max; min when the range is empty.
  static int Range(int min, int max) {
    return max <= min ? min : std::uniform_int_distribution<int>(min, max - 1)(Generator());
  }
  // Both ends are possible.
  static float Range(float min, float max) {
    return min + (max - min) * (static_cast<float>(Generator()()) / 4294967295.0f);
  }
};
