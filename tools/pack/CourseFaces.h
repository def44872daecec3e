// The coloured faces that a course is made of, and the ways to make them along a road.
#pragma once

#include <initializer_list>
#include <vector>

#include "CoursePlan.h"

namespace pack {

struct Face {
  Vector3 corners[4];  // the last two are one in a triangle
  Ink ink;
  bool indoors = false, land = false, pad = false, road = false;
  Vector2 picture[4];  // of a pad and of the road: where its corners lie on their picture

  Vector3 Normal() const;
  Vector3 Middle() const { return (corners[0] + corners[1] + corners[2] + corners[3]) * 0.25f; }
};

// A corner of what runs along a road, as one looks at its cross-section: metres outwards from where it begins, and up.
struct Corner {
  float out, up;
};

struct Lamp {
  Vector3 at;
  Color color;
  float reach;
};

class CourseFaces {
 public:
  std::vector<Face> all;
  std::vector<Lamp> lamps;  // that shine on them

  // Seen from the side that `towards` points to, whatever the order of its corners.
  Face& Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 towards, Ink ink);
  // A wall, a rail, a ledge: its corners go up the inner side, over its top and down the outer side.
  void Run(const Piece& piece, int side, std::initializer_list<Corner> corners, Ink ink);
  // A post that stands upright on its foot. It has a top unless something lies on it.
  void Post(Vector3 foot, Vector3 along, float wide, float high, Ink ink, bool hasTop = true);
};

// Those who build a course, each its part; see the files of their names.
void BuildRoad(const CoursePlan& plan, CourseFaces& faces);
void BuildBarriers(const CoursePlan& plan, CourseFaces& faces);
void BuildTunnels(const CoursePlan& plan, CourseFaces& faces);
void BuildBridges(const CoursePlan& plan, CourseFaces& faces);

}  // namespace pack
