#include "app/Types.h"

#include "engine/Rooms.h"

namespace app {

void RegisterAllTypes() {
  engine::RegisterEngineTypes();
}

}  // namespace app
