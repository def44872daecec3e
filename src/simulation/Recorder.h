// Keeps how a kart drove, as poses and not as what its driver did: a drive looks the same when the tables have changed.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "simulation/Packed.h"
#include "simulation/World.h"

namespace sim {

class Recording {
 public:
  struct Sample {
    float time = 0;
    V3 pos;
    Q4 rot;
    float speed = 0, distance = 0, jump = 0, yaw = 0;
    uint32_t status = 0, word = 0;
    int16_t lap = 0;
  };
  struct Drive {
    uint8_t kart = 0;
    std::vector<Sample> samples;
    std::vector<std::pair<float, Event>> events;
  };
  std::vector<Drive> drives;

  // To be called after each step, with its events. Samples lie as far apart as the kart's way allows, up to `most`
  // seconds.
  void Keep(const World& world, std::span<const Event> events, bool all, float most, float longest);
  std::vector<uint8_t> Write() const;
  // False, with the reason, for bytes that are no recording of this course.
  bool Read(const std::vector<uint8_t>& bytes, const Track& track, std::string& problem);

  // Puts a kart where the drive was at this time, and tells the drive's events since `from`, the time of the last call.
  // The first ones have the time 0. False when the drive has ended.
  bool Play(World& world, int kart, size_t drive, float from, float time) const;

 private:
  const Sample& Latest(size_t drive) const;

  std::vector<std::vector<Sample>> pending_;  // samples since the last one that was kept
};

}  // namespace sim
