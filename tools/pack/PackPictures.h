// Pictures drawn from shapes; see PackPictures.cpp.
#pragma once

#include "PackPhotos.h"

namespace pack {

// Lays one colour over another.
void Blend(engine::Color& under, engine::Color over, float coverage = 1);
// Draws a picture from its table in the sources.
Photo PaintPicture(const engine::Value& body, Packer& packer);

}  // namespace pack
