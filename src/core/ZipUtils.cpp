/*
 * Runs a native routine, found at run time, over a buffer.
 */
#include "core/ZipUtils.h"

#include <dlfcn.h>

#include <stdexcept>

engine::Bytes& ZipUtils::DecompressFast(engine::Bytes& data) {
  using Routine = int (*)(uint8_t* bytes, int length);
  // Looked up on the first call only. A failure is kept too, so later calls throw as well.
  static void* library = dlopen("libmvcrashhandler.so", RTLD_NOW);
  static auto routine = library ? reinterpret_cast<Routine>(dlsym(library, "decompressFast")) : nullptr;
  if (!routine) throw std::runtime_error("missing routine decompressFast of the library mvcrashhandler");
  routine(data.data(), static_cast<int>(data.size()));
  return data;
}
