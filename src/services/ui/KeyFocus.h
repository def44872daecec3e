// Lets the arrow keys walk from button to button, and frames the one that the return key would press. On the frame's
// own object; a touch hides it again.
#pragma once

#include "engine/Widgets.h"

class KeyFocus : public engine::Component {
 public:
  void Update() override;
  void LateUpdate() override;

  // Where the keys are next, as soon as it can be pressed and until they walk on: a menu flies in first.
  static void BeginAt(engine::SceneObject* button) { start_ = button; }
  // Somebody drives with keys: the next menu shows at once which button the return key presses.
  static void ExpectKeys() { inUse_ = true; }

 private:
  void Choose(engine::Selectable* next);
  // Shared by all screens: a frame that keys have brought up is also there on the next one.
  static inline bool inUse_ = false;
  static inline engine::Ref<engine::SceneObject> start_;
};
