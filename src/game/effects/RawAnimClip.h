// States one after another, each for its time, moved by handlers that are told how long the state has lasted.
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
  // Once a frame.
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
  float time_ = 0;       // in the state
  uint32_t starts_ = 0;  // so that a handler's own Play, Stop or ClearState is noticed
  std::vector<State> states_;
};
