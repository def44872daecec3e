// Photographs of models, taken while packing, so that pictures of the interface show what the game shows.
#pragma once

#include <vector>

#include "Packer.h"

namespace pack {

struct Photo {
  int width, height;
  std::vector<engine::Color> pixels;  // from the bottom left; clear where nothing stands
};

// {photo = {objects...}, eye = {x, y, z}, to = {x, y, z}, view = 40, light = the fields of a SceneLight}: `view` is the
// angle that it sees from below to above. Shades, beams and mist are left out.
Photo TakePhoto(const engine::Value& shape, int width, int height, const Packer& packer);

}  // namespace pack
