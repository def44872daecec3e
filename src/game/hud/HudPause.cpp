// What interrupts a race: the pause menu, messages, a lost server, the story before it.
#include "camera/CameraManager.h"
#include "core/App.h"
#include "core/Log.h"
#include "engine/Bundle.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/ExamVideoPanelCtrl.h"
#include "hud/Goals.h"
#include "hud/HudTools.h"
#include "hud/NitroPanels.h"
#include "hud/RaceTools.h"
#include "hud/SettingPanelCtrl.h"
#include "hud/SkillPanels.h"
#include "hud/SmallPanels.h"
#include "hud/StoryManager.h"
#include "hud/UIManager.h"
#include "platform/YIM.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "setup/RzData.h"
#include "ui/KeyFocus.h"
#include "ui/Localization.h"

using namespace engine;
using namespace hud;
using enum RzInGameType;

static bool IsRace(std::initializer_list<RzInGameType> types) {
  return std::find(types.begin(), types.end(), Race().inGameType) != types.end();
}

static bool IsNetworkRace() { return IsRace({IGT_Lan, IGT_Wan}); }
// These also stand still when the player has not asked for it. A race against a ghost goes on.
static bool StopsByItself() { return IsRace({IGT_Single, IGT_Replay, IGT_LevelSingle, IGT_LevelReplay}); }

void UIManager::PauseVoice(bool pause) {
  if (App::yimManager) App::yimManager->Pause(pause);
}

static void StopWorld() {
  Time::timeScale = 0;
  RzGame::Instance()->PauseGame();
}

void UIManager::CarryGoals(bool toMenu) {
  // Above the menu they stand where the start's lamps are, and what is told during the race.
  if (CameraManager* camera = RzVWorld::Instance().CarCamera) camera->CoverCountDown(toMenu);
  auto cover = [&](SceneObject* news) {
    if (news) news->GetOrAddComponent<CanvasGroup>().alpha = toMenu ? 0.0f : 1.0f;
  };
  for (SceneObject* sign : {ReversePanel.Get(), secLapObj.Get(), lastLapObj.Get()}) cover(sign);
  if (comboPanelCtrl) cover(&comboPanelCtrl->Owner());
  if (skillTipHudCtrl) cover(&skillTipHudCtrl->Owner());
  if (!starConditionPanelCtrl || !pauseButton || !settingPanelCtrl) return;
  Transform* place =
      toMenu ? settingPanelCtrl->GetTransform().Find("Card/Goals") : pauseButton->GetTransform().Parent();
  if (place) starConditionPanelCtrl->GetTransform().SetParent(place, false);
}

// Without a part that does nothing in this race. The card closes the gap.
static void LeaveOut(const SettingPanelCtrl& menu, const char* where) {
  Transform* part = menu.GetTransform().Find(where);
  if (!part || !part->Owner().ActiveSelf()) return;
  part->Owner().SetActive(false);
  RectTransform& card = *menu.GetTransform().Find("Card")->AsRect();
  card.SetSizeDelta(card.SizeDelta() - Vector2{0, part->AsRect()->Size().y});
}

static void Say(const SettingPanelCtrl& menu, const char* where, const char* text) {
  if (Transform* found = menu.GetTransform().Find(where))
    found->Owner().GetOrAddComponent<LocalizationText>().SetTextID(text);
}

// Without its host, a race of friends ends for all of them.
static bool EndsForOthers() {
  const RzLanGameData& lan = Race().lanGameData;
  auto isGuest = [](const RzPlayerData& racer) { return racer.connId != 0; };
  return IsRace({IGT_Lan}) && lan.isServer && std::any_of(lan.allPlayers.begin(), lan.allPlayers.end(), isGuest);
}

// What the menu has, and says, in this kind of race.
void UIManager::FillPauseMenu(const SettingPanelCtrl& menu) const {
  // The first lesson has its own buttons and always helps with steering; some driving tests never do.
  if (IsInReplay || IsFirstLesson())
    LeaveOut(menu, "Card/Driving");
  else if (run.isDisalbeAssist)
    LeaveOut(menu, "Card/Driving/Assist");
  if (IsInReplay) Say(menu, "Card/Quit/Text", "Result_Menu");
  if (!IsNetworkRace()) return;
  Say(menu, "Card/Title", "Hud_GoesOn");
  Say(menu, "Card/Quit/Text", EndsForOthers() ? "Hud_QuitForAll" : "Hud_Quit");
}

void UIManager::OnPause() {
  run.isInPause = true;
  EventSystem::Select(nullptr);  // the return key presses nothing below the menu
  PauseVoice(true);
  if (run.isHUDActive) CarryGoals(true);  // before, the name of the course stands there
  Show(settingPanelCtrl, true);
  if (settingPanelCtrl) FillPauseMenu(*settingPanelCtrl);
  if (!IsNetworkRace()) StopWorld();  // the others would not wait
}

void UIManager::OnResume() {
  Post("LastRound_clear");
  Time::timeScale = 1;
  PauseVoice(false);
  CarryGoals(false);
  if (settingPanelCtrl) {
    Show(settingPanelCtrl, false);
    if (!settingPanelCtrl->prevValue && settingPanelCtrl->curValue) DoAssistRespawn();
    settingPanelCtrl->prevValue = settingPanelCtrl->curValue = false;
  }
  if (!run.isPauseUpdate) RzGame::Instance()->ResumeGame();  // a lesson ends its own pause
  run.isInPause = false;
}

void UIManager::ForbidControl() {
  run.isInPause = true;
  PauseVoice(true);
  Time::timeScale = 0;
}

void UIManager::AllowControl() {
  run.isInPause = IsShown(settingPanelCtrl);  // the menu may have been open all the time
  PauseVoice(run.isInPause);
  Time::timeScale = 1;
}

// From the introduction to the finish, but neither in a story nor in a lesson.
bool UIManager::CanPause() const {
  bool busy = TutourialId != 0 || run.isEnterStoryMode || run.isGameFinish || run.isInPause;
  const RzInGameState state = Race().inGameState;
  return !busy && state != RzInGameState::IGS_Finished && (run.isHUDActive || state == RzInGameState::IGS_TrackIntro);
}

void UIManager::LostFocusPause() {
  if (CanPause() && StopsByItself()) OnPause();
}

// Escape also pauses before the pause button shows, and leaves the pause menu again.
void UIManager::PauseByKey() {
  if (!Input::GetKeyDown("escape")) return;
  KeyFocus::ExpectKeys();
  if (IsShown(tipViewCtrl)) return tipViewCtrl->Answer();
  if (IsShown(disconnectPannel)) return OnQuit(true);
  if (IsShown(examVideoPanelCtrl)) return CloseExamVideoPanel();
  if (IsShown(settingPanelCtrl))
    OnResume();
  else if (CanPause() || (IsShown(pauseButton) && !run.isInPause))
    OnPause();
}
void UIManager::OnApplicationPause(bool paused) {
  if (paused) LostFocusPause();
}

void UIManager::EnterBulletTime() { SetBulletTime(0.1f); }
void UIManager::LeaveBulletTime() { SetBulletTime(1); }
void UIManager::SetBulletTime(float timeScale) {
  if (!run.isInPause && IsRace({IGT_Single, IGT_LevelSingle})) Time::timeScale = timeScale;
}

void UIManager::OnDebugPannelBtnClick() {
  if (!debugPannel) return;
  debugPannel->SetActive(!debugPannel->ActiveSelf());
  RzData::Instance().showDebugInfo = debugPannel->ActiveSelf();
}
void UIManager::UpdateDebugPanel() {
  if (debugPanel && (Input::TouchCount() == 4 || Input::GetKeyDown("f1")))
    Show(debugPanel, !debugPanel->Owner().ActiveSelf());
}

// Stops only the controls, while a lesson explains something. The race goes on.
void UIManager::Pause() {
  run.isPauseUpdate = true;
  run.isPauseLateUpdate = 2;
  if (comboPanelCtrl) comboPanelCtrl->Pause();
}
void UIManager::Resume() {
  run.isPauseUpdate = false;
  run.isPauseLateUpdate = 1;
  if (comboPanelCtrl) comboPanelCtrl->Resume();
}

// ---- messages, which take the place of the pause menu ----

void UIManager::ShowDisconnectMsgBox() {
  if (IsShown(settingPanelCtrl)) OnResume();
  Show(disconnectPannel, true);
}

void UIManager::ShowTipView(int type, const std::string& msg, VoidDelegate onOk) {
  if (IsShown(settingPanelCtrl)) OnResume();
  Show(tipViewCtrl, true);
  if (tipViewCtrl) tipViewCtrl->ShowTipView(type, msg, std::move(onOk));
}
void UIManager::HideTipView() { Show(tipViewCtrl, false); }

// ---- the story before a section ----

bool UIManager::BeginStory(int sectionId) {
  const std::string storyPrefabDir = "SectionStory/";
  SceneObject* source = InGameResManager::LoadPrefab(storyPrefabDir + "Story_Common");
  const auto* told = source ? source->GetComponent<StoryManager>() : nullptr;
  const std::vector<StoryLine> lines = StoryManager::LinesOf(sectionId);
  if (!told || (lines.empty() && !told->HasOwnDialogues())) return false;
  Log::LogGameState("load story");
  StoryManager* story = CreateStoryRoot(source);
  if (!story) return false;
  activeHudUI(true);
  if (Preferences::GetInt(StoryManager::FinishedKey(sectionId)) == 1)
    CreateSkipStoryButton(InGameResManager::LoadPrefab(storyPrefabDir + "SkipRoot"));
  story->EnterStory(sectionId, lines);
  return true;
}

StoryManager* UIManager::CreateStoryRoot(SceneObject* storyTemplate) {
  Transform* parent = GetTransform().Parent();
  if (!storyTemplate || !parent) return nullptr;
  storyRoot = SceneObject::Create("StoryRoot", parent->Parent());
  storyRoot->GetTransform().SetLocalPosition({});
  SceneObject* story = Instantiate(*storyTemplate, &storyRoot->GetTransform());
  return story->GetComponent<StoryManager>();
}

void UIManager::CreateSkipStoryButton(SceneObject* buttonTemplate) {
  if (!storyRoot || !buttonTemplate) return;
  SceneObject* button = Instantiate(*buttonTemplate, &storyRoot->GetTransform());
  auto* story = storyRoot->GetComponentInChildren<StoryManager>();
  if (Transform* first = button->GetTransform().Child(0); first && story) story->SkipButton = &first->Owner();
}

void UIManager::DestroyStoryRoot() {
  if (storyRoot) {
    storyRoot->SetActive(false);
    Destroy(storyRoot);
    storyRoot = nullptr;
    UnloadUnusedAssets();
  }
  run.isEnterStoryMode = false;
}

// ---- the film of a driving test ----

void UIManager::InitExamVideoPanel(const RzSectionUnitCfg& exam) {
  if (examVideoPanelCtrl && !examVideoPanelCtrl->InitData(exam)) examVideoPanelCtrl = nullptr;
  Show(examVideoBtnObj, examVideoPanelCtrl != nullptr);
}

void UIManager::OpenExam(bool firstTime) {
  if (!examVideoPanelCtrl) return;
  Show(examVideoPanelCtrl, true);
  firstTime ? examVideoPanelCtrl->OnActiveHUI() : examVideoPanelCtrl->OnInGameOpen();
  run.isInPause = true;
  PauseVoice(true);
  if (StopsByItself()) StopWorld();
}
void UIManager::OpenExamVideoPanel_FirstTime() { OpenExam(true); }
void UIManager::OpenExamVideoPanel() { OpenExam(false); }

void UIManager::CloseExamVideoPanel() {
  Show(examVideoPanelCtrl, false);
  AllowControl();
  RzGame::Instance()->ResumeGame();
}

static const Description pauseOperations(
    [] {
      using U = UIManager;
      Describe<U>()
          .Operation("OnPause", &U::OnPause)
          .Operation("OnResume", &U::OnResume)
          .Operation("OnDebugPannelBtnClick", &U::OnDebugPannelBtnClick)
          .Operation("UpdateDebugPanel", &U::UpdateDebugPanel)
          .Operation("CloseTip", &U::CloseTip)
          .Operation("OpenExamVideoPanel", &U::OpenExamVideoPanel)
          .Operation("CloseExamVideoPanel", &U::CloseExamVideoPanel);
    },
    true);
