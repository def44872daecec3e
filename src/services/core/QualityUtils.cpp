/*
 * Sorts the machine into classes by memory, processor cores and screen size, from which the
 * default quality levels follow. Memory and fog support are worked out once and then kept.
 */
#include "core/QualityUtils.h"

#include <algorithm>
#include <fstream>

#include "core/Log.h"
#include "engine/Device.h"
#include "engine/Screen.h"

using engine::Device;
using engine::Screen;

int QualityUtils::TotalMemory() {
  std::ifstream file("/proc/meminfo");
  std::string name;
  int64_t kilobytes = 0;
  // Where the file is missing or starts differently, the engine's figure is used. 2048000
  // kilobytes give 2048.
  if (file >> name >> kilobytes && name == "MemTotal:") return static_cast<int>(kilobytes / 1000);
  return engine::Device::SystemMemoryMegabytes();
}

bool QualityUtils::IsLowMem() {
  constexpr int kEnough = 800;  // megabytes
  static const int memory = TotalMemory();
  // Zero or less means unknown and does not count as low.
  return memory > 0 && memory < kEnough;
}

bool QualityUtils::SupportFog() {
  static const bool supports = !Device::Model().starts_with("iPad2");
  return supports;
}

int QualityUtils::GetDefaultQualityLevel() {
  int cores = Device::ProcessorCount();
  if (IsLowMem() || cores < 2) return 1;
  // Two or three cores give 2, four or more give 3.
  return cores > 3 ? 3 : 2;
}

int QualityUtils::GetDefaultTextureQuality() {
  constexpr int kLargeScreen = 1000;
  return IsLowMem() || std::max(Screen::width, Screen::height) < kLargeScreen ? 2 : 1;
}

void QualityUtils::DebugSetMipmapBias(float bias) { Log::LogInfo("DebugSetMipmapBias, mipmap_bias:{0}\n", bias); }
