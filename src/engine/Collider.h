// Boxes that notice each other. Bodies are moved by their transforms, not by forces. A trigger reports every body that
// enters and leaves it, also one that passed right through between two physics steps.
#pragma once

#include <optional>
#include <vector>

#include "engine/Recycling.h"
#include "engine/SceneObject.h"

namespace engine {

// A box in any position: its centre, and the vectors from there to the centres of three of its sides.
struct Box {
  Vector3 center, toSide[3];
};
// The part of its `way` after which `moving` touches `other`; none when it never does.
std::optional<float> Meets(const Box& moving, Vector3 way, const Box& other);

class Collider : public Component {
 public:
  // A trigger reports bodies (colliders that are no triggers) to the components of both objects.
  bool isTrigger = false;

  virtual Box WorldBox() const = 0;
  Bounds WorldBounds() const;

  // The enabled colliders on these layers that the ray meets within `length`, the nearest first.
  static std::vector<Collider*> Along(const Ray& ray, float length, uint32_t layers = ~0u);

  void OnEnable() override;
  void OnDisable() override;
  // The frame's physics step.
  static void StepAll();

 private:
  void Place();
  bool Touches(const Collider& body) const;

  Box box_;       // at this step
  Vector3 way_;   // since the previous step
  Bounds swept_;  // encloses the box all along its way
  bool placed_ = false;
  std::vector<Ref<Collider>, Recycler<Ref<Collider>>> inside_;  // bodies inside this trigger
};

class BoxCollider : public Collider {
 public:
  Vector3 center, size{1, 1, 1};
  Box WorldBox() const override;
};

void DescribeColliders();

}  // namespace engine
