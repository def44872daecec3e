/*
 * Computes what a device would see that is held over a floor at height 0 with one wall behind it.
 * ArHands turns fingers, wheel and keys into changes of the static ArViewer, from which
 * LocalArSession derives Pose afresh at each call. HitTest sends its ray through the same pose and
 * projection, so hits agree with the picture. Frames are raised only after Run, and a Run with
 * kResetTracking puts the viewer at his starting place.
 */
#include "platform/LocalArSession.h"

#include <cmath>

#include "core/Immortal.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;
using K = UiEventKind;

static constexpr float kMetre = LocalArSession::kMetre;

ArSession& ArSession::Get() { return Immortal::Add<LocalArSession>(); }

// ---- who holds the device ----

void ArViewer::Reset() {
  constexpr float kHeight = 1.2f * kMetre;
  lookAt = {};
  yaw = 0;
  pitch = 35;
  // The eye is distance * sin(pitch) above the floor, so 240 / sin(35°) gives about 418 and a
  // height of 240.
  distance = kHeight / std::sin(pitch * kDegToRad);
}

void ArViewer::Turn(float degrees, float down) {
  yaw = Repeat(yaw + degrees, 360);
  // The limits keep the eye above the floor and short of straight overhead.
  pitch = std::clamp(pitch + down, 14.0f, 80.0f);
}

void ArViewer::Approach(float factor) { distance = std::clamp(distance * factor, 0.12f * kMetre, 4 * kMetre); }

// ---- the session ----

void LocalArSession::Run(const ArTracking& tracking, int options) {
  tracking_ = tracking;
  isRunning_ = true;
  // Without the flag, a session that goes on keeps its viewer and the points already found.
  if ((options & kResetTracking) == 0) return;
  frames_ = 0;
  ArViewer::Reset();
}

void LocalArSession::Update() {
  // Frames without a listener are not counted, so the wait for points starts with the first
  // listener.
  if (!isRunning_ || onFrame.Empty()) return;
  // Points on the floor come to light after a while.
  constexpr int kFirstPoints = 10, kRow = 10;
  camera_.pointCloud.clear();
  // Ten rows of ten points, 100 units apart, from -450 to 450; the sine shifts each by up to 30
  // along x, so that the grid looks less regular.
  if (++frames_ >= kFirstPoints && tracking_.pointCloud)
    for (int i = 0; i < kRow * kRow; ++i)
      camera_.pointCloud.push_back(Vector3{static_cast<float>(i % kRow) - 4.5f + 0.3f * std::sin(static_cast<float>(i)),
                                           0, static_cast<float>(i / kRow) - 4.5f} *
                                   (0.5f * kMetre));
  onFrame.Raise(camera_);
}

Matrix4 LocalArSession::Pose() const {
  Quaternion turn = Quaternion::Euler(ArViewer::pitch, ArViewer::yaw, 0);
  // Stepping back from lookAt along the view keeps that point in the middle of the picture.
  return Matrix4::TRS(ArViewer::lookAt - turn * kForward * ArViewer::distance, turn, kOne);
}

Matrix4 LocalArSession::Projection() const {
  Vector2 size = Screen::Size();
  return Matrix4::Perspective(60, size.x / std::max(size.y, 1.0f), 0.02f * kMetre, 30 * kMetre);
}

std::vector<Matrix4> LocalArSession::HitTest(Vector2 point, int hitTypes) const {
  // Written as a negation so that NaN is refused too.
  if (!(point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1)) return {};
  const Matrix4 pose = Pose(), lens = Projection();
  const Vector3 eye = pose.Translation();
  // Undoes the projection: 0 to 1 becomes -1 to 1, and dividing by the lens scales gives the
  // direction at depth 1. The middle, 0.5, gives straight ahead.
  const Vector3 way = pose.Direction({(point.x * 2 - 1) / lens.m[0], (point.y * 2 - 1) / lens.m[5], 1}).Normalized();
  constexpr float kHalf = 2.5f * kMetre, kWall = 3 * kMetre;
  std::vector<std::pair<float, Matrix4>> found;
  // The floor has found edges; what is only estimated goes on beyond them.
  if (way.y < 0) {
    // Solves eye.y + way.y * reach = 0; from a height of 240 with way.y at -0.6, reach is 400.
    const float reach = -eye.y / way.y;
    const Vector3 at = eye + way * reach;
    const bool isInside = std::max(std::abs(at.x), std::abs(at.z)) <= kHalf;
    int seen = AR_FeaturePoint | AR_EstimatedHorizontalPlane | AR_ExistingPlane;
    if (isInside) seen |= AR_ExistingPlaneUsingExtent | AR_ExistingPlaneUsingGeometry;
    const Vector3 toEye{eye.x - at.x, 0, eye.z - at.z};
    if (hitTypes & seen) found.emplace_back(reach, Matrix4::TRS(at, Quaternion::LookRotation(toEye), kOne));
  }
  const bool findsWalls =
      tracking_.planeDetection == ArPlaneDetection::Vertical || tracking_.planeDetection == ArPlaneDetection::Both;
  if (findsWalls && hitTypes & AR_EstimatedVerticalPlane && way.z > 0 && eye.z < kWall) {
    const float reach = (kWall - eye.z) / way.z;
    // The place's y axis points out of the wall, as it points up from the floor.
    found.emplace_back(reach, Matrix4::TRS(eye + way * reach, Quaternion::LookRotation(kUp, -kForward), kOne));
  }
  std::ranges::sort(found, {}, &std::pair<float, Matrix4>::first);
  std::vector<Matrix4> places;
  for (auto& [reach, place] : found) places.push_back(place);
  return places;
}

// ---- hands ----

UiEventMask ArHands::ListensTo() const {
  return MaskOf(K::Down, K::Up, K::Click, K::BeginDrag, K::Drag, K::EndDrag, K::Scroll);
}

void ArHands::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  if (kind == K::Scroll) return ArViewer::Approach(std::pow(0.88f, event.scroll.y));
  if (kind == K::Click) return onTap.Raise(event.position);
  // A drag must not end as a tap as well.
  if (kind == K::BeginDrag) event.eligibleForClick = false;
  if (kind == K::Down) fingers_[event.id] = event.position;
  if (kind == K::Up || kind == K::EndDrag) fingers_.erase(event.id);
  auto own = fingers_.find(event.id);
  if (kind != K::Drag || own == fingers_.end()) return;
  const Vector2 before = std::exchange(own->second, event.position), moved = event.position - before;
  // A drag over the full height of the screen is half a turn; 108 of 1080 pixels give 18 degrees.
  const float whole = 180 / std::max(Screen::Size().y, 1.0f);
  if (fingers_.size() == 1) return ArViewer::Turn(moved.x * whole, -moved.y * whole);
  const Vector2 other = (own == fingers_.begin() ? std::next(own) : fingers_.begin())->second;
  const float apart = (event.position - other).Length();
  // Fingers that spread from 200 to 250 pixels apart scale the distance by 0.8. Nearly touching
  // ones are skipped, as the quotient would explode.
  if (apart > 1) ArViewer::Approach((before - other).Length() / apart);
}

void ArHands::Update() {
  constexpr float kDegrees = 80, kNearer = 1.2f;  // a second
  auto held = [](const char* less, const char* more) {
    return static_cast<float>(Input::GetKey(more) - Input::GetKey(less)) * Time::unscaledDeltaTime;
  };
  if (float round = held("q", "e"); round != 0) ArViewer::Turn(-round * kDegrees, 0);
  // Exponential, so that the frame rate does not matter: a second of "t" leaves about 0.3 of the
  // distance in any number of steps.
  if (float nearer = held("g", "t"); nearer != 0) ArViewer::Approach(std::exp(-nearer * kNearer));
}

static void DescribeLocalAr() {
  Describe<ArViewer>("ArViewer")
      .StaticField("lookAt", &ArViewer::lookAt)
      .StaticField("yaw", &ArViewer::yaw)
      .StaticField("pitch", &ArViewer::pitch)
      .StaticField("distance", &ArViewer::distance)
      .Static("Turn", &ArViewer::Turn)
      .Static("Approach", &ArViewer::Approach);
  Describe<LocalArSession>("LocalArSession", "Component").StaticField("isSupported", &LocalArSession::isSupported);
  Describe<ArHands>("ArHands", "Component").Field("onTap", &ArHands::onTap);
}
static const Description localArTypes(&DescribeLocalAr);
