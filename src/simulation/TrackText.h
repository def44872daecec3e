// The text a track is written in: one statement a line, a word followed by `name value` pairs, `#` begins a comment.
// Lengths are metres, angles degrees. Distances along the road count from the start line.
//
//   name seaside
//   road     width 14 verge 3 material 0 ground 2
//   start    x -60 z 120                        the line lies where the road is nearest to this point
//   corner   x 0 z 200 radius 45 height 4       the road runs from corner to corner and closes by itself
//   stretch  from 20 to 90 width 18 drift 1     what is different there; see Stretch
//   ramp     at 300 length 12 height 1.6 pad 1  ends in a take-off
//   boost    at 120 lane 2 lanes 2 length 8     lanes 0 to 5 from the left
//   boxes    at 200 count 4                     side by side over the width
//   coins    from 210 to 260 across -3 toacross 3 count 6
//   checkpoint at 500 across 0 group 1 radius 6
//   shortcut from 400 to 620 side 1 width 6     followed by its own corners: via x 10 z 20 height 3
//   mover / turner / teleport / scenery         see the structs
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sim {

struct TrackText {
  struct Road {
    float width = 14, verge = 3;  // a verge lies on each side between road and wall
    float material = 0, ground = 2;
  };
  struct Corner {
    float x = 0, z = 0, radius = 40, height = 0;
  };
  // Values that are not set leave the road as it is.
  struct Stretch {
    float from = 0, to = 0;
    std::optional<float> width, leftverge, rightverge, bank, material, leftground, rightground;
    float drift = 0, tunnel = 0, antigravity = 0, collapses = 0, hole = 0;
    float leftopen = 0, rightopen = 0;  // no wall on that side
  };
  struct Ramp {
    float at = 0, length = 10, height = 1.5f, pad = 0;  // pad 1 to 3: a jump pad of that kind
  };
  struct Boost {
    float at = 0, lane = 2, lanes = 2, length = 8, material = 5;
  };
  struct Boxes {
    float at = 0, count = 4, across = 0, gap = 0;  // without a gap they share the width
  };
  struct Coins {
    float from = 0, to = 0, count = 5, across = 0, toacross = 0;
  };
  struct Checkpoint {
    float at = 0, across = 0, group = 1, radius = 6;
  };
  struct Via {
    float x = 0, z = 0, height = 0;
  };
  struct ShortCut {
    float from = 0, to = 0, side = 1, width = 6, material = 3;  // side 1 leaves to the right, -1 to the left
    std::vector<Via> vias;
  };
  struct Mover {
    float type = 0, from = 0, to = 0, across = 0, toacross = 0, speed = 5, count = 1, way = 0, width = 2, height = 2,
          length = 2;
  };
  struct Turner {
    float type = 0, at = 0, across = 0, speed = 45, width = 6, height = 1, length = 0.6f;
  };
  struct Teleport {
    float at = 0, across = 0, radius = 3, to = 0;
  };
  // For the picture only: things in a row beside the road, or one thing without `to`.
  struct Scenery {
    std::string kind;
    float from = 0, to = 0, every = 10, side = 1, distance = 4, scale = 1, turn = 0;
  };

  std::string name;
  Road road;
  float startX = 0, startZ = 0;
  std::vector<Corner> corners;
  std::vector<Stretch> stretches;
  std::vector<Ramp> ramps;
  std::vector<Boost> boosts;
  std::vector<Boxes> boxes;
  std::vector<Coins> coins;
  std::vector<Checkpoint> checkpoints;
  std::vector<ShortCut> shortCuts;
  std::vector<Mover> movers;
  std::vector<Turner> turners;
  std::vector<Teleport> teleports;
  std::vector<Scenery> scenery;
};

// Without a result, `error` says what is wrong in which line.
std::optional<TrackText> ParseTrackText(std::string_view text, std::string& error);

}  // namespace sim
