#include "CourseLight.h"

#include <algorithm>
#include <cmath>

#include "Packer.h"

using namespace engine;

namespace pack {

// Reads the lamps of scenery from the look: `lamps = {hut = {at = {0, 2.8, 4.4}, color = "#ff9440", reach = 20}}`.
CourseLight::CourseLight(const CoursePlan& plan, const CourseLand& land, std::vector<Lamp> lamps)
    : plan_(plan), land_(land), lamps_(std::move(lamps)) {
  const Value light = plan.look["light"];
  sun_ = light["from"].To<Vector3>().Normalized();
  sunColor_ = ColorOf(light["sun"]), skyColor_ = ColorOf(light["sky"]), groundColor_ = ColorOf(light["ground"]);
  indoorColor_ = ColorOf(light["indoors"], groundColor_);
  if (!plan.isNight) lamps_.clear();  // they are off by day
  for (const sim::Scenery& thing : plan.made.scenery) {
    const Value lamp = plan.look["lamps"][thing.kind];
    if (lamp.IsNone()) continue;
    // Where the ground is this many metres below the road, the lamp stands on the ground.
    constexpr float kFarBelow = 3;
    Vector3 at = Of(thing.pos), out = Quaternion::Euler(0, thing.yaw, 0) * lamp["at"].To<Vector3>() * thing.scale;
    if (auto ground = land.GroundAt(at.x, at.z); ground && *ground < at.y - kFarBelow) at.y = *ground;
    lamps_.push_back({at + out, ColorOf(lamp["color"]), lamp["reach"].To<float>()});
  }
}

bool CourseLight::IsUnderBridge(Vector3 at, Vector3 up, float beside) const {
  constexpr float kDeck = 1.5f, kParapet = 0.5f;
  return std::any_of(plan_.lap.sections.begin(), plan_.lap.sections.end(), [&](const Section& s) {
    float above = s.pos.y - kDeck - at.y;
    if (!(s.flags & Section::Bridge) || above < kDeck) return false;
    Vector3 there = at + up * (above / up.y) - Of(s.pos);
    return std::abs(Dot(there, Of(s.forward))) < sim::kSpacing &&
           std::abs(Dot(there, Of(s.right))) < s.wallRight + kParapet + beside;
  });
}

Color CourseLight::LightAt(Vector3 at, Vector3 normal, bool indoors) const {
  float facing = std::max(Dot(normal, sun_), 0.0f);
  if (facing > 0 && IsUnderBridge(at, sun_)) facing = 0;
  Color light = Lerp(groundColor_, skyColor_, 0.5f + 0.5f * normal.y), pool{0, 0, 0, 1};
  light = {light.r + sunColor_.r * facing, light.g + sunColor_.g * facing, light.b + sunColor_.b * facing, 1};
  if (indoors) light = indoorColor_;
  float full = 0;
  for (const Lamp& lamp : lamps_) {
    Vector3 way = lamp.at - at;
    float near = 1 - way.LengthSquared() / (lamp.reach * lamp.reach);
    if (near <= 0) continue;
    float power = near * near * (0.35f + 1.15f * std::max(Dot(way.Normalized(), normal), 0.0f));
    pool.r += lamp.color.r * power, pool.g += lamp.color.g * power, pool.b += lamp.color.b * power;
    full = std::min(full + power, 1.0f);
  }
  // Lamps outshine the blue light of the night, so that their pools stay warm.
  float rest = 1 - 0.6f * full;
  return {light.r * rest + pool.r, light.g * rest + pool.g, light.b * rest + pool.b, full};
}

Color CourseLight::LampsAt(float x, float z) const {
  constexpr float kBelow = 2.5f, kIndoors = 0.55f;  // metres below the lamp that things usually are
  Color light{0, 0, 0, 1};
  for (const Lamp& lamp : lamps_) {
    float x2 = lamp.at.x - x, z2 = lamp.at.z - z,
          near = 1 - (x2 * x2 + z2 * z2 + kBelow * kBelow) / (lamp.reach * lamp.reach);
    if (near <= 0) continue;
    light = {light.r + lamp.color.r * near * near, light.g + lamp.color.g * near * near,
             light.b + lamp.color.b * near * near, 1};
  }
  for (const Section& s : plan_.lap.sections)
    if (s.flags & Section::Tunnel && std::hypot(s.pos.x - x, s.pos.z - z) < s.wallRight) light.a = kIndoors;
  return {std::min(light.r, 1.0f), std::min(light.g, 1.0f), std::min(light.b, 1.0f), light.a};
}

Color CourseLight::Lit(const Face& face, Vector3 at) const {
  const Vector3 normal = face.soft ? kUp : face.Normal();
  const Color light = LightAt(at, normal, face.indoors);
  Color own = face.land ? land_.ColorAt(face, at) : face.ink.color;
  // Warm light would take most of a cold colour. Eyes adapt to that, so some of it is kept.
  float grey = 0.3f * own.r + 0.5f * own.g + 0.2f * own.b;
  if (face.ink.glow == 0) own = Lerp(own, Color(grey, grey, grey, 1), 0.4f * light.a);
  Color lit = own * light;
  if (const Value mist = plan_.look["land"]["mist"]; face.land && !mist.IsNone())
    lit = Lerp(lit, ColorOf(mist), 0.5f * Smooth((2 - at.y) / 16) * (1 - light.a));
  // Sunlight never bleaches a colour, but the middle of a lamp's pool may be white.
  float most = std::max({lit.r, lit.g, lit.b, 1.0f});
  lit = Lerp(Color{lit.r / most, lit.g / most, lit.b / most, 1},
             Color{std::min(lit.r, 1.0f), std::min(lit.g, 1.0f), std::min(lit.b, 1.0f), 1}, light.a);
  lit = Lerp(lit, own, face.ink.glow);
  // A cliff covers little area in a picture from above, so it counts less, and so does land that turns away from the
  // sun.
  constexpr float kSteep = 0.55f, kFlat = 0.8f;
  const float level = Smooth((normal.y - kSteep) / (kFlat - kSteep));
  // What is under a bridge is not in that picture, and what is in the bridge's shade is dark already. The picture ends
  // a piece of road before the bridge, whose corners are as far apart.
  constexpr float kPiece = 8;
  if (face.land)
    lit.a = level * Clamp01(Dot(normal, sun_) / sun_.y);
  else if (!face.ground || face.indoors || IsUnderBridge(at, kUp, kPiece) || IsUnderBridge(at, sun_))
    lit.a = 0;
  else
    lit.a = level * (1 - face.ink.glow);
  return lit;
}

}  // namespace pack
