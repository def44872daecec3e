// The frame: everything that happens between two pictures, in a fixed order. See Run in Frame.cpp.
#pragma once

#include <functional>

namespace engine::frame {

// The points of a frame at which other parts of the engine (input, interface, drawing, ...) are called.
enum class Step {
  Input,    // window and device events, touches, keys
  Pointer,  // pointer events of the interface, before any component updates
  Physics,  // triggers, once per physics step after the fixed-step callbacks
  Tweens,
  Animators,
  Draw,    // layout, cameras, the picture
  Panels,  // before the OnPanel callbacks of components
  Count
};
// Calls are made every frame, in the order in which they were added.
void AddStep(Step step, std::function<void()> call);
// Forgets all steps that were added.
void ClearSteps();

// From any thread: called on the main thread in the next frame, before components update.
void Post(std::function<void()> call);
// Called once, after the destructions of this frame.
void AfterDestruction(std::function<void()> call);

// Runs one frame. Without `seconds`, the time since the last frame is measured.
void Run();
void Run(float seconds);
// Runs frames until Quit; returns its code.
int RunUntilQuit();

// Ends RunUntilQuit after the present frame. Components hear OnApplicationQuit once.
void Quit(int code = 0);
bool IsQuitting();

// Calls the components only when the state changes. The game starts focused, also without a window.
void SetFocused(bool focused);
bool IsFocused();
void SetPaused(bool paused);

// Destroys all objects of all scenes; for a clean end and between tests.
void Shutdown();

}  // namespace engine::frame
