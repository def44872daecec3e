// Makes a film of a replay. Where the course has a camera beside the road (children of its object "Film"), that one
// follows the kart as it passes; in between, the view on the kart changes every few seconds.
#pragma once

#include <vector>

#include "engine/Camera.h"

class CameraManager;

class ReplayFilm : public engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  bool IsFilmedFromRoad(CameraManager& rig);

  std::vector<engine::Ref<engine::Camera>> besideRoad_;  // as karts come to them
  size_t next_ = 0;
  engine::Ref<engine::Camera> filming_;  // one of them
  size_t shot_ = 0;
  float left_ = 0, finishTurn_ = 0;  // seconds until the next shot; degrees from which the finish is shown
};
