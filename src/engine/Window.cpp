/*
 * Owns the SDL window, its OpenGL ES context and one gamepad, and turns SDL events into calls on
 * Input, Screen and frame. A null window means closed: Open fills the variables below, Close
 * empties them, also after an Open that failed halfway. In a frame, PumpEvents drains the queue
 * through OnEvent, then Draw renders the cameras, overlays and panels and ends in Present, which
 * Open handed to the graphics.
 */
#include "engine/Window.h"

#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <system_error>
#include <utility>

#include "engine/Camera.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/GlGraphics.h"
#include "engine/Input.h"
#include "engine/Panels.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/Ui.h"

namespace engine {

namespace {

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
// Close sets it back, so that a window opened again also stays hidden until its first picture.
bool isShown = false;
SDL_GameController* pad = nullptr;
// The target frame rate that FollowDisplay last worked with. Draw compares it with the current one
// to notice a change.
int followedRate = 0;

// In an 800 x 600 window with a 400 x 300 picture, the point (200, 150) becomes (100, 225). A
// window size of 0 counts as 1, so nothing is divided by zero.
Vector2 FromTop(float x, float y) {
  // Converts from window coordinates, which count from the top, to pixels of the picture.
  return {x / static_cast<float>(std::max(Screen::windowWidth, 1)) * static_cast<float>(Screen::width),
          (1 - y / static_cast<float>(std::max(Screen::windowHeight, 1))) * static_cast<float>(Screen::height)};
}

void OnKey(const SDL_KeyboardEvent& event) {
  if (event.repeat) {
    // SDL sends no text for backspace, so its repeats are passed on as a character. Other repeats
    // are dropped here, as the key is already down.
    if (event.keysym.sym == SDLK_BACKSPACE) Input::AddText("\b");
    return;
  }
  // A keyboard without Latin letters, as a Russian one, has them at their usual places.
  const SDL_Keycode symbol = event.keysym.sym;
  // Codes above 0x7f are either characters outside ASCII or, with the mask bit, keys without a
  // character, such as the arrows. Only the former are named by their place: the Russian letter
  // with code 0x444 lies where A is and becomes "a".
  const bool isForeign = symbol > 0x7f && !(symbol & SDLK_SCANCODE_MASK);
  std::string name = isForeign ? SDL_GetScancodeName(event.keysym.scancode) : SDL_GetKeyName(symbol);
  // Input gets lower case names, such as the "left" and "return" that OnPadButton also sends. The
  // unsigned parameter matters, since tolower is undefined for negative values.
  std::transform(name.begin(), name.end(), name.begin(),
                 [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
  Input::SetKey(name, event.type == SDL_KEYDOWN);
  if (event.type == SDL_KEYDOWN && event.keysym.sym == SDLK_F11)
    SDL_SetWindowFullscreen(
        window, SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

// The window is shown with the first drawn picture, so that it never opens black.
void Present() {
  // This holds back the first picture only. Once the window is shown, buffers are swapped even
  // when nothing was drawn.
  if (!isShown && drawStatistics.drawCalls == 0) return;
  if (!std::exchange(isShown, true)) SDL_ShowWindow(window);
  SDL_GL_SwapWindow(window);
}

void SetHidden(bool hidden) {
  Screen::hidden = hidden;
  frame::SetPaused(hidden);
}

// Lets the display limit the frame rate, unless it is faster than the wanted rate: then the clock alone must do it.
void FollowDisplay() {
  followedRate = Time::targetFrameRate;
  // Starts as zeros, so a query that fails leaves a refresh rate of 0, which counts as unknown
  // below.
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode);
  // The 5 % leave room for displays slightly above the wanted rate. With 60 wanted the limit is
  // 63: a display of 60 Hz may set the pace, one of 144 Hz may not. A wanted rate of 0 or less
  // sets no limit.
  bool slowEnough =
      followedRate <= 0 || static_cast<float>(mode.refresh_rate) <= static_cast<float>(followedRate) * 1.05f;
  bool waits = Screen::verticalSync && slowEnough;
  // The call comes first in the condition because it must run in either case: it also switches
  // waiting off. The flag is true only if the driver agreed, waiting is wanted and the display's
  // rate is known.
  Screen::waitsForDisplay = SDL_GL_SetSwapInterval(waits) == 0 && waits && mode.refresh_rate > 0;
}

void OnWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: Screen::WindowResized(event.data1, event.data2); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: frame::SetFocused(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // The release of a finger or button may never arrive once the focus is gone, and it would
      // stay pressed.
      Input::CancelTouches();
      frame::SetFocused(false);
      break;
    case SDL_WINDOWEVENT_MINIMIZED: SetHidden(true); break;
    case SDL_WINDOWEVENT_RESTORED: SetHidden(false); break;
    // The other display may have another refresh rate.
    case SDL_WINDOWEVENT_DISPLAY_CHANGED: FollowDisplay(); break;
    default: break;
  }
}

// Keeps the gamepad as long as it is connected. One that comes back has to be opened again.
void ChoosePad() {
  if (pad && SDL_GameControllerGetAttached(pad)) return;
  // Emptying the variable also lets the loop below run, which stops at the first gamepad that
  // opens.
  if (pad) SDL_GameControllerClose(std::exchange(pad, nullptr));
  for (int i = 0; i < SDL_NumJoysticks() && !pad; ++i)
    if (SDL_IsGameController(i)) pad = SDL_GameControllerOpen(i);
}

// Some buttons are also the keys that lead through menus.
void OnPadButton(const SDL_ControllerButtonEvent& event) {
  constexpr std::pair<int, const char*> kMenuKeys[] = {
      {SDL_CONTROLLER_BUTTON_A, "return"},       {SDL_CONTROLLER_BUTTON_START, "escape"},
      {SDL_CONTROLLER_BUTTON_DPAD_UP, "up"},     {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "down"},
      {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "left"}, {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "right"}};
  const bool down = event.state == SDL_PRESSED;
  const char* name = SDL_GameControllerGetStringForButton(static_cast<SDL_GameControllerButton>(event.button));
  // One press can set two keys: button A sets "pad a" and also "return". SDL gives no name for a
  // button it doesn't know.
  if (name) Input::SetKey(std::string("pad ") + name, down);
  for (auto [button, key] : kMenuKeys)
    if (button == event.button) Input::SetKey(key, down);
}

void OnEvent(const SDL_Event& event) {
  auto mouse = [](int x, int y) { return FromTop(static_cast<float>(x), static_cast<float>(y)); };
  switch (event.type) {
    case SDL_QUIT: frame::Quit(); break;
    case SDL_WINDOWEVENT: OnWindow(event.window); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: OnKey(event.key); break;
    case SDL_TEXTINPUT: Input::AddText(event.text.text); break;
    case SDL_MOUSEWHEEL: Input::AddScroll({event.wheel.preciseX, event.wheel.preciseY}); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // The left button acts as finger 0. Mouse events that SDL derives from a touch are left out,
      // or one touch would count as two fingers.
      if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
        Input::SetFinger(0, event.type == SDL_MOUSEBUTTONDOWN, mouse(event.button.x, event.button.y));
      if (event.button.button == SDL_BUTTON_MIDDLE) Input::SetKey("middle mouse", event.type == SDL_MOUSEBUTTONDOWN);
      break;
    case SDL_MOUSEMOTION:
      // With the left button held, a movement drags finger 0; otherwise only the pointer moves.
      if (event.motion.state & SDL_BUTTON_LMASK && event.motion.which != SDL_TOUCH_MOUSEID)
        Input::SetFinger(0, true, mouse(event.motion.x, event.motion.y));
      else
        Input::SetMouse(mouse(event.motion.x, event.motion.y));
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION: {
      // SDL gives touches as fractions of the window from 0 to 1, so FromTop isn't needed; only
      // the height is turned round.
      Vector2 at{event.tfinger.x * static_cast<float>(Screen::width),
                 (1 - event.tfinger.y) * static_cast<float>(Screen::height)};
      // The added 1 keeps touches apart from the mouse, which is finger 0.
      Input::SetFinger(1 + static_cast<int>(event.tfinger.fingerId & 0xffff), event.type != SDL_FINGERUP, at);
      break;
    }
    case SDL_CONTROLLERDEVICEADDED:
    case SDL_CONTROLLERDEVICEREMOVED: ChoosePad(); break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP: OnPadButton(event.cbutton); break;
    case SDL_CONTROLLERAXISMOTION: {
      float value = static_cast<float>(event.caxis.value) / 32767;
      // A stick at rest is rarely exactly at 0. A raw value of 4000 is about 0.12 and counts as 0;
      // larger ones pass unchanged, not stretched.
      if (std::abs(value) < 0.15f) value = 0;
      if (event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTX) Input::SetPadAxis("Horizontal", value);
      // SDL counts this axis downwards, so the sign is turned to make up positive.
      if (event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY) Input::SetPadAxis("Vertical", -value);
      break;
    }
    default: break;
  }
}

// Where nobody writes, a Chinese input method would keep the letters that drive.
void FollowWriting() {
  // Acts only when the wanted state differs from SDL's, so it can be called before each round of
  // events.
  if (Input::IsWriting() == (SDL_IsTextInputActive() == SDL_TRUE)) return;
  if (Input::IsWriting())
    SDL_StartTextInput();
  else
    SDL_StopTextInput();
}

bool Fail(const char* what) {
  // The message is put together before Close, whose calls into SDL could replace the error text.
  console::Warning(std::string("nothing can be drawn: ") + what + ": " + SDL_GetError());
  Window::Close();
  return false;
}

}  // namespace

bool Window::IsSeen() {
  // The window is tested first: without video SDL names no driver, and a string_view can't be made
  // from null.
  return window && (std::getenv("SDL_VIDEODRIVER") || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen");
}

void Window::PumpEvents() {
  if (window) FollowWriting();
  SDL_Event event;
  while (window && SDL_PollEvent(&event)) OnEvent(event);
}

void Window::Draw() {
  if (window && followedRate != Time::targetFrameRate) FollowDisplay();
  // Cameras render even when the screen isn't drawn; only the overlays, the panels and the swap
  // are left out then.
  Camera::RenderAll();
  if (!Screen::IsDrawn()) return;
  Canvas::DrawOverlays();
  panel::Draw();
  Graphics::Get().Present();
}

// Mesa maps the index of its shader cache, and crashes when a full disk has no room for what it writes there. So the
// index lies where we know it and has all its room from the start; where there is none, the cache is switched off.
static void SpareFullDisk() {
  constexpr off_t kIndexSize = 8 + 65536 * 20;
  // The final 0 keeps a folder that the user has set, which is why the next line reads the
  // variable back.
  setenv("MESA_SHADER_CACHE_DIR", files::CacheFolder().c_str(), 0);
  const std::string folder = std::string(std::getenv("MESA_SHADER_CACHE_DIR")) + "/mesa_shader_cache";
  std::error_code error;
  // An error isn't looked at here, because opening the index then fails as well and switches the
  // cache off.
  std::filesystem::create_directories(folder, error);
  const int index = open((folder + "/index").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
  // posix_fallocate really reserves the blocks, where a merely enlarged file could still run out
  // of room later. It leaves existing contents as they are.
  if (index < 0 || posix_fallocate(index, 0, kIndexSize) != 0) setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
  if (index >= 0) close(index);
}

// X gives no typed letters to a program without a language.
static void ChooseLanguage() {
  // An empty setting counts as none. That is also why LC_CTYPE is overwritten below: it may exist
  // but be empty.
  for (const char* setting : {"LC_ALL", "LC_CTYPE", "LANG"})
    if (const char* value = std::getenv(setting); value && *value) return;
  setenv("LC_CTYPE", "C.UTF-8", 1);
}

// Makes a window that is larger than the screen smaller, in the same shape. Pictures that nobody sees keep their size.
static void FitScreen(int& width, int& height) {
  constexpr int kTitleBar = 40;
  SDL_Rect room;
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" || SDL_GetDisplayUsableBounds(0, &room) != 0) return;
  // The 1 prevents enlarging. 1280 x 720 in a room of 1280 x 400 gives min(1, 1, 360 / 720) = 0.5,
  // so 640 x 360.
  const float scale = std::min({1.0f, static_cast<float>(room.w) / static_cast<float>(width),
                                static_cast<float>(room.h - kTitleBar) / static_cast<float>(height)});
  if (scale <= 0) return;
  width = static_cast<int>(static_cast<float>(width) * scale);
  height = static_cast<int>(static_cast<float>(height) * scale);
}

bool Window::Open(const std::string& title, int width, int height) {
  if (window) return true;
  // This and ChooseLanguage change the environment, so they come before SDL and the driver start
  // and read it.
  SpareFullDisk();
  ChooseLanguage();
  if (!std::getenv("SDL_VIDEODRIVER") && !std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) return Fail("no video");
  FitScreen(width, height);
  // SDL uses these attributes when it creates the window and the context, so they must be set
  // before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
  if (!window) return Fail("no window");
  context = SDL_GL_CreateContext(window);
  if (!context) return Fail("no OpenGL ES 3");
  Device::hasTouchScreen = SDL_GetNumTouchDevices() > 0;
  // A window asked for with less than 360 keeps its own size as the minimum.
  SDL_SetWindowMinimumSize(window, std::min(width, 360), std::min(height, 360));
  FollowDisplay();
  int realWidth = width, realHeight = height;
  SDL_GetWindowSize(window, &realWidth, &realHeight);
  Screen::windowWidth = realWidth;
  Screen::windowHeight = realHeight;
  Screen::SetResolution(0, 0);
  try {
    Graphics::Set(CreateGlGraphics(Present));
  } catch (const std::exception& problem) {
    // Fail reports SDL's error text, so the exception's message is put there. The "%s" keeps
    // percent signs in it from being read as a format.
    SDL_SetError("%s", problem.what());
    return Fail("the driver refuses the shaders");
  }
  Device::rumble = [](float strength, int milliseconds) {
    auto force = static_cast<Uint16>(strength * 65535);
    // The gamepad is looked up at each call, so one connected later works too. A strength of 0.5
    // becomes 32767 of 65535.
    if (pad) SDL_GameControllerRumble(pad, force, force, static_cast<Uint32>(milliseconds));
  };
  return true;
}

void Window::Close() {
  // The order matters: the graphics go while their context still exists, then the context, then
  // its window, and SDL last.
  if (context) Graphics::Set(nullptr);
  if (pad) SDL_GameControllerClose(std::exchange(pad, nullptr));
  if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
  if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
  isShown = false;
  SDL_Quit();
}

bool Screen::Capture(const std::string& path) {
  int shotWidth = 0, shotHeight = 0;
  auto pixels = Graphics::Get().ReadBack(nullptr, shotWidth, shotHeight);
  // Without pixels nothing is encoded or written, and the result is false.
  return !pixels.empty() && files::Write(path, EncodePng(shotWidth, shotHeight, pixels));
}

}  // namespace engine
