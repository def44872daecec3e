/*
 * Turns touches into axis values in two ways, and marks the ground for dynamic joysticks. Pointer
 * events write tmpAxis for the finger in pointId, and UpdateControlState passes it to StepAxes.
 * The touch pad reports movement and clears tmpAxis after each step; the direction pad reports a
 * place as -1, 0 or 1 and keeps it while the finger is down. In both, keys replace what the finger
 * gave whenever ReadKeys succeeds.
 */
#include "input/BrixTouchPads.h"

#include "engine/Screen.h"

using namespace engine;
using K = UiEventKind;

static float Sign(float value) { return value > 0 ? 1.0f : value < 0 ? -1.0f : 0.0f; }

// ---- touch pad ----

void BrixTouchTouchPad::Start() {
  BrixTouchBase::Start();
  tmpAxis = OldTmpAxis = {};
  axisX.InitAxis();
  axisY.InitAxis();
}

void BrixTouchTouchPad::OnEnable() {
  BrixTouchBase::OnEnable();
  if (enableKeySimulation) SetVisible(visibleOnStandalone);
}

// Transparent, so that it goes on taking touches.
void BrixTouchTouchPad::SetVisible(bool) {
  // The argument is not read: `visible` alone decides, and showing sets the default Color{}
  // whatever colour the image had.
  if (auto* image = GetComponent<Image>()) image->color = visible ? Color{} : Color{0, 0, 0, 0};
}

void BrixTouchTouchPad::SetActivated() {
  if (activated) return;
  DropTouch();
  ResetAxes();
  pointId = PointerEvent::kNone;
}

void BrixTouchTouchPad::RememberPlace(const PointerEvent& event) {
  ui::ScreenPointToLocal(OwnRect(), event.position, event.pressCamera, lastTouchPosition);
  ui::ScreenPointToWorld(OwnRect(), event.position, event.pressCamera, lastTouchWorldPosition);
}

void BrixTouchTouchPad::Press(PointerEvent& event) {
  // The first finger keeps the pad: a second Down is ignored while it is held. On the joystick the
  // latest finger wins.
  if (!activated || isOnTouch) return;
  axisX.axisState = BrixTouchAxis::Down;
  tmpAxis = event.delta;
  isOut = false;
  isOnTouch = true;
  pointId = event.id;
  RememberPlace(event);
  onTouchStart.Raise();
}

void BrixTouchTouchPad::Drag(PointerEvent& event) {
  if (!activated || isOut) return;
  isOnTouch = isOnDrag = true;
  RememberPlace(event);
  tmpAxis = event.delta;
  // 32 pixels at 160 dpi, a fifth of an inch, become 20. A dpi of 0 leaves the movement in pixels.
  if (isDPI && Screen::dpi > 0) tmpAxis = tmpAxis / Screen::dpi * 100;
  if (!axisX.enable) tmpAxis.x = 0;
  if (!axisY.enable) tmpAxis.y = 0;
}

void BrixTouchTouchPad::Release(PointerEvent& event) {
  DropTouch();
  lastTouchPosition = {};
  lastTouchWorldPosition = {};
  if (ResetAxes()) onMoveEnd.Raise();
  onTouchUp.Raise();
  // Emptied before sending, so the Up goes only once to the control that the swipe came from,
  // which must also learn of the release.
  if (Ref<SceneObject> origin = std::exchange(previousDargObject, nullptr)) EventSystem::Send(origin, K::Up, event);
  pointId = PointerEvent::kNone;
}

void BrixTouchTouchPad::Enter(PointerEvent& event) {
  if (!isSwipeIn || axisX.axisState != BrixTouchAxis::None || !activated || isOnTouch) return;
  for (SceneObject* other : {event.dragTarget.Get(), event.pressTarget.Get()})
    if (other && other != &Owner()) {
      previousDargObject = other;
      break;
    }
  TakeOver(event);
  Press(event);
}

UiEventMask BrixTouchTouchPad::ListensTo() const {
  return MaskOf(K::BeginDrag, K::Drag, K::Enter, K::Down, K::Up, K::Exit);
}

void BrixTouchTouchPad::OnUiEvent(K kind, PointerEvent& event) {
  if (kind == K::Enter) return Enter(event);
  if (kind == K::Down) return Press(event);
  // Enter and Down may bring a new pointer and are handled before this; the other events count
  // only for the pointer that is held.
  if (event.id != pointId) return;
  if (kind == K::BeginDrag) onMoveStart.Raise();
  if (kind == K::Drag) Drag(event);
  if (kind == K::Exit && !isSwipeOut) isOut = true;
  if (kind == K::Up || (kind == K::Exit && !isSwipeOut)) Release(event);
}

void BrixTouchTouchPad::UpdateControlState() {
  if (Vector2 keys; ReadKeys(keys)) tmpAxis = {Sign(keys.x), Sign(keys.y)};
  StepAxes(tmpAxis, {.type = ControlType::TouchPad, .tellsOfStart = false});
  // A movement counts for one frame. A finger that lies still sends no Drag, and without this its
  // last movement would be repeated.
  tmpAxis = {};
}

// ---- direction pad ----

void BrixTouchDPad::Start() {
  BrixTouchBase::Start();
  tmpAxis = OldTmpAxis = {};
  axisX.InitAxis();
  axisY.InitAxis();
  if (enableKeySimulation) SetVisible(visibleOnStandalone);
}

void BrixTouchDPad::SetVisible(bool) {
  if (auto* image = GetComponent<Image>()) image->SetEnabled(visible);
}

void BrixTouchDPad::SetActivated() {
  if (activated) return;
  DropTouch();
  ResetAxes();
  pointId = PointerEvent::kNone;
}

void BrixTouchDPad::GetTouchDirection(const PointerEvent& event) {
  Vector2 place;
  ui::ScreenPointToLocal(OwnRect(), event.position, event.pressCamera, place);
  place = place - OwnRect().GetRect().Center();            // its pivot may be in a corner
  Vector2 cell = OwnRect().Size() / (buttonSizeCoef * 2);  // half of the middle one
  auto side = [](float at, float half) { return at > half ? 1.0f : at < -half ? -1.0f : 0.0f; };
  auto isBeside = [](float at, float half) { return at > -half && at < half; };
  tmpAxis = {side(place.x, cell.x), side(place.y, cell.y)};
  // Four axes keep the diagonals. With a size of 300 and a coefficient of 3, half the middle cell
  // is 50, and a finger at (100, 80) gives (1, 1) here; otherwise the two lines below make it (0,
  // 0), so the corners count for nothing.
  if (dPadAxisCount == Four_Axis) return;
  if (!isBeside(place.y, cell.y)) tmpAxis.x = 0;
  if (!isBeside(place.x, cell.x)) tmpAxis.y = 0;
}

UiEventMask BrixTouchDPad::ListensTo() const { return MaskOf(K::Drag, K::Down, K::Up); }

void BrixTouchDPad::OnUiEvent(K kind, PointerEvent& event) {
  if (kind == K::Down) {
    if (!activated || isOnTouch) return;
    onTouchStart.Raise();
    pointId = event.id;
  }
  // A Down passes this check as well, having just set pointId, so a press gives a direction before
  // any drag.
  if (event.id != pointId) return;
  if (kind == K::Up) {
    DropTouch();
    if (ResetAxes()) onMoveEnd.Raise();
    pointId = PointerEvent::kNone;
    onTouchUp.Raise();
  } else if (activated) {
    isOnTouch = isOnDrag = true;
    GetTouchDirection(event);
  }
}

void BrixTouchDPad::UpdateControlState() {
  if (Vector2 keys; ReadKeys(keys))
    tmpAxis = {Sign(keys.x), Sign(keys.y)};
  else if (!isOnTouch)
    tmpAxis = {};  // keys no longer count, and one may still be down
  StepAxes(tmpAxis, {.type = ControlType::DPad, .tellsOfStart = true});
}

// ---- touch area ----

void BrixTouchArea::Awake() {
  if (auto* image = GetComponent<Graphic>()) image->rendererAlpha = show ? 1 : 0;
}

void BrixTouchArea::ApplyPreset(AreaPreset preset) {
  RectTransform* rect = GetTransform().AsRect();
  RectTransform* parent = rect && rect->Parent() ? rect->Parent()->AsRect() : nullptr;
  if (preset < TopLeft || preset > BottomRight || !parent) return;
  Vector2 corner{preset == TopRight || preset == BottomRight ? 1.0f : 0.0f,
                 preset == TopLeft || preset == TopRight ? 1.0f : 0.0f};
  rect->SetAnchorMin(corner);
  rect->SetAnchorMax(corner);
  rect->SetSize(parent->Size() * 0.5f);
  // This fits a pivot in the middle. In a parent of 800 by 600 the area is 400 by 300, and
  // TopRight moves it by (-200, -150) from the corner, so that it lies just inside.
  rect->SetAnchoredPosition(rect->SizeDelta() * Vector2{0.5f - corner.x, 0.5f - corner.y});
}

static void DescribePads() {
  Describe<BrixTouchTouchPad>("BrixTouchTouchPad", "TwoAxisControl")
      .Field("isDPI", &BrixTouchTouchPad::isDPI)
      .ReadOnly("lastTouchWorldPosition", &BrixTouchTouchPad::lastTouchWorldPosition);
  Describe<BrixTouchDPad>("BrixTouchDPad", "TwoAxisControl").Field("buttonSizeCoef", &BrixTouchDPad::buttonSizeCoef);
  Describe<BrixTouchArea>("BrixTouchArea", "Component")
      .Field("show", &BrixTouchArea::show)
      .Operation("ApplyPreset", &BrixTouchArea::ApplyPreset);
}
static const Description kPadTypes(&DescribePads);
