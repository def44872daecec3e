/*
 * Keeps a camera behind its target: after the updates of each frame it smooths heading and
 * distance, draws the height along, and then looks at the target.
 */
#include "camera/KartCam.h"

#include <limits>

#include "engine/Time.h"

using namespace engine;

void KartCam::Start() {
  if (parentRigidbody) lastPlace_ = parentRigidbody->Position();
}

float KartCam::Speed() {
  if (!parentRigidbody || Time::deltaTime <= 0) return 0;
  Vector3 place = parentRigidbody->Position();
  // The exchange stores the new place and hands back the old one, so a second call in the same
  // frame would measure no way at all.
  return Distance(std::exchange(lastPlace_, place), place) / Time::deltaTime;
}

void KartCam::LateUpdate() {
  if (!target) return;
  constexpr float kAnySpeed = std::numeric_limits<float>::infinity();
  Vector3 at = target->Position(), own = GetTransform().Position();
  // Aims along the shorter way, past 360 if need be: from 350 to 10 degrees `wanted` is 370.
  float yaw = GetTransform().EulerAngles().y, wanted = yaw + DeltaAngle(yaw, target->EulerAngles().y);
  yaw = SmoothDamp(yaw, wanted, yVelocity, rotationSnapTime, kAnySpeed, Time::deltaTime);
  usedDistance = SmoothDamp(usedDistance, distance + Speed() * distanceMultiplier, zVelocity, distanceSnapTime,
                            kAnySpeed, Time::deltaTime);
  // Closes a share of the gap in height: a damping of 2 and 0.02 seconds make 4 percent.
  at.y = Lerp(own.y, at.y + height, heightDamping * Time::deltaTime);
  GetTransform().SetPosition(at + Quaternion::Euler(0, yaw, 0) * Vector3{0, 0, -usedDistance});
  GetTransform().LookAt(target->Position() + Vector3{0, lookAtHeight, 0});
}

static void DescribeKartCam() {
  Describe<KartCam>("KartCam", "Component")
      .Field("target", &KartCam::target)
      .Field("parentRigidbody", &KartCam::parentRigidbody)
      .Field("distance", &KartCam::distance)
      .Field("height", &KartCam::height)
      .Field("heightDamping", &KartCam::heightDamping)
      .Field("lookAtHeight", &KartCam::lookAtHeight)
      .Field("rotationSnapTime", &KartCam::rotationSnapTime)
      .Field("distanceSnapTime", &KartCam::distanceSnapTime)
      .Field("distanceMultiplier", &KartCam::distanceMultiplier);
}
static const Description kartCamType(&DescribeKartCam);
