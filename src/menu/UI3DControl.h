#pragma once

#include "core/Modules.h"

// The showroom behind the menus. It has no exhibits yet.
class UI3DControl : public Control {
 public:
  UI3DControl() : Control("UI3DControl") {}
};
