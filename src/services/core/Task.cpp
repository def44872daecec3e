#include "core/Task.h"

#include <chrono>

#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/StringUtils.h"

using engine::Routine;
using engine::Value;
using engine::Yield;

namespace {

struct Scheduler {
  int64_t time = -1;
  Task::RunList runList;
  Task* task = nullptr;            // the one being stepped
  Task::TaskUnit* unit = nullptr;  // the unit of that task being stepped
  int calls = 0;                   // nested ones in this pass
  std::map<std::string, std::shared_ptr<Task>> delayed;
};
Scheduler& Get() {
  static auto* scheduler = new Scheduler;
  return *scheduler;
}

int64_t TicksOf(Yield yield) {
  int64_t ticks = 0;
  if (auto* number = yield.If<int64_t>()) ticks = *number;
  if (auto* text = yield.If<std::string>()) ticks = StringUtils::ParseInt(*text).value_or(0);
  return std::max<int64_t>(ticks, 0);
}

Routine WaitAndCall(std::string key, int64_t ticks, std::function<void()> callback) {
  co_yield ticks;
  if (!key.empty()) Get().delayed.erase(key);
  callback();
}

}  // namespace

std::shared_ptr<Task> Task::Create(bool autoRun) { return Create(autoRun ? &Get().runList : nullptr); }

std::shared_ptr<Task> Task::Create(RunList* run_list) {
  // The call site is taken here, not inside of make_shared: how many calls that is depends on the compiler's
  // optimisations.
  return std::make_shared<Task>(run_list, CallSite{});
}

void Task::BindAutoRunList(RunList* run_list) {
  _run_list = run_list;
  _is_in_list = false;
}

void Task::UpdateAll(int64_t time) {
  Scheduler& scheduler = Get();
  if (time < scheduler.time) return;
  scheduler.time = time;
  scheduler.task = nullptr;
  scheduler.unit = nullptr;
  scheduler.calls = 0;
  auto tasks = scheduler.runList.Array();
  for (const std::shared_ptr<Task>& task : *tasks) task->Update();
}

void Task::Update() {
  if (_stack.empty()) {
    if (std::exchange(_is_in_list, false) && _run_list) _run_list->Remove(shared_from_this());
    return;
  }
  Unit unit = _stack.back();  // keeps the routine alive if it ends its own task
  if (unit->time > Get().time) return;
  Task* before = std::exchange(Get().task, this);
  if (!StepUnit(*unit)) std::erase(_stack, unit);
  Get().task = before;
}

// False when the routine has ended.
bool Task::StepUnit(TaskUnit& unit) {
  TaskUnit* before = std::exchange(Get().unit, &unit);
  bool goesOn = false;
  Guarded([&] { goesOn = unit.e.Step(); });
  Get().unit = before;
  if (goesOn) {
    unit.time = Get().time + TicksOf(unit.e.TakeYield());
  } else {
    for (auto& action : std::exchange(unit.leave, {})) Guarded(action);
  }
  return goesOn;
}

int Task::Call(Routine e) {
  Scheduler& scheduler = Get();
  if (!scheduler.task) throw std::logic_error("Task.Call outside of a task");
  if (++scheduler.calls > 1000) throw std::runtime_error("检测到死循环!");
  auto unit = std::make_shared<TaskUnit>();
  unit->e = std::move(e);
  scheduler.task->_stack.push_back(std::move(unit));
  scheduler.task->Update();
  --scheduler.calls;
  return 0;
}

void Task::Begin(Routine e) {
  auto keep = shared_from_this();
  Task* before = std::exchange(Get().task, this);
  try {
    Call(std::move(e));
  } catch (...) {
    Get().task = before;
    throw;
  }
  Get().task = before;
  if (!_run_list || std::exchange(_is_in_list, true)) return;
  _run_list->Add(std::move(keep));
}

void Task::Start(Routine e) {
  Stop();
  Begin(std::move(e));
}
void Task::StartNext(Routine e) { Begin(std::move(e)); }

void Task::Interrupt(Routine e, const CanInterruptHandler& handler) {
  std::vector<Unit> removed;
  while (handler && !_stack.empty() && handler(_stack.back()->data)) {
    removed.push_back(std::move(_stack.back()));
    _stack.pop_back();
  }
  RunLeave(removed);
  Begin(std::move(e));
}

void Task::Stop() {
  std::vector<Unit> removed(_stack.rbegin(), _stack.rend());
  _stack.clear();
  RunLeave(removed);
}

void Task::RunLeave(const std::vector<Unit>& removed) {
  for (const Unit& unit : removed)
    for (auto& action : std::exchange(unit->leave, {})) action();
}

std::shared_ptr<Task> Task::Run(Routine e) {
  auto task = Create();
  task->Start(std::move(e));
  return task;
}

int Task::RunNow(Routine e) {
  if (!host) throw std::logic_error("Task.RunNow without a game root");
  host->StartRoutine(std::move(e));
  return 0;
}

static Task::TaskUnit& CurrentUnit() {
  if (!Get().unit) throw std::logic_error("no routine of a task is being stepped");
  return *Get().unit;
}
void Task::SetLeave(std::function<void()> handler) { CurrentUnit().leave.push_back(std::move(handler)); }
void Task::InvokeLeave() {
  for (auto& action : std::exchange(CurrentUnit().leave, {})) action();
}
void Task::SetData(Value data) { CurrentUnit().data = std::move(data); }

void Task::DelayCall(const std::string& key, int wait_time, std::function<void()> callback) {
  std::shared_ptr<Task> task = key.empty() ? nullptr : Get().delayed[key];
  if (!task) task = Create();
  if (!key.empty()) Get().delayed[key] = task;
  task->Start(WaitAndCall(key, int64_t{wait_time} * 1000, std::move(callback)));
}

std::string Task::ToString() const {
  std::string text = Format("Task, isRuning:{0}, creation:{1}\n", IsRunning(), _creation.Describe(1, 4));
  for (size_t i = _stack.size(); i > 0; --i) text += Format("  u:{0}\n", _stack[i - 1]->data);
  return text;
}

// ---- frame budget ----

namespace {
struct FrameBudget {
  std::chrono::steady_clock::time_point start;
  bool started = false, timeOut = false;
  int maxMilliseconds = 30;
} budget;
}  // namespace

void FrameTime::StartFrame(int targetFps) {
  const int half = targetFps > 0 ? static_cast<int>(1000.0f / static_cast<float>(targetFps) * 0.5f) : 30;
  budget = {std::chrono::steady_clock::now(), true, false, half};
}

bool FrameTime::IsFrameTimeout() {
  if (budget.started && !budget.timeOut)
    budget.timeOut =
        std::chrono::steady_clock::now() - budget.start >= std::chrono::milliseconds(budget.maxMilliseconds);
  return budget.timeOut;
}
