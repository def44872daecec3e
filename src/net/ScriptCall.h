#pragma once

#include "core/MyExpception.h"
#include "engine/Value.h"

// What goes wrong in a script is reported and ends only this call. The function may be replaced meanwhile.
template <class... Args>
void CallScript(engine::Function function, const Args&... args) {
  if (!function) return;
  try {
    function(args...);
  } catch (...) {
    MyExpception::HandleException();
  }
}
