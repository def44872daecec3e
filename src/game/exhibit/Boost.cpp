/*
 * Loads a template of flames by id and keeps one copy of it at each exhaust of the body. Template
 * and body may arrive in either order, so AttachToParent can be called at any time and does
 * nothing until both are there.
 */
#include "exhibit/Boost.h"

#include <utility>

#include "config/RzConfig.h"
#include "exhibit/ModelNode.h"
#include "kart/KartParts.h"
#include "resource/InGameResManager.h"

using namespace engine;

void Boost::SetId(int id) {
  if (id == Id) return;
  Id = id;
  if (id == -1) {
    Active(false);
    Drop();
  }
  auto row = RzConfig::Instance().DecoNitroCfg.GetRzDecoNitroUnitCfg(id);
  // Stores whether there is nothing to wait for, and learns from the old value whether a load was
  // still running. Its late answer will be turned away, so the listener is told here instead.
  const bool wasLoading = !std::exchange(IsLoadOK, !row);
  if (!row) {
    if (wasLoading) loaded_();
    return;
  }
  InGameResManager::LoadPrefab("Effects/Prefab/" + row->_bluefirePrefab + "_ui",
                               [self = weak_from_this(), id](Object* found) {
                                 // The owner may have let go of this object during the load, or
                                 // chosen another id; either way the answer is dropped.
                                 auto flames = self.lock();
                                 if (flames && flames->Id == id) flames->OnLoadEnd(dynamic_cast<SceneObject*>(found));
                               });
}

void Boost::OnLoadEnd(SceneObject* source) {
  // The old flames must go first: with a matching count, AttachToParent would keep them and never
  // use the new template.
  Drop();
  source_ = source;
  AttachToParent();
  IsLoadOK = true;
  loaded_();
}

void Boost::Active(bool active) {
  visible_ = active;
  for (auto& flame : boosts_)
    if (flame) flame->SetActive(active);
}

void Boost::SetLayer(int layer) {
  layer_ = layer;
  for (auto& flame : boosts_) ModelNode::PutOnLayer(flame, layer);
}

void Boost::AttachToParent() {
  SceneObject* body = body_();
  if (!body) return;
  auto exhausts = ExhaustsOf(*body);
  // Flames that were destroyed elsewhere, say along with their body, must not count below.
  std::erase_if(boosts_, [](const Ref<SceneObject>& flame) { return !flame; });
  // The flames may have arrived before the body, or hang on one that has other exhausts.
  if (boosts_.size() != exhausts.size() && source_) {
    // Two flames and a body with four exhausts: both are destroyed and four are made. With equal
    // counts the flames just move over.
    for (auto& flame : std::exchange(boosts_, {})) Destroy(flame);
    for (Transform* exhaust : exhausts) boosts_.emplace_back(Instantiate(*source_, exhaust));
    SetLayer(layer_);
  }
  if (exhausts.size() != boosts_.size()) return;
  for (size_t i = 0; i < exhausts.size(); ++i) {
    Transform& place = boosts_[i]->GetTransform();
    place.SetParent(exhausts[i], false);
    place.SetLocalPosition({});
    place.SetLocalRotation({});
    place.SetLocalScale(kOne);
    boosts_[i]->SetActive(visible_);
  }
}

void Boost::Drop() {
  for (auto& flame : boosts_) Destroy(flame);
  boosts_.clear();
  source_ = nullptr;
}
