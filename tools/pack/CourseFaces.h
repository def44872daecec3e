// The coloured faces that a course is made of, and functions to make them along a road.
#pragma once

#include <initializer_list>
#include <vector>

#include "CoursePlan.h"

namespace pack {

struct Face {
  Vector3 corners[4];  // in a triangle the last two are equal
  Ink ink;
  bool indoors = false, land = false, cliff = false, pad = false, road = false, ice = false,
       ground = false,  // a road with all beside it up to the wall, and what is painted there
      flows = false,    // a road of light
      soft = false;     // lit as if it were level
  Vector2 picture[4];   // for pads and roads: texture coordinates of the corners

  Vector3 Normal() const;
  Vector3 Middle() const { return (corners[0] + corners[1] + corners[2] + corners[3]) * 0.25f; }
};

// A corner of a profile that runs along a road: metres outwards and up from where the profile begins.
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

  // Adds a face that is visible from the side that `towards` points to, whatever the order of its corners.
  Face& Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 towards, Ink ink);
  // Builds a wall, rail or ledge. The profile's corners go up the inner side, over the top and down the outer side.
  void Run(const Piece& piece, int side, std::initializer_list<Corner> corners, Ink ink);
  // Builds an upright post. It needs no top when something lies on it.
  void Post(Vector3 foot, Vector3 along, float wide, float high, Ink ink, bool hasTop = true);
};

// Each of these builds one part of a course; see the files of the same names.
void BuildRoad(const CoursePlan& plan, CourseFaces& faces);
void BuildBarriers(const CoursePlan& plan, CourseFaces& faces);
void BuildTunnels(const CoursePlan& plan, CourseFaces& faces);
void BuildBridges(const CoursePlan& plan, CourseFaces& faces);
void BuildRibbons(const CoursePlan& plan, CourseFaces& faces);

}  // namespace pack
