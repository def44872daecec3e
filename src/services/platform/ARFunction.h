// For scripts: looks for a table through the device's camera, and leads a camera of the game as the device is moved.
// The scripts keep their wishes, and the point that was touched, in "ARControl".
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Camera.h"
#include "platform/ArSession.h"

struct ARFunction {
  // ---- wishes for the next OnInitAR ----
  static inline ArPlaneDetection m_planeDetection = ArPlaneDetection::Horizontal;
  static inline ArAlignment m_startAlignment = ArAlignment::Gravity;
  static inline std::optional<std::string> m_detectionImages;  // name of a group of pictures
  static inline bool m_bPointCloud = true, m_bLightEstimation = true, m_bAutoFocus = true;

  // ---- what was found ----
  static inline bool sessionStarted = false;                                 // frames come
  static inline std::optional<std::vector<engine::Vector3>> PointCloudData;  // of the last frame
  static inline engine::Vector3 scanPos;                                     // where the table is

  static bool IsValid();
  static engine::Camera* GetARCamera() { return camera_; }
  static void OnInitAR(engine::Camera* camera);
  static void OnReStartAR(engine::Camera* camera);
  static void OnCloseAR();
  static void StopAR();
  static void OnPause();
  static void OnAddFrameEvent();
  static void OnDelFrameEvent();
  // Scripts call it every frame. The first place below the touched point goes to "ARControl.OnScanRdy"; then nothing
  // more is looked for until the next OnAddFrameEvent.
  static void OnUpdate();
  static ArHitType GetHitResult();
  static bool HitTestWithResultType(engine::Vector2 point, ArHitType hitTypes);

 private:
  static void FirstFrameUpdate(const ArCamera& seen);

  static inline ArSession* session_ = nullptr;
  static inline engine::Ref<engine::Camera> camera_;
  static inline std::vector<engine::Connection> frames_;  // one for each OnAddFrameEvent
};
