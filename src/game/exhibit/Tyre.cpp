#include "exhibit/Tyre.h"

#include <cmath>

#include "exhibit/Kart.h"

using namespace engine;

void Tyre::Drop() {
  for (auto& wheel : createdTyres_) {
    if (wheel) wheel->SetActive(false);  // one does not see the next ones beside it in this frame
    Destroy(wheel);
  }
  createdTyres_.clear();
  tyres_ = {};
  source_ = nullptr;
}

void Tyre::SetObjInstance(SceneObject& source) {
  Drop();
  source_ = &source;
  ReAttach();
}

// Wheels may have arrived before there was a place for them.
void Tyre::ReAttach() {
  if (!source_) return;
  size_t count = 0;
  tyres_ = {};
  for (size_t slot = 0; slot < WP_NUM; ++slot) {
    Transform* root = kart_.GetTyreRoot(static_cast<int>(slot));
    if (!root) continue;
    if (count == createdTyres_.size()) createdTyres_.emplace_back(Instantiate(*source_, root));
    tyres_[slot] = createdTyres_[count++];
    if (tyres_[slot]) tyres_[slot]->GetTransform().SetParent(root);
  }
  for (; createdTyres_.size() > count; createdTyres_.pop_back()) Destroy(createdTyres_.back());
  UpdateTyreTransform();
}

void Tyre::UnAttach() {
  for (auto& wheel : createdTyres_)
    if (wheel) wheel->GetTransform().SetParent(kart_.Root());
}

void Tyre::UpdateTyreTransform() {
  TyreAnim.CarWheels = TyreAnim.WheelRotRoot = TyreAnim.WheelNoRotRoot = {};
  for (size_t slot = 0; slot < WP_NUM; ++slot) {
    if (!tyres_[slot]) continue;
    Transform& wheel = tyres_[slot]->GetTransform();
    Transform* root = kart_.GetTyreRoot(static_cast<int>(slot));
    // A wheel whose axle is higher is made larger, so that all wheels touch the ground.
    float height = std::abs(kart_.ModelObj->GetTransform().LocalPosition().y + root->Parent()->LocalPosition().y);
    float size = Cfg && Cfg->_radius > 0 ? height / Cfg->_radius : 1;
    wheel.SetLocalPosition({});
    wheel.SetLocalScale({KartDynamicBase::IsMirrored(slot) ? -size : size, size, size});
    wheel.SetLocalRotation({});
    TyreAnim.CarWheels[slot] = &wheel;
    TyreAnim.WheelRotRoot[slot] = root;
    TyreAnim.WheelNoRotRoot[slot] = wheel.Find("NoRot");
  }
  SetLayer(layer_);
}

void Tyre::SetLayer(int layer) {
  layer_ = layer;
  for (auto& wheel : createdTyres_) ModelNode::PutOnLayer(wheel, layer);
}
