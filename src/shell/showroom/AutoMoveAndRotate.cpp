/*
 * Turns an object by drag, by coasting or by itself, and Update picks one of the three in that
 * order. HandleDrag starts a drag that lasts until half a second passes without another event;
 * rotScale then falls from 1 to 0 while the last speed fades, and after that
 * rotateDegreesPerSecond takes over.
 */
#include "showroom/AutoMoveAndRotate.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;

void AutoMoveAndRotate::HandleDrag(float dx) {
  inDrag = true;
  // Ten pixels to the right give -60 degrees per second.
  dragSpeed = -6 * dx;
  dragDelay = 0.5f;
  rotScale = 1;
}

void AutoMoveAndRotate::Pose(Vector3 speed) {
  rotateDegreesPerSecond.value = speed;
  // Puts the object back to a fixed tilt, dropping whatever turn it had reached.
  GetTransform().SetLocalRotation(Quaternion::Euler({0, 0, -135}));
}

// Multiplying on the right turns about the object's own axes, on the left about those of the
// world.
void AutoMoveAndRotate::Turn(Vector3 degrees) {
  Quaternion turn = Quaternion::Euler(degrees), now = GetTransform().LocalRotation();
  if (moveUnitsPerSecond.space == Space::Self)
    GetTransform().SetLocalRotation(now * turn);
  else
    GetTransform().SetRotation(turn * GetTransform().Rotation());
}

void AutoMoveAndRotate::Update() {
  float seconds = ignoreTimescale ? Time::unscaledDeltaTime : Time::deltaTime;
  if (inDrag) {
    Turn({0, dragSpeed * seconds, 0});
    dragDelay = std::max(dragDelay - seconds, 0.0f);
    inDrag = dragDelay > 0;
    rotScale = 1;
  } else if (rotScale > 0) {
    rotScale = std::max(rotScale - Time::deltaTime, 0.0f);
    // With half a second of coasting left, a speed of -60 has dropped to -30.
    if (rotScale > 0) Turn({0, dragSpeed * seconds * rotScale, 0});
  } else {
    Turn(rotateDegreesPerSecond.value * seconds);
  }
}

static const Description kAutoMoveAndRotateTypes([] {
  using A = AutoMoveAndRotate;
  DescribeEnum("Space").Constant("World", Space::World).Constant("Self", Space::Self);
  Describe<Vector3andSpace>("Vector3andSpace")
      .Field("value", &Vector3andSpace::value)
      .Field("space", &Vector3andSpace::space);
  Describe<A>("AutoMoveAndRotate", "Component")
      .Field("moveUnitsPerSecond", &A::moveUnitsPerSecond)
      .Field("rotateDegreesPerSecond", &A::rotateDegreesPerSecond)
      .Field("ignoreTimescale", &A::ignoreTimescale)
      .Operation("HandleDrag", &A::HandleDrag)
      .Operation("EnterAutoRotate", &A::EnterAutoRotate)
      .Operation("EnterStopRotate", &A::EnterStopRotate);
});
