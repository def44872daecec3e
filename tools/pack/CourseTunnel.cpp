// Tunnels: a vault with ribs and lamps, and mouths of bright stones in a wall of rock.
#include <algorithm>
#include <cmath>

#include "CourseFaces.h"

using namespace engine;

namespace pack {

namespace {

constexpr int kStones = 10;  // from the left foot over the top to the right foot
constexpr float kWallHigh = 2.4f, kRise = 4.6f, kFoot = -0.4f, kMiddle = 2.5f;

// A point of the vault, which stands behind a ledge; `out` makes it larger.
Vector3 Vault(const Section& s, int stone, float out = 0, float ledge = 0) {
  if (stone == 0) return AtWall(s, -1, ledge + out, kFoot);
  if (stone == kStones) return AtWall(s, 1, ledge + out, kFoot);
  float angle = kPi * static_cast<float>(stone - 1) / static_cast<float>(kStones - 2),
        wide = (angle < kPi / 2 ? s.wallLeft : s.wallRight) + ledge + out;
  return On(s, -std::cos(angle) * wide, kWallHigh + std::sin(angle) * (kRise + out));
}

// The ledge stops the karts so far from the vault that their cameras stay inside. At the mouths there is none.
float LedgeAt(int fromMouth) {
  constexpr float kWide = 2;
  constexpr int kWidens = 3;  // sections
  return kWide * static_cast<float>(std::min(fromMouth, kWidens)) / kWidens;
}

void BuildVault(const CoursePlan& plan, CourseFaces& faces, const Piece& piece, int since, int left) {
  constexpr int kRibEvery = 8, kLampEvery = 6, kHueEvery = 18, kShell = 12;  // sections
  const Section &a = *piece.a, &b = *piece.b;
  const Vector3 axis = On(a, 0, kMiddle);
  const float ledge = LedgeAt(std::min(since, piece.count + left)),
              ledgeTo = LedgeAt(std::min(since + piece.count, left));
  for (int k = 0; k < kStones; ++k) {
    const bool isFoot = k == 0 || k == kStones - 1;
    faces
        .Quad(Vault(a, k, 0, ledge), Vault(b, k, 0, ledgeTo), Vault(b, k + 1, 0, ledgeTo), Vault(a, k + 1, 0, ledge),
              axis - Vault(a, k),
              isFoot ? plan.Paint("tunnelfoot") : plan.Paint("tunnel", since % kRibEvery >= piece.count))
        .indoors = true;
    // Near the ends, the vault can be seen from outside.
    if (since < kShell || left < kShell)
      faces.Quad(Vault(a, k, 1, ledge), Vault(b, k, 1, ledgeTo), Vault(b, k + 1, 1, ledgeTo), Vault(a, k + 1, 1, ledge),
                 Vault(a, k) - axis, plan.Paint("portalback"));
  }
  for (int side : {-1, 1}) {
    constexpr float kHigh = 0.35f;
    const Vector3 from = AtWall(a, side, 0, kHigh), to = AtWall(b, side, 0, kHigh);
    const Ink ink = plan.Paint("portalring", piece.Alternates(2));  // in the road's colour, one would drive on it
    faces.Quad(AtWall(a, side), AtWall(b, side), to, from, axis - from, ink).indoors = true;
    faces.Quad(from, to, AtWall(b, side, ledgeTo, kHigh), AtWall(a, side, ledge, kHigh), kUp, ink).indoors = true;
  }
  if (since % kLampEvery != kLampEvery / 3) return;
  // Their colours change along the tunnel, so that a long one is no monotony.
  const bool first = since / kHueEvery % 2 == 0;
  for (int side : {-1, 1}) {
    constexpr float kOff = -0.55f, kUpTo = 0.4f, kHang = 3;
    Vector3 at = AtWall(a, side, ledge + kOff, kHang), to = AtWall(b, side, ledgeTo + kOff, kHang), up = kUp * kUpTo;
    faces.Quad(at, at + up, to + up, to, Of(a.right) * static_cast<float>(-side), plan.Paint("lamp", first));
    faces.lamps.push_back({AtWall(a, side, ledge - 1.6f, kHang + 0.6f), plan.Paint("lamplight", first).color, 10.5f});
  }
}

// `way` points out of the tunnel: -1 against the driving direction, 1 along it.
void BuildMouth(const CoursePlan& plan, CourseFaces& faces, const Section& s, float way) {
  static constexpr Vector2 kOutline[kStones + 1] = {{-15, -2},   {-14.5f, 7}, {-12.5f, 11}, {-10.5f, 15.5f},
                                                    {-6, 12.8f}, {0, 12.2f},  {6, 12.8f},   {10.5f, 15.5f},
                                                    {12.5f, 11}, {14.5f, 7},  {15, -2}};
  constexpr float kRing = 1.3f, kEdgeOut = 0.6f, kRingOut = 0.9f, kBulge = 0.5f, kDeep = 13;
  const Vector3 out = Of(s.forward) * way, axis = On(s, 0, kMiddle);
  auto edge = [&](int i) { return On(s, kOutline[i].x) + kUp * kOutline[i].y + out * kEdgeOut; };
  auto ring = [&](int i) { return Vault(s, i, kRing) + out * kRingOut; };
  auto mouth = [&](int i) { return Vault(s, i) + out * kRingOut; };
  auto middle = [&](int i) { return (ring(i) + edge(i)) * 0.5f + out * kBulge; };
  for (int k = 0; k < kStones; ++k) {
    const Ink stone = plan.Paint("portal", k % 2);
    faces.Quad(mouth(k), mouth(k + 1), ring(k + 1), ring(k), out, plan.Paint("portalring", k % 2));
    faces.Quad(mouth(k), mouth(k + 1), Vault(s, k + 1), Vault(s, k), axis - mouth(k), plan.Paint("tunnelfoot"));
    faces.Quad(ring(k), ring(k + 1), middle(k + 1), middle(k), out, stone);
    faces.Quad(middle(k), middle(k + 1), edge(k + 1), edge(k), out, stone);
    // Behind the wall, the rock runs back into the mountain.
    Vector3 back = out * -kDeep - kUp * 2;
    faces.Quad(edge(k), edge(k + 1), edge(k + 1) + back, edge(k) + back, edge(k) - On(s, 0) - kUp * 4,
               plan.Paint("portalback"));
  }
  // Lights at the wall's foot.
  for (float side : {-10.0f, 10.0f})
    faces.lamps.push_back({On(s, side, 6) + out * 6, plan.Paint("lamplight").color, 17});
}

}  // namespace

void BuildTunnels(const CoursePlan& plan, CourseFaces& faces) {
  auto isTunnel = [&](int i) { return plan.At(i).flags & Section::Tunnel; };
  for (const Piece& piece : plan.road) {
    if (!piece.isLap || !piece.Is(Section::Tunnel)) continue;
    int since = 0, left = 0;
    while (isTunnel(piece.number - since - 1)) ++since;
    while (isTunnel(piece.number + piece.count + left)) ++left;
    BuildVault(plan, faces, piece, since, left);
    if (since == 0) BuildMouth(plan, faces, *piece.a, -1);
    if (left == 0) BuildMouth(plan, faces, *piece.b, 1);
  }
}

}  // namespace pack
