/*
 * Times frames and ping round trips for networked races; a stamp leaves through Ping and returns
 * through HearPing, which shows the trip in milliseconds.
 */
#include "online/RaceClock.h"

#include <utility>

#include "setup/RzData.h"

float RaceClock::Passed() {
  Clock::time_point now = Clock::now();
  return std::chrono::duration<float>(now - std::exchange(updated_, now)).count();
}

// 100 nanoseconds each.
int64_t RaceClock::Ticks() {
  using Tick = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  return std::chrono::duration_cast<Tick>(Clock::now().time_since_epoch()).count();
}

std::optional<int64_t> RaceClock::Ping(float passed, float pause) {
  sincePing_ += passed;
  // With a pause of 3, a sum of exactly 3 seconds sends nothing yet.
  if (sincePing_ <= pause) return {};
  sincePing_ = 0;
  return pingedAt_ = Ticks();
}

void RaceClock::HearPing(int64_t stamp) const {
  constexpr int64_t kMillisecond = 10'000;
  // An answer to an older ping is ignored.
  if (stamp == pingedAt_) RzData::Instance().net_ping = (Ticks() - stamp) / kMillisecond;
}
