// The value channel of a touch control: shapes what the finger gives, and may move an object of the scene directly.
#pragma once

#include <string>

#include "engine/Curve.h"
#include "engine/Rigidbody.h"

// What an axis can drive besides a plain transform and a body. Nothing in the game is one yet.
class CharacterMover : public engine::Component {
 public:
  virtual void Move(engine::Vector3 way) = 0;
  virtual bool IsGrounded() const = 0;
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
  enum class ActionOn : int { Down, Press };
  enum class ControlType : int { Joystick, TouchPad, DPad, Button };  // whose axis it is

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
  ActionOn actionOn = ActionOn::Press;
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
  void UpdateAxis(float realValue, bool isOnDrag, ControlType type, bool deltaTime = true);
  void ComputAxisValue(float realValue, ControlType type, bool isOnDrag, bool deltaTime);
  void UpdateButton();
  // Keeps the value while inertia still carries it.
  void ResetAxis();
  void DoDirectAction();
  void DoAngleLimitation();
  void DoGravity();
  void DoAutoStabilisation();
  void InitDeadCurve();
  engine::Vector3 GetInfluencedAxis() const;
  float GetAngle() const;
  void Repoint();

 private:
  void FindPlayer();
  void DoMove(engine::Vector3 way);

  engine::Ref<engine::SceneObject> player;
  engine::Ref<engine::Transform> directTransform;
  engine::Ref<CharacterMover> directCharacterController;
  engine::Ref<engine::Rigidbody> directRigidBody;
  engine::Vector3 lastMove;
  float startAngle = 0, currentGravity = 0;
  bool isJump = false;
};
