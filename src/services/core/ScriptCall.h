#pragma once

#include "core/MyExpception.h"
#include "engine/Value.h"

// Copies the function first, because the call may replace it.
template <class... Args>
void CallScript(engine::Function function, const Args&... args) {
  if (function) Guarded([&] { function(args...); });
}
