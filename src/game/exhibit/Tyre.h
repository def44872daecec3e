// The wheels of an exhibit's kart: copies of one template, one on each place that the suspension has for wheels.
#pragma once

#include <memory>
#include <vector>

#include "exhibit/ExhibitAnims.h"

class Kart;

class Tyre {
 public:
  explicit Tyre(const Kart& kart) : kart_(kart) {}

  std::shared_ptr<RzKartWheelUnitCfg> Cfg;
  TyreExhibitAnim TyreAnim{{1, 0, 0}};

  void SetObjInstance(engine::SceneObject& source);
  // Moves the wheels to the places of another suspension. UnAttach comes before the old places go.
  void ReAttach();
  void UnAttach();
  void SetLayer(int layer);
  void Drop();

 private:
  void UpdateTyreTransform();

  const Kart& kart_;
  engine::Ref<engine::SceneObject> source_;  // their template
  PerWheel<engine::Ref<engine::SceneObject>> tyres_;
  std::vector<engine::Ref<engine::SceneObject>> createdTyres_;
  int layer_ = -1;
};
