// The game's own scheduler of routines. Its clock counts 10,000 ticks a second and moves once a frame, only while the
// application has focus. A routine that yields a whole number waits so many ticks; anything else waits for the next
// pass.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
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
    int64_t time = 0;  // steps from this clock value on
    std::vector<std::function<void()>> leave;
  };
  using CanInterruptHandler = std::function<bool(const engine::Value& data)>;
  using RunList = ArrayListT<std::shared_ptr<Task>>;

  static std::shared_ptr<Task> Create(bool autoRun = true);
  static std::shared_ptr<Task> Create(RunList* run_list);
  Task(RunList* run_list, CallSite creation) : _run_list(run_list), _creation(std::move(creation)) {}
  void BindAutoRunList(RunList* run_list);

  // One pass over all running tasks. A clock that went back runs nothing.
  static void UpdateAll(int64_t time);
  void Update();

  // Ends what runs on the task; the first step of `e` runs inside the call, unless no pass has been made yet.
  void Start(engine::Routine e);
  // On top of what runs, which goes on when `e` has ended.
  void StartNext(engine::Routine e);
  // Removes the units from the top that may be interrupted, then like StartNext.
  void Interrupt(engine::Routine e, const CanInterruptHandler& handler);
  void Stop();
  bool IsDone() const { return _stack.empty(); }
  bool IsRunning() const { return !_stack.empty(); }
  std::string ToString() const;

  // A sub-routine of the one being stepped: `co_yield Task::Call(Sub());`
  static int Call(engine::Routine e);
  static std::shared_ptr<Task> Run(engine::Routine e);
  // By the engine's rules instead, on the root component.
  static int RunNow(engine::Routine e);
  // Whose routines those are that run beside the scheduler: the game root.
  static inline engine::Ref<engine::Component> host;

  // For the routine being stepped. Leave actions run once, however it ends.
  static void SetLeave(std::function<void()> handler);
  static void InvokeLeave();
  static void SetData(engine::Value data);

  // One unit of `wait_time` is 1000 ticks. A second call with the same key starts the wait anew; an empty key is no
  // key.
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

// For the engine's runner: waits until so many things are complete.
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

// The share of a frame that long loops may take. Without a StartFrame it is never used up.
struct FrameTime {
  static void StartFrame(int targetFps);
  static bool IsFrameTimeout();
};
