/*
 * Decides from pixels, proportions and density how the interface meets the screen: side margins
 * for very wide ones, and whether it counts as a pad. Init must run before the offsets mean
 * anything.
 */
#include "ui/ScreenFit.h"

#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Types.h"

using engine::Screen;

// The part of the width that is kept free on each side, in units of the interface.
constexpr float kMargin = 80;

void ScreenFit::Init() {
  ScreenWidth = Screen::width;
  ScreenHeight = Screen::height;
  float aspect = static_cast<float>(ScreenWidth) / static_cast<float>(ScreenHeight);
  // 2400 by 1080 gives 2.22 and fits; a width of exactly 2200 does not.
  UseFit = ScreenWidth > 2200 && aspect > 1.78f && engine::Preferences::GetInt("NoScreenFit") != 1;
}

engine::Vector2 ScreenFit::GetOffsetMin() const { return {UseFit ? kMargin : 0, 0}; }
// Negative, as the right edge moves inwards.
engine::Vector2 ScreenFit::GetOffsetMax() const { return {UseFit ? -kMargin : 0, 0}; }

bool PadScreenFit::IsPad() {
  engine::Vector2 size = Screen::Size();
  // Diagonal pixels over dpi give inches. The 0.001 keeps rounding from turning an exact 16:9 into
  // a pad.
  return size.Length() / Screen::dpi >= 7 || size.x / size.y < 16.0f / 9 - 0.001f;
}

static void DescribeScreenFit() {
  engine::Describe<ScreenFit>("ScreenFit", "Component")
      .StaticField("UseFit", &ScreenFit::UseFit)
      .Static("Init", &ScreenFit::Init);
  engine::Describe<PadScreenFit>("PadScreenFit").Static("IsPad", &PadScreenFit::IsPad);
}
static const engine::Description kScreenFitTypes(&DescribeScreenFit);
