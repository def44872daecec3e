// An animation of states that follow one another. Each lasts its time, and calls its handler every frame with the
// seconds since the state began.
#pragma once

#include <functional>
#include <string>
#include <vector>

using RawStateUpdateHandler = std::function<void(int key, float stateTime)>;

class RawAnimClip {
 public:
  explicit RawAnimClip(int key) : key_(key) {}

  bool IsPlaying() const { return isPlaying_; }
  void AddState(std::string name, float timeLength, RawStateUpdateHandler updateHandler);
  void ClearState();
  void Play();
  void Stop();
  // To be called once a frame.
  void Update();

 private:
  struct State {
    std::string name;
    float length;  // seconds
    RawStateUpdateHandler update;
  };
  static constexpr size_t kNone = static_cast<size_t>(-1);

  int key_;
  bool isPlaying_ = false;
  size_t current_ = kNone;
  float time_ = 0;       // seconds since the current state began
  uint32_t starts_ = 0;  // counts Play, Stop and ClearState: Update notices when a handler has called them
  std::vector<State> states_;
};
