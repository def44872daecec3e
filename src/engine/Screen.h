// The picture's size and how it is drawn.
#pragma once

#include <string>

#include "engine/Math.h"

namespace engine {

struct Screen {
  // Size of the picture in pixels. All questions about the screen answer with it.
  static inline int width = 1280, height = 720;
  // Dots per inch as a phone would report them, so that a desktop window does not count as a tablet.
  static inline float dpi = 400;
  // Size of the window, to which the picture is scaled.
  static inline int windowWidth = 1280, windowHeight = 720;
  static inline int samples = 4;      // most per pixel, for smooth edges; 1 where the processor draws
  static inline bool drawing = true;  // false keeps the last picture on the screen
  static inline bool verticalSync = true;
  static inline bool hidden = false;           // the window is minimised
  static inline bool waitsForDisplay = false;  // the display sets the frame rate
  static inline bool turnedOver = false;       // a device is held the other way round
  static inline int shaderDetail = 600;        // what surfaces show: DETAIL in their programs
  static inline int qualityLevel = 6;          // what is drawn at all: see Quality

  // Draws at a fixed size instead of the window's; 0 follows the window. When the window is resized, the picture's size
  // changes in proportion.
  static void SetResolution(int newWidth, int newHeight);
  static void WindowResized(int newWidth, int newHeight);
  static Vector2 Size() { return {static_cast<float>(width), static_cast<float>(height)}; }
  static bool IsDrawn() { return drawing && !hidden; }
  static bool IsUpright() { return height > width; }

  // Saves the last picture as a PNG file. False when nothing is drawn or the file cannot be written.
  static bool Capture(const std::string& path);
};

}  // namespace engine
