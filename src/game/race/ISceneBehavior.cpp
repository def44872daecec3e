/*
 * Finds the behaviour for a kind of scene, or the default one, and ends the current one in a fixed
 * order: scene, behaviour, then listeners.
 */
#include "race/ISceneBehavior.h"

#include <stdexcept>

#include "core/Log.h"

void SceneBehaviors::RegisterBehavior(int scene_sort_id, std::shared_ptr<ISceneBehavior> behavior) {
  if (!_behaviors.emplace(scene_sort_id, std::move(behavior)).second)
    throw std::invalid_argument("scenes of kind " + std::to_string(scene_sort_id) + " have a behaviour already");
}

ISceneBehavior* SceneBehaviors::GetBehaviour(int scene_sort_id) const {
  auto found = _behaviors.find(scene_sort_id);
  return (found == _behaviors.end() ? _def_behavior : found->second).get();
}

void SceneBehaviors::_LeaveBehaviour(const ISceneBehavior* new_behaviour) {
  // The copy keeps the behaviour alive for the listeners after _cur_behavior is cleared.
  std::shared_ptr<ISceneBehavior> left = _cur_behavior;
  if (!left) return;
  left->LeaveScene();
  if (new_behaviour == left.get()) return;
  left->LeaveBehavior();
  _cur_behavior = nullptr;
  Log::LogInfo("_LeaveBehaviour, clear behaviour");
  LeaveBehvaiourEvent.Raise(*left);
}
