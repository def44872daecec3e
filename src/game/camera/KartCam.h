// A camera that follows a kart in scenes without a race.
#pragma once

#include "engine/SceneObject.h"

class KartCam : public engine::Component {
 public:
  engine::Ref<engine::Transform> target;
  engine::Ref<engine::Transform> parentRigidbody;  // the faster it moves, the farther the camera stays behind
  float distance = 20, height = 5, heightDamping = 2, lookAtHeight = 0;
  float rotationSnapTime = 0.3f, distanceSnapTime = 0, distanceMultiplier = 0;

  void Start() override;
  void LateUpdate() override;

 private:
  float Speed();
  float usedDistance = 0, yVelocity = 0, zVelocity = 0;
  engine::Vector3 lastPlace_;
};
