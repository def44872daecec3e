#include "camera/ArtSceneCameraSuper.h"

#include "camera/CameraManager.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"

using namespace engine;

void ArtSceneCameraSuper::Awake() { ShownRace().artSceneCamera = this; }

void ArtSceneCameraSuper::Start() {
  SceneObject* all = scenes::FindObject("Path_c");
  if (!all) return;
  for (Transform* child : all->GetTransform().Children()) {
    auto* path = child->GetComponent<RzCameraPath>();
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
  if (curIndex != 0 || !Owner().ActiveInHierarchy() || !ShownRace().main_player) return;
  CameraManager* rig = ShownRace().CarCamera;
  if (rig) rig->Owner().SetActive(true);
  Owner().SetActive(false);
  if (!rig) return;
  rig->UpdateFollowTarget_First();
  rig->DoStartPath();
}

static void DescribeIntro() {
  Describe<ArtSceneCameraSuper>("ArtSceneCameraSuper", "Component").Field("curIndex", &ArtSceneCameraSuper::curIndex);
}
static const Description kIntroTypes(&DescribeIntro);
