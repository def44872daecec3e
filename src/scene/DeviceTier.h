// Which graphics tier suits a machine, by the tables of known ones.
#pragma once

#include <string>

struct DeviceFacts {
  std::string model;
  int memory = 0;  // megabytes
  int cores = 0;
  int megahertz = 0;
  int pixels = 0;  // of the screen
};
// 0 to 3; only a machine that is listed by its name gets 3.
int TierOf(const DeviceFacts& device);
