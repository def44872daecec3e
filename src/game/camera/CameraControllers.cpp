/*
 * Chooses where the race camera should stand for each state of the kart. Each checkState asks the
 * CameraManager whether its state applies, passes the answer through Accept, and on success lets
 * Write put the target values into the manager. The nitro controller also keeps a timer, started
 * in checkState and run down in Update, for a second set of values.
 */
#include "camera/CameraControllers.h"

#include "engine/Time.h"
#include "kart/Rondel.h"

using namespace engine;

void BaseCameraController::Start() {
  if (auto* rig = GetComponent<CameraManager>()) cameraManager = rig;
}

// Needs a cameraManager, so callers test it first. The result is always true, which lets
// checkState end in "&& Write".
bool BaseCameraController::Write(const CameraStand& stand) {
  CameraManager& rig = *cameraManager;
  Transform* target = rig.followTarget;
  rig.destX = stand.rotationX + rig.m_camRotModify;
  rig.destY = stand.rotationY;
  // The roll follows the target's localX direction; without a target the camera stays level.
  rig.destZ = target ? rig.GetCameraAng(target->LocalToWorld().Direction(localX)) : 0;
  rig.smoothTime = stand.smoothTime;
  rig.destDistance = stand.distance;
  rig.destHeight = stand.height;
  constexpr float kFull = 100;  // km/h
  // The view widens with speed: a fov of 60 and a fastFov of 10 give 65 at 50 km/h, and 70 from
  // 100 km/h on. Without an owner the plain fov holds.
  rig.destfov = stand.fov + (rig.owner ? stand.fastFov * Clamp01(rig.owner->cur_speed_kmh / kFull) : 0);
  return true;
}

bool SpecialCameraController::checkState() {
  return Accept(cameraManager && cameraManager->OwnerIsInSpecialArea()) && Write(*this);
}
bool PoliceCameraController::checkState() {
  return Accept(cameraManager && cameraManager->OwnerIsPolice()) && Write(*this);
}
bool DriftCarmerController::checkState() {
  return Accept(cameraManager && cameraManager->OwnerIsDift()) && Write(*this);
}
bool NormalCameraController::checkState() {
  return Accept(cameraManager && cameraManager->OwnerIsNormal()) && Write(*this);
}

// The first picture of a race already shows the kart from its usual place: the camera does not have to travel there.
void NormalCameraController::Start() {
  BaseCameraController::Start();
  if (!cameraManager) return;
  // The target values have to be in the manager before init is called.
  Write(*this);
  cameraManager->init();
}

bool No2CarmeraController::checkState() {
  if (!Accept(cameraManager && cameraManager->OwnerIsNitro())) return false;
  int starts = cameraManager->owner->nitroStartCount;
  // A higher count means a new nitro has started since the last look, so the timer begins again
  // even if the former one is still running.
  if (lastNitroStartCount_ < starts) {
    lastNitroStartCount_ = starts;
    nitroTriggerTimer_ = TimeS2;
  }
  if (nitroTriggerTimer_ <= 0) return Write(*this);
  // The values follow the order of CameraStand's fields. fastFov has no second version and is
  // shared by both sets.
  return Write({rotationXS2, rotationYS2, distanceS2, heightS2, fovS2, smoothTimeS2, fastFov});
}

// Stops at 0, from where checkState uses the ordinary values again.
void No2CarmeraController::Update() { nitroTriggerTimer_ = std::max(0.0f, nitroTriggerTimer_ - Time::deltaTime); }

static void DescribeControllers() {
  // Makes a base's field one of the controller, so that its offset counts from there.
  auto own = [](float CameraStand::*member) -> float BaseCameraController::* { return member; };
  Describe<BaseCameraController>("BaseCameraController", "Component")
      .Field("priority", &BaseCameraController::priority)
      .Field("distance", own(&CameraStand::distance))
      .Field("height", own(&CameraStand::height))
      .Field("smoothTime", own(&CameraStand::smoothTime))
      .Field("fov", own(&CameraStand::fov))
      .Field("fastFov", own(&CameraStand::fastFov))
      .Field("rotationX", own(&CameraStand::rotationX))
      .Field("rotationY", own(&CameraStand::rotationY))
      .Field("localX", &BaseCameraController::localX);
  Describe<SpecialCameraController>("SpecialCameraController", "BaseCameraController");
  Describe<PoliceCameraController>("PoliceCameraController", "BaseCameraController");
  Describe<DriftCarmerController>("DriftCarmerController", "BaseCameraController");
  Describe<NormalCameraController>("NormalCameraController", "BaseCameraController");
  Describe<No2CarmeraController>("No2CarmeraController", "BaseCameraController")
      .Field("TimeS2", &No2CarmeraController::TimeS2)
      .Field("distanceS2", &No2CarmeraController::distanceS2)
      .Field("heightS2", &No2CarmeraController::heightS2)
      .Field("smoothTimeS2", &No2CarmeraController::smoothTimeS2)
      .Field("fovS2", &No2CarmeraController::fovS2)
      .Field("rotationXS2", &No2CarmeraController::rotationXS2)
      .Field("rotationYS2", &No2CarmeraController::rotationYS2);
}
static const Description kControllerTypes(&DescribeControllers);
