// The interface of a device that knows where it is in a room and finds flat surfaces there.
#pragma once

#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/Math.h"

enum class ArPlaneDetection { None, Horizontal, Vertical, Both };
enum class ArAlignment { Gravity, GravityAndHeading, Camera };

// What a hit test may find, as bits.
enum ArHitType : int {
  AR_FeaturePoint = 1,
  AR_EstimatedHorizontalPlane = 2,
  AR_EstimatedVerticalPlane = 4,
  AR_ExistingPlane = 8,
  AR_ExistingPlaneUsingExtent = 16,
  AR_ExistingPlaneUsingGeometry = 32
};

struct ArTracking {
  ArAlignment alignment = ArAlignment::Gravity;
  ArPlaneDetection planeDetection = ArPlaneDetection::Horizontal;
  bool pointCloud = true, lightEstimation = true, autoFocus = true;
  std::string images;  // name of a group of pictures to look for; empty: none
};

// What the device's camera has seen in one frame.
struct ArCamera {
  std::vector<engine::Vector3> pointCloud;
};

class ArSession {
 public:
  static constexpr int kResetTracking = 1;  // an option of Run

  // The one of this device.
  static ArSession& Get();

  virtual ~ArSession() = default;
  virtual bool IsSupported() const = 0;
  virtual bool Supports(const ArTracking& tracking) const = 0;
  virtual void Run(const ArTracking& tracking, int options) = 0;
  virtual void Pause() = 0;
  // Where the device is, and how it sees the world.
  virtual engine::Matrix4 Pose() const = 0;
  virtual engine::Matrix4 Projection() const = 0;
  // Places and directions of what lies below a point of the picture (0 to 1 from the bottom left), the nearest first.
  virtual std::vector<engine::Matrix4> HitTest(engine::Vector2 point, int hitTypes) const = 0;

  // Raised on the main thread, once a frame while the session runs.
  engine::Event<const ArCamera&> onFrame;
};
