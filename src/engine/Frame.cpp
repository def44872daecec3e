#include "engine/Frame.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/ComponentLists.h"
#include "engine/Console.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"
#include "engine/Time.h"

namespace engine {

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr float kLongestStep = 1.0f / 3;  // seconds of game time that a measured frame may last
constexpr float kFastest = 100;           // the largest time scale

struct FrameState {
  // Deques, because a step may add another one while it runs, and that must not move the others.
  std::deque<std::function<void()>> steps[static_cast<int>(frame::Step::Count)];
  SteadyClock::time_point start = SteadyClock::now(), last = start;
  bool fixedTime = false;
  float timeScale = 1;  // last valid one
  double gameTime = 0, unscaledTime = 0, physicsDebt = 0;
  bool focused = true, paused = false, quitting = false, quitTold = false;
  int exitCode = 0;
  std::mutex postedLock;
  std::vector<std::function<void()>> posted, afterDestruction;
};
FrameState& State() {
  static auto* state = new FrameState;
  return *state;
}

void CallGuarded(const std::function<void()>& call) {
  try {
    call();
  } catch (...) {
    console::CaughtException("frame step");
  }
}

void RunSteps(frame::Step step) {
  auto& calls = State().steps[static_cast<int>(step)];
  for (size_t i = 0; i < calls.size(); ++i) CallGuarded(calls[i]);
}

void RunPosted() {
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard guard(State().postedLock);
    if (State().posted.empty()) return;
    calls.swap(State().posted);
  }
  for (auto& call : calls) CallGuarded(call);
}

void RunAfterDestruction() {
  if (State().afterDestruction.empty()) return;
  auto calls = std::exchange(State().afterDestruction, {});
  for (auto& call : calls) CallGuarded(call);
}

// Replaces an invalid time scale. Once the game's time is not a number it never recovers, and a huge scale would make a
// frame take hours.
void CheckTimeScale() {
  float& last = State().timeScale;
  if (Time::timeScale >= 0 && Time::timeScale <= kFastest) {
    last = Time::timeScale;
    return;
  }
  console::Error("a time scale of " + std::to_string(Time::timeScale) + " is refused; it stays " +
                 std::to_string(last));
  Time::timeScale = last;
}

void AdvanceClocks(float seconds) {
  FrameState& state = State();
  CheckTimeScale();
  ++Time::frameCount;
  Time::unscaledDeltaTime = seconds;
  // After a stall the game goes on where it was, so that the player misses nothing.
  Time::deltaTime = (state.fixedTime ? seconds : std::min(seconds, kLongestStep)) * Time::timeScale;
  state.unscaledTime += seconds;
  state.gameTime += Time::deltaTime;
  Time::unscaledTime = static_cast<float>(state.unscaledTime);
  Time::time = static_cast<float>(state.gameTime);
}

void RunPhysics() {
  FrameState& state = State();
  state.physicsDebt += Time::deltaTime;
  while (state.physicsDebt >= Time::fixedDeltaTime) {
    state.physicsDebt -= Time::fixedDeltaTime;
    ComponentLists::RunStarts();
    ComponentLists::FixedUpdate();
    RunSteps(frame::Step::Physics);
    RoutineRunner::RunPhysicsStep();
  }
}

void RunDestruction() {
  DestroyMarked();
  ComponentLists::Compact();
  FreeDestroyed();
}

void OneFrame(float seconds) {
  AdvanceClocks(seconds);
  console::DeliverForeignMessages();
  RunPosted();
  RunSteps(frame::Step::Input);
  ComponentLists::RunStarts();
  RunSteps(frame::Step::Pointer);
  RunPhysics();
  ComponentLists::RunStarts();
  ComponentLists::Update();
  RoutineRunner::RunDue();
  RunSteps(frame::Step::Tweens);
  RunSteps(frame::Step::Animators);
  ComponentLists::LateUpdate();
  RunSteps(frame::Step::Draw);
  RoutineRunner::RunEndOfFrame();
  RunSteps(frame::Step::Panels);
  ComponentLists::Panels();
  RunDestruction();
  RunAfterDestruction();
  if (State().quitting && !std::exchange(State().quitTold, true))
    ComponentLists::Application([](Component& component) { component.OnApplicationQuit(); });
}

}  // namespace

double Time::RealtimeSinceStartup() {
  FrameState& state = State();
  if (state.fixedTime) return state.unscaledTime;
  return std::chrono::duration<double>(SteadyClock::now() - state.start).count();
}
bool Time::IsFixed() { return State().fixedTime; }

namespace frame {

void AddStep(Step step, std::function<void()> call) {
  State().steps[static_cast<int>(step)].push_back(std::move(call));
}
void ClearSteps() {
  for (auto& calls : State().steps) calls.clear();
}

void Post(std::function<void()> call) {
  std::lock_guard guard(State().postedLock);
  State().posted.push_back(std::move(call));
}
void AfterDestruction(std::function<void()> call) { State().afterDestruction.push_back(std::move(call)); }

void Run() {
  FrameState& state = State();
  auto now = SteadyClock::now();
  float seconds = std::chrono::duration<float>(now - state.last).count();
  state.last = now;
  state.fixedTime = false;
  OneFrame(seconds);
}

void Run(float seconds) {
  State().fixedTime = true;
  OneFrame(seconds);
}

// The frame rate is limited either by the display or by the clock. When the display does it, the clock allows slightly
// shorter frames and only catches a display that does not wait.
static double ShortestFrame() {
  double rate = Time::targetFrameRate;
  if (rate <= 0) return 0;
  return (Screen::waitsForDisplay && !Screen::hidden ? 0.8 : 1) / rate;
}

int RunUntilQuit() {
  auto next = SteadyClock::now();
  while (!IsQuitting()) {
    Run();
    // Counting from the planned time lets short frames make up for a long one. After a standstill the count starts
    // anew.
    next += std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(ShortestFrame()));
    auto now = SteadyClock::now();
    if (next < now - std::chrono::milliseconds(50)) next = now;
    std::this_thread::sleep_until(next);
  }
  return State().exitCode;
}

void Quit(int code) {
  if (State().quitting) return;
  State().quitting = true;
  State().exitCode = code;
}
bool IsQuitting() { return State().quitting; }

void SetFocused(bool focused) {
  if (std::exchange(State().focused, focused) == focused) return;
  ComponentLists::Application(focused ? +[](Component& component) { component.OnApplicationFocus(true); }
                                      : +[](Component& component) { component.OnApplicationFocus(false); });
}
bool IsFocused() { return State().focused; }
void SetPaused(bool paused) {
  if (std::exchange(State().paused, paused) == paused) return;
  ComponentLists::Application(paused ? +[](Component& component) { component.OnApplicationPause(true); }
                                     : +[](Component& component) { component.OnApplicationPause(false); });
}

void Shutdown() {
  auto open = scenes::Open();
  for (Scene* scene : open) scenes::Remove(*scene);
  auto persistent = scenes::Persistent().roots;
  for (SceneObject* root : persistent) DestroyNow(root);
  RunDestruction();
  RunDestruction();  // destroys what the last callbacks created
  State().quitting = State().quitTold = false;
  State().exitCode = 0;
}

}  // namespace frame
}  // namespace engine
