// Panels for developers. They are said anew in every OnPanel: each call draws its part and answers what was done with
// it. Places are in pixels of the picture, from its top left.
#pragma once

#include <string>
#include <string_view>

#include "engine/Math.h"

namespace engine::panel {

void Box(Rect place, std::string_view title = {});
void Label(Rect place, std::string_view text, int fontSize = 14);
bool Button(Rect place, std::string_view text);  // was it tapped?
bool Toggle(Rect place, bool on);                // is it on now?
// A text that can be changed at its end, once it was tapped.
void Field(Rect place, std::string& text);

// While it exists, places are those on a long sheet, of which the rectangle shows a part. Fingers and wheels move it.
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
void Draw();  // over all else
// Whether a finger there (from the bottom left) touches a panel, and nothing below.
bool Covers(Vector2 pixel);

}  // namespace engine::panel
