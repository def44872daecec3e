#pragma once

namespace engine {

// Describes all of the engine's own classes.
void RegisterEngineTypes();
// Gives each room (input, interface, sound, drawing, ...) its turn in the frame, in the right order.
void StartRooms();

}  // namespace engine
