// Opens scenes by name over several frames.
#pragma once

#include <functional>
#include <string>

#include "engine/Routine.h"

struct SceneAsyncLoader {
  // Calls back at once when the scene is the active one already.
  static void LoadScene(const std::string& name, std::function<void()> onReady, bool additive = false);
  static void LoadSceneProgress(const std::string& name, std::function<void(float, bool)> onProgress,
                                bool additive = false);
};
