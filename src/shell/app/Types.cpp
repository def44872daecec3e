/*
 * Registers the engine's own types first, then has all descriptions made.
 */
#include "app/Types.h"

#include "engine/Rooms.h"
#include "engine/Types.h"

void app::RegisterAllTypes() {
  engine::RegisterEngineTypes();
  engine::Description::MakeAll();
}
