// A button with two states.
#pragma once

#include <functional>

#include "ui/GraphicColors.h"

class ToggleButton : public engine::Component, public engine::UiListener {
 public:
  enum EffectType : int { Brightness, ObjActive };

  EffectType Transition = Brightness;  // how it shows that it is on
  bool IsToggle = false;
  float BrightnessWhenToggle = 0;
  engine::Ref<engine::SceneObject> EffectObj;  // none: its own
  bool ActiveWhenToggle = false;
  std::function<void(engine::SceneObject*, bool)> OnToggle;  // before the change
  GraphicColors colorCache;                                  // of the state that is off

  void SetToggleState(bool toggle, bool ntf);

  void Awake() override;
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 private:
  float pressTime = 0;
};
