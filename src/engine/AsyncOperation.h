// Something that takes time and ends by itself: wait for it in a routine, poll `isDone`, or connect to `completed`.
#pragma once

#include <optional>
#include <string>

#include "engine/Event.h"
#include "engine/Routine.h"

namespace engine {

struct AsyncOperation : Awaitable {
  bool isDone = false;
  float progress = 0;
  std::string error;  // the reason when it failed, else empty
  Event<> completed;

  bool KeepWaiting() override { return !isDone; }
  bool Failed() const { return isDone && !error.empty(); }
  std::optional<std::string> Reason() const { return Failed() ? std::optional(error) : std::nullopt; }
  void Finish(std::string failure = {}) {
    if (isDone) return;
    error = std::move(failure);
    progress = 1;
    isDone = true;
    completed.Raise();
  }
};

}  // namespace engine
