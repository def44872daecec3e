// Buttons, switches, sliders, fields and scrolling lists.
#pragma once

#include "engine/Layout.h"
#include "engine/Text.h"
#include "engine/Ui.h"

namespace engine {

// Base of controls that can be pressed and selected. While pressed, its graphic is tinted.
class Selectable : public Component, public UiListener {
 public:
  bool interactable = true;
  Ref<Graphic> targetGraphic;  // none: the graphic on the same object
  Color pressedTint{0.78f, 0.78f, 0.78f, 1};
  float pressedScale = 1;
  std::string sound;  // the event that is heard when it is clicked

  UiEventMask ListensTo() const override;
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override;
  void OnDisable() override { ShowPressed(false); }
  bool IsInteractable() const;

 protected:
  virtual void OnClicked() {}

 private:
  void ShowPressed(bool pressed);
  bool pressed_ = false;
  Color plain_;
  Vector3 plainScale_;
};

class Button : public Selectable {
 public:
  UiEvent<> onClick;

 protected:
  void OnClicked() override { onClick.Raise(); }
};

class Toggle;

class ToggleGroup : public Component {
 public:
  bool allowSwitchOff = false;  // for players and scripts: otherwise one of the toggles stays on
  // Those that are hidden, too.
  void SwitchOffOthers(const Toggle& than);
};

class Toggle : public Selectable {
 public:
  bool isOn = false;
  Ref<Graphic> graphic;  // shown while it is on
  Ref<ToggleGroup> group;
  UiEvent<bool> onValueChanged;
  void Set(bool on);
  bool IsOn() const { return isOn; }
  // For content and scripts. Raises no event while the toggle is hidden or part of a template.
  void SetIsOn(bool on);
  void Awake() override { Show(); }

 protected:
  void OnClicked() override { SetIsOn(!isOn); }

 private:
  void Show();
};

class Slider : public Selectable {
 public:
  float minValue = 0, maxValue = 1, value = 0;
  bool wholeNumbers = false;
  Ref<RectTransform> fill, handle;  // both lie in a rectangle that covers the slider's whole range
  UiEvent<float> onValueChanged;
  float GetValue() const { return value; }
  void SetValue(float newValue);
  void Awake() override { Show(); }
  UiEventMask ListensTo() const override;
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override;

 private:
  void Follow(const PointerEvent& event);
  void Show();
};

class InputField : public Selectable {
 public:
  Ref<Text> textComponent, placeholder;
  int characterLimit = 0;
  UiEvent<std::string> onValueChanged, onEndEdit;
  const std::string& GetText() const { return text_; }
  void SetText(const std::string& value);
  void Start() override { Show(); }
  UiEventMask ListensTo() const override;
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override;

 private:
  void Edit();
  void Show();
  void ShowCursor();
  std::string text_, before_;  // now, and when editing began
  bool editing_ = false;
  Ref<SceneObject> cursor_;  // made when it is needed
  float editedAt_ = 0;
};

class ScrollRect : public Component, public UiListener {
 public:
  Ref<RectTransform> content, viewport;
  bool horizontal = false, vertical = true;
  float decelerationRate = 0.135f;
  UiEvent<Vector2> onValueChanged;

  // Scroll position: x from 0 (left) to 1 (right), y from 0 (bottom) to 1 (top).
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);
  void LateUpdate() override;
  UiEventMask ListensTo() const override;
  void OnUiEvent(UiEventKind kind, PointerEvent& event) override;

 protected:
  RectTransform& View() const;
  Vector2 Overshoot() const;
  Vector2 MoveBy(Vector2 way);  // gives how far it may go

 private:
  Vector2 velocity_, told_{-1, -1};
  bool dragging_ = false;
  float draggedAt_ = 0;  // when the finger moved last, or touched
};

// A list of any length that only has as many cells as can be seen. Cells are copies of the content's first child. The
// callback fills a cell whenever it starts to show another entry; entries count from 0.
class LoopScrollRect : public ScrollRect {
 public:
  int totalCount = 0;
  float spacing = 0;
  std::function<void(SceneObject*, int)> cellItemCreatedFunc;
  void ClearCells();
  void RefreshCells();
  void LateUpdate() override;

 private:
  struct Cell {
    Ref<SceneObject> object;
    int index;
  };
  void UpdateCells(bool all);
  static void End(const Cell& cell);
  Ref<SceneObject> model_;
  std::vector<Cell> cells_;
};

void DescribeWidgets();

}  // namespace engine
