/*
 * Gives the touch controls their common life, a frame cycle and a following camera, and adds the
 * handling of two axes. Each frame, or each physics step with useFixedUpdate, FinishFrame runs the
 * early actions and marks an update as due; the routine EndFrames then calls UpdateControlState.
 * For two axes, StepAxes shapes the raw input, drives the targets and raises the move events,
 * after which StepState settles the direction of each axis. Changes of visibility and activation
 * are only stored until Awake has run.
 */
#include "input/BrixTouchBase.h"

#include "engine/Collider.h"
#include "engine/Input.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "input/BrixTouchInput.h"

using namespace engine;

// ---- shown, active, in its place ----

void BrixTouchBase::SetIsVisible(bool value) {
  if (visible == value) return;
  visible = value;
  // SetVisible gets true for hiding as well; the new state is in `visible`, which must therefore
  // be set first.
  if (created_) SetVisible(true);
}

void BrixTouchBase::SetIsActivated(bool value) {
  if (activated == value) return;
  activated = value;
  if (created_) SetActivated();
}

void BrixTouchBase::SetAnchor(RectAnchor value) {
  if (anchor == value) return;
  anchor = value;
  SetAnchorPosition();
}

void BrixTouchBase::SetAnchorOffet(Vector2 value) {
  if (anchorOffet == value) return;
  anchorOffet = value;
  SetAnchorPosition();
}

void BrixTouchBase::SetAnchorPosition() {
  RectTransform* rect = GetTransform().AsRect();
  if (anchor == UserDefined || !rect) return;
  // The anchors count from 1, in rows of three: 9 gives column 2 and row 2, the upper right
  // corner. With a size of 200 by 100 and an offset of 10 each way, the position becomes -110,
  // -60.
  int column = (anchor - 1) % 3, row = (anchor - 1) / 3;  // from the left, from below
  // The side of the parent it clings to, and from there inward.
  auto inward = [](int place) { return place == 0 ? 1.0f : place == 2 ? -1.0f : 0.0f; };
  Vector2 half = rect->Size() * 0.5f;
  Vector2 corner{static_cast<float>(column) / 2, static_cast<float>(row) / 2};
  rect->SetAnchorMin(corner);
  rect->SetAnchorMax(corner);
  // In the middle column or row the offset is used as it is, and the size plays no part.
  rect->SetAnchoredPosition({column == 1 ? anchorOffet.x : inward(column) * (half.x + anchorOffet.x),
                             row == 1 ? anchorOffet.y : inward(row) * (half.y + anchorOffet.y)});
}

// ---- life ----

void BrixTouchBase::Awake() {
  if (!allowSimulationStandalone) enableKeySimulation = false;
  visibleAtStart = visible;
  activatedAtStart = activated;
  created_ = true;
  if (!isUnregisterAtDisable) BrixTouchInput::Register(this);
}

void BrixTouchBase::Start() {
  if (!enableCamera || !autoLinkTagCam) return;
  SceneObject* camera = scenes::FindByTag(autoCamTag);
  cameraTransform = camera ? &camera->GetTransform() : nullptr;
}

void BrixTouchBase::OnEnable() {
  if (isUnregisterAtDisable) BrixTouchInput::Register(this);
  // The setters do nothing when the value is unchanged, as it can be at the first start; hence the
  // extra call for a hidden control.
  SetIsVisible(visibleAtStart);
  if (!visible) SetVisible(true);  // it may never have been seen
  SetIsActivated(activatedAtStart);
}

void BrixTouchBase::OnDisable() {
  if (isUnregisterAtDisable) BrixTouchInput::UnRegister(this);
  // Remembered before hiding, or the control would come back hidden. activatedAtStart is not
  // updated here, so OnEnable goes back to the value it already held.
  visibleAtStart = visible;
  SetIsVisible(false);
  SetIsActivated(false);
}

void BrixTouchBase::OnDestroy() { BrixTouchInput::UnRegister(this); }

// ---- the frame ----

void BrixTouchBase::Update() {
  if (!useFixedUpdate) FinishFrame();
}
void BrixTouchBase::FixedUpdate() {
  if (useFixedUpdate) FinishFrame();
}

void BrixTouchBase::FinishFrame() {
  DoActionBeforeEndOfFrame();
  due_ = true;
  // The routine ends when the control's object is hidden, and when a listener throws: then it is started again.
  if (!frames_ || frames_->done) frames_ = StartRoutine(EndFrames());
}

Routine BrixTouchBase::EndFrames() {
  for (;;) {
    if (useFixedUpdate)
      co_yield NextPhysicsStep();
    else
      co_yield EndOfFrame();
    // Clearing the mark first allows one update at most for each FinishFrame, and leaves no mark
    // behind when a listener throws.
    if (std::exchange(due_, false)) UpdateControlState();
  }
}

// Where the way from one place to another first meets something. What it begins in does not count.
static Vector3 FirstWall(Vector3 from, Vector3 to) {
  const Vector3 way = to - from;
  // `free` is the fraction of the way before the wall: 0.3 of a way of 10 stops after 3. The first
  // wall with more than 0 decides, so the order in which Along gives them matters.
  for (const Collider* wall : Collider::Along({from, way}, 1))
    if (const float free = Meets({from, {}}, way, wall->WorldBox()).value_or(1); free > 0) return from + way * free;
  return to;
}

void BrixTouchBase::LateUpdate() {
  if (!enableCamera) return;
  if (autoLinkTagCam && !cameraTransform)
    if (SceneObject* camera = scenes::FindByTag(autoCamTag)) cameraTransform = &camera->GetTransform();
  if (!cameraTransform || !cameraLookAt) return;
  Vector3 target = cameraLookAt->Position();
  if (cameraMode == Follow) {
    cameraTransform->SetPosition(target + followOffset);
  } else {
    float yaw = cameraTransform->EulerAngles().y;
    // Turns by a share of the remaining angle: a damping of 2 at 0.02 s covers 4 percent of it.
    // The limit of 1 keeps a long frame from turning too far.
    yaw += DeltaAngle(yaw, cameraLookAt->EulerAngles().y) * Clamp01(followRotationDamping * Time::deltaTime);
    float height = Lerp(cameraTransform->Position().y, target.y + followHeight, followHeightDamping * Time::deltaTime);
    // Lies behind the target as seen along the yaw. The wall test starts above the target and
    // changes only x and z; the damped height stays.
    Vector3 place = target - Quaternion::Euler(0, yaw, 0) * kForward * followDistance;
    if (enableWallDetection) place = FirstWall(target + kUp, {place.x, height, place.z});
    cameraTransform->SetPosition({place.x, height, place.z});
  }
  cameraTransform->LookAt(target);
}

SceneObject* BrixTouchBase::GetFirstUIElement(Vector2 position) {
  Graphic* top = EventSystem::GraphicAt(position);
  return top ? &top->Owner() : nullptr;
}

void BrixTouchBase::ShowLook(Image* image, Sprite* sprite, Color color) {
  if (!image) return;
  image->SetSprite(sprite);
  image->color = color;
}

void BrixTouchBase::TakeOver(PointerEvent& event) {
  event.dragTarget = &Owner();
  event.pressTarget = &Owner();
}

// ---- two axes ----

void TwoAxisControl::DoActionBeforeEndOfFrame() {
  axisX.DoGravity();
  axisY.DoGravity();
}

void TwoAxisControl::DoDirectActions() {
  using A = BrixTouchAxis;
  // StepAxes calls this before StepState sets the new states, so an action on Down runs one step
  // after the push begins, and only once, as the state then turns to a Press.
  if (axisX.actionOn == A::ActionOn::Press || axisX.axisState == A::DownLeft || axisX.axisState == A::DownRight)
    axisX.DoDirectAction();
  if (axisY.actionOn == A::ActionOn::Press || axisY.axisState == A::DownUp || axisY.axisState == A::DownDown)
    axisY.DoDirectAction();
}

void TwoAxisControl::StepAxes(Vector2 raw, Kind kind) {
  OldTmpAxis = {axisX.axisValue, axisY.axisValue};
  axisX.UpdateAxis(raw.x, isOnDrag, kind.type);
  axisY.UpdateAxis(raw.y, isOnDrag, kind.type);
  // `before` is a copy, so StepState still gets the earlier values if a listener's work leads to
  // DropTouch, which clears OldTmpAxis.
  Vector2 value{axisX.axisValue, axisY.axisValue}, before = OldTmpAxis;
  bool moved = value != Vector2{}, movedBefore = Dot(before, before) >= 1e-10f;
  // The end is told once, at the step in which both values have reached 0; with inertia that is
  // after the fading.
  if (moved) {
    if (kind.tellsOfStart && !movedBefore) onMoveStart.Raise();
    DoDirectActions();
    onMove.Raise({axisX.axisValue, axisY.axisValue});
    onMoveSpeed.Raise({axisX.axisSpeedValue, axisY.axisSpeedValue});
  } else if (movedBefore) {
    onMoveEnd.Raise();
  }
  StepState(axisX, before.x, kind.type, true);
  StepState(axisY, before.y, kind.type, false);
}

void TwoAxisControl::StepState(BrixTouchAxis& axis, float before, ControlType type, bool isX) {
  using A = BrixTouchAxis;
  float value = axis.axisValue;
  // With a threshold of 0.5, a joystick going 0.3, 0.6, 0.2 to the right gives None, DownRight and
  // PressRight: once begun, a direction lasts until the value is exactly 0. Other controls begin
  // at the first value that is not 0.
  bool begins = type == ControlType::Joystick
                    ? std::abs(before) < axis.axisThreshold && std::abs(value) >= axis.axisThreshold
                    : before == 0 && value != 0;
  if (!begins && axis.axisState == A::None) return;
  if (value == 0) {
    axis.axisState = A::None;
    return;
  }
  // States and events tell of the finger's direction, also on an inverted axis.
  bool up = (axis.invertedAxis ? -value : value) > 0;
  struct Way {
    A::AxisState state;
    UiEvent<>& event;
  } ways[2][2][2] = {
      {{{A::PressDown, OnPressDown}, {A::PressUp, OnPressUp}}, {{A::DownDown, OnDownDown}, {A::DownUp, OnDownUp}}},
      {{{A::PressLeft, OnPressLeft}, {A::PressRight, OnPressRight}},
       {{A::DownLeft, OnDownLeft}, {A::DownRight, OnDownRight}}}};
  Way& way = ways[isX][begins][up];
  axis.axisState = way.state;
  way.event.Raise();
}

bool TwoAxisControl::ReadKeys(Vector2& raw) {
  // A finger goes before the keys. On false, `raw` and isOnDrag keep what they had.
  if (!enableKeySimulation || isOnTouch || !activated || !visible) return false;
  raw = {axisX.enable ? Input::GetAxis(axisX.keyAxis) : 0, axisY.enable ? Input::GetAxis(axisY.keyAxis) : 0};
  isOnDrag = raw != Vector2{};
  return true;
}

void TwoAxisControl::EndStates() { axisX.axisState = axisY.axisState = BrixTouchAxis::None; }

// Inertia on one axis keeps both from being reset, and false tells the caller so.
bool TwoAxisControl::ResetAxes() {
  if (axisX.isEnertia || axisY.isEnertia) return false;
  axisX.ResetAxis();
  axisY.ResetAxis();
  return true;
}

// Raises no events, and leaves the values of the axes themselves as they are.
void TwoAxisControl::DropTouch() {
  isOnDrag = isOnTouch = false;
  tmpAxis = OldTmpAxis = {};
  EndStates();
}

void DescribeTouchBase() {
  using B = BrixTouchBase;
  using T = TwoAxisControl;
  // The fields whose names begin with "starts" write the stored values directly, while the
  // properties go through the setters and so also change a control that is already running.
  Describe<B>("BrixTouchBase", "Component")
      .Field("startsVisible", &B::visible)
      .Field("startsActivated", &B::activated)
      .Property("visible", &B::IsVisible, &B::SetIsVisible)
      .Property("activated", &B::IsActivated, &B::SetIsActivated)
      .Field("startsAtAnchor", &B::anchor)
      .Field("startsAtOffset", &B::anchorOffet)
      .Property("anchor", &B::Anchor, &B::SetAnchor)
      .Property("anchorOffet", &B::AnchorOffet, &B::SetAnchorOffet)
      .Field("isSwipeIn", &B::isSwipeIn)
      .Field("isSwipeOut", &B::isSwipeOut)
      .Field("allowEnter", &B::allowEnter)
      .Field("isUnregisterAtDisable", &B::isUnregisterAtDisable)
      .Field("useFixedUpdate", &B::useFixedUpdate)
      .Field("enableKeySimulation", &B::enableKeySimulation)
      .Field("allowSimulationStandalone", &B::allowSimulationStandalone)
      .Field("visibleOnStandalone", &B::visibleOnStandalone)
      .Field("dPadAxisCount", &B::dPadAxisCount)
      .Field("enableCamera", &B::enableCamera)
      .Field("cameraMode", &B::cameraMode)
      .Field("cameraTargetMode", &B::cameraTargetMode)
      .Field("camTargetTag", &B::camTargetTag)
      .Field("autoCamTag", &B::autoCamTag)
      .Field("autoLinkTagCam", &B::autoLinkTagCam)
      .Field("cameraTransform", &B::cameraTransform)
      .Field("cameraLookAt", &B::cameraLookAt)
      .Field("followOffset", &B::followOffset)
      .Field("enableWallDetection", &B::enableWallDetection)
      .Field("followDistance", &B::followDistance)
      .Field("followHeight", &B::followHeight)
      .Field("followRotationDamping", &B::followRotationDamping)
      .Field("followHeightDamping", &B::followHeightDamping);
  Describe<T>("TwoAxisControl", "BrixTouchBase")
      .Field("onMoveStart", &T::onMoveStart)
      .Field("onMove", &T::onMove)
      .Field("onMoveSpeed", &T::onMoveSpeed)
      .Field("onMoveEnd", &T::onMoveEnd)
      .Field("onTouchStart", &T::onTouchStart)
      .Field("onTouchUp", &T::onTouchUp)
      .Field("OnDownUp", &T::OnDownUp)
      .Field("OnDownDown", &T::OnDownDown)
      .Field("OnDownLeft", &T::OnDownLeft)
      .Field("OnDownRight", &T::OnDownRight)
      .Field("OnPressUp", &T::OnPressUp)
      .Field("OnPressDown", &T::OnPressDown)
      .Field("OnPressLeft", &T::OnPressLeft)
      .Field("OnPressRight", &T::OnPressRight)
      .Field("axisX", &T::axisX)
      .Field("axisY", &T::axisY);
}
static const Description kTouchBaseTypes(&DescribeTouchBase);
