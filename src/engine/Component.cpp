/*
 * Turns an object's activity and a component's own flag into Awake, OnEnable, OnDisable and
 * OnDestroy calls. Refresh compares the state wanted now with running_ and calls back when they
 * differ. OnRetire makes the last calls and marks the call lists for ComponentLists::Compact.
 */
#include "engine/Component.h"

#include "engine/ComponentLists.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"

namespace engine {

Transform& Component::GetTransform() const { return owner_->GetTransform(); }
const std::string& Component::Name() const { return owner_ ? owner_->Name() : Object::Name(); }

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (owner_) Refresh();
}

void Component::Refresh() {
  bool active = owner_->ActiveInHierarchy() && !gone_;
  if (active && !awake_) {
    awake_ = true;
    // A component with no callbacks, or only application events, need not pass through RunStarts.
    // With kUpdate alone it must. ComponentLists::Add reads the flag, so it is set first.
    started_ = !(callbacks_ & ~kApplication);
    if (callbacks_) ComponentLists::Add(*this);
    Guarded("Awake", *this, [&] { Awake(); });
    active = owner_->ActiveInHierarchy() && !gone_;  // Awake may have hidden or destroyed the component
  }
  bool runs = active && enabled_;
  if (runs != running_) {
    // Set before the callback, so that a SetEnabled inside it compares with the new state.
    running_ = runs;
    if (runs)
      Guarded("OnEnable", *this, [&] { OnEnable(); });
    else
      Guarded("OnDisable", *this, [&] { OnDisable(); });
  }
  if (!active && routines_ > 0) StopAllRoutines();
}

void Component::OnRetire() {
  if (running_) {
    running_ = false;
    Guarded("OnDisable", *this, [&] { OnDisable(); });
  }
  if (awake_) Guarded("OnDestroy", *this, [&] { OnDestroy(); });
  if (routines_ > 0) StopAllRoutines();
  if (callbacks_) ComponentLists::Forget();
  if (owner_ && !owner_->gone_) std::erase(owner_->components_, this);
}

RoutineHandle Component::StartRoutine(Routine routine) { return RoutineRunner::Start(*this, std::move(routine)); }
void Component::StopRoutine(const RoutineHandle& routine) {
  if (routine) RoutineRunner::Stop(*routine);
}
void Component::StopAllRoutines() { RoutineRunner::StopAll(*this); }

}  // namespace engine
