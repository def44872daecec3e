// Roads of light, which run through the air and turn over: they shine by themselves, and are seen from all sides.
#include <algorithm>
#include <cmath>

#include "CourseFaces.h"

using namespace engine;

namespace pack {

namespace {

constexpr float kThick = 0.35f;
constexpr int kLong = 8;  // sections that a picture covers

// The ribbon between two cross-sections.
class Span {
 public:
  Span(const CoursePlan& plan, CourseFaces& faces, int from, int to)
      : plan_(plan), faces_(faces), from_(from), to_(to), a_(plan.At(from)), b_(plan.At(to)) {}

  // The upper or the lower side. Its colour runs from the middle to the edges.
  void BuildSide(float up, int strips) {
    const float wide = a_.wallLeft + a_.wallRight;
    for (int k = 0; k < strips; ++k) {
      auto at = [&](int of) {
        return Corner{wide * static_cast<float>(of) / static_cast<float>(strips) - a_.wallLeft, up > 0 ? 0 : -kThick};
      };
      const float out = std::abs((static_cast<float>(k) + 0.5f) * 2 / static_cast<float>(strips) - 1);
      Ink ink = plan_.Paint("ribbon");
      ink.color = Lerp(ink.color, plan_.Paint("ribbon", false).color, out * out);
      Face& face = Strip(at(k), at(k + 1), Of(a_.up) * up, ink);
      face.flows = true;
      for (int i = 0; i < 4; ++i) {
        const Vector3 off = face.corners[i] - Of(a_.pos);
        const bool isAhead = Dot(off, Of(a_.forward)) > static_cast<float>(to_ - from_) * sim::kSpacing / 2;
        face.picture[i] = {static_cast<float>(isAhead ? to_ : from_) / kLong, Dot(off, Of(a_.right)) / wide + 0.5f};
      }
    }
  }

  void BuildRim(float side) {
    constexpr float kWide = 0.45f, kHigh = 0.38f;
    const float in = side < 0 ? -a_.wallLeft : a_.wallRight, out = in + side * kWide;
    const Vector3 up = Of(a_.up), outwards = Of(a_.right) * side;
    Strip({in, 0}, {in, kHigh}, outwards * -1.0f, plan_.Paint("ribbonrim"));
    Strip({in, kHigh}, {out, kHigh}, up, plan_.Paint("ribbonrim", false));
    Strip({out, kHigh}, {in, -kThick}, outwards, plan_.Paint("ribbonrim"));
  }

 private:
  // Between two places of the cross-section, each so far to the right and up.
  Face& Strip(Corner from, Corner to, Vector3 towards, Ink ink) {
    return faces_.Quad(On(a_, from.out, from.up), On(b_, from.out, from.up), On(b_, to.out, to.up),
                       On(a_, to.out, to.up), towards, ink);
  }

  const CoursePlan& plan_;
  CourseFaces& faces_;
  const int from_, to_;
  const Section &a_, &b_;
};

}  // namespace

void BuildRibbons(const CoursePlan& plan, CourseFaces& faces) {
  for (const Piece& piece : plan.road) {
    if (!piece.IsSky() || piece.Is(Section::Gap)) continue;
    // Flat faces on a road that turns over would lie above the karts, or below them.
    constexpr float kTurnsOver = 0.991f;
    const int end = piece.number + piece.count, step = sim::Dot(piece.a->right, piece.b->right) < kTurnsOver ? 1 : 2;
    for (int i = piece.number; i < end; i += step) {
      Span span(plan, faces, i, std::min(i + step, end));
      span.BuildSide(1, 6);
      span.BuildSide(-1, 2);
      for (float side : {-1.0f, 1.0f}) span.BuildRim(side);
    }
  }
}

}  // namespace pack
