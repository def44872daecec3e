#pragma once

#include <functional>

#include "engine/SceneObject.h"

// Shows a video on an object of the interface. It cannot play any yet, and says so.
class VideoUI : public engine::Component {
 public:
  using Callback = std::function<void(VideoUI*)>;
  void RegistEvent(Callback prepared, Callback end, Callback firstFrame) {}
  void Play() {}
  bool HasFailed() const { return true; }
};
