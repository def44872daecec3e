#pragma once

namespace engine {

// Describes all of the engine's own classes.
void RegisterEngineTypes();
// Adds the steps of input, interface, sound, drawing and others to the frame, in the right order.
void StartRooms();

}  // namespace engine
