/*
 * Goes triangle by triangle through the meshes of the shown renderers, which EachMesh picks by
 * layer. CastRay works in world space and keeps the nearest triangle that a ray meets. Projector
 * first compares bounds, then LayOn takes each triangle into the projector's own space, cuts it to
 * the box there and appends what is left to the mesh in world space.
 */
#include "engine/Surfaces.h"

#include <array>
#include <limits>

#include "engine/Types.h"

namespace engine {

namespace {

// The bits of `i` choose the corner: 5 is max.x, min.y, max.z. A turned box gets bounds larger
// than itself, so these only serve for coarse tests.
Bounds BoundsOf(const Matrix4& place, Vector3 min, Vector3 max) {
  Vector3 corner = place.Point(min);
  Bounds bounds{corner, corner};
  for (int i = 1; i < 8; ++i)
    bounds.Add(place.Point({i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z}));
  return bounds;
}

bool Overlap(const Bounds& a, const Bounds& b) {
  return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.y <= b.max.y && b.min.y <= a.max.y && a.min.z <= b.max.z &&
         b.min.z <= a.max.z;
}

template <class F>
void EachMesh(uint32_t layers, F take) {
  for (Renderer* renderer : Renderer::Shown()) {
    // The mask keeps the shift below 32, beyond which it would be undefined.
    if (!(layers >> (renderer->Owner().layer & 31) & 1)) continue;
    auto* shown = dynamic_cast<MeshRenderer*>(renderer);
    if (shown && shown->mesh) take(*shown);
  }
}

// A flat shape that loses its corners beyond each plane it is cut with.
struct Patch {
  // The shape stays convex, so a plane adds at most one corner: 3 + 6 = 9.
  std::array<Vector3, 9> corners;  // a triangle, and one more for each of six cuts
  size_t count = 3;

  // Rounding can bend a shape that lies in a plane, and give it more corners than it can have.
  void Add(Vector3 corner) {
    if (count < corners.size()) corners[count++] = corner;
  }
  // Keeps the side on which `height` is positive.
  template <class F>
  void Cut(F height) {
    Patch rest;
    rest.count = 0;
    for (size_t i = 0; i < count; ++i) {
      const Vector3 &a = corners[i], &b = corners[(i + 1) % count];
      float from = height(a), to = height(b);
      if (from >= 0) rest.Add(a);
      // The edge crosses the plane, so `from - to` is never zero. Heights of 0.2 and -0.3 put the
      // new corner at 0.2 / 0.5 = 0.4 of the way from a to b.
      if ((from < 0) != (to < 0)) rest.Add(a + (b - a) * (from / (from - to)));
    }
    *this = rest;
  }
};

}  // namespace

std::optional<SurfaceHit> CastRay(const Ray& ray, uint32_t layers) {
  SurfaceHit nearest{.distance = std::numeric_limits<float>::infinity()};
  Vector3 way = ray.direction.Normalized();
  EachMesh(layers, [&](const MeshRenderer& shown) {
    const Matrix4& place = shown.GetTransform().LocalToWorld();
    const Mesh& mesh = *shown.mesh;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      auto corner = [&](size_t k) { return place.Point(mesh.vertices[mesh.indices[i + k]].position); };
      Vector3 a = corner(0), ab = corner(1) - a, ac = corner(2) - a, normal = Cross(ab, ac);
      float steepness = Dot(normal, way);
      // The ray runs along the plane, or the triangle has no area; either would divide by zero
      // below.
      if (steepness == 0) continue;
      float distance = Dot(normal, a - ray.origin) / steepness;
      if (!(distance >= 0 && distance < nearest.distance)) continue;  // also where it is no number
      // The point's shares of the two sides, which must not lead out of the triangle.
      Vector3 point = ray.origin + way * distance, within = point - a;
      // `within` is u * ab + v * ac. Crossing it with one side leaves only the other's share,
      // times the normal.
      float whole = normal.LengthSquared(), u = Dot(Cross(within, ac), normal) / whole,
            v = Dot(Cross(ab, within), normal) / whole;
      if (u < 0 || v < 0 || u + v > 1) continue;
      // Triangles are hit from both sides; a normal that points along the ray is turned round.
      nearest = {point, normal.Normalized() * (steepness > 0 ? -1.0f : 1.0f), distance};
    }
  });
  if (nearest.distance == std::numeric_limits<float>::infinity()) return {};
  return nearest;
}

// ---- pictures on the ground ----

constexpr Vector3 kLow{-0.5f, -1, -0.5f}, kHigh{0.5f, 0, 0.5f};  // the space that the picture falls through

Bounds Projector::WorldBounds() const { return BoundsOf(GetTransform().LocalToWorld(), kLow, kHigh); }

void Projector::Write(const Camera&, Mesh& mesh) {
  Bounds reach = WorldBounds();
  EachMesh(layers, [&](const MeshRenderer& ground) {
    if (Overlap(ground.WorldBounds(), reach)) LayOn(ground, mesh);
  });
}

void Projector::LayOn(const MeshRenderer& ground, Mesh& mesh) const {
  const Matrix4 &own = GetTransform().LocalToWorld(), &place = ground.GetTransform().LocalToWorld();
  Matrix4 fromGround = own.Inverse() * place;
  // The projector's box in the ground's space, so that most far triangles can be dropped before
  // their corners are transformed.
  Bounds near = BoundsOf(place.Inverse() * own, kLow, kHigh);
  const Mesh& shape = *ground.mesh;
  for (size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
    const Vector3* corners[3];
    for (size_t k = 0; k < 3; ++k) corners[k] = &shape.vertices[shape.indices[i + k]].position;
    auto isBeyond = [&](float Vector3::*axis) {
      float a = corners[0]->*axis, b = corners[1]->*axis, c = corners[2]->*axis;
      return std::max({a, b, c}) < near.min.*axis || std::min({a, b, c}) > near.max.*axis;
    };
    if (isBeyond(&Vector3::x) || isBeyond(&Vector3::z) || isBeyond(&Vector3::y)) continue;
    Patch patch;
    for (size_t k = 0; k < 3; ++k) patch.corners[k] = fromGround.Point(*corners[k]);
    Vector3 up = Cross(patch.corners[1] - patch.corners[0], patch.corners[2] - patch.corners[0]);
    // Measured in the projector's space: steeper than about 73 degrees is left out, as are
    // triangles without area. Unlike in CastRay, the order of the corners matters.
    if (up.y <= 0.3f * up.Length()) continue;  // a wall, or the underside of a bridge
    // Each height is positive inside the box. Once nothing is left, the remaining cuts do nothing.
    patch.Cut([](Vector3 p) { return p.x - kLow.x; });
    patch.Cut([](Vector3 p) { return kHigh.x - p.x; });
    patch.Cut([](Vector3 p) { return p.z - kLow.z; });
    patch.Cut([](Vector3 p) { return kHigh.z - p.z; });
    patch.Cut([](Vector3 p) { return p.y - kLow.y; });
    patch.Cut([](Vector3 p) { return kHigh.y - p.y; });
    // Patches share one mesh, so indices count from the vertices already there.
    auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (size_t k = 0; k < patch.count; ++k) {
      Vector3 p = patch.corners[k];
      // The fourth colour value falls with depth: 1 at the top, 0.75 at y = -0.25, 0 at the
      // bottom. Picture coordinates run from 0 to 1: x = 0.25 gives 0.75.
      mesh.vertices.push_back({own.Point(p), PackNormal(kUp), Seen({1, 1, 1, 1 + p.y}), {p.x - kLow.x, p.z - kLow.z}});
      // A fan around the first corner, which needs a convex shape: five corners give three
      // triangles, fewer than three give none.
      if (k >= 2) mesh.indices.insert(mesh.indices.end(), {first, first + uint32_t(k) - 1, first + uint32_t(k)});
    }
  }
}

void DescribeSurfaces() { Describe<Projector>("Projector", "LiveRenderer").Field("layers", &Projector::layers); }

}  // namespace engine
