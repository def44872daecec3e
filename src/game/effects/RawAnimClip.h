// An animation of states that follow one another. Each lasts its time, and calls its handler every frame with the
// seconds since the state began.
#pragma once

#include <functional>
#include <string>
#include <vector>

using RawStateUpdateHandler = std::function<void(int key, float stateTime)>;

class RawAnimState {
 public:
  RawAnimState(int key, std::string name, float timeLength, RawStateUpdateHandler updateHandler)
      : m_stateName(std::move(name)), m_stateTimeLength(timeLength), key_(key), update_(std::move(updateHandler)) {}

  std::string m_stateName;
  float m_stateTimer = 0, m_stateTimeLength;  // seconds

  // Back to its beginning.
  void Reset() { m_stateTimer = 0, isFinish_ = false; }
  // To be called once a frame.
  void Update();
  bool IsFinish() const { return isFinish_; }

 private:
  int key_;
  RawStateUpdateHandler update_;
  bool isFinish_ = false;
};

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
  static constexpr size_t kNone = static_cast<size_t>(-1);

  int key_;
  bool isPlaying_ = false;
  size_t current_ = kNone;
  uint32_t starts_ = 0;  // counts Play, Stop and ClearState: Update notices when a handler has called them
  std::vector<RawAnimState> states_;
};
