/*
 * Keeps the record of finished missions, builds the mission chains from it, and passes what
 * happens in the menus to the steps that wait for it. Init fills the map of missions,
 * OnTutorialInit reads a record and builds the chains, and from then on Update drives them frame
 * by frame. The On... methods go through Tell, which compares an event with the current step of
 * each chain that may listen. A step that matches is only marked and queued there; its actions run
 * in the chain's next Update. All of this shares the one static guides, and isOutTutorialEnable
 * gates both the events and the updates.
 */
#include "tutorial/TutorialManager.h"

#include <algorithm>
#include <map>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Preferences.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "platform/PellSDKManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "ui/UguiManager.h"

using engine::SceneObject;
using LuaSystem::LuaUtil;
using LuaSystem::LuaValue;

enum class TutorialManagerDataSource { None, Normal, GM };

static constexpr int kMainMissions = TutorialManager::Tutorial_Main7;
// 1201 / 100 gives 12, so the last sub-mission constant also sets how many chains are built.
static constexpr int kSubMissions = TutorialManager::Tutorial_Sub12 / 100;
static int FirstOfSub(int type) { return type * 100 + 1; }

// ---- what is known ----

static struct {
  // The main chain has to stay at the front, because IsInMainTutorial looks only there.
  std::vector<TutorialManager::Chain> allMissions;  // the main chain first
  TutorialManager::Chain curRunningSubMission;      // only one runs at a time
  TutorialManagerDataSource mgrData = {};           // where dataStr has come from
  std::optional<std::string> dataStr;
  bool isOutTutorialEnable = false;
  std::map<int, bool> tutorialMap;  // by mission: whether it is finished
} guides;

// Has to run before a record is read: MarkFinished passes over numbers that are not in the map. It
// is also the one place that sets a mission back to unfinished.
void TutorialManager::Init() {
  guides.tutorialMap.clear();
  for (int id = 1; id <= kMainMissions; ++id) guides.tutorialMap[id] = false;
  for (int type = 1; type <= kSubMissions; ++type) guides.tutorialMap[FirstOfSub(type)] = false;
}

// Only ever adds. A later record that leaves a mission out does not make it unfinished again.
static void MarkFinished(int mission) {
  auto found = guides.tutorialMap.find(mission);
  if (found != guides.tutorialMap.end()) found->second = true;
}

// False when the record switches the guides off. A piece that is no number ends the reading with an error.
static bool ReadRecord(const std::string& record) {
  std::vector<std::string> pieces = StringUtils::Split(record, ',');
  if (pieces.front() != "0") return false;
  // For "0,1,101" the leading 0 is looked up too, but no mission has that number, so only 1 and
  // 101 are marked.
  for (const std::string& piece : pieces) MarkFinished(LuaUtil::Int(piece));
  return true;
}

static void LoadTutorialData() {
  bool& isOn = guides.isOutTutorialEnable;
  // A preference that was never written counts as on. Without a record the guides stay on too, and
  // nothing more is marked.
  isOn = engine::Preferences::GetInt("OutTutorialFlag", 1) == 1 && !PellSDKManager::IsInReview();
  if (isOn && guides.dataStr) isOn = ReadRecord(*guides.dataStr);
  if (!isOn) return;
  engine::Sound::LoadBank("VO_Tuto");
  // The object is made once and persists, so reading another record must not create a second one.
  if (TutorialManager::TutoSoundObj) return;
  TutorialManager::TutoSoundObj = SceneObject::Create("TutoSoundObj");
  engine::Persist(*TutorialManager::TutoSoundObj);
}

static void AddMission(TutorialMissionChain& chain, int id) {
  TutorialRunningState mission;
  // A mission without rows in the table is not added, so a sub-mission's chain can stay empty.
  if (!mission.Set(id)) return;
  mission.finished = TutorialManager::IsTutorialFinish(id);
  chain.states.push_back(std::move(mission));
}

// Starts afresh from the table and the map. The sub-mission that was running is forgotten, since
// its chain is no longer in the list.
static void GenerateTutorialState() {
  guides.allMissions.clear();
  guides.curRunningSubMission = nullptr;
  for (int type = 0; type <= kSubMissions; ++type) {
    auto chain = std::make_shared<TutorialMissionChain>();
    chain->Set(type);
    if (type > 0) AddMission(*chain, FirstOfSub(type));
    for (int id = 1; type == 0 && id <= kMainMissions; ++id) AddMission(*chain, id);
    // Comes after the missions are added, because it looks among them for the first unfinished
    // one.
    chain->LoadData();
    // The main chain is kept even when it is empty, so that the front of the list is never a
    // sub-mission.
    if (type == 0 || !chain->states.empty()) guides.allMissions.push_back(std::move(chain));
  }
}

void TutorialManager::OnTutorialInit(const std::optional<std::string>& recStr, const std::string& dataFrom) {
  using enum TutorialManagerDataSource;
  Log::LogInfo("<color=red>From:</color>" + dataFrom + " Str=" + recStr.value_or(""));
  // Once a GM record has been taken, mgrData stays GM and each later "Normal" one is turned away.
  // A source with another name is ignored altogether.
  const bool isNormal = dataFrom == "Normal" && guides.mgrData != GM;
  if (dataFrom != "GM" && !isNormal) return;
  guides.dataStr = recStr;
  guides.mgrData = isNormal ? Normal : GM;
  // The record must be read before the chains are built, since AddMission copies the finished
  // flags out of the map.
  LoadTutorialData();
  if (!guides.isOutTutorialEnable) return;
  GenerateTutorialState();
  // When every chain is already finished, the guides go off and events and updates cost nothing
  // more.
  guides.isOutTutorialEnable = std::any_of(guides.allMissions.begin(), guides.allMissions.end(),
                                           [](const Chain& chain) { return !chain->finished; });
}

void TutorialManager::OnTutorialRecordChanged(const std::optional<std::string>& recStr, const std::string& dataFrom) {
  // Takes only a change without a named source. Reading it can switch the guides off or on again,
  // while the chains keep the steps they have reached.
  if (!dataFrom.empty()) return;
  guides.dataStr = recStr;
  LoadTutorialData();
}

// A number that is not in the map, such as 0, counts as unfinished.
bool TutorialManager::IsTutorialFinish(int key) {
  auto found = guides.tutorialMap.find(key);
  return found != guides.tutorialMap.end() && found->second;
}

// The map is sorted, so with 101 and 1 finished the text is "0,1,101", and the 0 in front is what
// ReadRecord asks for. The record is sent even if the key is unknown. The running mission is not
// ended by this; it ends when its steps run out.
void TutorialManager::SetTutorialFinish(int key) {
  MarkFinished(key);
  std::string record = "0";
  for (auto [id, isFinished] : guides.tutorialMap)
    if (isFinished) record += "," + std::to_string(id);
  LuaUtil::CallMethod("LoginControl", "SendSaveGuideReq", record);
}

// ---- as time goes on ----

void TutorialManager::Update() {
  if (!guides.isOutTutorialEnable) return;
  // By number, and held: a script that a step calls may hand over another record.
  for (size_t i = 0; i < guides.allMissions.size(); ++i)
    if (Chain chain = guides.allMissions[i]; !chain->finished) chain->Update();
}

bool TutorialManager::IsInMainTutorial() {
  return guides.isOutTutorialEnable && !guides.allMissions.empty() && !guides.allMissions.front()->finished;
}

// The main chain counts as soon as it is unfinished, a sub-mission only once one of its steps has
// been triggered.
bool TutorialManager::IsInTutorial() {
  if (!guides.isOutTutorialEnable) return false;
  for (const Chain& chain : guides.allMissions)
    if (!chain->finished && (chain->typeId == 0 || chain->isRealStarted)) return true;
  return false;
}

// The pointers lead into the chains' own steps. They hold only until a mission reads its steps
// again or the chains are rebuilt.
std::vector<TutorialSubState*> TutorialManager::GetStates() {
  std::vector<TutorialSubState*> waiting;
  for (const Chain& chain : guides.allMissions)
    if (TutorialSubState* step = chain->GetCurState()) waiting.push_back(step);
  return waiting;
}

void TutorialManager::SendMarkStep(int mainId, int subId, const std::string& data) {
  mygui::UguiManager::SendMarkStep("OUT" + std::to_string(mainId), subId, 0, data);
}

uint32_t TutorialManager::PlayerLevel() { return static_cast<uint32_t>(LuaValue::GetPb<int>("RzLuaData.uintUserLev")); }

// ---- what has happened ----

bool TutorialManager::AllowCheckMission(const Chain& mission) {
  if (!mission) return false;
  if (mission->typeId == 0) return true;
  Chain& running = guides.curRunningSubMission;
  // A finished sub-mission is let go here, when somebody next asks, so this question also changes
  // the state.
  if (running && running->finished) running = nullptr;
  if (running) return mission->typeId == running->typeId;
  // With no sub-mission running, any other chain that has begun and is not finished blocks this
  // one. That includes the main chain, which is never entered as running.
  for (const Chain& other : guides.allMissions)
    if (other != mission && other->isRealStarted && !other->finished) return false;
  return true;
}

void TutorialManager::SetCurSubMissionRunning(const Chain& mission) { guides.curRunningSubMission = mission; }

static void Trigger(const TutorialManager::Chain& chain, TutorialSubState& step) {
  chain->AddAction(step);
  // From here on the other sub-missions are turned away until this one is finished.
  if (chain->typeId != 0) TutorialManager::SetCurSubMissionRunning(chain);
}
// The step is not used: the restart throws away the steps it belongs to.
static void Restart(const TutorialManager::Chain& chain, TutorialSubState&) { chain->RestartState(); }

// Answers for the steps that have waited for this.
template <class Condition>
static void Tell(Condition isMet, decltype(&Trigger) answer = &Trigger) {
  if (!guides.isOutTutorialEnable) return;
  // Only the current step of a chain is asked, so an event that comes too early is lost, not
  // stored. A triggered step is passed over until Update moves on. The order matters as well: if
  // missions 201 and 301 wait for the same view, 201 is triggered first and AllowCheckMission then
  // refuses 301 in the same pass.
  for (const TutorialManager::Chain& chain : guides.allMissions) {
    if (!TutorialManager::AllowCheckMission(chain)) continue;
    TutorialSubState* step = chain->GetCurState();
    if (step && !step->triggered && isMet(*step)) answer(chain, *step);
  }
}

static void Tell(const char* condition) {
  Tell([=](const TutorialSubState& step) { return step.condition == condition; });
}
static void Tell(const char* condition, const std::string& what) {
  Tell([&](const TutorialSubState& step) { return step.condition == condition && step.conditionPara == what; });
}

// -1 is never reached, other negative numbers always are, and a text that is no number counts as 0.
static bool Reaches(uint32_t level, const std::string& threshold) {
  int needed = StringUtils::ParseInt(threshold).value_or(0);
  // With "5", level 5 is enough and level 4 is not. Negative numbers are sorted out before the
  // cast, which would turn -2 into a huge threshold.
  return needed != -1 && (needed < 0 || level >= static_cast<uint32_t>(needed));
}
static void TellLevel(const char* condition, uint32_t level) {
  Tell([=](const TutorialSubState& step) { return step.condition == condition && Reaches(level, step.conditionPara); });
}

void TutorialManager::OnViewEnable(const std::string& viewName, SceneObject*) { Tell("OnEnable", viewName); }
void TutorialManager::OnViewDisable(const std::string& viewName, SceneObject*) { Tell("OnDisable", viewName); }
void TutorialManager::OnWanGameStart() { Tell("WanGameStart"); }
void TutorialManager::OnDialogClick() { Tell("ClickDialog"); }
void TutorialManager::OnHollowBtnClick() { Tell("ClickHollow"); }
void TutorialManager::OnPlayerLevel(uint32_t curLevel) { TellLevel("Level", curLevel); }
// Unlike "Level", this is also asked by a running mission itself, in each frame in which its
// current step waits for "LevelState".
void TutorialManager::OnPlayerLevelState(uint32_t curLevel) { TellLevel("LevelState", curLevel); }

void TutorialManager::OnInstanceGameFinish(int sectionId, bool isSuccess) {
  auto isSection = [id = std::to_string(sectionId)](const TutorialSubState& step) {
    return step.condition == "InstanceFinish" && step.conditionPara == id;
  };
  // A loss does not trigger the waiting step but sends its mission back to the choice of a race.
  Tell(isSection, isSuccess ? &Trigger : &Restart);
}

// Leaving a section counts as losing it.
static const engine::Connection kSectionLeft =
    UIManager::SectionLeft.Connect([](int sectionId) { TutorialManager::OnInstanceGameFinish(sectionId, false); });

// A failed exam is not passed on, so it restarts nothing.
void TutorialManager::OnLicenceExamFinish(int sectionId, bool isSuccess) {
  if (isSuccess) OnInstanceGameFinish(sectionId, true);
}

void TutorialManager::OnReturnToView(const std::string& name) {
  static constexpr std::string_view kWithLevel = "BackToMain_L";
  Tell([&](const TutorialSubState& step) {
    // For the name "Main" the step has to hold "MainView".
    if (step.conditionPara != name + "View") return false;
    if (step.condition == "BackToMain") return true;
    size_t at = step.condition.find(kWithLevel);
    // "BackToMain_L10" is found at 0 and the prefix has 12 characters, so "10" is left as the
    // level to reach.
    return at != std::string::npos && Reaches(PlayerLevel(), step.condition.substr(at + kWithLevel.size()));
  });
}

void TutorialManager::OnDisconnect() {
  // The flag is cleared before the script is called, and a second disconnect does nothing. The
  // guides stay off until a record is read again.
  if (!std::exchange(guides.isOutTutorialEnable, false)) return;
  LuaUtil::CallMethod("ViewManager", "HideTutorialDialog");
}

static void DescribeTutorialManager() {
  using M = TutorialManager;
  // Scripts can be handed a chain, as AllowCheckMission takes one, but of its fields only typeId
  // is described.
  engine::Describe<TutorialMissionChain>("TutorialMissionChain").Field("typeId", &TutorialMissionChain::typeId);
  engine::Describe<M>("TutorialManager")
      .StaticField("TutoSoundObj", &M::TutoSoundObj)
      .Static("Init", &M::Init)
      .Static("Update", &M::Update)
      .Static("OnTutorialInit", &M::OnTutorialInit)
      .Static("OnTutorialRecordChanged", &M::OnTutorialRecordChanged)
      .Static("IsTutorialFinish", &M::IsTutorialFinish)
      .Static("SetTutorialFinish", &M::SetTutorialFinish)
      .Static("IsInTutorial", &M::IsInTutorial)
      .Static("IsInMainTutorial", &M::IsInMainTutorial)
      .Static("IsTutorialShowMatchGuid", &M::IsTutorialShowMatchGuid)
      .Static("OnViewEnable", &M::OnViewEnable)
      .Static("OnViewDisable", &M::OnViewDisable)
      .Static("OnInstanceGameFinish", &M::OnInstanceGameFinish)
      .Static("OnLicenceExamFinish", &M::OnLicenceExamFinish)
      .Static("OnWanGameStart", &M::OnWanGameStart)
      .Static("OnDialogClick", &M::OnDialogClick)
      .Static("OnHollowBtnClick", &M::OnHollowBtnClick)
      .Static("OnReturnToView", &M::OnReturnToView)
      .Static("OnPlayerLevel", &M::OnPlayerLevel)
      .Static("OnPlayerLevelState", &M::OnPlayerLevelState)
      .Static("AllowCheckMission", &M::AllowCheckMission)
      .Static("SetCurSubMissionRunning", &M::SetCurSubMissionRunning)
      .Static("OnDisconnect", &M::OnDisconnect);
}
static const engine::Description tutorialManagerType(&DescribeTutorialManager);
