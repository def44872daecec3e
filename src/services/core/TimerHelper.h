// Timers for the scripts, on the game clock: they stand still while the game is paused, and go on without focus.
#pragma once

#include <functional>

#include "core/DateTime.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"

struct TimerHelper {
  static inline engine::Function onDayChange;                  // called at each midnight
  static inline engine::Ref<engine::Component> mainBegaviour;  // for the scripts

  // Starts to watch for midnight. Every call adds another watcher.
  static void Init();
  static void SetDayChangeLuaFunc(engine::Function func);

  // Without a function, all three do nothing and give none.
  static engine::RoutineHandle WaiteSecond(float second, engine::Function func);
  // With an interval, reports the milliseconds left each time, and 0 at the end. Without one, it reports only the end.
  static engine::RoutineHandle WaiteDateTime(DateTime time, float interval, engine::Function func);
  // Calls the function with 1, 2, 3 and so on, without end when `times` is 0 or less.
  static engine::RoutineHandle StartTimer(float interval, int times, engine::Function func);
  static void Stop(const engine::RoutineHandle& handle);
  static void StopAll();
  static void CallFrameEnd(std::function<void()> func);

  // The routines behind these, for whoever runs or awaits them himself.
  static engine::Routine WaiteDayChange();
  static engine::Routine WaiteCoroutine(float second, engine::Function func);
  static engine::Routine WaiteDateTimeCoroutine(DateTime time, float interval, engine::Function func);
  static engine::Routine TimerCoroutine(float interval, int times, engine::Function func);
  static engine::Routine WaitEndOfFrame(std::function<void()> func);
};
