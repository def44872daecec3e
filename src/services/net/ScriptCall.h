#pragma once

#include "core/MyExpception.h"
#include "engine/Value.h"

// Runs a call that leads to scripts. An exception is reported and ends only this call.
template <class Call>
void Guarded(Call call) {
  try {
    call();
  } catch (...) {
    MyExpception::HandleException();
  }
}

// Copies the function first, because the call may replace it.
template <class... Args>
void CallScript(engine::Function function, const Args&... args) {
  if (function) Guarded([&] { function(args...); });
}
