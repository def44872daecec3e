// The clocks. All but RealtimeSinceStartup stand still within a frame.
#pragma once

namespace engine {

struct Time {
  // Game time: stands still while timeScale is 0.
  static inline float time = 0;
  static inline float deltaTime = 0;
  static inline float timeScale = 1;
  static inline float unscaledTime = 0;
  static inline float unscaledDeltaTime = 0;
  static inline float fixedDeltaTime = 0.02f;
  static inline int frameCount = 0;
  // Pictures a second to aim at; 0 or less: no limit.
  static inline int targetFrameRate = 60;

  // Moves within a frame. With a fixed frame time it follows the frames, so that a headless run is repeatable.
  static double RealtimeSinceStartup();
  // With a fixed frame time: nothing that goes by another clock keeps step with it.
  static bool IsFixed();
};

}  // namespace engine
