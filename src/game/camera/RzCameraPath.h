// Moves a camera along a curve through given places, as a whole or from one place to the next.
#pragma once

#include <functional>
#include <vector>

#include "engine/Camera.h"
#include "engine/Curve.h"
#include "engine/Records.h"

enum class CPC_ECurveType { EaseInAndOut, Linear, Custom };
enum class CPC_EAfterLoop { Continue, Stop };

struct CPC_Point {
  CPC_Point() = default;
  CPC_Point(engine::Vector3 position, engine::Quaternion rotation) : position(position), rotation(rotation) {}

  engine::Vector3 position;
  engine::Quaternion rotation;
  // The handles that bend the curve before and behind the point, relative to `position`.
  engine::Vector3 handleprev{0, 0, -1}, handlenext{0, 0, 1};
  CPC_ECurveType curveTypeRotation = CPC_ECurveType::EaseInAndOut, curveTypePosition = CPC_ECurveType::Linear;
  // How far the camera has turned and gone at each part of the time to the next point.
  engine::Curve rotationCurve = engine::Curve::EaseInOut(0, 0, 1, 1), positionCurve = engine::Curve::Linear(0, 0, 1, 1);
  bool chained = true;  // for authoring tools
};

// Colours for authoring tools.
struct CPC_Visual {
  engine::Color pathColor{0, 1, 0, 1}, inactivePathColor{0.5f, 0.5f, 0.5f, 1}, frustrumColor{1, 1, 1, 1},
      handleColor{1, 0.92f, 0.016f, 1};
};

class RzCameraPath : public engine::Component {
 public:
  bool useMainCamera = true;
  engine::Ref<engine::Camera> selectedCamera;
  bool lookAtTarget = false;
  engine::Ref<engine::Transform> target;
  // The path was made around one object and is played around the other.
  bool relativeTarget = false;
  engine::Ref<engine::Transform> relativeOriginTrans, relativeTargetTrans;
  bool playOnAwake = false;
  float playOnAwakeTime = 10;  // seconds
  engine::Records<CPC_Point> points;
  CPC_Visual visual;
  bool looped = false, alwaysShow = true;
  CPC_EAfterLoop afterLoop = CPC_EAfterLoop::Continue;

  // The points as content writes them: places and angles by turns. The way bends smoothly through all of them.
  void SetPlaces(const std::vector<engine::Vector3>& placesAndAngles);
  std::vector<engine::Vector3> Places() const;

  // Goes from the first point to the last in `time` seconds.
  void PlayPath(float time);
  void StopPath();
  void PausePath();
  void ResumePath();
  bool IsPaused() const { return paused_; }
  bool IsPlaying() const { return playing_; }
  int GetCurrentWayPoint() const { return segment_; }
  void SetCurrentWayPoint(int value) { segment_ = value; }
  float GetCurrentTimeInWaypoint() const { return time_; }
  void SetCurrentTimeInWaypoint(float value) { time_ = value; }
  // Puts the camera where the path has it at the current point and time.
  void RefreshTransform();
  void UpdateTimeInSeconds(float seconds);
  // Plays only the segment between two neighbouring points, forwards or backwards.
  void PlayPathByIdx(int start, int end, std::function<void()> luaCallBack);
  void PlayPathByIdx_CSharp(int start, int end, std::function<void()> callback) {
    PlayPathByIdx(start, end, std::move(callback));
  }
  void ResetToStart();

  void Start() override;
  void OnDisable() override;

 private:
  int GetNextIndex(int index) const;
  bool IsSegment(int index) const;
  engine::Vector3 GetBezierPosition(int index, float time) const;
  engine::Quaternion GetLerpRotation(int index, float time) const;
  void ChooseCamera();
  void Pose(int index, float time);
  void End();
  static engine::Routine Whole(engine::Ref<RzCameraPath> path, float seconds);
  static engine::Routine Between(engine::Ref<RzCameraPath> path, int start, int end, std::function<void()> callback);

  int segment_ = 0;
  float time_ = 0;  // 0 to 1 in the segment
  float timePerSegment_ = 0;
  bool paused_ = false, playing_ = false;
  engine::Vector3 startPosition_;
  engine::Quaternion startRotation_;
};
