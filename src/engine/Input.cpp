#include "engine/Input.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace engine {

namespace {

// What Window has reported about one finger since it touched.
struct Finger {
  int id;
  Vector2 pressed, position;  // where it touched first, and where it is now
  bool down = true;           // it is touching now
  bool canceled = false;
  bool ended = false;  // the end was shown in Touches()
};

struct State {
  std::vector<Finger> fingers;  // a finger that touches again before its last end was shown is in the list twice
  std::vector<Touch> touches;
  Vector2 mouse, mouseBefore, mouseMoved, scroll, nextScroll;
  std::set<std::string, std::less<>> keys, before;
  std::map<std::string, float, std::less<>> pad;
  bool isOnPad = false;
  std::vector<std::pair<std::string, bool>> keyEvents;
  std::string text, nextText;
  bool isWriting = false;
} state;

Touch* FindTouch(int id) {
  for (Touch& touch : state.touches)
    if (touch.fingerId == id) return &touch;
  return nullptr;
}

bool HasEnded(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

}  // namespace

const std::vector<Touch>& Input::Touches() { return state.touches; }
Vector2 Input::MousePosition() { return state.mouse; }
Vector2 Input::ScrollDelta() { return state.scroll; }
const std::string& Input::TypedText() { return state.text; }

bool Input::GetKey(std::string_view key) { return state.keys.contains(key); }
bool Input::GetKeyDown(std::string_view key) { return state.keys.contains(key) && !state.before.contains(key); }
bool Input::GetKeyUp(std::string_view key) { return !state.keys.contains(key) && state.before.contains(key); }
void Input::TakeKeyDown(std::string_view key) { state.before.emplace(key); }

void Input::TypeInto(std::string& text) {
  state.isWriting = true;
  // A held backspace key arrives as '\b' among the letters.
  for (char c : (GetKeyDown("backspace") ? "\b" : "") + TypedText()) {
    if (c == '\b') {
      while (!text.empty() && (text.back() & 0xc0) == 0x80) text.pop_back();
      if (!text.empty()) text.pop_back();
    } else if (static_cast<unsigned char>(c) >= 0x20) {
      text += c;
    }
  }
}

bool Input::IsWriting() { return state.isWriting; }

bool Input::IsOnPad() { return state.isOnPad; }

float Input::GetAxis(std::string_view axis) {
  auto keys = [](std::string_view less, std::string_view lessToo, std::string_view more, std::string_view moreToo) {
    return static_cast<float>((GetKey(more) || GetKey(moreToo)) - (GetKey(less) || GetKey(lessToo)));
  };
  float value = 0;
  if (axis == "Horizontal") value = keys("left", "a", "right", "d");
  if (axis == "Vertical") value = keys("down", "s", "up", "w");
  if (axis == "Mouse ScrollWheel") value = state.scroll.y;
  if (axis == "Mouse X") value = state.mouseMoved.x / 20;
  if (axis == "Mouse Y") value = state.mouseMoved.y / 20;
  if (auto pad = state.pad.find(axis); value == 0 && pad != state.pad.end()) value = pad->second;
  return value;
}

void Input::SetFinger(int id, bool down, Vector2 position) {
  auto found = std::find_if(state.fingers.rbegin(), state.fingers.rend(),
                            [&](const Finger& finger) { return finger.id == id && finger.down; });
  if (found != state.fingers.rend()) {
    found->position = position;
    found->down = down;
  } else if (down) {
    state.fingers.push_back({id, position, position});
  }
}
void Input::CancelTouches() {
  for (Finger& finger : state.fingers) finger.down = false, finger.canceled = true;
}

void Input::SetKey(std::string_view key, bool down) { state.keyEvents.emplace_back(key, down); }
void Input::SetPadAxis(std::string_view axis, float value) {
  state.pad[std::string(axis)] = value;
  // A stick that leans far is also a key.
  constexpr float kLeans = 0.6f;
  const bool isWide = axis == "Horizontal";
  SetKey(isWide ? "pad left" : "pad down", value < -kLeans);
  SetKey(isWide ? "pad right" : "pad up", value > kLeans);
}
void Input::SetMouse(Vector2 position) { state.mouse = position; }
void Input::AddScroll(Vector2 delta) { state.nextScroll += delta; }
void Input::AddText(std::string_view text) { state.nextText += text; }

void Input::NextFrame() {
  state.isWriting = false;
  std::erase_if(state.touches, HasEnded);
  for (Finger& finger : state.fingers) {
    auto first = std::find_if(state.fingers.begin(), state.fingers.end(),
                              [&](const Finger& other) { return other.id == finger.id; });
    if (&*first != &finger) continue;  // an earlier touch of this finger must end first
    Touch* touch = FindTouch(finger.id);
    if (!touch) {
      // A new touch is first shown where it began, even if the finger has moved or lifted since: that follows in the
      // next frame.
      state.touches.push_back({finger.id, TouchPhase::Began, finger.pressed, {}});
      continue;
    }
    touch->deltaPosition = finger.position - touch->position;
    touch->position = finger.position;
    finger.ended = !finger.down;
    if (finger.ended)
      touch->phase = finger.canceled ? TouchPhase::Canceled : TouchPhase::Ended;
    else
      touch->phase = touch->deltaPosition == Vector2{} ? TouchPhase::Stationary : TouchPhase::Moved;
  }
  std::erase_if(state.fingers, [](const Finger& finger) { return finger.ended; });
  if (!state.touches.empty()) state.mouse = state.touches[0].position;
  state.mouseMoved = state.mouse - std::exchange(state.mouseBefore, state.mouse);
  if (!state.touches.empty() && state.touches[0].phase == TouchPhase::Began) state.mouseMoved = {};

  state.before = state.keys;
  // A key that was pressed and released between two frames counts as down for one frame.
  std::set<std::string> pressed, later;
  for (auto& [key, down] : state.keyEvents) {
    if (down) {
      state.keys.insert(key);
      pressed.insert(key);
      later.erase(key);  // pressed once more, and still held
    } else if (pressed.contains(key)) {
      later.insert(key);
    } else {
      state.keys.erase(key);
    }
  }
  state.keyEvents.clear();
  for (const std::string& key : later) state.keyEvents.emplace_back(key, false);
  // Buttons that lead through menus press a key as well.
  if (!pressed.empty())
    state.isOnPad = std::ranges::any_of(state.keys, [](const std::string& key) { return key.starts_with("pad "); });
  state.scroll = std::exchange(state.nextScroll, {});
  state.text = std::exchange(state.nextText, {});
}

}  // namespace engine
