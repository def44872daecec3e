// Joins the meshes below its object, which never move, so that they are drawn in few calls.
#pragma once

#include <vector>

#include "engine/Renderer.h"

class StaticBatch : public engine::Component {
 public:
  // Once everything stands in its place. What has an own colour, or is seen from some distances only, stays as it is.
  void Combine();
  void OnDestroy() override;

 private:
  engine::MeshRenderer& SheetFor(const engine::MeshRenderer& source, engine::Material* material);
  std::vector<engine::Ref<engine::MeshRenderer>> sheets_;
  std::vector<engine::Ref<engine::Mesh>> meshes_;  // theirs
};
