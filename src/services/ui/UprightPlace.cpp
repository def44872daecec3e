/*
 * Moves and scales a rectangle when the screen turns between wide and upright; enabling and every
 * update call Follow, which mostly returns at once.
 */
#include "ui/UprightPlace.h"

#include "engine/Screen.h"
#include "engine/Types.h"

void UprightPlace::Follow() {
  if (isUpright_ == engine::Screen::IsUpright()) return;
  // Starts as false, so a wide screen changes nothing before the first turn.
  isUpright_ = !isUpright_;
  engine::RectTransform* rect = Owner().GetRect();
  if (!rect) return;
  if (wideScale != uprightScale) rect->SetLocalScale(engine::kOne * (isUpright_ ? uprightScale : wideScale));
  auto& place = isUpright_ ? upright : wide;
  // Without exactly five entries only the scale changes.
  if (place.size() != 5) return;
  rect->SetAnchorMin(place[0]);
  rect->SetAnchorMax(place[1]);
  rect->SetPivot(place[2]);
  rect->SetAnchoredPosition(place[3]);
  rect->SetSizeDelta(place[4]);
}

static const engine::Description kUprightPlaceTypes([] {
  engine::Describe<UprightPlace>("UprightPlace", "Component")
      .Field("wide", &UprightPlace::wide)
      .Field("upright", &UprightPlace::upright)
      .Field("wideScale", &UprightPlace::wideScale)
      .Field("uprightScale", &UprightPlace::uprightScale);
});
