// The picture's size and how it is drawn.
#pragma once

#include <string>

#include "engine/Math.h"

namespace engine {

struct Screen {
  // In pixels; what all questions about the screen answer.
  static inline int width = 1280, height = 720;
  // As a phone would report it: a desktop window is not a tablet.
  static inline float dpi = 400;
  // Of the window, which the picture is scaled to.
  static inline int windowWidth = 1280, windowHeight = 720;
  static inline int samples = 4;      // a pixel, for smooth edges; 1 where no graphics processor draws
  static inline bool drawing = true;  // false leaves the last picture: nobody is looking
  static inline bool verticalSync = true;
  static inline bool hidden = false;  // the window is minimised
  static inline bool waitsForDisplay = false;  // the display sets the frame rate
  static inline int shaderDetail = 600;  // global level of detail
  static inline int qualityLevel = 5;

  // Draws at another size than the window's; 0 follows the window. When the window changes, the picture keeps its share
  // of it.
  static void SetResolution(int newWidth, int newHeight);
  static void WindowResized(int newWidth, int newHeight);
  static Vector2 Size() { return {static_cast<float>(width), static_cast<float>(height)}; }
  static bool IsDrawn() { return drawing && !hidden; }
  static bool IsUpright() { return height > width; }

  // The last picture as a PNG file. False when nothing is drawn or writing failed.
  static bool Capture(const std::string& path);
};

}  // namespace engine
