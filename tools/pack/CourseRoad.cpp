// The road itself and what is painted on it.
#include <algorithm>
#include <cmath>

#include "CourseFaces.h"

using namespace engine;

namespace pack {

namespace {

// Paint lies this many metres above the road, so that it is in front of it at any distance.
constexpr float kKerbHigh = 0.03f, kPaintHigh = 0.025f, kRubberHigh = 0.008f;

// How far across a verge something is: 0 at the edge of the road, 1 at the wall.
float AcrossVerge(const Section& s, float offset) {
  const float edge = offset < 0 ? s.edgeLeft : s.edgeRight, wall = offset < 0 ? s.wallLeft : s.wallRight;
  return Clamp01((std::abs(offset) - edge) / (wall - edge));
}

// A point on the lap's verge, which lies slightly below a short cut that runs over it. However the two are banked, they
// meet at the kerb.
Vector3 OnVergeBelow(const CoursePlan& plan, const Section& s, float offset) {
  constexpr float kDip = 0.3f;
  const Vector3 point = On(s, offset);
  const Section* other = plan.OtherRoadAt(point, true, true);
  if (!other) return point;
  const float above = Dot(point - Of(other->pos), Of(other->up));
  return point - Of(other->up) * (above * AcrossVerge(s, offset) + kDip);
}

class Painter {
 public:
  Painter(const CoursePlan& plan, CourseFaces& faces) : plan_(plan), faces_(faces) {}

  void PaintGround(const Piece& piece) {
    if (piece.IsLake()) return;  // the land is what one drives on
    const bool isBuilt = piece.Is(Section::Tunnel | Section::Bridge), isLap = piece.isLap,
               isSand = piece.a->verge == sim::kSand;
    const Section &a = *piece.a, &b = *piece.b;
    Ink verge = plan_.Paint(!isLap    ? "sideverge"
                            : isBuilt ? "pavement"
                            : isSand  ? "sand"
                                      : "grass",
                            piece.Alternates(2));
    if (isLap && plan_.isAfloat && piece.Is(Section::Bridge)) return PaintPlanks(piece);
    for (int side : {-1, 1}) PaintVerge(piece, side, verge);
    if (!isLap) return PaintShortCut(piece);
    // The road is built in strips, so that pools of light look round.
    constexpr int kStrips = 5;
    for (int k = 0; k < kStrips; ++k) {
      const Ink asphalt = plan_.Paint("asphalt", k % 2 == 0);
      auto part = [&](const Section& s, int of) {
        return Lerp(-s.edgeLeft, s.edgeRight, static_cast<float>(of) / static_cast<float>(kStrips));
      };
      LayPicture(Strip(piece, part(a, k), part(a, k + 1), part(b, k), part(b, k + 1), false, asphalt), piece);
    }
  }

  // What one sees in a gap: the ground of a `trench`.
  void PaintGap(const Piece& piece) {
    constexpr float kDeep = -4;
    const Section &a = *piece.a, &b = *piece.b;
    if (!plan_.Has("trench") || piece.IsIce()) return;
    Quad(AtWall(a, -1, 0, kDeep), AtWall(b, -1, 0, kDeep), AtWall(b, 1, 0, kDeep), AtWall(a, 1, 0, kDeep),
         plan_.Paint("trench"));
  }

  void PaintKerbs(const Piece& piece) {
    constexpr float kWide = 0.5f;
    if (!piece.isLap || piece.IsLake()) return;
    for (int i = piece.number; i < piece.number + piece.count; i += 2) {
      const Section &a = plan_.At(i), &b = plan_.At(std::min(i + 2, piece.number + piece.count));
      const Ink ink = plan_.Paint("kerb", i / 2 % 2 == 0);
      Quad(On(a, -a.edgeLeft, kKerbHigh), On(b, -b.edgeLeft, kKerbHigh), On(b, kWide - b.edgeLeft, kKerbHigh),
           On(a, kWide - a.edgeLeft, kKerbHigh), ink);
      Quad(On(a, a.edgeRight, kKerbHigh), On(b, b.edgeRight, kKerbHigh), On(b, b.edgeRight - kWide, kKerbHigh),
           On(a, a.edgeRight - kWide, kKerbHigh), ink);
    }
  }

  void PaintMarks() {
    PaintStart();
    PaintGrid();
    PaintEdges();
    PaintBends();
    PaintJumps();
    for (int i = 0; i < plan_.look["names"].Count(); ++i) PaintName(plan_.look["names"][i].To<float>());
    const Value arches = plan_.look["arches"];
    for (int i = 0; i < arches.Count(); ++i) PaintBars(arches[i].To<float>());
    constexpr float kEvery = 9, kLong = 3, kWide = 0.3f;
    const Ink line = plan_.Paint("line");
    for (float at = kEvery; at + kEvery < plan_.track.LapLength(); at += kEvery)
      if (!IsBare(at) && !IsBare(at + kLong) && !LiesUnderPad(at, kLong, -kWide / 2, kWide))
        Mark(at, kLong, -kWide / 2, kWide, kPaintHigh, line);
  }

  // Grass, flowers and stones beside the kerb, low enough to drive over.
  void PlantVerges() {
    constexpr float kKerb = 0.5f, kWall = 0.7f;
    if (!plan_.Has("tuft")) return;
    uint32_t seed = 5;
    auto chance = [&] { return static_cast<float>((seed = seed * 1664525 + 1013904223) >> 8) / 16777216.0f; };
    for (int i = 0; i < plan_.Count(); i += 3) {
      const Section& s = plan_.At(i);
      for (int side : {-1, 1}) {
        const float edge = side < 0 ? s.edgeLeft : s.edgeRight, wall = side < 0 ? s.wallLeft : s.wallRight,
                    out = edge + kKerb + chance() * (wall - edge - kKerb - kWall);
        const Vector3 at = On(s, out * static_cast<float>(side));
        const int kind = static_cast<int>(chance() * 5);
        if (IsBare(s) || s.flags & (Section::Tunnel | Section::Bridge) || plan_.OtherRoadAt(at, true, true)) continue;
        if (kind == 0) {
          Spike(at, 0.34f, at + Vector3{0.06f, 0.2f, 0.04f}, plan_.Paint("pebble", chance() < 0.5f));
          continue;
        }
        for (int k = 0; k < 3; ++k) {
          const float around = (static_cast<float>(k) + chance()) * 2 * kPi / 3, lean = 0.1f + 0.16f * chance();
          const Vector3 way{std::cos(around), 0, std::sin(around)},
              foot = at + way * 0.12f, top = foot + way * lean + kUp * (0.26f + 0.2f * chance());
          Spike(foot, 0.09f, top, plan_.Paint("tuft", k % 2 == 0));
          if (kind != 1 || k % 2) continue;
          Spike(top - kUp * 0.02f, 0.1f, top + kUp * 0.13f, plan_.Paint("blossom", i % 4 == 0));
        }
      }
    }
  }

  // Skid marks where the racing lines bend.
  void PaintSkidMarks() {
    constexpr float kBend = 0.009f, kTrack = 0.7f, kWide = 0.24f;
    constexpr int kStep = 2;
    if (!plan_.Has("rubber")) return;
    const Ink rubber = plan_.Paint("rubber");
    for (int s = 0; s + kStep < plan_.Count(); s += kStep) {
      const Section &here = plan_.At(s), &next = plan_.At(s + kStep);
      if (std::abs(here.bend) < kBend || IsBare(here) || IsBare(next)) continue;
      for (int line = 1; line < sim::kLines; line += 2) {
        if ((s / 7 + line * 3) % 5 < 3) continue;  // gaps, so that it is not one long stripe
        for (float side : {-kTrack, kTrack})
          Mark(static_cast<float>(s) * sim::kSpacing, kStep * sim::kSpacing, here.line[line] + side, kWide,
               kRubberHigh + 0.002f * static_cast<float>(line), rubber, next.line[line] - here.line[line]);
      }
    }
  }

  // Boost pads and jump pads. Each uses one half of the same picture.
  void PaintPads() {
    for (const sim::Pad& pad : plan_.track.pads) {
      // Only strips can follow a road that turns over.
      const bool turns =
          pad.road == 0 && plan_.At(static_cast<int>(pad.from / sim::kSpacing)).surface == sim::kAntiGravity;
      const float strips = turns ? 4 : 1;
      for (float from = pad.from, to = 0; from < pad.to; from = to) {
        to = std::min((std::floor(from / kPadFace) + 1) * kPadFace, pad.to);
        for (float strip = 0; strip < strips; ++strip) {
          const float near = strip / strips, far = (strip + 1) / strips;
          const Vector2 corners[] = {{near, from}, {near, to}, {far, to}, {far, from}};
          Face face{{}, {Color(1, 1, 1, 1), 1}};
          face.pad = true;
          for (size_t i = 0; i < std::size(corners); ++i) {
            const auto [part, along] = corners[i];
            face.corners[i] = OnPad(pad, part, along);
            face.picture[i] = {(part + (pad.surface == sim::kJumpPad ? 1.0f : 0.0f)) / 2,
                               (along - pad.from) / (pad.to - pad.from)};
          }
          faces_.all.push_back(face);
        }
      }
    }
  }

 private:
  // Pads are flat where the road's own faces are: on a ramp, kerbs and lines would come through them.
  static constexpr float kPadFace = 2 * sim::kSpacing;
  Vector3 OnPad(const sim::Pad& pad, float part, float along) const {
    constexpr float kHigh = 0.05f;
    const float face = std::floor(along / kPadFace) * kPadFace;
    auto at = [&](float end) { return Of(plan_.track.PointAt(pad.road, end, Lerp(pad.left, pad.right, part), kHigh)); };
    return Lerp(at(face), at(face + kPadFace), (along - face) / kPadFace);
  }
  Face& Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Ink ink) { return faces_.Quad(a, b, c, d, kUp, ink); }
  // Three faces that meet in a point.
  void Spike(Vector3 foot, float wide, Vector3 top, Ink ink) {
    auto corner = [&](int i) {
      const float around = static_cast<float>(i) * 2 * kPi / 3;
      return foot + Vector3{std::cos(around), 0, std::sin(around)} * wide;
    };
    for (int i = 0; i < 3; ++i) {
      Face face{{corner(i), top, corner(i + 1), corner(i + 1)}, ink};
      if (Dot(face.Normal(), corner(i) + corner(i + 1) - foot * 2) < 0)
        face.corners[0] = corner(i + 1), face.corners[2] = face.corners[3] = corner(i);
      faces_.all.push_back(face);
    }
  }
  // The picture of the road consists of fields. They lie along it in any order, turned over and moved sideways, so that
  // nothing is seen to repeat.
  void LayPicture(Face& face, const Piece& piece) const {
    constexpr int kFields = 4, kLong = 8;  // sections of the road that a field covers; no piece crosses its end
    constexpr float kWide = kLong * sim::kSpacing;
    const int place = piece.number / kLong, field = static_cast<int>(ChanceAt(place, 1) * (kFields - 0.01f));
    const float way = ChanceAt(place, 2) < 0.5f ? -1.0f : 1.0f, aside = ChanceAt(place, 3);
    face.road = true;
    for (int i = 0; i < 4; ++i) {
      auto ahead = [&](const Section* s) { return std::abs(Dot(face.corners[i] - Of(s->pos), Of(s->forward))); };
      const bool isAhead = ahead(piece.a) > ahead(piece.b);
      const Section& s = isAhead ? *piece.b : *piece.a;
      const int number = piece.number + (isAhead ? piece.count : 0) - place * kLong;
      face.picture[i] = {aside + way * Dot(face.corners[i] - Of(s.pos), Of(s.right)) / kWide,
                         (static_cast<float>(field) + static_cast<float>(number) / kLong) / kFields};
    }
  }
  Face& Strip(const Piece& piece, float a0, float a1, float b0, float b1, bool isVerge, Ink ink) {
    auto at = [&](const Section* s, float right) { return isVerge ? OnVergeBelow(plan_, *s, right) : On(*s, right); };
    const Vector3 corners[] = {at(piece.a, a0), at(piece.b, b0), at(piece.b, b1), at(piece.a, a1)};
    // Cuts a twisted face along the diagonal that makes a hollow instead of a ridge, so that paint lies above it.
    const size_t first = corners[0].y + corners[2].y > corners[1].y + corners[3].y;
    auto corner = [&](size_t i) { return corners[(first + i) % 4]; };
    return Quad(corner(0), corner(1), corner(2), corner(3), ink);
  }
  // A point on the verge: `out` is 0 at the edge of the road and 1 at the wall.
  static float OnVerge(const Section& s, int side, float out) {
    return side < 0 ? -Lerp(s.edgeLeft, s.wallLeft, out) : Lerp(s.edgeRight, s.wallRight, out);
  }
  void PaintVerge(const Piece& piece, int side, Ink ink) {
    constexpr float kDeep = 8;
    const Section &a = *piece.a, &b = *piece.b;
    if (!piece.isLap) {
      auto at = [&](const Section& s, float out) {
        return BesideLap(s, OnVerge(s, side, out), OnVerge(s, side, 1 - out));
      };
      Quad(at(a, 0), at(b, 0), at(b, 1), at(a, 1), ink);
      return;
    }
    if (IsCovered(piece, side))
      for (int i = piece.number; i < piece.number + piece.count; ++i)
        PaintCoveredVerge({&plan_.At(i), &plan_.At(i + 1), i, 1, piece.flags, true}, side, ink);
    else
      Strip(piece, OnVerge(a, side, 0), OnVerge(a, side, 1), OnVerge(b, side, 0), OnVerge(b, side, 1), true, ink);
    constexpr float kBeside = 5;
    if (!plan_.IsNearShortCut(AtWall(a, side), kBeside) && !plan_.IsNearShortCut(AtWall(b, side), kBeside)) return;
    // Fills the gap between two roads where the land has no room for a bank.
    const Vector3 from = OnVergeBelow(plan_, a, OnVerge(a, side, 1)), to = OnVergeBelow(plan_, b, OnVerge(b, side, 1)),
                  down = kUp * -kDeep;
    faces_.Quad(from, to, to + down, from + down, Of(a.right) * static_cast<float>(side), plan_.Paint("bank"));
  }
  // True when a short cut runs over part of the verge.
  bool IsCovered(const Piece& piece, int side) const {
    for (int i = piece.number; i <= piece.number + piece.count; ++i)
      for (float out : {0.0f, 0.5f, 1.0f})
        if (plan_.OtherRoadAt(On(plan_.At(i), OnVerge(plan_.At(i), side, out)), true, true)) return true;
    return false;
  }
  // Such a verge is built in strips that dip below the short cut. A face along the edge of the road hides the gap.
  void PaintCoveredVerge(const Piece& piece, int side, Ink ink) {
    constexpr int kStrips = 4;
    const Section &a = *piece.a, &b = *piece.b;
    auto part = [&](const Section& s, int of) { return OnVerge(s, side, static_cast<float>(of) / kStrips); };
    for (int k = 0; k < kStrips; ++k)
      Strip(piece, part(a, k), part(a, k + 1), part(b, k), part(b, k + 1), true, ink).soft = true;
    const Vector3 from = On(a, part(a, 0)), to = On(b, part(b, 0)), down = kUp * -0.5f;
    faces_.Quad(from, to, to + down, from + down, Of(a.right) * static_cast<float>(side), ink).soft = true;
  }
  // Short cuts and their verges end at the lap's kerb: gives the point at `end` of a cross-section, or the place where
  // the way to `other` meets the kerb.
  Vector3 BesideLap(const Section& s, float end, float other) const {
    auto lapAt = [&](float right) { return plan_.OtherRoadAt(On(s, right), false, false); };
    const Section* lap = lapAt(end);
    if (!lap) return LeavingLap(s, end);
    if (lapAt(other)) {
      const Vector3 away = On(s, end) - Of(lap->pos);
      const bool isLeft = Dot(On(s, 0) - Of(lap->pos), Of(lap->right)) < 0;
      return On(*lap, isLeft ? -lap->edgeLeft : lap->edgeRight) + Of(lap->forward) * Dot(away, Of(lap->forward));
    }
    for (int i = 0; i < 8; ++i) (lapAt((end + other) / 2) ? end : other) = (end + other) / 2;
    return LeavingLap(s, other);
  }
  // A point of a short cut, which leaves the height of the kerb on its way over the lap's verge.
  Vector3 LeavingLap(const Section& s, float right) const {
    const Vector3 point = On(s, right);
    const Section* lap = plan_.OtherRoadAt(point, false, true);
    if (!lap) return point;
    const Vector3 away = point - Of(lap->pos);
    return point - Of(lap->up) * (Dot(away, Of(lap->up)) * (1 - AcrossVerge(*lap, Dot(away, Of(lap->right)))));
  }
  Vector3 ShortCutEdge(const Section& s, int side) const {
    return side < 0 ? BesideLap(s, -s.edgeLeft, s.edgeRight) : BesideLap(s, s.edgeRight, -s.edgeLeft);
  }
  void PaintShortCut(const Piece& piece) {
    if (plan_.IsOnTrestle(piece)) return PaintPlanks(piece);
    const Section &a = *piece.a, &b = *piece.b;
    Quad(ShortCutEdge(a, -1), ShortCutEdge(b, -1), ShortCutEdge(b, 1), ShortCutEdge(a, 1),
         plan_.Paint("sideroad", piece.Alternates(2)))
        .ice = piece.IsIce();
  }
  void PaintPlanks(const Piece& piece) {
    const int planks = piece.isLap ? piece.count * 2 : 3;
    constexpr float kSlit = 0.02f, kShades[] = {1.1f, 0.95f, 1.03f, 0.88f};
    auto edge = [&](const Section& s, int side) { return piece.isLap ? AtWall(s, side) : ShortCutEdge(s, side); };
    const Vector3 left[] = {edge(*piece.a, -1), edge(*piece.b, -1)}, right[] = {edge(*piece.a, 1), edge(*piece.b, 1)};
    auto across = [&](float from, float to, Ink ink) {
      Quad(Lerp(left[0], left[1], from), Lerp(left[0], left[1], to), Lerp(right[0], right[1], to),
           Lerp(right[0], right[1], from), ink);
    };
    for (int k = 0; k < planks; ++k) {
      const float from = static_cast<float>(k) / static_cast<float>(planks),
                  next = static_cast<float>(k + 1) / static_cast<float>(planks),
                  shade = kShades[static_cast<size_t>(piece.number * planks / 2 + k) % std::size(kShades)];
      across(from, next - kSlit, {plan_.Paint("planks").color * Color(shade, shade, shade, 1)});
      across(next - kSlit, next, plan_.Paint("beams"));  // the dark between two planks
    }
  }
  // Nothing is painted there.
  static bool IsBare(const Section& s) {
    return s.flags & Section::Gap || s.surface == sim::kIce || s.surface == sim::kAntiGravity;
  }
  bool IsBare(float along) const { return IsBare(plan_.At(static_cast<int>(along / sim::kSpacing))); }
  // A point on the lap as it is drawn, with straight pieces instead of the true bend.
  Vector3 OnLap(float along, float right, float up) const {
    const float section = std::fmod(along / sim::kSpacing, static_cast<float>(plan_.Count()));
    const auto lapEnd = std::find_if(plan_.road.begin(), plan_.road.end(), [](const Piece& p) { return !p.isLap; });
    const Piece& piece = *std::prev(std::upper_bound(plan_.road.begin(), lapEnd, section, [](float at, const Piece& p) {
      return at < static_cast<float>(p.number);
    }));
    return Lerp(On(*piece.a, right, up), On(*piece.b, right, up),
                (section - static_cast<float>(piece.number)) / static_cast<float>(piece.count));
  }
  // Paints a mark on the lap. `drift` is how far it moves to the right over its length.
  void Mark(float at, float length, float left, float width, float height, Ink ink, float drift = 0) {
    auto point = [&](float along, float offset) { return OnLap(along, offset, height); };
    Quad(point(at, left), point(at + length, left + drift), point(at + length, left + drift + width),
         point(at, left + width), ink);
  }
  void PaintStart() {
    constexpr float kTile = 0.8f;
    const Section& start = plan_.At(0);
    const auto columns = static_cast<int>(start.edgeLeft + start.edgeRight);
    for (int i = 0; i < columns; ++i)
      for (int row = 0; row < 2; ++row)
        Mark(static_cast<float>(row) * kTile, kTile, static_cast<float>(i) - start.edgeLeft, 1, kPaintHigh,
             plan_.Paint("chequers", (i + row) % 2 == 0));
  }
  void PaintEdges() {
    constexpr float kFromEdge = 0.78f, kWide = 0.13f, kHigh = 0.018f;  // below the start's chequers, above rubber
    const Ink line = plan_.Paint("line");
    for (const Piece& piece : plan_.road) {
      if (!piece.isLap || piece.Is(Section::Gap) || piece.IsLake() || piece.IsSky()) continue;
      const Section &a = *piece.a, &b = *piece.b;
      auto stripe = [&](float fromA, float fromB) {
        Quad(On(a, fromA, kHigh), On(b, fromB, kHigh), On(b, fromB + kWide, kHigh), On(a, fromA + kWide, kHigh), line);
      };
      stripe(kFromEdge - a.edgeLeft, kFromEdge - b.edgeLeft);
      stripe(a.edgeRight - kFromEdge - kWide, b.edgeRight - kFromEdge - kWide);
    }
  }
  // Whether a pad of the lap covers some of this.
  bool LiesUnderPad(float from, float length, float left, float width) const {
    return std::ranges::any_of(plan_.track.pads, [&](const sim::Pad& pad) {
      return pad.road == 0 && from < pad.to && pad.from < from + length && left < pad.right && pad.left < left + width;
    });
  }
  // Before a bend, arrows on the road show the direction, and the ground beside it is painted.
  void PaintBends() {
    constexpr float kBend = 0.013f, kBefore = 20, kLong = 2, kWide = 0.8f, kPoint = 1.5f, kApart = 2.1f;
    constexpr int kCalm = 16, kArrows = 3;
    int calm = 0;
    for (int i = -kCalm; i < plan_.Count(); ++i) {
      const Section& s = plan_.At(i);
      const bool bends = std::abs(s.bend) > kBend;
      if (i >= 0 && bends) PaintRunOff(i);
      if (i >= 0 && bends && calm >= kCalm / 2 && plan_.Has("turnmark")) {
        const float at = static_cast<float>(i) * sim::kSpacing - kBefore, way = s.bend > 0 ? 1.0f : -1.0f;
        for (int k = 0; at > 2 * kLong && k < kArrows && !IsBare(at) && !IsBare(at + 2 * kLong); ++k) {
          const float left = (static_cast<float>(k) - 1) * kApart - kWide / 2 - way * kPoint / 2;
          if (LiesUnderPad(at, 2 * kLong, std::min(left, left + way * kPoint), kWide + kPoint)) continue;
          Mark(at, kLong, left, kWide, kPaintHigh, plan_.Paint("turnmark"), way * kPoint);
          Mark(at + kLong, kLong, left + way * kPoint, kWide, kPaintHigh, plan_.Paint("turnmark"), -way * kPoint);
        }
      }
      calm = bends ? 0 : calm + 1;
    }
  }
  // Arrows lead up to where the road ends in a jump, or to the pad before it.
  void PaintJumps() {
    constexpr float kEvery = 3.4f, kLong = 1.7f, kAside = 2.2f, kWide = 1.1f, kBefore = 0.8f;
    constexpr int kArrows = 4;
    if (!plan_.Has("turnmark")) return;
    for (int i = 1; i < plan_.Count(); ++i) {
      if (!(plan_.At(i).flags & Section::Gap) || plan_.At(i - 1).flags & Section::Gap) continue;
      const float end = static_cast<float>(i) * sim::kSpacing;
      for (int k = 1; k <= kArrows; ++k) {
        const float at = end - kEvery * static_cast<float>(k) - kBefore;
        for (float side : {-1.0f, 1.0f})
          if (!LiesUnderPad(at, kLong, -kAside, 2 * kAside))
            Mark(at, kLong, side * kAside - kWide / 2, kWide, kPaintHigh, plan_.Paint("turnmark"), -side * kAside);
      }
    }
  }
  // Bars across the road, which can be felt when driving below an arch.
  void PaintBars(float at) {
    constexpr float kEvery = 1.5f, kLong = 0.7f, kFromEdge = 1.1f;
    constexpr int kBars = 6;
    if (!plan_.Has("runoff")) return;
    const Section& s = plan_.At(static_cast<int>(at / sim::kSpacing));
    for (int k = 0; k < kBars; ++k)
      Mark(at - kEvery * kBars / 2 + kEvery * static_cast<float>(k), kLong, kFromEdge - s.edgeLeft,
           s.edgeLeft + s.edgeRight - 2 * kFromEdge, kPaintHigh, plan_.Paint("runoff", k % 2 == 0));
  }
  void PaintRunOff(int number) {
    constexpr float kWide = 1.5f, kHigh = 0.045f;  // the grass below it is less even than the road
    if (!plan_.Has("runoff")) return;
    const Section &a = plan_.At(number), &b = plan_.At(number + 1);
    if (IsBare(a) || IsBare(b) || (a.flags | b.flags) & Section::Tunnel) return;
    const int side = a.bend > 0 ? -1 : 1;  // the outside of the bend
    auto at = [&](const Section& s, float out) {
      return On(s, side < 0 ? -s.edgeLeft - out : s.edgeRight + out, kHigh);
    };
    for (const Section* s : {&a, &b})
      for (float out : {0.0f, kWide})
        if (plan_.OtherRoadAt(at(*s, out), true, true)) return;
    Quad(at(a, 0), at(b, 0), at(b, kWide), at(a, kWide), plan_.Paint("runoff", number / 2 % 2 == 0));
  }
  // The game's name across the road. The letters are long, because drivers see them at a flat angle.
  void PaintName(float from) {
    struct Stroke {
      float x, y, toX, toY;  // strokes in parts of a letter's size, upwards or to the right
    };
    static const std::vector<Stroke> kLetters[] = {
        {{0, 0, 0, 1}, {0, 1, 1, 1}, {1, 0.5f, 1, 1}, {0, 0.5f, 1, 0.5f}, {1, 0, 0.4f, 0.5f}},  // R
        {{0, 0, 0, 1}, {1, 0, 1, 1}, {0, 0, 1, 0}, {0, 1, 1, 1}},                               // O
        {{0, 0, 0, 1}, {1, 0, 1, 1}, {1, 0, 0, 1}},                                             // N
        {{0, 0, 0, 1}, {1, 0.12f, 1, 0.88f}, {0, 0, 0.85f, 0}, {0, 1, 0.85f, 1}},               // D
        {{0, 0, 0, 1}, {0, 0, 1, 0}, {0, 0.5f, 0.8f, 0.5f}, {0, 1, 1, 1}},                      // E
        {{0, 0, 0, 1}, {0, 0, 1, 0}}};                                                          // L
    constexpr float kWide = 1.15f, kHigh = 8.5f, kApart = 1.85f, kStroke = 0.34f, kBar = 1.2f;
    const Ink ink = plan_.Paint("line");
    float left = -kApart * static_cast<float>(std::size(kLetters)) / 2;
    for (const auto& letter : kLetters) {
      for (const Stroke& s : letter)
        if (s.y == s.toY)
          Mark(from + s.y * (kHigh - kBar), kBar, left + s.x * kWide, (s.toX - s.x) * kWide + kStroke, kPaintHigh, ink);
        else
          Mark(from + s.y * kHigh, (s.toY - s.y) * kHigh, left + s.x * kWide, kStroke, kPaintHigh, ink,
               (s.toX - s.x) * kWide);
      left += kApart;
    }
  }
  // The starting grid: a line in front of each kart, with short lines at its ends.
  void PaintGrid() {
    constexpr float kHalf = 1.1f, kWide = 0.16f, kAhead = 1.4f, kShort = 0.9f;
    const Ink line = plan_.Paint("line");
    for (const sim::Pose& slot : plan_.track.grid) {
      sim::Place on = plan_.track.Find(slot.pos);
      float at = (static_cast<float>(on.section) + on.part) * sim::kSpacing + kAhead;
      Mark(at, kWide, on.offset - kHalf, 2 * kHalf, kPaintHigh, line);
      for (float side : {-kHalf, kHalf - kWide}) Mark(at - kShort, kShort, on.offset + side, kWide, kPaintHigh, line);
    }
  }

  const CoursePlan& plan_;
  CourseFaces& faces_;
};

}  // namespace

void BuildRoad(const CoursePlan& plan, CourseFaces& faces) {
  Painter painter(plan, faces);
  for (const Piece& piece : plan.road) {
    if (piece.IsSky()) continue;
    if (piece.Is(Section::Gap)) {
      painter.PaintGap(piece);
      continue;
    }
    const size_t begin = faces.all.size();
    painter.PaintGround(piece);
    painter.PaintKerbs(piece);
    for (size_t i = begin; i < faces.all.size(); ++i) faces.all[i].indoors = piece.Is(Section::Tunnel);
  }
  painter.PaintMarks();
  painter.PaintSkidMarks();
  for (Face& face : faces.all) face.ground = true;
  painter.PlantVerges();
  painter.PaintPads();
}

}  // namespace pack
