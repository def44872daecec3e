// A button that is held.
#pragma once

#include "input/BrixTouchBase.h"

class BrixTouchButton : public BrixTouchBase {
 public:
  engine::UiEvent<> onDown, onPressed, onUp;
  engine::UiEvent<float> onPressedValue;
  BrixTouchAxis axis{"Button", "Jump"};
  engine::Ref<engine::Sprite> normalSprite, pressedSprite, speicalSprite;
  engine::Color normalColor, pressedColor, speicalColor;
  engine::Ref<engine::Image> remoteImage;  // shows the look in place of the button's own image

  BrixTouchButton() { enableKeySimulation = true; }
  // From a press, by finger or code, to its release or a deactivation.
  bool IsOnTouch() const { return isOnTouch; }
  // Press and release by code; this works on a deactivated button, too. OnPointerUp does not release a button that a
  // finger holds.
  void OnPointerDown();
  void OnPointerUp();
  // Sets the state, and with it the look: KeyDown, KeyUp or KeySpeical.
  void OnChangePressImage(BrixTouchAxis::AxisState state);
  void ApllyState();  // the look of the current state

  void Awake() override;
  void Start() override;
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 protected:
  void UpdateControlState() override;
  void SetVisible(bool forceUnvisible) override;
  void SetActivated() override;
  void DoActionBeforeEndOfFrame() override { axis.DoGravity(); }

 private:
  void Press();
  void Release();
  void Enter(engine::PointerEvent& event);
  void PressBy(engine::PointerEvent& event);
  void ReleaseBy(engine::PointerEvent& event);

  engine::Ref<engine::Image> image_;
  engine::Ref<engine::SceneObject> previousDargObject;  // the control that a swipe came from
  bool isOnPress = false, isOnTouch = false;
};
