// A course to look at: its road and the land around it as coloured faces, from the course's text and its look. All
// light is baked into the colours, so that nothing of it is worked out while the game runs.
//
// The look is a table, content/tracks/NAME.lua: `paint` names the colours, `light` the sun or moon, `lamps` what shines
// at night, `land` and `water` what lies beside the road. Its other entries are for the scenes, see courseObjects in
// content/common.lua. A new course is this table, its text NAME.track, Course "NAME" {} in the scenery bundle, and its
// name in content/scenes/courses.lua.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Types.h"
#include "pack/TrackCompiler.h"

namespace pack {

using engine::Color;
using engine::Vector2;
using engine::Vector3;
using sim::Section;

inline Vector3 Of(sim::V3 v) { return {v.x, v.y, v.z}; }
inline float Smooth(float t) { return t = engine::Clamp01(t), t * t * (3 - 2 * t); }

// What a face is painted with. Glow 0: seen by the light that falls on it, 1: shines.
struct Ink {
  Color color;
  float glow = 0;
};

struct Face {
  Vector3 corners[4];  // the last two are one in a triangle
  Ink ink;
  bool indoors = false, land = false, pad = false;
  float from = 0, to = 1;  // of a pad's picture

  Vector3 Normal() const;
  Vector3 Middle() const { return (corners[0] + corners[1] + corners[2] + corners[3]) * 0.25f; }
};

struct Lamp {
  Vector3 at;
  Color color;
  float reach;
};

class CourseShape {
 public:
  static constexpr int kColumns = 3, kRows = 4, kTiles = kColumns * kRows;

  CourseShape(sim::CompiledTrack made, engine::Value look);

  // The faces come in tiles, seen from above like the squares of a map, so that the camera leaves out what lies behind.
  int TileOf(Vector3 at) const;
  // The land under a point, or nothing on a road and under a bridge.
  std::optional<float> GroundAt(float x, float z) const;
  // The colour of a corner in the light that falls there.
  Color Lit(const Face& face, Vector3 at) const;

  struct WaterVertex {
    Vector3 at;
    Color color;
  };
  std::vector<WaterVertex> water;  // quads
  std::vector<Face> faces;

 private:
  // ---- CourseShape.cpp ----
  Ink Paint(const char* name, bool even = true) const;
  // Seen from the side that `towards` points to, whatever the order of its corners.
  Face& Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 towards, Ink ink);
  const Section& At(int i) const;
  static Vector3 Wall(const Section& s, int side, float out, float up);
  static bool IsOpen(const Section& s, int side);
  bool IsInside(float x, float z) const;

  // ---- CourseRoad.cpp ----
  struct RoadPiece {
    Vector3 c[4];  // left and right are as one drives: 0 and 1 on the left, 2 and 3 on the right
    uint8_t kind, surface;
    float from, to;  // along the road
    const Section* section = nullptr;
    bool isSideRoad = false;

    Vector3 Middle() const { return (c[0] + c[2]) * 0.5f; }
  };
  RoadPiece NextPiece(const sim::RoadMesh& road, size_t& i) const;
  void PaintRoads();
  void PaintWall(RoadPiece piece, bool even);
  void PaintAsphalt(const RoadPiece& piece, Ink ink);
  void PaintPlanks(const RoadPiece& piece);
  void PaintBed();
  void PaintMarks();
  void PaintSkidMarks();
  void PaintParapets();
  void PaintBoards();
  void Mark(float at, float length, float left, float width, float height, Ink ink, float drift = 0);
  void Reflector(const Section& s, int side, float out, float height);
  bool HasRail(const Section& s, int side) const;

  // ---- CourseWorks.cpp ----
  void PaintGaps();
  void PaintTunnel();
  void PaintPortal(const Section& s, float way);
  void PaintBridge();
  void PaintTrestle();

  // ---- CourseLand.cpp ----
  struct Spot {
    Vector3 at;
    float away = 0;  // from the edge of the road, negative on it
    bool roofed = false;
  };
  bool IsOnRoad(Vector3 at) const;
  Spot SpotAt(float x, float z, bool meetsRoad = true) const;
  float Hills(float x, float z, float away) const;
  Vector3 GridPoint(int column, int row) const;
  void PaintLand();
  void PaintWater(const std::vector<Spot>& spots, int columns, int rows);
  void PaintSea(int right, int top);
  void PaintSurf(const Face& face);
  Color LandColor(const Face& face, Vector3 at) const;

  // ---- CourseLight.cpp ----
  void LightLamps();
  bool IsUnderBridge(Vector3 at) const;
  Color LightAt(Vector3 at, Vector3 normal, bool indoors) const;

  sim::CompiledTrack course_;
  engine::Value look_;
  const sim::Road& main_;
  struct Carried {
    const Section* section;
    int index;  // on the main road, or -1
  };
  std::vector<Carried> carried_;  // what the land carries, and no bridge
  struct Hill {
    float x, z, radius, height, edge;
  };
  std::vector<Hill> hills_;
  std::vector<Lamp> lamps_;
  Vector3 low_{1e9f, 0, 1e9f}, high_{-1e9f, 0, -1e9f};
  int first_ = -1, last_ = -1;  // sections of the tunnel
  bool trestle_ = false;        // carries the side roads
  bool hasLamps_ = false;       // it is night
  float cell_ = 8;              // of the land's grid
  float waterLevel_ = -1e9f;
  Vector3 sun_;  // towards it
  Color sunColor_, skyColor_, groundColor_, indoorColor_;
};

}  // namespace pack
