#include "CourseLand.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace pack {

static constexpr float kMargin = 88;  // metres of land beyond the course
// Metres from the wall at which a bank begins to fall, and at which it meets the land.
static constexpr float kShoulder = 4, kFoot = 10;
static constexpr float kBelow = 1.2f;   // metres that the grid stays below roads
static constexpr float kClearance = 5;  // metres between the land and a bridge above it
static constexpr float kValley = 0.8f;  // slope at which the land rises beside a bridge or a brook
static constexpr float kRock = 0.66f;   // steeper land is bare rock

// Metres by which the rim of an island is lower, and from where on.
static constexpr float kRimFalls = 2.2f, kRimWide = 9;

CourseLand::CourseLand(const CoursePlan& plan)
    : plan_(plan),
      inside_(ReadShore("inside")),
      outside_(ReadShore("outside")),
      cell_(plan.look["land"]["cell"].Or(8.0f)),
      afloat_(plan.look["land"]["floats"][0].Or(0.0f)),
      deep_(plan.look["land"]["floats"][1].Or(1.0f)),
      isFrozen_(plan.look["water"]["frozen"].Or(false)) {
  const Value hills = plan.look["land"]["hills"], level = plan.look["water"]["level"];
  if (!level.IsNone()) water_ = level.To<float>();
  for (int i = 0; i < hills.Count(); ++i) {
    auto n = hills[i].To<std::vector<float>>();
    hills_.push_back({n.at(0), n.at(1), n.at(2), n.at(3), n.size() > 4 ? n[4] : n[2]});
  }
  FindRoads();

  Vector3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};
  for (const Section& s : plan.lap.sections) {
    low = {std::min(low.x, s.pos.x), 0, std::min(low.z, s.pos.z)};
    high = {std::max(high.x, s.pos.x), 0, std::max(high.z, s.pos.z)};
  }
  corner_ = low - Vector3{kMargin, 0, kMargin};
  columns_ = static_cast<int>((high.x - low.x + 2 * kMargin) / cell_),
  rows_ = static_cast<int>((high.z - low.z + 2 * kMargin) / cell_);
  for (int r = 0; r <= rows_; ++r)
    for (int c = 0; c <= columns_; ++c) {
      Vector3 at = BesideMouth(corner_ + Vector3{static_cast<float>(c), 0, static_cast<float>(r)} * cell_);
      Lie lie = LieOf(at.x, at.z);
      at.y = HeightAt(at.x, at.z, lie) - (lie.away < kFoot && !lie.isRoofed ? kBelow : 0);
      // Away from the lap, short cuts have ice of their own.
      if (isFrozen_ && (!plan_.IsNearShortCut(at) || plan_.OtherRoadAt({at.x, *water_, at.z}, false, true)))
        at.y = std::max(at.y, *water_);
      const float inland = InlandAt(at.x, at.z, lie);
      if (plan_.isAfloat) at.y -= kRimFalls * (1 - Smooth(inland / kRimWide));
      points_.push_back({at, lie.away, lie.isRoofed, inland});
    }
}

// The last points before a tunnel's mouth are moved into its wall, where the mountain begins.
Vector3 CourseLand::BesideMouth(Vector3 at) const {
  constexpr float kFace = 30, kBefore = 0.5f;
  for (const Piece& piece : plan_.road) {
    if (!piece.Is(Section::Tunnel)) continue;
    for (auto [s, way] : {std::pair(piece.a, -1.0f), std::pair(piece.b, 1.0f)}) {
      if (plan_.At(way < 0 ? piece.number - 1 : piece.number + piece.count).flags & Section::Tunnel) continue;
      Vector3 out = Vector3{s->forward.x, 0, s->forward.z}.Normalized() * way, off = at - Of(s->pos);
      float before = Dot(off, out);
      const Vector3 moved = at - out * (before - kBefore);
      if (before > 0 && before < cell_ * 1.42f && std::abs(Dot(off, Of(s->right))) < kFace &&
          !plan_.IsNearShortCut(moved, kFoot))
        return moved;
    }
  }
  return at;
}

CourseLand::Shore CourseLand::ReadShore(const char* name) const {
  const Value shore = plan_.look["land"][name];
  Shore read{{}, shore["rise"].Or(0.0f), shore["over"].Or(40.0f), shore["rough"].Or(1.0f)};
  if (!shore["level"].IsNone()) read.level = shore["level"].To<float>();
  return read;
}

void CourseLand::FindRoads() {
  constexpr float kRoof = 14, kRoofSlope = 0.3f, kRoofMost = 12;  // metres
  auto is = [&](int i, int flag) { return plan_.At(i).flags & flag; };
  for (const Piece& piece : plan_.road)
    for (int i = piece.number; i < piece.number + piece.count; ++i) {
      const Section* s = piece.a + (i - piece.number);
      if (piece.IsSky()) continue;
      if (piece.Is(Section::Bridge) || plan_.IsOnTrestle(piece) || piece.IsLake()) {
        Vector3 bed = Of(s->pos) - kUp * kClearance;
        spans_.push_back({bed, bed, s->wallRight});
      } else if (piece.Is(Section::Tunnel)) {
        int in = 0;
        while (is(i - in, Section::Tunnel) && is(i + in, Section::Tunnel)) ++in;
        carried_.push_back({s, kRoof + std::min(static_cast<float>(in) * sim::kSpacing * kRoofSlope, kRoofMost)});
      } else if (isFrozen_ && piece.Is(Section::Gap) && !piece.isLap) {
        carried_.push_back({s, *water_ - s->pos.y});  // a hole in the ice
      } else if (!piece.Is(Section::Gap) || !piece.isLap) {
        carried_.push_back({s, 0});
      }
    }
  for (int i = 0; i < plan_.Count(); ++i)
    if (!plan_.isAfloat && is(i, Section::Gap) && !is(i - 1, Section::Gap)) DigChannel(i);
  auto isCarried = [&](int i) {
    return !is(i, Section::Gap | Section::Bridge) && plan_.At(i).surface != sim::kAntiGravity;
  };
  for (int i = 0; plan_.isAfloat && i < plan_.Count(); ++i) {
    const Section& s = plan_.At(i);
    if (isCarried(i) != isCarried(i - 1)) capes_.push_back({Of(s.pos), Of(s.forward) * (isCarried(i) ? -1.0f : 1.0f)});
  }
}

// Digs a channel for the water under a jump, from the higher land on one side to the lower on the other.
void CourseLand::DigChannel(int gap) {
  constexpr float kLong = 80, kDeep = 3;
  int length = 1;
  while (plan_.At(gap + length).flags & Section::Gap) ++length;
  const Section& middle = plan_.At(gap + length / 2);
  const Vector3 bed{middle.pos.x, plan_.At(gap + length).pos.y - kClearance, middle.pos.z},
      right = Vector3{middle.right.x, 0, middle.right.z}.Normalized();
  for (float way : {-kLong, kLong}) {
    Vector3 end = bed + right * way;
    end.y = HeightAt(end.x, end.z, LieOf(end.x, end.z)) - kDeep;
    channels_.push_back({bed, end, static_cast<float>(length) * sim::kSpacing / 2});
  }
  spans_.insert(spans_.end(), channels_.end() - 2, channels_.end());
}

float CourseLand::Span::LimitAt(float x, float z) const {
  Vector2 way{to.x - from.x, to.z - from.z}, off{x - from.x, z - from.z};
  float length = Dot(way, way), part = length > 0 ? Clamp01(Dot(off, way) / length) : 0;
  return Lerp(from.y, to.y, part) + std::max((off - way * part).Length() - half, 0.0f) * kValley;
}

CourseLand::Lie CourseLand::LieOf(float x, float z) const {
  constexpr float kNear = 2;  // metres from a road within which it counts fully
  struct {
    float sum = 0, weight = 1e-12f;
  } open, roofed;
  Lie lie;
  for (auto [s, roof] : carried_) {
    // Roads are banked, and the land must meet the road at its edge.
    float right = (x - s->pos.x) * s->right.x + (z - s->pos.z) * s->right.z,
          height = s->pos.y + s->right.y * std::clamp(right, -s->wallLeft, s->wallRight) + roof,
          away = std::hypot(x - s->pos.x, z - s->pos.z) - s->wallRight, near = std::max(away, 0.0f) + kNear,
          weight = 1 / (near * near * near * near);
    auto& kind = roof > 0 ? roofed : open;
    kind.sum += weight * height, kind.weight += weight;
    if (away < lie.away) lie.away = away, lie.nearest = s, lie.isRoofed = roof > 0;
  }
  // What lies before the end of a road is not below it.
  for (const Cape& cape : capes_)
    if (const float ahead = cape.AheadOf(x, z, lie); ahead > 0) lie.away = std::max(lie.away, ahead);
  // On a road and over a tunnel, other roads have no influence.
  lie.roofed = Lerp(lie.isRoofed ? 1 : 0, roofed.weight / (open.weight + roofed.weight), lie.away / kFoot);
  lie.height = Lerp(open.sum / open.weight, roofed.sum / roofed.weight, lie.roofed);
  return lie;
}

static float Rough(float x, float z) {
  return std::sin(x * 0.061f + 1) * std::sin(z * 0.055f + 2) + 0.35f * std::sin(x * 0.17f + z * 0.13f);
}

// Between roads the land runs from one height to the other. Further away it approaches a level of its own, or rises,
// with hills on it.
float CourseLand::HeightAt(float x, float z, const Lie& lie) const {
  const Shore& shore = plan_.Surrounds({x, 0, z}) ? inside_ : outside_;
  const float beyond = std::max(lie.away - kShoulder, 0.0f), far = Smooth(beyond / shore.over),
              rough = shore.rough * Rough(x, z);
  float y = lie.height;
  y += shore.level ? (*shore.level + rough - y) * far * (1 - lie.roofed) : (shore.rise + rough) * far;
  for (const Hill& hill : hills_) {
    float distance = std::hypot(x - hill.x, z - hill.z) * (1 + 0.12f * Rough(x * 3, z * 3));
    y += hill.height * Smooth((hill.radius - distance) / hill.edge) * Smooth(beyond / std::max(14.0f, hill.edge / 2));
  }
  for (const Span& span : spans_) y = std::min(y, span.LimitAt(x, z));
  return y;
}

// Metres before the end of the nearest road, where that one ends here.
float CourseLand::Cape::AheadOf(float x, float z, const Lie& lie) const {
  constexpr float kNear = 40;
  const Vector3 off{x - at.x, 0, z - at.z};
  const bool isHere = lie.nearest && off.Length() < kNear && Dot(Of(lie.nearest->pos) - at, out) < sim::kSpacing;
  return isHere ? Dot(off, out) : -kNear;
}

// Coasts wind, and end a little beyond the road, as a cape.
float CourseLand::InlandAt(float x, float z, const Lie& lie) const {
  constexpr float kCape = 1.5f;
  float inland = afloat_ * (1 + 0.5f * Rough(x * 1.6f, z * 1.6f)) - lie.away;
  for (const Cape& cape : capes_)
    inland = std::min(inland, kCape * (1 + 0.35f * Rough(x * 3, z * 3)) - cape.AheadOf(x, z, lie));
  return inland;
}

float CourseLand::GridHeight(float x, float z) const {
  float u = std::clamp((x - corner_.x) / cell_, 0.0f, static_cast<float>(columns_) - 0.001f),
        v = std::clamp((z - corner_.z) / cell_, 0.0f, static_cast<float>(rows_) - 0.001f);
  auto c = static_cast<int>(u), r = static_cast<int>(v);
  u -= static_cast<float>(c), v -= static_cast<float>(r);
  float near = At(c, r).at.y, right = At(c + 1, r).at.y, up = At(c, r + 1).at.y, over = At(c + 1, r + 1).at.y;
  if ((r + c) % 2)  // cells are cut along the same diagonal as in BuildLand
    return u + v < 1 ? near + (right - near) * u + (up - near) * v
                     : over + (up - over) * (1 - u) + (right - over) * (1 - v);
  return u > v ? near + (right - near) * u + (over - right) * v : near + (up - near) * v + (over - up) * u;
}

std::optional<float> CourseLand::GroundAt(float x, float z) const {
  constexpr float kBesideWall = 0.8f;
  const Lie lie = LieOf(x, z);
  const float land = GridHeight(x, z);
  constexpr float kTooNear = 2;  // to the rim of an island
  if (plan_.isAfloat && InlandAt(x, z, lie) < kTooNear) return {};
  for (const Span& span : spans_)
    if (std::hypot(x - span.from.x, z - span.from.z) < span.half + kBesideWall) return {};
  if (lie.isRoofed || lie.away >= kFoot) return land;
  if (lie.away < kBesideWall) return {};
  const Section& s = *lie.nearest;
  const bool isRight = (x - s.pos.x) * s.right.x + (z - s.pos.z) * s.right.z > 0;
  const auto bank = BankAt(s, isRight ? 1 : -1);
  if (!bank) return land;
  auto awayOf = [&](Vector3 at) { return std::hypot(at.x - bank->wall.x, at.z - bank->wall.z); };
  const float shoulder = awayOf(bank->shoulder), foot = awayOf(bank->foot);
  float y = lie.away < shoulder ? Lerp(bank->wall.y, bank->shoulder.y, lie.away / shoulder)
                                : Lerp(bank->shoulder.y, bank->foot.y, (lie.away - shoulder) / (foot - shoulder));
  return std::max(y, land);
}

// ---- faces ----

void CourseLand::AddFace(CourseFaces& faces, Vector3 a, Vector3 b, Vector3 c, Vector3 d) const {
  Face& face = faces.Quad(a, b, c, d, kUp, plan_.Paint("meadow"));
  // A beach has no rocks, however steep a dune is.
  const float beach = plan_.look["land"]["beach"].Or(-1e9f);
  face.cliff = face.Normal().y < kRock && std::max({a.y, b.y, c.y, d.y}) > beach;
  if (face.cliff) face.ink = plan_.Paint("rock");
  // Varies the colour, so that no two faces are quite alike.
  Vector3 middle = face.Middle();
  float shade = 1 + 0.06f * std::sin(middle.x * 1.7f + middle.y * 2.3f) * std::sin(middle.z * 1.9f);
  face.ink.color = face.ink.color * Color(shade, shade, shade, 1);
  face.land = true;
}

// The part of a triangle that lies on an island, and the rock below it.
void CourseLand::BuildAfloat(CourseFaces& faces, const Point& a, const Point& b, const Point& c) const {
  const Point* corners[] = {&a, &b, &c};
  Vector3 top[4], below[4];
  size_t count = 0;
  auto add = [&](Vector3 at, float inland) {
    top[count] = at;
    const float rough = 0.75f + 0.4f * std::abs(std::sin(at.x * 0.19f) * std::sin(at.z * 0.23f + 1));
    below[count] = top[count] - kUp * (deep_ * inland * rough);
    ++count;
  };
  for (size_t i = 0; i < 3; ++i) {
    const Point &from = *corners[i], &to = *corners[(i + 1) % 3];
    if (from.inland > 0) add(from.at, from.inland);
    if ((from.inland > 0) != (to.inland > 0)) add(Lerp(from.at, to.at, from.inland / (from.inland - to.inland)), 0);
  }
  if (count < 3) return;
  if (count == 3) top[3] = top[2], below[3] = below[2];
  if (a.away >= 0 || b.away >= 0 || c.away >= 0) AddFace(faces, top[0], top[1], top[2], top[3]);
  Face& rock = faces.Quad(below[0], below[1], below[2], below[3], kUp * -1.0f, plan_.Paint("islet"));
  rock.cliff = true;
}

void CourseLand::BuildTriangle(CourseFaces& faces, const Point& a, const Point& b, const Point& c) const {
  constexpr float kSunk = 0.4f, kMouth = 3;
  if (plan_.isAfloat) return BuildAfloat(faces, a, b, c);
  int hidden = 0;  // corners under a road
  bool isOver = false, isBefore = false;
  for (const Point* p : {&a, &b, &c}) {
    hidden += p->away < 0 && !p->isRoofed;
    isOver |= p->away < 0 && p->isRoofed, isBefore |= p->away < kMouth && !p->isRoofed;
  }
  const float highest = std::max({a.at.y, b.at.y, c.at.y});
  const bool isIce = isFrozen_ && highest <= *water_;           // it also lies below roads that lead on to it
  if ((hidden == 3 && !isIce) || (isOver && isBefore)) return;  // keeps a tunnel's mouth open
  if (water_ && highest < *water_ - kSunk) return;
  AddFace(faces, a.at, b.at, c.at, c.at);
  faces.all.back().ice = isIce;
}

// The bank is narrower where another part of the road is near, or missing when there is no room.
std::optional<CourseLand::Bank> CourseLand::BankAt(const Section& s, int side) const {
  constexpr float kFree = 0.7f;  // a foot that is nearer than this to its own road lies beside another one
  for (float part : {1.0f, 0.6f, 0.3f}) {
    Vector3 shoulder = AtWall(s, side, kShoulder * part), foot = AtWall(s, side, kFoot * part);
    const Lie near = LieOf(shoulder.x, shoulder.z), far = LieOf(foot.x, foot.z);
    if (near.away < kFree * kShoulder * part || far.away < kFree * kFoot * part) continue;
    shoulder.y = HeightAt(shoulder.x, shoulder.z, near), foot.y = HeightAt(foot.x, foot.z, far) - kBelow;
    return Bank{AtWall(s, side), shoulder, foot};
  }
  return {};
}

void CourseLand::BuildBank(CourseFaces& faces, const Piece& piece, int side) const {
  const int isOpen = side < 0 ? Section::OpenLeft : Section::OpenRight;
  if (piece.Is(Section::Gap | Section::Tunnel | Section::Bridge | isOpen) || plan_.IsOnTrestle(piece) ||
      piece.IsLake() || piece.IsSky())
    return;
  const auto a = BankAt(*piece.a, side), b = BankAt(*piece.b, side);
  if (!a || !b) return;
  AddFace(faces, a->wall, b->wall, b->shoulder, a->shoulder);
  AddFace(faces, a->shoulder, b->shoulder, b->foot, a->foot);
}

void CourseLand::BuildLand(CourseFaces& faces) const {
  for (int r = 0; r < rows_; ++r)
    for (int c = 0; c < columns_; ++c) {
      const Point &near = At(c, r), &right = At(c + 1, r), &up = At(c, r + 1), &over = At(c + 1, r + 1);
      if ((r + c) % 2)
        BuildTriangle(faces, near, up, right), BuildTriangle(faces, up, over, right);
      else
        BuildTriangle(faces, near, up, over), BuildTriangle(faces, near, over, right);
    }
  for (const Piece& piece : plan_.road)
    for (int side : {-1, 1}) BuildBank(faces, piece, side);
  if (plan_.Has("brook"))
    for (const Span& channel : channels_) BuildBrook(faces, channel);
}

Color CourseLand::ColorAt(const Face& face, Vector3 at) const {
  if (face.ice) return WaterColor(*water_ - HeightAt(at.x, at.z, LieOf(at.x, at.z)));
  const Value &land = plan_.look["land"], beach = land["beach"], snow = land["snow"];
  Color color = face.ink.color;
  const float wave = std::sin(at.x * 0.13f) + std::sin(at.z * 0.11f + 1);
  if (!face.cliff && !beach.IsNone()) {
    float high = Smooth((at.y - beach.To<float>() - 0.4f * wave) / 1.2f);
    color = Lerp(Lerp(plan_.Paint("wetsand").color, plan_.Paint("sand").color, (at.y - water_.value_or(0)) / 0.6f),
                 color, high);
  }
  if (!snow.IsNone()) color = Lerp(color, Color(1, 1, 1, 1), Smooth((at.y - snow.To<float>() - 1.5f * wave) / 7));
  return color;
}

}  // namespace pack
