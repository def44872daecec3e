// Scenes that are no races: what each kind of them does. The game itself has none.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/Event.h"

class SceneResPack;

class ISceneBehavior {
 public:
  virtual ~ISceneBehavior() = default;
  virtual void EnterBehavior() = 0;
  virtual void LeaveBehavior() = 0;
  virtual void InitScene() = 0;
  virtual void EnterScene() = 0;
  virtual void Update() = 0;
  virtual void LeaveScene() = 0;
  virtual void CollectDepends(SceneResPack& pack) = 0;
  virtual int GetDefaultChatChannel() = 0;
  virtual bool CanPlayOffline() = 0;
  virtual void ScenarioEndGame(bool is_win) = 0;
  virtual void ScenarioShowRewards() = 0;
  virtual void ScenarioOnGameEvent(const std::string& type) = 0;
};

// The part of SceneControl that keeps one for each kind, by its number.
class SceneBehaviors {
 public:
  // Throws when the kind has a behaviour already.
  void RegisterBehavior(int scene_sort_id, std::shared_ptr<ISceneBehavior> behavior);
  void SetDefaultBehavior(std::shared_ptr<ISceneBehavior> behavior) { _def_behavior = std::move(behavior); }
  ISceneBehavior* GetBehaviour(int scene_sort_id) const;  // the default one for a kind without its own
  ISceneBehavior* CurrentBehavior() const { return (_cur_behavior ? _cur_behavior : _def_behavior).get(); }
  // Leaves the current scene, and its behaviour unless the new scene has the same.
  void _LeaveBehaviour(const ISceneBehavior* new_behaviour);
  engine::Event<ISceneBehavior&> LeaveBehvaiourEvent;
  std::shared_ptr<ISceneBehavior> _cur_behavior;  // whoever enters a scene sets it

 private:
  std::map<int, std::shared_ptr<ISceneBehavior>> _behaviors;
  std::shared_ptr<ISceneBehavior> _def_behavior;
};
