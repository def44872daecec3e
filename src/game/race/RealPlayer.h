// The starting grid, and the nodes that follow the local kart and a ghost.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class AnimatorManager;
class CameraManager;

class RealPlayer : public engine::Component {
 public:
  engine::Ref<engine::Transform> RealTransform, CameraHook, GhostPlayer;
  engine::Ref<CameraManager> CarCamera;
  engine::Ref<AnimatorManager> animMgr;                    // on the HUD's object
  std::vector<engine::Ref<engine::Transform>> allPlayers;  // in the order of the grid

  // Hands all this to the race.
  void InitWorldData();
};
