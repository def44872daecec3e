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

// Phones of a maker whose models are all known: those that are not listed are newer.
int TierOfListedPhone(const std::string& model);
// Their picture without high resolution: 720 pixels on the shorter side, never more than the screen has.
struct PictureSize {
  int width, height;
};
PictureSize UsualSizeOfListedPhone(PictureSize screen);
