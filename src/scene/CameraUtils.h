#pragma once

#include "engine/Camera.h"

struct CameraUtils {
  // Whether the camera looks that way, roughly: as far aside as its picture is high on both sides.
  static bool IsInCameraRect(const engine::Camera* cam, engine::Vector3 pos) {
    if (!cam) return false;
    const engine::Transform& eye = cam->GetTransform();
    return engine::Angle(eye.Forward(), pos - eye.Position()) < cam->fieldOfView;
  }
};
