// The clock of a race with others. It is the one on the wall, because such a race waits for no slow picture. And how
// long the other side takes to answer.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

class RaceClock {
 public:
  // Seconds since the last call.
  float Passed();

  // The time stamp of a ping, once in `pause` seconds; it comes back as it was. What the player sees is the answer to
  // the newest one.
  std::optional<int64_t> Ping(float passed, float pause);
  void HearPing(int64_t stamp) const;

 private:
  using Clock = std::chrono::steady_clock;
  static int64_t Ticks();

  Clock::time_point updated_ = Clock::now();
  float sincePing_ = 0;
  int64_t pingedAt_ = 0;
};
