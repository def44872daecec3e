// Surfaces that tell how a finger moves on them, or which way it presses.
#pragma once

#include "input/BrixTouchBase.h"

// Reports the finger's movement in each frame, seen or not.
class BrixTouchTouchPad : public TwoAxisControl {
 public:
  bool isDPI = false;  // in hundredths of an inch instead of pixels
  // While it is held: in the pad's own rectangle, and in the world on its plane. Otherwise zero.
  engine::Vector2 lastTouchPosition;
  engine::Vector3 lastTouchWorldPosition;

  BrixTouchTouchPad() { axisX.speed = axisY.speed = 1; }
  void Start() override;
  void OnEnable() override;
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 protected:
  void UpdateControlState() override;
  void SetVisible(bool forceUnvisible) override;
  void SetActivated() override;

 private:
  void Press(engine::PointerEvent& event);
  void Drag(engine::PointerEvent& event);
  void Release(engine::PointerEvent& event);
  void Enter(engine::PointerEvent& event);
  void RememberPlace(const engine::PointerEvent& event);
  engine::Ref<engine::SceneObject> previousDargObject;  // the control that a swipe came from
  bool isOut = false;
};

// A cross of four or eight directions, drawn as one image.
class BrixTouchDPad : public TwoAxisControl {
 public:
  float buttonSizeCoef = 3;  // the middle cell is the rectangle's size divided by this

  BrixTouchDPad() { enableKeySimulation = true; }
  void Start() override;
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 protected:
  void UpdateControlState() override;
  void SetVisible(bool forceUnvisible) override;
  void SetActivated() override;

 private:
  void GetTouchDirection(const engine::PointerEvent& event);
};

// Ground on which a dynamic joystick may appear. The area counts for the finger also while it is not drawn.
class BrixTouchArea : public engine::Component {
 public:
  enum AreaPreset : int { Choose, TopLeft, TopRight, BottomLeft, BottomRight };
  bool show = true;
  void Awake() override;
  // Into a quarter of its parent.
  void ApplyPreset(AreaPreset preset);
};
