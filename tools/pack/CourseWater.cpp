// The sea, lakes and brooks in the land of a course.
#include <algorithm>
#include <cmath>

#include "CourseLand.h"

using namespace engine;

namespace pack {

// The brook in the channel under a jump, as far as it is above sea level.
void CourseLand::BuildBrook(CourseFaces& faces, const Span& channel) const {
  constexpr float kStep = 5, kHalf = 1.8f, kAbove = 0.35f, kWinding = 1.6f;
  const Vector3 along = (channel.to - channel.from).Normalized(), across = Cross(kUp, along) * kHalf;
  const auto steps = static_cast<int>((channel.to - channel.from).Length() / kStep);
  auto at = [&](int i) {
    const auto step = static_cast<float>(i);
    Vector3 middle = channel.from + along * (step * kStep) + across * (std::sin(step * 0.9f) * kWinding / kHalf);
    Vector3 left = middle - across, right = middle + across;
    middle.y =
        std::max({GridHeight(middle.x, middle.z), GridHeight(left.x, left.z), GridHeight(right.x, right.z)}) + kAbove;
    return middle;
  };
  for (int i = 0; i < steps; ++i) {
    Vector3 a = at(i), b = at(i + 1);
    if (water_ && std::max(a.y, b.y) < *water_) continue;
    faces.Quad(a - across, b - across, b + across, a + across, kUp, plan_.Paint("brook"));
  }
}

// A band along the shore for the foam of its waves. Alpha is 1 where the water meets the land, and 0 far out.
std::vector<CourseLand::WaterCorner> CourseLand::Surf(const CourseFaces& faces) const {
  constexpr float kAside = 4, kInland = 1, kOut = 8, kAbove = 0.17f;  // metres; waves are as high as that
  std::vector<WaterCorner> surf;
  if (!water_ || isFrozen_ || !plan_.Has("surf")) return surf;
  Color shore = plan_.Paint("surf").color, out = shore;
  out.a = 0;
  // The direction towards deeper water, equal for neighbouring faces.
  auto outwards = [&](Vector3 at) {
    return Vector3{GridHeight(at.x - kAside, at.z) - GridHeight(at.x + kAside, at.z), 0,
                   GridHeight(at.x, at.z - kAside) - GridHeight(at.x, at.z + kAside)}
        .Normalized();
  };
  for (const Face& face : faces.all) {
    Vector3 ends[2];
    int found = 0;
    for (int k = 0; k < 3 && face.land && face.corners[2] == face.corners[3] && found < 2; ++k) {
      Vector3 a = face.corners[k], b = face.corners[(k + 1) % 3];
      if ((a.y < *water_) != (b.y < *water_)) ends[found++] = Lerp(a, b, (*water_ - a.y) / (b.y - a.y));
    }
    if (found < 2) continue;
    for (Vector3& end : ends) end.y = *water_ + kAbove;
    const Vector3 ways[2] = {outwards(ends[0]), outwards(ends[1])};
    surf.insert(surf.end(), {{ends[0] - ways[0] * kInland, shore},
                             {ends[0] + ways[0] * kOut, out},
                             {ends[1] + ways[1] * kOut, out},
                             {ends[1] - ways[1] * kInland, shore}});
  }
  return surf;
}

// Shallow water is lighter.
Color CourseLand::WaterColor(float depth) const {
  return Lerp(Lerp(plan_.Paint("shallows").color, plan_.Paint("lagoon").color, Smooth((depth + 0.3f) / 2.6f)),
              plan_.Paint("deep").color, Smooth((depth - 3) / 6));
}

std::vector<CourseLand::WaterCorner> CourseLand::Water() const {
  std::vector<WaterCorner> water;
  if (!water_ || isFrozen_) return water;
  if (plan_.look["water"]["clouds"].Or(false)) return Clouds();
  auto corner = [&](int c, int r) {
    const Vector3& bed = At(c, r).at;
    return WaterCorner{{bed.x, *water_, bed.z}, WaterColor(*water_ - bed.y)};
  };
  auto paint = [&](int c, int r, int size) {
    water.insert(water.end(), {corner(c, r), corner(c, r + size), corner(c + size, r + size), corner(c + size, r)});
  };
  // Counts points of a square that are at least this deep.
  auto countBelow = [&](int c, int r, int size, float depth) {
    int count = 0;
    for (int i = 0; i <= size; ++i)
      for (int k = 0; k <= size; ++k) count += At(c + k, r + i).at.y < *water_ - depth;
    return count;
  };
  constexpr int kStep = 2, kWide = 2 * kStep, kPoints = (kWide + 1) * (kWide + 1);
  constexpr float kDeep = 8, kShore = -0.3f;
  for (int r = 0; r + kStep <= rows_; r += kStep)
    for (int c = 0; c + kStep <= columns_; c += kStep) {
      // Far from land, one large face replaces four.
      int r0 = r / kWide * kWide, c0 = c / kWide * kWide;
      if (r0 + kWide <= rows_ && c0 + kWide <= columns_ && countBelow(c0, r0, kWide, kDeep) == kPoints) {
        if (r == r0 && c == c0) paint(c, r, kWide);
      } else if (countBelow(c, r, kStep, kShore) > 0) {
        paint(c, r, kStep);
      }
    }
  if (plan_.look["water"]["sea"].Or(false)) AddSea(water);
  return water;
}

// A sea of clouds in rings around the course, which are the wider the farther away they are. Crests have the light.
std::vector<CourseLand::WaterCorner> CourseLand::Clouds() const {
  constexpr int kRings = 26, kParts = 56;
  constexpr float kFirst = 12, kWidens = 1.1f, kHigh = 9;
  const Vector3 middle = (At(0, 0).at + At(columns_, rows_).at) * 0.5f;
  const Color light = plan_.Paint("deep").color, shade = plan_.Paint("shallows").color;
  auto billow = [](float x, float z) {
    const float wide = std::abs(std::sin(x * 0.021f + 1.3f * std::sin(z * 0.013f)) * std::sin(z * 0.024f + 0.7f)),
                small = std::abs(std::sin(x * 0.063f + z * 0.021f) * std::sin(z * 0.057f - x * 0.017f + 2));
    return 0.72f * std::sqrt(wide) + 0.28f * std::sqrt(small);
  };
  auto corner = [&](int ring, int part) {
    const float far = kFirst * (std::pow(kWidens, static_cast<float>(ring)) - 1) / (kWidens - 1),
                around = (static_cast<float>(part % kParts) + 0.5f * static_cast<float>(ring % 2)) * 2 * kPi / kParts;
    Vector3 at{middle.x + far * std::cos(around), *water_, middle.z + far * std::sin(around)};
    const float high = billow(at.x, at.z);
    at.y += kHigh * high * std::min(1 + far / 400, 3.0f);
    return WaterCorner{at, Lerp(shade, light, Smooth(high * 1.15f - 0.1f))};
  };
  std::vector<WaterCorner> clouds;
  for (int ring = 0; ring < kRings; ++ring)
    for (int part = 0; part < kParts; ++part)
      clouds.insert(clouds.end(),
                    {corner(ring, part), corner(ring, part + 1), corner(ring + 1, part + 1), corner(ring + 1, part)});
  return clouds;
}

// The sea from the land's edge to the horizon.
void CourseLand::AddSea(std::vector<WaterCorner>& water) const {
  const Color deep = plan_.Paint("deep").color;
  const int right = columns_ / 2 * 2, top = rows_ / 2 * 2;
  auto at = [&](int c, int r) { return Vector3{At(c, r).at.x, *water_, At(c, r).at.z}; };
  const Vector3 centre = (at(0, 0) + at(right, top)) * 0.5f;
  auto rings = [&](Vector3 a, Vector3 b) {
    constexpr float kReach[] = {0.98f, 1.3f, 2, 4, 9}, kLower = 0.2f;
    for (size_t i = 0; i + 1 < std::size(kReach); ++i) {
      auto out = [&](Vector3 edge, size_t k) {
        return WaterCorner{centre + (edge - centre) * kReach[k] - kUp * kLower, deep};
      };
      water.insert(water.end(), {out(a, i), out(a, i + 1), out(b, i + 1), out(b, i)});
    }
  };
  constexpr int kFar = 8;  // pieces of the land's grid at a time
  for (int c = 0, d; c < right; c = d) {
    d = std::min(c + kFar, right);
    rings(at(d, 0), at(c, 0));
    rings(at(c, top), at(d, top));
  }
  for (int r = 0, d; r < top; r = d) {
    d = std::min(r + kFar, top);
    rings(at(0, r), at(0, d));
    rings(at(right, d), at(right, r));
  }
}

}  // namespace pack
