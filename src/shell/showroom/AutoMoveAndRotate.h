// The showroom's turntable: follows a drag, coasts after it, and turns by itself otherwise.
#pragma once

#include "engine/SceneObject.h"

enum class Space { World, Self };
struct Vector3andSpace {
  engine::Vector3 value;
  Space space = Space::Self;
};

class AutoMoveAndRotate : public engine::Component {
 public:
  Vector3andSpace moveUnitsPerSecond;      // only its space counts: the one in which it turns
  Vector3andSpace rotateDegreesPerSecond;  // by itself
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
