// Panels for developers. They keep no state: every OnPanel calls these functions anew, and each draws its part and
// returns what the user did with it. Places are in pixels from the picture's top left.
#pragma once

#include <string>
#include <string_view>

#include "engine/Math.h"

namespace engine::panel {

void Box(Rect place, std::string_view title = {});
void Label(Rect place, std::string_view text, int fontSize = 14);
bool Button(Rect place, std::string_view text);  // true when it was tapped
bool Toggle(Rect place, bool on);                // gives the new state
// A text field. After a tap on it, typing changes the end of the text.
void Field(Rect place, std::string& text);

// While it exists, places count from the top left of a long sheet, of which `place` shows a part. Fingers and the wheel
// scroll it.
class Scroll {
 public:
  Scroll(Rect place, float sheetHeight, float& position);
  Scroll(const Scroll&) = delete;
  ~Scroll();

 private:
  Vector2 outerOrigin_;
  Rect outerClip_;
};

// ---- for the engine ----

void NextFrame();
void Draw();  // on top of everything else
// Whether a panel lies at this point (pixels from the bottom left), so that the interface below must not get the touch.
bool Covers(Vector2 pixel);

}  // namespace engine::panel
