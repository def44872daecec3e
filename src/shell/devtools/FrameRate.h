// Two displays of the frame rate that a scene can carry.
#pragma once

#include "engine/Text.h"

// Writes into a text of the scene: the last interval, all frames since the start, and how long the last race took to
// load.
class ShowFPS : public engine::Component {
 public:
  float updateInterval = 1;  // seconds
  engine::Ref<engine::Text> fpsText;

  void Start() override;
  void Update() override;

 private:
  float frames = 0, timeleft = 0, totalframes = 0, totalTime = 0;
};

// Brings its own text, in the lower left corner of the screen.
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
