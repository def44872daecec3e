#pragma once

#include <memory>

#include "engine/Graphics.h"

namespace engine {

// Drawing with OpenGL ES 3 into the context that is current. `present` shows the finished picture.
std::unique_ptr<Graphics> CreateGlGraphics(void (*present)());

}  // namespace engine
