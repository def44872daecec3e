/*
 * Turns a pointer's press, a call by code or a simulated key into one run of axis states: Down,
 * Press, Up, None. Pointer events and code set Down or Up at once and raise onDown or onUp.
 * UpdateControlState then moves Down on to Press and Up on to None, and raises onPressed while the
 * button is held. `isOnTouch` refuses a second press and keeps the keys out meanwhile, and
 * `pointId` decides whose release counts.
 */
#include "input/BrixTouchButton.h"

#include "engine/Input.h"

using namespace engine;
using K = UiEventKind;
using Axis = BrixTouchAxis;

void BrixTouchButton::Awake() {
  BrixTouchBase::Awake();
  image_ = remoteImage ? remoteImage.Get() : GetComponent<Image>();
}

void BrixTouchButton::Start() {
  axis.InitAxis();
  BrixTouchBase::Start();
  isOnPress = false;
  if (enableKeySimulation) SetVisible(visibleOnStandalone);
}

void BrixTouchButton::SetVisible(bool) {
  if (image_) image_->SetEnabled(visible);
}

void BrixTouchButton::SetActivated() {
  // Deactivation goes straight to None without passing Up, so onUp is not raised here.
  if (activated) return;
  isOnPress = isOnTouch = false;
  axis.axisState = Axis::None;
  axis.axisValue = 0;
  ApllyState();
}

void BrixTouchButton::OnChangePressImage(Axis::AxisState state) {
  axis.axisState = state;
  ApllyState();
}

// A released button keeps its look until somebody sets another.
void BrixTouchButton::ApllyState() {
  switch (axis.axisState) {
    case Axis::Down:
    case Axis::Press:
    case Axis::KeyDown: return ShowLook(image_, pressedSprite, pressedColor);
    case Axis::None:
    case Axis::KeyUp: return ShowLook(image_, normalSprite, normalColor);
    case Axis::KeySpeical: return ShowLook(image_, speicalSprite, speicalColor);
    // Up ends here and changes nothing. With key simulation on, UpdateControlState can reach None
    // and put the normal look back at the end of the same frame.
    default: return;
  }
}

// ---- press and release ----

void BrixTouchButton::Press() {
  axis.ResetAxis();
  axis.axisState = Axis::Down;
  // Stays false until UpdateControlState has seen Down, so a press and release within one frame
  // raise onDown and onUp but no onPressed.
  isOnPress = false;
  isOnTouch = true;
  onDown.Raise();
  ApllyState();
  axis.UpdateButton();
}

void BrixTouchButton::Release() {
  isOnPress = isOnTouch = false;
  axis.axisState = Axis::Up;
  axis.axisValue = 0;
  onUp.Raise();
  ApllyState();
}

void BrixTouchButton::OnPointerDown() {
  if (isOnTouch) return;
  pointId = PointerEvent::kNone;
  Press();
}

void BrixTouchButton::OnPointerUp() {
  if (pointId != PointerEvent::kNone) return;
  Release();
  previousDargObject = nullptr;
}

void BrixTouchButton::PressBy(PointerEvent& event) {
  if (!activated || isOnTouch) return;
  pointId = event.id;
  Press();
}

void BrixTouchButton::ReleaseBy(PointerEvent& event) {
  if (event.id != pointId) return;
  Release();
  // The swipe took the press away from its first control, so that one gets its Up from here. The
  // link is cleared before sending, so it is passed on once.
  if (Ref<SceneObject> origin = std::exchange(previousDargObject, nullptr)) EventSystem::Send(origin, K::Up, event);
}

void BrixTouchButton::Enter(PointerEvent& event) {
  if (isSwipeIn && !isOnTouch && event.dragging && event.dragTarget && event.dragTarget.Get() != &Owner() &&
      event.dragTarget->GetComponent<BrixTouchBase>()) {
    // Kept before TakeOver, which takes the pointer's drag for this button.
    previousDargObject = event.dragTarget;
    TakeOver(event);
    PressBy(event);
  }
  if (allowEnter && !isOnTouch && event.eligibleForClick) PressBy(event);
}

UiEventMask BrixTouchButton::ListensTo() const { return MaskOf(K::Enter, K::Down, K::Up, K::Exit); }

void BrixTouchButton::OnUiEvent(K kind, PointerEvent& event) {
  if (kind == K::Enter) return Enter(event);
  if (kind == K::Down) return PressBy(event);
  if (kind == K::Up) return ReleaseBy(event);
  // A finger that slides off lets go.
  bool isHeld = axis.axisState == Axis::Press || axis.axisState == Axis::KeyDown;
  // Down is not among the held states: sliding off counts only once a frame's end has made it
  // Press.
  if (kind == K::Exit && event.id == pointId && isHeld && !isSwipeOut) ReleaseBy(event);
}

// ---- the end of the frame ----

void BrixTouchButton::UpdateControlState() {
  if (axis.axisState == Axis::Down) {
    isOnPress = true;
    axis.axisState = Axis::Press;
  }
  if (isOnPress) {
    axis.UpdateButton();
    onPressed.Raise();
    onPressedValue.Raise(axis.axisValue);
  }
  if (axis.axisState == Axis::Up) {
    isOnPress = false;
    axis.axisState = Axis::None;
  }
  if (!enableKeySimulation || !activated || !visible || isOnTouch) return;
  bool isHeld = Input::GetKey(axis.keyAxis == "Jump" ? "space" : axis.keyAxis);
  // A short tap still runs through all states: Down in one frame, then Press at the top of the
  // next and, with the key up again, Up just below. KeyDown, KeyUp and KeySpeical match neither
  // case, so a look set by code is not disturbed by keys.
  if (isHeld && axis.axisState == Axis::None) {
    axis.ResetAxis();
    onDown.Raise();
    axis.axisState = Axis::Down;
  } else if (!isHeld && axis.axisState == Axis::Press) {
    axis.axisState = Axis::Up;
    axis.axisValue = 0;
    onUp.Raise();
  }
  axis.UpdateButton();
  ApllyState();
}

static void DescribeButton() {
  using B = BrixTouchButton;
  Describe<B>("BrixTouchButton", "BrixTouchBase")
      .Field("onDown", &B::onDown)
      .Field("onPressed", &B::onPressed)
      .Field("onPressedValue", &B::onPressedValue)
      .Field("onUp", &B::onUp)
      .Field("axis", &B::axis)
      .Field("normalSprite", &B::normalSprite)
      .Field("normalColor", &B::normalColor)
      .Field("pressedSprite", &B::pressedSprite)
      .Field("pressedColor", &B::pressedColor)
      .Field("speicalSprite", &B::speicalSprite)
      .Field("speicalColor", &B::speicalColor)
      .Field("remoteImage", &B::remoteImage)
      .Property("IsOnTouch", &B::IsOnTouch)
      .Operation("OnPointerDown", &B::OnPointerDown)
      .Operation("OnPointerUp", &B::OnPointerUp)
      .Operation("OnChangePressImage", &B::OnChangePressImage);
}
static const Description kButtonTypes(&DescribeButton);
