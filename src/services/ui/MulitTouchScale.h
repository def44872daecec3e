// Two fingers that pull something larger or push it smaller.
#pragma once

#include <functional>

#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"

class MulitTouchScale : public engine::Component {
 public:
  engine::Ref<engine::Camera> mCamera;  // none: the canvas's own
  float ScaleRate = 0.01f;              // for each pixel between the fingers
  std::function<void(float)> OnScale;   // every frame while both are down; 1: as large as before

  // From the pivot to the right and up, with the rectangle's own size in pixels.
  engine::Rect GetUIRectInScreen(engine::RectTransform& trans) const;

  void OnEnable() override;
  void Update() override;

 private:
  engine::Touch oldTouch1, oldTouch2;  // of the frame before
  bool isBegin = false;
  engine::Rect clickArea;  // where both fingers have to begin
};
