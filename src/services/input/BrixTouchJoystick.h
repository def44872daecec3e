// The stick that steers: in its place, or wherever a finger touches its area.
#pragma once

#include "input/BrixTouchBase.h"

class BrixTouchJoystick : public TwoAxisControl {
 public:
  enum JoystickType : int { Dynamic, Static };
  enum class RadiusBase : int { Width, Height, UserDefined };
  enum class JoystickArea : int {
    UserDefined,
    FullScreen,
    Left,
    Right,
    Top,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight
  };

  JoystickType joystickType = Static;
  JoystickArea joystickArea = JoystickArea::FullScreen;
  engine::Ref<engine::RectTransform> userArea;
  bool allowJoystickOverTouchPad = false;
  RadiusBase radiusBase = RadiusBase::Width;
  float radiusBaseValue = 0;
  engine::Ref<engine::RectTransform> thumb;
  engine::Ref<engine::Image> backGroundImage, thumbImage;

  bool isCircleMove = false;          // the thumb runs on a quarter circle, and only X has a value
  bool isNoReturnThumb = false;       // it stays where it was released
  bool isNoOffsetThumb = false;       // it jumps under the finger
  bool isAlwaysShowJoystick = false;  // a dynamic one rests in sight
  bool isPressState = false;          // a static one changes its thumb's look while pressed

  engine::Ref<engine::Sprite> backGroundSprite, thumbSprite, staticBackGroundSprite, staticThumbSprite;
  engine::Color backGroundColor, thumbColor, staticBackGroundColor, staticThumbColor;
  float staticPositionX = 0, staticPositionY = 0;

  // The X axis's target turns to where the stick points, and goes there.
  bool isTurnAndMove = false, tmLockInJump = false;
  float tmSpeed = 10, tmAdditionnalRotation = 0;
  engine::Curve tmMoveCurve;

  BrixTouchJoystick() { enableKeySimulation = true; }
  float GetRadius() const;
  engine::Vector2 ThumbPosition() const { return thumbPosition; }
  static int GetTouchCount();
  // Lets go; with `real` the events tell of it.
  void OnUp(bool real);
  void InitCameraLookAt();
  void DoTurnAndMove();
  // Smooth curves, for layouts that want them in place of straight ones.
  void InitCurve();
  void InitTurnMoveCurve();

  void Awake() override;
  void Start() override;
  void Update() override;
  void LateUpdate() override;
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 protected:
  void UpdateControlState() override;
  void SetVisible(bool shown) override;
  void SetActivated() override;
  void DoDirectActions() override;

 private:
  void Drag(engine::PointerEvent& event);
  void MoveThumb(engine::Vector2 position);
  engine::Vector3 Middle() const;
  engine::Vector2 RestPosition() const;
  void FollowKeys();
  void KeepMoveInAir();
  bool FindTouch(engine::Vector2& screen) const;
  bool IsScreenPointOverArea(engine::Vector2 screen) const;
  bool MayAppearOver(engine::SceneObject* element) const;
  void BlockTouches();
  void ShowThumb(bool pressed);

  engine::Vector2 thumbPosition;  // from the middle
  engine::Vector2 noReturnPosition, noReturnOffset;
  engine::Vector2 settingAnchorMin{0.5f, 0.5f}, settingAnchorMax{0.5f, 0.5f};
  engine::Vector3 tmLastMove;
  bool isDynamicActif = false;  // it has taken a pointer
};
