// Work spread over frames:
//
//   Routine Blink(Ref<Image> image) {
//     co_yield Seconds(0.5f);
//     image->SetEnabled(false);
//   }
//
// Pass parameters by value or Ref, never by reference. A lambda with captures cannot be a coroutine. Yield one simple
// value per co_yield.
#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/Object.h"
#include "engine/Recycling.h"

namespace engine {

class Component;
class Yield;
struct RoutineRun;
using RoutineHandle = std::shared_ptr<RoutineRun>;

// Seconds of game time.
struct Seconds {
  explicit Seconds(float value) : value(value) {}
  float value;
};
// Waits until the picture is drawn.
struct EndOfFrame {};
struct NextPhysicsStep {};

// Anything that a routine can wait for: KeepWaiting is asked once a frame.
struct Awaitable {
  virtual ~Awaitable() = default;
  virtual bool KeepWaiting() = 0;
};

class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept { return std::swap(handle_, other.handle_), *this; }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  explicit operator bool() const { return handle_ != nullptr; }
  // Runs to the next yield; false when the routine has ended. An exception ends the routine and is passed on.
  bool Step();
  // The value it yielded last. Call it once for each step.
  Yield TakeYield();

 private:
  Handle handle_;
};

class Yield {
 public:
  using Any = std::variant<std::monostate, int64_t, std::string, Seconds, EndOfFrame, NextPhysicsStep,
                           std::shared_ptr<Awaitable>, RoutineHandle, Routine>;
  Yield() = default;
  Yield(std::nullptr_t) {}
  Yield(int ticks) : any(int64_t{ticks}) {}
  Yield(int64_t ticks) : any(ticks) {}
  Yield(std::string text) : any(std::move(text)) {}
  Yield(const char* text) : any(std::string(text)) {}
  Yield(Seconds wait) : any(wait) {}
  Yield(EndOfFrame wait) : any(wait) {}
  Yield(NextPhysicsStep wait) : any(wait) {}
  template <std::derived_from<Awaitable> T>
  Yield(std::shared_ptr<T> wait) : any(std::shared_ptr<Awaitable>(std::move(wait))) {}
  Yield(RoutineHandle routine) : any(std::move(routine)) {}
  Yield(Routine routine) : any(std::move(routine)) {}

  template <class T>
  T* If() {
    return std::get_if<T>(&any);
  }
  Any any;
};

struct Routine::promise_type : Recycled {
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  std::suspend_always yield_value(Yield value) {
    yielded = std::move(value);
    return {};
  }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  Yield yielded;
  std::exception_ptr error;
};

// A started routine. The stack holds the routines that it waits for, the innermost last. Keep the handle to stop it or
// to wait for it.
struct RoutineRun {
  std::vector<Routine, Recycler<Routine>> stack;
  Component* owner = nullptr;
  bool done = false;
  bool failed = false;  // ended by an exception; whoever waits for it is never resumed

  enum class Wait : uint8_t { Frame, Seconds, EndOfFrame, PhysicsStep, Awaitable, Routine } wait = Wait::Frame;
  bool stepping = false;
  double due = 0;
  uint32_t frame = 0;  // the frame in which it was last suspended
  uint32_t pass = 0;
  std::shared_ptr<Awaitable> awaited;
  RoutineHandle other;
};

// Runs all routines; called by Frame.
class RoutineRunner {
 public:
  static RoutineHandle Start(Component& owner, Routine routine);
  static void Stop(RoutineRun& run);
  static void StopAll(Component& owner);
  static void RunDue();
  static void RunEndOfFrame();
  static void RunPhysicsStep();
  static size_t Count();

 private:
  static bool IsDue(RoutineRun& run);
  static void Advance(const RoutineHandle& run);
  static void Pass(bool (*due)(RoutineRun& run));
};

}  // namespace engine
