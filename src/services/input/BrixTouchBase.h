// What all touch controls of the race screen share. A control records its touch when the pointer's events arrive, and
// turns it into values, states and events at the end of the frame.
#pragma once

#include "engine/Ui.h"
#include "input/BrixTouchAxis.h"

void DescribeTouchBase();

struct ComponentExtensions {
  // None for a component outside of the interface.
  static engine::RectTransform* rectTransform(const engine::Component& component) {
    return component.GetTransform().AsRect();
  }
};

class BrixTouchBase : public engine::Component, public engine::UiListener {
 public:
  using ControlType = BrixTouchAxis::ControlType;
  enum RectAnchor : int {
    UserDefined,
    BottomLeft,
    BottomCenter,
    BottonRight,
    CenterLeft,
    Center,
    CenterRight,
    TopLeft,
    TopCenter,
    TopRight
  };
  enum DPadAxis : int { Two_Axis, Four_Axis };
  enum CameraMode : int { Follow, SmoothFollow };
  enum class CameraTargetMode : int { UserDefined, LinkOnTag, FromDirectActionAxisX, FromDirectActionAxisY };

  // `visible`: the control is drawn. `activated`: it reacts to touches; when the component is enabled again, this is
  // what it was at creation.
  bool IsVisible() const { return visible; }
  void SetIsVisible(bool value);
  bool IsActivated() const { return activated; }
  void SetIsActivated(bool value);

  RectAnchor Anchor() const { return anchor; }
  void SetAnchor(RectAnchor value);
  engine::Vector2 AnchorOffet() const { return anchorOffet; }
  void SetAnchorOffet(engine::Vector2 value);
  void SetAnchorPosition();

  int pointId = engine::PointerEvent::kNone;  // the pointer that holds it; none also for a press made by code
  bool isOnDrag = false;
  bool isSwipeIn = false;   // takes over a drag that began elsewhere
  bool isSwipeOut = false;  // a finger that slides off goes on holding it
  bool allowEnter = false;  // a button is pressed by a finger that slides onto it
  bool isUnregisterAtDisable = false;
  bool useFixedUpdate = false;
  // With both set, the keyboard or game pad moves the control while nobody touches it.
  bool enableKeySimulation = false, allowSimulationStandalone = false;
  bool visibleOnStandalone = true;  // whether a joystick is drawn on a desktop
  DPadAxis dPadAxisCount = Two_Axis;

  // A camera that follows something.
  bool enableCamera = false;
  CameraMode cameraMode = Follow;
  CameraTargetMode cameraTargetMode = CameraTargetMode::UserDefined;
  std::string camTargetTag = "Player", autoCamTag = "MainCamera";
  bool autoLinkTagCam = true;
  engine::Ref<engine::Transform> cameraTransform, cameraLookAt;
  engine::Vector3 followOffset{0, 6, -6};
  bool enableWallDetection = false;  // a smooth camera stays in front of walls that would hide its target
  float followDistance = 10, followHeight = 5, followRotationDamping = 5, followHeightDamping = 5;

  void Awake() override;
  void Start() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void Update() override;
  void FixedUpdate() override;
  void LateUpdate() override;

  // The topmost interface object under a point of the screen.
  static engine::SceneObject* GetFirstUIElement(engine::Vector2 position);
  // Does nothing without an image.
  static void ShowLook(engine::Image* image, engine::Sprite* sprite, engine::Color color);

 protected:
  virtual void UpdateControlState() {}
  virtual void SetVisible(bool forceUnvisible) {}
  virtual void SetActivated() {}
  virtual void DoActionBeforeEndOfFrame() {}
  engine::RectTransform& OwnRect() const { return *engine::Needed(ComponentExtensions::rectTransform(*this)); }
  // Takes the pointer's press and drag.
  void TakeOver(engine::PointerEvent& event);

  bool visible = true, activated = true;

 private:
  friend void DescribeTouchBase();
  engine::Routine EndFrames();
  void FinishFrame();

  RectAnchor anchor = UserDefined;
  engine::Vector2 anchorOffet;
  bool created_ = false, visibleAtStart = true, activatedAtStart = true;
  bool due_ = false;
  engine::RoutineHandle frames_;
};

// A control with two axes and their events.
class TwoAxisControl : public BrixTouchBase {
 public:
  engine::UiEvent<> onMoveStart, onMoveEnd, onTouchStart, onTouchUp;
  engine::UiEvent<engine::Vector2> onMove, onMoveSpeed;
  engine::UiEvent<> OnDownUp, OnDownDown, OnDownLeft, OnDownRight, OnPressUp, OnPressDown, OnPressLeft, OnPressRight;
  BrixTouchAxis axisX{"Horizontal"}, axisY{"Vertical"};

  bool IsOnTouch() const { return isOnTouch; }

 protected:
  struct Kind {
    ControlType type;   // a joystick's values are shaped, and it has directions from a threshold on
    bool tellsOfStart;  // `onMoveStart` with the first value
  };
  // One frame: both axes, what they move, the events.
  void StepAxes(engine::Vector2 raw, Kind kind);
  virtual void DoDirectActions();
  // Reads the key axes into `raw`. False when keys may not stand in for the finger.
  bool ReadKeys(engine::Vector2& raw);
  void EndStates();
  // Sets the values to 0 and answers true, unless inertia still carries them.
  bool ResetAxes();
  void DropTouch();
  void DoActionBeforeEndOfFrame() override;

  engine::Vector2 tmpAxis, OldTmpAxis;
  bool isOnTouch = false;

 private:
  void StepState(BrixTouchAxis& axis, float before, ControlType type, bool isX);
};
