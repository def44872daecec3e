#pragma once

#include "app/Modules.h"

// The showroom behind the menus. It has no exhibits yet, and so nothing to place or to turn.
class UI3DControl : public Control {
 public:
  UI3DControl() : Control("UI3DControl") {}
  void OnGameSceneInit() {}
  void OnSet3DShowDefaultPos() {}
};
