// Sun or moon from above, the shade under bridges, and a pool around every lamp.
#include <algorithm>
#include <cmath>

#include "CourseShape.h"
#include "Packer.h"

using namespace engine;

namespace pack {

// `lamps = {hut = {at = {0, 2.8, 4.4}, color = "#ff9440", reach = 20}}` says for a kind of scenery where it shines.
void CourseShape::LightLamps() {
  if (!hasLamps_) lamps_.clear();  // nobody sees them by day
  for (const sim::Scenery& thing : course_.scenery) {
    Value light = look_["lamps"][thing.kind];
    if (light.IsNone()) continue;
    Vector3 at = Of(thing.pos), out = Quaternion::Euler(0, thing.yaw, 0) * light["at"].To<Vector3>() * thing.scale;
    // What stands far below the road shines there.
    if (auto ground = GroundAt(at.x, at.z); ground && *ground < at.y - 3) at.y = *ground;
    lamps_.push_back({at + out, ColorOf(light["color"]), light["reach"].To<float>()});
  }
}

bool CourseShape::IsUnderBridge(Vector3 at) const {
  return std::any_of(main_.sections.begin(), main_.sections.end(), [&](const Section& s) {
    float above = s.pos.y - 1.5f - at.y;
    if (!(s.flags & Section::Bridge) || above < 1.5f) return false;
    Vector3 there = at + sun_ * (above / sun_.y) - Of(s.pos);
    return std::abs(Dot(there, Of(s.forward))) < sim::kSpacing &&
           std::abs(Dot(there, Of(s.right))) < s.wallRight + 0.5f;
  });
}

// Alpha says how much of it comes from lamps.
Color CourseShape::LightAt(Vector3 at, Vector3 normal, bool indoors) const {
  float facing = std::max(Dot(normal, sun_), 0.0f);
  if (facing > 0 && IsUnderBridge(at)) facing = 0;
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
  // Lamps outshine the blue of the night; their pools stay warm.
  float rest = 1 - 0.6f * full;
  return {light.r * rest + pool.r, light.g * rest + pool.g, light.b * rest + pool.b, full};
}

Color CourseShape::Lit(const Face& face, Vector3 at) const {
  Color own = face.land ? LandColor(face, at) : face.ink.color, light = LightAt(at, face.Normal(), face.indoors),
        lit = own * light;
  if (Value mist = look_["land"]["mist"]; face.land && !mist.IsNone())
    lit = Lerp(lit, ColorOf(mist), 0.5f * Smooth((2 - at.y) / 16) * (1 - light.a));
  // The sun bleaches no colours; the middle of a lamp's pool may be white.
  float most = std::max({lit.r, lit.g, lit.b, 1.0f});
  lit = Lerp(Color{lit.r / most, lit.g / most, lit.b / most, 1},
             Color{std::min(lit.r, 1.0f), std::min(lit.g, 1.0f), std::min(lit.b, 1.0f), 1}, light.a);
  return Lerp(lit, own, face.ink.glow);
}

}  // namespace pack
