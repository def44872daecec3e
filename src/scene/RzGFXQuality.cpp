/*
 * Keeps the one shared quality object, reports the memory and sets the frame rate from the global
 * table.
 */
#include "scene/RzGFXQuality.h"

#include "config/RzConfig.h"
#include "engine/Device.h"
#include "engine/Time.h"

RzGFXQuality& RzGFXQuality::Instance() {
  static RzGFXQuality instance;
  return instance;
}

int RzGFXQuality::GetTotalMemory() { return engine::Device::SystemMemoryMegabytes(); }

void RzGFXQuality::setFrameRate() {
  int high = RzConfig::Instance().WorldGlobalCfg.high_fps;
  // A table value of 0 or less can't serve as a rate, so 30 is used then too.
  engine::Time::targetFrameRate = HighFps() && high > 0 ? high : 30;
}
