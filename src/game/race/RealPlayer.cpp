#include "race/RealPlayer.h"

#include "camera/CameraManager.h"
#include "kart/RaceDisplay.h"
#include "race/RzVWorld.h"

using namespace engine;

void RealPlayer::InitWorldData() {
  if (!hud)
    if (SceneObject* found = scenes::FindObject("HUD")) hud = found->GetComponent<RaceDisplay>();
  RzVWorld& race = RzVWorld::Instance();
  race.MainPlayerRealTransform = RealTransform;
  race.allStartTransforms = allPlayers;
  race.CameraHook = CameraHook;
  race.CarCamera = CarCamera;
  race.InGameUIManager = hud;
  race.GhostPlayer = GhostPlayer;
}

static void DescribeRealPlayer() {
  Describe<RealPlayer>("RealPlayer", "Component")
      .Field("RealTransform", &RealPlayer::RealTransform)
      .Field("CameraHook", &RealPlayer::CameraHook)
      .Field("GhostPlayer", &RealPlayer::GhostPlayer)
      .Field("allPlayers", &RealPlayer::allPlayers);
}
static const Description kRealPlayerTypes(&DescribeRealPlayer);
