// On the root of an effect or of scenery: what lower graphics tiers leave out.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class RzGFXProcess : public engine::Component {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  Objects LowGFXList, MiddleGFXList, HighGFXList;

  // Once, when it wakes.
  void Process();
  // One tier lower than the picture's.
  void ReprocessForLowerLevel();
  void Awake() override { Process(); }

 private:
  void HideGOList(Objects& list);
  void RemoveChildren();
  bool processed_ = false;
};
