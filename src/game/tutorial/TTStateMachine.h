// A lesson on the track: steps that follow each other while the player drives. A course that teaches brings them in a
// template of its own, and the race HUD starts them. A step is an object with a state and, beside it, small effects on
// race and HUD (TTAction). Of each chain only the present step is shown: the others cost nothing.
//
// TTState_UIDisplay.h has the hints and what they wait for, DriftLessons.cpp and DriftAlone.cpp the steps that wait for
// a drift, TTActions.cpp the effects.
#pragma once

#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "hud/CourseLesson.h"
#include "tutorial/TutourialStatistic.h"

class Rondel;
class TTStateMachine;
class UIManager;

namespace lesson {

// Of the present race; none in small scenes.
UIManager* Hud();
// The race stands still, and the HUD takes no turn of the wheel: both at once, always in this order.
void PauseRace();
void ResumeRace();
// Real seconds since the last frame. Lessons go on while the race stands still, but not behind the pause menu.
float Seconds();

}  // namespace lesson

class TTAction : public engine::Component {
 public:
  bool ctrlAtStart = false, ctrlAtEnd = false;  // when it acts: as its step begins, as it ends
  void DoActionStart() {
    if (ctrlAtStart) Act(false);
  }
  void DoActionFinish() {
    if (ctrlAtEnd) Act(true);
  }

 protected:
  virtual void Act(bool atEnd) {}
};

// All actions on one object.
class TTActions {
 public:
  void Begin(const engine::SceneObject& owner);
  void End();

 private:
  std::vector<engine::Ref<TTAction>> actions_;
};

class TTStateBase : public engine::Component {
 public:
  engine::Ref<TTStateBase> nextState;  // none: the chain ends here
  bool isFinish = false;               // the state sets it when its work is done

  virtual void Init();
  // Puts everything back when the chain is broken off here.
  virtual void ResetState() { isFinish = false; }
  virtual void Finish() { actions_.End(); }
  // Tells the lesson's record, if it is worth a line there, that the main chain has passed this state.
  virtual void CountIn(TTStateMachine& lesson) const {}

 protected:
  engine::Ref<TTStateMachine> parent;

 private:
  TTActions actions_;
};

// A second chain, which runs beside the main one when an action has started it. Its states are its children.
class TTStateMachine_SubMission : public engine::Component {
 public:
  engine::Ref<TTStateBase> entry, curState;
  bool canReActivate = false;
  bool isActive = false, isFinish = false;

  void Activate();
  void Deactivate();
  void Update() override;

 private:
  std::vector<TTStateBase*> States() const;
};

class TTStateMachine : public CourseLesson {
 public:
  engine::Ref<TTStateBase> entry, curState;
  std::vector<engine::Ref<TTStateMachine_SubMission>> subMissions;
  std::vector<std::string> LoadBankNames;
  bool isFinish = false;
  TutourialStatistic data;

  bool IsReady() const override { return enableTutourial && entry; }
  void StartTutourial() override;
  void StartSubMission(const TTStateMachine_SubMission* mission);
  void StartSubMission(const std::string& name);
  void StopSubMission(const TTStateMachine_SubMission* mission);
  // One voice at a time: a new one ends the last. Without an event it only ends that.
  void PlayTutourialSound(const std::string& event);
  static void PlayInScene(const std::string& event);

  void EventOnFinishGame(bool win);
  void EventOnBeginEffectUse(int type);
  void EventOnGetCoin() { TutourialStatistic::Add(data.getCoin, 1); }
  void EventJumpNitro() { Count(data.jumpNitro); }
  void EventBlueFireNitro() { Count(data.bluefireNitro); }
  void EventRedFireNitro() { Count(data.redfireNitro); }
  void EventSpeedNitro() { Count(data.speedNitro); }
  void EventOnDriftPause() { Count(data.driftPause); }
  void EventOnFinishBlueDriftTeach() { TutourialStatistic::Add(data.finishBlueDriftTeach, 1); }
  void EventOnFinishRedDriftTeach() { TutourialStatistic::Add(data.finishRedDriftTeach, 1); }

  void Update() override;
  void OnDestroy() override { UnloadBanks(); }

 private:
  static void Count(int& counter) { TutourialStatistic::Add(counter, TutourialStatistic::kNoLimit); }
  void BreakOff();
  void End();
  void UnloadBanks();

  engine::Ref<Rondel> mainKart;
  std::vector<engine::Connection> heard_;
  uint32_t curSoundEvt = 0;  // that plays
  bool isRunning_ = false;   // and has its banks
};

// On a volume on the track: tells that the kart with this index has driven in.
class TTTrigger : public engine::Component {
 public:
  bool isTriggered = false;
  engine::Ref<engine::SceneObject> triggeredObj;
  int playerIdx = 0;
  void Start() override { isTriggered = false; }
  void OnTriggerEnter(engine::Collider& other) override;
};
