// How the HUD comes: shown by the race, counting down, and at the start. Lessons show only parts of it.
#include "camera/CameraManager.h"
#include "config/ConfigHelper.h"
#include "core/TextFormat.h"
#include "effects/ItemPool.h"
#include "engine/Animator.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/CourseLesson.h"
#include "hud/Goals.h"
#include "hud/HudTools.h"
#include "hud/MiniMapCtrl.h"
#include "hud/NameTags.h"
#include "hud/NitroPanels.h"
#include "hud/RacePanels.h"
#include "hud/RankPanelCtrl.h"
#include "hud/SkillPanels.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;
using LuaSystem::ConfigHelper;
using enum RzSingleGameMode;

// Brings up the HUD in steps and decides at each what is seen. activeHudUI picks between a plain
// race, a lesson and a story; a plain race or lesson goes on to Begin at once, a story when
// activeHudUI_StoryEnd is called. Begin runs the first frame, which hides what the countdown does
// not need and, outside lessons, starts it; UpdateCountDown then plays its sounds until
// OnStartRace opens the rest. Later calls of Show undo earlier ones, so the order within these
// methods matters. IsInTutourial, TutourialId and the flags in run steer nearly every step.
static bool IsSubMode(std::initializer_list<RzSingleGameMode> modes) {
  return std::find(modes.begin(), modes.end(), Race().singleGameMode) != modes.end();
}
static constexpr int kWithoutCountDown = 3;  // the lesson

void UIManager::Post(const char* event) { Sound::PostEvent(event, &Owner()); }
bool UIManager::IsSpeedRace() { return Race().inGameMode == RzInGameMode::IGM_Speed; }
void UIManager::SetSpeedModUI(bool show) { Show(speedNitroPanelCtrl, show); }
void UIManager::ShowSpeedMode() {
  const Rondel* kart = RzVWorld::Instance().main_player;
  // Without a kart of his own the panel is told that there is no nitro.
  if (IsSpeedRace() && useItemPanelCtrl) useItemPanelCtrl->SetNitroGot(kart && kart->kartToolNum > 0);
  SetSpeedModUI(IsSpeedRace());
}
// It fades whenever it is shown, and each cut to another camera wants a fade of its own.
void UIManager::SetFulScreenFade(bool show) {
  Show(objFullScreenFade, false);
  Show(objFullScreenFade, show);
}

// ---- shown by the race ----

void UIManager::activeHudUI(bool isStoryMode) {
  // Works from the general to the particular: first whether a lesson or story holds the HUD back,
  // then the roots, then the panels of the mode and the goals.
  Show(skipButton, false);
  Show(sceneNameRoot, false);
  run.hud_type = MainGameManager::Instance().GameCtrlSelect();
  // Zero means no numbered lesson, and activeLeftRightTopPanel relies on that. Only a lesson that
  // is ready sets another number.
  TutourialId = 0;
  if (SceneObject* lessons = GetTutorialPrefab())
    if (auto* lesson = lessons->GetComponent<CourseLesson>(); lesson && lesson->IsReady()) {
      IsInTutourial = true;
      lesson->StartTutourial();
      TutourialId = lesson->tutourialId;
    }
  if (isStoryMode) run.isStoryMode = run.isEnterStoryMode = true;
  // A lesson shows its parts itself, step by step, and a story waits for its end.
  bool shown = !IsInTutourial && !run.isStoryMode;
  Show(hudRoot, shown);
  Show(NomalPanel, shown);
  if (IsInTutourial) {
    Show(useItemPanelCtrl, false);
    Show(driftTrailPanel, false);
    if (TutourialId == kWithoutCountDown) Show(LeftTopPanel, false), Show(RightTopPanel, false);
  }
  if (shown) ShowRankAndMap();
  RefreshHudType();
  InitRankInGameView();
  // After ShowRankAndMap, which shows the list of ranks in a checkpoint race too; here it is
  // hidden again.
  ShowSubModePanels();
  ShowGoals();
  // In a story neither the first frame nor the countdown may come while they still talk.
  if (!run.isStoryMode) Begin();
}

void UIManager::activeHudUI_StoryEnd() {
  Show(hudRoot, true);
  Show(NomalPanel, true);
  ShowRankAndMap();
  // With the flag cleared, UpdateCountDown posts the intro sound once more on its next frame with
  // time running.
  run.updateIntroSound = false;  // it has ended while they talked
  Begin();
}

void UIManager::Begin() {
  run.isHUDActive = true;
  // In this very frame, which may be past Update: it hides what the countdown does not need.
  FirstFrame();
  // Last, because the first frame shows the start bar, which a replay does without.
  if (IsInReplay) HideReplayUI();
}

void UIManager::HideReplayUI() {
  // Of all that lies in the two upper corners, the pause button alone stays.
  for (SceneObject* corner : {LeftTopPanel.Get(), RightTopPanel.Get()})
    if (corner)
      for (Transform* child : corner->GetTransform().Children()) Show(child, &child->Owner() == pauseButton.Get());
  auto hide = [](const auto&... parts) { (Show(parts, false), ...); };
  hide(respawnButton, lookbackBtn, beginAccumBarCtrl, speedNitroPanelCtrl, speedTextRoot, speedText, ToolTipParent);
  if (roleSkillPanelCtrl) hide(roleSkillPanelCtrl->numBK);
  // From the start on, the buttons of a touch screen move as the driver moved them.
  Show(hudRoot, hudType0 && IsRaceStart);
  // Touches pass through the buttons, which here only show what the driver did.
  if (hudRoot) hudRoot->GetOrAddComponent<CanvasGroup>().blocksRaycasts = false;
  if (Transform* sign = NomalPanel ? NomalPanel->GetTransform().Find("Replay") : nullptr) Show(sign, true);
}

// Marks the HUD active itself instead of going through Begin. The mode flag comes first, as
// ShowFirst and StartCountDownImpl leave out the start bar and the camera's countdown by it.
void UIManager::activeHudUI_AR() {
  run.isARMode = true;
  for (const auto& part : {objSettingQuit, skipButton, sceneNameRoot, RightTopPanel}) Show(part, false);
  for (const auto& part : {objArPanel, NomalPanel, hudRoot}) Show(part, true);
  Show(inGameRankCtrl, false);
  Show(beginAccumBarCtrl, false);
  run.isHUDActive = true;
  SetLayout(1);
  SetSpeedModUI(true);
}

// Shows the list of ranks, and in its place the map as soon as its picture is loaded.
void UIManager::ShowRankAndMap() {
  // Both panels are needed, as ShowMap uses them without a test. A drift race has neither.
  if (Race().singleGameMode == SubMode_Drift || !inGameRankCtrl || !minimapPanel) return;
  Show(inGameRankCtrl, true);
  Show(minimapPanel, true);
  if (minimapPanel->isInitialized) return ShowMap(true);
  // Until the picture is there, the list of ranks stays in view.
  minimapPanel->OnInitialFinish([self = Ref<UIManager>(this)] { self->ShowMap(true); }, {});
}

// The list and the map share one place: one is on while the other is off, and run remembers which
// for the next switch. Both panels must exist.
void UIManager::ShowMap(bool map) {
  run.isMinimapShowing = map;
  inGameRankCtrl->SetRankActive(!map);
  minimapPanel->SetMinimapActive(map);
}

void UIManager::OnSwitchMinimapRank() {
  // Where the mode hides the list, as in a checkpoint race, the switch does nothing.
  if (IsShown(minimapPanel) && IsShown(inGameRankCtrl)) ShowMap(!run.isMinimapShowing);
}

// Drift keeps just the remaining time. A checkpoint race adds the lap info, a time limit also the
// list of ranks. A duel has the list, its own panel and the laps; the other modes have the list,
// the total time and the laps. OnStartRace calls this again, since FirstUpdate has hidden two of
// these panels.
void UIManager::ShowSubModePanels() {
  Show(inGameRankCtrl, !IsSubMode({SubMode_Drift, SubMode_CheckPoint}));
  Show(duelModePanel, IsSubMode({SubMode_Duel}));
  Show(remainTimePanel, IsSubMode({SubMode_TimeLimit, SubMode_Drift, SubMode_CheckPoint}));
  Show(totalTimePanel, !IsSubMode({SubMode_Duel, SubMode_TimeLimit, SubMode_Drift, SubMode_CheckPoint}));
  Show(lapInfoObject, !IsSubMode({SubMode_Drift}));
}

void UIManager::ShowGoals() {
  Show(starConditionPanelCtrl, false);
  const bool isExam = Race().iGameSubType == RzInGameSubType::IGST_Exam;
  // The first two driving tests run as lessons, and are known by their number.
  const int lesson = Race().singleGameData.TutourialId;
  // The exams are counted from 0 and the lessons from 1, so lesson 1 takes exam 0. Lesson number 0
  // takes the stage of the race itself.
  auto stage = isExam && lesson > 0 ? ConfigHelper::GetLicenceExamById(lesson - 1) : Race().GetStage();
  if (!starConditionPanelCtrl || !stage) return;
  Show(starConditionPanelCtrl, true);
  const std::string goals[] = {stage->oneStarCondition, stage->twoStarCondition, stage->threeStarCondition};
  // The third argument is put together from the kind, the star and the section: the first goal of
  // section 12 gives "SectionStar1_12", in an exam "LicenceExamStar1_12".
  for (size_t i = 0; i < std::size(goals); ++i)
    starConditionPanelCtrl->SetGoal(i, goals[i],
                                    Format("{0}Star{1}_{2}", isExam ? "LicenceExam" : "Section",
                                           static_cast<int>(i) + 1, static_cast<int>(stage->sectionId)));
}

// Does slow first-time work before the race, so that it does not fall into a frame of it. Texts
// and warnings must be in place before the canvases are prepared, and the warnings are given back
// to the pool after that.
void UIManager::Prepare() {
  // Now, so that the letters of the goals are drawn in advance, too.
  ShowGoals();
  constexpr int kWarnings = 3;  // at once
  std::vector<SceneObject*> warnings;
  // Without the template or its parent the loop ends at once and the list stays empty.
  while (ToolTipItem && ToolTipParent && warnings.size() < kWarnings)
    warnings.push_back(Instantiate(*ToolTipItem, ToolTipParent));
  for (SceneObject* warning : warnings) {
    // Switched on, so that they take part when their canvas is prepared.
    warning->SetActive(true);
    warning->AddComponent<ToolTipUI>();
  }
  // Draws all names once: their letters are then in the font's texture before the first hit shows a name.
  std::string names;
  for (const auto& [racer, tag] : headNames)
    if (const RzPlayerData* data = Race().GetPlayerData(racer)) names += data->playerName;
  if (skillTipHudCtrl) {
    skillTipHudCtrl->Init();
    for (Text* name : {skillTipHudCtrl->attackName.Get(), skillTipHudCtrl->hitedName.Get()}) Write(name, names);
  }
  auto prepareAnimators = [](const SceneObject& root) {
    // The state is not used; asking for it gets the animator ready. Those on hidden objects are
    // included.
    for (auto* animator : root.GetComponentsInChildren<Animator>(true)) animator->CurrentState();
  };
  for (Canvas* canvas : Canvas::All()) {
    canvas->Prepare();
    prepareAnimators(canvas->Owner());
  }
  if (CameraManager* rig = RzVWorld::Instance().CarCamera) prepareAnimators(rig->Owner());
  for (SceneObject* warning : warnings) items::Give(warning);
}

// ---- counting down ----

void UIManager::FirstFrame() {
  // Runs once for a race, however often it is called: ShowFirst sets the flag.
  if (!run.updateOnce) IsInTutourial ? FirstUpdateForTutourial() : FirstUpdate();
}

void UIManager::ShowFirst(bool counts) {
  run.updateOnce = true;
  if (lapInfoPanelCtrl) {
    lapInfoPanelCtrl->SetSingleBestTimeDefault();
    lapInfoPanelCtrl->SetTotalTimeDefault();
  }
  Show(beginAccumBarCtrl, counts && !run.isARMode);
  Show(BeginEffectRoot, counts);
  Show(DriftRoot, false);
  // The corners come back through activeLeftRightTopPanel, when the countdown's picture has run.
  if (!counts || TutourialId != kWithoutCountDown) Show(LeftTopPanel, false), Show(RightTopPanel, false);
}

// A lesson counts down when it is ready for it.
void UIManager::FirstUpdateForTutourial() {
  // No countdown starts here; the lesson calls StartCountDownForTutourial.
  ShowFirst(false);
  Show(specialCtrlPad, false);
}

void UIManager::FirstUpdate() {
  ShowFirst(true);
  Show(speedTextRoot, false);
  Show(lapInfoObject, false);  // no clock runs yet, and it would hide the banner over the start
  Show(remainTimePanel, false);
  StartCountDownDisplay();
  auto stage = Race().GetStage();
  run.isDisalbeAssist = stage && stage->disableAssist == 1;
  InitBound();
  // ShowFirst has set updateOnce by now, so a quit noted earlier goes through this time.
  if (run.WaiteQuit) OnQuit(false);
}

void UIManager::StartCountDownDisplay() {
  constexpr float kGraphic = 5;  // seconds that its picture takes
  IsInCountDown = true;
  float count = RzConfig::Instance().WorldGlobalCfg.race_begin_count_time;
  run.startCountDownTimer = count;
  // The second in progress counts as already played: from 5.5 the first sound comes when the timer
  // falls below 5.
  run.prevCountDownSec = static_cast<int>(count);
  // The timer above is set already, so the sounds run even where the picture is left out.
  if (!IsInTutourial && TutourialId == kWithoutCountDown) return;
  // The picture should end with the count. Of 8 seconds, 3 pass before it starts; with 5 or less
  // it starts at once.
  if (count > kGraphic)
    StartRoutine(StartCountDown(count - kGraphic));
  else
    StartCountDownImpl();
}

void UIManager::StartCountDownForTutourial() {
  // A second call would set the timer back to its beginning.
  if (IsInCountDown) return;
  Show(NomalPanel, true);
  StartCountDownDisplay();
}

Routine UIManager::StartCountDown(float seconds) {
  co_yield Seconds(seconds);
  StartCountDownImpl();
}

void UIManager::StartCountDownImpl() {
  CameraManager* camera = RzVWorld::Instance().CarCamera;
  // Without the camera's countdown, the routine that brings back the corners is not started
  // either.
  if (!camera || run.isARMode) return;
  camera->StartCountDown();
  // As long as the picture runs; it goes together with kGraphic.
  StartRoutine(DelayShowCheckPointPanel(5));
}

Routine UIManager::DelayShowCheckPointPanel(float seconds) {
  co_yield Seconds(seconds);
  Show(checkPointPanelCtrl, Race().singleGameMode == SubMode_CheckPoint);
  activeLeftRightTopPanel();
}

void UIManager::UpdateCountDown() {
  if (run.startCountDownTimer < -1) return;
  // Without an introduction the menu's music would go on until the start. A film may come first.
  if (Time::deltaTime > 0 && !std::exchange(run.updateIntroSound, true)) PlayIntroSound();
  run.startCountDownTimer -= Time::deltaTime;
  // Rounds down, so -1 is reached as soon as the timer passes zero: 0.01 gives 0, and -0.01 gives
  // -1, the start. A long frame from 0.5 to -1.7 also ends at -1 and not at -2, so the start
  // signal is not lost.
  int second = run.startCountDownTimer <= -1 ? -1 : static_cast<int>(std::floor(run.startCountDownTimer));
  // Lets each second act once, in the frame in which it begins.
  if (std::exchange(run.prevCountDownSec, second) == second) return;
  switch (second) {
    case 4:
      Post("Stop_BGM");
      Post("Play_BGM_ReadyGo");
      return;
    case 2:
      // The engine starts two full seconds before the end, and the second clicks like the next
      // two.
      if (TutourialId != kWithoutCountDown) StartEngineSound();
      [[fallthrough]];
    case 1:
    case 0: Post("Play_countdown_click"); return;
    case -1:
      Post("Play_countdown_go");
      Post("Play_Crowd");
      return;
    default: return;
  }
}

void UIManager::OnStartRace() {
  if (Canvas* canvas = Canvas::Of(&Owner())) canvas->Prepare();  // the lists have got their rows by now
  IsInCountDown = false;
  // Before HideReplayUI below, which reads it.
  IsRaceStart = true;
  // A machine that stalled is still counting, and its engine may be off.
  run.startCountDownTimer = std::min(run.startCountDownTimer, 0.0f);
  if (TutourialId != kWithoutCountDown) StartEngineSound();
  if (CameraManager* camera = RzVWorld::Instance().CarCamera) camera->EndCountDown();
  Show(beginAccumBarCtrl, false);
  Show(BeginEffectRoot, false);
  // FirstUpdate hid the speed, the laps and the remaining time; here they return as far as the
  // mode has them.
  if (!IsInTutourial) Show(speedTextRoot, true), ShowSubModePanels();
  // A lesson may hold this button back beyond the start by clearing the flag.
  if (run.showDriftButtonWhenStart) Show(DriftRoot, true);
  Show(PlayerNameParent, true);
  Show(ScreenHeadRoot, true);
  Show(driftModePanelCtrl, Race().singleGameMode == SubMode_Drift);
  if (roleSkillPanel && roleSkillPanelCtrl && roleSkillPanelCtrl->isHasSkill) {
    Show(roleSkillPanel, true);
    roleSkillPanelCtrl->OnRaceStart();
  }
  // After the lines above, which have just shown parts that a replay hides.
  if (IsInReplay) HideReplayUI();
  PlayBGMSound();
}

void UIManager::PlayIntroSound() {
  // A track without a sound of its own posts nothing, here and for its music.
  if (auto track = ConfigHelper::GetTrackById(Race().trackId); track && !track->introSound.empty())
    Post(track->introSound.c_str());
}
void UIManager::PlayBGMSound() {
  if (auto track = ConfigHelper::GetTrackById(Race().trackId); track && !track->bgmSound.empty())
    Post(track->bgmSound.c_str());
}

void UIManager::OnSkipTrackIntro() {
  RzGame::Instance()->OnSkipTrackIntro();
  if (CameraManager* camera = RzVWorld::Instance().CarCamera) camera->StopStartPath();
}

void UIManager::StartEngineSound() {
  if (Rondel* kart = RzVWorld::Instance().main_player) kart->StartEngineSound();
}

void UIManager::OnBeginEngineChange(float value, int playerIdx) {
  // Changes from other karts, or after the start, do not move the bar.
  if (IsInCountDown && RzVWorld::Instance().IsSelf(playerIdx)) DoPreGameAcc(value);
}
void UIManager::DoPreGameAcc(float value) {
  if (beginAccumBarCtrl) beginAccumBarCtrl->SetPointValue(value);
}

// ---- lessons ----

SceneObject* UIManager::GetTutorialPrefab() const {
  // Looks at the direct children of the track for a name that contains "TutorialPrefab", so an
  // addition to the name does no harm, and then for its child "TutourialRoot". The two spellings
  // differ, and both must match the scene.
  const SceneObject* track = scenes::FindObject("TrackRoot");
  if (!track) return nullptr;
  for (Transform* child : track->GetTransform().Children())
    if (child->Name().find("TutorialPrefab") != std::string::npos)
      if (Transform* root = child->Find("TutourialRoot")) return &root->Owner();
  return nullptr;
}

void UIManager::SetLookBack(bool on) {
  if (!lookbackBtn) return;
  // Shows or hides the parent, and with it the button.
  if (Transform* parent = lookbackBtn->GetTransform().Parent()) Show(parent, on);
  lookbackBtn->SetIsActivated(on);
}

// A button that is hidden while a finger lies on it does not hear it go.
void UIManager::ReleaseHidden() {
  // A button that does not exist does not count as hidden, so nothing is released for it. Callers
  // come here after their last Show, or a button hidden later would stay pressed.
  auto isHidden = [](const auto& part) { return part && !IsShown(part); };  // with keys there are fewer buttons
  if (isHidden(leftButton)) onLeftUp();
  if (isHidden(RightButton)) onRightUp();
  if (isHidden(DriftRoot)) onDriftUp();
  if (isHidden(BreakRoot)) onBrakeUp();
  if (isHidden(SpecialSkillRoot)) onSpecialSkillUp();
  if (isHidden(lookbackBtn)) OnClickLookUp();
}

// Hides the controls that a lesson explains only later.
void UIManager::ShowLesson(bool controls) {
  Show(NomalPanel, true);
  // Without controls the root stays as it is.
  if (controls) Show(hudRoot, true);
  SetLookBack(false);
  for (const auto& part : {BreakRoot, SpecialSkillRoot, pauseButton, respawnButton}) Show(part, false);
}

void UIManager::activeHudUI_TutourialState1() {
  if (!IsInTutourial) return;
  ShowLesson(true);
  Show(beginAccumBarCtrl, false);
  Show(DriftRoot, false);
  // Else OnStartRace would bring back the button just hidden.
  run.showDriftButtonWhenStart = false;
  SetSpeedModUI(false);
  Show(useItemPanelCtrl, false);
  ReleaseHidden();
}

void UIManager::activeHudUI_TutourialState2() {
  ShowLesson(false);
  Show(DriftRoot, true);
  // Here the mode decides: the nitro panel appears in a speed race and is hidden in others.
  ShowSpeedMode();
  Show(useItemPanelCtrl, true);
  ReleaseHidden();
}

void UIManager::activeHudUI_TutourialState3() {
  ShowLesson(true);
  // This step is about the start: the drift button goes again, and the start bar and its effect
  // come.
  Show(DriftRoot, false);
  SetSpeedModUI(true);
  Show(useItemPanelCtrl, true);
  Show(beginAccumBarCtrl, true);
  Show(BeginEffectRoot, true);
  ReleaseHidden();
}

void UIManager::activeLeftRightTopPanel() {
  // A lesson with a number decides about its corners itself.
  if (TutourialId != 0) return;
  Show(LeftTopPanel, true);
  Show(RightTopPanel, true);
}

// Sets each control from the lesson's settings, on or off, so nothing of an earlier step is left.
// The panels that hold the controls come first, the release of hidden buttons last.
void UIManager::activeHudUI_FromSetting(const UIManagerButtonSetting& setting) {
  if (!IsInTutourial) return;
  Show(hudRoot, true);
  Show(NomalPanel, true);
  ShowRankAndMap();
  Show(leftButton, setting.showLeftRightButton);
  Show(RightButton, setting.showLeftRightButton);
  Show(beginAccumBarCtrl, setting.showBeginAccumBar);
  Show(BeginEffectRoot, setting.showBeginEffectButton);
  Show(DriftRoot, setting.showDriftButton);
  // Kept for OnStartRace; the line above is for now.
  run.showDriftButtonWhenStart = setting.showDriftButtonWhenStart;
  SetLookBack(setting.showLookbackButton);
  Show(BreakRoot, setting.showBrakeButton);
  Show(SpecialSkillRoot, setting.showSpecialSkillButton);
  Show(useItemPanelCtrl, setting.showToolButton);
  Show(pauseButton, setting.showPauseButton);
  Show(respawnButton, setting.showRespawnButton);
  SetSpeedModUI(setting.showSpeedNitroPanel);
  Show(speedTextRoot, setting.showSpeedValue);
  Show(comboPanelCtrl, setting.showComboPanel);
  Show(LeftTopPanel, setting.showLeftTop);
  Show(RightTopPanel, setting.showRightTop);
  ReleaseHidden();
}

// Undoes what a lesson may have left behind, in whatever step it ended: a pause, a held drift,
// bullet time, a locked drift button.
void UIManager::OnTutourialEnd() {
  if (run.isPauseUpdate) {
    RzGame::Instance()->ResumeGame();
    Resume();
  }
  if (isAutoHoldDrift) ResetAutoDrift();
  LeaveBulletTime();
  SetDriftButtonEnable(true);
  // The finish has hidden the HUD, and the controls must not come back over it.
  if (run.isGameFinish) return;
  // A lesson that was cut short may have had the computer drive, or another camera look.
  RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_END_MANAGED), 0, 0);
  if (CameraManager* rig = RzVWorld::Instance().CarCamera) rig->RestoreCamera();
  // Switches on what a normal race has. The start bar and its effect are not named here and keep
  // the default of the struct.
  UIManagerButtonSetting all;
  all.showLeftRightButton = all.showDriftButton = all.showDriftButtonWhenStart = all.showToolButton = true;
  all.showLookbackButton = all.showBrakeButton = all.showSpecialSkillButton = all.showPauseButton = true;
  all.showRespawnButton = all.showSpeedValue = all.showComboPanel = all.showLeftTop = all.showRightTop = true;
  all.showSpeedNitroPanel = IsSpeedRace();
  // Returns without effect unless IsInTutourial is still set, so the flag may be cleared only
  // after this.
  activeHudUI_FromSetting(all);
}

static const Description startOperations(
    [] {
      using U = UIManager;
      // Both are reached by these strings, which must stay as they are when a method is renamed.
      Describe<U>()
          .Operation("OnSkipTrackIntro", &U::OnSkipTrackIntro)
          .Operation("OnSwitchMinimapRank", &U::OnSwitchMinimapRank);
    },
    true);
