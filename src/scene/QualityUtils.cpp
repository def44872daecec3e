/*
 * Picks default graphics settings from the memory, the processor, the screen and the model of the
 * device.
 */
#include "scene/QualityUtils.h"

#include <algorithm>

#include "core/Log.h"
#include "engine/Device.h"
#include "engine/Screen.h"
#include "scene/RzGFXQuality.h"

using engine::Device;
using engine::Screen;

bool QualityUtils::IsLowMem() {
  constexpr int kEnough = 800;  // megabytes
  static const int memory = RzGFXQuality::GetTotalMemory();
  // A size of 0 or less counts as unknown, not as low.
  return memory > 0 && memory < kEnough;
}

bool QualityUtils::SupportFog() {
  static const bool supports = !Device::Model().starts_with("iPad2");
  return supports;
}

int QualityUtils::GetDefaultQualityLevel() {
  int cores = Device::ProcessorCount();
  // Low memory outweighs the cores. Otherwise one core gives 1, two or three give 2, and four or
  // more give 3.
  if (IsLowMem() || cores < 2) return 1;
  return cores > 3 ? 3 : 2;
}

int QualityUtils::GetDefaultTextureQuality() {
  constexpr int kLargeScreen = 1000;
  // The longer side counts, so turning the device changes nothing. Low memory or a side under 1000
  // gives 2, anything else 1.
  return IsLowMem() || std::max(Screen::width, Screen::height) < kLargeScreen ? 2 : 1;
}

void QualityUtils::DebugSetMipmapBias(float bias) { Log::LogInfo("DebugSetMipmapBias, mipmap_bias:{0}\n", bias); }
