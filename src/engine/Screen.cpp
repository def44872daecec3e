#include "engine/Screen.h"

#include "engine/Texture.h"

namespace engine {

namespace {
// Size of the picture divided by that of the window. It stays the same when the window is resized.
Vector2 share{1, 1};

int Part(int pixels, float by) {
  return std::clamp(static_cast<int>(std::lround(static_cast<float>(pixels) * by)), 1, Texture::kLargest);
}
}  // namespace

void Screen::SetResolution(int newWidth, int newHeight) {
  auto shareOf = [](int part, int whole) {
    return part > 0 ? static_cast<float>(part) / static_cast<float>(std::max(whole, 1)) : 1;
  };
  share = {shareOf(newWidth, windowWidth), shareOf(newHeight, windowHeight)};
  width = Part(windowWidth, share.x);
  height = Part(windowHeight, share.y);
}

void Screen::WindowResized(int newWidth, int newHeight) {
  windowWidth = newWidth;
  windowHeight = newHeight;
  width = Part(newWidth, share.x);
  height = Part(newHeight, share.y);
}

}  // namespace engine
