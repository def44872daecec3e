// The showroom's turntable. It follows a drag, coasts after it, and otherwise turns slowly by itself.
#pragma once

#include "engine/SceneObject.h"

enum class Space { World, Self };
struct Vector3andSpace {
  engine::Vector3 value;
  Space space = Space::Self;
};

class AutoMoveAndRotate : public engine::Component {
 public:
  Vector3andSpace moveUnitsPerSecond;      // only `space` is used, for the rotation
  Vector3andSpace rotateDegreesPerSecond;  // by itself
  bool ignoreTimescale = false;

  // `dx` is in pixels since the last event of the drag.
  void HandleDrag(float dx);
  void EnterAutoRotate() { Pose({0, -30, 0}); }
  void EnterStopRotate() { Pose({}); }
  void Update() override;

 private:
  void Pose(engine::Vector3 speed);
  void Turn(engine::Vector3 degrees);

  bool inDrag = false;
  float dragSpeed = 0;  // degrees per second
  float dragDelay = 0;  // seconds until the drag counts as ended
  float rotScale = 0;   // share of the speed while coasting, from 1 to 0
};
