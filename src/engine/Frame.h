// The frame: everything that happens between two pictures, in a fixed order. See Run in Frame.cpp.
#pragma once

#include <functional>

namespace engine::frame {

// Where the engine's other rooms (input, interface, drawing, ...) take their turn.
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
// Called every frame in the order of adding.
void AddStep(Step step, std::function<void()> call);
// Forgets all steps that were added.
void ClearSteps();

// From any thread: called on the main thread in the next frame, before components update.
void Post(std::function<void()> call);
// Called once, after the destructions of this frame.
void AfterDestruction(std::function<void()> call);

// One frame. Without a given time it lasts as long as the clock says.
void Run();
void Run(float seconds);
// Runs frames until Quit; returns its code.
int RunUntilQuit();

// The frame goes on to its end, then the loop ends. Components hear OnApplicationQuit once.
void Quit(int code = 0);
bool IsQuitting();

// Headless runs count as focused. Telling the present state again calls nothing.
void SetFocused(bool focused);
void SetPaused(bool paused);

// Destroys all objects of all scenes; for a clean end and between tests.
void Shutdown();

}  // namespace engine::frame
