// What guides through the menus: missions, made of steps that wait for something to happen and then act.
#pragma once

#include <optional>
#include <string>
#include <vector>

struct TutorialAction {
  std::string action, actionPara1, actionPara2, actionPara3;
};

struct TutorialSubState {
  int mainId = 0, subId = 0;
  std::string condition, conditionPara;
  std::vector<TutorialAction> actions;
  bool triggered = false;  // what it waited for has happened
};

class TutorialRunningState {
 public:
  bool started = false, finished = false;
  int mainId = 0;

  // Reads the steps from the table. False when it has no row of this mission.
  bool LoadData();
  TutorialSubState* GetCurState();
  // From where the player chooses a race.
  void RestartState();
  void Update();

 private:
  std::vector<TutorialSubState> subStates_;
  size_t current_ = 0;  // their number when all are done
};

// Missions that follow each other.
class TutorialMissionChain {
 public:
  int typeId = 0;  // 0: the main missions; each sub-mission has a chain of its own
  bool finished = false;
  bool isRealStarted = false;  // one of its steps has been triggered
  std::vector<TutorialRunningState> states;

  // Begins with the first mission that is not finished.
  void LoadData();
  TutorialSubState* GetCurState();
  void RestartState();
  // Triggers a step, which acts in the next frame.
  void AddAction(TutorialSubState& subState);
  void Update();

 private:
  TutorialRunningState* CurMission() { return current_ < states.size() ? &states[current_] : nullptr; }
  size_t current_ = 0;
  std::optional<TutorialSubState> todoSubState_;  // a copy, because a restart makes new steps
};
