// What keeps the karts on the road: parapets, rails where there is a view, and boards that announce a bend.
#include <cmath>

#include "CourseFaces.h"

using namespace engine;

namespace pack {

namespace {

enum class Barrier { None, Rail, Parapet, Heap };

constexpr float kHigh = 0.9f, kThick = 0.55f;         // of a parapet
constexpr float kRailLow = 0.45f, kRailThick = 0.2f;  // low enough to see over
constexpr float kFoot = -1.5f;                        // all barriers reach down into the ground
constexpr int kPostEvery = 4, kColorEvery = 4;        // sections

Barrier KindOf(const CoursePlan& plan, const Piece& piece, int side) {
  constexpr float kView = 12;  // metres beyond the wall that are looked at for a view
  if (piece.Is(Section::Gap | Section::Tunnel) || piece.IsSky()) return Barrier::None;
  if (plan.Has("heap")) return Barrier::Heap;
  // Rails instead of walls along short cuts, and towards the middle of the course; with `rails = "both"` everywhere.
  bool isOpen = !piece.isLap || plan.look["rails"].ToText() == "both" || plan.Surrounds(AtWall(*piece.a, side, kView));
  return isOpen ? Barrier::Rail : Barrier::Parapet;
}

class Builder {
 public:
  Builder(const CoursePlan& plan, CourseFaces& faces) : plan_(plan), faces_(faces) {}

  // Where two roads meet, there is no wall between them.
  void Build(Piece piece, int side, Barrier kind) {
    auto isOpen = [&](const Section& s) { return plan_.OtherRoadAt(AtWall(s, side), piece.isLap, true) != nullptr; };
    const bool begins = isOpen(*piece.a), ends = isOpen(*piece.b);
    if (begins && ends) return;
    if (begins == ends) return BuildWhole(piece, side, kind, {1, 1});
    float open = begins ? 0 : 1, closed = 1 - open;
    for (int i = 0; i < 8; ++i) {
      const float middle = (open + closed) / 2;
      (isOpen(Between(*piece.a, *piece.b, middle)) ? open : closed) = middle;
    }
    const Section end = Between(*piece.a, *piece.b, closed);
    (begins ? piece.a : piece.b) = &end;
    BuildWhole(piece, side, kind, {begins ? 0.0f : 1.0f, begins ? 1.0f : 0.0f});
    if (piece.isLap) EndPost(end, side, 0, plan_.hasTrestles ? 0.4f : 0.8f);
  }

  // A post where a barrier begins, ends or changes its kind, in the colours of the kerbs. Heaps of snow have none.
  void EndPost(const Section& at, int side, float out = kThick / 2, float wide = 0.8f) {
    if (plan_.Has("heap")) return;
    constexpr int kBands = 3;
    constexpr float kBand = 0.45f, kStep = 0.08f;
    for (int band = 0; band < kBands; ++band) {
      const auto below = static_cast<float>(band);
      Post(at, side, out, wide + below * kStep, kHigh + wide / 2 - below * kBand, plan_.Paint("kerb", band % 2 == 0),
           true);
    }
  }

  // Boards with arrows along the outside of tight bends, and of each bend on a lake, where no edge of a road leads the
  // eye. Their direction follows from the bend, so it is always right.
  void BuildBoards() {
    constexpr float kTight = 0.021f, kTightOnIce = 0.008f;
    constexpr int kEvery = 4, kEveryOnIce = 8, kLong = 2;
    for (int i = 0; i + kEvery < plan_.Count(); i += kEvery) {
      const Section &a = plan_.At(i), &b = plan_.At(i + kLong);
      const int side = a.bend > 0 ? -1 : 1;
      const bool isOnIce = a.surface == sim::kIce;
      if (std::abs(plan_.At(i + 1).bend) < (isOnIce ? kTightOnIce : kTight) || (isOnIce && i % kEveryOnIce) ||
          a.surface == sim::kAntiGravity || b.surface == sim::kAntiGravity ||
          (a.flags | b.flags) & (Section::Tunnel | Section::Gap | (side < 0 ? Section::OpenLeft : Section::OpenRight)))
        continue;
      Board(a, b, side);
    }
  }

 private:
  // `full` is how much of a heap there is where it begins and ends.
  void BuildWhole(const Piece& piece, int side, Barrier kind, Vector2 full) {
    const bool first = piece.Alternates(kColorEvery), isLap = piece.isLap;
    if (kind == Barrier::Rail && plan_.isAfloat) {
      // Ropes, through which one sees how high the road is.
      constexpr float kRope = 0.11f, kLow = 0.34f, kEnds = 1.05f;
      const Ink ink = plan_.Paint(isLap ? "rail" : "siderail", first);
      faces_.Run(piece, side, {{0, kHigh - kRope}, {kRope / 2, kHigh}, {kRope, kHigh - kRope}}, ink);
      faces_.Run(piece, side, {{0, kLow}, {0, kLow + kRope}}, ink);
      if (piece.number % (2 * kPostEvery) == 0 && !plan_.IsOnTrestle(piece))
        Post(*piece.a, side, kRope / 2, kRailThick, kEnds, plan_.Paint("post"), true);
    } else if (kind == Barrier::Rail) {
      faces_.Run(piece, side, {{0, kRailLow}, {0, kHigh}, {kRailThick, kHigh}, {kRailThick, kRailLow}},
                 plan_.Paint(isLap ? "rail" : "siderail", first));
      if (piece.number % kPostEvery == 0 && !plan_.IsOnTrestle(piece))
        Post(*piece.a, side, kRailThick / 2, kRailThick, kRailLow, plan_.Paint(isLap ? "post" : "siderail"), false);
    } else if (kind == Barrier::Heap) {
      Heap(piece, side, full);
    } else if (kind == Barrier::Parapet) {
      faces_.Run(piece, side, {{0, 0}, {0, kHigh}}, plan_.Paint("parapet", first));
      faces_.Run(piece, side, {{0, kHigh}, {kThick, kHigh}}, plan_.Paint("coping"));
      faces_.Run(piece, side, {{kThick, kHigh}, {kThick, kFoot}}, plan_.Paint("wall"));
    }
    if (isLap && piece.number % kPostEvery == 0 && plan_.Has("reflector")) Reflector(*piece.a, side);
  }
  // Snow from the road, higher in some places than in others, and only as wide as a road behind it allows. On a lake
  // there is less of it.
  void Heap(const Piece& piece, int side, Vector2 full) {
    constexpr Corner kProfile[] = {{0, 0}, {0.35f, 0.8f}, {1.35f, 0.95f}, {2.8f, -2.5f}};
    constexpr float kWide = std::end(kProfile)[-1].out;
    struct End {
      const Section& section;
      float wide, high;  // compared with the profile
    };
    auto endOf = [&](const Section& s, int number, float part) {
      float wide = 1;
      while (wide > 0 && plan_.OtherRoadAt(AtWall(s, side, wide * kWide), piece.isLap, true)) wide -= 0.125f;
      return End{s, wide,
                 part * std::min(1.0f, 2 * wide) * (s.surface == sim::kIce ? 0.5f : 0.8f) *
                     Lerp(0.8f, 1.25f, ChanceAt(number % plan_.Count(), side + 7))};
    };
    auto at = [&](const End& end, const Corner& corner) {
      return AtWall(end.section, side, corner.out * end.wide, corner.up > 0 ? corner.up * end.high : corner.up);
    };
    const End a = endOf(*piece.a, piece.number, full.x), b = endOf(*piece.b, piece.number + piece.count, full.y);
    const Vector3 outwards = Of(piece.a->right) * static_cast<float>(side);
    for (size_t i = 0; i + 1 < std::size(kProfile); ++i) {
      const Corner &from = kProfile[i], &to = kProfile[i + 1];
      faces_.Quad(at(a, from), at(b, from), at(b, to), at(a, to),
                  kUp * (to.out - from.out) - outwards * (to.up - from.up), plan_.Paint("heap", i < 2));
    }
  }
  void Post(const Section& at, int side, float out, float wide, float high, Ink ink, bool hasTop) {
    faces_.Post(AtWall(at, side, out, 0) + kUp * kFoot, Of(at.forward), wide, high - kFoot, ink, hasTop);
  }
  // Reflectors have one colour on the left and another one on the right.
  void Reflector(const Section& s, int side) {
    constexpr float kWide = 0.3f, kUpTo = 0.32f;
    const Vector3 foot = AtWall(s, side, kRailThick / 2, kHigh), across = Of(s.right) * (kWide / 2),
                  up = Of(s.up) * kUpTo;
    faces_.Quad(foot - across, foot - across + up, foot + across + up, foot + across, Of(s.forward) * -1.0f,
                plan_.Paint("reflector", side < 0));
  }
  void Board(const Section& a, const Section& b, int side) {
    constexpr float kOut = 0.1f, kArrowOff = 0.05f, kLight = 2.5f, kReach = 8;
    // It stands on the rail, or in the snow of a lake. Whoever drives along the wall looks over it.
    constexpr float kTop = 1.8f;
    const float low = a.surface == sim::kIce ? 0.3f : kHigh;
    // A point on the board: u along the road, v upwards.
    auto point = [&](float u, float v, float off = 0) {
      return Lerp(AtWall(a, side, kOut - off), AtWall(b, side, kOut - off), u) + kUp * Lerp(low, kTop, v);
    };
    const Vector3 in = Of(a.right) * static_cast<float>(-side);
    faces_.Quad(point(0, 0), point(0, 1), point(1, 1), point(1, 0), in, plan_.Paint("board"));
    // From behind it is a frame: a camera there still sees the kart that has backed against it.
    constexpr float kFrame = 0.09f;
    for (float v : {0.0f, 1 - kFrame})
      faces_.Quad(point(0, v, -kArrowOff), point(0, v + kFrame, -kArrowOff), point(1, v + kFrame, -kArrowOff),
                  point(1, v, -kArrowOff), in * -1.0f, plan_.Paint("boardback"));
    faces_.Quad(point(0, 0, -kArrowOff), point(0, 1, -kArrowOff), point(kFrame / 2, 1, -kArrowOff),
                point(kFrame / 2, 0, -kArrowOff), in * -1.0f, plan_.Paint("boardback"));
    const Ink arrow = plan_.Paint("arrow");
    for (float u : {0.1f, 0.5f})
      for (float v : {0.92f, 0.08f})
        faces_.Quad(point(u, v, kArrowOff), point(u + 0.2f, v, kArrowOff), point(u + 0.4f, 0.5f, kArrowOff),
                    point(u + 0.2f, 0.5f, kArrowOff), in, arrow);
    faces_.lamps.push_back({point(0.5f, 0.5f, kLight), arrow.color * Color(0.54f, 0.5f, 0.5f, 1), kReach});
  }

  const CoursePlan& plan_;
  CourseFaces& faces_;
};

}  // namespace

void BuildBarriers(const CoursePlan& plan, CourseFaces& faces) {
  Builder builder(plan, faces);
  for (int side : {-1, 1}) {
    const Piece* before = nullptr;
    for (const Piece& piece : plan.road) {
      const Barrier kind = KindOf(plan, piece, side);
      if (before && before->isLap && piece.isLap && KindOf(plan, *before, side) != kind)
        builder.EndPost(*piece.a, side);
      if (kind != Barrier::None) builder.Build(piece, side, kind);
      before = &piece;
    }
  }
  builder.BuildBoards();
}

}  // namespace pack
