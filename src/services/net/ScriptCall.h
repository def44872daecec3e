#pragma once

#include "core/MyExpception.h"
#include "engine/Value.h"

// For what leads to scripts: whatever goes wrong there is reported and ends only this call.
template <class Call>
void Guarded(Call call) {
  try {
    call();
  } catch (...) {
    MyExpception::HandleException();
  }
}

// The function may be replaced meanwhile.
template <class... Args>
void CallScript(engine::Function function, const Args&... args) {
  if (function) Guarded([&] { function(args...); });
}
