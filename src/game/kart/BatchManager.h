// Joins the parts of each kart of a race into one mesh with one picture, where scripts switch it on
// ("RzLuaData.isOpenBatch"). Wheels still turn in it, and drivers move.
#pragma once

#include <functional>
#include <vector>

#include "engine/MeshCombiner.h"
#include "engine/Routine.h"

// A kart's place in the list: what is joined, and the material that came of it. Its first child has a MeshCombiner.
class TextureCombiner : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> sourceObjects;
  std::vector<engine::Ref<engine::MeshRenderer>> sourceRenderers;
  int maxAtlasSize = 512;  // pixels on one side
  engine::Ref<engine::Material> resultMaterial;
};

class MeshCombiner : public engine::Component {
 public:
  engine::Ref<engine::JointRenderer> result;
};

class BatchManager : public engine::Component {
 public:
  // ---- its template sets these ----
  std::vector<engine::Ref<TextureCombiner>> allBatches;
  engine::Ref<engine::Material> commonFakeMat;  // takes the place of what the parts wore

  // True when a batch has begun. `onDone` is called at its end, unless the race has been left.
  bool OnMakeOneBatch(int idx, engine::Transform& kartRoot, int playerIdx, std::function<void()> onDone);
  static bool isValidBatch(const engine::SceneObject& part);
  void ClearBatchMeshAndTexture();

  // Only an authoring tool needs more of these.
  void BatchInEditor(int playerIdx, engine::SceneObject& kart) {}
  void OnDynamicParts(int idx, engine::SceneObject* parts, bool isAdd) {}
  void OnAddOrDelParts(bool isShow, int idx) {}
  void UnloadOriginalResource() {}

  void Awake() override;

 private:
  static engine::Routine OnBatchSigleModel(engine::Ref<BatchManager> manager, int idx,
                                           engine::Ref<engine::Transform> kartRoot, int playerIdx,
                                           std::function<void()> onDone);
  void CollectParts(TextureCombiner& slot, engine::Transform& kartRoot) const;
  void StartBatch(TextureCombiner& slot, MeshCombiner& combiner, engine::Transform& kartRoot, int playerIdx);
  void CleanOriginalMeshes(TextureCombiner& slot) const;
};
