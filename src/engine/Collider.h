// Boxes that notice each other. Bodies are moved by their transforms; a trigger tells of every body that enters and
// leaves it, also of one that went all the way through between two physics steps.
#pragma once

#include <vector>

#include "engine/Recycling.h"
#include "engine/SceneObject.h"

namespace engine {

// A box anywhere: its middle, and from there to the middle of three of its sides.
struct Box {
  Vector3 center, toSide[3];
};
// Whether the first one meets the other on its way.
bool Meets(const Box& moving, Vector3 way, const Box& other);

class Collider : public Component {
 public:
  // Reports bodies, which are the colliders that are no triggers: to the components of both objects.
  bool isTrigger = false;

  virtual Box WorldBox() const = 0;
  Bounds WorldBounds() const;

  void OnEnable() override;
  void OnDisable() override;
  // The frame's physics step.
  static void StepAll();

 private:
  void Place();
  bool Touches(const Collider& body) const;

  Box box_;       // in this step
  Vector3 way_;   // since the last one
  Bounds swept_;  // both together
  bool placed_ = false;
  std::vector<Ref<Collider>, Recycler<Ref<Collider>>> inside_;  // of a trigger
};

class BoxCollider : public Collider {
 public:
  Vector3 center, size{1, 1, 1};
  Box WorldBox() const override;
};

void DescribeColliders();

}  // namespace engine
