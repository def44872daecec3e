// Finds the graphics tier that suits a machine in the tables of known machines.
#pragma once

#include <string>

struct DeviceFacts {
  std::string model;
  int memory = 0;  // megabytes
  int cores = 0;
  int megahertz = 0;
  int pixels = 0;  // of the screen
};
// The tier, 0 to 3. Only a machine that the tables list by its name gets 3.
int TierOf(const DeviceFacts& device);

// For phones of a maker whose models are all listed: one that is missing is newer than the tables, and gets QL_High.
int TierOfListedPhone(const std::string& model);
// The size of the picture on such phones while high resolution is off: 720 pixels on the shorter side, never more than
// the screen has.
struct PictureSize {
  int width, height;
};
PictureSize UsualSizeOfListedPhone(PictureSize screen);
