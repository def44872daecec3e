/*
 * Plays a camera along joined cubic curves, where each point owns the segment to the next.
 * PlayPath and PlayPathByIdx first call End and then start a routine, Whole or Between, which
 * advances time_ each frame and hands it to Pose; so only one routine moves the camera. Pausing
 * keeps the routine alive but holds time_. The pace, timePerSegment_, is shared:
 * UpdateTimeInSeconds sets it, PlayPath does so through Whole, and PlayPathByIdx uses what it
 * finds, so it needs one of them first.
 */
#include "camera/RzCameraPath.h"

#include "core/Log.h"
#include "engine/Routine.h"
#include "engine/Time.h"

using namespace engine;

// With useMainCamera the main camera replaces even one that was assigned.
void RzCameraPath::ChooseCamera() {
  if (!useMainCamera && selectedCamera) return;
  selectedCamera = Camera::Main();
  if (!useMainCamera) Log::LogInfo("No camera selected for following path, defaulting to main camera");
}

void RzCameraPath::Start() {
  ChooseCamera();
  constexpr char kNoTarget[] = "No target selected to look at, defaulting to normal rotation";
  if (lookAtTarget && !target) {
    lookAtTarget = false;
    Log::LogInfo(kNoTarget);
  }
  if (relativeTarget && (!relativeOriginTrans || !relativeTargetTrans)) {
    relativeTarget = false;
    Log::LogInfo(kNoTarget);
  }
  // Custom curves are kept; for the other two types the point's own curve is overwritten.
  auto fill = [](Curve& curve, CPC_ECurveType type) {
    if (type == CPC_ECurveType::EaseInAndOut) curve = Curve::EaseInOut(0, 0, 1, 1);
    if (type == CPC_ECurveType::Linear) curve = Curve::Linear(0, 0, 1, 1);
  };
  for (CPC_Point& point : points) {
    fill(point.rotationCurve, point.curveTypeRotation);
    fill(point.positionCurve, point.curveTypePosition);
  }
  if (playOnAwake) PlayPath(playOnAwakeTime);
  if (!selectedCamera) return;
  startPosition_ = selectedCamera->GetTransform().Position();
  startRotation_ = selectedCamera->GetTransform().Rotation();
}

// Takes pairs, so a last vector without a partner is dropped. A handle is a third of the way to
// the neighbour at the ends, and a sixth of the way between both neighbours elsewhere. Points at
// 0, 6 and 12 all get 2: (6 - 0) / 3, (12 - 0) / 6 and (12 - 6) / 3. A lone point gets zero
// handles.
void RzCameraPath::SetPlaces(const std::vector<Vector3>& placesAndAngles) {
  constexpr float kThird = 1.0f / 3;
  points.clear();
  for (size_t i = 0; i + 1 < placesAndAngles.size(); i += 2)
    points.emplace_back(placesAndAngles[i], Quaternion::Euler(placesAndAngles[i + 1]));
  for (size_t i = 0; i < points.size(); ++i) {
    const CPC_Point &before = points[i == 0 ? 0 : i - 1], &behind = points[std::min(i + 1, points.size() - 1)];
    bool isEnd = i == 0 || i + 1 == points.size();
    points[i].handlenext = (behind.position - before.position) * (isEnd ? kThird : kThird / 2);
    points[i].handleprev = -points[i].handlenext;
  }
}
// Handles and curves are not in the list; writing it back works the handles out anew and resets
// the curves.
std::vector<Vector3> RzCameraPath::Places() const {
  std::vector<Vector3> list;
  for (const CPC_Point& point : points) list.push_back(point.position), list.push_back(point.rotation.EulerAngles());
  return list;
}

// ---- where the camera is ----

int RzCameraPath::GetNextIndex(int index) const { return index + 1 == static_cast<int>(points.size()) ? 0 : index + 1; }
// The last index counts too: GetNextIndex leads from it back to 0, which is the segment that
// closes a loop.
bool RzCameraPath::IsSegment(int index) const { return index >= 0 && index < static_cast<int>(points.size()); }

// Blends the four control points pairwise until one is left. Points at 0 and 6 with handles 2 and
// -2 give the controls 0, 2, 4 and 6; at part 0.5 the middle is 3, the next blends are 2 and 4,
// and the result is 3.
Vector3 RzCameraPath::GetBezierPosition(int index, float time) const {
  const CPC_Point &from = points[static_cast<size_t>(index)], &to = points[static_cast<size_t>(GetNextIndex(index))];
  float part = from.positionCurve.At(time);
  Vector3 bendFrom = from.position + from.handlenext, bendTo = to.position + to.handleprev;
  Vector3 middle = Lerp(bendFrom, bendTo, part);
  return Lerp(Lerp(Lerp(from.position, bendFrom, part), middle, part),
              Lerp(middle, Lerp(bendTo, to.position, part), part), part);
}

Quaternion RzCameraPath::GetLerpRotation(int index, float time) const {
  const CPC_Point& from = points[static_cast<size_t>(index)];
  return LerpUnclamped(from.rotation, points[static_cast<size_t>(GetNextIndex(index))].rotation,
                       from.rotationCurve.At(time));
}

void RzCameraPath::Pose(int index, float time) {
  if (!selectedCamera || !IsSegment(index)) return;
  Transform& camera = selectedCamera->GetTransform();
  Vector3 place = GetBezierPosition(index, time);
  // Read anew at each step, so the path moves along with either object. Only the place shifts, not
  // the turn.
  if (relativeTarget && relativeTargetTrans && relativeOriginTrans)
    place += relativeTargetTrans->Position() - relativeOriginTrans->Position();
  camera.SetPosition(place);
  // Must follow SetPosition, as the direction to the target depends on the new place.
  if (lookAtTarget && target)
    camera.LookAt(target->Position());
  else
    camera.SetRotation(GetLerpRotation(index, time));
}

void RzCameraPath::RefreshTransform() {
  if (!selectedCamera) ChooseCamera();
  Pose(segment_, time_);
}

// Does not end a path that is playing, which moves the camera again in its next step.
void RzCameraPath::ResetToStart() {
  if (!selectedCamera) return;
  selectedCamera->GetTransform().SetPosition(startPosition_);
  selectedCamera->GetTransform().SetRotation(startRotation_);
}

// ---- playing ----

// With a single point this divides by zero: the segment lasts for ever, and the camera stays at the point.
void RzCameraPath::UpdateTimeInSeconds(float seconds) {
  // Four points in 6 seconds give 2 seconds to each of 3 segments, or 1.5 when looped, as the
  // closing segment counts too. The cast to int comes before the subtraction because the unsigned
  // size of an empty list would wrap.
  timePerSegment_ = seconds / static_cast<float>(static_cast<int>(points.size()) - 1 + (looped ? 1 : 0));
}

void RzCameraPath::End() {
  paused_ = playing_ = false;
  StopAllRoutines();
}
void RzCameraPath::StopPath() { End(); }
// Routines end with an object that is hidden, but go on while only their component is off.
void RzCameraPath::OnDisable() {
  if (!Owner().ActiveInHierarchy()) End();
}

void RzCameraPath::PlayPath(float time) {
  constexpr float kShortest = 0.001f;
  End();
  playing_ = true;
  if (!selectedCamera) ChooseCamera();  // it may be played before it has started
  StartRoutine(Whole(this, time <= 0 ? kShortest : time));
}

void RzCameraPath::PausePath() {
  paused_ = true;
  playing_ = false;
}
void RzCameraPath::ResumePath() {
  if (paused_) playing_ = true;
  paused_ = false;
}

Routine RzCameraPath::Whole(Ref<RzCameraPath> path, float seconds) {
  RzCameraPath& p = *path;
  p.UpdateTimeInSeconds(seconds);
  p.segment_ = 0;
  while (p.IsSegment(p.segment_)) {
    p.time_ = 0;
    while (p.time_ < 1) {
      if (!p.paused_) {
        p.time_ += Time::deltaTime / p.timePerSegment_;
        p.Pose(p.segment_, p.time_);
      }
      co_yield nullptr;
    }
    int count = static_cast<int>(p.points.size());
    ++p.segment_;
    // With 4 points, an open path ends after segments 0 to 2. A looped one also plays 3, back to
    // the first point; then Continue starts again at 0, while Stop leaves 4, which is no segment
    // and so ends the loop.
    if (p.segment_ == count - 1 && !p.looped) break;
    if (p.segment_ == count && p.afterLoop == CPC_EAfterLoop::Continue) p.segment_ = 0;
  }
  p.End();
}

// Without a camera on an active object nothing starts, and luaCallBack is not called.
void RzCameraPath::PlayPathByIdx(int start, int end, std::function<void()> luaCallBack) {
  End();
  if (!selectedCamera) ChooseCamera();
  if (selectedCamera && selectedCamera->Owner().ActiveInHierarchy())
    StartRoutine(Between(this, start, end, std::move(luaCallBack)));
}

// The lower number names the segment and the order gives the direction: 3 and 2 run segment 2 from
// time 1 down to 0. Numbers further apart still play only that one segment, and equal ones run
// backwards. If there is no such segment, the callback comes without any movement.
Routine RzCameraPath::Between(Ref<RzCameraPath> path, int start, int end, std::function<void()> callback) {
  RzCameraPath& p = *path;
  int segment = std::min(start, end);
  float way = start < end ? 1 : -1;
  p.time_ = start < end ? 0 : 1;
  while (p.IsSegment(segment) && (way > 0 ? p.time_ < 1 : p.time_ >= 0)) {
    if (!p.paused_) {
      p.time_ += way * Time::deltaTime / p.timePerSegment_;
      p.Pose(segment, p.time_);
    }
    co_yield nullptr;
  }
  // End comes first, since the callback may start the next segment, which End would stop.
  p.End();
  if (callback) callback();
}

// The property places and the field points write the same list; setting places replaces the points
// along with their handles and curves.
static void DescribePaths() {
  using P = CPC_Point;
  using C = RzCameraPath;
  DescribeEnum("CPC_ECurveType")
      .Constant("EaseInAndOut", CPC_ECurveType::EaseInAndOut)
      .Constant("Linear", CPC_ECurveType::Linear)
      .Constant("Custom", CPC_ECurveType::Custom);
  DescribeEnum("CPC_EAfterLoop").Constant("Continue", CPC_EAfterLoop::Continue).Constant("Stop", CPC_EAfterLoop::Stop);
  Describe<P>("CPC_Point")
      .Constructor<Vector3, Quaternion>()
      .Field("position", &P::position)
      .Field("rotation", &P::rotation)
      .Field("handleprev", &P::handleprev)
      .Field("handlenext", &P::handlenext)
      .Field("curveTypeRotation", &P::curveTypeRotation)
      .Field("rotationCurve", &P::rotationCurve)
      .Field("curveTypePosition", &P::curveTypePosition)
      .Field("positionCurve", &P::positionCurve)
      .Field("chained", &P::chained);
  Describe<CPC_Visual>("CPC_Visual")
      .Constructor()
      .Field("pathColor", &CPC_Visual::pathColor)
      .Field("inactivePathColor", &CPC_Visual::inactivePathColor)
      .Field("frustrumColor", &CPC_Visual::frustrumColor)
      .Field("handleColor", &CPC_Visual::handleColor);
  Describe<C>("RzCameraPath", "Component")
      .Field("useMainCamera", &C::useMainCamera)
      .Field("selectedCamera", &C::selectedCamera)
      .Field("lookAtTarget", &C::lookAtTarget)
      .Field("target", &C::target)
      .Field("relativeTarget", &C::relativeTarget)
      .Field("relativeOriginTrans", &C::relativeOriginTrans)
      .Field("relativeTargetTrans", &C::relativeTargetTrans)
      .Field("playOnAwake", &C::playOnAwake)
      .Field("playOnAwakeTime", &C::playOnAwakeTime)
      .Field("points", &C::points)
      .Property("places", &C::Places, &C::SetPlaces)
      .Field("visual", &C::visual)
      .Field("looped", &C::looped)
      .Field("alwaysShow", &C::alwaysShow)
      .Field("afterLoop", &C::afterLoop)
      .Operation("PlayPath", &C::PlayPath)
      .Operation("StopPath", &C::StopPath)
      .Operation("PausePath", &C::PausePath)
      .Operation("ResumePath", &C::ResumePath)
      .Operation("IsPaused", &C::IsPaused)
      .Operation("IsPlaying", &C::IsPlaying)
      .Operation("GetCurrentWayPoint", &C::GetCurrentWayPoint)
      .Operation("SetCurrentWayPoint", &C::SetCurrentWayPoint)
      .Operation("GetCurrentTimeInWaypoint", &C::GetCurrentTimeInWaypoint)
      .Operation("SetCurrentTimeInWaypoint", &C::SetCurrentTimeInWaypoint)
      .Operation("RefreshTransform", &C::RefreshTransform)
      .Operation("UpdateTimeInSeconds", &C::UpdateTimeInSeconds)
      .Operation("PlayPathByIdx", &C::PlayPathByIdx)
      .Operation("PlayPathByIdx_CSharp", &C::PlayPathByIdx_CSharp)
      .Operation("ResetToStart", &C::ResetToStart);
}
static const Description kPathTypes(&DescribePaths);
