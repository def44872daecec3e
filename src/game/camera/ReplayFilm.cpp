#include "camera/ReplayFilm.h"

#include "camera/CameraManager.h"
#include "engine/SceneLoading.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

namespace {

struct Shot {
  float seconds;
  bool isFromFront;
  float turn;  // degrees beside the kart's nose
};
constexpr Shot kShots[] = {{6, false, 0}, {5, true, 24}, {6, false, 0}, {4, true, -100}, {6, false, 0}, {4, true, 112}};
constexpr float kUprightTurn = 24;

}  // namespace

void ReplayFilm::Start() {
  if (Race().inGameType != RzInGameType::IGT_Replay) return SetEnabled(false);
  if (auto* rig = GetComponent<CameraManager>()) finishTurn_ = rig->CameraFinishLookBackRot;
  if (SceneObject* film = scenes::FindObject("Film"))
    for (Camera* camera : film->GetComponentsInChildren<Camera>(true)) besideRoad_.emplace_back(camera);
}

void ReplayFilm::Update() {
  auto* rig = GetComponent<CameraManager>();
  if (!rig || !rig->owner) return;
  if (Race().isMainRoleFinished || Race().inGameState == RzInGameState::IGS_Finished) {
    rig->RestoreCamera();
    rig->CameraFinishLookBackRot = finishTurn_;
    rig->FinishLookBack(true);
    return SetEnabled(false);
  }
  if (IsFilmedFromRoad(*rig)) return;
  left_ -= Time::deltaTime;
  if (left_ > 0) return;
  const Shot& shot = kShots[shot_++ % std::size(kShots)];
  left_ = shot.seconds;
  // From the side, a kart is longer than an upright picture is wide.
  rig->CameraFinishLookBackRot = Screen::IsUpright() ? kUprightTurn : shot.turn;
  rig->FinishLookBack(shot.isFromFront);
}

// A camera beside the road takes over when the kart comes near, and gives back when it has gone as far, or when it
// passes so close that a hat would fill the picture. It keeps the kart about as large in the picture.
bool ReplayFilm::IsFilmedFromRoad(CameraManager& rig) {
  constexpr float kNear = 42, kTooNear = 3.8f, kPicture = 5.5f;  // metres
  constexpr float kLowest = -3, kHighest = 7;  // metres above the kart: others stand beside a road above or below
  constexpr float kWidest = 64;                // degrees
  const Transform& kart = rig.owner->GetTransform();
  auto way = [&](const Camera& camera) { return camera.GetTransform().Position() - kart.Position(); };
  // On a short cut the kart misses one. Others that are near belong to another part of the lap.
  for (size_t i = 0; !filming_ && i < std::min<size_t>(besideRoad_.size(), 2); ++i) {
    const size_t which = (next_ + i) % besideRoad_.size();
    const Vector3 ahead = way(*besideRoad_[which]);
    const bool isOnThisRoad = ahead.y > kLowest && ahead.y < kHighest;
    if (isOnThisRoad && ahead.Length() < kNear && Dot(ahead, kart.Forward()) > 0)
      filming_ = besideRoad_[which], next_ = which + 1;
  }
  if (!filming_) return false;
  const float away = way(*filming_).Length();
  if (away > kNear + 1 || away < kTooNear) {
    filming_ = nullptr;
    rig.RestoreCamera();
    left_ = 0;
    return false;
  }
  rig.ChangeToCamera(filming_);
  const float high = kPicture / std::min(filming_->Aspect(), 1.0f);
  filming_->fieldOfView = std::min(2 * std::atan(high / 2 / away) * kRadToDeg, kWidest);
  return true;
}

static const Description replayFilmType([] { Describe<ReplayFilm>("ReplayFilm", "Component"); });
