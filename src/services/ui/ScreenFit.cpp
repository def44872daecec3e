/*
 * Decides from the window size whether views need side margins and whether the device counts as a
 * pad. Init stores the first decision in static fields that the margin getters read, so it has to
 * run before views are laid out; until then UseFit is true.
 */
#include "ui/ScreenFit.h"

#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "engine/Ui.h"

using engine::Screen;

void ScreenFit::Init() {
  ScreenWidth = Screen::windowWidth;
  ScreenHeight = Screen::windowHeight;
  float aspect = static_cast<float>(ScreenWidth) / static_cast<float>(ScreenHeight);
  // 2340 by 1080 qualifies, 1920 by 1080 is too narrow, and 2560 by 1440 fails on its shape of
  // about 1.778. A stored NoScreenFit of 1 turns the margins off.
  UseFit = ScreenWidth > 2200 && aspect > 1.78f && engine::Preferences::GetInt("NoScreenFit") != 1;
}

void ScreenFitSelf::Awake() {
  engine::RectTransform* rect = GetTransform().AsRect();
  if (!ScreenFit::UseFit || !rect) return;
  rect->SetOffsetMin(ScreenFit::GetOffsetMin());
  rect->SetOffsetMax(ScreenFit::GetOffsetMax());
}

bool PadScreenFit::IsPad() {
  // 1920 by 1080 is exactly 16:9 in these numbers.
  const engine::Vector2 size{static_cast<float>(Screen::windowWidth), static_cast<float>(Screen::windowHeight)};
  // The diagonal in pixels over the dpi gives inches. 2160 by 1620 at 400 dpi is only 6.75 inches,
  // but counts by its shape of 1.33.
  return size.Length() / Screen::dpi >= 7 || size.x / size.y < 1.7777778f;
}

void PadScreenFit::Awake() {
  if (!IsPad()) return;
  for (engine::Canvas* canvas : Owner().GetComponentsInChildren<engine::Canvas>(true)) canvas->match = 0;
}

static void DescribeScreenFit() {
  engine::Describe<ScreenFit>("ScreenFit", "Component")
      .StaticField("OffSet", &ScreenFit::OffSet)
      .StaticField("UseFit", &ScreenFit::UseFit)
      .StaticField("ScreenWidth", &ScreenFit::ScreenWidth)
      .StaticField("ScreenHeight", &ScreenFit::ScreenHeight)
      .Static("Init", &ScreenFit::Init)
      .Static("GetOffsetMin", &ScreenFit::GetOffsetMin)
      .Static("GetOffsetMax", &ScreenFit::GetOffsetMax);
  engine::Describe<ScreenFitSelf>("ScreenFitSelf", "Component");
  engine::Describe<PadScreenFit>("PadScreenFit", "Component").Static("IsPad", &PadScreenFit::IsPad);
}
static const engine::Description kScreenFitTypes(&DescribeScreenFit);
