/*
 * Keeps two maps on one component, from object names to controls and from axis names to axes, and
 * lets callers read and change both by name. Registering a control fills the first map and, for a
 * joystick, the second as well. Lookups go through FindControl and FindAxis, which treat an entry
 * whose control is gone as none; KnownControl, KnownAxis and Asked add a warning to that. The maps
 * hold references and pointers, so a change by name reaches the live control or axis at once.
 */
#include "input/BrixTouchInput.h"

#include "core/GameObjectUtils.h"
#include "engine/Console.h"
#include "input/BrixTouchJoystick.h"

using namespace engine;

// Every lookup comes through here, so even asking for an unknown name can create the object.
// UnRegister goes by `instance_` instead and creates nothing. The maps belong to the component, so
// registrations do not carry over to a newly made one.
BrixTouchInput& BrixTouchInput::Instance() {
  if (!instance_ || IsDying(instance_)) instance_ = scenes::FindComponent<BrixTouchInput>();
  if (!instance_) instance_ = SceneObject::Create("InputManager")->AddComponent<BrixTouchInput>();
  return *instance_;
}

BrixTouchBase* BrixTouchInput::FindControl(const std::string& name) {
  auto& controls = Instance().controls;
  // A search rather than `controls[name]`, which would leave an empty entry for each unknown name.
  auto found = controls.find(name);
  return found == controls.end() ? nullptr : found->second.Get();
}

BrixTouchAxis* BrixTouchInput::FindAxis(const std::string& name) {
  auto& axes = Instance().axes;
  auto found = axes.find(name);
  return found != axes.end() && found->second.IsThere() ? found->second.axis : nullptr;
}

void BrixTouchInput::RegisterControl(BrixTouchBase& ctrl) {
  // The name is read once, at registration; a later change of the object's name is not followed.
  // Registering the same control twice also ends in the warning and leaves the entry as it is.
  Ref<BrixTouchBase>& entry = controls[ctrl.Owner().name];
  // One that ends with this frame leaves its name to the next.
  if (entry && !GameObjectUtils::EndsWithFrame(*entry))
    return console::Warning("BrixTouchInput control : " + ctrl.Owner().name + " already exists");
  entry = &ctrl;
  // Reached only by a control that got its name, so a refused joystick brings no axes. Each axis
  // is then accepted or refused for itself: two joysticks with different object names but equal
  // axis names are both found as controls, while the axes stay those of the first. A button's axis
  // is not entered here, so GetButton finds it only after a RegisterAxis call of its own.
  if (auto* joystick = dynamic_cast<BrixTouchJoystick*>(&ctrl)) {
    RegisterAxis(joystick->axisX, joystick);
    RegisterAxis(joystick->axisY, joystick);
  }
}

void BrixTouchInput::UnRegisterControl(BrixTouchBase& ctrl) {
  // A disabled control keeps its entries, even if it is about to end; lookups answer none once it
  // is gone, and the next sweep below removes them.
  if (!ctrl.Enabled()) return;
  // Goes by the control and not by its name, so a successor that has taken over the name stays
  // registered. Entries of controls that are gone are swept out along the way.
  std::erase_if(controls, [&](auto& entry) { return !entry.second || entry.second.Get() == &ctrl; });
  std::erase_if(axes, [&](auto& entry) { return !entry.second.IsThere() || entry.second.control.Get() == &ctrl; });
}

void BrixTouchInput::RegisterAxis(BrixTouchAxis& axis, BrixTouchBase* control) {
  Axis& entry = axes[axis.name];
  // An axis without a control is never replaced here; its name becomes free only through
  // UnRegisterAxis.
  if (entry.IsThere() && !(entry.control && GameObjectUtils::EndsWithFrame(*entry.control)))
    return console::Warning("BrixTouchInput axis : " + axis.name + " already exists");
  // The flag tells an axis that never had a control from one whose control is gone, since
  // `control` is empty in both cases. The axis is kept by address, not copied, so it must outlive
  // its entry or end with its control.
  entry = {&axis, control != nullptr, control};
}

// Another axis of the same name stays.
void BrixTouchInput::UnRegisterAxis(const BrixTouchAxis& axis) {
  // Searches by the axis's present name, so an axis has to leave under the name it was registered
  // with.
  auto found = axes.find(axis.name);
  if (found != axes.end() && found->second.axis == &axis) axes.erase(found);
}

// ---- by name ----

template <class T>
static T* Told(T* found, const std::string& line) {
  // Warns on each call, so a name polled every frame is reported every frame.
  if (!found) console::Warning(line);
  return found;
}
BrixTouchBase* BrixTouchInput::KnownControl(Name name) {
  return Told(FindControl(name), "BrixTouchInput : " + name + " doesn't exist");
}
BrixTouchAxis* BrixTouchInput::KnownAxis(Name name) {
  return Told(FindAxis(name), "BrixTouchInput : " + name + " doesn't exist");
}
// The same search as KnownAxis with a different line; IsIn, GetAxisSpeed and GetButtonValue use
// it.
BrixTouchAxis* BrixTouchInput::Asked(Name name) { return Told(FindAxis(name), name + " doesn't exist"); }

void BrixTouchInput::SetControlVisible(Name ctrlName, bool value) {
  // `visible` and `activated` are protected in the control, so these go through its setters, while
  // Setting writes public fields directly.
  if (B* control = KnownControl(ctrlName)) control->SetIsVisible(value);
}
bool BrixTouchInput::GetControlVisible(Name ctrlName) {
  const B* control = KnownControl(ctrlName);
  return control && control->IsVisible();
}
void BrixTouchInput::SetControlActivated(Name ctrlName, bool value) {
  if (B* control = KnownControl(ctrlName)) control->SetIsActivated(value);
}
bool BrixTouchInput::GetControlActivated(Name ctrlName) {
  const B* control = KnownControl(ctrlName);
  return control && control->IsActivated();
}
bool BrixTouchInput::GetControlSwipeOut(Name ctrlName, bool) { return Setting<&B::isSwipeOut>::Get(ctrlName); }

BrixTouchJoystick* BrixTouchInput::GetControlJoystick(Name ctrlName) {
  // None means either an unknown name or a control that is no joystick, and neither is reported.
  // SetTurnMoveSpeed and SetJoystickThumbSprite therefore do nothing silently in both cases.
  return dynamic_cast<BrixTouchJoystick*>(FindControl(ctrlName));
}
void BrixTouchInput::SetTurnMoveSpeed(Name ctrlName, float speed) {
  if (BrixTouchJoystick* joystick = GetControlJoystick(ctrlName)) joystick->tmSpeed = speed;
}
void BrixTouchInput::SetControlSprite(Name ctrlName, Sprite* spr, Color color) {
  // Paints the image on the control's own object, not a button's `remoteImage`. A button sets its
  // look again when its state is next applied, which replaces this one.
  if (B* control = FindControl(ctrlName)) B::ShowLook(control->GetComponent<Image>(), spr, color);
}
void BrixTouchInput::SetJoystickThumbSprite(Name ctrlName, Sprite* spr, Color color) {
  if (BrixTouchJoystick* joystick = GetControlJoystick(ctrlName)) B::ShowLook(joystick->thumbImage, spr, color);
}

void BrixTouchInput::SetAxisClampRotationValue(Name axisName, float min, float max) {
  // One lookup for both ends, so an unknown name is reported once. The comma keeps both
  // assignments under the condition, and the values are stored as given.
  if (A* axis = KnownAxis(axisName)) axis->minAngle = min, axis->maxAngle = max;
}
void BrixTouchInput::SetAxisDirecTransform(Name axisName, Transform* value) {
  if (A* axis = KnownAxis(axisName)) axis->SetDirectTransform(value);
}
Transform* BrixTouchInput::GetAxisDirectTransform(Name axisName) {
  const A* axis = KnownAxis(axisName);
  // None also for a known axis that has no transform; only the warning tells the two apart.
  return axis ? axis->DirectTransform() : nullptr;
}
void BrixTouchInput::ResetAxis(Name axisName) {
  // The state is left alone, so a held button still answers true to GetButton.
  if (A* axis = KnownAxis(axisName)) axis->axisValue = axis->axisSpeedValue = 0;
}

float BrixTouchInput::GetAxis(Name axisName) {
  const A* axis = KnownAxis(axisName);
  return axis ? axis->axisValue : 0;
}
float BrixTouchInput::GetAxisSpeed(Name axisName) {
  const A* axis = Asked(axisName);
  // This is the axis's `axisSpeedValue`, not the `speed` setting that SetAxisSpeed writes.
  return axis ? axis->axisSpeedValue : 0;
}
float BrixTouchInput::GetButtonValue(Name buttonName) {
  const A* axis = Asked(buttonName);
  // A released button has the value 0, so -1 keeps an unknown name apart from it.
  return axis ? axis->axisValue : -1;
}

static void DescribeInput() {
  using I = BrixTouchInput;
  // Entries without `&` are constexpr members that already hold a function pointer; with `&` they
  // would give a pointer to that pointer. SetAxisSpeed and SetAxisSensitivity both write `speed`,
  // so the later call wins, and GetAxisSensitivity reads what either of them set.
  Describe<I>("BrixTouchInput", "Component")
      .Static("Create", &I::Create)
      .Static("SetControlVisible", &I::SetControlVisible)
      .Static("GetControlVisible", &I::GetControlVisible)
      .Static("SetControlActivated", &I::SetControlActivated)
      .Static("GetControlActivated", &I::GetControlActivated)
      .Static("SetControlSwipeIn", I::SetControlSwipeIn)
      .Static("GetControlSwipeIn", I::GetControlSwipeIn)
      .Static("SetControlSwipeOut", I::SetControlSwipeOut)
      .Static("GetControlSwipeOut", &I::GetControlSwipeOut)
      .Static("SetDPadAxesCount", I::SetDPadAxesCount)
      .Static("GetDPadAxesCount", I::GetDPadAxesCount)
      .Static("GetControlJoystick", &I::GetControlJoystick)
      .Static("SetTurnMoveSpeed", &I::SetTurnMoveSpeed)
      .Static("SetControlSprite", &I::SetControlSprite)
      .Static("SetJoystickThumbSprite", &I::SetJoystickThumbSprite)
      .Static("SetButtonPressedSprite", &I::SetButtonPressedSprite)
      .Static("SetAxisSpeed", I::SetAxisSpeed)
      .Static("SetAxisSensitivity", I::SetAxisSensitivity)
      .Static("GetAxisSensitivity", I::GetAxisSensitivity)
      .Static("SetAxisGravity", I::SetAxisGravity)
      .Static("SetAxisEnabled", I::SetAxisEnabled)
      .Static("GetAxisEnabled", I::GetAxisEnabled)
      .Static("SetAxisInverted", I::SetAxisInverted)
      .Static("GetAxisInverted", I::GetAxisInverted)
      .Static("SetAxisDeadValue", I::SetAxisDeadValue)
      .Static("GetAxisDeadValue", I::GetAxisDeadValue)
      .Static("SetAxisThreshold", I::SetAxisThreshold)
      .Static("GetAxisThreshold", I::GetAxisThreshold)
      .Static("SetAxisInertia", I::SetAxisInertia)
      .Static("GetAxisInertia", I::GetAxisInertia)
      .Static("SetAxisInertiaSpeed", I::SetAxisInertiaSpeed)
      .Static("GetAxisInertiaSpeed", I::GetAxisInertiaSpeed)
      .Static("SetAxisInertiaThreshold", I::SetAxisInertiaThreshold)
      .Static("GetAxisInertiaThreshold", I::GetAxisInertiaThreshold)
      .Static("SetAxisAutoStabilization", I::SetAxisAutoStabilization)
      .Static("GetAxisAutoStabilization", I::GetAxisAutoStabilization)
      .Static("SetAxisAutoStabilizationSpeed", I::SetAxisAutoStabilizationSpeed)
      .Static("GetAxisAutoStabilizationSpeed", I::GetAxisAutoStabilizationSpeed)
      .Static("SetAxisAutoStabilizationThreshold", I::SetAxisAutoStabilizationThreshold)
      .Static("GetAxisAutoStabilizationThreshold", I::GetAxisAutoStabilizationThreshold)
      .Static("SetAxisClampRotation", I::SetAxisClampRotation)
      .Static("GetAxisClampRotation", I::GetAxisClampRotation)
      .Static("SetAxisClampRotationValue", &I::SetAxisClampRotationValue)
      .Static("SetAxisClampRotationMinValue", I::SetAxisClampRotationMinValue)
      .Static("GetAxisClampRotationMinValue", I::GetAxisClampRotationMinValue)
      .Static("SetAxisClampRotationMaxValue", I::SetAxisClampRotationMaxValue)
      .Static("GetAxisClampRotationMaxValue", I::GetAxisClampRotationMaxValue)
      .Static("SetAxisDirecTransform", &I::SetAxisDirecTransform)
      .Static("GetAxisDirectTransform", &I::GetAxisDirectTransform)
      .Static("SetAxisDirectAction", I::SetAxisDirectAction)
      .Static("GetAxisDirectAction", I::GetAxisDirectAction)
      .Static("SetAxisAffectedAxis", I::SetAxisAffectedAxis)
      .Static("GetAxisAffectedAxis", I::GetAxisAffectedAxis)
      .Static("SetAxisOverTime", I::SetAxisOverTime)
      .Static("GetAxisOverTime", I::GetAxisOverTime)
      .Static("SetAxisOverTimeStep", I::SetAxisOverTimeStep)
      .Static("GetAxisOverTimeStep", I::GetAxisOverTimeStep)
      .Static("SetAxisOverTimeMaxValue", I::SetAxisOverTimeMaxValue)
      .Static("GetAxisOverTimeMaxValue", I::GetAxisOverTimeMaxValue)
      .Static("ResetAxis", &I::ResetAxis)
      .Static("GetAxis", &I::GetAxis)
      .Static("GetAxisSpeed", &I::GetAxisSpeed)
      .Static("GetAxisDownUp", I::GetAxisDownUp)
      .Static("GetAxisDownDown", I::GetAxisDownDown)
      .Static("GetAxisDownRight", I::GetAxisDownRight)
      .Static("GetAxisDownLeft", I::GetAxisDownLeft)
      .Static("GetAxisPressedUp", I::GetAxisPressedUp)
      .Static("GetAxisPressedDown", I::GetAxisPressedDown)
      .Static("GetAxisPressedRight", I::GetAxisPressedRight)
      .Static("GetAxisPressedLeft", I::GetAxisPressedLeft)
      .Static("GetButtonDown", I::GetButtonDown)
      .Static("GetButton", I::GetButton)
      .Static("GetButtonUp", I::GetButtonUp)
      .Static("GetButtonValue", &I::GetButtonValue);
}
static const Description kInputTypes(&DescribeInput);
