// Joins many meshes into one that is drawn in one call, and whose parts still move.
#pragma once

#include <span>
#include <vector>

#include "engine/Renderer.h"

namespace engine {

// Draws such a mesh: each corner follows one of several nodes. A node that is switched off hides its corners.
class JointRenderer : public MeshRenderer {
 public:
  static constexpr size_t kMostNodes = 48;  // as many as the surface program has room for

  // The renderers that it stands for.
  std::vector<Ref<MeshRenderer>> sources;

  void Collect(Vector3 eye, DrawList& list) override;
  void OnDestroy() override;

 private:
  friend JointRenderer& CombineMeshes(std::span<MeshRenderer* const>, SceneObject&, int);
  // The part of the mesh that is drawn at a distance: what near things have is not there far away.
  int PartAt(float distance) const;

  std::vector<Ref<Transform>> nodes_;
  std::vector<Matrix4> pose_;    // of the nodes, seen from this object
  std::vector<float> partEnds_;  // metres, one for each part but the last
};

// Gives `owner` a renderer that draws what these do now, with one material whose picture has all of theirs, at most so
// many pixels wide and high. What is see-through, repeats its picture or finds no room is left out: `sources` of the
// result says what it has. The renderers themselves are left as they are.
JointRenderer& CombineMeshes(std::span<MeshRenderer* const> renderers, SceneObject& owner, int largestPicture = 1024);

}  // namespace engine
