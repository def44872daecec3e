/*
 * Swings an antenna by two damped springs, one for each horizontal axis of its root. In each
 * physics step FixedUpdate turns the kart's change of speed into a push, Step moves the angles,
 * and Place tilts rod and head by them. Parts may be exchanged at any time, as the angles are kept
 * apart from them.
 */
#include "kart/SpringRod.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/Types.h"
#include "kart/Rondel.h"
#include "resource/InGameResManager.h"

using namespace engine;

void SpringRod::CreateArt(const std::string& headPath, const std::string& rodPath) {
  auto load = [](const std::string& path) { return path.empty() ? nullptr : InGameResManager::LoadPrefab(path); };
  CreateArt(load(headPath), load(rodPath));
}

void SpringRod::CreateArt(SceneObject* head, SceneObject* rod) {
  auto copy = [this](SceneObject* source, const Ref<SceneObject>& present) -> SceneObject* {
    if (!source) return nullptr;
    Destroy(present);
    return Instantiate(*source, &GetTransform());
  };
  CreateArtNoneCopy(copy(head, childObj), copy(rod, rodObj));
}

void SpringRod::CreateArtNoneCopy(SceneObject* head, SceneObject* rod) {
  if (head) childObj = head;
  if (rod) rodObj = rod;
  for (SceneObject* part : {head, rod}) {
    if (!part) continue;
    part->GetTransform().SetParent(&GetTransform(), false);
    part->GetTransform().SetLocalScale(kOne);
  }
  // New parts take on the present tilt at once and do not wait for the next physics step.
  Place();
}

void SpringRod::Setkart(Rondel* kart) { kart_ = kart; }

void SpringRod::SetStartOffset() {
  // The flag stays set, so if the engine calls Start after this, the rod is tilted again and not
  // put upright.
  startOffset_ = true;
  Start();
}

void SpringRod::Start() {
  swingX_ = {};
  swingZ_ = {startOffset_ ? 30.0f : 0.0f, 0};
  Place();
}

// A steady push of 1 holds the rod at half of maxAngle, where both terms cancel out. From rest,
// with angle and spring at 10, a damp of 0.2 and steps of 0.02 s, the speed becomes 50 * 0.8 = 40
// and the angle 0.8 degrees.
void SpringRod::Swing::Step(float push, const SpringRod& rod) {
  speed += push * rod.maxAngle * 0.5f * rod.spring;
  speed -= theta * rod.spring;
  speed *= std::clamp(1 - rod.damp, 0.0f, 1.0f);
  theta += speed * Time::fixedDeltaTime;
}

void SpringRod::FixedUpdate() {
  if (!childObj && !rodObj) return;
  Vector3 speed = kart_ ? kart_->real_speed_vec : Vector3();
  // The change is turned into the root's own axes, so that braking tips the rod the same way
  // whichever way the kart is heading.
  Vector3 change = GetTransform().Rotation().Inverse() * (speed - prevSpeed_);
  prevSpeed_ = speed;
  // A change of 0.5 in one step already gives the full push; a loss of 0.2 along z gives 0.4.
  swingX_.Step(std::clamp(-2 * change.z, -1.0f, 1.0f), *this);
  swingZ_.Step(std::clamp(-2 * change.x, -1.0f, 1.0f), *this);
  Place();
}

void SpringRod::Place() {
  Quaternion tilt = Quaternion::Euler({swingX_.theta, 0, -swingZ_.theta});
  // A segment count of zero or less is taken as one, which avoids a division by zero.
  float length = rodLength / static_cast<float>(std::max(numSegment, 1));
  if (childObj) {
    // Head and rod share one tilt about the root, so the head stays on the line of the rod.
    childObj->GetTransform().SetLocalPosition(tilt * Vector3{0, length, 0});
    childObj->GetTransform().SetLocalRotation(tilt);
  }
  if (rodObj) {
    rodObj->GetTransform().SetLocalPosition({});
    rodObj->GetTransform().SetLocalRotation(tilt);
  }
}

static void DescribeSpringRod() {
  using S = SpringRod;
  Describe<S>("SpringRod", "Component")
      .Field("childObj", &S::childObj)
      .Field("rodObj", &S::rodObj)
      .Field("rodLength", &S::rodLength)
      .Field("maxAngle", &S::maxAngle)
      .Field("spring", &S::spring)
      .Field("damp", &S::damp)
      .Field("numSegment", &S::numSegment)
      .Operation("SetStartOffset", &S::SetStartOffset);
}
static const Description springRodType(&DescribeSpringRod);
