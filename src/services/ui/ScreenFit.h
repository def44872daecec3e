// What the shape of the screen means for the interface. Pictures that are drawn smaller than the screen change nothing.
#pragma once

#include "engine/SceneObject.h"

// On a view that must keep clear of the rounded ends of very wide screens.
class ScreenFit : public engine::Component {
 public:
  static inline int OffSet = 90;  // on each side, in units of the interface
  static inline bool UseFit = true;
  static inline int ScreenWidth = 0, ScreenHeight = 0;
  static void Init();
  static engine::Vector2 GetOffsetMin() { return {UseFit ? static_cast<float>(OffSet) : 0, 0}; }
  static engine::Vector2 GetOffsetMax() { return -GetOffsetMin(); }
};

// Keeps clear by itself, once.
class ScreenFitSelf : public engine::Component {
 public:
  void Awake() override;
};

// On such screens all canvases below fit the width.
class PadScreenFit : public engine::Component {
 public:
  // Seven inches and more, or less wide than 16:9.
  static bool IsPad();
  void Awake() override;
};
