/*
 * Runs states one after another, with one handler call per Update. Handlers may call the clip
 * itself, which is why starts_ is compared around each call.
 */
#include "effects/RawAnimClip.h"

#include "engine/Time.h"

void RawAnimState::Update() {
  if (isFinish_) return;
  m_stateTimer += engine::Time::deltaTime;
  isFinish_ = m_stateTimer >= m_stateTimeLength;
  // Called through a copy, since clearing the clip destroys update_ while it runs.
  if (RawStateUpdateHandler update = update_) update(key_, m_stateTimer);  // it may clear the clip, and so end this
}

void RawAnimClip::AddState(std::string name, float timeLength, RawStateUpdateHandler updateHandler) {
  states_.emplace_back(key_, std::move(name), timeLength, std::move(updateHandler));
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
  states_[0].Reset();
  ++starts_;
}
void RawAnimClip::Stop() {
  isPlaying_ = false;
  current_ = kNone;
  ++starts_;
}

void RawAnimClip::Update() {
  if (current_ == kNone) return;
  uint32_t starts = starts_;
  states_[current_].Update();
  // After a restart or clear, current_ may no longer point at a state.
  if (starts != starts_ || !states_[current_].IsFinish()) return;
  // Time beyond a state's end is dropped; the next begins at zero.
  if (++current_ < states_.size()) return states_[current_].Reset();
  isPlaying_ = false;
  current_ = kNone;
}
