/*
 * Paints the picture that lies over a course's ground: wear, dust and scratches, darkened where
 * things hide the sun or parts of the sky. The constructor collects the ground and Add the things
 * that throw shade, so each Add has to come before Paint. Paint draws these triangles into one
 * LightView for each direction of light, reads the heights of the ground from the view from above,
 * and asks the other views what is hidden. Rows and views are worked on by several threads, each
 * of which writes only its own part.
 */
#include "CourseCover.h"

#include <algorithm>
#include <cmath>

#include "Packer.h"
#include "engine/Types.h"
#include "pack/InParallel.h"

using namespace engine;

namespace pack {

namespace {

// A random number from 0 to 1 that changes smoothly between places.
float Cloudy(float x, float y) {
  // Rounds down also below zero, so that cells join there without a mirrored seam: -0.3 lies in
  // cell -1, at 0.7.
  const float left = std::floor(x), low = std::floor(y), u = Smooth(x - left), v = Smooth(y - low);
  const int i = static_cast<int>(left), k = static_cast<int>(low);
  return Lerp(Lerp(ChanceAt(i, k), ChanceAt(i + 1, k), u), Lerp(ChanceAt(i, k + 1), ChanceAt(i + 1, k + 1), u), v);
}

Color Grey(float shade) { return {shade, shade, shade, 1}; }

}  // namespace

// A picture of the depths seen from a light. The axes across it are made from towards_, which must
// therefore be declared before them. For light from nearly straight above, kUp would give no
// usable cross product, so kForward takes its place.
LightView::LightView(Vector3 towards, Vector3 low, Vector3 high, float fine)
    : towards_(towards.Normalized()),
      right_(Cross(std::abs(towards_.y) > 0.99f ? kForward : kUp, towards_).Normalized()),
      up_(Cross(towards_, right_)),
      fine_(fine) {
  // Begins with a real corner, because a box that began at zero could be too large.
  Bounds seen{ToView(low), ToView(low)};
  for (int i = 0; i < 8; ++i)
    seen.Add(ToView({i & 1 ? low.x : high.x, i & 2 ? low.y : high.y, i & 4 ? low.z : high.z}));
  left_ = static_cast<int>(std::floor(seen.min.x)), bottom_ = static_cast<int>(std::floor(seen.min.y));
  // From -3.2 to 5.7 the cells begin at -4 and there are 5 + 2 + 4 = 11 of them, up to cell 6, so
  // the far edge is always inside.
  width_ = static_cast<int>(seen.max.x) + 2 - left_, height_ = static_cast<int>(seen.max.y) + 2 - bottom_;
  // So low that a cell without a triangle hides nothing in Above.
  nearest_.resize(static_cast<size_t>(width_) * static_cast<size_t>(height_), -1e9f);
}

// Keeps the greatest depth for each cell, which is the surface nearest to the light. Nothing is
// locked here, so one view must be filled by one thread.
void LightView::Add(Vector3 a, Vector3 b, Vector3 c) {
  const Vector3 p = ToView(a), q = ToView(b), r = ToView(c);
  auto cross = [](Vector3 u, Vector3 v) { return u.x * v.y - u.y * v.x; };
  // Twice the area, and negative when the triangle is seen from behind. The division by it below
  // makes the weights positive for both sides. Zero is a triangle seen edge-on, which covers
  // nothing.
  const float area = cross(q - p, r - p);
  if (area == 0) return;
  // A triangle outside the view ends up with an empty range of cells.
  auto cell = [](float value, int least, int count) {
    return std::clamp(static_cast<int>(std::floor(value)) - least, 0, count);
  };
  const int x0 = cell(std::min({p.x, q.x, r.x}), left_, width_),
            x1 = cell(std::max({p.x, q.x, r.x}) + 1, left_, width_),
            y0 = cell(std::min({p.y, q.y, r.y}), bottom_, height_),
            y1 = cell(std::max({p.y, q.y, r.y}) + 1, bottom_, height_);
  for (int y = y0; y < y1; ++y)
    for (int x = x0; x < x1; ++x) {
      const Vector3 at{static_cast<float>(x + left_) + 0.5f, static_cast<float>(y + bottom_) + 0.5f, 0};
      // The weights of a, b and c at the middle of the cell. One below zero means that the middle
      // lies outside the triangle.
      const float u = cross(r - q, at - q) / area, v = cross(p - r, at - r) / area, w = 1 - u - v;
      if (u < 0 || v < 0 || w < 0) continue;
      float& nearest = nearest_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)];
      nearest = std::max(nearest, p.z * u + q.z * v + r.z * w);
    }
}

// How far the nearest surface lies from this point towards the light: a depth of 12 over a point
// at 9.5 gives 2.5. Outside the view, or with nothing in the way, it is 0.
float LightView::Above(Vector3 at) const {
  const Vector3 seen = ToView(at);
  const int x = static_cast<int>(std::floor(seen.x)) - left_, y = static_cast<int>(std::floor(seen.y)) - bottom_;
  if (x < 0 || y < 0 || x >= width_ || y >= height_) return 0;
  return std::max(nearest_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)] - seen.z,
                  0.0f);
}

CourseCover::Heights::Heights(const LightView& ground, Vector3 low, int wide, int high)
    : width(wide), height(high), low(low), all(static_cast<size_t>(wide * high)) {
  InParallel(static_cast<size_t>(height), [&](size_t row) {
    for (int x = 0; x < width; ++x) {
      constexpr float kBelow = 500;
      const Vector3 at = low + Vector3{static_cast<float>(x) + 0.5f, 0, static_cast<float>(row) + 0.5f} * kPixel;
      // Looks up from 500 below zero: ground at height 7 is 507 above that point, and 507 - 500 =
      // 7. A pixel without ground gets -500.
      all[row * static_cast<size_t>(width) + static_cast<size_t>(x)] = ground.Above({at.x, -kBelow, at.z}) - kBelow;
    }
  });
}

float CourseCover::Heights::At(int x, int y) const {
  // Beyond the picture the outermost pixel is repeated, so the slopes may ask for neighbours that
  // don't exist.
  return all[static_cast<size_t>(std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1))];
}

Vector3 CourseCover::Heights::PointAt(int x, int y) const {
  return {low.x + (static_cast<float>(x) + 0.5f) * kPixel, At(x, y), low.z + (static_cast<float>(y) + 0.5f) * kPixel};
}

// At an edge only the side without a step counts.
static float Gentler(float a, float b) { return std::abs(a) < std::abs(b) ? a : b; }

// For neighbouring heights of 2, 2.1 and 5 the differences are 0.1 and 2.9, and 0.1 counts, so the
// foot of a wall is not taken for a steep slope.
float CourseCover::Heights::SlopeX(int x, int y) const {
  return Gentler(At(x + 1, y) - At(x, y), At(x, y) - At(x - 1, y)) / kPixel;
}
float CourseCover::Heights::SlopeZ(int x, int y) const {
  return Gentler(At(x, y + 1) - At(x, y), At(x, y) - At(x, y - 1)) / kPixel;
}

CourseCover::CourseCover(const CoursePlan& plan, const CourseFaces& faces, Vector3 low, Vector3 high, bool isCloudy)
    : plan_(plan), low_(low), high_(high), sun_(plan.look["light"]["from"].To<Vector3>().Normalized()) {
  // Scripts are asked now, because later several threads run.
  sunColor_ = ColorOf(plan.look["light"]["sun"]) * Grey(isCloudy ? 0 : sun_.y),
  skyColor_ = ColorOf(plan.look["light"]["sky"]);
  // In metres. Without an entry the shade fades over one pixel, which leaves all but the outermost
  // ones as they are.
  fade_ = plan.look["land"]["fade"].Or(kPixel);
  bounced_ = plan.look["light"]["bounced"].Or(0.45f);
  if (plan.Has("dust")) {
    const Color dust = plan.Paint("dust").color, road = plan.Paint("asphalt").color;
    // Relative to the road, as the picture tints what lies below: dust of 0.6 on asphalt of 0.3 is
    // a factor of 2.
    dust_ = Color{dust.r / road.r, dust.g / road.g, dust.b / road.b, 1};
  }
  for (const Face& face : faces.all) {
    if (face.indoors || !(face.ground || face.land)) continue;
    const auto& [a, b, c, d] = face.corners;
    ground_.push_back({a, b, c});
    // A triangle is stored as a face whose last two corners are equal, and has no second half.
    if (c != d) ground_.push_back({a, c, d});
  }
}

void CourseCover::Add(const ShownPart& shown) {
  constexpr float kFlies = 55;  // metres above the lowest land; higher things throw no shade
  const bool isGround = shown.shader.ends_with("Ground");
  if (!isGround && shown.shader != "Lit" && shown.shader != "Unlit" && !shown.shader.ends_with("Cloth")) return;
  if (shown.from > 0 || !shown.castsShadow) return;
  std::span<const uint32_t> corners = shown.mesh.Part(shown.part);
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    auto at = [&](size_t k) { return shown.place.Point(shown.mesh.vertices[corners[i + k]].position); };
    const Triangle triangle{at(0), at(1), at(2)};
    // Ground counts at any height, because hills throw shade too. For other things the first
    // corner decides for the whole triangle.
    if (isGround || triangle.a.y < low_.y + kFlies) things_.push_back(triangle);
  }
}

// The share of nine looks around the middle of a pixel that see the sun, which makes the borders
// of shades soft: 6 of 9 give 0.67.
float CourseCover::SunAt(Vector3 at, float slopeX, float slopeZ, const LightView& sun) const {
  // On a slope that the sun grazes, one cell of its view covers much ground, so less can be told apart. What turns away
  // from the sun is dark already.
  constexpr float kUnseen = 0.12f, kAway = 0.08f, kAside = kPixel / 3;
  constexpr int kLooks = 9;
  const float facing = Dot(Vector3{-slopeX, 1, -slopeZ}.Normalized(), sun_);
  if (facing < kAway) return 1;
  // What lies less than this above the ground is taken for the ground itself. The root divided by
  // facing grows as the light gets flatter: 0.8 / 0.6 = 1.33 cells for a facing of 0.6, but about
  // 12.5 for 0.08.
  const float unseen = kUnseen + kSunFine * std::sqrt(1 - facing * facing) / facing;
  int sunny = 0;
  for (int i = 0; i < kLooks; ++i) {
    const float x = static_cast<float>(i % 3 - 1) * kAside, z = static_cast<float>(i / 3 - 1) * kAside;
    // The looks follow the slope. On one level, those uphill would lie below the ground and be
    // shaded by it.
    sunny += sun.Above(at + Vector3{x, slopeX * x + slopeZ * z, z}) < unseen;
  }
  return static_cast<float>(sunny) / kLooks;
}

// The ground between kerb and wall is uneven. `place` makes both sides differ.
static Color VergeAt(float along, float out, float place) {
  return Grey(0.9f + 0.09f * Cloudy(along * 0.3f, out * 0.4f + place) + 0.07f * Cloudy(along * 0.9f, out + place));
}

// Ice is matt and white where many karts have slid over it.
static Color ScratchedAt(const Section& s, float along, float right) {
  // The noise below changes slowly along the road and quickly across it, which draws the scratches
  // out into long, thin streaks.
  constexpr float kWide = 2.6f;
  float scratches = 0;
  for (float line : s.line) {
    const float off = (right - line) / kWide;
    scratches += std::exp(-off * off) * Cloudy(along * 0.05f, right * 5);
  }
  return Grey(0.92f + 0.1f * Cloudy(along * 0.06f, right * 0.1f) + 0.34f * std::min(scratches, 1.0f));
}

static constexpr float kCarried = 26;  // metres from the ice that snow lies on the road

// A factor for the colour of the road, where 1 changes nothing. `along` counts metres from the
// start of the lap, `right` from the middle of the road, negative on the left.
Color CourseCover::WearAt(const Section& s, float along, float right, float toIce) const {
  constexpr float kKerb = 0.5f, kTrack = 0.68f, kTyre = 0.3f;
  const bool isRight = right > 0;
  // Metres from the inner side of the kerb. With the edge at 6, a point at 5.8 gives -0.3 and is
  // on the kerb, which stays plain; one at 7 gives -1.5 and is on the verge, 1 metre out.
  const float inside = (isRight ? s.edgeRight - right : s.edgeLeft + right) - kKerb;
  if (inside < -kKerb) return VergeAt(along, -inside - kKerb, isRight ? 31 : 37);
  if (inside < 0) return Grey(1);
  Color wear = Grey(0.97f + 0.06f * Cloudy(along * 0.11f, right * 0.16f));
  // Rubber lies along the racing lines, and most where several of them meet.
  float rubber = 0;
  for (float line : s.line)
    for (float tyre : {-kTrack, kTrack}) {
      const float off = (right - line - tyre) / kTyre;
      rubber += std::exp(-off * off);
    }
  // One line gives at most about 0.35 of the full darkness, and three reach the limit, where the
  // road keeps 0.78 of its brightness.
  wear = wear * Grey(1 - 0.22f * std::min(rubber * 0.35f, 1.0f) * (0.55f + 0.45f * Cloudy(along * 0.07f, 3)));
  // Tongues of dust reach from the verge along the kerb.
  if (dust_) {
    // The power makes long tongues rare: a chance of 0.5 adds only about 0.57 metres of the
    // possible 2.6.
    const float reach = 0.2f + 2.6f * std::pow(Cloudy(along * 0.06f, isRight ? 11 : 17), 2.2f) +
                        0.9f * Cloudy(along * 0.5f, isRight ? 21 : 27),
                much = Smooth(1 - inside / reach) * 0.6f;
    wear = Lerp(wear, *dust_, much);
    // Karts carry snow from a lake on to the road.
    const float carried = kCarried * (0.5f + 0.5f * Cloudy(along * 0.4f, right * 0.3f));
    wear = Lerp(wear, *dust_, Smooth(1 - toIce / carried));
  }
  return wear;
}

// Goes through the sections in order and colours the pixels each of them covers. Neighbours
// overlap a little, and the later one wins.
void CourseCover::Wear(std::vector<Color>& colors, int width, int height, const LightView& ground) const {
  constexpr float kSameRoad = 1;
  auto isIce = [&](int i) { return plan_.At(i).surface == sim::kIce; };
  // Metres between a section and the next ice, ahead or back.
  auto toIce = [&](int section, int way) {
    // The limit also ends the search on a course without ice.
    float metres = 0;
    while (metres < kCarried && !isIce(section += way)) metres += sim::kSpacing;
    return metres;
  };
  for (int i = 0; i < plan_.Count(); ++i) {
    const Section &s = plan_.At(i), &next = plan_.At(i + 1);
    if (s.flags & Section::Gap) continue;
    const bool isLake = isIce(i);
    // Both are measured from the start of this section. Ahead, the section itself has to be
    // crossed first; behind, the ice of the previous one ends right here. That is why `along` is
    // later taken from one and added to the other.
    const float ahead = toIce(i, 1) + sim::kSpacing, back = toIce(i, -1);
    Bounds around{On(s, -s.wallLeft), On(s, -s.wallLeft)};
    for (Vector3 corner : {On(s, s.wallRight), On(next, -next.wallLeft), On(next, next.wallRight)}) around.Add(corner);
    auto pixel = [](float metres, int count) { return std::clamp(static_cast<int>(metres / kPixel), 0, count - 1); };
    for (int y = pixel(around.min.z - low_.z, height); y <= pixel(around.max.z - low_.z, height); ++y)
      for (int x = pixel(around.min.x - low_.x, width); x <= pixel(around.max.x - low_.x, width); ++x) {
        Vector3 at = low_ + Vector3{static_cast<float>(x) + 0.5f, 0, static_cast<float>(y) + 0.5f} * kPixel;
        at.y = s.pos.y;
        const Vector3 off = at - Of(s.pos);
        const float along = Dot(off, Of(s.forward)), right = Dot(off, Of(s.right));
        // The overlap of 0.2 metres leaves no cracks between sections where the road bends.
        if (along < -0.2f || along > sim::kSpacing + 0.2f || right < -s.wallLeft || right > s.wallRight) continue;
        // Looks from a metre above the section, so that a road that climbs or is banked a little
        // doesn't count as its own bridge.
        if (ground.Above(at + kUp * kSameRoad) > 0) continue;  // a bridge crosses above
        Color& color = colors[static_cast<size_t>(y * width + x)];
        const float metres = static_cast<float>(i) * sim::kSpacing + along;
        color =
            isLake ? ScratchedAt(s, metres, right) : WearAt(s, metres, right, std::min(ahead - along, back + along));
      }
  }
}

std::vector<float> CourseCover::OpenSky(const Heights& heights, std::span<const LightView> sky) const {
  constexpr float kAbove = 0.5f;
  // One point more than the pixels reach, because Paint blends each point with the next one: with
  // a step of 4 and a width of 101, the last pixel lies at point 25 and also reads point 26.
  const int width = heights.width / kSkyStep + 2, height = heights.height / kSkyStep + 2;
  std::vector<float> open(static_cast<size_t>(width * height));
  InParallel(static_cast<size_t>(height), [&](size_t row) {
    for (int x = 0; x < width; ++x) {
      const Vector3 at = heights.PointAt(x * kSkyStep, static_cast<int>(row) * kSkyStep);
      float& sum = open[row * static_cast<size_t>(width) + static_cast<size_t>(x)];
      for (const LightView& part : sky) sum += part.Above(at) < kAbove ? 1 / static_cast<float>(sky.size()) : 0;
    }
  });
  return open;
}

// The order matters: first all views are filled, then the heights are read from the first of them,
// and only then can sky, wear and light be worked out.
std::vector<uint32_t> CourseCover::Paint(int width, int height) const {
  constexpr int kSkyParts = 16;
  constexpr float kSkyFine = 0.5f, kSkyHigh = 0.9f;
  // Directions that light comes from: above, the sun, and all around the sky.
  std::vector<LightView> views;
  // The places in this list have a meaning: 0 is the ground from above, 1 the sun, and the sky
  // follows from 2 on. The sun has its place also when it is cloudy.
  views.emplace_back(kUp, low_, high_, kPixel);
  views.emplace_back(sun_, low_, high_, kSunFine);
  for (int i = 0; i < kSkyParts; ++i) {
    const float around = static_cast<float>(i) * 2 * kPi / kSkyParts;
    views.emplace_back(Vector3{std::cos(around), kSkyHigh, std::sin(around)}, low_, high_, kSkyFine);
  }
  // These refer into the vector, which must not grow any more.
  const LightView &ground = views[0], &sun = views[1];
  const bool isSunny = sunColor_.g > 0;
  InParallel(views.size(), [&](size_t i) {
    if (i == 1 && !isSunny) return;
    // The view from above gets the ground alone, or roofs and trees would count as its height.
    for (const Triangle& t : i == 0 ? ground_ : things_) views[i].Add(t.a, t.b, t.c);
  });
  const Heights heights(ground, low_, width, height);
  const std::vector<float> open = OpenSky(heights, std::span(views).subspan(2));
  std::vector<Color> wear(static_cast<size_t>(width * height), Grey(1));
  Wear(wear, width, height, ground);
  // The light that is left on the ground where the sun or parts of the sky are hidden.
  std::vector<uint32_t> pixels(wear.size());
  InParallel(static_cast<size_t>(height), [&](size_t row) {
    const int y = static_cast<int>(row);
    auto openAt = [&](int x) {
      // Must be the same width as in OpenSky, or the rows are read askew.
      const auto wide = static_cast<size_t>(width / kSkyStep + 2);
      const size_t first = static_cast<size_t>(y / kSkyStep) * wide + static_cast<size_t>(x / kSkyStep);
      const float u = static_cast<float>(x % kSkyStep) / kSkyStep, v = static_cast<float>(y % kSkyStep) / kSkyStep;
      return Lerp(Lerp(open[first], open[first + 1], u), Lerp(open[first + wide], open[first + wide + 1], u), v);
    };
    for (int x = 0; x < width; ++x) {
      const size_t i = row * static_cast<size_t>(width) + static_cast<size_t>(x);
      const int toEdge = std::min({x, y, width - 1 - x, height - 1 - y});
      const bool isEdge = toEdge == 0;
      // Where land goes on beyond the picture, shades end gently.
      auto fading = [&, part = static_cast<float>(toEdge) * kPixel / fade_](float share) {
        // With a fade_ of 8, a pixel 2 metres from the edge has a part of 0.25, so a share of 0.2
        // becomes 0.8.
        return part < 1 ? Lerp(1, share, part) : share;
      };
      const float sunny = isEdge || !isSunny
                              ? 1
                              : fading(SunAt(heights.PointAt(x, y), heights.SlopeX(x, y), heights.SlopeZ(x, y), sun)),
                  sky = isEdge ? 1 : fading(openAt(x));
      const Color own = isEdge ? Color() : wear[i];
      auto part = [&](float ownPart, float sunPart, float skyPart) {
        // The light that arrives, compared with all the light there could be. A hidden sky still
        // gives its bounced part. With a sun of 0.6 and an open sky of 0.4, shade leaves 0.4.
        const float left = (sunPart * sunny + skyPart * Lerp(bounced_, 1, sky)) / (sunPart + skyPart);
        // Stored at half its value, so that factors up to 2 fit, as bright dust needs them:
        // unchanged ground in full light is 0.5.
        return Clamp01(ownPart * left / 2);
      };
      // The alpha holds the share of the sun by itself, apart from the colour it has already
      // darkened.
      pixels[i] = Color(part(own.r, sunColor_.r, skyColor_.r), part(own.g, sunColor_.g, skyColor_.g),
                        part(own.b, sunColor_.b, skyColor_.b), sunny)
                      .Packed();
    }
  });
  return pixels;
}

}  // namespace pack
