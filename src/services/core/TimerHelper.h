// Timers for the scripts, on the game clock: they stand still while the game is paused, and go on without focus.
#pragma once

#include <functional>

#include "core/DateTime.h"
#include "engine/Routine.h"
#include "engine/Value.h"

struct TimerHelper {
  // Begins to watch for midnight. Each call adds a watcher.
  static void Init();
  static void SetDayChangeLuaFunc(engine::Function func);

  // All three give none, and start nothing, without a function.
  static engine::RoutineHandle WaiteSecond(float second, engine::Function func);
  // With an interval it reports the milliseconds left each time, and 0 at the end; without one only the end.
  static engine::RoutineHandle WaiteDateTime(DateTime time, float interval, engine::Function func);
  // Calls with 1, 2, 3, ...; for ever when `times` is 0 or less.
  static engine::RoutineHandle StartTimer(float interval, int times, engine::Function func);
  static void Stop(const engine::RoutineHandle& handle);
  static void StopAll();
  static void CallFrameEnd(std::function<void()> func);
};
