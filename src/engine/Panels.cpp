/*
 * Draws simple panels and answers taps within the same call. NextFrame empties the drawing, reads
 * the pointer and resets origin and clip, so it must run before the panels do; Draw hands over the
 * collected quads after them. In between, each control compares its rectangle with the pointer,
 * and Fill and Write append quads through Add. They share one State, whose y counts downwards,
 * while the drawing's y counts upwards.
 */
#include "engine/Panels.h"

#include <cmath>

#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/PointerEvents.h"
#include "engine/Screen.h"
#include "engine/Text.h"

namespace engine::panel {

namespace {

constexpr Color kGround{0.08f, 0.1f, 0.16f, 0.86f}, kTitle{1, 0.82f, 0.35f, 1}, kButton{0.24f, 0.32f, 0.47f, 1},
    kPressed{0.16f, 0.55f, 0.87f, 1}, kField{0.02f, 0.03f, 0.06f, 1}, kInk{0.94f, 0.96f, 1, 1};
constexpr float kEdge = 4;  // pixels between a text and the edge of its box

struct State {
  UiDrawing drawing;
  // Covers asks the first list, which is from the frame before, because the second is incomplete
  // until the last panel has drawn.
  std::vector<Rect> covered, coveredNext;  // on the screen, from the top left
  // The pointer: the first finger, or the mouse.
  Vector2 at, pressedAt, moved;
  bool held = false, released = false, dragged = false;
  // Compared but not read through, so a field's string must stay at one address from frame to
  // frame.
  const std::string* edited = nullptr;
  // Where places count from, and what is visible: they change inside a Scroll.
  Vector2 origin;
  Rect clip;
};
State& Get() {
  static auto* state = new State;
  return *state;
}

Vector2 FromTop(Vector2 pixel) { return {pixel.x, static_cast<float>(Screen::height) - pixel.y}; }
Rect WholeScreen() { return {0, 0, Screen::Size().x, Screen::Size().y}; }

Rect OnScreen(Rect place) { return {place.x + Get().origin.x, place.y + Get().origin.y, place.width, place.height}; }
bool IsUnder(Vector2 point, Rect place) { return Get().clip.Contains(point) && OnScreen(place).Contains(point); }
bool IsPressed(Rect place) {
  const State& state = Get();
  // The frame of the release counts as pressed too, since `held` is already false then and
  // IsTapped builds on this.
  return (state.held || state.released) && !state.dragged && IsUnder(state.pressedAt, place) &&
         IsUnder(state.at, place);
}
bool IsTapped(Rect place) { return Get().released && IsPressed(place); }

// ---- drawing ----

void Add(std::span<const UiVertex> quads, Texture* texture, bool isText) {
  auto& [vertices, batches, from, to, handle] = Get().drawing;
  Rect clip = Get().clip;
  UiBatch batch{texture, isText};
  batch.clipped = clip != WholeScreen();
  // Flips the clip: on a screen 600 high, y 100 with height 50 becomes y 450.
  if (batch.clipped) batch.clip = {clip.x, Screen::Size().y - clip.YMax(), clip.width, clip.height};
  batch.firstQuad = static_cast<uint32_t>(vertices.size() / 4);
  if (batches.empty() || !batches.back().IsDrawnAs(batch)) batches.push_back(batch);
  batches.back().quadCount += static_cast<uint32_t>(quads.size() / 4);
  vertices.insert(vertices.end(), quads.begin(), quads.end());
}

void Fill(Rect place, Color color) {
  Rect r = OnScreen(place);
  // Cut to the clip, so that what is scrolled out of sight takes no touches. Write records
  // nothing, so a bare Label does not cover what is below it.
  Get().coveredNext.push_back(r.Overlap(Get().clip));
  float bottom = Screen::Size().y - r.YMax(), top = bottom + r.height;
  uint32_t paint = color.Packed();
  const UiVertex quad[] = {{{r.x, top, 0}, paint, {}},
                           {{r.XMax(), top, 0}, paint, {}},
                           {{r.XMax(), bottom, 0}, paint, {}},
                           {{r.x, bottom, 0}, paint, {}}};
  Add(quad, nullptr, false);
}

// One text component draws all texts of the panels.
Text& Prepare(std::string_view text, int fontSize) {
  // Shared by all calls, so the result holds its text just until the next Prepare.
  static auto& writer = *SceneObject::CreateTemplate("PanelText", true)->AddComponent<Text>();
  writer.richText = false;
  writer.fontSize = fontSize;
  writer.SetText(std::string(text));
  return writer;
}

void Write(Rect place, std::string_view text, int fontSize, TextAlign alignment, Color color = kInk) {
  static std::vector<UiVertex> quads;
  Text& writer = Prepare(text, fontSize);
  RectTransform& area = *writer.Owner().GetRect();
  area.SetPivot({0, 0});
  area.SetSizeDelta(place.Size());
  writer.alignment = alignment;
  quads.clear();
  writer.OnPopulateMesh(quads);
  Rect r = OnScreen(place);
  Vector3 corner{std::round(r.x), std::round(Screen::Size().y - r.YMax()), 0};
  for (UiVertex& vertex : quads) vertex.position += corner, vertex.color = color.Packed();
  if (!quads.empty()) Add(quads, writer.MainTexture(), true);
}

Rect Inside(Rect place) { return {place.x + kEdge, place.y, place.width - 2 * kEdge, place.height}; }

}  // namespace

// ---- what panels are made of ----

void Box(Rect place, std::string_view title) {
  Fill(place, kGround);
  Write({place.x, place.y, place.width, 20}, title, 14, TextAlign::MiddleCenter, kTitle);
}

void Label(Rect place, std::string_view text, int fontSize) {
  Write(Inside(place), text, fontSize, TextAlign::UpperLeft);
}

bool Button(Rect place, std::string_view text) {
  Fill(place, IsPressed(place) ? kPressed : kButton);
  Write(Inside(place), text, 15, TextAlign::MiddleCenter);
  return IsTapped(place);
}

bool Toggle(Rect place, bool on) {
  // Switched before drawing, so that the mark shows the new state at once. The whole place takes
  // the tap, not just the square.
  if (IsTapped(place)) on = !on;
  float side = std::min(place.width, place.height);
  Fill({place.x, place.y, side, side}, kField);
  if (on) Fill({place.x + kEdge, place.y + kEdge, side - 2 * kEdge, side - 2 * kEdge}, kPressed);
  return on;
}

void Field(Rect place, std::string& text) {
  State& state = Get();
  // Any other release ends the editing, even that of a drag. Two fields may come in either order,
  // because each gives up `edited` only if it is its own.
  if (IsTapped(place))
    state.edited = &text;
  else if (state.released && state.edited == &text)
    state.edited = nullptr;
  if (state.edited == &text) Input::TypeInto(text);
  Fill(place, kField);
  // Shows one line. Of a long text it shows the end, where typing changes it.
  constexpr float kCursor = 2;
  Rect line = Inside(place), outer = std::exchange(state.clip, state.clip.Overlap(OnScreen(line)));
  float wide = Prepare(text, 15).PreferredWidth() + 1, tooLong = std::max(0.0f, wide + kCursor - line.width);
  Write({line.x - tooLong, line.y, line.width + tooLong, line.height}, text, 15, TextAlign::MiddleLeft);
  if (state.edited == &text) Fill({line.x - tooLong + wide, line.y, kCursor, line.height}, kPressed);
  state.clip = outer;
}

Scroll::Scroll(Rect place, float sheetHeight, float& position) {
  State& state = Get();
  outerOrigin_ = state.origin;
  outerClip_ = state.clip;
  // These tests need the outer origin and clip, so they come before both change.
  if (IsUnder(state.at, place)) position -= Input::ScrollDelta().y * 30;
  if (state.held && state.dragged && IsUnder(state.pressedAt, place)) position -= state.moved.y;
  // A sheet 500 high in a place of 200 allows 0 to 300; a sheet that fits stays at 0.
  position = std::clamp(position, 0.0f, std::max(0.0f, sheetHeight - place.height));
  // Must precede the new origin, which OnScreen would add: the window would then move along with
  // its sheet.
  state.clip = state.clip.Overlap(OnScreen(place));
  state.origin = OnScreen(place).Min() - Vector2{0, position};
}
// Scrolls can be nested if they end in reverse order, as scopes do.
Scroll::~Scroll() {
  Get().origin = outerOrigin_;
  Get().clip = outerClip_;
}

// ---- from frame to frame ----

void NextFrame() {
  State& state = Get();
  state.drawing.vertices.clear();
  state.drawing.batches.clear();
  // A new panel therefore covers what is below it from the next frame on.
  state.covered.swap(state.coveredNext);
  state.coveredNext.clear();
  state.origin = {};
  state.clip = WholeScreen();
  state.held = state.released = false;
  state.at = FromTop(Input::MousePosition());
  if (Input::Touches().empty()) return;
  const Touch& touch = Input::Touches().front();
  if (touch.phase == TouchPhase::Began) state.pressedAt = state.at, state.dragged = false;
  // A cancelled touch is neither held nor released, so it taps nothing.
  state.held = touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  state.released = touch.phase == TouchPhase::Ended;
  state.moved = {touch.deltaPosition.x, -touch.deltaPosition.y};
  // Stays set until the next touch begins, so a finger that wanders off and returns does not tap.
  if ((state.at - state.pressedAt).Length() >= EventSystem::dragThreshold) state.dragged = true;
}

void Draw() {
  UiDrawing& drawing = Get().drawing;
  if (drawing.batches.empty()) return;
  drawing.Changed(0, drawing.vertices.size());
  Graphics::Get().DrawUi(drawing);
}

bool Covers(Vector2 pixel) {
  for (const Rect& place : Get().covered)
    if (place.Contains(FromTop(pixel))) return true;
  return false;
}

}  // namespace engine::panel
