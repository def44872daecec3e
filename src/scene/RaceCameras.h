// The cameras of a race. They don't move yet.
#pragma once

#include "engine/Camera.h"

class Rondel;

// Follows the local kart.
class CameraManager : public engine::Component {
 public:
  engine::Ref<Rondel> owner;
  engine::Ref<engine::Transform> followTarget;

  // At once where it would come to.
  void UpdateFollowTarget_First() {}
  void DoStartPath() {}
};

// Flies over the course before the start.
class ArtSceneCameraSuper : public engine::Component {};
