// Compiles courses, which are written as small texts, into all files that the game needs: the level file, the
// track-base file, and the places of the scenery.
//
//   track "Palm Bay" width=7 verge=4 ground=sand
//   at 0 0 1                                   the centre line: x, z and height of its control points; also width=
//   side from=500 to=640 left width=4 : x z y, x z y, ...      a second way; also ground= and surface=
//   ramp at=300 rise=2.4 length=10 gap=12
//   pad boost at=120 length=7 offset=0 width=4                 or ice, jump, sand; racing lines lead over boosts
//   puddle at=150 length=12 offset=-5 width=3                  only there when it rains
//   boxes at=200 count=5
//   coins from=260 to=300 every=5 offset=2
//   check at=400 group=1 radius=12             a gate as wide as the road, where every way leads through it
//   mover type=0 speed=6 at=420 from=-5 to=5 size=1
//   turner type=1 speed=90 at=450 size=1
//   tunnel from=560 to=690                     also bridge; narrow with width=
//   ground ice from=600 to=800                 or another surface; ice reaches from wall to wall, and is level
//   ground sky from=700 to=950                 a road of light, which holds karts whatever way it turns:
//   twist from=720 to=900 turn=360             about its own direction, to the right; a lap ends as it began
//   scenery palm from=0 to=200 right distance=3 every=14 scale=1     a model of content/bundles/scenery; also spread=,
//                                              facing, if it looks at the road
//
// Places are metres along the centre line; lengths in metres; "#" begins a remark.
#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "simulation/Track.h"

namespace sim {

struct TrackError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Scenery {
  std::string kind;
  V3 pos;
  float yaw = 0, scale = 1;
};

struct CompiledTrack {
  Track track;
  std::vector<Scenery> scenery;
  std::vector<Pad> puddles;
  // Lists slots in the same order as the level file, because the order is their only link.
  std::string TrackBase() const;
  Track InTheRain() const;
};

// Throws TrackError with the line.
CompiledTrack CompileTrack(const std::string& text, const std::string& fileName);

}  // namespace sim
