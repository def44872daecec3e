// Pictures drawn from shapes; see PackPictures.cpp.
#pragma once

#include "PackPhotos.h"

namespace pack {

// Draws a picture from its table in the sources.
Photo PaintPicture(const engine::Value& body, const Packer& packer);

}  // namespace pack
