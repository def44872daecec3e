/*
 * Holds small behaviours that work apart from each other: turning an object towards a camera,
 * tilting a camera with the device, circling a target by touch or wheel, and passing shakes on to
 * the race's rig. The first three keep their aim or angles between frames and move their object a
 * step in Update or LateUpdate. The race's camera is reached through ShownRace at the moment of
 * use and may be absent.
 */
#include "camera/SmallCameras.h"

#include "camera/CameraManager.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Panels.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "kart/RaceShown.h"
#include "scripting/LuaValue.h"

using namespace engine;

// Not std::clamp: templates and scripts may set the limits the wrong way round.
static float Within(float value, float least, float most) { return std::max(least, std::min(value, most)); }

// ---- turned towards a camera ----

void FaceCamera::FindCamera() {
  // A camera on CameraGroup/Main replaces the race's one, as it is looked up last.
  if (const CameraManager* rig = ShownRace().CarCamera) targetCamera = rig->GetCurrentCamera();
  const SceneObject* menu = scenes::FindObject("CameraGroup/Main");
  if (auto* camera = menu ? menu->GetComponent<Camera>() : nullptr) targetCamera = camera;
}

void FaceCamera::Update() {
  // The race's camera comes after the course.
  if (!specialCamera && !targetCamera) FindCamera();
  const Camera* camera = specialCamera ? specialCamera : targetCamera;
  if (!camera) return;
  // The first limit is compared with a squared length, so it means a distance of about 0.22. The
  // second is a cosine: within about 18 degrees of an axis.
  constexpr float kTooNear = 0.05f, kAlong = 0.95f;
  Transform &own = GetTransform(), &eye = camera->GetTransform();
  const Vector3 toEye = eye.Position() - own.Position(), up = own.Up(), forward = own.Forward();
  const bool isNear = toEye.LengthSquared() <= kTooNear;
  auto looksAlong = [&](Vector3 axis) { return std::abs(Dot(axis, eye.Forward())) >= kAlong; };
  using enum FaceCameraLockType;
  switch (lockType) {
    case BillBoard:
      if (!isNear) own.SetRotation(Quaternion::LookRotation(toEye, eye.Up()));
      break;
    // Only the camera's direction matters here, not its place, so being near needs no check.
    case Free: own.SetRotation(Quaternion::LookRotation(-eye.Forward(), eye.Up())); break;
    case LockUp:
      // The double cross product is toEye without its part along up: up (0, 1, 0) and toEye (3, 4,
      // 0) give (3, 0, 0). With the eye straight above or below, nothing is left to turn towards.
      if (Vector3 aside = Cross(Cross(up, toEye), up); !looksAlong(up) && aside.LengthSquared() > 1e-6f)
        own.SetRotation(Quaternion::LookRotation(aside, up));
      break;
    case LockForward:
      // The forward axis stays; the object only rolls until its up side leans to the eye.
      if (!looksAlong(forward) && !isNear) own.SetRotation(Quaternion::LookRotation(forward, toEye));
      break;
  }
}

// ---- tilted with the device ----

void Gyro::Init(float minX, float maxX, float minY, float maxY) {
  gyroRange[0] = {minX, maxX};
  gyroRange[1] = {minY, maxY};
}

// Without an attitude source or a camera nothing changes. The first switching on remembers the
// camera's rotation, and later ones return to it. Taking lastGyro now makes the first tilt count
// from this moment and not from an identity rotation. Switching off leaves the camera as it is
// turned.
void Gyro::UpdateCamGyro(bool on, float speed, bool) {
  auto* camera = GetComponent<Camera>();
  if (!Device::attitude || !camera) return;
  isOn = on;
  camRotSpeed = on ? speed : 0;
  lastGyro = on ? Device::attitude() : Quaternion();
  if (!on) return;
  if (initRot == Quaternion())
    initRot = camera->GetTransform().Rotation();
  else
    camera->GetTransform().SetRotation(initRot);
  lastOrientation = Screen::turnedOver;
}

void Gyro::Update() {
  auto* camera = isOn && Device::attitude && !Screen::IsUpright() ? GetComponent<Camera>() : nullptr;
  if (!camera) return;
  Transform& eye = camera->GetTransform();
  // The tilt is the change since the last reading. At speed 30 and a frame of 1/60 second, half of
  // it is applied; the rest is not made up later, as lastGyro has moved on.
  const Quaternion attitude = Device::attitude(), tilt = std::exchange(lastGyro, attitude).Inverse() * attitude;
  // By now lastGyro is renewed, so the jump from turning the screen over does not reach the next
  // frame.
  if (std::exchange(lastOrientation, Screen::turnedOver) != Screen::turnedOver) return eye.SetRotation(initRot);
  Quaternion turned = Slerp(eye.Rotation(), eye.Rotation() * tilt, Time::deltaTime * camRotSpeed);
  if (lockZ) {
    const Vector3 angles = turned.EulerAngles();
    const auto& [pitch, yaw] = gyroRange;
    turned = Quaternion::Euler(Within(angles.x, pitch.x, pitch.y), Within(angles.y, yaw.x, yaw.y), 0);
  }
  eye.SetRotation(turned);
}

void Gyro::OnPanel() {
  if (!LuaSystem::LuaValue::Get<bool>("isGyroDebugShow")) return;
  const int size = Screen::width / 40;
  float y = 0;
  auto write = [&](const std::string& text) {
    panel::Label({0, y, static_cast<float>(Screen::width), static_cast<float>(size) * 1.5f}, text, size);
    y += static_cast<float>(size) * 1.5f;
  };
  const Transform& eye = GetTransform();
  if (!Device::attitude) return write("Gyro not support");
  write("input.gyro.attitude: " + Value(Device::attitude()).ToText());
  write("camera rot: " + Value(eye.Rotation()).ToText());
  write("camera euler: " + Value(eye.EulerAngles()).ToText());
}

// ---- round a thing ----

constexpr float kStep = 0.02f;  // seconds that count for each frame, however long it took

void CameraRotate::OnEnable() {
  Transform& eye = GetTransform();
  // The target it makes lies averageDistance ahead, so with no targetOffset the camera starts
  // where it already is.
  if (!targetObject) {
    targetObject = &SceneObject::Create("Cam Target")->GetTransform();
    targetObject->SetPosition(eye.Position() + eye.Forward() * averageDistance);
  }
  currentDistance = desiredDistance = averageDistance;
  rotation = eye.Rotation();
  xDeg = Angle(kRight, eye.Right());
  yDeg = Angle(kUp, eye.Up());
  idleTimer = idleSmooth = 0;
}

// Takes off one turn at most before the limits apply: 370 counts as 10.
static float ClampAngle(float angle, int min, int max) {
  if (angle < -360) angle += 360;
  if (angle > 360) angle -= 360;
  return Within(angle, static_cast<float>(min), static_cast<float>(max));
}

void CameraRotate::LateUpdate() {
  if (!targetObject) OnEnable();  // its own one ends with the scene that loaded this one
  auto turnTo = [&](float part) {
    yDeg = ClampAngle(yDeg, yMinLimit, yMaxLimit);
    rotation = Lerp(GetTransform().Rotation(), Quaternion::Euler(yDeg, xDeg, 0), part);
    GetTransform().SetRotation(rotation);
  };
  // Grows with the distance, so that a wheel step changes it by the same share: at zoomSpeed 40,
  // an axis value of 0.1 means 8 percent, near or far.
  const float zoom = kStep * static_cast<float>(zoomSpeed) * std::abs(desiredDistance);
  if (Input::GetKey("middle mouse") && Input::GetKey("left alt") && Input::GetKey("left ctrl")) {
    desiredDistance -= Input::GetAxis("Mouse Y") * zoom * 0.125f;
  } else if (Input::TouchCount() > 0) {
    xDeg += Input::GetAxis("Mouse X") * xSpeed * kStep;
    yDeg -= Input::GetAxis("Mouse Y") * ySpeed * kStep;
    turnTo(zoomDampening * kStep);
    idleTimer = idleSmooth = 0;
  } else {
    // Idle time is counted in steps: rotateOnOff 5 means about 250 frames without a touch, and
    // zero or less keeps the turning off. After that idleSmooth grows a little faster each frame
    // and reaches 1 in about 790 frames, so the turn starts softly.
    idleTimer += kStep;
    if (rotateOnOff > 0 && idleTimer > rotateOnOff) {
      idleSmooth = Clamp01(idleSmooth + (idleSmooth + kStep) * 0.005f);
      xDeg += idleSmooth * xSpeed * 0.001f;
    }
    turnTo(zoomDampening * kStep * 2);
  }
  desiredDistance = Within(desiredDistance - Input::GetAxis("Mouse ScrollWheel") * zoom, minDistance, maxDistance);
  currentDistance = Lerp(currentDistance, desiredDistance, zoomDampening * kStep);
  // Uses the rotation that the camera has just been given, which keeps the target in the middle of
  // the picture. targetOffset is subtracted in world axes and moves it from there.
  GetTransform().SetPosition(targetObject->Position() - (rotation * kForward * currentDistance + targetOffset));
}

// ---- shaken ----

void PrisonStoneCameraShake::DoCameraShake12() {
  if (CameraManager* rig = ShownRace().CarCamera) rig->PlayCameraShakeStrong12();
}
void PrisonStoneCameraShake::DoCameraShake3() {
  if (CameraManager* rig = ShownRace().CarCamera) rig->PlayCameraShakeStrong3();
}

// FaceCamera's targetCamera and the gyro's limits are not listed as fields: FindCamera finds the
// one, and Init sets the others.
static void DescribeSmallCameras() {
  DescribeEnum("FaceCameraLockType")
      .Constant("BillBoard", FaceCameraLockType::BillBoard)
      .Constant("Free", FaceCameraLockType::Free)
      .Constant("LockUp", FaceCameraLockType::LockUp)
      .Constant("LockForward", FaceCameraLockType::LockForward);
  Describe<FaceCamera>("FaceCamera", "Component")
      .Field("specialCamera", &FaceCamera::specialCamera)
      .Field("lockType", &FaceCamera::lockType);
  Describe<Gyro>("Gyro", "Component")
      .Field("lockZ", &Gyro::lockZ)
      .Operation("Init", &Gyro::Init)
      .Operation("UpdateCamGyro", &Gyro::UpdateCamGyro);
  using R = CameraRotate;
  Describe<R>("CameraRotate", "Component")
      .Field("targetObject", &R::targetObject)
      .Field("targetOffset", &R::targetOffset)
      .Field("averageDistance", &R::averageDistance)
      .Field("maxDistance", &R::maxDistance)
      .Field("minDistance", &R::minDistance)
      .Field("xSpeed", &R::xSpeed)
      .Field("ySpeed", &R::ySpeed)
      .Field("yMinLimit", &R::yMinLimit)
      .Field("yMaxLimit", &R::yMaxLimit)
      .Field("zoomSpeed", &R::zoomSpeed)
      .Field("zoomDampening", &R::zoomDampening)
      .Field("rotateOnOff", &R::rotateOnOff);
  Describe<PrisonStoneCameraShake>("PrisonStoneCameraShake", "Component")
      .Operation("DoCameraShake12", &PrisonStoneCameraShake::DoCameraShake12)
      .Operation("DoCameraShake3", &PrisonStoneCameraShake::DoCameraShake3);
  Describe<CameraBlock>("CameraBlock", "Component");
  Describe<CameraController>("CameraController", "Component")
      .Operation("updateCamera", &CameraController::updateCamera);
}
static const Description kSmallCameraTypes(&DescribeSmallCameras);
