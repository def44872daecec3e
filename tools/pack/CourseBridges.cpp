// What carries the road where there is no land: bridges, trestles, and the walls at both ends of a jump.
#include <algorithm>
#include <cmath>

#include "CourseFaces.h"

using namespace engine;

namespace pack {

namespace {

constexpr float kDeck = 1.5f, kEdge = 0.75f;  // thickness of the deck, and how far it sticks out beyond the walls
constexpr float kDown = 14;                   // deeper than any land below a bridge

class Builder {
 public:
  Builder(const CoursePlan& plan, CourseFaces& faces) : plan_(plan), faces_(faces) {}

  // The sides of a deck: two steps of stone with a coloured band between them.
  void BuildDeck(const Piece& piece) {
    constexpr float kLedge = 0.08f, kBandFrom = -0.35f, kBandTo = -1.05f, kBand = kEdge - 0.2f;
    const Section &a = *piece.a, &b = *piece.b;
    for (int side : {-1, 1}) {
      faces_.Run(piece, side, {{-0.4f, kLedge}, {kEdge, kLedge}, {kEdge, kBandFrom}}, plan_.Paint("wall"));
      faces_.Run(piece, side, {{kBand, kBandFrom}, {kBand, kBandTo}}, plan_.Paint("bridgeband"));
      faces_.Run(piece, side, {{kBand, kBandTo}, {kEdge, kBandTo}, {kEdge, -kDeck}}, plan_.Paint("wall"));
    }
    faces_.Quad(AtWall(a, -1, kEdge, -kDeck), AtWall(b, -1, kEdge, -kDeck), AtWall(b, 1, kEdge, -kDeck),
                AtWall(a, 1, kEdge, -kDeck), kUp * -1.0f, plan_.Paint("underside", piece.Alternates(4)));
  }

  // The wall that carries the end of a road. `way` points out over the drop.
  void BuildAbutment(const Section& s, float way, const char* paint) {
    constexpr float kIsland = 2.6f;  // of the wall on an island, whose rock begins right below
    Vector3 down = kUp * -(plan_.isAfloat ? kIsland : kDown), out = Of(s.forward) * way, left = AtWall(s, -1, kEdge),
            right = AtWall(s, 1, kEdge);
    faces_.Quad(left, right, right + down, left + down, out, plan_.Paint(paint));
    // The wall has some depth, because it can be seen from the side.
    for (Vector3 end : {left, right}) {
      Vector3 back = end - out * 8 - kUp * 1.5f;
      faces_.Quad(end, back, back + down, end + down, end - On(s, 0), plan_.Paint(paint));
    }
  }

  // The rim on which karts land after a jump: one sees from far away how high it is.
  void BuildRim(const Section& s) {
    constexpr int kStripes = 12;
    const Vector3 out = Of(s.forward) * -1, before = out * 0.05f, down = kUp * -0.9f;
    const Vector3 left = AtWall(s, -1) + before, right = AtWall(s, 1) + before;
    for (int k = 0; k < kStripes; ++k) {
      const Vector3 from = Lerp(left, right, static_cast<float>(k) / kStripes),
                    to = Lerp(left, right, static_cast<float>(k + 1) / kStripes);
      faces_.Quad(from, to, to + down, from + down, out, plan_.Paint("kerb", k % 2 == 0));
    }
  }

  // A bridge that hangs on ropes, which sag from post to post.
  void BuildRopes(const Piece& piece) {
    constexpr float kHigh = 3.2f, kSag = 1.2f, kThick = 0.09f, kPost = 0.36f, kFoot = -0.7f, kOut = 0.5f;
    constexpr int kEvery = 4;
    const Section &a = *piece.a, &b = *piece.b;
    faces_.Quad(AtWall(a, -1, kEdge, kFoot), AtWall(b, -1, kEdge, kFoot), AtWall(b, 1, kEdge, kFoot),
                AtWall(a, 1, kEdge, kFoot), kUp * -1.0f, plan_.Paint("beams"));
    for (int side : {-1, 1}) {
      if (piece.Is(side < 0 ? Section::OpenLeft : Section::OpenRight)) continue;
      faces_.Run(piece, side, {{kEdge, 0}, {kEdge, kFoot}}, plan_.Paint("trestle"));
      // Posts are upright also where the road is banked, and carry the ropes.
      const Vector3 from = AtWall(a, side, kOut), to = AtWall(b, side, kOut);
      if (piece.number % kEvery == 0)
        faces_.Post(from + kUp * kFoot, Of(a.forward), kPost, kHigh - kFoot + 0.3f, plan_.Paint("trestle", false));
      auto rope = [&](float section) {
        const float t = (section - static_cast<float>(piece.number)) / static_cast<float>(piece.count),
                    along = section / kEvery - std::floor(section / kEvery);
        return Lerp(from, to, t) + kUp * (kHigh - kSag * 4 * along * (1 - along));
      };
      for (int i = piece.number; i < piece.number + piece.count; ++i) {
        const Vector3 begin = rope(static_cast<float>(i)), end = rope(static_cast<float>(i + 1));
        for (float out : {-1.0f, 1.0f})
          faces_.Quad(begin, end, end + kUp * kThick, begin + kUp * kThick, Of(a.right) * out, plan_.Paint("rope"));
      }
    }
  }

  // A pier on each side, unless another road runs there.
  void BuildPiers(const Piece& piece) {
    constexpr int kEvery = 8;
    constexpr float kWide = 1.8f, kClear = 4, kAbove = 3;
    const Section& s = *piece.a;
    if (piece.number % kEvery) return;
    for (int side : {-1, 1}) {
      const Vector3 top = AtWall(s, side, -kWide / 2, -kDeck);
      bool isFree = std::all_of(plan_.road.begin(), plan_.road.end(), [&](const Piece& other) {
        const Section& o = *other.a;
        return std::hypot(o.pos.x - top.x, o.pos.z - top.z) > o.wallLeft + kClear || o.pos.y > s.pos.y - kAbove;
      });
      if (isFree) faces_.Post(top - kUp * kDown, Of(s.forward), kWide, kDown, plan_.Paint("pier"));
    }
  }

  // Planks on wooden posts, with small lanterns.
  void BuildTrestle(const Piece& piece) {
    constexpr int kPostEvery = 4, kLampEvery = 12;
    constexpr float kTop = 1.3f, kPost = 0.4f, kDeep = 24, kBeam = -0.7f, kReach = 8;
    for (int side : {-1, 1}) {
      if (piece.Is(side < 0 ? Section::OpenLeft : Section::OpenRight)) continue;
      faces_.Run(piece, side, {{0.1f, 0}, {0.1f, kBeam}}, plan_.Paint("trestle"));
      const Vector3 at = AtWall(*piece.a, side, kPost / 2);
      if (piece.number % kPostEvery == 0)
        faces_.Post(at + kUp * (kTop - kDeep), Of(piece.a->forward), kPost, kDeep, plan_.Paint("trestle", false));
      if (piece.number % kLampEvery != (side < 0 ? 0 : 2 * kPostEvery)) continue;
      faces_.Post(at + kUp * kTop, Of(piece.a->forward), kPost * 0.8f, 0.5f, plan_.Paint("lamp"));
      faces_.lamps.push_back({AtWall(*piece.a, side, -0.8f, kTop + 1), plan_.Paint("lamplight").color, kReach});
    }
  }

 private:
  const CoursePlan& plan_;
  CourseFaces& faces_;
};

}  // namespace

void BuildBridges(const CoursePlan& plan, CourseFaces& faces) {
  Builder builder(plan, faces);
  auto ends = [&](const Piece& piece, int flag, const char* paint) {
    // Walls at both ends of a bridge or jump, where the land ends.
    if (!(plan.At(piece.number - 1).flags & flag)) builder.BuildAbutment(*piece.a, 1, paint);
    if (!(plan.At(piece.number + piece.count).flags & flag)) builder.BuildAbutment(*piece.b, -1, paint);
  };
  for (const Piece& piece : plan.road) {
    if (plan.IsOnTrestle(piece)) plan.isAfloat ? builder.BuildRopes(piece) : builder.BuildTrestle(piece);
    if (!piece.isLap) continue;
    if (piece.Is(Section::Gap)) {
      ends(piece, Section::Gap, "bank");
      if (!(plan.At(piece.number + piece.count).flags & Section::Gap)) builder.BuildRim(*piece.b);
    }
    if (!piece.Is(Section::Bridge)) continue;
    if (plan.isAfloat) {
      builder.BuildRopes(piece);
      continue;
    }
    builder.BuildDeck(piece);
    builder.BuildPiers(piece);
    ends(piece, Section::Bridge, "pier");
  }
}

}  // namespace pack
