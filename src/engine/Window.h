// The game's window: it shows the picture and passes on input and focus.
#pragma once

#include <string>

namespace engine {

struct Window {
  // With SDL_VIDEODRIVER=offscreen the program draws without a display. False, with a line in the console, when drawing
  // is impossible here; the program then runs without pictures.
  static bool Open(const std::string& title, int width, int height);
  static void Close();
  // True when a player can see the window, or when drawing without a display was asked for.
  static bool IsSeen();
  // Two steps of the frame: PumpEvents reads input, the other shows the picture.
  static void PumpEvents();
  static void Draw();
};

}  // namespace engine
