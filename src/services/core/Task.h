// The game's own scheduler of routines. Its clock counts 10,000 ticks a second and moves once a frame, without focus
// only in races with others. A routine that yields a whole number waits so many ticks; anything else waits for the next
// pass.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Containers.h"
#include "core/MyExpception.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Value.h"

class Task : public std::enable_shared_from_this<Task> {
 public:
  struct TaskUnit {
    engine::Routine e;
    engine::Value data;
    int64_t time = 0;  // the clock value at which it goes on
    std::vector<std::function<void()>> leave;
  };
  using CanInterruptHandler = std::function<bool(const engine::Value& data)>;
  using RunList = ArrayListT<std::shared_ptr<Task>>;

  static std::shared_ptr<Task> Create(bool autoRun = true);
  static std::shared_ptr<Task> Create(RunList* run_list);
  Task(RunList* run_list, CallSite creation) : _run_list(run_list), _creation(std::move(creation)) {}
  void BindAutoRunList(RunList* run_list);

  // Steps all running tasks once. Does nothing when the clock went back.
  static void UpdateAll(int64_t time);
  void Update();

  // Ends what the task is running and starts `e`. Its first step runs inside the call, unless UpdateAll was never
  // called.
  void Start(engine::Routine e);
  // Interrupts what is running until `e` has ended.
  void StartNext(engine::Routine e);
  // Removes routines from the top of the stack as long as `handler` allows it, then starts `e` like StartNext.
  void Interrupt(engine::Routine e, const CanInterruptHandler& handler);
  void Stop();
  bool IsDone() const { return _stack.empty(); }
  bool IsRunning() const { return !_stack.empty(); }
  std::string ToString() const;

  // Runs a sub-routine of the present routine: `co_yield Task::Call(Sub());`
  static int Call(engine::Routine e);
  static std::shared_ptr<Task> Run(engine::Routine e);
  // Runs a routine on the root component instead, by the engine's rules.
  static int RunNow(engine::Routine e);
  // The game root. It runs the routines that do not use this scheduler.
  static inline engine::Ref<engine::Component> host;

  // Sets an action for the end of the present routine. It runs once, however the routine ends.
  static void SetLeave(std::function<void()> handler);
  static void InvokeLeave();
  static void SetData(engine::Value data);

  // Calls back after `wait_time` units of 1000 ticks. Another call with the same key restarts the wait; calls with an
  // empty key are independent.
  static void DelayCall(const std::string& key, int wait_time, std::function<void()> callback);

 private:
  using Unit = std::shared_ptr<TaskUnit>;
  void Begin(engine::Routine e);
  bool StepUnit(TaskUnit& unit);
  static void RunLeave(const std::vector<Unit>& removed);

  std::vector<Unit> _stack;  // the last one is on top: only it advances
  RunList* _run_list;
  bool _is_in_list = false;
  CallSite _creation;
};

// Lets a routine of the engine wait until `AllWaiteCount` things are complete.
struct CountYield : engine::Awaitable {
  int AllWaiteCount = 0;
  std::function<void(float progress, bool done)> OnProgress;

  int CompleteCount() const { return completeCount; }
  void SetCompleteCount(int value) {
    completeCount = value;
    if (OnProgress) OnProgress(static_cast<float>(value) / static_cast<float>(AllWaiteCount), value == AllWaiteCount);
  }
  bool KeepWaiting() override { return completeCount < AllWaiteCount; }

 private:
  int completeCount = 0;
};

// The time that long loops may take in a frame. Without StartFrame there is no limit.
struct FrameTime {
  static void StartFrame(int targetFps);
  static bool IsFrameTimeout();
};
