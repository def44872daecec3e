// A picture of a race from above: the road with distances, the path of every kart, and marks for events.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/Track.h"

class Picture {
 public:
  explicit Picture(const sim::Track& track);

  // Colours are red, green, blue, alpha from the lowest byte on; sizes are metres.
  void Line(sim::V3 from, sim::V3 to, float width, uint32_t color);
  void Spot(sim::V3 at, float radius, uint32_t color);
  void Save(const char* path) const;

 private:
  void DrawRoads(const sim::Track& track);
  void DrawMarks(const sim::Track& track);
  void Number(sim::V3 at, int number, uint32_t color);
  void Triangle(sim::V3 a, sim::V3 b, sim::V3 c, uint32_t color);
  void Blend(int x, int y, uint32_t color);

  float scale_ = 1;  // pixels a metre
  sim::V3 corner_;   // bottom left
  int width_ = 0, height_ = 0;
  std::vector<uint32_t> pixels_;
};
