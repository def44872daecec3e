// Flies over the course before the start, and then hands the picture to the camera behind the kart.
#pragma once

#include "camera/RzCameraPath.h"

class ArtSceneCameraSuper : public engine::Component {
 public:
  int curIndex = 0;  // which of the paths below "Path_c"

  // Called at the end of the path.
  void OnCameraEnd();
  void Awake() override;
  void Start() override;

 private:
  std::vector<engine::Ref<RzCameraPath>> paths_;
};
