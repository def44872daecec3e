// What a race scene may hold for all its karts. There is neither batching nor shadows yet.
#pragma once

#include "engine/SceneObject.h"

class BatchManager : public engine::Component {
 public:
  void BatchInEditor(int playerIdx, engine::SceneObject& kart) {}
  // Whether it has begun, and will tell the scene module when it is done.
  bool OnMakeOneBatch(int idx, engine::Transform& kart, int playerIdx) { return false; }
  void UnloadOriginalResource() {}
};

class ShadowManager : public engine::Component {
 public:
  void StartJobs() {}
  void Reset() {}
};
