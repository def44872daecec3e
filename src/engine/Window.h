// The game's window: the picture, the player's hands, and the focus.
#pragma once

#include <string>

namespace engine {

struct Window {
  // With SDL_VIDEODRIVER=offscreen the same program draws without a display. False, with a line, when nothing can be
  // drawn here; the program then runs without pictures.
  static bool Open(const std::string& title, int width, int height);
  static void Close();
  // Somebody can look at it, or has asked for a program that nobody sees.
  static bool IsSeen();
  // Two steps of the frame: what the player did, and the picture.
  static void PumpEvents();
  static void Draw();
};

}  // namespace engine
