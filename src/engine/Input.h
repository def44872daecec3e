// Touches, keys and axes of this frame. The left mouse button acts as finger 0; while it is up, there is no touch.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int fingerId = 0;
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;       // pixels from the bottom left
  Vector2 deltaPosition;  // since the frame before
};

struct Input {
  // At most one entry for each finger, in the order of touching. Each touch has one frame as Began and one as Ended.
  static const std::vector<Touch>& Touches();
  static int TouchCount() { return static_cast<int>(Touches().size()); }
  // Where the first finger or the mouse is, or was last.
  static Vector2 MousePosition();
  static Vector2 ScrollDelta();

  // Keys by name: "a", "space", "left", "escape", "f1", ... "middle mouse" is that button, "pad a" one of a
  // gamepad, "pad left" its stick.
  static bool GetKey(std::string_view key);
  static bool GetKeyDown(std::string_view key);
  static bool GetKeyUp(std::string_view key);
  // Whoever asks later in this frame no longer hears that the key went down: it was meant for the caller alone.
  static void TakeKeyDown(std::string_view key);
  // Whether the player has a gamepad in his hands: it pressed the last key, or its stick has moved since.
  static bool IsOnPad();
  // "Horizontal" and "Vertical" from -1 to 1 (arrows, WASD, game pad), "Mouse ScrollWheel", and how far the mouse or
  // the first finger has moved: "Mouse X" and "Mouse Y", 1 for 20 pixels.
  static float GetAxis(std::string_view axis);
  static const std::string& TypedText();
  // Applies this frame's typing, backspace included, to the end of `text`.
  static void TypeInto(std::string& text);
  // Whether somebody has asked for typing in the last frame.
  static bool IsWriting();

  // Called by Window, or by a test that plays. They take effect in the next frame.
  static void SetFinger(int finger, bool down, Vector2 position);
  static void SetKey(std::string_view key, bool down);
  static void SetPadAxis(std::string_view axis, float value);
  static void SetMouse(Vector2 position);  // without a pressed button
  static void AddScroll(Vector2 delta);
  static void AddText(std::string_view text);
  // Cancels all touches, so that none counts as a tap: the window has lost its focus.
  static void CancelTouches();

  // The frame's input step.
  static void NextFrame();
};

}  // namespace engine
