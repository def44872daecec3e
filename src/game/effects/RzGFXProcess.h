// Sits on the root of an effect or of scenery, and removes the parts that lower graphics tiers leave out.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class RzGFXProcess : public engine::Component {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  Objects LowGFXList, MiddleGFXList, HighGFXList;

  // Removes what the picture's tier leaves out. Only the first call does anything.
  void Process();
  // Removes also what the tier below the picture's leaves out.
  void ReprocessForLowerLevel();
  void Awake() override { Process(); }

 private:
  void HideGOList(Objects& list);
  void RemoveChildren();
  bool processed_ = false;
};
