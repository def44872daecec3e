// Joins the meshes below its object, which never move, so that they are drawn in few calls.
#pragma once

#include <vector>

#include "engine/Renderer.h"

class StaticBatch : public engine::Component {
 public:
  // Call it when everything is in its place. Objects with a colour of their own, or with a limited distance of sight,
  // stay separate.
  void Combine();
  void OnDestroy() override;

 private:
  engine::MeshRenderer& SheetFor(const engine::MeshRenderer& source, engine::Material* material);
  std::vector<engine::Ref<engine::MeshRenderer>> sheets_;
  std::vector<engine::Ref<engine::Mesh>> meshes_;  // the joined ones
};
