#pragma once

#include "engine/Bytes.h"

struct ZipUtils {
  // Rewrites the bytes in place by the routine "decompressFast" of the companion library mvcrashhandler; throws, with the
  // bytes unchanged, when the library or the routine is not there.
  static engine::Bytes& DecompressFast(engine::Bytes& data);
};
