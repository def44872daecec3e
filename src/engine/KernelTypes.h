#pragma once

namespace engine {

// Scene objects, components, transforms, preferences and time, by name.
void RegisterKernelTypes();

}  // namespace engine
