// Two displays of the frame rate that a scene can carry.
#pragma once

#include "engine/Text.h"

// Writes to a text of the scene: the frame rate of the last interval and since the start, and the last race's loading
// time.
class ShowFPS : public engine::Component {
 public:
  float updateInterval = 1;  // seconds
  engine::Ref<engine::Text> fpsText;

  void Start() override;
  void Update() override;

 private:
  float frames = 0, timeleft = 0, totalframes = 0, totalTime = 0;
};

// Shows the frame rate in a text of its own, in the lower left corner.
class ShowFps : public engine::Component {
 public:
  float updateInterval = 1;  // seconds of real time

  void Start() override;
  void Update() override;
  void OnDisable() override;

 private:
  void CreateDisplay();
  engine::Ref<engine::Text> gui;
  double lastInterval = 0;
  int frames = 0;
};
