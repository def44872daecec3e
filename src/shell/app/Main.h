// The root component of the game.
#pragma once

#include "core/App.h"

// Starts the game and calls everything that runs each frame. It is on a child of the game root.
class Main : public engine::Component, public DeviceProfile {
 public:
  bool isFoucs = true;
  void Awake() override;
  void Start() override;
  void Update() override;
  void OnApplicationFocus(bool focused) override;
  void OnApplicationPause(bool paused) override;
  void OnApplicationQuit() override;

  engine::RoutineHandle StartCorWithFunction(engine::Routine routine) { return StartRoutine(std::move(routine)); }
  void DisableEventSystem(bool disable);
  // Converts seconds to ticks of the task clock, 10,000 a second, in single precision.
  static int64_t TaskClock(float seconds) { return static_cast<int64_t>(seconds * 10000.0f); }

 private:
  engine::Routine Run();
};

// For scenes that need the race host: ends the program if it is missing.
class StartGame : public engine::Component {
 public:
  void Awake() override;
};
