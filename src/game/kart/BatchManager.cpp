/*
 * Replaces the separate renderers of a kart with one joined renderer. OnMakeOneBatch checks the
 * switch and the slot, then starts a routine that runs over several frames: CollectParts fills the
 * slot's lists, StartBatch joins them and hides the parts, and the caller's callback ends it. The
 * lists in the slot carry the work from one step to the next, so CollectParts has to run before
 * StartBatch. ClearBatchMeshAndTexture destroys the joined objects and their combiners.
 */
#include "kart/BatchManager.h"

#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Task.h"
#include "engine/Types.h"
#include "kart/KartInGame.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using namespace engine;

static constexpr std::string_view kJoinedShader = "Quorrin2/NormalSpecularCubeReflect";

static MeshCombiner* CombinerOf(const TextureCombiner& slot) {
  const Transform& node = slot.GetTransform();
  return node.ChildCount() > 0 ? node.Child(0)->GetComponent<MeshCombiner>() : nullptr;
}

void BatchManager::Awake() { ShownRace().BatchMgr = this; }

// When this returns false, `onDone` is never called and the caller has to go on by itself. True
// means only that the routine has been started: the kart may still turn out to have nothing to
// join.
bool BatchManager::OnMakeOneBatch(int idx, Transform& kartRoot, int playerIdx, std::function<void()> onDone) {
  if (!LuaSystem::LuaValue::Get<bool>("RzLuaData.isOpenBatch")) return false;
  if (idx < 0 || idx >= static_cast<int>(allBatches.size())) {
    Log::LogInfo("BatchManager out of idx  ");
    return false;
  }
  const Ref<TextureCombiner>& slot = allBatches[static_cast<size_t>(idx)];
  if (!slot || !CombinerOf(*slot)) return false;
  Task::Run(OnBatchSigleModel(this, idx, &kartRoot, playerIdx, std::move(onDone)));
  return true;
}

Routine BatchManager::OnBatchSigleModel(Ref<BatchManager> manager, int idx, Ref<Transform> kartRoot, int playerIdx,
                                        std::function<void()> onDone) {
  co_yield 1;
  // The manager or the kart may be destroyed during a wait, so both references are checked again
  // after each one, before they are used.
  if (!manager || !kartRoot) co_return;
  TextureCombiner& slot = *manager->allBatches[static_cast<size_t>(idx)];
  manager->CollectParts(slot, *kartRoot);
  co_yield 1;
  // The race has been left meanwhile: nobody waits for this kart any more.
  if (!manager || !kartRoot || ShownRace().BatchMgr != manager) co_return;
  // If this fails, the kart stays in parts.
  Guarded([&] { manager->StartBatch(slot, *CombinerOf(slot), *kartRoot, playerIdx); });
  // Also reached after a batch that failed or found no parts, so that whoever waits for the kart
  // can go on.
  onDone();
}

// Only active parts with a mesh and exactly the joined shader count. Others are not collected, so
// they keep their own renderer and are never hidden.
bool BatchManager::isValidBatch(const SceneObject& part) {
  if (!part.ActiveInHierarchy() || part.name.find("Effect_") != std::string::npos) return false;
  auto* renderer = part.GetComponent<MeshRenderer>();
  const Material* look = renderer ? renderer->SharedMaterial() : nullptr;
  return renderer && renderer->mesh && look && look->shader && look->shader->name == kJoinedShader;
}

void BatchManager::CollectParts(TextureCombiner& slot, Transform& kartRoot) const {
  // Emptied before the model is looked up: a kart without one then leaves no parts of an earlier
  // kart behind, and StartBatch returns at once.
  slot.sourceObjects.clear();
  slot.sourceRenderers.clear();
  const Transform* model = kartRoot.Find("body/kartInGame");
  if (!model) return;
  for (MeshRenderer* renderer : model->Owner().GetComponentsInChildren<MeshRenderer>(true)) {
    if (!isValidBatch(renderer->Owner())) continue;
    slot.sourceObjects.emplace_back(&renderer->Owner());
    slot.sourceRenderers.emplace_back(renderer);
  }
}

void BatchManager::StartBatch(TextureCombiner& slot, MeshCombiner& combiner, Transform& kartRoot, int playerIdx) {
  constexpr int kOwnKart = 1024, kOthers = 512;
  slot.maxAtlasSize = Race().IsSelfBatch(playerIdx) ? kOwnKart : kOthers;
  std::vector<MeshRenderer*> parts;
  for (const auto& renderer : slot.sourceRenderers)
    if (renderer) parts.push_back(renderer);
  if (parts.empty()) return;
  SceneObject* whole = SceneObject::Create("CombinedMesh", &kartRoot);
  whole->layer = parts[0]->Owner().layer;
  JointRenderer& joined = CombineMeshes(parts, *whole, slot.maxAtlasSize);
  combiner.result = &joined;
  // From here on the list holds what the joined renderer names as its sources. CleanOriginalMeshes
  // hides just these, so it has to come after this line.
  slot.sourceRenderers = joined.sources;
  CleanOriginalMeshes(slot);
  // Colours and transparency now go to the whole.
  if (auto* kart = kartRoot.GetComponent<Rondel>(); kart && kart->kartArt)
    kart->kartArt->ReplaceSolidRenderers({joined.sources.begin(), joined.sources.end()}, joined);
  slot.resultMaterial = joined.SharedMaterial();
  slot.resultMaterial->SetColor("_ColorMod", {});
  slot.resultMaterial->SetFloat("_ColorLerp", 0);
}

// Nothing holds on to what the parts wore.
void BatchManager::CleanOriginalMeshes(TextureCombiner& slot) const {
  for (const auto& renderer : slot.sourceRenderers) {
    renderer->SetEnabled(false);
    renderer->sharedMaterials.assign(1, commonFakeMat);
  }
}

void BatchManager::ClearBatchMeshAndTexture() {
  for (const auto& slot : allBatches) {
    MeshCombiner* combiner = slot ? CombinerOf(*slot) : nullptr;
    if (!combiner) continue;
    if (combiner->result) Destroy(&combiner->result->Owner());
    // Without its combiner a slot is refused by OnMakeOneBatch, so no further batch can begin in
    // it.
    Destroy(combiner);
    slot->sourceObjects.clear();
  }
  LuaSystem::LuaUtil::ClearMemory();
}

static const Description batchTypes([] {
  Describe<TextureCombiner>("TextureCombiner", "Component");
  Describe<MeshCombiner>("MeshCombiner", "Component");
  Describe<BatchManager>("BatchManager", "Component")
      .Field("allBatches", &BatchManager::allBatches)
      .Field("commonFakeMat", &BatchManager::commonFakeMat);
});
