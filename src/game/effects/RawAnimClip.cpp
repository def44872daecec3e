#include "effects/RawAnimClip.h"

#include "engine/Time.h"

void RawAnimClip::AddState(std::string name, float timeLength, RawStateUpdateHandler updateHandler) {
  states_.push_back({std::move(name), timeLength, std::move(updateHandler)});
}
void RawAnimClip::ClearState() {
  current_ = kNone;
  states_.clear();
  ++starts_;
}

void RawAnimClip::Play() {
  if (states_.empty()) return;
  isPlaying_ = true;
  current_ = 0;
  time_ = 0;
  ++starts_;
}
void RawAnimClip::Stop() {
  isPlaying_ = false;
  current_ = kNone;
  ++starts_;
}

void RawAnimClip::Update() {
  if (current_ == kNone) return;
  time_ += engine::Time::deltaTime;
  bool isOver = time_ >= states_[current_].length;
  uint32_t starts = starts_;
  if (RawStateUpdateHandler update = states_[current_].update) update(key_, time_);
  if (!isOver || starts != starts_) return;
  time_ = 0;
  if (++current_ < states_.size()) return;
  isPlaying_ = false;
  current_ = kNone;
}
