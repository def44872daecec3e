// The race HUD: what the player sees of the race, and all that he tells it. One for each race scene; it sleeps in its
// template until the player's kart stands, and is shown by the race when the course has been introduced. What karts and
// the race tell it is explained in kart/RaceDisplay.h.
//
// One file for each concern, which also describes the operations that content reaches there: UIManager.cpp sets it up,
// HudControls.cpp makes the control word, HudKeyboard.cpp drives with keys, HudPad.cpp lets a finger slide from button
// to button, HudLayouts.cpp places the controls, HudStart.cpp shows it and counts down, HudDisplays.cpp has the
// numbers, the item and the skill, HudNames.cpp who is where, HudMarkers.cpp who comes from behind, HudPause.cpp pause
// and messages, HudRaceOver.cpp the end and the ways out, HudOtherEnds.cpp those of rarer races.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"
#include "kart/RaceDisplay.h"
#include "setup/RankRows.h"

namespace engine {
class Animator;
struct AsyncOperation;
class Button;
class Camera;
class Image;
class Sprite;
class Text;
}  // namespace engine

class BeginAccumBarCtrl;
class BrixTouchButton;
class BrixTouchTouchPad;
class CheckPointPanelCtrl;
class ComboPanelCtrl;
class DebugPanel;
class DriftModePanelCtrl;
class DuelModePanelCtrl;
class ExamVideoPanelCtrl;
class FinishCountDownCtrl;
class HUD_Type_0;
class InGameHud;
class LapInfoPanelCtrl;
class MiniMapCtrl;
class RankPanelCtrl;
class RemainTimePanelCtrl;
class RoleSkillPanelCtrl;
class SettingPanelCtrl;
class SkillTipHudCtrl;
class SpeedNitroPanelCtrl;
class StarConditionPanelCtrl;
class StoryManager;
class TipViewCtrl;
class ToolTipUI;
class TotalTimePanelCtrl;
class TrainingResPanelCtrl;
class UIManagerBtnPos;
class UseItemPanelCtrl;
class WifiAnimeCtrl;
class WifiPanelCtrl;

enum class RzGameResultSceneType;

enum class TutorialKey {
  None,
  Key_LeftButton,
  Key_RightButton,
  Key_DriftButton,
  Key_ToolButton,
  Key_ToolDownButton,
  Key_SpecialButton,
  Key_BeginButton
};

// What a lesson shows of the HUD.
struct UIManagerButtonSetting {
  bool showLeftRightButton = false, showBeginAccumBar = false, showBeginEffectButton = false, showDriftButton = false,
       showDriftButtonWhenStart = false, showToolButton = false, showLookbackButton = false, showBrakeButton = false,
       showSpecialSkillButton = false, showPauseButton = false, showRespawnButton = false, showSpeedNitroPanel = false,
       showSpeedValue = false, showComboPanel = false, showLeftTop = false, showRightTop = false;
};

// The parts of the template.
struct HudElements {
#define ELEMENT(type, name) engine::Ref<type> name;
#include "hud/HudElements.def"
#undef ELEMENT
  std::vector<engine::Ref<engine::SceneObject>> hudCtrls;                 // the layouts of the steering
  std::vector<engine::Ref<engine::SceneObject>> keepFree;                 // what names of racers never lie on
  std::vector<engine::Ref<engine::SceneObject>> screenEffects;            // by the camera's numbers; some may be none
  std::vector<engine::Ref<engine::Sprite>> rankTexture, rankSelfTexture;  // badges of the others and the player's own
};

// What the player's hands say.
struct HudInput {
  uint32_t ctrl = 0;          // of RzCtrl
  engine::Vector2 joy_stick;  // x: -1 left to 1 right
  uint8_t steer = kSteerStraight;
  bool isAutoHoldDrift = false;  // a lesson drifts for him
  uint32_t autoDriftFlag = 0;
  int forceDirButtonTouch = 0, forceSpecialButtonTouch = 0, forceToolButtonTouch = 0;
  int doAssistRespawn = 0;  // frames until he is put back on the road
  bool driftButtonEnabled = true;
  float disableJumpBtnTime = 0.2f;  // seconds after the start in which the player cannot jump yet
};

// What begins anew with each race scene.
struct HudRun {
  bool isHUDActive = false, updateOnce = false, isPauseUpdate = false;
  int isPauseLateUpdate = 0;  // 1: taps are kept for one more frame; 2: until the controls go on
  bool isStoryMode = false, isEnterStoryMode = false, isARMode = false, isGameFinish = false, isInPause = false;
  bool isDisalbeAssist = false, showDriftButtonWhenStart = true, WaiteQuit = false, updateIntroSound = false;
  bool isMinimapShowing = false, secLapShow = false, lastLapShow = false, recordShown = false;
  int hud_type = 0;
  bool keysSteer = false, keysDrive = false;
  std::set<TutorialKey> heldByKeys;  // buttons
  // Two pads: what is down, both sides in one number, and the side of the drift that the second one began.
  bool isLeftCtrlDown = false, isRightCtrlDown = false;
  int type5StateMask = 0, do_drift_dir = 0;
  float startCountDownTimer = -2;  // seconds; below -1: none
  int prevCountDownSec = -2;
  float lastTargetSpeed = 0, chaseSpeed = 0, speedDisplayTimer = 0;  // km/h, seconds that it has been steady
  int shownSpeed = -1;
  int64_t pingTime_ = 0;
  double FinishCountDownTime = 0, FinishSelfTime = 0;  // on the clock
};

class UIManager : public RaceDisplay, public HudElements, public HudInput {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;
  using Vector2 = engine::Vector2;
  using Vector3 = engine::Vector3;
  using VoidDelegate = std::function<void(SceneObject* clicked)>;
  using OnNetWeakCallback = engine::Event<bool>;

  // The area of a control, in the world. Its edges belong to it.
  struct CtrlBound2D {
    Vector2 leftbottom, righttop;
    bool IsInBound(int x, int y) const { return IsInBound(Vector2{static_cast<float>(x), static_cast<float>(y)}); }
    bool IsInBound(Vector2 place) const {
      return leftbottom.x <= place.x && place.x <= righttop.x && leftbottom.y <= place.y && place.y <= righttop.y;
    }
  };

  using OwnerResultData = ::OwnerResultData;
  using OwnerTeamData = ::OwnerTeamData;
  using NewMatchRankPlayerData = ::NewMatchRankPlayerData;
  using NewMatchRankResultData = ::NewMatchRankResultData;
  using WorldChallengeResultData = ::WorldChallengeResultData;

  // Of the present race scene; none outside of races.
  static UIManager* Instance() { return instance_; }

  // ---- what others read ----
  bool IsInCountDown = false, IsRaceStart = false, IsInReplay = false;
  int pingMax = 0;  // milliseconds; above, the connection is weak
  OnNetWeakCallback onNetWeakCallback;
  static inline engine::Event<int> SectionLeft;     // half-way, which counts as lost; its number
  bool IsInPause() const { return run.isInPause; }  // the pause menu, or something else that stops everything
  bool IsGameFinish() const { return run.isGameFinish; }
  engine::Camera* UICamera();
  SceneObject* GetTutorialPrefab() const;
  static CtrlBound2D BoundOf(const SceneObject* control);  // empty without one

  // ---- what karts and the race tell it, as kart/RaceDisplay.h explains ----
  void Prepare() override;
  void OnCreateNameUI(int playerIdx) override;
  void activeHudUI(bool isStoryMode) override;
  bool BeginStory(int sectionId) override;
  void InitExamVideoPanel(const RzSectionUnitCfg& exam) override;
  void OpenExamVideoPanel_FirstTime() override;
  void SetFulScreenFade(bool show) override;
  void OnStartRace() override;
  void OnUpdateSkillInfo(int toolId, int attackerIdx, std::span<const int16_t> targets) override;
  void OnHandleFinishCountDown(int count, int rank) override;
  void OnHandleAfterCountDownFinishRaceSingleGame() override;
  void OnHandleAfterCountDownFinishRaceWanGame() override;
  void SaveGhostFile() override;
  void OnSpeedAccumDisplay(float value, int playerIdx) override;
  void OnHandleRankInGame(int prevRank, int rank, int playerIdx) override;
  void OnBeginEngineChange(float value, int playerIdx) override;
  void OnUpdateHeadInfoPos(int playerIdx, Vector3 realPos, float dist, float onRoadDis, bool isShow,
                           Transform* ownerTrans) override;
  void OnHandleSkillChange(int prevToolId, int curToolId, bool randShow, int playerIdx, int curToolNum) override;
  void OnHandleSkillNum(int num, int playerIdx) override;
  void StartItemCD(float seconds) override;
  void InitRoleSkill(const RzRoleSkillUnitCfg& skill) override;
  void SetRoleSkillData(float startTimer, float rechargeTimer, float inuseTimer, float clickTimer, int16_t num,
                        const RzRoleSkillUnitCfg& skill) override;
  void SetSpecialSkillState(bool enable) override;
  void SetInPelhamNightmare(bool enable) override;
  void SetElephantSkillEffect(bool show) override;
  void SetWendleSkillEffect(bool show) override;
  void PlayBrumblySkillEffect() override;
  void UpdateDriftScore(int score, int sectionScore, int level, float value, float nextLevel) override;
  void UpdateCheckPointNum(int num) override;
  void ShowCombo(int combo, RzComboType reason) override;
  void ShowComboNitro() override;
  void ShowPerfectBegin() override;
  void ShowPaint(int paintId) override;
  void SetScreenEffect(int which, bool enable) override;
  void SetReversePanel(bool wrongWay) override;
  void ShowStanding() override;
  void OnSelfFinishRace() override;
  void OnUpdateHitTipUI(int key, int targetId, Transform* item) override;
  void OnShowHitTipOrNot(int key) override;
  bool HasReachedGoals() const override;

  // ---- the controls; content binds them to these ----
  void onTouchMove(Vector2 direction);
  void onTouchMoveEnd();
  void onLeftDown();
  void onLeftUp();
  void onRightDown();
  void onRightUp();
  void OnSteerUpdate(uint8_t st);
  void onDriftDown();
  void onDriftUp();
  void onLeftDriftDown() { ctrl |= CTL_DRIFT_LEFT; }
  void onRightDriftDown() { ctrl |= CTL_DRIFT_RIGHT; }
  void onBrakeDown() { Brake(true); }
  void onBrakeUp() { Brake(false); }
  void onBeginEffectDown() { Rev(true); }
  void onBeginEffectUp() { Rev(false); }
  void onSpecialSkillDown() { UseSpecialSkill(true); }
  void onSpecialSkillUp() { UseSpecialSkill(false); }
  void OnRoleSkillBtnDown();
  void onRoleSkillBtnUp() { ctrl &= ~CTL_ROLE_SKILL; }
  void OnClickSkill();
  void OnDragUpSkill() { UseItem(CTL_FORWARD_USE_ITEM); }
  void OnDragDownSkill() { UseItem(CTL_BACKWARD_USE_ITEM); }
  void OnDragSkill() { SteerByStick(); }
  void OnDragSkillBtn(SceneObject* source) {}
  void OnItemButtonPressed() {}
  void ResetItemCtrl() { UseItem(0); }
  void ResetSkillIcon() { ResetSkillGUI(); }
  void OnShowRealSkillIcon();
  void OnClickLookBack() { LookBack(true); }
  void OnClickLookUp() { LookBack(false); }
  void OnReset();
  void OnClickAssist();
  void DoAssistRespawn() { doAssistRespawn = 2; }
  void OnSkipTrackIntro();
  // One finger that slides over the buttons.
  void OnSpecialCtrl_TouchDown();
  void OnSpecialCtrl_TouchUp();
  // Two pads.
  void OnLeftCtrl_TouchDown() { TouchPads(true, run.isRightCtrlDown); }
  void OnLeftCtrl_TouchUp() { TouchPads(false, run.isRightCtrlDown); }
  void OnRightCtrl_TouchDown() { TouchPads(run.isLeftCtrlDown, true); }
  void OnRightCtrl_TouchUp() { TouchPads(run.isLeftCtrlDown, false); }
  void OnLeftCtrl_Move(Vector2 position);  // only writes to the log
  void OnRightCtrl_Move(Vector2 position) { OnLeftCtrl_Move(position); }
  // Layouts.
  static constexpr int CtrlType_LeftRight = 2;  // two pads
  template <int layout>
  void OnCtrlChange(bool isOn) {
    if (isOn) ChooseLayout(layout);
  }
  void OnToolSideChanged() { RefreshHudType(); }
  void OnSwitchMinimapRank();

  // ---- pause, messages, network, driving test ----
  void OnPause();
  void OnResume();
  void EnterBulletTime();
  void LeaveBulletTime();
  void OpenExamVideoPanel();
  void CloseExamVideoPanel();
  // Type 1 has a button, which calls `onOk`; 2 and 3 have none.
  void ShowTipView(int type, const std::string& msg, VoidDelegate onOk = {});
  void HideTipView();
  void CloseTip(SceneObject*) { HideTipView(); }
  void SetWifiStatus(bool isWeak);
  void ShowDisconnectMsgBox();
  // Stops the game until AllowControl: the server does not answer.
  void ForbidControl();
  void AllowControl();
  void OnDebugPannelBtnClick();
  // A story has ended.
  void activeHudUI_StoryEnd();
  void DestroyStoryRoot();

  // ---- lessons ----
  void EnterTutourialMode() { IsInTutourial = true; }
  void activeHudUI_FromSetting(const UIManagerButtonSetting& setting);
  void activeHudUI_TutourialState1();
  void activeHudUI_TutourialState2();
  void activeHudUI_TutourialState3();
  void activeLeftRightTopPanel();
  void StartCountDownForTutourial();
  void StartEngineSound();
  void Pause();  // the controls only
  void Resume();
  void ForceDirButtonTouch(int direction);
  void CancelForceDirButtonTouch();
  void ForceSpecialButtonTouch() { forceSpecialButtonTouch = 1; }
  void ForceHoldTutorialButton(TutorialKey key);
  BrixTouchButton* GetTutorialButton(TutorialKey key) const;
  void SetAutoDrift(int leftOrRight);
  void ResetAutoDrift();
  void SetDriftButtonEnable(bool enable) { driftButtonEnabled = enable; }
  // Gives back to the player whatever the lesson has kept from him.
  void OnTutourialEnd();

  // ---- the race on a table ----
  void activeHudUI_AR();
  void OnClickArShare(SceneObject* obj);
  void OnClickArQuit(SceneObject* obj);

  // ---- after the race ----
  void OnEndOperate();
  void OnHandleRaceErrorMsg(const std::string& msg);
  void OnHandleMatchGameRaceOver(bool isRank);
  void OnHandleTeamMatchGameRaceOver(bool isRank);
  // With those whom scripts have listed as for a match.
  void OpenPodium(bool isRank);
  void OnLuaHandleRaceOverNoAward();
  void OnShowLanClientGameRanking(const std::vector<OwnerResultData>& rows);
  void OnHandleRaceOverLanServerGame();
  void HideFinishCountDownPanel();
  void HideUIForGameFinish();
  void ShowIngameAfterFinish2();
  void OnTrainingResPanelClick(SceneObject* clicked);
  void OnWatchContinueClick(SceneObject* clicked);
  // Leaves the race and opens the scene that shows its result.
  void OnShowRankSwitchScene(const std::string& toScene);

  // ---- in the scene that shows the result ----
  // A name over each of the places; the player's own looks different.
  void OnCreateResultName(engine::Camera* cam, const std::vector<Vector3>& targetPos,
                          const std::vector<std::string>& names, int mainPlayerRankIdx);
  void UpdateResultName(engine::Camera* cam, const std::vector<Vector3>& targetPos);
  void OnHandleRaceOverLanServerGameAfterResult();
  void OnShowLanClientGameRankingAfterResult();
  void OnLuaHandleRaceOverNoAwardAfterResult();
  void OnSetRankSpirt(engine::Image* spObject, int idx, bool isSelf);

  // ---- the ways out ----
  // To the menu, from the result.
  void OnRankConfirmClick(SceneObject* clicked = nullptr);
  void FinishInGameToMenu();
  void OnTutourialContinueClick() { OnRankConfirmClick(); }
  void OnClickFinishBtn(SceneObject* clicked);
  // In the middle of a race.
  void OnQuit(bool force_immadiate);
  void OnQuitDirect();

  // ---- what it does by itself, file by file; nobody else has to call this ----
  // HudStart.cpp
  // Whoever watches a replay sees the clock, the pause button and what the driver presses, and nothing else that only a
  // driver needs. Called whenever the HUD has brought up its parts: with the countdown, and with the start.
  void HideReplayUI();
  void FirstUpdate();  // in the first frame in which the player sees the HUD
  void FirstUpdateForTutourial();
  engine::Routine StartCountDown(float seconds);
  void StartCountDownImpl();
  engine::Routine DelayShowCheckPointPanel(float seconds);
  void UpdateCountDown();
  void PlayIntroSound();
  void PlayBGMSound();
  void DoPreGameAcc(float value);
  void SetSpeedModUI(bool show);
  // HudKeyboard.cpp, HudLayouts.cpp
  void UpdateEditorControl() { DriveByKeys(); }
  void UpdateHudFromCtrl();
  void RefreshHudType();
  void SetJoyActive(int which);
  void ResetAllHud();
  void HandleCtrlState(bool left, bool right);  // which of the two pads are touched
  void UpdateHudTypeLeftRight();
  // HudPad.cpp
  void UpdateSpecialCtrlPanel();
  void InitBound();  // measures the buttons
  // `corners` as RectTransform::WorldCorners gives them.
  static void SetBound(CtrlBound2D& bound, const Vector3 (&corners)[4]);
  engine::Routine StartExpandDragBtn();
  // HudDisplays.cpp
  void UpdateSpeedText();
  void UpdateDuelModelPanel();
  void UpdateSlowMat();
  void UpdateLapHintObj();
  void FormatLapText();
  void RefreshPingDisplay(bool force);
  void InitRankInGameView();
  void ResetSkillGUI();
  void OnHandleUISkillNum(int num);
  void ShowBestRecord(float seconds);
  engine::Routine DelayCloseBestTimePanel(float t) { return DelayHideObj(t, BestTimePanel); }
  // HudNames.cpp
  // A racer's marker at the edge in place of his name, or the other way round.
  void OnShowScreenHeadUI(bool ret, int idx);
  void OnHandleOutOfCamera(int idx, Transform& owner, Vector3 headPos, float dist);
  // Where the ray from `center` along `dir` meets the edge of the screen, less `offset` pixels. (0, 0): nowhere.
  static Vector2 GetScreenEdgePos(Vector2 center, Vector2 dir, float offset);
  // HudPause.cpp
  StoryManager* CreateStoryRoot(SceneObject* storyTemplate);
  void CreateSkipStoryButton(SceneObject* buttonTemplate);
  void LostFocusPause();
  // Four fingers or F1 show what a developer wants to see.
  void UpdateDebugPanel();
  // UIManager.cpp
  void OnClickMicrophoneBtn(engine::Button* btn);
  void OnClickSpeakerBtn(engine::Button* btn);

  // ---- nothing to do ----
  // A boost is seen on the kart, the list of places follows OnHandleRankInGame, news about items ends by itself, and
  // the race itself tells when it begins.
  void OnSceneAction() {}
  void OnHandlePosLap(float distance, int playerIdx) override {}
  void UpdateRank() {}
  void ShowSpeedNitroCtrl(float seconds) override {}
  void ShowUseSecNitro() override {}
  void SkillInfoCellDisappear(int idx) {}
  bool VisibleHeadInfo() const { return true; }

  float offset = 50;  // pixels from the screen's edge to the markers there
  bool IsUpdateHead = true;
  std::string _realName;  // the name of the icon that OnShowRealSkillIcon shows
  // How large buttons are under a finger, and without one.
  float btnDriftShrinkScaler = 0.8f, btnDriftPressScaler = 1.2f, btnDriftNoPressScaler = 1, btnCtrlPressScaler = 1.4f,
        btnCtrlNoPressScaler = 1.2f;
  float FinishGameDelay = 3, finishAnimeTime = 3.5f;  // seconds

  void Awake() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;
  void OnApplicationPause(bool paused) override;

 private:
  friend void DescribeHud();
  friend class HudTest;

  // ---- the control word ----
  void ComposeInput();
  void SteerByStick();
  void Turn(BrixTouchButton* button, int side);
  void Brake(bool down);
  void Rev(bool down);
  void UseSpecialSkill(bool down);
  void UseItem(uint32_t direction);
  void LookBack(bool down);

  // ---- layouts ----
  void ChooseLayout(int layout);
  void SetLayout(int layout);
  void ShowPads(bool on);
  void TouchPads(bool left, bool right);
  void ReleaseKeys();
  void DriveByKeys();
  void PressByKeys(bool withSteering);
  void LetFingersThrough(bool on);
  BrixTouchButton* PadButton(int which) const;
  void SlideOver(int which, bool inside);
  void UpdateItemTouches(int x, int y);
  void ResetItemTouches();

  // ---- the start ----
  void Begin();
  void FirstFrame();
  void ShowFirst(bool counts);
  void StartCountDownDisplay();
  void ShowSubModePanels();
  void ShowGoals();
  void ShowRankAndMap();
  void ShowMap(bool map);
  void ReleaseHidden();
  void ShowLesson(bool controls);
  void SetLookBack(bool on);
  void Post(const char* event);

  // ---- displays ----
  void UpdateDisplays();
  void PlaceOnScreen(engine::RectTransform* tag, Vector2 screen);
  void KeepTagsApart();
  void PlaceMarkers(std::vector<engine::Rect>& taken);
  void LineUp(const std::vector<InGameHud*>& near);
  static bool IsSpeedRace();
  void ShowSpeedMode();
  void ShowNitroEffectInDrift();
  static engine::Routine DelayHideObj(float t, engine::Ref<SceneObject> obj);

  // ---- pause, driving test, voice ----
  bool IsFirstLesson() const { return IsInTutourial && TutourialId == 1; }
  void PauseByKey();
  void FillPauseMenu(const SettingPanelCtrl& menu) const;
  bool CanPause() const;
  void CarryGoals(bool toMenu);  // the pause menu shows them, too
  void SetBulletTime(float timeScale);
  void OpenExam(bool firstTime);
  void PauseVoice(bool pause);
  void SetUpVoiceButtons();

  // ---- the end ----
  void ShowResultScene(RzGameResultSceneType type, const char* scene);
  float SecondsToResult() const;
  engine::Routine _FinishCountDown(int maxCount);
  engine::Routine ShowIngameAfterFinish();
  engine::Routine OpenMatchResult(float wait, bool isRank, bool isTeam);
  engine::Routine SaveGhostFileProcess();
  engine::Routine waitChangeScene();
  void OnHandleTrainingGameRaceOver(float time, float record);
  void OnHandleWatchOver();
  engine::Routine DelayShowPanel(engine::Ref<SceneObject> panel, float time);
  float GetSelfRaceTime() const;  // seconds; -1: not finished
  // The same for any racer of a match, as the scripts have it. False when they have nothing about him.
  static bool GetResult_LuaData(int idx, float& race_time, bool& is_finish);
  void GotoGameResultScene(const std::string& toScene);
  void OnHandleMatchGameRaceOverAfterResult() {}  // matches open a view of the scripts instead
  void OnHandleTeamMatchGameRaceOverAfterResult() {}
  // Make room for the ranking: the scripts have it after an internet race, the race itself after all others.
  void OnShowRealRanking();
  void OnShowRanking_LuaData() { OnShowRanking(); }
  void OnShowRanking();
  void OnShowMatchOverInfo() { OnShowRealRanking(); }

  static inline engine::Ref<UIManager> instance_;
  HudRun run;
  // One finger that slides over the buttons.
  struct Pad {
    enum Button { LookBack, Brake, ItemUp, ItemDown, Item, Begin, Drift, Special, Count };
    bool isDown = false, isDriftTouchOnce = false;
    bool touched[Count] = {};
    CtrlBound2D bounds[Count], trail;  // in the world
  } pad;
  std::map<int, engine::Ref<InGameHud>> headNames, screenNames;  // by player
  std::vector<engine::Ref<InGameHud>> markerRow;                 // those of screenNames that one sees, from the left
  std::vector<engine::Ref<SceneObject>> resultNames;
  std::map<int, engine::Ref<ToolTipUI>, std::less<>, engine::Recycler<std::pair<const int, engine::Ref<ToolTipUI>>>>
      ToolHitDict;
  engine::Ref<engine::Camera> uicam;
  engine::Ref<SceneObject> storyRoot;
  std::shared_ptr<engine::AsyncOperation> loadGameResult;  // the scene that shows the result, on its way
  engine::Connection used_[3], voice_[2];
  engine::RoutineHandle expand_;  // while an item is held
};
