// Another place, another scale, or both for a rectangle of the interface on screens that are higher than wide.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class UprightPlace : public engine::Component {
 public:
  // Lower and upper anchor, pivot, position and size delta.
  std::vector<engine::Vector2> wide, upright;
  float wideScale = 1, uprightScale = 1;

  void OnEnable() override { Follow(); }
  void Update() override { Follow(); }

 private:
  void Follow();
  bool isUpright_ = false;
};
