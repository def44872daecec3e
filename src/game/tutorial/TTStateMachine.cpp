/*
 * Runs a lesson as a chain of states, of which the present one is switched on. StartTutourial
 * loads the sound banks, enters the first state and connects to the kart's events, which fill the
 * record in `data`. From then on Update waits for the state to set isFinish, lets it count itself
 * in, and moves to nextState until there is none. Side chains use the same Enter and Leave but are
 * driven by their own Update. Both a regular end and a broken-off lesson pass through End, which
 * hands the HUD back and unloads the banks.
 */
#include "tutorial/TTStateMachine.h"

#include <chrono>
#include <ctime>

#include "engine/Collider.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"

using namespace engine;

// ---- the race around it ----

UIManager* lesson::Hud() { return UIManager::Instance(); }
void lesson::PauseRace() {
  RzGame::Instance()->PauseGame();
  if (UIManager* hud = Hud()) hud->Pause();
}
void lesson::ResumeRace() {
  RzGame::Instance()->ResumeGame();
  if (UIManager* hud = Hud()) hud->Resume();
}
float lesson::Seconds() {
  const UIManager* hud = Hud();
  // Without a HUD nothing counts as paused, and the full frame time is returned.
  return hud && hud->IsInPause() ? 0 : Time::unscaledDeltaTime;
}

// ---- steps ----

void TTActions::Begin(const SceneObject& owner) {
  // The list is gathered anew each time, because a state can be entered more than once and its
  // object may have changed since.
  actions_.clear();
  for (TTAction* action : owner.GetComponents<TTAction>()) actions_.emplace_back(action);
  // The loop runs over a copy, since an action can start or stop chains and so touch this very
  // list. The check skips actions that have been destroyed in the meantime.
  for (const auto& action : std::vector(actions_))
    if (action) action->DoActionStart();
}
void TTActions::End() {
  for (const auto& action : std::vector(actions_))
    if (action) action->DoActionFinish();
}

// States that override this call it first: it clears isFinish, so a state that is done at once has
// to set the flag afterwards. The actions for the start run here, when the object is already
// switched on.
void TTStateBase::Init() {
  parent = Owner().GetComponentInParent<TTStateMachine>();
  isFinish = false;
  actions_.Begin(Owner());
}

static void Enter(Ref<TTStateBase>& current, TTStateBase* next) {
  // Set before Init, so that whatever the start actions call already finds the new state as the
  // present one.
  current = next;
  if (!next) return;
  next->Owner().SetActive(true);
  next->Init();
}

// Leaves a state whose work is done for the next one. True when there is none.
static bool Leave(Ref<TTStateBase>& current) {
  // A reference of its own, because Enter overwrites `current` while the old state is still needed
  // for its nextState.
  Ref<TTStateBase> old = current;
  old->Finish();
  // The end actions may have destroyed the state. There is then no successor to read, and the
  // chain ends here.
  if (old) old->Owner().SetActive(false);
  Enter(current, old ? old->nextState.Get() : nullptr);
  return !current;
}

// ---- second chains ----

std::vector<TTStateBase*> TTStateMachine_SubMission::States() const {
  // Only direct children count, and a child without a state is passed over.
  std::vector<TTStateBase*> states;
  for (Transform* child : GetTransform().Children())
    if (auto* state = child->Owner().GetComponent<TTStateBase>()) states.push_back(state);
  return states;
}

void TTStateMachine_SubMission::Activate() {
  // A finished chain starts again only with canReActivate; an unfinished one starts unless it is
  // running. Finishing leaves isActive true, which is why isFinish is asked first: a chain that
  // ran through with canReActivate set gets past this line although it still counts as active.
  if (isFinish ? !canReActivate : isActive) return;
  // The content may have left several states switched on; only the entry may show once the chain
  // begins.
  for (TTStateBase* state : States()) state->Owner().SetActive(false);
  if (!entry) return;
  Enter(curState, entry);
  isActive = true;
  isFinish = false;
}

// Resets all the states and not just the present one. isFinish of the chain itself stays, so a
// finished chain still needs canReActivate to run again.
void TTStateMachine_SubMission::Deactivate() {
  isActive = false;
  curState = nullptr;
  for (TTStateBase* state : States()) {
    state->ResetState();
    state->Owner().SetActive(false);
  }
}

void TTStateMachine_SubMission::Update() {
  if (isActive && !isFinish && curState && curState->isFinish) isFinish = Leave(curState);
}

// ---- the lesson ----

// The local time, as the menu scripts read it.
static int64_t TicksOfLocalTime() {
  constexpr int64_t kPerSecond = 10'000'000, kSecondsTo1970 = 62'135'596'800;
  auto now = std::chrono::system_clock::now().time_since_epoch();
  time_t seconds = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  tm local{};
  localtime_r(&seconds, &local);
  int64_t part = std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() % 1'000'000'000 / 100;
  return (seconds + local.tm_gmtoff + kSecondsTo1970) * kPerSecond + part;
}

void TTStateMachine::StartTutourial() {
  // isRunning_ stays false in this case, which keeps Update and UnloadBanks idle.
  if (!IsReady()) return;
  isRunning_ = true;
  // The banks come before the first state, whose start actions may already play a voice.
  for (const std::string& bank : LoadBankNames)
    if (!bank.empty()) Sound::LoadBank(bank);
  isFinish = false;
  Enter(curState, entry);
  mainKart = RzVWorld::Instance().main_player;
  data = {};
  data.startGame = 1;
  data.startGameTimeStamp = Time::time;
  data.timeStamp = TicksOfLocalTime();
  data.tutourialId = tutourialId;
  // Connections of an earlier start go first, so that an event is not counted twice.
  heard_.clear();
  // Without a player's kart the lesson still runs, but the record gets nothing from the events
  // below.
  if (!mainKart) return;
  // Ties an event to a method with the same argument types; a mismatch does not compile. The
  // connections are kept in heard_.
  auto hear = [this]<class... A>(Event<A...>& event, void (TTStateMachine::*handler)(A...)) {
    heard_.push_back(event.Connect(this, [this, handler](A... arguments) { (this->*handler)(arguments...); }));
  };
  using M = TTStateMachine;
  hear(mainKart->EventOnFinishGame, &M::EventOnFinishGame);
  hear(mainKart->EventOnBeginEffectUse, &M::EventOnBeginEffectUse);
  hear(mainKart->EventOnGetCoin, &M::EventOnGetCoin);
  hear(mainKart->EventJumpNitro, &M::EventJumpNitro);
  hear(mainKart->EventBlueFireNitro, &M::EventBlueFireNitro);
  hear(mainKart->EventRedFireNitro, &M::EventRedFireNitro);
  hear(mainKart->EventSpeedNitro, &M::EventSpeedNitro);
}

void TTStateMachine::Update() {
  if (!enableTutourial || isFinish || !isRunning_) return;
  // Whoever is over the line has nothing more to learn, and nothing follows a state that has been destroyed.
  if (const UIManager* hud = lesson::Hud(); !curState || (hud && hud->IsGameFinish())) return BreakOff();
  if (!curState->isFinish) return;
  // Must come before Leave, which puts the next state in curState.
  curState->CountIn(*this);
  if (Leave(curState)) End();
}

// The present state is reset, not finished: its end actions don't run and it isn't counted in. The
// side chains are stopped too, because they would otherwise go on by their own Update.
void TTStateMachine::BreakOff() {
  if (curState) {
    curState->ResetState();
    curState->Owner().SetActive(false);
  }
  curState = nullptr;
  for (const auto& mission : subMissions)
    if (mission && mission->isActive) mission->Deactivate();
  End();
}

void TTStateMachine::End() {
  isFinish = true;
  // Whatever the last step has left undone: the race is the player's now.
  if (UIManager* hud = lesson::Hud()) hud->OnTutourialEnd();
  UnloadBanks();
}

void TTStateMachine::UnloadBanks() {
  // Clears the flag as it reads it, so the banks are unloaded once even though End and OnDestroy
  // both come here. A lesson that never started unloads nothing.
  if (!std::exchange(isRunning_, false)) return;
  for (const std::string& bank : LoadBankNames)
    if (!bank.empty()) Sound::UnloadBank(bank);
}

void TTStateMachine::StartSubMission(const TTStateMachine_SubMission* mission) {
  for (const auto& known : subMissions)
    if (known && known.Get() == mission) known->Activate();
}
// Starts each listed chain whose object has this name, so two of the same name both start. An
// empty name matches none.
void TTStateMachine::StartSubMission(const std::string& name) {
  for (const auto& known : subMissions)
    if (known && !name.empty() && known->Name() == name) known->Activate();
}
void TTStateMachine::StopSubMission(const TTStateMachine_SubMission* mission) {
  for (const auto& known : subMissions)
    if (known && known.Get() == mission) known->Deactivate();
}

void TTStateMachine::PlayTutourialSound(const std::string& event) {
  // 0 means that no voice is playing. The number is cleared as it is handed over, so it stays 0
  // when no new event follows.
  if (curSoundEvt != 0) Sound::StopPlaying(std::exchange(curSoundEvt, 0));
  if (!event.empty()) curSoundEvt = Sound::PostEvent(event, &Owner());
}
void TTStateMachine::PlayInScene(const std::string& event) {
  // For callers that hold no reference to the lesson; in a scene without one, nothing is played.
  if (auto* machine = scenes::FindComponent<TTStateMachine>()) machine->PlayTutourialSound(event);
}

// ---- what the kart tells ----

void TTStateMachine::EventOnFinishGame(bool win) {
  if (win) TutourialStatistic::Add(data.winGame, 1);
  data.endGameTimeStamp = Time::time;
  // Whole seconds, cut and not rounded: from 3.2 to 65.9 is 62.7, which is stored as 62.
  data.realTime = static_cast<int>(data.endGameTimeStamp - data.startGameTimeStamp);
  data.ToJsonString();
}

void TTStateMachine::EventOnBeginEffectUse(int type) {
  // Marks the latest grade and clears the others: type 2 sets beginEffect3 to 1 and the remaining
  // three to 0. A type outside 0 to 3 clears all four.
  int* grades[] = {&data.beginEffect1, &data.beginEffect2, &data.beginEffect3, &data.beginEffect4};
  for (int grade = 0; grade < 4; ++grade) *grades[grade] = grade == type;
}

void TTTrigger::OnTriggerEnter(Collider& other) {
  if (other.Owner().tag != "Player") return;
  // The collider may sit on a part of the kart, so the kart is searched for upwards from it.
  const auto* kart = other.Owner().GetComponentInParent<Rondel>();
  if (!kart || kart->player_idx != playerIdx) return;
  isTriggered = true;
  triggeredObj = &other.Owner();
  // The volume switches itself off, so it reports once until something switches it on again.
  Owner().SetActive(false);
}

namespace {

// Only its actions count.
class TTState_Entry : public TTStateBase {
 public:
  void Init() override {
    TTStateBase::Init();
    // After the base Init, which clears the flag and runs the start actions. The chain moves on at
    // its next Update.
    isFinish = true;
  }
};

// Waits for a state of another chain.
class TTState_CheckFinish : public TTStateBase {
 public:
  Ref<TTStateBase> stateToCheck;
  void Init() override {
    TTStateBase::Init();
    // With nothing to wait for, the state is done at once instead of holding up its chain.
    isFinish = !stateToCheck;
  }
  void Update() override {
    // Leaving a state does not clear its isFinish, so this also works if the other chain passed
    // that state long ago.
    if (stateToCheck && stateToCheck->isFinish) isFinish = true;
  }
};

void DescribeStates() {
  using M = TTStateMachine;
  using S = TTStateMachine_SubMission;
  Describe<TTAction>("TTAction", "Component")
      .Field("ctrlAtStart", &TTAction::ctrlAtStart)
      .Field("ctrlAtEnd", &TTAction::ctrlAtEnd);
  Describe<TTStateBase>("TTStateBase", "Component").Field("nextState", &TTStateBase::nextState);
  Describe<TTState_Entry>("TTState_Entry", "TTStateBase");
  Describe<TTState_CheckFinish>("TTState_CheckFinish", "TTStateBase")
      .Field("stateToCheck", &TTState_CheckFinish::stateToCheck);
  Describe<TTTrigger>("TTTrigger", "Component").Field("playerIdx", &TTTrigger::playerIdx);
  Describe<S>("TTStateMachine_SubMission", "Component")
      .Field("entry", &S::entry)
      .Field("canReActivate", &S::canReActivate);
  // Of the two StartSubMission overloads, the content can call the one that takes a name; the cast
  // selects it.
  Describe<M>("TTStateMachine", "Component")
      .Field("enableTutourial", &M::enableTutourial)
      .Field("tutourialId", &M::tutourialId)
      .Field("entry", &M::entry)
      .Field("subMissions", &M::subMissions)
      .Field("LoadBankNames", &M::LoadBankNames)
      .Operation("StartSubMission", static_cast<void (M::*)(const std::string&)>(&M::StartSubMission));
}
const Description stateTypes(&DescribeStates);

}  // namespace
