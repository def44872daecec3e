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

  void Set(int mission, int step) { mainId = mission, subId = step, triggered = false; }
};

class TutorialRunningState {
 public:
  bool started = false, finished = false;
  int mainId = 0;

  // Makes it this mission, from its first step on. False when the table has no row of it.
  bool Set(int mission);
  void StartState() { started = true; }
  // Reads the steps from the table. False when it has no row of this mission.
  bool LoadData();
  TutorialSubState* GetCurState();
  void GoNextSubState() {}  // steps follow each other by themselves
  // To where the player chooses a race.
  void GoToOnEnableSelectPanel();
  // From there.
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

  void Set(int type) { typeId = type; }
  // Begins with the first mission that is not finished.
  void LoadData();
  TutorialSubState* GetCurState();
  void RestartState();
  // Triggers a step, which acts in the next frame.
  void AddAction(TutorialSubState& subState);
  static void DoAction(int mainId, int subId, const std::vector<TutorialAction>& actions);
  static void SendMarkStep(int mainId, int subId, const std::string& data);
  void Update();

 private:
  TutorialRunningState* CurMission() { return current_ < states.size() ? &states[current_] : nullptr; }
  size_t current_ = 0;
  std::optional<TutorialSubState> todoSubState_;  // a copy, because a restart makes new steps
};
