// The clocks. All but RealtimeSinceStartup keep their value during a frame.
#pragma once

namespace engine {

struct Time {
  // Seconds of game time. It stops while timeScale is 0.
  static inline float time = 0;
  static inline float deltaTime = 0;
  static inline float timeScale = 1;
  static inline float unscaledTime = 0;
  static inline float unscaledDeltaTime = 0;
  static inline float fixedDeltaTime = 0.02f;
  static inline int frameCount = 0;
  // Frames per second to aim at; 0 or less: no limit.
  static inline int targetFrameRate = 60;

  // Also advances within a frame. In runs with a fixed frame time it follows the frames, so that they are repeatable.
  static double RealtimeSinceStartup();
  // True in runs with a fixed frame time: other clocks (sound, threads) do not keep pace with the game then.
  static bool IsFixed();
};

}  // namespace engine
