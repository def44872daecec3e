#pragma once

#include "engine/Camera.h"

// On the scenery of a course: the light that falls on karts from all sides.
class RzArtTrack : public engine::Component {
 public:
  engine::Color SceneKartLight;

  void Update() override;
};
