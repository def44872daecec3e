// The root component: starts the game and drives what needs a call every frame.
#pragma once

#include "core/App.h"

// On a child of the game root. Starts the game and drives what needs a call every frame.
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
  // Ticks of the task clock: 10,000 a second, worked out in single precision.
  static int64_t TaskClock(float seconds) { return static_cast<int64_t>(seconds * 10000.0f); }

 private:
  engine::Routine Run();
};

// A guard for scenes that cannot do without the race host.
class StartGame : public engine::Component {
 public:
  void Awake() override;
};
