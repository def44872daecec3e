// What builders have made for the road: creeks under jumps, a tunnel, bridges.
#include <algorithm>
#include <cmath>

#include "CourseShape.h"

using namespace engine;

namespace pack {

// Closes each flagged stretch of the lap with a creek bed, two banks and an end wall at either
// side of the jump. The loop asks At for i - 1 and i + 1 at both ends of the list too, so At has
// to accept indexes just outside it.
void CourseShape::PaintGaps() {
  constexpr float kDeep = -3.4f, kOut = 0.4f;
  for (int i = 0; i < static_cast<int>(main_.sections.size()); ++i) {
    const Section &a = At(i), &b = At(i + 1);
    // Only the flag of a decides: sections 5 to 7 flagged as Gap give the pieces 5-6, 6-7 and 7-8,
    // the last reaching a section that has road again.
    if (!(a.flags & Section::Gap)) continue;
    Quad(Wall(a, -1, kOut, kDeep), Wall(b, -1, kOut, kDeep), Wall(b, 1, kOut, kDeep), Wall(a, 1, kOut, kDeep), kUp,
         Paint("creek"));
    for (int side : {-1, 1})
      Quad(Wall(a, side, kOut, kDeep), Wall(b, side, kOut, kDeep), Wall(b, side, kOut, 0), Wall(a, side, kOut, 0),
           Of(a.right) * static_cast<float>(-side), Paint("bank"));
    // An end wall stands only where the gap starts or stops. With 5 to 7 flagged, a closes it at i
    // = 5 and b at i = 7; the two face each other across the creek, hence the opposite signs.
    for (const Section* end : {&a, &b})
      if (end == &a ? !(At(i - 1).flags & Section::Gap) : !(b.flags & Section::Gap))
        Quad(Wall(*end, -1, kOut, kDeep), Wall(*end, -1, kOut, 0), Wall(*end, 1, kOut, 0), Wall(*end, 1, kOut, kDeep),
             Of(a.forward) * (end == &a ? 1.0f : -1.0f), Paint("bank", false));
  }
}

// ---- the tunnel ----

static constexpr int kArch = 10;
// Height of the upright part and of the vault above it, so the inside reaches 2.4 + 4.6 = 7 over
// the road.
static constexpr float kArchWall = 2.4f, kArchRise = 4.6f;

// From the left foot over the top to the right one; `out` makes it larger.
static Vector3 Arch(const Section& s, int k, float out = 0) {
  // Both feet are sunk 0.4 below the section.
  auto foot = [&](float across) { return Of(s.pos + s.right * across + s.up * -0.4f); };
  if (k == 0) return foot(-s.wallLeft - out);
  if (k == kArch) return foot(s.wallRight + out);
  // Points 1 to 9 lie on half an ellipse: k = 1 has angle 0, the left wall at height 2.4; k = 5 is
  // the top, over the middle; k = 9 is the right wall. Each half uses the width of its own side,
  // and they meet at the top, where the cosine is 0.
  float angle = kPi * static_cast<float>(k - 1) / static_cast<float>(kArch - 2),
        across = -std::cos(angle) * ((angle < kPi / 2 ? s.wallLeft : s.wallRight) + out);
  return Of(s.pos + s.right * across + s.up * (kArchWall + std::sin(angle) * (kArchRise + out)));
}

// First finds where the tunnel begins and ends and paints its mouths, then lays the tube between
// them. first_ and last_ hold one pair, so this expects a single run of tunnel sections that does
// not cross the end of the list.
void CourseShape::PaintTunnel() {
  auto n = static_cast<int>(main_.sections.size());
  for (int i = 0; i < n; ++i) {
    if (!(At(i).flags & Section::Tunnel)) continue;
    bool begins = !(At(i - 1).flags & Section::Tunnel), ends = !(At(i + 1).flags & Section::Tunnel);
    if (begins) first_ = i;
    if (begins || ends) PaintPortal(At(i), begins ? -1.0f : 1.0f);
    if (ends) last_ = i;
  }
  if (first_ < 0) return;
  // Takes two sections at a time and cuts the last step short: from 10 to 15 the pieces are 10-12,
  // 12-14 and 14-15.
  for (int i = first_; i < last_; i += 2) {
    const Section &a = At(i), &b = At(std::min(i + 2, last_));
    Vector3 axis = Of(a.pos + a.up * 2.5f);
    bool rib = (i - first_) / 2 % 4 == 0;
    // The outside of the tube is built only for pieces that start less than 12 sections from a
    // mouth; further in there is just the inner face.
    bool shell = i - first_ < 12 || last_ - i < 12;
    for (int k = 0; k < kArch; ++k) {
      Vector3 p[4] = {Arch(a, k), Arch(b, k), Arch(b, k + 1), Arch(a, k + 1)};
      Quad(p[0], p[1], p[2], p[3], axis - p[0], k == 0 || k == kArch - 1 ? Paint("tunnelfoot") : Paint("tunnel", !rib))
          .indoors = true;
      if (shell)
        Quad(Arch(a, k, 1), Arch(b, k, 1), Arch(b, k + 1, 1), Arch(a, k + 1, 1), p[0] - axis, Paint("portalback"));
    }
    // Lamps on both sides.
    if ((i - first_) / 2 % 3 == 1)
      for (int side : {-1, 1}) {
        // The strips hang on pieces 1, 4, 7 and so on, which is every six sections. The light
        // itself is placed further from the wall than its strip, 1.6 instead of 0.55.
        Vector3 at = Wall(a, side, -0.55f, 3), to = Wall(b, side, -0.55f, 3), up = kUp * 0.4f;
        Quad(at, at + up, to + up, to, Of(a.right) * static_cast<float>(-side), Paint("lamp"));
        lamps_.push_back({Wall(a, side, -1.6f, 3.6f), Paint("lamplight").color, 10.5f});
      }
  }
}

// The mouth: a ring of bright stones in a face of rock with two ears.
void CourseShape::PaintPortal(const Section& s, float way) {
  // One point for each point of Arch, from left foot to right foot, because both are walked with
  // the same k. A change of kArch needs a new outline. The ears are the two points at 15.5.
  static constexpr Vector2 outline[kArch + 1] = {{-15, -2},   {-14.5f, 7}, {-12.5f, 11}, {-10.5f, 15.5f},
                                                 {-6, 12.8f}, {0, 12.2f},  {6, 12.8f},   {10.5f, 15.5f},
                                                 {12.5f, 11}, {14.5f, 7},  {15, -2}};
  Vector3 out = Of(s.forward) * way;
  for (int k = 0; k < kArch; ++k) {
    auto edge = [&](int i) { return Of(s.pos + s.right * outline[i].x) + kUp * outline[i].y + out * 0.6f; };
    auto ring = [&](int i) { return Arch(s, i, 1.3f) + out * 0.9f; };
    auto mouth = [&](int i) { return Arch(s, i) + out * 0.9f; };
    // Halfway between ring (0.9 ahead) and edge (0.6 ahead), then 0.5 further: it stands 1.25
    // ahead, so the stone bulges.
    auto middle = [&](int i) { return (ring(i) + edge(i)) * 0.5f + out * 0.5f; };
    Ink stone = Paint("portal", k % 2);
    Quad(mouth(k), mouth(k + 1), ring(k + 1), ring(k), out, Paint("portalring", k % 2));
    // The ring stands 0.9 before the first arch of the tube; this strip closes the space between
    // them.
    Quad(mouth(k), mouth(k + 1), Arch(s, k + 1), Arch(s, k), Of(s.pos + s.up * 2.5f) - mouth(k), Paint("tunnelfoot"));
    Quad(ring(k), ring(k + 1), middle(k + 1), middle(k), out, stone);
    Quad(middle(k), middle(k + 1), edge(k + 1), edge(k), out, stone);
    // Behind its face the rock runs back into the mountain.
    Vector3 back = out * -13 - kUp * 2;
    Quad(edge(k), edge(k + 1), edge(k + 1) + back, edge(k) + back, edge(k) - Of(s.pos) - kUp * 4, Paint("portalback"));
  }
  // Lights at its feet, for the face.
  for (float side : {-1.0f, 1.0f})
    lamps_.push_back({Of(s.pos + s.right * (side * 10)) + out * 6 + kUp * 6, Paint("lamplight").color, 17});
}

// ---- bridges ----

// A deck with an underside, on piers that keep off the road below.
void CourseShape::PaintBridge() {
  constexpr float kDeep = 1.5f, kOut = 0.55f, kEdge = kOut + 0.2f;
  for (int i = 0; i < static_cast<int>(main_.sections.size()); i += 2) {
    const Section &a = At(i), &b = At(i + 2);
    // Both ends of a span must be flagged, and spans start at even sections: a bridge flagged from
    // 11 to 20 is built from 12 to 20.
    if (!(a.flags & b.flags & Section::Bridge)) continue;

    Quad(Wall(a, -1, kEdge, -kDeep), Wall(b, -1, kEdge, -kDeep), Wall(b, 1, kEdge, -kDeep), Wall(a, 1, kEdge, -kDeep),
         kUp * -1.0f, Paint("underside", i % 8 < 4));
    for (int side : {-1, 1}) {
      Vector3 out = Of(a.right) * static_cast<float>(side);
      // Two steps of stone with a coloured band between them.
      constexpr float kHeights[] = {0.08f, -0.35f, -1.05f, -kDeep};
      for (int k = 0; k < 3; ++k) {
        // The coloured band lies 0.2 further in than the stone above and below it.
        float away = k == 1 ? kOut : kEdge;
        Quad(Wall(a, side, away, kHeights[k]), Wall(b, side, away, kHeights[k]), Wall(b, side, away, kHeights[k + 1]),
             Wall(a, side, away, kHeights[k + 1]), out, Paint(k == 1 ? "bridgeband" : "wall"));
      }
      Quad(Wall(a, side, -0.4f, 0.08f), Wall(b, side, -0.4f, 0.08f), Wall(b, side, kEdge, 0.08f),
           Wall(a, side, kEdge, 0.08f), kUp, Paint("wall"));
    }
    // What carries its ends.
    for (int way : {-1, 1}) {
      const Section& end = way < 0 ? a : b;
      // Looks at the section beyond this span, i - 2 or i + 4, since b is already i + 2. If it is
      // still bridge, the next span goes on there and needs no end wall.
      if (At(i + (way < 0 ? -2 : 4)).flags & Section::Bridge) continue;
      Vector3 down = kUp * -14;
      Quad(Wall(end, -1, kOut, -0.4f), Wall(end, 1, kOut, -0.4f), Wall(end, 1, kOut, 0) + down,
           Wall(end, -1, kOut, 0) + down, Of(end.forward) * static_cast<float>(-way), Paint("pier"));
    }
    // A pier every sixteen metres, unless another road runs there.
    if (i % 8) continue;
    // A section of road hinders a pier if it is near from above and at least 3 lower than the
    // deck. With wallLeft 5 that means within 9 metres; sections level with the deck never count,
    // so the bridge does not block its own piers.
    bool stands = std::all_of(carried_.begin(), carried_.end(), [&](const Carried& other) {
      const Section* s = other.section;
      return std::hypot(s->pos.x - a.pos.x, s->pos.z - a.pos.z) > s->wallLeft + 4 || s->pos.y > a.pos.y - 3;
    });
    if (!stands) continue;
    Vector3 along = Of(a.forward) * 0.9f;
    for (int side : {-1, 1}) {
      Vector3 outer = Wall(a, side, 0, -kDeep), inner = Wall(a, side, -2.2f, -kDeep), down = kUp * -14;
      // The first corner is repeated so that four sides can be drawn as k to k + 1. Top and bottom
      // stay open.
      Vector3 ring[5] = {outer - along, outer + along, inner + along, inner - along, outer - along};
      Vector3 middle = (outer + inner) * 0.5f;
      for (int k = 0; k < 4; ++k)
        Quad(ring[k], ring[k + 1], ring[k + 1] + down, ring[k] + down, (ring[k] + ring[k + 1]) * 0.5f - middle,
             Paint("pier"));
    }
  }
}

// Side roads on wooden posts.
void CourseShape::PaintTrestle() {
  // Starts at 1 because road 0 is the lap.
  for (size_t r = 1; r < course_.track.roads.size(); ++r) {
    const auto& sections = course_.track.roads[r].sections;
    // Side roads have two ends, unlike the lap, so the last section is not joined to the first.
    for (size_t i = 0; i + 1 < sections.size(); ++i) {
      const Section &a = sections[i], &b = sections[i + 1];
      for (int side : {-1, 1}) {
        if (IsOpen(a, side) || IsOpen(b, side)) continue;
        Vector3 outward = Of(a.right) * static_cast<float>(side);
        Quad(Wall(a, side, 0.1f, 0.9f), Wall(b, side, 0.1f, 0.9f), Wall(b, side, 0.1f, -0.7f),
             Wall(a, side, 0.1f, -0.7f), outward, Paint("trestle"));
        // Left lanterns come at 0, 10, 20 and right ones at 5, 15, 25. Both are multiples of 5, so
        // each has a post below it.
        if (i % 10 == (side < 0 ? 0 : 5)) {
          // A small lantern on the post.
          Vector3 lamp = Wall(a, side, 0, 1.35f), wide = outward * 0.17f, deep = Of(a.forward) * 0.17f;
          // Each side lies 0.17 from the centre and reaches as far to both sides, which closes a
          // box 0.34 wide.
          for (Vector3 d : {wide, deep, wide * -1.0f, deep * -1.0f}) {
            Vector3 across = Cross(d, kUp);
            Quad(lamp + d - across, lamp + d + across, lamp + d + across + kUp * 0.5f, lamp + d - across + kUp * 0.5f,
                 d, Paint("lamp"));
          }
          lamps_.push_back({lamp - outward * 0.8f + kUp * 0.9f, Paint("lamplight").color, 8});
        }
        if (i % 5 == 0) {
          Vector3 top = Wall(a, side, 0, 1.3f), along = Of(a.forward) * 0.22f;
          for (Vector3 d : {outward * 0.22f, along, along * -1.0f, outward * -0.22f}) {
            Vector3 wide = Cross(d, kUp), down = kUp * -24;
            Quad(top + d - wide, top + d + wide, top + d + wide + down, top + d - wide + down, d,
                 Paint("trestle", false));
          }
        }
      }
    }
  }
}

}  // namespace pack
