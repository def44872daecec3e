// The showroom's turntable: follows a drag, coasts after it, and turns by itself otherwise.
#pragma once

#include "engine/SceneObject.h"

enum class Space { World, Self };

class AutoMoveAndRotate : public engine::Component {
 public:
  Space space = Space::Self;               // in which it turns
  engine::Vector3 rotateDegreesPerSecond;  // by itself
  bool ignoreTimescale = false;

  // Pixels since the drag's last event.
  void HandleDrag(float dx);
  void EnterAutoRotate() { Pose({0, -30, 0}); }
  void EnterStopRotate() { Pose({}); }
  void Update() override;

 private:
  void Pose(engine::Vector3 speed);
  void Turn(engine::Vector3 degrees);

  bool inDrag = false;
  float dragSpeed = 0;  // degrees per second
  float dragDelay = 0;  // seconds until the drag counts as released
  float rotScale = 0;   // coasting, from 1 to 0
};
