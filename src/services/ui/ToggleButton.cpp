/*
 * A button that stays on or off, and shows it by dimming colours or by switching an object. Awake,
 * clicks and outside callers all go through SetToggleState, which tells OnToggle and then applies
 * the state. A press notes its time for the click that follows.
 */
#include "ui/ToggleButton.h"

#include "engine/Time.h"
#include "ui/ClickListener.h"

using namespace engine;
using K = UiEventKind;

void ToggleButton::Awake() {
  // The colours must be gathered before the state below dims or restores them.
  if (Transition == Brightness && colorCache.Empty()) colorCache.AddTree(EffectObj ? *EffectObj : Owner(), false);
  // Shows the starting state; as it does not change, OnToggle is not called.
  SetToggleState(IsToggle, true);
}

void ToggleButton::SetToggleState(bool toggle, bool ntf) {
  if (!EffectObj) EffectObj = &Owner();
  // During the call IsToggle still has the old value. The copy lets the callback replace OnToggle
  // while it runs.
  if (auto call = OnToggle; call && ntf && toggle != IsToggle) call(&Owner(), toggle);
  IsToggle = toggle;
  if (Transition == ObjActive) {
    // With ActiveWhenToggle false, the object is hidden while the button is on.
    if (EffectObj) EffectObj->SetActive(toggle == ActiveWhenToggle);
  } else {
    toggle ? colorCache.Dim(BrightnessWhenToggle) : colorCache.Restore();
  }
}

UiEventMask ToggleButton::ListensTo() const { return MaskOf(K::Down, K::Click); }

void ToggleButton::OnUiEvent(K kind, PointerEvent&) {
  if (kind == K::Down) pressTime = Time::time;
  // A click more than a second after its press does not toggle.
  if (kind != K::Click || Time::time - pressTime > 1) return;
  ClickListener::EndPress(Owner());
  SetToggleState(!IsToggle, true);
}

static void DescribeToggleButton() {
  using T = ToggleButton;
  DescribeEnum("ToggleButton.EffectType").Constant("Brightness", T::Brightness).Constant("ObjActive", T::ObjActive);
  Describe<T>("ToggleButton", "Component")
      .Field("Transition", &T::Transition)
      .Field("IsToggle", &T::IsToggle)
      .Field("BrightnessWhenToggle", &T::BrightnessWhenToggle)
      .Field("EffectObj", &T::EffectObj)
      .Field("ActiveWhenToggle", &T::ActiveWhenToggle)
      .Field("OnToggle", &T::OnToggle)
      .Field("colorCache", &T::colorCache)
      .Operation(
          "SetToggleState", +[](T& button, bool toggle) { button.SetToggleState(toggle, true); })
      .Operation("SetToggleState", &T::SetToggleState)
      .Operation("OnPointerDown", &TellListener<T, K::Down>)
      .Operation("OnPointerClick", &TellListener<T, K::Click>);
}
static const Description kToggleButtonTypes(&DescribeToggleButton);
