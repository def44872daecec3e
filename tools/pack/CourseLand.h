// The land that carries the roads, as a grid of heights, and the water in it.
//
// The grid passes below the roads. Along both sides of a road runs a bank, which joins the land a few metres away and
// rises to the wall. So every road meets the land, whatever its line.
//
// With `floats = {wide, deep}` in the look the land ends so many metres beside the roads, and hangs in the air as
// islands, which are the deeper the wider they are.
#pragma once

#include <optional>
#include <vector>

#include "CourseFaces.h"

namespace pack {

class CourseLand {
 public:
  explicit CourseLand(const CoursePlan& plan);

  // Height of the land at a point; none on a road or under a bridge.
  std::optional<float> GroundAt(float x, float z) const;
  // Sand by the water, layers of rock, snow on high land.
  Color ColorAt(const Face& face, Vector3 at) const;

  void BuildLand(CourseFaces& faces) const;

  struct WaterCorner {
    Vector3 at;
    Color color;
  };
  // Both are quads.
  std::vector<WaterCorner> Water() const;
  std::vector<WaterCorner> Surf(const CourseFaces& faces) const;

 private:
  // How a point lies relative to the roads that the land carries.
  struct Lie {
    float height = 0;   // height of the roads around it, where nearer ones count more
    float away = 1e9f;  // metres from the edge of the nearest road, negative on it
    const Section* nearest = nullptr;
    bool isRoofed = false;  // the nearest road runs below, in a tunnel
    float roofed = 0;       // share of the surrounding roads that run in tunnels
  };
  struct Carried {
    const Section* section;
    float roof;  // metres by which the land is higher than the road: in tunnels; below 0 under a leap
  };
  // Something that the land must stay below: a bridge, or the water under a jump.
  struct Span {
    Vector3 from, to;  // of its bed
    float half;        // half the width

    float LimitAt(float x, float z) const;
  };
  struct Bank {
    Vector3 wall, shoulder, foot;
  };
  struct Shore {
    std::optional<float> level;
    float rise, over, rough;
  };
  struct Hill {
    float x, z, radius, height, edge;
  };
  struct Point {
    Vector3 at;
    float away;
    bool isRoofed;
    float inland;  // metres from the rim of an island, negative beyond it
  };
  // Where an island ends before its road does.
  struct Cape {
    Vector3 at, out;

    float AheadOf(float x, float z, const Lie& lie) const;
  };

  void FindRoads();
  void DigChannel(int gap);
  Vector3 BesideMouth(Vector3 at) const;
  Shore ReadShore(const char* name) const;
  Lie LieOf(float x, float z) const;
  float HeightAt(float x, float z, const Lie& lie) const;
  float GridHeight(float x, float z) const;
  const Point& At(int column, int row) const { return points_[static_cast<size_t>(row * (columns_ + 1) + column)]; }

  float InlandAt(float x, float z, const Lie& lie) const;
  void BuildTriangle(CourseFaces& faces, const Point& a, const Point& b, const Point& c) const;
  void BuildAfloat(CourseFaces& faces, const Point& a, const Point& b, const Point& c) const;
  std::optional<Bank> BankAt(const Section& s, int side) const;
  void BuildBank(CourseFaces& faces, const Piece& piece, int side) const;
  void BuildBrook(CourseFaces& faces, const Span& channel) const;
  void AddFace(CourseFaces& faces, Vector3 a, Vector3 b, Vector3 c, Vector3 d) const;
  Color WaterColor(float depth) const;
  void AddSea(std::vector<WaterCorner>& water) const;
  std::vector<WaterCorner> Clouds() const;

  const CoursePlan& plan_;
  std::vector<Carried> carried_;
  std::vector<Span> spans_, channels_;
  std::vector<Hill> hills_;
  std::vector<Cape> capes_;
  Shore inside_, outside_;
  float cell_;                  // metres between points of the grid
  float afloat_, deep_;         // width of islands beside the road, and how deep they are for each metre of it
  std::optional<float> water_;  // height of the water
  bool isFrozen_;               // roads of ice are its surface
  Vector3 corner_;              // of the grid
  int columns_ = 0, rows_ = 0;
  std::vector<Point> points_;
};

}  // namespace pack
