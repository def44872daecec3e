// Moves an object by forces. Nothing stops it on its way, so what stands or drives is kinematic.
#pragma once

#include "engine/SceneObject.h"

namespace engine {

class Rigidbody : public Component {
 public:
  bool isKinematic = false;  // only its transform moves it
  bool useGravity = true;
  float mass = 1;
  Vector3 velocity, angularVelocity;  // metres and radians a second

  // Both act for one physics step, and not on a kinematic body.
  void AddForce(Vector3 force, bool inOwnSpace);
  void AddTorque(Vector3 torque, bool inOwnSpace);
  void FixedUpdate() override;
};

void DescribeBodies();

}  // namespace engine
