/*
 * Hands the grid's references to the race's shared world, and describes the component's fields by
 * name.
 */
#include "race/RealPlayer.h"

#include "kart/RaceDisplay.h"
#include "race/RzVWorld.h"
#include "ui/SmallWidgets.h"

using namespace engine;

// Copies what is set at this moment, so later changes to these fields do not reach the race.
// Without an animator, the object named HUD is asked for one.
void RealPlayer::InitWorldData() {
  if (!animMgr)
    if (SceneObject* hud = scenes::FindObject("HUD")) animMgr = hud->GetComponent<AnimatorManager>();
  RzVWorld& race = RzVWorld::Instance();
  race.MainPlayerRealTransform = RealTransform;
  race.MainPlayeranimMgr = animMgr;
  race.allStartTransforms = allPlayers;
  race.CameraHook = CameraHook;
  race.CarCamera = CarCamera;
  if (animMgr) race.InGameUIManager = animMgr->GetComponent<RaceDisplay>();
  race.GhostPlayer = GhostPlayer;
}

// CarCamera and animMgr are not listed; PlaceGrid assigns them in code.
static void DescribeRealPlayer() {
  Describe<RealPlayer>("RealPlayer", "Component")
      .Field("RealTransform", &RealPlayer::RealTransform)
      .Field("CameraHook", &RealPlayer::CameraHook)
      .Field("GhostPlayer", &RealPlayer::GhostPlayer)
      .Field("allPlayers", &RealPlayer::allPlayers);
}
static const Description kRealPlayerTypes(&DescribeRealPlayer);
