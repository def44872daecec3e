// What the shape of the screen means for the interface.
#pragma once

#include "engine/SceneObject.h"

// On a view that must keep clear of the rounded ends of very wide screens.
class ScreenFit : public engine::Component {
 public:
  static inline bool UseFit = false;
  static inline int ScreenWidth = 0, ScreenHeight = 0;
  static void Init();
  engine::Vector2 GetOffsetMin() const;
  engine::Vector2 GetOffsetMax() const;
};

struct PadScreenFit {
  // Seven inches and more, or less wide than 16:9.
  static bool IsPad();
};
