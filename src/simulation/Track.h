// A course: roads made of cross-sections two metres apart. A place is known by its road, its section and how far it
// lies from the centre line, so that finding the ground takes no search, on bridges as on banked bends.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "simulation/Contract.h"
#include "simulation/DetMath.h"

namespace sim {

constexpr float kSpacing = 2;  // metres between sections
constexpr int kLines = 5;      // racing lines; 0 is the centre
constexpr int kMostRoads = 8;

// Rows of the road-material table, as tracks use them.
enum Surface : uint8_t { kAsphalt, kBoostPad, kGrass, kSand, kIce, kJumpPad, kAntiGravity, kPuddle, kSurfaces };

struct Section {
  enum Flag : uint8_t { Gap = 1, OpenLeft = 2, OpenRight = 4, Collapses = 8, NoRespawn = 16, Tunnel = 32, Bridge = 64 };
  V3 pos, forward, right, up;
  float edgeLeft = 0, edgeRight = 0;  // of the road, as distances from the centre line
  float wallLeft = 0, wallRight = 0;  // verges lie between edge and wall
  uint8_t surface = kAsphalt, verge = kGrass, flags = 0;
  float line[kLines] = {};  // where each racing line crosses, positive to the right
  float bend = 0;           // of the best line, per metre; positive to the right
};

struct Road {
  std::vector<Section> sections;
  bool loop = false;
  // A side road leaves the main one and comes back to it; both are places along the main road.
  float from = 0, to = 0;

  float Length() const { return static_cast<float>(loop ? sections.size() : sections.size() - 1) * kSpacing; }
  int Next(int section) const {
    return section + 1 < static_cast<int>(sections.size()) ? section + 1 : loop ? 0 : section;
  }
  int Before(int section) const { return section > 0 ? section - 1 : loop ? static_cast<int>(sections.size()) - 1 : 0; }
};

// Another surface on part of the road.
struct Pad {
  uint8_t road = 0, surface = kBoostPad;
  float from = 0, to = 0, left = 0, right = 0;
};
struct Pose {
  V3 pos;
  Q4 rot;
};
struct Checkpoint {
  V3 pos;
  uint8_t group = 1;
  float radius = 6;
};
// Travels to and fro along its points, or turns where it stands. Karts that touch it are thrown aside.
struct Mover {
  int16_t id = 0, type = 0;
  bool turns = false;
  float speed = 0;  // metres, or degrees, a second
  V3 box;           // half its size
  std::vector<Pose> path;
};

// Where something stands on the course.
struct Place {
  int16_t road = 0, section = 0;
  float part = 0;    // of the way to the next section
  float offset = 0;  // to the right of the centre line
  float height = 0;  // above the ground
};

class Track {
 public:
  std::string name;
  std::vector<Road> roads;  // the first one is the main road, a loop
  std::vector<Pad> pads;
  std::vector<Pose> grid;
  std::vector<V3> boxes, coins;
  std::vector<Checkpoint> checkpoints;
  std::vector<Mover> movers;

  // The level file. Reading checks every number; the reason is in `problem` when nothing comes back.
  std::vector<uint8_t> Write() const;
  static std::optional<Track> Read(const uint8_t* data, size_t size, std::string& problem);

  // Follows a place to where a point is now. A few steps, because things move little.
  void Follow(Place& place, V3 point) const;
  // Whether anything of a race can be there: numbers from outside are asked this before they count.
  bool Reaches(V3 point) const;
  // The nearest place of all, for things that have jumped.
  Place Find(V3 point) const;
  // Like Follow on another road that runs beside this one; false when the point is not on it, so many metres inside of
  // its walls.
  bool Switch(Place& place, V3 point, float inside = 0) const;

  struct Ground {
    V3 point, up, forward, right;
    float edgeLeft, edgeRight, wallLeft, wallRight;
    uint8_t flags;
  };
  Ground GroundAt(const Place& place) const;
  uint8_t SurfaceAt(const Place& place) const;  // as a number of `Surface`
  uint8_t SurfaceBelowPads(const Place& place) const;
  V3 PointAt(int road, float along, float offset, float height = 0) const;
  V3 LinePoint(const Place& from, float ahead, int line) const;
  float BendAhead(const Place& from, float ahead) const;

  // Metres along the main road; side roads count as the stretch they stand in for.
  float Along(const Place& place) const;
  float LapLength() const { return roads[0].Length(); }

 private:
  void Measure();
  V3 low_{-1e6f, -1e6f, -1e6f}, high_{1e6f, 1e6f, 1e6f};  // of a course that was read: all of it, and some way around
};

}  // namespace sim
