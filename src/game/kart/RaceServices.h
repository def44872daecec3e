// What serves all karts of a race scene. It does nothing yet: karts have plain shadows.
#pragma once

#include "engine/SceneObject.h"

class ShadowManager : public engine::Component {
 public:
  void StartJobs() {}
  void Reset() {}
};
