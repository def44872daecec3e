// One race track as the simulation drives on it: a net of gates joined by strips of road, and what stands on the road.
// A strip is a row of cross-sections; whoever is on the road remembers his strip and row, so that the ground below him
// is one small look-up, also on bridges and in tunnels that lie above each other.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "simulation/DetMath.h"

namespace sim {

inline constexpr int kRacingLines = 4;
inline constexpr int kRoadColumns = 9;     // points of a cross-section: verge, six lanes, verge
inline constexpr uint8_t kNoGround = 255;  // in place of a material: a hole
inline constexpr int kMaxGridSlots = 8;
inline constexpr int kMaxCheckpoints = 128;
inline constexpr int kMaxMovingObjects = 16;  // movers, and again turners

// What holds at a cross-section of the road.
enum RoadMark : uint32_t {
  kDriftSection = 1,  // a bend that is best drifted
  kAntiGravity = 2,   // gravity pulls towards the road, not down
  kLeftWall = 4,      // without a wall one can fall off that side
  kRightWall = 8,
  kJumpPad1 = 16,  // whoever takes off here makes a big jump
  kJumpPad2 = 32,
  kJumpPad3 = 64,
  kCollapses = 128,  // falls away when the race's collapse time has come
  kTunnel = 256,
};
inline constexpr uint32_t kJumpPads = kJumpPad1 | kJumpPad2 | kJumpPad3;

// A cross-section of the road. Offsets are metres to the right of the centre line.
struct RoadRow {
  Vec3 centre;
  Vec3 right;
  Vec3 up;
  Vec3 forward;
  float along = 0;                          // metres from the start line; on a short cut as on the main road beside it
  float bend = 0;                           // 1 / radius of the fastest line here, positive to the right
  uint32_t marks = 0;                       // RoadMark
  std::array<float, kRacingLines> lines{};  // offsets of the computer drivers' lines
  std::array<float, kRoadColumns> offsets{};          // ascending; the first and last are the edges
  std::array<float, kRoadColumns> heights{};          // above the centre, along `up`
  std::array<uint8_t, kRoadColumns - 1> materials{};  // of the cells up to the next row
};

// A stretch of road between two gates; its first row stands in the one, its last row in the other.
struct Strip {
  int32_t fromGate = 0;
  int32_t toGate = 0;
  int32_t firstRow = 0;
  int32_t rowCount = 0;
  int32_t isShortCut = 0;
};

// Way points of the lap. Gate 0 is the start and finish line; main gates follow in driving order, then those of short
// cuts.
struct Gate {
  Vec3 position;
  Quat rotation;  // forward along the road
  float along = 0;
  int32_t canRespawn = 1;
  std::vector<int32_t> strips;        // that begin here; the main road first
  std::vector<int32_t> stripsBefore;  // that end here, likewise
};

struct Pose {
  Vec3 position;
  Quat rotation;
};

struct CheckpointSlot {
  Vec3 position;
  int32_t group = 0;
  float radius = 0;
};

enum class MoverWay : uint8_t { Return, Circle, Restart };

// One or more equal bodies that travel along a path.
struct Mover {
  int32_t id = 0;
  int32_t type = 0;  // which of the scene's models
  MoverWay way = MoverWay::Return;
  float speed = 0;  // metres per second
  Vec3 halfSize;
  std::vector<Pose> path;
  std::vector<float> phases;  // 0 to 1: where on the path each body starts
};

struct Turner {
  int32_t id = 0;
  int32_t type = 0;
  Pose pose;
  float degreesPerSecond = 0;  // about its own up axis
  Vec3 halfSize;
};

struct Teleport {
  Vec3 centre;
  float radius = 0;
  Pose target;
};

struct TrackData {
  float lapLength = 0;
  std::vector<Gate> gates;
  std::vector<Strip> strips;  // strip i runs from gate i to the next one, then follow the short cuts
  std::vector<RoadRow> rows;
  std::vector<Pose> grid;
  std::vector<Vec3> boxes;
  std::vector<Vec3> coins;
  std::vector<CheckpointSlot> checkpoints;
  std::vector<Mover> movers;
  std::vector<Turner> turners;
  std::vector<Teleport> teleports;
};

// Takes the bytes of a level file. On bad bytes: says what is wrong and leaves `track` as it was.
bool ReadTrackData(std::span<const uint8_t> bytes, TrackData& track, std::string& error);
std::vector<uint8_t> WriteTrackData(const TrackData& track);

// Where on the road somebody is; -1: not known yet. Part of a race's state.
struct RoadPlace {
  int32_t strip = -1;
  int32_t row = 0;  // within the strip
};

struct Ground {
  Vec3 point;  // on the surface, below or above the asked position
  Vec3 normal;
  Vec3 forward;        // along the road, in the surface
  float height = 0;    // of the asked position above the surface, negative below
  float across = 0;    // metres to the right of the centre line
  float leftEdge = 0;  // edges of the road as values of `across`
  float rightEdge = 0;
  float along = 0;  // metres from the start line, 0 to lapLength
  float bend = 0;
  uint32_t marks = 0;
  int32_t material = 0;  // row of the road materials, or kNoGround; beyond an edge without a wall there is none either
};

// The ground at a position. `place` is where the asker was the last time, and is brought up to date.
Ground GroundAt(const TrackData& track, Vec3 position, RoadPlace& place);

// The place of a position that has no history: a grid slot, the end of a teleport. Looks at the whole road.
RoadPlace FindPlace(const TrackData& track, Vec3 position);

// A place on the main road from its distance to the start line, for respawns and whatever follows the road by itself.
// `along` may be below 0 or above the length of a lap.
Pose PoseOnRoad(const TrackData& track, float along, float across, RoadPlace* place = nullptr);

// The offset of a racing line (0 to 3; -1 is the centre line) at a distance.
float LineOffset(const TrackData& track, int line, float along);

}  // namespace sim
