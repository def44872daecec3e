#include "app/Types.h"

#include "engine/KernelTypes.h"

namespace app {

void RegisterAllTypes() {
  engine::RegisterKernelTypes();
}

}  // namespace app
