// Sits on the root of an effect or of scenery, and removes the parts that lower graphics tiers leave out.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class RzGFXProcess : public engine::Component {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  Objects LowGFXList, MiddleGFXList, HighGFXList;
  bool Processed = false;

  // Removes what the picture's tier leaves out. Only the first call does anything.
  void Process();
  // Removes also what the tier below the picture's leaves out.
  void ReprocessForLowerLevel();
  // An effect with "_SELF" in its name is for the local player's kart alone: this removes all of it.
  void RemoveSelfEffect();
  // Destroys the objects and empties the list: a second call does nothing.
  void HideGOList(Objects& list);
  void Awake() override { Process(); }

 private:
  void RemoveChildren();
};
