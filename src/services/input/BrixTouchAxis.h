// The value channel of a touch control: shapes what the finger gives, and may move an object of the scene directly.
#pragma once

#include <string>

#include "engine/Curve.h"
#include "engine/SceneObject.h"

// What an axis can drive besides a plain transform. Nothing in the game is either of them yet.
class CharacterMover : public engine::Component {
 public:
  virtual void Move(engine::Vector3 way) = 0;
  virtual bool IsGrounded() const = 0;
};
class ForceBody : public engine::Component {
 public:
  virtual void AddForce(engine::Vector3 force, bool inOwnSpace) = 0;
  virtual void AddTorque(engine::Vector3 torque, bool inOwnSpace) = 0;
};

class BrixTouchAxis {
 public:
  enum AxisState : int {
    None,
    Down,
    Press,
    Up,
    DownUp,
    DownDown,
    DownLeft,
    DownRight,
    PressUp,
    PressDown,
    PressLeft,
    PressRight,
    // Set from outside, for a button's look.
    KeyDown,
    KeyUp,
    KeySpeical
  };
  enum AxisValueMethod : int { Classical, Curve };
  enum DirectAction : int {
    Rotate,
    RotateLocal,
    Translate,
    TranslateLocal,
    Scale,
    Force,
    RelativeForce,
    Torque,
    RelativeTorque,
    Jump
  };
  enum AxisInfluenced : int { X, Y, Z };
  enum ActionOn : int { OnDown, OnPress };

  std::string name;     // by which BrixTouchInput finds the axis
  std::string keyAxis;  // the axis of the keyboard or game pad that can stand in for the finger
  bool enable = true, invertedAxis = false;
  float speed = 15;
  float axisThreshold = 0.5f;  // the value from which on a joystick counts as pushed up, down, left or right

  AxisValueMethod valueMethod = Classical;
  float deadValue = 0.1f;
  engine::Curve curveValue;
  bool isEnertia = false;
  float inertia = 0, inertiaThreshold = 0.08f;
  bool isValueOverTime = false;  // grows while held
  float overTimeStep = 1, maxOverTimeValue = 1;

  DirectAction directAction = Rotate;
  AxisInfluenced axisInfluenced = X;
  ActionOn actionOn = OnPress;
  bool autoLinkTagPlayer = false;
  std::string autoTag = "Player";
  bool isAutoStab = false;
  float autoStabThreshold = 0.01f, autoStabSpeed = 10;
  bool isClampRotation = false;
  float maxAngle = 90, minAngle = 90;  // degrees; the lower one counts downward
  bool isLockinJump = false;
  float gravity = 0;

  // What comes out.
  float axisValue = 0, axisSpeedValue = 0;
  AxisState axisState = None;

  BrixTouchAxis() = default;
  explicit BrixTouchAxis(const std::string& axisName, const std::string& key = {})
      : name(axisName), keyAxis(key.empty() ? axisName : key) {}

  engine::Transform* DirectTransform() const { return directTransform; }
  void SetDirectTransform(engine::Transform* target);
  CharacterMover* Mover() const { return directCharacterController; }

  void InitAxis();
  // Once a frame, for a control with two axes; only a joystick's value is shaped.
  void UpdateAxis(float realValue, bool isOnDrag, bool isJoystick, bool deltaTime = true);
  void UpdateButton();
  // Keeps the value while inertia still carries it.
  void ResetAxis();
  void DoDirectAction();
  void DoGravity();
  void InitDeadCurve();
  engine::Vector3 GetInfluencedAxis() const;
  float GetAngle() const;
  void Repoint();

 private:
  void FindPlayer();
  void ComputAxisValue(float value, bool isJoystick, bool isOnDrag, bool deltaTime);
  void DoMove(engine::Vector3 way);
  void DoAngleLimitation();
  void DoAutoStabilisation();

  engine::Ref<engine::SceneObject> player;
  engine::Ref<engine::Transform> directTransform;
  engine::Ref<CharacterMover> directCharacterController;
  engine::Ref<ForceBody> directRigidBody;
  engine::Vector3 lastMove;
  float startAngle = 0, currentGravity = 0;
  bool isJump = false;
};
