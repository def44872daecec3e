/*
 * Runs the device's AR session, moves the game's camera with it and searches for a surface under
 * the touched point. OnInitAR starts the session and connects FirstFrameUpdate, which stores the
 * point cloud and sets sessionStarted; until then OnUpdate does nothing. OnUpdate then places the
 * camera and, while there are points and a touch, calls HitTestWithResultType, which reports the
 * first hit to the script and ends the search. All state is static, so there is one session and
 * one camera at a time.
 */
#include "platform/ARFunction.h"

#include "core/Log.h"
#include "core/MyExpception.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"

using namespace engine;
using LuaSystem::LuaValue;

static Quaternion RotationOf(const Matrix4& place) {
  return Quaternion::LookRotation(place.Direction(kForward), place.Direction(kUp));
}

bool ARFunction::IsValid() { return ArSession::Get().IsSupported(); }

// ---- beginning and end ----

void ARFunction::OnInitAR(Camera* camera) {
  Log::LogInfo("InitAR");
  session_ = &ArSession::Get();
  camera_ = camera;
  Time::targetFrameRate = LuaValue::Get<int>("ARControl.ARFPS");
  const ArTracking tracking{m_startAlignment,   m_planeDetection, m_bPointCloud,
                            m_bLightEstimation, m_bAutoFocus,     m_detectionImages.value_or("")};
  // When the device cannot do this, no frame handler is connected by this call. session_ and
  // camera_ are set all the same, so OnReStartAR can try again with other wishes.
  if (!session_->Supports(tracking)) return;
  session_->Run(tracking, ArSession::kResetTracking);
  OnAddFrameEvent();
}

void ARFunction::OnReStartAR(Camera* camera) {
  // Without an earlier OnInitAR there is nothing to start again, and the call does nothing.
  if (!session_) return;
  OnCloseAR();
  OnInitAR(camera);
}

void ARFunction::OnCloseAR() {
  sessionStarted = false;
  OnDelFrameEvent();
  scanPos = {};
  OnPause();
}

void ARFunction::StopAR() {
  if (!session_) return;
  // Unlike OnCloseAR this keeps scanPos, so the place that was found can still be read.
  OnDelFrameEvent();
  sessionStarted = false;
  OnPause();
}

void ARFunction::OnPause() {
  if (session_ && LuaValue::Get<bool>("ARControl.NeedPause")) session_->Pause();
}

// ---- each frame ----

void ARFunction::OnAddFrameEvent() {
  if (session_) frames_.push_back(session_->onFrame.Connect(&FirstFrameUpdate));
}
void ARFunction::OnDelFrameEvent() {
  // Takes back the newest connection only: after two calls of OnAddFrameEvent it takes two of
  // these to stop the frames. A call too many does no harm.
  if (!frames_.empty()) frames_.pop_back();
}

void ARFunction::FirstFrameUpdate(const ArCamera& seen) {
  PointCloudData = seen.pointCloud;
  sessionStarted = true;
}

void ARFunction::OnUpdate() {
  if (!sessionStarted || !session_ || !camera_) return;
  // The camera comes before the checks for points and touch, so it goes on following the device
  // after the search has ended.
  const Matrix4 pose = session_->Pose();
  camera_->GetTransform().SetLocalPosition(pose.Translation());
  camera_->GetTransform().SetLocalRotation(RotationOf(pose));
  camera_->SetProjection(session_->Projection());
  // HitTestWithResultType clears the cloud after a hit, and only a new frame event fills it again.
  // That is what keeps a finger held down from reporting the table again and again.
  if (!PointCloudData || PointCloudData->empty()) return;
  const Vector3 touch{static_cast<float>(LuaValue::Get<int>("ARControl.TouchX")),
                      static_cast<float>(LuaValue::Get<int>("ARControl.TouchY")), 0};
  if (touch.x < 0) return;  // nothing is touched: not worth a line in every frame
  Log::LogInfo("touch.position x:{0:0.######} y:{1:0.######}", touch.x, touch.y);
  const Vector3 point = camera_->ScreenToViewportPoint(touch);
  Log::LogInfo("screenPosition x:{0:0.######} y:{1:0.######} z:{2:0.######}", point.x, point.y, point.z);
  HitTestWithResultType(point.XY(), GetHitResult());
}

ArHitType ARFunction::GetHitResult() {
  const int wanted = LuaValue::Get<int>("ARControl.NowHitType");
  // The script counts the kinds from 1, while the session wants bits: 1 becomes 1 << 0 = 1, and 6
  // becomes 1 << 5 = 32. Any number outside 1 to 6 falls back to 16, the same as 5.
  return wanted >= 1 && wanted <= 6 ? static_cast<ArHitType>(1 << (wanted - 1)) : AR_ExistingPlaneUsingExtent;
}

bool ARFunction::HitTestWithResultType(Vector2 point, ArHitType hitTypes) {
  if (!session_) return false;
  Log::LogInfo("HitTestWithResultType ");
  const std::vector<Matrix4> hits = session_->HitTest(point, hitTypes);
  if (hits.empty()) return false;
  Log::LogInfo("HitTestWithResultType hitResults.Count > 0");
  // Stored before the script is called, so that OnScanRdy can already read scanPos. The hits come
  // nearest first, so the others are ignored.
  scanPos = hits[0].Translation();
  const Vector3 position = scanPos;
  const Quaternion rotation = RotationOf(hits[0]);
  const Vector3 turn = rotation.EulerAngles();
  Log::LogInfo("pos x:{0:0.######} y:{1:0.######} z:{2:0.######}", position.x, position.y, position.z);
  Log::LogInfo("rot x:{0:0.######} y:{1:0.######} z:{2:0.######}", turn.x, turn.y, turn.z);
  // Also after a fault in the script the search is over: it would call again in every frame.
  Guarded([&] {
    LuaSystem::LuaUtil::CallMethod("ARControl", "OnScanRdy", ValueTraits<Vector3>::To(position),
                                   ValueTraits<Quaternion>::To(rotation));
  });
  OnDelFrameEvent();
  PointCloudData.reset();
  return true;
}

static void DescribeARFunction() {
  using A = ARFunction;
  DescribeEnum("ArPlaneDetection")
      .Constant("None", ArPlaneDetection::None)
      .Constant("Horizontal", ArPlaneDetection::Horizontal)
      .Constant("Vertical", ArPlaneDetection::Vertical)
      .Constant("Both", ArPlaneDetection::Both);
  DescribeEnum("ArAlignment")
      .Constant("Gravity", ArAlignment::Gravity)
      .Constant("GravityAndHeading", ArAlignment::GravityAndHeading)
      .Constant("Camera", ArAlignment::Camera);
  Describe<A>("ARFunction")
      .StaticField("m_planeDetection", &A::m_planeDetection)
      .StaticField("m_startAlignment", &A::m_startAlignment)
      .StaticField("m_detectionImages", &A::m_detectionImages)
      .StaticField("m_bPointCloud", &A::m_bPointCloud)
      .StaticField("m_bLightEstimation", &A::m_bLightEstimation)
      .StaticField("m_bAutoFocus", &A::m_bAutoFocus)
      .StaticField("sessionStarted", &A::sessionStarted)
      .StaticField("PointCloudData", &A::PointCloudData)
      .StaticField("scanPos", &A::scanPos)
      .Static("IsValid", &A::IsValid)
      .Static("GetARCamera", &A::GetARCamera)
      .Static("OnInitAR", &A::OnInitAR)
      .Static("OnReStartAR", &A::OnReStartAR)
      .Static("OnCloseAR", &A::OnCloseAR)
      .Static("StopAR", &A::StopAR)
      .Static("OnPause", &A::OnPause)
      .Static("OnAddFrameEvent", &A::OnAddFrameEvent)
      .Static("OnDelFrameEvent", &A::OnDelFrameEvent)
      .Static("OnUpdate", &A::OnUpdate)
      .Static("GetHitResult", &A::GetHitResult)
      .Static("HitTestWithResultType", &A::HitTestWithResultType);
}
static const Description arTypes(&DescribeARFunction);
