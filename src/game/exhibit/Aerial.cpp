/*
 * Loads the rod and then the head of an antenna, and hangs both on the spring of the body. SetId
 * finds the row and loads what has changed; the head is asked for only once a rod is there.
 * AttachToParent then shows both parts, or keeps them hidden while no body offers a spring.
 */
#include "exhibit/Aerial.h"

#include "config/RzConfig.h"
#include "engine/Types.h"
#include "kart/SpringRod.h"

using namespace engine;

constexpr char kFolder[] = "Tianxian";

void Aerial::SetId(int id) {
  if (id == Id) return;
  Id = id;
  if (rodObj_) rodObj_->SetActive(false);
  auto row = RzConfig::Instance().DecoAerialCfg.GetRzDecoAerialUnitCfg(id);
  if (!row || row->_headPrefab.empty() || row->_rodPrefab.empty()) return RemoveAll();
  ModelName = row->_headPrefab;
  IsLoading = true;
  // Antennas may share a rod; then the one at hand stays, and just the head is loaded.
  if (rodObj_ && rodObj_->name == row->_rodPrefab) return Load(kFolder, *ModelName);
  ModelNode::Load(kFolder, row->_rodPrefab, [this, id, name = row->_rodPrefab](SceneObject* source) {
    // Another id may have been set during the load, and that one has its own request under way.
    if (id != Id) return;
    if (!source) return OnMissing();
    Destroy(rodObj_);
    rodObj_ = Instantiate(*source, Home());
    // The row's name replaces that of the copy, as the test above compares it with the next row.
    rodObj_->name = name;
    rodObj_->SetActive(false);
    Load(kFolder, *ModelName);
  });
}

void Aerial::RemoveAll() {
  Remove();
  Destroy(std::exchange(rodObj_, nullptr));
}
void Aerial::Drop() {
  ModelNode::Drop();
  RemoveAll();
}

void Aerial::OnInstance() {
  ModelNode::OnInstance();
  // The rod is held here and not as the node's model, so it needs the layer separately.
  PutOnLayer(rodObj_, layer_);
}

SpringRod* Aerial::Spring() const {
  return ParentModel() ? ParentModel()->GetComponentInChildren<SpringRod>(true) : nullptr;
}
Transform* Aerial::GetMountTransform() const { return Spring() ? &Spring()->GetTransform() : nullptr; }

// Without a body that has a place for it, the antenna waits unseen at the exhibit.
void Aerial::AttachToParent() {
  SpringRod* spring = Spring();
  for (SceneObject* part : {ModelObj.Get(), rodObj_.Get()}) {
    if (!part) continue;
    part->SetActive(spring);
    if (!spring) part->GetTransform().SetParent(Home(), false);
  }
  if (!spring) return;
  spring->CreateArtNoneCopy(ModelObj, rodObj_);
  spring->SetStartOffset();
}

static const Description aerialType([] { Describe<Aerial>("Aerial", "ModelNode"); });
