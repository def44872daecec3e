/*
 * Drives the coroutine scheduler by hand and checks which routine runs in which pass. Small
 * routines write what they do into one shared word list, and a test reads and empties it between
 * passes. Starting a task runs its routine at once up to the first yield; later steps need a pass,
 * in which the fixture moves the clock on and updates the tasks. The clock is never set back
 * between tests, so waits are measured from wherever it stands.
 */
#include <gtest/gtest.h>

#include "core/MyExpception.h"
#include "core/Task.h"
#include "engine/Types.h"

using engine::Routine;
using engine::Yield;

namespace {

using Words = std::vector<std::string>;
Words steps;
Words Steps() { return std::exchange(steps, {}); }

// The name and the function are taken by value because the coroutine outlives the call that made
// it; a reference to a temporary would dangle after the first yield.
Routine Waits(std::string name, std::function<Yield()> wait) {
  steps.push_back(name + " begins");
  co_yield wait();
  steps.push_back(name + " goes on");
}
Routine Says(std::string name) {
  steps.push_back(name);
  co_return;
}
Routine Calls(std::string name) {
  co_yield Task::Call(Says(name + "'s child"));
  steps.push_back(name + " goes on");
}
Routine Fails() {
  Task::SetLeave([] { steps.push_back("left"); });
  co_yield 0;
  throw std::runtime_error("on purpose");
}
// Waits for ever, and tells when it is left.
Routine Holds(std::string name) {
  Task::SetLeave([name] { steps.push_back(name + " left"); });
  Task::SetData(name);
  while (true) co_yield 0;
}
Routine Nests(int depth) {
  if (depth > 0) co_yield Task::Call(Nests(depth - 1));
  steps.push_back("level");
}

// The clock belongs to the process: each test goes on from where the last one stopped.
class TaskTest : public testing::Test {
 protected:
  // The pass hands the scheduler the current clock before a test starts, and clearing comes second
  // so that words from that pass are dropped too.
  void SetUp() override {
    Pass();
    steps.clear();
  }
  void TearDown() override {
    for (auto& task : tasks) task->Stop();
    Pass();
  }
  // UpdateAll gets the absolute time, not the step. With 0 ticks the time stands still but a pass
  // still takes place.
  void Pass(int64_t ticks = 0) { Task::UpdateAll(now += ticks); }
  std::shared_ptr<Task> Run(Routine routine) { return tasks.emplace_back(Task::Run(std::move(routine))); }
  static inline int64_t now = 50'000;
  std::vector<std::shared_ptr<Task>> tasks;
};

}  // namespace

TEST_F(TaskTest, WholeNumbersWaitTicksAndEverythingElseOnePass) {
  struct Case {
    const char* name;
    std::function<Yield()> wait;
    int64_t ticks;
  };
  const Case cases[] = {
      {"number", [] { return Yield(10'000); }, 10'000},
      {"text of a number", [] { return Yield("250"); }, 250},
      {"nothing", [] { return Yield(); }, 0},
      {"negative", [] { return Yield(-5); }, 0},
      {"other text", [] { return Yield("1.5"); }, 0},
      {"seconds of the engine", [] { return Yield(engine::Seconds(100)); }, 0},
      {"end of the frame", [] { return Yield(engine::EndOfFrame()); }, 0},
  };
  for (const Case& test : cases) {
    Run(Waits(test.name, test.wait));
    // One tick short of the wait nothing may happen yet. The comparison passed to Pass below then
    // becomes 1 for that last tick, or 0 where a pass alone is enough.
    if (test.ticks > 0) Pass(test.ticks - 1);
    EXPECT_EQ(Steps(), Words{std::string(test.name) + " begins"});
    Pass(test.ticks > 0);
    EXPECT_EQ(Steps(), Words{std::string(test.name) + " goes on"});
  }
}

TEST_F(TaskTest, AClockThatWentBackRunsNothing) {
  Run(Waits("a", [] { return Yield(); }));
  Steps();
  Task::UpdateAll(now - 1);
  EXPECT_TRUE(steps.empty());
  Pass();
  EXPECT_EQ(Steps(), Words{"a goes on"});
}

// A 32-bit count of ticks would end after 59 hours.
TEST_F(TaskTest, TheClockOutlivesALongNight) {
  Run(Waits("late", [] { return Yield(10'000); }));
  Steps();
  Pass(int64_t{1} << 33);
  EXPECT_EQ(Steps(), Words{"late goes on"});
}

TEST_F(TaskTest, TellsWhoMadeIt) {
  std::string text = Run(Holds("a"))->ToString();
  EXPECT_TRUE(text.starts_with("Task, isRuning:True, creation:")) << text;
  // Task::Run is called by the fixture's helper, yet the text names the test itself, which stands
  // one call further out.
  EXPECT_NE(text.find("TellsWhoMadeIt"), std::string::npos) << text;
}

TEST_F(TaskTest, ACallerGoesOnInThePassAfterItsChildHasEnded) {
  Run(Calls("parent"));
  EXPECT_EQ(Steps(), Words{"parent's child"});
  Pass();
  EXPECT_EQ(Steps(), Words{"parent goes on"});
}

TEST_F(TaskTest, AFailureIsReportedAndEndsItsRoutineOnly) {
  int reported = 0;
  auto connection = MyExpception::OnExceptionEvent.Connect([&](const std::exception_ptr&) { ++reported; });
  auto task = Run(Fails());
  Run(Holds("other"));
  Pass();
  EXPECT_EQ(Steps(), Words{"left"});
  EXPECT_EQ(reported, 1);
  EXPECT_TRUE(task->IsDone());
  EXPECT_TRUE(tasks[1]->IsRunning());
}

TEST_F(TaskTest, EndlessNestingFailsAtTheDeepestLevelOnly) {
  Run(Nests(1001));
  // The 1001st nested call fails; the levels above go on, one in each pass.
  EXPECT_TRUE(Steps().empty());
  // One level goes on in each pass, so 1100 passes are more than enough for the count to settle.
  for (int i = 0; i < 1100; ++i) Pass();
  EXPECT_EQ(steps.size(), 999u);
}

TEST_F(TaskTest, StartReplacesWhatRunsAndStartNextStandsOnIt) {
  auto task = Run(Holds("a"));
  task->StartNext(Holds("b"));
  EXPECT_TRUE(Steps().empty());
  // What runs is left from the top down before the new routine begins. StartNext had left nothing:
  // A only waited beneath B.
  task->Start(Says("new"));
  EXPECT_EQ(Steps(), (Words{"b left", "a left", "new"}));
}

TEST_F(TaskTest, AnInterruptRemovesWhatAllowsItFromTheTop) {
  auto task = Run(Holds("a"));
  task->StartNext(Holds("b"));
  task->StartNext(Holds("c"));
  // The test is asked about the data each routine has set, from the top. C may go, but B refuses
  // and ends the removal, so A beneath it stays as well although the test would have allowed it.
  task->Interrupt(Says("new"), [](const engine::Value& data) { return data.ToText() != "b"; });
  EXPECT_EQ(Steps(), (Words{"c left", "new"}));
  EXPECT_TRUE(task->IsRunning());
}

TEST_F(TaskTest, ARoutineMayStopItsOwnTask) {
  std::shared_ptr<Task> task = Task::Create();
  // The task comes in as a parameter, which is copied into the coroutine. A capture would live in
  // the lambda object instead and could end before the routine does.
  auto stops = [](Task* self) -> Routine {
    Task::SetLeave([] { steps.push_back("left"); });
    co_yield 0;
    self->Stop();
    steps.push_back("runs on to its next yield");
    co_yield 0;
    steps.push_back("never");
  };
  task->Start(stops(task.get()));
  for (int i = 0; i < 3; ++i) Pass();
  EXPECT_EQ(Steps(), (Words{"left", "runs on to its next yield"}));
}

TEST_F(TaskTest, ADelayedCallWithTheSameKeyStartsAnew) {
  Task::DelayCall("key", 2, [] { steps.push_back("old"); });
  Pass(1999);
  // The same key replaces the old call and counts its two seconds, 2000 ticks, from here: due at
  // 3999. The call without a key is due at 2999, so the pass to 3998 runs that one alone.
  Task::DelayCall("key", 2, [] { steps.push_back("new"); });
  Task::DelayCall("", 1, [] { steps.push_back("no key"); });
  Pass(1999);
  EXPECT_EQ(Steps(), Words{"no key"});
  Pass(1);
  EXPECT_EQ(Steps(), Words{"new"});
}

TEST(CountYield, ReportsItsProgressAndEndsTheWait) {
  CountYield loads;
  loads.AllWaiteCount = 4;
  std::vector<std::pair<float, bool>> heard;
  loads.OnProgress = [&](float progress, bool done) { heard.emplace_back(progress, done); };
  // The callback gets the finished share, 1 / 4 = 0.25, and is told that all is done only when the
  // count reaches 4.
  loads.SetCompleteCount(1);
  EXPECT_TRUE(loads.KeepWaiting());
  loads.SetCompleteCount(4);
  EXPECT_FALSE(loads.KeepWaiting());
  EXPECT_EQ(heard, (std::vector<std::pair<float, bool>>{{0.25f, false}, {1.0f, true}}));
}
