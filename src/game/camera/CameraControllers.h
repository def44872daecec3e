// Each knows one way to look at the local kart, and when it is the right one. They stand beside the camera rig, which
// follows the first that answers.
#pragma once

#include "camera/CameraManager.h"
#include "engine/SceneObject.h"

// How the camera stands to what it follows, in degrees and metres.
struct CameraStand {
  float rotationX = 0, rotationY = 0, distance = 20, height = 5, fov = 60;
  float smoothTime = 1;  // seconds that the way there takes
  float fastFov = 0;     // wider by that much at full speed
};

class BaseCameraController : public engine::Component, public CameraStand {
 public:
  int priority = 1;                 // 1 is asked first; without gaps
  engine::Vector3 localX{1, 0, 0};  // an axis of the target; its tilt in the world gives the camera's roll

  // Writes into the rig where the camera should be. False when this is not its moment.
  virtual bool checkState() = 0;
  void Start() override;

 protected:
  // The camera rig that it serves. None once the race is over, and for a controller that only holds the values of a
  // special area.
  static inline engine::Ref<CameraManager> cameraManager;
  static bool Accept(bool condition) { return cameraManager && cameraManager->owner && condition; }
  bool Write(const CameraStand& stand);
};

class SpecialCameraController : public BaseCameraController {
 public:
  bool checkState() override;
};
class PoliceCameraController : public BaseCameraController {
 public:
  bool checkState() override;
};
class DriftCarmerController : public BaseCameraController {
 public:
  bool checkState() override;
};
class NormalCameraController : public BaseCameraController {
 public:
  bool checkState() override;
  void Start() override;
};

// While the nitro burns. In the first `TimeS2` seconds of each nitro the camera stands where the fields ...S2 say.
class No2CarmeraController : public BaseCameraController {
 public:
  float TimeS2 = 0;  // seconds
  float distanceS2 = 20, heightS2 = 5, smoothTimeS2 = 1, fovS2 = 60, rotationXS2 = 0, rotationYS2 = 0;

  bool checkState() override;
  void Update() override;

 private:
  float nitroTriggerTimer_ = 0;
  int lastNitroStartCount_ = 0;
};
