/*
 * Cuts the course's roads once into pieces, the lap's before those of the short cuts, and answers
 * where a point lies relative to them. Pieces point into the sections owned by `made`, so the plan
 * must outlive all that uses them. Other questions go to the sections themselves, which are finer
 * than the pieces. Colours are read from the look at each call.
 */
#include "CoursePlan.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Packer.h"

using namespace engine;

namespace pack {

// Unsigned arithmetic lets the products wrap, also for negative places. The low 16 bits are
// divided by 65535, so exactly 1 can come out: scale by a little less than the count when picking
// an index.
float ChanceAt(int x, int y) {
  auto n = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u;
  n = (n ^ n >> 13) * 1274126177u;
  return static_cast<float>((n ^ n >> 16) & 0xffff) / 65535;
}

// Only places, directions and widths are blended; flags, surface and bend stay those of `a`.
// Directions are not normalized again.
Section Between(const Section& a, const Section& b, float part) {
  Section s = a;
  auto move = [part](auto& from, const auto& to) { from = from + (to - from) * part; };
  move(s.pos, b.pos), move(s.forward, b.forward), move(s.right, b.right), move(s.up, b.up);
  move(s.edgeLeft, b.edgeLeft), move(s.edgeRight, b.edgeRight), move(s.wallLeft, b.wallLeft);
  move(s.wallRight, b.wallRight);
  return s;
}

// Members are set in the order of their declaration: `track` and `lap` refer into `made`, and the
// flags read `look`, so those two must stay ahead of them.
CoursePlan::CoursePlan(sim::CompiledTrack compiled, Value table)
    : made(std::move(compiled)),
      track(made.track),
      lap(track.roads[0]),
      look(std::move(table)),
      isNight(!look["lamps"].IsNone()),
      hasTrestles(look["trestles"].Or(false)),
      isAfloat(!look["land"]["floats"].IsNone()) {
  for (const sim::Road& way : track.roads) Divide(way);
}

// Makes pieces as long as possible, while bends still look round and lamps still light them well.
void CoursePlan::Divide(const sim::Road& way) {
  // Metres that a piece may differ from the true line: aside, and in height, where kerbs and paint would sink into it.
  constexpr float kUnseen = 0.14f, kCovers = 0.03f;
  const bool isLap = &way == &lap;
  // An open road has no piece from its last section back to the first.
  auto count = static_cast<int>(way.sections.size()), end = way.loop ? count : count - 1;
  auto at = [&](int i) -> const Section& { return way.sections[static_cast<size_t>(i % count)]; };
  auto isStraight = [&](int from, int to) {
    for (int side : {-1, 1}) {
      // Both walls are held against the chord from first to last section, as a banked bend may
      // strain just one.
      const Vector3 a = AtWall(at(from), side), along = (AtWall(at(to), side) - a).Normalized();
      for (int i = from + 1; i < to; ++i) {
        const Vector3 there = AtWall(at(i), side) - a, off = there - along * Dot(there, along);
        if (off.Length() > kUnseen || std::abs(off.y) > kCovers) return false;
      }
    }
    return true;
  };
  for (int i = 0, next; i < end; i = next) {
    // Pieces end at multiples of this: with 4, one that starts at 5 ends at 8 at the latest.
    const int most = isNight || !isLap ? 2 : 4;
    next = i + 1;
    while (next < end && next % most != 0 && at(next).flags == at(i).flags && at(next).surface == at(i).surface) ++next;
    if (next - i > 2 && !isStraight(i, next)) next = i + 2;
    road.push_back({&at(i), &at(next), i, next - i, at(i).flags, isLap});
  }
}

// The remainder of a negative index is negative, hence the second one: -16 of 100 gives 84.
const Section& CoursePlan::At(int i) const {
  return lap.sections[static_cast<size_t>((i % Count() + Count()) % Count())];
}

bool CoursePlan::Surrounds(Vector3 at) const {
  bool inside = false;
  for (int i = 0; i < Count(); ++i) {
    sim::V3 a = At(i).pos, b = At(i + 1).pos;
    // Counts the lap's edges to the right of the point, seen from above; an odd number means
    // inside. The first test also rules out a division by zero.
    if ((a.z > at.z) != (b.z > at.z) && at.x < (b.x - a.x) * (at.z - a.z) / (b.z - a.z) + a.x) inside = !inside;
  }
  return inside;
}

bool CoursePlan::IsNearShortCut(Vector3 at, float metres) const {
  return std::any_of(road.begin(), road.end(), [&](const Piece& piece) {
    return !piece.isLap && std::hypot(piece.a->pos.x - at.x, piece.a->pos.z - at.z) < piece.a->wallRight + metres;
  });
}

const Section* CoursePlan::OtherRoadAt(Vector3 at, bool ofLap, bool withVerges) const {
  // Metres up or down, and along the road. The post at the end of a barrier would stick out of a road less far above
  // it.
  constexpr float kSameRoad = 1.25f, kHalf = sim::kSpacing * 0.55f;
  for (const sim::Road& road : track.roads) {
    if ((&road == &lap) == ofLap) continue;
    for (const Section& s : road.sections) {
      const Vector3 away = at - Of(s.pos);
      const float along = Dot(away, Of(s.forward)), across = Dot(away, Of(s.right)),
                  left = withVerges ? s.wallLeft : s.edgeLeft, right = withVerges ? s.wallRight : s.edgeRight;
      // Slightly more than half the spacing, so that neighbours overlap and leave no hole in a
      // bend. An open road ends exactly at its end sections.
      const float from = !road.loop && &s == &road.sections.front() ? 0 : -kHalf,
                  to = !road.loop && &s == &road.sections.back() ? 0 : kHalf;
      if (along >= from && along <= to && across > -left && across < right && std::abs(Dot(away, Of(s.up))) < kSameRoad)
        return &s;
    }
  }
  return nullptr;
}

Ink CoursePlan::Paint(const char* name, bool first) const {
  Value ink = look["paint"][name];
  if (ink.IsNone()) throw std::runtime_error(track.name + " has no paint \"" + name + "\"");
  // A single string serves as both colours and never glows.
  if (ink.If<std::string>()) return {ColorOf(ink)};
  return {ColorOf(ink[first || ink.Count() < 2 ? 0 : 1]), ink["glow"].Or(0.0f)};
}

}  // namespace pack
