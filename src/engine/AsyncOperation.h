// Something that goes on by itself and can be waited for in a routine, polled, or heard of when it is done.
#pragma once

#include <string>

#include "engine/Event.h"
#include "engine/Routine.h"

namespace engine {

struct AsyncOperation : Awaitable {
  bool isDone = false;
  float progress = 0;
  std::string error;  // why it failed; empty when it did not
  Event<> completed;

  bool KeepWaiting() override { return !isDone; }
  bool Failed() const { return isDone && !error.empty(); }
  void Finish(std::string failure = {}) {
    if (isDone) return;
    error = std::move(failure);
    progress = 1;
    isDone = true;
    completed.Raise();
  }
};

}  // namespace engine
