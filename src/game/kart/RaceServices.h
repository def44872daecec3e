// Components that serve all karts of a race scene. They do nothing yet: karts are not batched, and have plain shadows.
#pragma once

#include "engine/SceneObject.h"

class BatchManager : public engine::Component {
 public:
  void BatchInEditor(int playerIdx, engine::SceneObject& kart) {}
  // True when a batch has begun. The scene module is told when it is done.
  bool OnMakeOneBatch(int idx, engine::Transform& kart, int playerIdx) { return false; }
  void UnloadOriginalResource() {}
};

class ShadowManager : public engine::Component {
 public:
  void StartJobs() {}
  void Reset() {}
};
