/*
 * Sets up the root object for tracks and answers a request for a race scene with SceneFailed.
 */
#include "scene/SceneControl.h"

void SceneControl::OnAppInit() {
  isLoading_ = false;
  finishIndex_ = -1;
  // A repeated call resets the state above but keeps the existing root.
  if (trackRoot_) return;
  trackRoot_ = engine::SceneObject::Create("TrackRoot");
  engine::Persist(*trackRoot_);
}

void SceneControl::OnEnterScene() { SceneFailed.Raise("race scenes cannot be built yet"); }
