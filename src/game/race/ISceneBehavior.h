// What a kind of scene does that is no race. SceneControl keeps one for each kind; the game itself has none.
#pragma once

#include <string>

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
