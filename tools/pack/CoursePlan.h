// What a course is built from: its roads, out of its text, and its look.
//
// The look is a table, content/tracks/NAME.lua: `paint` names the colours, `light` the sun or moon, `lamps` what shines
// at night, `land` and `water` what lies beside the road, `names` where the game's name is written on it. Its other
// entries are for the scenes, see courseObjects in content/courses.lua. Paints that a course may leave out: `turnmark`
// and `runoff` for bends, `tuft`, `pebble` and `blossom` for what grows beside the kerb, `dust`, `heap` for snow in
// place of walls, and `trench` for the ground below a jump. Roads of light want `ribbon` and `ribbonrim`, islands in
// the air `islet`, and their bridges `planks`, `beams`, `trestle` and `rope`. A new course is this table, its text
// NAME.track, and its name in content/texts.
#pragma once

#include <vector>

#include "engine/Types.h"
#include "pack/TrackCompiler.h"

namespace pack {

using engine::Color;
using engine::kUp;
using engine::Vector2;
using engine::Vector3;
using sim::Section;

inline Vector3 Of(sim::V3 v) { return {v.x, v.y, v.z}; }
inline float Smooth(float t) { return t = engine::Clamp01(t), t * t * (3 - 2 * t); }

// A random number from 0 to 1 that is always the same for the same place.
float ChanceAt(int x, int y);

// A point on a road's cross-section: metres to the right of the centre line, and up.
inline Vector3 On(const Section& s, float right, float up = 0) { return Of(s.pos + s.right * right + s.up * up); }
// A point at one of the walls, -1 for the left one: metres outwards and up from the wall.
inline Vector3 AtWall(const Section& s, int side, float out = 0, float up = 0) {
  return On(s, side < 0 ? -s.wallLeft - out : s.wallRight + out, up);
}

// A cross-section between two others.
Section Between(const Section& a, const Section& b, float part);

// A colour and how it glows. Glow 0: it is lit by the light around it; 1: it shines by itself.
struct Ink {
  Color color;
  float glow = 0;
};

// The road between two cross-sections. Its ground is the same all along.
struct Piece {
  const Section *a, *b;
  int number, count;  // index of the first section, and number of sections
  uint8_t flags;
  bool isLap;  // false for short cuts

  bool Is(int flag) const { return flags & flag; }
  bool IsIce() const { return a->surface == sim::kIce; }
  bool IsLake() const { return isLap && IsIce(); }
  // A road of light, which nothing carries; see CourseRibbon.cpp.
  bool IsSky() const { return isLap && a->surface == sim::kAntiGravity; }
  // For two colours that alternate along the road, each for so many sections.
  bool Alternates(int sections) const { return number / sections % 2 == 0; }
};

class CoursePlan {
 public:
  CoursePlan(sim::CompiledTrack made, engine::Value look);
  CoursePlan(const CoursePlan&) = delete;

  const sim::CompiledTrack made;
  const sim::Track& track;
  const sim::Road& lap;
  const engine::Value look;
  const bool isNight;       // courses with lamps need shorter pieces
  const bool hasTrestles;   // trestles carry the short cuts, high above the land
  const bool isAfloat;      // its land hangs in the air, and ropes carry its bridges
  std::vector<Piece> road;  // all of it, the lap first

  // Indices beyond the lap's end start over.
  const Section& At(int i) const;
  int Count() const { return static_cast<int>(lap.sections.size()); }
  bool IsOnTrestle(const Piece& piece) const { return hasTrestles && !piece.isLap; }
  // True for points inside the lap.
  bool Surrounds(Vector3 at) const;

  // True on short cuts, and so many metres beside them.
  bool IsNearShortCut(Vector3 at, float metres = 0) const;
  // Where a short cut meets the lap: the cross-section of the other road at this point. With `ofLap` the point is on
  // the lap, and short cuts are searched; otherwise the other way round.
  const Section* OtherRoadAt(Vector3 at, bool ofLap, bool withVerges) const;

  // Reads a colour of the look: `kerb = {"#ff5f58", "#ffffff", glow = 0.4}` has two that alternate.
  Ink Paint(const char* name, bool first = true) const;
  bool Has(const char* paint) const { return !look["paint"][paint].IsNone(); }

 private:
  void Divide(const sim::Road& road);
};

}  // namespace pack
