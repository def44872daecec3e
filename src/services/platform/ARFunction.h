// Where in the world the device's camera has found a table to race on. Nothing looks for one yet.
#pragma once

#include "engine/Math.h"

struct ARFunction {
  static inline engine::Vector3 scanPos;
};
