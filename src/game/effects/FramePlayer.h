// Plays an animation whose frames lie as a grid in one texture, from the upper left corner on, thirty a second. It
// shows on a renderer or on a picture of the interface.
#pragma once

#include "engine/Material.h"
#include "engine/SceneObject.h"

class FramePlayer : public engine::Component {
 public:
  bool LoopPlay = false;
  int PlayNum = 0;  // how many times it plays when LoopPlay is off
  int XNum = 1, YNum = 1;
  float PlaySpeedScale = 1;

  bool IsPlaying() const { return isPlaying_; }
  void ResetPlayer();
  void Play() { isPlaying_ = true; }
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  engine::Material* Sheet();
  void Show();
  engine::Ref<engine::Material> sheet_;  // of a picture of the interface
  bool isPlaying_ = false;
  float timer_ = 0;
  int playNum_ = 0, x_ = 0, y_ = 0;
};
