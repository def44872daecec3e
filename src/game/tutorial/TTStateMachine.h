#pragma once

#include "engine/SceneObject.h"

// The lessons of a course. There are none yet, so none is ever switched on.
class TTStateMachine : public engine::Component {
 public:
  bool enableTutourial = false;
  int tutourialId = 0;
  void StartTutourial() {}
};
