#include "scene/SceneControl.h"

void SceneControl::OnAppInit() {
  isLoading_ = false;
  finishIndex_ = -1;
  if (trackRoot_) return;
  trackRoot_ = engine::SceneObject::Create("TrackRoot");
  engine::Persist(*trackRoot_);
}
