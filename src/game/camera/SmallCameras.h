// Small things that deal with cameras: pictures that face them, a view that follows the device's tilt, one that circles
// a thing, and props that shake the race's camera.
#pragma once

#include "engine/Camera.h"
#include "engine/CheckedEnum.h"

enum class FaceCameraLockType { BillBoard, Free, LockUp, LockForward };

// Keeps its object turned towards a camera: that of the race or the menu, unless the template names one.
class FaceCamera : public engine::Component {
 public:
  engine::Ref<engine::Camera> specialCamera;
  FaceCameraLockType lockType = FaceCameraLockType::Free;  // BillBoard: looks at the camera; Free: lies like the
                                                           // picture; LockUp, LockForward: turns about that axis alone
  void Update() override;

 private:
  void FindCamera();
  engine::Ref<engine::Camera> targetCamera;
};

// Turns the camera on its object as the device is tilted. Scripts switch it on.
class Gyro : public engine::Component {
 public:
  // Degrees: the lowest and highest pitch, then yaw.
  void Init(float minX, float maxX, float minY, float maxY);
  void UpdateCamGyro(bool on, float speed, bool lockZ);
  void Update() override;
  void OnPanel() override;

  bool lockZ = true;  // the camera never rolls, and stays within the range

 private:
  engine::Quaternion initRot, lastGyro;
  float camRotSpeed = 0;  // parts of the way a second
  engine::Vector2 gyroRange[2];
  bool isOn = false, lastOrientation = false;
};

// Circles a thing as mouse or finger drag, and slowly by itself when nobody does.
class CameraRotate : public engine::Component {
 public:
  engine::Ref<engine::Transform> targetObject;
  engine::Vector3 targetOffset;
  float averageDistance = 5, maxDistance = 20, minDistance = 0.6f;
  float xSpeed = 200, ySpeed = 200;
  int yMinLimit = -80, yMaxLimit = 80;  // degrees
  int zoomSpeed = 40;
  float zoomDampening = 5;
  float rotateOnOff = 1;  // seconds until it turns by itself; 0: never

  void OnEnable() override;
  void Start() override { OnEnable(); }  // with what whoever has just added it has set since
  void LateUpdate() override;

 private:
  engine::Quaternion rotation;
  float xDeg = 0, yDeg = 0, currentDistance = 0, desiredDistance = 0, idleTimer = 0, idleSmooth = 0;
};

// Its clips call it when stones fall.
class PrisonStoneCameraShake : public engine::Component {
 public:
  void DoCameraShake12();
  void DoCameraShake3();
};

// Marks for those who build courses.
class CameraBlock : public engine::Component {};
class CameraController : public engine::Component {
 public:
  void updateCamera() {}
};

template <>
struct engine::ValueTraits<FaceCameraLockType> : engine::CheckedEnum<FaceCameraLockType::LockForward> {};
