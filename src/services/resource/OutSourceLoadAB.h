#pragma once

#include "engine/Routine.h"
#include "engine/SceneObject.h"

// Brings the art root of one packaged art scene into the scene it lies in.
class OutSourceLoadAB : public engine::Component {
 public:
  void Start() override { StartRoutine(Load()); }

 private:
  engine::Routine Load();
};
