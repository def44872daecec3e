// The touch controls of the scene by the name of their object, and the joysticks' axes by theirs.
#pragma once

#include <map>
#include <string>

#include "input/BrixTouchBase.h"

class BrixTouchJoystick;

class BrixTouchInput : public engine::Component {
  using A = BrixTouchAxis;
  using B = BrixTouchBase;
  using Name = const std::string&;

 public:
  // Found in the scene, or made there.
  static BrixTouchInput& Instance();
  static void Create() {}  // Instance is enough
  // Of two controls with one name, the first is found by it.
  static void Register(BrixTouchBase* ctrl) { Instance().RegisterControl(*ctrl); }
  // A control that is only disabled stays registered.
  static void UnRegister(BrixTouchBase* ctrl) {
    if (instance_) instance_->UnRegisterControl(*ctrl);
  }
  // A joystick brings its axes along.
  void RegisterControl(BrixTouchBase& ctrl);
  void UnRegisterControl(BrixTouchBase& ctrl);
  // An axis without a control has to leave before it ends.
  void RegisterAxis(BrixTouchAxis& axis, BrixTouchBase* control = nullptr);
  void UnRegisterAxis(const BrixTouchAxis& axis);

  // None for a name that nobody has, or whose control is gone.
  static BrixTouchBase* FindControl(Name name);
  static BrixTouchAxis* FindAxis(Name name);

 private:
  // As above, with a line for a name that nobody has.
  static B* KnownControl(Name name);
  static A* KnownAxis(Name name);
  static A* Asked(Name name);

  template <auto field>
  struct Setting;
  template <class C, class T, T C::*field>
  struct Setting<field> {
    static C* Find(Name name) {
      if constexpr (std::is_same_v<C, A>)
        return KnownAxis(name);
      else
        return KnownControl(name);
    }
    static void Set(Name name, T value) {
      if (C* found = Find(name)) found->*field = value;
    }
    static T Get(Name name) {
      C* found = Find(name);
      return found ? found->*field : static_cast<T>(std::is_floating_point_v<T> ? -1 : 0);
    }
  };
  template <A::AxisState... states>
  static bool IsIn(Name name) {
    const A* axis = Asked(name);
    return axis && ((axis->axisState == states) || ...);
  }

 public:
  // ---- controls by name. For one that nobody has, these do nothing and answer false or none. ----
  static void SetControlVisible(Name ctrlName, bool value);
  static bool GetControlVisible(Name ctrlName);
  static void SetControlActivated(Name ctrlName, bool value);
  static bool GetControlActivated(Name ctrlName);
  static constexpr auto SetControlSwipeIn = &Setting<&B::isSwipeIn>::Set;
  static constexpr auto GetControlSwipeIn = &Setting<&B::isSwipeIn>::Get;
  static constexpr auto SetControlSwipeOut = &Setting<&B::isSwipeOut>::Set;
  static bool GetControlSwipeOut(Name ctrlName, bool value = false);  // `value` does not count
  static constexpr auto SetDPadAxesCount = &Setting<&B::dPadAxisCount>::Set;
  static constexpr auto GetDPadAxesCount = &Setting<&B::dPadAxisCount>::Get;
  static BrixTouchJoystick* GetControlJoystick(Name ctrlName);
  static void SetTurnMoveSpeed(Name ctrlName, float speed);
  static void SetControlSprite(Name ctrlName, engine::Sprite* spr, engine::Color color);
  static void SetJoystickThumbSprite(Name ctrlName, engine::Sprite* spr, engine::Color color);
  static void SetButtonPressedSprite(Name ctrlName, engine::Sprite* spr, engine::Color color) {}

  // ---- settings of axes by name. One that nobody has answers false, -1 or none. ----
  static constexpr auto SetAxisSpeed = &Setting<&A::speed>::Set;
  static constexpr auto SetAxisSensitivity = &Setting<&A::speed>::Set;
  static constexpr auto GetAxisSensitivity = &Setting<&A::speed>::Get;
  static constexpr auto SetAxisGravity = &Setting<&A::gravity>::Set;
  static constexpr auto SetAxisEnabled = &Setting<&A::enable>::Set;
  static constexpr auto GetAxisEnabled = &Setting<&A::enable>::Get;
  static constexpr auto SetAxisInverted = &Setting<&A::invertedAxis>::Set;
  static constexpr auto GetAxisInverted = &Setting<&A::invertedAxis>::Get;
  static constexpr auto SetAxisDeadValue = &Setting<&A::deadValue>::Set;
  static constexpr auto GetAxisDeadValue = &Setting<&A::deadValue>::Get;
  static constexpr auto SetAxisThreshold = &Setting<&A::axisThreshold>::Set;
  static constexpr auto GetAxisThreshold = &Setting<&A::axisThreshold>::Get;
  static constexpr auto SetAxisInertia = &Setting<&A::isEnertia>::Set;
  static constexpr auto GetAxisInertia = &Setting<&A::isEnertia>::Get;
  static constexpr auto SetAxisInertiaSpeed = &Setting<&A::inertia>::Set;
  static constexpr auto GetAxisInertiaSpeed = &Setting<&A::inertia>::Get;
  static constexpr auto SetAxisInertiaThreshold = &Setting<&A::inertiaThreshold>::Set;
  static constexpr auto GetAxisInertiaThreshold = &Setting<&A::inertiaThreshold>::Get;
  static constexpr auto SetAxisAutoStabilization = &Setting<&A::isAutoStab>::Set;
  static constexpr auto GetAxisAutoStabilization = &Setting<&A::isAutoStab>::Get;
  static constexpr auto SetAxisAutoStabilizationSpeed = &Setting<&A::autoStabSpeed>::Set;
  static constexpr auto GetAxisAutoStabilizationSpeed = &Setting<&A::autoStabSpeed>::Get;
  static constexpr auto SetAxisAutoStabilizationThreshold = &Setting<&A::autoStabThreshold>::Set;
  static constexpr auto GetAxisAutoStabilizationThreshold = &Setting<&A::autoStabThreshold>::Get;
  static constexpr auto SetAxisClampRotation = &Setting<&A::isClampRotation>::Set;
  static constexpr auto GetAxisClampRotation = &Setting<&A::isClampRotation>::Get;
  static void SetAxisClampRotationValue(Name axisName, float min, float max);
  static constexpr auto SetAxisClampRotationMinValue = &Setting<&A::minAngle>::Set;
  static constexpr auto GetAxisClampRotationMinValue = &Setting<&A::minAngle>::Get;
  static constexpr auto SetAxisClampRotationMaxValue = &Setting<&A::maxAngle>::Set;
  static constexpr auto GetAxisClampRotationMaxValue = &Setting<&A::maxAngle>::Get;
  static void SetAxisDirecTransform(Name axisName, engine::Transform* value);
  static engine::Transform* GetAxisDirectTransform(Name axisName);
  static constexpr auto SetAxisDirectAction = &Setting<&A::directAction>::Set;
  static constexpr auto GetAxisDirectAction = &Setting<&A::directAction>::Get;
  static constexpr auto SetAxisAffectedAxis = &Setting<&A::axisInfluenced>::Set;
  static constexpr auto GetAxisAffectedAxis = &Setting<&A::axisInfluenced>::Get;
  static constexpr auto SetAxisOverTime = &Setting<&A::isValueOverTime>::Set;
  static constexpr auto GetAxisOverTime = &Setting<&A::isValueOverTime>::Get;
  static constexpr auto SetAxisOverTimeStep = &Setting<&A::overTimeStep>::Set;
  static constexpr auto GetAxisOverTimeStep = &Setting<&A::overTimeStep>::Get;
  static constexpr auto SetAxisOverTimeMaxValue = &Setting<&A::maxOverTimeValue>::Set;
  static constexpr auto GetAxisOverTimeMaxValue = &Setting<&A::maxOverTimeValue>::Get;

  // ---- what axes and buttons say. One that nobody has answers false or 0, and -1 as a button's value. ----
  static void ResetAxis(Name axisName);  // to 0 at once, even when inertia still carries it
  static float GetAxis(Name axisName);
  static float GetAxisSpeed(Name axisName);
  static constexpr auto GetAxisDownUp = &IsIn<A::DownUp>;
  static constexpr auto GetAxisDownDown = &IsIn<A::DownDown>;
  static constexpr auto GetAxisDownRight = &IsIn<A::DownRight>;
  static constexpr auto GetAxisDownLeft = &IsIn<A::DownLeft>;
  static constexpr auto GetAxisPressedUp = &IsIn<A::PressUp>;
  static constexpr auto GetAxisPressedDown = &IsIn<A::PressDown>;
  static constexpr auto GetAxisPressedRight = &IsIn<A::PressRight>;
  static constexpr auto GetAxisPressedLeft = &IsIn<A::PressLeft>;
  static constexpr auto GetButtonDown = &IsIn<A::Down>;
  static constexpr auto GetButton = &IsIn<A::Down, A::Press>;
  static constexpr auto GetButtonUp = &IsIn<A::Up>;
  static float GetButtonValue(Name buttonName);

 private:
  struct Axis {
    BrixTouchAxis* axis = nullptr;
    bool hasControl = false;
    engine::Ref<BrixTouchBase> control;  // the axis ends with it
    bool IsThere() const { return axis && (control || !hasControl); }
  };
  std::map<std::string, engine::Ref<BrixTouchBase>> controls;
  std::map<std::string, Axis> axes;
  static inline engine::Ref<BrixTouchInput> instance_;
};
