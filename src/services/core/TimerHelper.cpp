/*
 * Runs the scripts' timers as coroutines that wait for a time, repeat a call, or watch for
 * midnight or the end of a frame. The starting functions build a routine and pass it to Immortal;
 * where they return a handle, Stop takes it. A routine holds its own function and tests it before
 * the call, while the midnight routine reads the shared onDayChange anew each time, so that
 * function can be set or replaced after Init.
 */
#include "core/TimerHelper.h"

#include "core/Immortal.h"
#include "engine/RoutineValues.h"

using namespace engine;

Routine TimerHelper::WaiteDayChange() {
  while (true) {
    // After the call below, Today is the new day, so the next round aims at the midnight after it.
    DateTime target = DateTime::Today().AddDays(1);
    // The engine's clock may end a wait slightly early. Waiting for the rest makes sure that midnight is reported only
    // once.
    for (double left; (left = target - DateTime::Now()) > 0;) co_yield Seconds(static_cast<float>(left / 1000));
    if (onDayChange) onDayChange();
  }
}

Routine TimerHelper::WaiteCoroutine(float second, Function func) {
  co_yield Seconds(second);
  if (func) func();
}

Routine TimerHelper::WaiteDateTimeCoroutine(DateTime time, float interval, Function func) {
  if (DateTime::Now() < time) {
    if (interval <= 0) {
      co_yield Seconds(static_cast<float>((time - DateTime::Now()) / 1000));
    } else {
      // With 10 seconds left and an interval of 4, the function gets about 6000, 2000 and 0, as
      // the last wait shrinks to 2 seconds. Returning from inside the loop keeps the call below it
      // from reporting 0 a second time.
      while (true) {
        co_yield Seconds(interval);
        double left = std::max(time - DateTime::Now(), 0.0);
        if (func) func(left);
        if (left == 0) co_return;
        interval = std::min(interval, static_cast<float>(left / 1000));
      }
    }
  }
  // Reached at once when the time has already passed, so the function still gets its 0.
  if (func) func(0);
}

Routine TimerHelper::TimerCoroutine(float interval, int times, Function func) {
  // With an interval of 2 and 3 times, the calls come after 2, 4 and 6 seconds; none comes at the
  // start.
  for (int i = 1; times <= 0 || i <= times; ++i) {
    co_yield Seconds(interval);
    if (func) func(i);
  }
}

Routine TimerHelper::WaitEndOfFrame(std::function<void()> func) {
  co_yield EndOfFrame();
  if (func) func();
}

void TimerHelper::Init() { Immortal::StartTimerCoroutine(WaiteDayChange()); }
void TimerHelper::SetDayChangeLuaFunc(Function func) { onDayChange = std::move(func); }

RoutineHandle TimerHelper::WaiteSecond(float second, Function func) {
  return func ? Immortal::StartTimerCoroutine(WaiteCoroutine(second, std::move(func))) : nullptr;
}
RoutineHandle TimerHelper::WaiteDateTime(DateTime time, float interval, Function func) {
  return func ? Immortal::StartTimerCoroutine(WaiteDateTimeCoroutine(time, interval, std::move(func))) : nullptr;
}
RoutineHandle TimerHelper::StartTimer(float interval, int times, Function func) {
  return func ? Immortal::StartTimerCoroutine(TimerCoroutine(interval, times, std::move(func))) : nullptr;
}
void TimerHelper::Stop(const RoutineHandle& handle) { Immortal::StopTimerCoroutine(handle); }
void TimerHelper::StopAll() { Immortal::StopAllTimer(); }
void TimerHelper::CallFrameEnd(std::function<void()> func) {
  if (func) Immortal::StartTimerCoroutine(WaitEndOfFrame(std::move(func)));
}

static void DescribeTimerHelper() {
  Describe<TimerHelper>("TimerHelper")
      .StaticField("onDayChange", &TimerHelper::onDayChange)
      .StaticField("mainBegaviour", &TimerHelper::mainBegaviour)
      .Static("Init", &TimerHelper::Init)
      .Static("SetDayChangeLuaFunc", &TimerHelper::SetDayChangeLuaFunc)
      .Static("WaiteSecond", &TimerHelper::WaiteSecond)
      .Static("WaiteDateTime", &TimerHelper::WaiteDateTime)
      .Static("StartTimer", &TimerHelper::StartTimer)
      .Static("Stop", &TimerHelper::Stop)
      .Static("StopAll", &TimerHelper::StopAll)
      .Static("CallFrameEnd", &TimerHelper::CallFrameEnd)
      .Static("WaiteDayChange", &TimerHelper::WaiteDayChange)
      .Static("WaiteCoroutine", &TimerHelper::WaiteCoroutine)
      .Static("WaiteDateTimeCoroutine", &TimerHelper::WaiteDateTimeCoroutine)
      .Static("TimerCoroutine", &TimerHelper::TimerCoroutine)
      .Static("WaitEndOfFrame", &TimerHelper::WaitEndOfFrame);
}
static const engine::Description kTimerHelperTypes(&DescribeTimerHelper);
