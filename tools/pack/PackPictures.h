// Pictures drawn from shapes; see PackPictures.cpp.
#pragma once

#include "PackPhotos.h"

namespace pack {

// From the table that a Picture has in the sources.
Photo PaintPicture(const engine::Value& body, const Packer& packer);

}  // namespace pack
