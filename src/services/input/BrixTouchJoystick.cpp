/*
 * Turns a finger or the keys into the place of a thumb, and that place into the values of two
 * axes. Pointer events and keys both end in MoveThumb; UpdateControlState then divides
 * thumbPosition by the radius and hands the result to StepAxes. The pointer in pointId owns the
 * stick until OnUp frees it. A dynamic joystick starts hidden: Update shows it under a new touch,
 * and the Enter event makes that finger its owner.
 */
#include "input/BrixTouchJoystick.h"

#include "engine/Input.h"
#include "engine/Time.h"
#include "input/BrixTouchPads.h"

using namespace engine;
using K = UiEventKind;

constexpr float kHalfRoot = 0.70710677f;
// On the quarter circle 45 degrees are the middle.
static Vector2 OnCircle(float value) {
  // A value of 1 gives 0 degrees and the point (1, 0), 0 gives 45 degrees, and -1 gives 90 degrees
  // and (0, 1). UpdateControlState reverses this formula, so the two must change together.
  float angle = (45 - 45 * value) * kDegToRad;
  return {std::cos(angle), std::sin(angle)};
}

float BrixTouchJoystick::GetRadius() const {
  if (radiusBase == RadiusBase::Width) return OwnRect().Size().x / 2;
  if (radiusBase == RadiusBase::Height) return OwnRect().Size().y / 2;
  return radiusBase == RadiusBase::UserDefined ? radiusBaseValue : 0;
}

// Its pivot may be in a corner.
Vector3 BrixTouchJoystick::Middle() const {
  const Vector2 middle = OwnRect().GetRect().Center();
  return OwnRect().TransformPoint({middle.x, middle.y, 0});
}

void BrixTouchJoystick::InitCurve() {
  axisX.InitDeadCurve();
  axisY.InitDeadCurve();
  InitTurnMoveCurve();
}
void BrixTouchJoystick::InitTurnMoveCurve() { tmMoveCurve = Curve::EaseInOut(0, 0, 1, 1); }

// ---- life and look ----

void BrixTouchJoystick::Awake() {
  BrixTouchBase::Awake();
  // SetVisible overwrites the anchors while an always shown joystick is in use, and needs these to
  // put it back at rest.
  settingAnchorMin = OwnRect().AnchorMin();
  settingAnchorMax = OwnRect().AnchorMax();
  if (joystickType == Dynamic) {
    GetTransform().SetAsLastSibling();
    SetIsVisible(false);
  } else if (enableKeySimulation) {
    SetVisible(visibleOnStandalone);
  }
}

void BrixTouchJoystick::Start() {
  axisX.InitAxis();
  axisY.InitAxis();
  if (enableCamera) InitCameraLookAt();
  tmpAxis = OldTmpAxis = {};
  if (isCircleMove) MoveThumb(RestPosition());  // else it would turn
  // Drag measures a thumb that does not return from this point, so it is read after the thumb has
  // been put in its resting place.
  if (thumb) noReturnPosition = thumb->Position().XY();
  pointId = PointerEvent::kNone;
  if (joystickType == Dynamic) SetIsVisible(false);
  BrixTouchBase::Start();
  if (!enableCamera || !cameraTransform || !cameraLookAt) return;
  cameraTransform->SetPosition(cameraMode == SmoothFollow
                                   ? cameraLookAt->TransformPoint({0, followHeight, -followDistance})
                                   : cameraLookAt->Position() + followOffset);
  cameraTransform->LookAt(cameraLookAt->Position());
}

void BrixTouchJoystick::InitCameraLookAt() {
  using enum CameraTargetMode;
  if (cameraTargetMode == LinkOnTag) {
    if (SceneObject* found = scenes::FindByTag(camTargetTag)) cameraLookAt = &found->GetTransform();
  } else if (cameraTargetMode == FromDirectActionAxisX) {
    cameraLookAt = axisX.DirectTransform();
  } else if (cameraTargetMode == FromDirectActionAxisY) {
    // Turning and moving uses the target of the X axis alone, so the camera follows that one even
    // when the Y axis is chosen.
    cameraLookAt = (isTurnAndMove ? axisX : axisY).DirectTransform();
  }
}

void BrixTouchJoystick::LateUpdate() {
  if (enableCamera && !cameraLookAt) InitCameraLookAt();
  BrixTouchBase::LateUpdate();
}

void BrixTouchJoystick::BlockTouches() { Owner().GetOrAddComponent<CanvasGroup>().blocksRaycasts = activated; }

void BrixTouchJoystick::SetVisible(bool shown) {
  // Nothing is shown while `visible` is off. For an always shown joystick, not shown means the
  // resting look: its old anchors, the static position and the static sprites.
  shown = shown && visible;
  if (!isAlwaysShowJoystick) {
    if (backGroundImage) backGroundImage->SetEnabled(shown);
    if (thumbImage) thumbImage->SetEnabled(shown);
  } else if (shown) {
    OwnRect().SetAnchorMin({0.5f, 0.5f});
    OwnRect().SetAnchorMax({0.5f, 0.5f});
    ShowLook(backGroundImage, backGroundSprite, backGroundColor);
    ShowLook(thumbImage, thumbSprite, thumbColor);
  } else {
    OwnRect().SetAnchorMin(settingAnchorMin);
    OwnRect().SetAnchorMax(settingAnchorMax);
    OwnRect().SetLocalPosition({staticPositionX, staticPositionY, 0});
    ShowLook(backGroundImage, staticBackGroundSprite, staticBackGroundColor);
    ShowLook(thumbImage, staticThumbSprite, staticThumbColor);
  }
  BlockTouches();
}

void BrixTouchJoystick::SetActivated() {
  BlockTouches();
  // No finger has lifted, so OnUp is told not to raise its events.
  if (!activated) OnUp(false);
}

void BrixTouchJoystick::ShowThumb(bool pressed) {
  if (joystickType != Static || !isPressState) return;
  ShowLook(thumbImage, pressed ? staticThumbSprite : thumbSprite, pressed ? staticThumbColor : thumbColor);
}

// ---- a joystick that comes to the finger ----

void BrixTouchJoystick::Update() {
  BrixTouchBase::Update();
  if (joystickType != Dynamic) return;
  Vector2 screen;
  // The order counts: FindTouch fills `screen` before the element under it is looked up, and its
  // success also proves that there is a canvas, which the call below relies on.
  if (!visible && activated && FindTouch(screen) && MayAppearOver(GetFirstUIElement(screen))) {
    SetIsVisible(true);
    Vector3 place;
    ui::ScreenPointToWorld(OwnRect(), screen, Canvas::Of(&Owner())->camera, place);
    // Shifts the joystick by the way from its middle to the finger. With its position at 100, its
    // middle at 150 and the finger at 400 it goes to 350, which brings the middle to 400.
    GetTransform().SetPosition(place + GetTransform().Position() - Middle());
  }
  if (visible && GetTouchCount() == 0) SetIsVisible(false);
}

int BrixTouchJoystick::GetTouchCount() { return Input::TouchCount(); }

bool BrixTouchJoystick::FindTouch(Vector2& screen) const {
  for (const Touch& touch : Input::Touches()) {
    if (touch.phase != TouchPhase::Began) continue;
    screen = touch.position;
    if (IsScreenPointOverArea(screen)) return true;
  }
  return false;
}

bool BrixTouchJoystick::IsScreenPointOverArea(Vector2 screen) const {
  Vector2 place;
  Canvas* canvas = Canvas::Of(&Owner());
  RectTransform* whole = canvas ? canvas->GetTransform().AsRect() : nullptr;
  if (!whole || !ui::ScreenPointToLocal(*whole, screen, canvas->camera, place)) return false;
  // Counted from the origin of the canvas's own space: (-120, 40) is left, top and top left. A
  // point with x = 0 is in neither the left nor the right half.
  bool left = place.x<0, right = place.x> 0, top = place.y > 0, bottom = place.y < 0;
  switch (joystickArea) {
    using enum JoystickArea;
    case UserDefined: return userArea && ui::ContainsScreenPoint(*userArea, screen, canvas->camera);
    case FullScreen: return true;
    case Left: return left;
    case Right: return right;
    case Top: return top;
    case Bottom: return bottom;
    case TopLeft: return top && left;
    case TopRight: return top && right;
    case BottomLeft: return bottom && left;
    case BottomRight: return bottom && right;
  }
  return false;
}

bool BrixTouchJoystick::MayAppearOver(SceneObject* element) const {
  if (!element || element->GetComponent<BrixTouchArea>()) return true;
  if (allowJoystickOverTouchPad && element->GetComponent<BrixTouchTouchPad>()) return true;
  if (!isAlwaysShowJoystick) return false;
  bool isOwnImage = element->GetComponent<Image>() && element->Parent() && element->Parent()->name == Owner().name;
  return isOwnImage || element->GetComponent<BrixTouchJoystick>();
}

// ---- the finger ----

UiEventMask BrixTouchJoystick::ListensTo() const { return MaskOf(K::Enter, K::Down, K::BeginDrag, K::Drag, K::Up); }

void BrixTouchJoystick::OnUiEvent(K kind, PointerEvent& event) {
  switch (kind) {
    case K::Enter:
      if (joystickType == Static) return;
      // A joystick that has just appeared gets no Down, as the press came before it, so Enter
      // takes the finger over. isDynamicActif stops further takeovers until OnUp.
      if (!isDynamicActif && activated && pointId == PointerEvent::kNone) {
        TakeOver(event);
        isDynamicActif = true;
        pointId = event.id;
      }
      if (!event.eligibleForClick && event.id == pointId) OnUp(true);
      return;
    case K::Down:
      // A second finger takes a joystick over that is held already.
      ShowThumb(true);
      pointId = event.id;
      onTouchStart.Raise();
      if (isNoOffsetThumb && visible) Drag(event);  // one that rests comes to the finger first
      return;
    case K::Drag: return Drag(event);
    case K::Up:
      ShowThumb(false);
      if (event.id == pointId) OnUp(true);
      return;
    default: return;
  }
}

void BrixTouchJoystick::MoveThumb(Vector2 position) {
  thumbPosition = position;
  if (thumb) thumb->SetAnchoredPosition(position);
}

// On the circle the rest is at 45 degrees, which reads as 0. A thumb at (0, 0) would have an angle
// of 0 degrees and read as a full 1.
Vector2 BrixTouchJoystick::RestPosition() const {
  return isCircleMove ? Vector2{kHalfRoot, kHalfRoot} * GetRadius() : Vector2{};
}

void BrixTouchJoystick::Drag(PointerEvent& event) {
  if (event.id != pointId) return;
  isOnDrag = isOnTouch = true;
  float radius = GetRadius();
  auto floored = [](Vector2 v) { return Vector2{std::floor(v.x), std::floor(v.y)}; };
  if (isCircleMove) {
    // Cutting off negative parts keeps the direction between 0 and 90 degrees. With radius 100 a
    // finger at (300, 300) gives 70.7 for both, floored to 70: still 45 degrees, so the value is
    // 0.
    Vector2 way{std::max(event.position.x, 0.0f), std::max(event.position.y, 0.0f)};
    return MoveThumb(floored(way.Normalized() * radius));
  }
  Canvas* canvas = Canvas::Of(&Owner());
  float scale = canvas ? canvas->GetTransform().LossyScale().x : 1;
  if (scale == 0) scale = 1;
  Vector2 offset = event.position - event.pressPosition;
  // With scale 2, a thumb released at x = 100 with offset 30 and a finger now at 120 give 20 / 2 +
  // 30 = 40. isNoOffsetThumb comes after this and wins if both are set.
  if (isNoReturnThumb) offset = (event.position - noReturnPosition) / scale + noReturnOffset;
  if (isNoOffsetThumb) offset = (event.position - Middle().XY()) / scale;
  offset = floored(offset);
  if (!axisX.enable) offset.x = 0;
  if (!axisY.enable) offset.y = 0;
  // Disabled axes are cleared before this, so they take no share of the length. With radius 50,
  // (60, 80) becomes (30, 40), but with X disabled (0, 80) becomes (0, 50).
  if (offset.Length() > radius) offset = offset.Normalized() * radius;
  MoveThumb(offset);
}

void BrixTouchJoystick::OnUp(bool real) {
  isOnDrag = isOnTouch = false;
  if (isNoReturnThumb) {
    // The next Drag goes on from this place and offset, so the thumb does not jump back to the
    // middle.
    if (thumb) noReturnPosition = thumb->Position().XY();
    noReturnOffset = thumbPosition;
  } else {
    MoveThumb(RestPosition());
    EndStates();
  }
  if (ResetAxes()) {
    tmpAxis = OldTmpAxis = {};
    if (real) onMoveEnd.Raise();
  }
  if (joystickType == Dynamic) {
    SetIsVisible(false);
    isDynamicActif = false;
  }
  pointId = PointerEvent::kNone;
  if (real) onTouchUp.Raise();
}

// ---- the end of the frame ----

void BrixTouchJoystick::FollowKeys() {
  Vector2 keys;
  if (!ReadKeys(keys)) return;
  float radius = GetRadius();
  // With radius 50 and a thumb at (10, 20), keys (1, 0) give (50, 0), but (50, 20) if the thumb
  // does not return and is being dragged.
  if (isCircleMove)
    MoveThumb(OnCircle(keys.x) * radius);
  else if (!isNoReturnThumb || isOnDrag)
    MoveThumb({keys.x != 0 || !isNoReturnThumb ? keys.x * radius : thumbPosition.x,
               keys.y != 0 || !isNoReturnThumb ? keys.y * radius : thumbPosition.y});
}

void BrixTouchJoystick::UpdateControlState() {
  if (!visible) {
    if (joystickType == Dynamic) OnUp(false);
    return;
  }
  FollowKeys();
  float radius = GetRadius();
  // A thumb at (30, 40) with radius 50 gives (0.6, 0.8). Without a radius the axes rest instead of
  // being divided by zero.
  tmpAxis = radius > 0 ? thumbPosition / radius : Vector2{};
  if (isCircleMove && radius > 0)
    tmpAxis = {std::clamp((45 - std::atan2(tmpAxis.y, tmpAxis.x) * kRadToDeg) / 45, -1.0f, 1.0f), 0};
  StepAxes(tmpAxis, {.type = ControlType::Joystick, .tellsOfStart = true});
  KeepMoveInAir();
}

void BrixTouchJoystick::KeepMoveInAir() {
  auto isInAir = [](const BrixTouchAxis& axis) { return axis.Mover() && !axis.Mover()->IsGrounded(); };
  if (isTurnAndMove) {
    // The stick is at rest, but a locked jump has to go on: DoTurnAndMove repeats tmLastMove while
    // the mover is in the air.
    if (axisX.axisValue == 0 && axisY.axisValue == 0 && tmLockInJump && isInAir(axisX)) DoTurnAndMove();
    return;
  }
  for (BrixTouchAxis* axis : {&axisX, &axisY})
    if (axis->axisValue == 0 && axis->isLockinJump && isInAir(*axis)) axis->DoDirectAction();
}

void BrixTouchJoystick::DoDirectActions() {
  if (isTurnAndMove)
    DoTurnAndMove();
  else
    TwoAxisControl::DoDirectActions();
}

void BrixTouchJoystick::DoTurnAndMove() {
  Transform* target = axisX.DirectTransform();
  if (!target) return;
  Vector2 stick{axisX.axisValue, axisY.axisValue};
  // With the curve of InitTurnMoveCurve a stick pushed halfway gives 0.5, which at the default
  // tmSpeed of 10 makes 5 units a second.
  float speed = tmMoveCurve.At(stick.Length()) * tmSpeed;
  CharacterMover* mover = axisX.Mover();
  bool steers = !mover || mover->IsGrounded() || !tmLockInJump;
  // x comes first in atan2, so the angle counts from forward: (0, 1) is 0 degrees and (1, 0) is
  // 90.
  target->SetEulerAngles({0, std::atan2(stick.x, stick.y) * kRadToDeg + tmAdditionnalRotation, 0});
  if (!mover) return target->Translate(kForward * (speed * Time::deltaTime));
  // Taken after the turn, since Forward depends on it, and kept in units per second, so each frame
  // of a jump multiplies it by its own deltaTime.
  if (steers) tmLastMove = target->Forward() * speed;
  mover->Move(tmLastMove * Time::deltaTime);
}

static void DescribeJoystick() {
  using J = BrixTouchJoystick;
  // Four of the switches are entered under two spellings that reach the same member, so both
  // entries have to be changed together.
  Describe<J>("BrixTouchJoystick", "TwoAxisControl")
      .Field("joystickType", &J::joystickType)
      .Field("joystickArea", &J::joystickArea)
      .Field("userArea", &J::userArea)
      .Field("allowJoystickOverTouchPad", &J::allowJoystickOverTouchPad)
      .Field("radiusBase", &J::radiusBase)
      .Field("radiusBaseValue", &J::radiusBaseValue)
      .Field("thumb", &J::thumb)
      .Field("backGroundImage", &J::backGroundImage)
      .Field("thumbImage", &J::thumbImage)
      .Field("isCircleMove", &J::isCircleMove)
      .Field("isNoReturnThumb", &J::isNoReturnThumb)
      .Field("isNoOffsetThumb", &J::isNoOffsetThumb)
      .Field("isAlwaysShowJoystick", &J::isAlwaysShowJoystick)
      .Field("isPressState", &J::isPressState)
      .Field("IsNoReturnThumb", &J::isNoReturnThumb)
      .Field("IsNoOffsetThumb", &J::isNoOffsetThumb)
      .Field("IsAlwaysShowJoystick", &J::isAlwaysShowJoystick)
      .Field("IsPressState", &J::isPressState)
      .Field("backGroundSprite", &J::backGroundSprite)
      .Field("backGroundColor", &J::backGroundColor)
      .Field("thumbSprite", &J::thumbSprite)
      .Field("thumbColor", &J::thumbColor)
      .Field("staticBackGroundSprite", &J::staticBackGroundSprite)
      .Field("staticBackGroundColor", &J::staticBackGroundColor)
      .Field("staticThumbSprite", &J::staticThumbSprite)
      .Field("staticThumbColor", &J::staticThumbColor)
      .Field("staticPositionX", &J::staticPositionX)
      .Field("staticPositionY", &J::staticPositionY)
      .Field("isTurnAndMove", &J::isTurnAndMove)
      .Field("tmLockInJump", &J::tmLockInJump)
      .Field("tmSpeed", &J::tmSpeed)
      .Field("tmAdditionnalRotation", &J::tmAdditionnalRotation)
      .Field("tmMoveCurve", &J::tmMoveCurve);
}
static const Description kJoystickTypes(&DescribeJoystick);
