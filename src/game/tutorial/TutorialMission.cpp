/*
 * Reads the steps of the missions from the table, moves through them, and carries out their
 * actions. TutorialManager marks a waiting step through the chain's AddAction, which stores a
 * copy; the chain's Update then moves the mission past that step and runs the copy's actions. A
 * mission is finished when it has no step left, and the chain goes on to its next one. A lost race
 * makes a mission read its steps again and wait at the choice of a race.
 */
#include "tutorial/TutorialMission.h"

#include <algorithm>

#include "config/LocalizationMgr.h"
#include "config/RzConfig.h"
#include "core/App.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "scripting/LuaUtil.h"
#include "scripting/SoundManager.h"
#include "tutorial/TutorialManager.h"

using engine::Value;
using LuaSystem::LuaUtil;
using LuaSystem::SoundManager;

// ---- what a step does ----

// In the language of the moment: the player may have changed it since the missions were read.
static void OpenDialog(const char* function, const TutorialAction& it) {
  LuaUtil::CallMethod("ViewManager", function, it.actionPara1,
                      LocalizationMgr::GetTextById(it.actionPara2).value_or(""));
}

static void ShowDialog(const TutorialAction& it) {
  OpenDialog("OpenTutorialDialog", it);
  // The dialogue opens in any case; only the voice depends on a sound name and a sound manager.
  if (it.actionPara3.empty() || !App::soundManager) return;
  Log::LogInfo("<color=yellow>ShowDialog Play:</color>" + it.actionPara3);
  SoundManager::PlayUISound(it.actionPara3, TutorialManager::TutoSoundObj);
}

static void ShowDialogClick(const TutorialAction& it) {
  OpenDialog("OpenTutorialDialogClick", it);
  if (!it.actionPara3.empty() && App::soundManager && App::main)
    SoundManager::PlayUISound(it.actionPara3, &App::main->Owner());
}

static void HighLight(const TutorialAction& it) {
  LuaUtil::CallMethod(it.actionPara1, "HighLight", it.actionPara2, it.actionPara3);
}

static void CallScript(const TutorialAction& it) {
  std::vector<Value> arguments;
  // "a:1:b" gives three arguments, all texts. An empty parameter has to give none, not one empty
  // text.
  if (!it.actionPara3.empty())
    for (std::string& piece : StringUtils::Split(it.actionPara3, ':')) arguments.emplace_back(std::move(piece));
  LuaUtil::CallMethodWith(it.actionPara1, it.actionPara2, arguments);
}

// Marks the mission in the saved record only. The running mission still goes through its remaining
// steps.
static void FinishState(const TutorialAction& it) { TutorialManager::SetTutorialFinish(LuaUtil::Int(it.actionPara1)); }

static void Nothing(const TutorialAction&) {}

void TutorialMissionChain::SendMarkStep(int mainId, int subId, const std::string& data) {
  TutorialManager::SendMarkStep(mainId, subId, data);
}

void TutorialMissionChain::DoAction(int mainId, int subId, const std::vector<TutorialAction>& actions) {
  static constexpr std::pair<std::string_view, void (*)(const TutorialAction&)> kActions[] = {
      {"ShowDialog", &ShowDialog}, {"ShowDialogClick", &ShowDialogClick}, {"HighLight", &HighLight},
      {"Call", &CallScript},       {"FinishState", &FinishState},         {"GoNext", &Nothing},
      {"Empty", &Nothing}};
  // CallLater is put off until the other actions are done. If a step has several, only the last
  // one is called.
  const TutorialAction* callLaterAction = nullptr;
  for (const TutorialAction& it : actions) {
    Log::LogInfo("M[{0}]S[{1}]:{2}({3},{4},{5})", mainId, subId, it.action, it.actionPara1, it.actionPara2,
                 it.actionPara3);
    if (it.action == "CallLater") callLaterAction = &it;
    bool isKnown = it.action == "CallLater";
    for (auto [name, act] : kActions) {
      if (it.action != name) continue;
      isKnown = true;
      SendMarkStep(mainId, subId, it.action);
      act(it);
    }
    if (!isKnown) Log::LogWarning("guide: mission {0}, step {1}: there is no action \"{2}\"", mainId, subId, it.action);
    // Actions after GoNext are dropped, a CallLater among them too, while a CallLater before it is
    // still carried out.
    if (it.action == "GoNext") break;
  }
  if (!callLaterAction) return;
  Log::LogInfo("<color=yellow>CallLater：</color>" + callLaterAction->actionPara1 + "." + callLaterAction->actionPara2);
  SendMarkStep(mainId, subId, "CallLater");
  CallScript(*callLaterAction);
}

// ---- a mission ----

static bool IsKnown(const std::string& condition) {
  // These have to match the conditions that TutorialManager tells. A new event that is missing
  // here would have its steps left out when the table is read.
  for (const char* known : {"OnEnable", "OnDisable", "InstanceFinish", "WanGameStart", "ClickDialog", "ClickHollow",
                            "BackToMain", "Level", "LevelState"})
    if (condition == known) return true;
  return condition.find("BackToMain_L") != std::string::npos;
}

static TutorialAction ActionOf(const RzTutorialUnitCfg& row) {
  TutorialAction made{row.action, row.actionPara1, row.actionPara2, row.actionPara3};
  // The text of a dialogue follows from its row: row 12 shows "Tutorial_12", whatever the table
  // has in the second parameter.
  if (row.action == "ShowDialog" || row.action == "ShowDialogClick")
    made.actionPara2 = "Tutorial_" + std::to_string(row.id);
  return made;
}

bool TutorialRunningState::LoadData() {
  subStates_.clear();
  current_ = 0;
  bool isThere = false;
  for (const auto& row : RzConfig::Instance().TutorialCfg.tutorialDatas) {
    if (row->mainId != mainId) continue;
    isThere = true;
    if (row->subId < 1) {
      Log::LogWarning("guide: row {0} is left out, there is no step {1}", row->id, row->subId);
      continue;
    }
    // Rows with the same step number become one step with several actions, and its condition comes
    // from the first of them. Rows for steps 1, 1, 2 give two steps, the first with two actions.
    // This needs steps numbered from 1 without gaps, in the order of the rows.
    auto place = static_cast<size_t>(row->subId) - 1;
    if (place >= subStates_.size()) {
      place = subStates_.size();
      subStates_.push_back({mainId, row->subId, row->condition, row->conditionPara});
    }
    subStates_[place].actions.push_back(ActionOf(*row));
  }
  // Nobody would ever go past a step that waits for something that never happens.
  std::erase_if(subStates_, [](const TutorialSubState& step) {
    // Steps are removed only after all rows are read, because until then a step's place has to
    // equal its number less one.
    if (IsKnown(step.condition)) return false;
    Log::LogWarning("guide: step {1} of mission {0} is left out, nothing is called \"{2}\"", step.mainId, step.subId,
                    step.condition);
    return true;
  });
  // Also true when no step was kept; such a mission finishes in its first Update.
  return isThere;
}

TutorialSubState* TutorialRunningState::GetCurState() {
  return current_ < subStates_.size() ? &subStates_[current_] : nullptr;
}

bool TutorialRunningState::Set(int mission) {
  started = finished = false;
  mainId = mission;
  return LoadData();
}

void TutorialRunningState::RestartState() {
  started = true;
  finished = false;
  // Reading again clears the triggered marks and the position, so steps that were already done can
  // wait once more.
  LoadData();
  GoToOnEnableSelectPanel();
}

void TutorialRunningState::GoToOnEnableSelectPanel() {
  auto isSelectPanel = [](const TutorialSubState& step) {
    return step.condition == "OnEnable" && step.conditionPara == "InstanceView.SelectPanel";
  };
  auto begin = std::find_if(subStates_.begin(), subStates_.end(), isSelectPanel);
  for (auto step = subStates_.begin(); step != begin; ++step) step->triggered = true;
  // Without such a step the mission runs out in the next frames and does nothing.
  if (begin != subStates_.end()) current_ = static_cast<size_t>(begin - subStates_.begin());
}

void TutorialRunningState::Update() {
  if (!started || finished) return;
  if (TutorialSubState* step = GetCurState()) {
    // This can trigger the very step that is looked at here, and then the mission moves on in the
    // same frame.
    if (step->condition == "LevelState") TutorialManager::OnPlayerLevelState(TutorialManager::PlayerLevel());
    if (!step->triggered) return;
    ++current_;
  }
  // Set in the same frame in which the last step is passed, so the chain can go on at once.
  finished = !GetCurState();
}

// ---- a chain ----

void TutorialMissionChain::LoadData() {
  // Expects the finished flags to be set already. With missions 1 and 2 finished it starts the
  // third; with all finished, or none there, the chain itself is finished.
  isRealStarted = false;
  current_ = 0;
  while (CurMission() && CurMission()->finished) ++current_;
  finished = !CurMission();
  if (!finished) CurMission()->started = true;
}

TutorialSubState* TutorialMissionChain::GetCurState() {
  TutorialRunningState* mission = CurMission();
  return mission ? mission->GetCurState() : nullptr;
}

void TutorialMissionChain::RestartState() {
  if (TutorialRunningState* mission = CurMission()) mission->RestartState();
}

void TutorialMissionChain::AddAction(TutorialSubState& subState) {
  // There is room for one step only: a second one before the next Update replaces the first.
  if (todoSubState_) Log::LogInfo("<color=red>Error in AddAction</color>");
  subState.triggered = isRealStarted = true;
  todoSubState_ = subState;
}

void TutorialMissionChain::Update() {
  // The mission moves on before the actions run. If an action opens a view at once, the next step
  // is already current and can answer to it.
  if (TutorialRunningState* mission = CurMission()) mission->Update();
  if (CurMission() && CurMission()->finished) {
    ++current_;
    if (CurMission()) CurMission()->started = true;
  }
  finished = !CurMission();
  // The stored step is taken out first, so that one triggered by these actions is kept for the
  // next frame. The actions belong to this local copy and outlive a restart or a rebuilding of the
  // chains.
  if (auto step = std::exchange(todoSubState_, std::nullopt)) DoAction(step->mainId, step->subId, step->actions);
}
