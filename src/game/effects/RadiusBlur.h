// Blurs a camera's picture towards its edges. Nothing draws it yet.
#pragma once

#include "engine/SceneObject.h"

class RadiusBlur : public engine::Component {
 public:
  float blurAmount = 0;
};
