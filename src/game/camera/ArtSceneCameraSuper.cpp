/*
 * Plays one of the camera paths below "Path_c" and switches between the course camera and the car
 * camera. Awake registers the component with the shown race, Start collects and plays the path,
 * and its end leads through OnCameraEnd to EnableArtSceneCamera_StartPath. The switches accept a
 * missing camera.
 */
#include "camera/ArtSceneCameraSuper.h"

#include "camera/CameraManager.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "scripting/LuaValue.h"

using namespace engine;

void ArtSceneCameraSuper::Awake() { ShownRace().artSceneCamera = this; }

void ArtSceneCameraSuper::Start() {
  SceneObject* all = scenes::FindObject("Path_c");
  if (!all) return;
  for (Transform* child : all->GetTransform().Children()) {
    auto* path = child->GetComponent<RzCameraPath>();
    // A child without a path is kept as an empty entry, so that curIndex counts the children.
    paths_.emplace_back(path);
    if (path) path->UpdateTimeInSeconds(path->playOnAwakeTime);
  }
  auto index = static_cast<size_t>(curIndex);
  if (index < paths_.size() && paths_[index])
    paths_[index]->PlayPathByIdx_CSharp(0, 1, [camera = Ref<ArtSceneCameraSuper>(this)] {
      if (camera) camera->OnCameraEnd();
    });
}

void ArtSceneCameraSuper::OnCameraEnd() {
  RzRaceShown& race = ShownRace();
  // Only the end of path 0 hands over, and only while this object is active and there is a main
  // player.
  if (curIndex == 0 && Owner().ActiveInHierarchy() && race.main_player) race.EnableArtSceneCamera_StartPath();
}

// ---- from this camera to the one behind the kart, and back ----

static void Show(Component* camera, bool on) {
  if (camera) camera->Owner().SetActive(on);
}

void RzRaceShown::EnableArtSceneCamera() {
  Show(CarCamera, false);
  Show(artSceneCamera, true);
}

void RzRaceShown::EnableCarCamera() {
  // A race through the device's camera has its own view: the race camera stays off.
  if (CarCamera && !LuaSystem::LuaValue::Get<bool>("ARControl.isArRace")) {
    Show(CarCamera, true);
    CarCamera->UpdateFollowTarget_First();
  }
  Show(artSceneCamera, false);
}

void RzRaceShown::EnableArtSceneCamera_StartPath() {
  Show(CarCamera, true);
  Show(artSceneCamera, false);
  if (!CarCamera) return;
  CarCamera->UpdateFollowTarget_First();
  CarCamera->DoStartPath();
}

static void DescribeIntro() {
  Describe<ArtSceneCameraSuper>("ArtSceneCameraSuper", "Component").Field("curIndex", &ArtSceneCameraSuper::curIndex);
}
static const Description kIntroTypes(&DescribeIntro);
