// What a course is built from: its roads, out of its text, and its look.
//
// The look is a table, content/tracks/NAME.lua: `paint` names the colours, `light` the sun or moon, `lamps` what shines
// at night, `land` and `water` what lies beside the road, `names` where the game's name is written on it. Its other
// entries are for the scenes, see courseObjects in content/courses.lua. Paints that a course may leave out: `lane` for
// the outer lanes, `turnmark` and `runoff` for bends, `tuft`, `pebble` and `blossom` for what grows beside the kerb,
// and `dust`. A new course is this table, its text NAME.track, and its name in content/courses.lua.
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

// A point on a road's cross-section: metres to the right of its middle, and up.
inline Vector3 On(const Section& s, float right, float up = 0) { return Of(s.pos + s.right * right + s.up * up); }
// A point at one of its walls, -1 is the left one: metres outwards from there, and up.
inline Vector3 AtWall(const Section& s, int side, float out = 0, float up = 0) {
  return On(s, side < 0 ? -s.wallLeft - out : s.wallRight + out, up);
}

// One between two others.
Section Between(const Section& a, const Section& b, float part);

// What something is painted with. Glow 0: seen by the light that falls on it, 1: shines.
struct Ink {
  Color color;
  float glow = 0;
};

// The road between two cross-sections. All along it lies on the same ground.
struct Piece {
  const Section *a, *b;
  int number, count;  // of its first section, and how many it spans
  uint8_t flags;
  bool isLap;  // and no short cut

  bool Is(int flag) const { return flags & flag; }
  // Two colours take turns along the road, one every so many sections.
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
  const bool isNight;       // it has lamps, and so finer pieces to light
  const bool hasTrestles;   // they carry the short cuts, and the land lies far below
  std::vector<Piece> road;  // all of it, the lap first

  // Sections of the lap go round.
  const Section& At(int i) const;
  int Count() const { return static_cast<int>(lap.sections.size()); }
  bool IsOnTrestle(const Piece& piece) const { return hasTrestles && !piece.isLap; }
  // Whether the lap goes around a point.
  bool Surrounds(Vector3 at) const;

  // Where two roads meet: the cross-section of the other one that a point lies on, of a short cut for the lap and of
  // the lap for a short cut.
  const Section* OtherRoadAt(Vector3 at, bool ofLap, bool withVerges) const;

  // `kerb = {"#ff5f58", "#ffffff", glow = 0.4}`: two colours take turns.
  Ink Paint(const char* name, bool first = true) const;
  bool Has(const char* paint) const { return !look["paint"][paint].IsNone(); }

 private:
  void Divide(const sim::Road& road);
};

}  // namespace pack
