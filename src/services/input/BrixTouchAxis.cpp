/*
 * Turns a raw input value into an axis value and a speed, and applies them to a target in the
 * scene. UpdateAxis only computes, so its caller runs DoDirectAction afterwards, while
 * UpdateButton does both. InitAxis belongs before them, as it stores the angle to which
 * stabilisation returns. The mover and the body come from the target's object and are fetched
 * again when a new target is set. DoGravity runs apart from the input and carries out the jumps
 * that DoDirectAction begins.
 */
#include "input/BrixTouchAxis.h"

#include "engine/Console.h"
#include "engine/Time.h"

using namespace engine;

// 0 to 360 degrees as -180 to 180.
static float Signed(float degrees) { return degrees >= 180 ? degrees - 360 : degrees; }

static float& Part(Vector3& vector, BrixTouchAxis::AxisInfluenced axis) {
  return axis == BrixTouchAxis::X ? vector.x : axis == BrixTouchAxis::Y ? vector.y : vector.z;
}

void BrixTouchAxis::SetDirectTransform(Transform* target) {
  directTransform = target;
  directCharacterController = target ? target->Owner().GetComponent<CharacterMover>() : nullptr;
  if (target) directRigidBody = target->Owner().GetComponent<Rigidbody>();
}

// Goes through the setter so that the mover and the body are those of the new target too.
void BrixTouchAxis::Repoint() { SetDirectTransform(static_cast<Transform*>(Cloning::Counterpart(directTransform))); }

void BrixTouchAxis::InitAxis() {
  if (autoLinkTagPlayer) FindPlayer();
  startAngle = GetAngle();
}

void BrixTouchAxis::FindPlayer() {
  SceneObject* found = scenes::FindByTag(autoTag);
  if (!found) return;
  player = found;
  SetDirectTransform(&found->GetTransform());
}

Vector3 BrixTouchAxis::GetInfluencedAxis() const {
  return axisInfluenced == X ? kRight : axisInfluenced == Y ? kUp : kForward;
}

float BrixTouchAxis::GetAngle() const {
  if (!directTransform) return 0;
  Vector3 angles = directTransform->LocalEulerAngles();
  return Signed(Part(angles, axisInfluenced));
}

void BrixTouchAxis::InitDeadCurve() { curveValue = {{{-1, -1}, {0, 0}, {1, 1}}}; }

void BrixTouchAxis::UpdateAxis(float realValue, bool isOnDrag, ControlType type, bool deltaTime) {
  if (player ? !player->ActiveInHierarchy() : autoLinkTagPlayer) FindPlayer();
  // Tests the value left by the last step, before the new input counts, so stabilisation waits
  // until the axis has come to rest.
  if (isAutoStab && axisValue == 0) DoAutoStabilisation();
  if (invertedAxis) realValue = -realValue;
  if (realValue != 0 && isValueOverTime) {
    // Grows by overTimeStep per second toward the side of the input: with a step of 1, half a
    // second gives 0.5. Without inertia, ComputAxisValue keeps this sum until the input is 0.
    axisValue += overTimeStep * (realValue >= 0 ? 1.0f : -1.0f) * Time::deltaTime;
    axisValue = axisValue >= 0 ? std::min(axisValue, maxOverTimeValue) : std::max(axisValue, -maxOverTimeValue);
  }
  ComputAxisValue(realValue, type, isOnDrag, deltaTime);
}

void BrixTouchAxis::ComputAxisValue(float value, ControlType type, bool isOnDrag, bool deltaTime) {
  if (!enable) {
    axisValue = axisSpeedValue = 0;
    return;
  }
  const bool isJoystick = type == ControlType::Joystick;
  if (isJoystick && valueMethod == Classical) {
    // Cuts off the dead zone and stretches the rest to the full range: with deadValue 0.1, 0.55
    // becomes 0.45 / 0.9 = 0.5, 0.05 becomes 0 and 1 stays 1. The least size of 0.001 avoids 0 /
    // 0, and a dead zone of 1 or more gives 0 without dividing.
    float size = std::max(std::abs(value), 0.001f);
    value = deadValue >= 1 ? 0 : std::max(size - deadValue, 0.0f) / (1 - deadValue) / size * value;
  } else if (isJoystick) {
    value = curveValue.At(value);
  }
  if (isEnertia) {
    // Covers a share of the distance at each call: with inertia 4 and an input of 1, the value
    // goes 0.25, 0.4375 and on. Once the drag is over, the threshold cuts the long fading tail to
    // exactly 0.
    axisValue += inertia > 0 ? (value - axisValue) / inertia : value - axisValue;
    if (std::abs(axisValue) < inertiaThreshold && !isOnDrag) axisValue = 0;
  } else if (value == 0 || !isValueOverTime) {
    axisValue = value;
  }
  axisSpeedValue = axisValue * speed * (deltaTime ? Time::deltaTime : 1);
}

void BrixTouchAxis::UpdateButton() {
  if (player ? !player->ActiveInHierarchy() : autoLinkTagPlayer) FindPlayer();
  if (isValueOverTime)
    axisValue = std::clamp(axisValue + overTimeStep * Time::deltaTime, 0.0f, std::max(maxOverTimeValue, 0.0f));
  else
    axisValue = axisState == Down || axisState == Press ? 1 : 0;
  const bool actsWhileHeld = actionOn == ActionOn::Press;
  // An action that runs while held is measured per second; one that runs only on Down gets the
  // full amount at once.
  axisSpeedValue = axisValue * speed * (actsWhileHeld ? Time::deltaTime : 1);
  if (axisState == (actsWhileHeld ? Press : Down)) DoDirectAction();
}

void BrixTouchAxis::ResetAxis() {
  if (!isEnertia || std::abs(axisValue) < inertiaThreshold) axisValue = axisSpeedValue = 0;
}

void BrixTouchAxis::DoMove(Vector3 way) {
  CharacterMover& mover = *directCharacterController;
  if (!mover.IsGrounded() && isLockinJump) return mover.Move(lastMove * Time::deltaTime);
  mover.Move(way * axisSpeedValue);
  // Kept per second, so that a locked jump stays equally fast when frame times change: 0.3 in a
  // frame of 0.02 s is 15 per second, and a frame of 0.04 s then moves 0.6.
  if (Time::deltaTime > 0) lastMove = way * (axisSpeedValue / Time::deltaTime);
}

void BrixTouchAxis::DoDirectAction() {
  if (!directTransform) return;
  Vector3 way = GetInfluencedAxis();
  Transform& target = *directTransform;
  switch (directAction) {
    case Rotate: target.Rotate(way * axisSpeedValue, true); break;
    case RotateLocal: target.Rotate(way * axisSpeedValue); break;
    case Translate:
    case TranslateLocal: {
      bool inWorld = directAction == Translate;
      if (directCharacterController)
        DoMove(inWorld ? way : target.TransformDirection(way));
      else
        target.Translate(way * axisSpeedValue, inWorld);
      break;
    }
    case Scale: target.SetLocalScale(target.LocalScale() + way * axisSpeedValue); break;
    case Force:
    case RelativeForce:
    case Torque:
    case RelativeTorque: {
      if (!directRigidBody) {
        console::Warning("BrixTouchAxis : " + name + " No rigidbody on gameobject : " + target.Owner().name);
        break;
      }
      bool inOwnSpace = directAction == RelativeForce || directAction == RelativeTorque;
      if (directAction == Force || directAction == RelativeForce)
        directRigidBody->AddForce(way * (axisValue * speed), inOwnSpace);
      else
        directRigidBody->AddTorque(way * (axisValue * speed), inOwnSpace);
      break;
    }
    case Jump:
      // Only sets the rising speed; DoGravity does the moving, and it returns at once while
      // gravity is 0.
      if (!directCharacterController || isJump) break;
      isJump = true;
      currentGravity = speed;
      break;
  }
  if (isClampRotation && directAction == RotateLocal) DoAngleLimitation();
}

void BrixTouchAxis::DoAngleLimitation() {
  if (!directTransform) return;
  Quaternion turn = directTransform->LocalRotation();
  if (turn.w == 0) return;
  // For a turn about one axis, this ratio is the tangent of half the angle. 120 degrees give
  // 1.732, whose arc tangent of 60 is doubled; cut to 90, the angle goes back as tan 45 = 1. A
  // half turn has w = 0 and so no such ratio, hence the return above.
  Vector3 parts{turn.x / turn.w, turn.y / turn.w, turn.z / turn.w};
  float& part = Part(parts, axisInfluenced);
  // The inner minimum keeps the lower limit from exceeding the upper one, which std::clamp
  // requires.
  float angle = std::clamp(std::atan(part) * 2 * kRadToDeg, std::min(-minAngle, maxAngle), maxAngle);
  part = std::tan(angle * kDegToRad / 2);
  directTransform->SetLocalRotation(Quaternion{parts.x, parts.y, parts.z, 1}.Normalized());
}

void BrixTouchAxis::DoGravity() {
  if (!directCharacterController || gravity == 0) return;
  // With speed 10, gravity 20 and frames of 0.02 s, the first step of a jump rises at 9.6 per
  // second, which is 0.192. Outside a jump the fall has the steady speed `gravity`.
  if (isJump) currentGravity -= gravity * Time::deltaTime;
  directCharacterController->Move({0, (isJump ? currentGravity : -gravity) * Time::deltaTime, 0});
  if (!directCharacterController->IsGrounded()) return;
  isJump = false;
  currentGravity = 0;
}

void BrixTouchAxis::DoAutoStabilisation() {
  if (!directTransform) return;
  // The step shrinks with the distance: 30 degrees away, with a speed of 10 and 0.02 s, it is 0.06
  // degrees.
  float angle = GetAngle(), step = std::abs(angle - startAngle) * autoStabSpeed / 100 * Time::deltaTime;
  float next = angle;
  if (angle > startAngle - autoStabThreshold) next = angle - step;
  if (angle < startAngle + autoStabThreshold) next = angle + step;
  if (next == angle) return;
  Vector3 angles = directTransform->LocalEulerAngles();
  Part(angles, axisInfluenced) = next;
  directTransform->SetLocalEulerAngles(angles);
}

static void DescribeAxis() {
  using A = BrixTouchAxis;
  Describe<A>("BrixTouchAxis")
      .Field("name", &A::name)
      .Field("keyAxis", &A::keyAxis)
      .Field("enable", &A::enable)
      .Field("invertedAxis", &A::invertedAxis)
      .Field("speed", &A::speed)
      .Field("axisThreshold", &A::axisThreshold)
      .Field("valueMethod", &A::valueMethod)
      .Field("curveValue", &A::curveValue)
      .Field("deadValue", &A::deadValue)
      .Field("isEnertia", &A::isEnertia)
      .Field("inertia", &A::inertia)
      .Field("inertiaThreshold", &A::inertiaThreshold)
      .Field("isValueOverTime", &A::isValueOverTime)
      .Field("overTimeStep", &A::overTimeStep)
      .Field("maxOverTimeValue", &A::maxOverTimeValue)
      .Field("directAction", &A::directAction)
      .Field("axisInfluenced", &A::axisInfluenced)
      .Field("actionOn", &A::actionOn)
      .Field("autoLinkTagPlayer", &A::autoLinkTagPlayer)
      .Field("autoTag", &A::autoTag)
      .Field("isAutoStab", &A::isAutoStab)
      .Field("autoStabThreshold", &A::autoStabThreshold)
      .Field("autoStabSpeed", &A::autoStabSpeed)
      .Field("isClampRotation", &A::isClampRotation)
      .Field("maxAngle", &A::maxAngle)
      .Field("minAngle", &A::minAngle)
      .Field("isLockinJump", &A::isLockinJump)
      .Field("gravity", &A::gravity)
      .Property("directTransform", &A::DirectTransform, &A::SetDirectTransform)
      .ReadOnly("axisValue", &A::axisValue)
      .ReadOnly("axisSpeedValue", &A::axisSpeedValue)
      .ReadOnly("axisState", &A::axisState);
}
static const Description kAxisTypes(&DescribeAxis);
