// The starting grid, and the nodes that follow the local kart and a ghost.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class CameraManager;
class RaceDisplay;

class RealPlayer : public engine::Component {
 public:
  engine::Ref<engine::Transform> RealTransform, CameraHook, GhostPlayer;
  engine::Ref<CameraManager> CarCamera;
  engine::Ref<RaceDisplay> hud;
  std::vector<engine::Ref<engine::Transform>> allPlayers;  // in the order of the grid

  // Hands all this to the race.
  void InitWorldData();
};
