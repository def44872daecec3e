#include "input/BrixTouchInput.h"

#include "engine/Console.h"
#include "input/BrixTouchJoystick.h"

using namespace engine;

BrixTouchInput& BrixTouchInput::Instance() {
  if (!instance_ || IsDying(instance_)) instance_ = scenes::FindComponent<BrixTouchInput>();
  if (!instance_) instance_ = SceneObject::Create("InputManager")->AddComponent<BrixTouchInput>();
  return *instance_;
}

BrixTouchBase* BrixTouchInput::FindControl(const std::string& name) {
  auto& controls = Instance().controls;
  auto found = controls.find(name);
  return found == controls.end() ? nullptr : found->second.Get();
}

BrixTouchAxis* BrixTouchInput::FindAxis(const std::string& name) {
  auto& axes = Instance().axes;
  auto found = axes.find(name);
  return found == axes.end() || !found->second.control ? nullptr : found->second.axis;
}

void BrixTouchInput::RegisterControl(BrixTouchBase& ctrl) {
  Ref<BrixTouchBase>& entry = controls[ctrl.Owner().name];
  if (entry) return console::Warning("BrixTouchInput control : " + ctrl.Owner().name + " already exists");
  entry = &ctrl;
  if (auto* joystick = dynamic_cast<BrixTouchJoystick*>(&ctrl)) {
    RegisterAxis(ctrl, joystick->axisX);
    RegisterAxis(ctrl, joystick->axisY);
  }
}

void BrixTouchInput::RegisterAxis(BrixTouchBase& ctrl, BrixTouchAxis& axis) {
  Axis& entry = axes[axis.name];
  if (entry.control) return console::Warning("BrixTouchInput axis : " + axis.name + " already exists");
  entry = {&ctrl, &axis};
}

void BrixTouchInput::UnRegister(BrixTouchBase* ctrl) {
  if (!instance_ || !ctrl->Enabled()) return;
  std::erase_if(instance_->controls, [&](auto& entry) { return !entry.second || entry.second.Get() == ctrl; });
  std::erase_if(instance_->axes,
                [&](auto& entry) { return !entry.second.control || entry.second.control.Get() == ctrl; });
}

// ---- by name ----

static void Create() {}  // it is made when it is first needed

template <class T>
static T* Known(T* found, const std::string& name) {
  if (!found) console::Warning("BrixTouchInput : " + name + " doesn't exist");
  return found;
}

template <class C>
static C* Find(const std::string& name) {
  if constexpr (std::is_same_v<C, BrixTouchAxis>)
    return Known(BrixTouchInput::FindAxis(name), name);
  else
    return Known(BrixTouchInput::FindControl(name), name);
}

template <class C, auto field, class T>
static void SetField(const std::string& name, T value) {
  if (C* found = Find<C>(name)) found->*field = value;
}
template <class C, auto field, class T, int otherwise>
static T GetField(const std::string& name) {
  C* found = Find<C>(name);
  return found ? found->*field : static_cast<T>(otherwise);
}

template <class C, auto field>
static void AddSetting(Describe<BrixTouchInput>& type, const char* set, const char* get) {
  using T = std::remove_cvref_t<decltype(std::declval<C>().*field)>;
  constexpr int kOtherwise = std::is_floating_point_v<T> ? -1 : 0;
  type.Static(set, &SetField<C, field, T>);
  if (get) type.Static(get, &GetField<C, field, T, kOtherwise>);
}

static void SetControlVisible(const std::string& ctrlName, bool value) {
  if (auto* control = Find<BrixTouchBase>(ctrlName)) control->SetIsVisible(value);
}
static bool GetControlVisible(const std::string& ctrlName) {
  auto* control = Find<BrixTouchBase>(ctrlName);
  return control && control->IsVisible();
}
static void SetControlActivated(const std::string& ctrlName, bool value) {
  if (auto* control = Find<BrixTouchBase>(ctrlName)) control->SetIsActivated(value);
}
static bool GetControlActivated(const std::string& ctrlName) {
  auto* control = Find<BrixTouchBase>(ctrlName);
  return control && control->IsActivated();
}
static BrixTouchJoystick* GetControlJoystick(const std::string& ctrlName) {
  return dynamic_cast<BrixTouchJoystick*>(BrixTouchInput::FindControl(ctrlName));
}
static void ShowOn(Image* image, Sprite* sprite, Color color) {
  if (!image) return;
  image->SetSprite(sprite);
  image->color = color;
}
static void SetControlSprite(const std::string& ctrlName, Sprite* spr, Color color) {
  if (BrixTouchBase* control = BrixTouchInput::FindControl(ctrlName))
    ShowOn(control->GetComponent<Image>(), spr, color);
}
static void SetJoystickThumbSprite(const std::string& ctrlName, Sprite* spr, Color color) {
  if (BrixTouchJoystick* joystick = GetControlJoystick(ctrlName)) ShowOn(joystick->thumbImage, spr, color);
}
static void SetButtonPressedSprite(const std::string&, Sprite*, Color) {}
static void SetTurnMoveSpeed(const std::string& ctrlName, float speed) {
  if (BrixTouchJoystick* joystick = GetControlJoystick(ctrlName)) joystick->tmSpeed = speed;
}

static void SetAxisClampRotationValue(const std::string& axisName, float min, float max) {
  if (auto* axis = Find<BrixTouchAxis>(axisName)) axis->minAngle = min, axis->maxAngle = max;
}
static void SetAxisDirecTransform(const std::string& axisName, Transform* value) {
  if (auto* axis = Find<BrixTouchAxis>(axisName)) axis->SetDirectTransform(value);
}
static Transform* GetAxisDirectTransform(const std::string& axisName) {
  auto* axis = Find<BrixTouchAxis>(axisName);
  return axis ? axis->DirectTransform() : nullptr;
}
// Sets the axis to 0 at once, even when inertia still carries it.
static void ResetAxis(const std::string& axisName) {
  if (auto* axis = Find<BrixTouchAxis>(axisName)) axis->axisValue = axis->axisSpeedValue = 0;
}

static BrixTouchAxis* Asked(const std::string& name) {
  BrixTouchAxis* axis = BrixTouchInput::FindAxis(name);
  if (!axis) console::Warning(name + " doesn't exist");
  return axis;
}
static float GetAxis(const std::string& axisName) {
  auto* axis = Find<BrixTouchAxis>(axisName);
  return axis ? axis->axisValue : 0;
}
static float GetAxisSpeed(const std::string& axisName) {
  BrixTouchAxis* axis = Asked(axisName);
  return axis ? axis->axisSpeedValue : 0;
}
template <BrixTouchAxis::AxisState... states>
static bool IsIn(const std::string& name) {
  BrixTouchAxis* axis = Asked(name);
  return axis && ((axis->axisState == states) || ...);
}
static float GetButtonValue(const std::string& buttonName) {
  BrixTouchAxis* axis = Asked(buttonName);
  return axis ? axis->axisValue : -1;
}

static void DescribeInput() {
  using A = BrixTouchAxis;
  using B = BrixTouchBase;
  Describe<BrixTouchInput> type("BrixTouchInput", "Component");
  type.Static("Create", &Create)
      .Static("SetControlVisible", &SetControlVisible)
      .Static("GetControlVisible", &GetControlVisible)
      .Static("SetControlActivated", &SetControlActivated)
      .Static("GetControlActivated", &GetControlActivated)
      .Static("GetControlJoystick", &GetControlJoystick)
      .Static("SetControlSprite", &SetControlSprite)
      .Static("SetJoystickThumbSprite", &SetJoystickThumbSprite)
      .Static("SetButtonPressedSprite", &SetButtonPressedSprite)
      .Static("SetTurnMoveSpeed", &SetTurnMoveSpeed);
  AddSetting<B, &B::isSwipeIn>(type, "SetControlSwipeIn", "GetControlSwipeIn");
  AddSetting<B, &B::isSwipeOut>(type, "SetControlSwipeOut", "GetControlSwipeOut");
  AddSetting<B, &B::dPadAxisCount>(type, "SetDPadAxesCount", "GetDPadAxesCount");

  AddSetting<A, &A::speed>(type, "SetAxisSpeed", nullptr);
  AddSetting<A, &A::speed>(type, "SetAxisSensitivity", "GetAxisSensitivity");
  AddSetting<A, &A::gravity>(type, "SetAxisGravity", nullptr);
  AddSetting<A, &A::enable>(type, "SetAxisEnabled", "GetAxisEnabled");
  AddSetting<A, &A::invertedAxis>(type, "SetAxisInverted", "GetAxisInverted");
  AddSetting<A, &A::deadValue>(type, "SetAxisDeadValue", "GetAxisDeadValue");
  AddSetting<A, &A::axisThreshold>(type, "SetAxisThreshold", "GetAxisThreshold");
  AddSetting<A, &A::isEnertia>(type, "SetAxisInertia", "GetAxisInertia");
  AddSetting<A, &A::inertia>(type, "SetAxisInertiaSpeed", "GetAxisInertiaSpeed");
  AddSetting<A, &A::inertiaThreshold>(type, "SetAxisInertiaThreshold", "GetAxisInertiaThreshold");
  AddSetting<A, &A::isAutoStab>(type, "SetAxisAutoStabilization", "GetAxisAutoStabilization");
  AddSetting<A, &A::autoStabSpeed>(type, "SetAxisAutoStabilizationSpeed", "GetAxisAutoStabilizationSpeed");
  AddSetting<A, &A::autoStabThreshold>(type, "SetAxisAutoStabilizationThreshold", "GetAxisAutoStabilizationThreshold");
  AddSetting<A, &A::isClampRotation>(type, "SetAxisClampRotation", "GetAxisClampRotation");
  AddSetting<A, &A::minAngle>(type, "SetAxisClampRotationMinValue", "GetAxisClampRotationMinValue");
  AddSetting<A, &A::maxAngle>(type, "SetAxisClampRotationMaxValue", "GetAxisClampRotationMaxValue");
  AddSetting<A, &A::directAction>(type, "SetAxisDirectAction", "GetAxisDirectAction");
  AddSetting<A, &A::axisInfluenced>(type, "SetAxisAffectedAxis", "GetAxisAffectedAxis");
  AddSetting<A, &A::isValueOverTime>(type, "SetAxisOverTime", "GetAxisOverTime");
  AddSetting<A, &A::overTimeStep>(type, "SetAxisOverTimeStep", "GetAxisOverTimeStep");
  AddSetting<A, &A::maxOverTimeValue>(type, "SetAxisOverTimeMaxValue", "GetAxisOverTimeMaxValue");
  type.Static("SetAxisClampRotationValue", &SetAxisClampRotationValue)
      .Static("SetAxisDirecTransform", &SetAxisDirecTransform)
      .Static("GetAxisDirectTransform", &GetAxisDirectTransform)
      .Static("ResetAxis", &ResetAxis)
      .Static("GetAxis", &GetAxis)
      .Static("GetAxisSpeed", &GetAxisSpeed)
      .Static("GetAxisDownUp", &IsIn<A::DownUp>)
      .Static("GetAxisDownDown", &IsIn<A::DownDown>)
      .Static("GetAxisDownRight", &IsIn<A::DownRight>)
      .Static("GetAxisDownLeft", &IsIn<A::DownLeft>)
      .Static("GetAxisPressedUp", &IsIn<A::PressUp>)
      .Static("GetAxisPressedDown", &IsIn<A::PressDown>)
      .Static("GetAxisPressedRight", &IsIn<A::PressRight>)
      .Static("GetAxisPressedLeft", &IsIn<A::PressLeft>)
      .Static("GetButtonDown", &IsIn<A::Down>)
      .Static("GetButton", &IsIn<A::Down, A::Press>)
      .Static("GetButtonUp", &IsIn<A::Up>)
      .Static("GetButtonValue", &GetButtonValue);
}
static const Description kInputTypes(&DescribeInput);
