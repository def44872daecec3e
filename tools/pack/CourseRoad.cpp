// The road itself, what is painted on it, and what keeps the karts on it.
#include <cmath>

#include "CourseShape.h"

using namespace engine;

namespace pack {

using sim::RoadMesh;

static bool IsStraight(Vector3 a, Vector3 b, Vector3 c) {
  constexpr float kMost = 0.14f;  // metres that nobody misses
  Vector3 way = (c - a).Normalized(), off = b - a - way * Dot(b - a, way);
  return off.LengthSquared() < kMost * kMost;
}

// The next piece of the road's mesh. Two in a row make one, and four of them where the road is nearly straight and no
// lamp lights it; `i` goes on behind them.
CourseShape::RoadPiece CourseShape::NextPiece(const RoadMesh& road, size_t& i) const {
  auto corner = [&](size_t quad, size_t k) -> const RoadMesh::Vertex& {
    return road.vertices[road.indices[quad + (k < 3 ? k : 5)]];
  };
  const RoadMesh::Vertex& first = corner(i, 0);
  RoadPiece piece{{Of(first.pos), Of(corner(i, 1).pos), Of(corner(i, 2).pos), Of(corner(i, 3).pos)},
                  first.kind,
                  first.surface,
                  first.v,
                  corner(i, 1).v};
  auto number = static_cast<int>(first.v / sim::kSpacing);
  bool merges =
      first.kind != RoadMesh::PadKind && number % 2 == 0 && (!trestle_ || course_.track.Find(first.pos).road == 0);
  for (size_t count : {4, 2}) {
    size_t last = i + 6 * (count - 1);
    bool joined = merges && last + 5 < road.indices.size() &&
                  (count == 2 || (number % 4 == 0 && first.kind != RoadMesh::Kerb && !hasLamps_));
    for (size_t k = i; joined && k < last; k += 6)
      joined = corner(k + 6, 0).kind == first.kind && corner(k + 6, 0).pos == corner(k, 1).pos &&
               corner(k + 6, 3).pos == corner(k, 2).pos;
    if (!joined) continue;
    Vector3 left = Of(corner(last, 1).pos), right = Of(corner(last, 2).pos);
    if (count > 2 &&
        (!IsStraight(piece.c[0], Of(corner(i + 6, 1).pos), left) ||
         !IsStraight(piece.c[3], Of(corner(i + 6, 2).pos), right) || IsUnderBridge(piece.c[0]) != IsUnderBridge(left)))
      continue;
    piece.c[1] = left, piece.c[2] = right, i = last;
    break;
  }
  i += 6;
  Vector3 middle = piece.Middle();
  sim::Place on = course_.track.Find({middle.x, middle.y, middle.z});
  piece.section = &course_.track.roads[static_cast<size_t>(on.road)].sections[static_cast<size_t>(on.section)];
  piece.isSideRoad = on.road > 0;
  return piece;
}

void CourseShape::PaintRoads() {
  RoadMesh road = course_.Mesh();
  for (size_t i = 0; i + 5 < road.indices.size();) {
    RoadPiece piece = NextPiece(road, i);
    Vector3(&c)[4] = piece.c;
    const bool side = piece.isSideRoad, even = static_cast<int>(piece.from / 4) % 2 == 0;
    const uint32_t flags = piece.section->flags;
    size_t begin = faces.size();
    switch (piece.kind) {
      case RoadMesh::Kerb:
        if (!hasLamps_)
          for (Vector3& at : c) at += kUp * 0.02f;  // wins over asphalt in longer pieces
        Quad(c[0], c[1], c[2], c[3], kUp, Paint(side ? "sidekerb" : "kerb", even));
        break;
      case RoadMesh::Wall:
        if (!(flags & Section::Tunnel)) PaintWall(piece, even);
        break;
      case RoadMesh::PadKind:
        faces.push_back({{c[0], c[1], c[2], c[3]}, {Color(1, 1, 1, 1), 1}});
        faces.back().pad = true;
        faces.back().from = piece.from, faces.back().to = piece.to;
        break;
      case RoadMesh::Verge:
        Quad(c[0], c[1], c[2], c[3], kUp,
             Paint(side                                          ? "sideverge"
                   : flags & (Section::Tunnel | Section::Bridge) ? "pavement"
                   : piece.surface == sim::kSand                 ? "sand"
                                                                 : "grass",
                   even));
        break;
      default:
        if (side && trestle_)
          PaintPlanks(piece);
        else
          PaintAsphalt(piece, side ? Paint("sideroad", even) : Paint("asphalt"));
    }
    for (size_t k = begin; k < faces.size(); ++k) faces[k].indoors = flags & Section::Tunnel;
  }
  PaintBed();
}

// What the driver sees of a parapet or a rail; tops and backs follow in PaintParapets.
void CourseShape::PaintWall(RoadPiece piece, bool even) {
  Vector3(&c)[4] = piece.c;
  Vector3 in = Of(piece.section->pos) - piece.Middle();
  if (!hasLamps_) even = static_cast<int>(piece.from / sim::kSpacing) / 4 % 2 == 0;
  const bool side = piece.isSideRoad, rises = c[3].y > c[0].y;
  Vector3 &foot = c[rises ? 0 : 3], &nextFoot = c[rises ? 1 : 2];
  if (side && !trestle_) {
    Vector3 down = Vector3{in.x, 0, in.z}.Normalized() * -2.5f - kUp * 1.2f;
    Quad(foot, nextFoot, nextFoot + down, foot + down, kUp, Paint("sideverge"));
  }
  bool rail = side || HasRail(*piece.section, Dot(in, Of(piece.section->right)) > 0 ? -1 : 1);
  if (rail) foot += kUp * 0.5f, nextFoot += kUp * 0.5f;  // one sees through below it
  Quad(c[0], c[1], c[2], c[3], in, Paint(side ? "siderail" : rail ? "rail" : "parapet", even));
}

// Where lamps stand, the road comes in strips, so that their pools are round.
void CourseShape::PaintAsphalt(const RoadPiece& piece, Ink ink) {
  const Vector3(&c)[4] = piece.c;
  const int strips = hasLamps_ ? 5 : 1;
  for (int k = 0; k < strips; ++k) {
    float l = static_cast<float>(k) / static_cast<float>(strips),
          r = static_cast<float>(k + 1) / static_cast<float>(strips);
    Quad(Lerp(c[0], c[3], l), Lerp(c[1], c[2], l), Lerp(c[1], c[2], r), Lerp(c[0], c[3], r), kUp, ink);
  }
}

void CourseShape::PaintPlanks(const RoadPiece& piece) {
  const Vector3(&c)[4] = piece.c;
  const Color planks = Paint("planks").color;
  Vector3 below = kUp * -0.07f;
  Quad(c[0] + below, c[1] + below, c[2] + below, c[3] + below, kUp, Paint("beams"));
  for (int k = 0; k < 3; ++k) {
    float from = static_cast<float>(k) / 3, to = from + 0.32f;
    constexpr float kShades[] = {1.1f, 0.95f, 1.03f, 0.88f};
    float shade = kShades[(static_cast<size_t>(piece.from / 2) * 3 + static_cast<size_t>(k)) % 4];
    Quad(Lerp(c[0], c[1], from), Lerp(c[0], c[1], to), Lerp(c[3], c[2], to), Lerp(c[3], c[2], from), kUp,
         {planks * Color(shade, shade, shade, 1)});
  }
}

// Below all of it, so that nobody looks through between two pieces.
void CourseShape::PaintBed() {
  constexpr float kDeep = -0.4f;
  for (const sim::Road& way : course_.track.roads) {
    const bool isMain = &way == &main_;
    if (trestle_ && !isMain) continue;
    const Ink ink = Paint(isMain ? "asphalt" : "sideroad");
    for (size_t i = 0; i + (way.loop ? 0 : 4) < way.sections.size(); i += 4) {
      const Section &a = way.sections[i], &b = way.sections[(i + 4) % way.sections.size()];
      if ((a.flags | b.flags) & Section::Gap) continue;
      Quad(Wall(a, -1, 0, kDeep), Wall(b, -1, 0, kDeep), Wall(b, 1, 0, kDeep), Wall(a, 1, 0, kDeep), kUp, ink).indoors =
          a.flags & Section::Tunnel;
    }
  }
}

// A painted piece of the main road; `drift` is how far it moves to the right over its length.
void CourseShape::Mark(float at, float length, float left, float width, float height, Ink ink, float drift) {
  auto point = [&](float along, float offset) { return Of(course_.track.PointAt(0, along, offset, height)); };
  Quad(point(at, left), point(at + length, left + drift), point(at + length, left + drift + width),
       point(at, left + width), kUp, ink);
}

void CourseShape::PaintMarks() {
  constexpr float kTile = 0.8f;
  for (int i = 0; i < 14; ++i)
    for (int row = 0; row < 2; ++row)
      Mark(static_cast<float>(row) * kTile, kTile, static_cast<float>(i) - 7, 1, 0.03f,
           Paint("chequers", (i + row) % 2 == 0));
  const Ink line = Paint("line");
  // Where the karts stand before the start: a line before each, with a short one at both ends.
  for (const sim::Pose& slot : course_.track.grid) {
    constexpr float kHalf = 1.1f, kWide = 0.16f;
    sim::Place on = course_.track.Find(slot.pos);
    float at = (static_cast<float>(on.section) + on.part) * sim::kSpacing + 1.4f;
    Mark(at, kWide, on.offset - kHalf, 2 * kHalf, 0.028f, line);
    for (float side : {-kHalf, kHalf - kWide}) Mark(at - 0.9f, 0.9f, on.offset + side, kWide, 0.028f, line);
  }
  for (float at = 8; at < course_.track.LapLength() - 8; at += 9)
    if (!(At(static_cast<int>(at / sim::kSpacing)).flags & Section::Gap)) Mark(at, 3, -0.15f, 0.3f, 0.025f, line);
}

// What tyres have left where the racing lines bend.
void CourseShape::PaintSkidMarks() {
  constexpr float kBend = 0.009f, kTrack = 0.7f, kWidth = 0.24f;
  if (look_["paint"]["rubber"].IsNone()) return;
  const Ink rubber = Paint("rubber");
  for (int s = 0; s + 2 < static_cast<int>(main_.sections.size()); s += 2) {
    const Section &here = At(s), &next = At(s + 2);
    if (std::abs(here.bend) < kBend || (here.flags | next.flags) & Section::Gap) continue;
    for (int line = 1; line < sim::kLines; line += 2) {
      if ((s / 7 + line * 3) % 5 < 3) continue;  // not one long stripe
      for (float side : {-kTrack, kTrack})
        Mark(static_cast<float>(s) * sim::kSpacing, 2 * sim::kSpacing, here.line[line] + side, kWidth,
             0.012f + 0.002f * static_cast<float>(line), rubber, next.line[line] - here.line[line]);
    }
  }
}

// The parapet's top and back or the rail's posts, and reflectors on both: one colour on the left, one on the right.
void CourseShape::PaintParapets() {
  constexpr float kHeight = 0.9f, kThick = 0.55f;
  const Ink post = Paint("post"), back = Paint("railback"), top = Paint("coping"), outside = Paint("wall");
  const bool shines = !look_["paint"]["reflector"].IsNone();
  for (int i = 0, step; i < static_cast<int>(main_.sections.size()); i += step) {
    auto end = [&](int k) { return Wall(At(i + k), 1, 0, 0); };
    bool even = (At(i).flags | At(i + 2).flags | At(i + 4).flags) == 0;
    step = !shines && even && i % 4 == 0 && IsStraight(end(0), end(2), end(4)) ? 4 : 2;
    for (int side : {-1, 1}) {
      const Section &a = At(i), &b = At(i + step);
      if (IsOpen(a, side) || IsOpen(b, side) || (a.flags | b.flags) & (Section::Gap | Section::Tunnel)) continue;
      Vector3 out = Of(a.right) * static_cast<float>(side);
      if (HasRail(a, side)) {
        Vector3 foot = Wall(a, side, 0.1f, -0.5f), wide = Of(a.forward) * 0.12f, up = kUp * 1.35f;
        if (i % 4 == 0) Quad(foot - wide, foot - wide + up, foot + wide + up, foot + wide, out * -1.0f, post);
        Quad(Wall(a, side, 0.05f, 0.9f), Wall(b, side, 0.05f, 0.9f), Wall(b, side, 0.05f, 0.45f),
             Wall(a, side, 0.05f, 0.45f), out, back);
        if (!(a.flags & Section::Bridge))
          Quad(Wall(a, side, -0.1f, 0), Wall(b, side, -0.1f, 0), Wall(b, side, 3, -1.4f), Wall(a, side, 3, -1.4f), kUp,
               Paint(a.verge == sim::kGrass ? "slope" : "sand"));
        if (i % 4 == 0 && shines) Reflector(a, side, 0.1f, kHeight);
        continue;
      }
      Quad(Wall(a, side, 0, kHeight), Wall(b, side, 0, kHeight), Wall(b, side, kThick, kHeight),
           Wall(a, side, kThick, kHeight), kUp, top);
      Quad(Wall(a, side, kThick, kHeight), Wall(b, side, kThick, kHeight), Wall(b, side, kThick, -2),
           Wall(a, side, kThick, -2), out, outside);
      if (i % 4 == 0 && shines) Reflector(a, side, kThick / 2, kHeight);
    }
  }
}
void CourseShape::Reflector(const Section& s, int side, float out, float height) {
  Vector3 foot = Wall(s, side, out, height), up = Of(s.up) * 0.34f, wide = Of(s.right) * 0.16f;
  Quad(foot - wide, foot - wide + up, foot + wide + up, foot + wide, Of(s.forward) * -1.0f,
       Paint("reflector", side < 0));
}
// Where there is a view stands a rail instead of a parapet: towards the middle of the course, or on both sides.
bool CourseShape::HasRail(const Section& s, int side) const {
  if (s.flags & Section::Tunnel) return false;
  Vector3 out = Wall(s, side, 12, 0);
  return look_["rails"].ToText() == "both" || IsInside(out.x, out.z);
}

// Boards with arrows along the outside of every tight bend: they come from the bend itself and so never point wrong.
void CourseShape::PaintBoards() {
  constexpr float kTight = 0.021f, kLow = 1.05f, kHigh = 2.5f;
  const Ink board = Paint("board"), arrow = Paint("arrow"), back = Paint("boardback");
  for (int i = 0; i + 4 < static_cast<int>(main_.sections.size()); i += 4) {
    float bend = At(i + 1).bend;
    int side = bend > 0 ? -1 : 1;
    if (std::abs(bend) < kTight || IsOpen(At(i), side) || At(i).flags & Section::Tunnel) continue;
    // Points on the board: u along the road, v up.
    auto point = [&](float u, float v, float off = 0) {
      Vector3 foot = Lerp(Wall(At(i), side, 0.3f - off, 0), Wall(At(i + 3), side, 0.3f - off, 0), u);
      return foot + kUp * (kLow + (kHigh - kLow) * v);
    };
    Vector3 in = Of(At(i).right) * static_cast<float>(-side);
    Quad(point(0, 0), point(0, 1), point(1, 1), point(1, 0), in, board);
    Quad(point(0, 0), point(0, 1), point(1, 1), point(1, 0), in * -1.0f, back);
    for (float u : {0.1f, 0.5f})
      for (float v : {0.92f, 0.08f})
        Quad(point(u, v, 0.05f), point(u + 0.2f, v, 0.05f), point(u + 0.4f, 0.5f, 0.05f), point(u + 0.2f, 0.5f, 0.05f),
             in, arrow);
    lamps_.push_back({point(0.5f, 0.5f, 2.5f), arrow.color * Color(0.54f, 0.5f, 0.5f, 1), 8});
  }
}

}  // namespace pack
