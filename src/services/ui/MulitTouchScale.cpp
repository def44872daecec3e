/*
 * Turns the changing distance between two touches into a scale factor for OnScale. OnEnable
 * measures the area in which a gesture may begin, and Update compares the touches with those of
 * the frame before.
 */
#include "ui/MulitTouchScale.h"

#include "engine/Ui.h"

using namespace engine;

Rect MulitTouchScale::GetUIRectInScreen(RectTransform& trans) const {
  // On a canvas without a camera places are pixels already.
  const Canvas* canvas = Canvas::Of(&trans.Owner());
  // The main camera serves only where there is no canvas; a canvas without a camera gives null on
  // purpose.
  const Camera* eye = mCamera ? mCamera.Get() : canvas ? canvas->camera.Get() : Camera::Main();
  Vector2 corner = ui::WorldToScreen(eye, trans.Position()), size = trans.Size();
  return {corner.x, corner.y, size.x, size.y};
}

void MulitTouchScale::OnEnable() {
  // Measured once per enabling; later moves of the rectangle are not followed.
  if (RectTransform* own = GetTransform().AsRect()) clickArea = GetUIRectInScreen(*own);
}

static bool Holds(const Rect& area, Vector2 point) {
  return point.x >= area.x && point.y >= area.y && point.x < area.XMax() && point.y < area.YMax();
}

void MulitTouchScale::Update() {
  const auto& touches = Input::Touches();
  if (touches.size() < 2) {
    isBegin = false;
    return;
  }
  const Touch &first = touches[0], &second = touches[1];
  bool goesOn = isBegin;
  // Only the beginning is tied to the area; a running gesture may leave it.
  if (!goesOn && !(Holds(clickArea, first.position) && Holds(clickArea, second.position))) return;
  isBegin = true;
  // Stores the new touches while handing out the old ones. In the first frame of a gesture the old
  // ones are stale, hence the test of goesOn below.
  float before = (std::exchange(oldTouch1, first).position - std::exchange(oldTouch2, second).position).Length();
  float now = (first.position - second.position).Length();
  // From 200 to 210 pixels at a rate of 0.01 gives 1.1.
  if (goesOn && OnScale) OnScale((now - before) * ScaleRate + 1);
}

static void DescribeMulitTouchScale() {
  Describe<MulitTouchScale>("MulitTouchScale", "Component")
      .Field("mCamera", &MulitTouchScale::mCamera)
      .Field("ScaleRate", &MulitTouchScale::ScaleRate)
      .Field("OnScale", &MulitTouchScale::OnScale);
}
static const Description kMulitTouchScaleTypes(&DescribeMulitTouchScale);
