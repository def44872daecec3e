// Photographs of models, taken while packing, so that pictures in menus look like the game.
#pragma once

#include <vector>

#include "Packer.h"

namespace pack {

struct Photo {
  int width, height;
  std::vector<engine::Color> pixels;  // from the bottom left; transparent where nothing stands
};

// {photo = {objects...}, eye = {x, y, z}, to = {x, y, z}, view = 40, light = the fields of a SceneLight}. `view` is the
// vertical angle of view. With a light that has a sky, this fills the picture. Beams of light and mist are left out.
Photo TakePhoto(const engine::Value& shape, int width, int height, Packer& packer);

}  // namespace pack
