#include "engine/Routine.h"

#include "engine/Component.h"
#include "engine/Console.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"

namespace engine {

bool Routine::Step() {
  if (!handle_ || handle_.done()) return false;
  handle_.promise().yielded = {};
  handle_.resume();
  if (auto error = std::exchange(handle_.promise().error, nullptr)) std::rethrow_exception(error);
  return !handle_.done();
}

Yield Routine::TakeYield() { return std::move(handle_.promise().yielded); }

namespace {

std::vector<RoutineHandle>& Runs() {
  static auto* runs = new std::vector<RoutineHandle>;
  return *runs;
}
uint32_t currentPass = 0;

bool IsFrameWait(const RoutineRun& run) {
  return run.wait != RoutineRun::Wait::EndOfFrame && run.wait != RoutineRun::Wait::PhysicsStep;
}

void WaitFor(RoutineRun& run, Yield yield) {
  using Wait = RoutineRun::Wait;
  run.wait = Wait::Frame;
  if (auto* seconds = yield.If<Seconds>()) {
    run.wait = Wait::Seconds;
    run.due = static_cast<double>(Time::time) + seconds->value;
  } else if (yield.If<EndOfFrame>()) {
    run.wait = Wait::EndOfFrame;
  } else if (yield.If<NextPhysicsStep>()) {
    run.wait = Wait::PhysicsStep;
  } else if (auto* awaited = yield.If<std::shared_ptr<Awaitable>>(); awaited && *awaited) {
    run.wait = Wait::Awaitable;
    run.awaited = std::move(*awaited);
  } else if (auto* other = yield.If<RoutineHandle>(); other && *other) {
    run.wait = Wait::Routine;
    run.other = std::move(*other);
  }
}

}  // namespace

RoutineHandle RoutineRunner::Start(Component& owner, Routine routine) {
  auto run = std::allocate_shared<RoutineRun>(Recycler<RoutineRun>());
  run->owner = &owner;
  run->stack.push_back(std::move(routine));
  ++owner.routines_;
  Runs().push_back(run);
  Advance(run);
  // The first step may have destroyed the component or hidden its object. Routines do not run on hidden objects.
  if (!Ref<Component>(&owner) || !owner.Owner().ActiveInHierarchy()) Stop(*run);
  return run;
}

// Runs steps until the routine has to wait. A nested routine starts at once, and its parent goes on when it ends.
void RoutineRunner::Advance(const RoutineHandle& run) {
  run->stepping = true;
  run->awaited = nullptr;
  run->other = nullptr;
  try {
    while (!run->done && !run->stack.empty()) {
      // The reference stays valid when the stack grows or the routine is stopped while it runs, since the coroutine is
      // on the heap.
      Routine& top = run->stack.back();
      if (!top.Step()) {
        run->stack.pop_back();
        continue;
      }
      if (run->done) break;
      Yield yield = run->stack.back().TakeYield();
      if (auto* nested = yield.If<Routine>(); nested && *nested) {
        run->stack.push_back(std::move(*nested));
        continue;
      }
      WaitFor(*run, std::move(yield));
      break;
    }
  } catch (...) {
    console::CaughtException("routine" + (run->owner ? " of " + run->owner->Name() : std::string()));
    run->failed = true;
    run->stack.clear();
  }
  run->stepping = false;
  run->frame = static_cast<uint32_t>(Time::frameCount);
  run->pass = currentPass;
  if (run->stack.empty() || run->done) {
    if (!run->done) Stop(*run);
    run->stack.clear();
  }
}

void RoutineRunner::Stop(RoutineRun& run) {
  if (run.done) return;
  run.done = true;
  if (run.owner) --run.owner->routines_;
  run.owner = nullptr;
  if (run.stepping) return;  // Advance frees the stack after the running step
  auto frames = std::move(run.stack);
  run.stack.clear();
  while (!frames.empty()) frames.pop_back();
}

void RoutineRunner::StopAll(Component& owner) {
  // Takes a list first, because ending a routine may start another, which must go on.
  std::vector<RoutineHandle> own;
  for (const RoutineHandle& run : Runs())
    if (run->owner == &owner) own.push_back(run);
  for (const RoutineHandle& run : own) Stop(*run);
}

bool RoutineRunner::IsDue(RoutineRun& run) {
  if (!IsFrameWait(run) || run.frame == static_cast<uint32_t>(Time::frameCount)) return false;
  switch (run.wait) {
    case RoutineRun::Wait::Seconds: return run.due <= Time::time;
    case RoutineRun::Wait::Awaitable: return !run.awaited->KeepWaiting();
    case RoutineRun::Wait::Routine: return run.other->done && !run.other->failed;
    default: return true;
  }
}

void RoutineRunner::Pass(bool (*due)(RoutineRun& run)) {
  ++currentPass;
  auto& runs = Runs();
  bool anyDone = false;
  // Leaves out routines that start during the loop: they have already run their first step.
  for (size_t i = 0, count = runs.size(); i < count; ++i) {
    RoutineRun& run = *runs[i];
    if (!run.done && !run.stepping) {
      bool ready = false;
      try {
        ready = due(run);
      } catch (...) {
        console::CaughtException("wait of a routine");
        Stop(run);
      }
      if (ready) Advance(RoutineHandle(runs[i]));
    }
    anyDone |= runs[i]->done;
  }
  if (anyDone) std::erase_if(runs, [](const RoutineHandle& run) { return run->done && !run->stepping; });
}

void RoutineRunner::RunDue() { Pass(&IsDue); }
void RoutineRunner::RunEndOfFrame() {
  Pass([](RoutineRun& run) { return run.wait == RoutineRun::Wait::EndOfFrame && run.pass != currentPass; });
}
void RoutineRunner::RunPhysicsStep() {
  Pass([](RoutineRun& run) { return run.wait == RoutineRun::Wait::PhysicsStep && run.pass != currentPass; });
}
size_t RoutineRunner::Count() { return Runs().size(); }

}  // namespace engine
