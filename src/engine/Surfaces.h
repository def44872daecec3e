// The meshes of a scene as ground: rays meet them, and pictures lie on them.
#pragma once

#include <optional>

#include "engine/Renderer.h"

namespace engine {

struct SurfaceHit {
  Vector3 point, normal;  // the normal looks to where the ray came from
  float distance = 0;
};
// The nearest point at which a ray without end meets a mesh on one of the layers.
std::optional<SurfaceHit> CastRay(const Ray& ray, uint32_t layers);

// Lays its picture on the ground below, on slopes and edges as on flat roads. The picture is one unit wide and long, in
// the object's x and z; it falls one unit down along its y, and fades on the way. The object's scale gives its size.
class Projector : public LiveRenderer {
 public:
  uint32_t layers = 1u << kLayerRoad;  // what counts as ground

  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  void LayOn(const MeshRenderer& ground, Mesh& mesh) const;
};

void DescribeSurfaces();

}  // namespace engine
