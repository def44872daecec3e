/*
 * Sets up the race HUD and drives it frame by frame. Awake resets the state of the run, connects
 * the buttons and decides from the game's type and the course what is shown. Update then looks
 * after pausing and the intro, and goes on to input and displays only while the HUD is active and
 * its update isn't paused. In replays the controls follow the replayed kart; otherwise the keys
 * are read and the input is composed. Voice buttons and the registration of the fields by name
 * make up the rest.
 */
#include "hud/UIManager.h"

#include "config/LocalizationMgr.h"
#include "core/App.h"
#include "core/Log.h"
#include "engine/Animator.h"
#include "engine/AsyncOperation.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/CourseLesson.h"
#include "hud/ExamVideoPanelCtrl.h"
#include "hud/FinishCountDownCtrl.h"
#include "hud/Goals.h"
#include "hud/HudTools.h"
#include "hud/MiniMapCtrl.h"
#include "hud/NitroPanels.h"
#include "hud/RacePanels.h"
#include "hud/RaceTools.h"
#include "hud/RankPanelCtrl.h"
#include "hud/ScorePanels.h"
#include "hud/SettingPanelCtrl.h"
#include "hud/SkillPanels.h"
#include "hud/SmallPanels.h"
#include "hud/TouchLayouts.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchPads.h"
#include "platform/YIM.h"
#include "race/MainGameManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"

using namespace engine;
using namespace hud;
using enum RzInGameType;
using LuaSystem::LuaUtil;

void UIManager::Awake() {
  instance_ = this;
  // Only the HudInput part of this object is reset; the elements declared elsewhere in it keep
  // their values.
  static_cast<HudInput&>(*this) = {};
  run = {};
  IsInCountDown = IsRaceStart = false;
  RzInGameType type = Race().inGameType;
  IsInReplay = type == IGT_Replay || type == IGT_LevelReplay;
  bool isNetGame = type == IGT_Lan || type == IGT_Wan;
  if (settingPanelCtrl) {
    Show(settingPanelCtrl, false);
    settingPanelCtrl->SetCtrlSelect(MainGameManager::Instance().GameCtrlSelect());
  }
  Show(disconnectPannel, false);
  ResetAllHud();
  if (useItemPanelCtrl) {
    used_[0] = useItemPanelCtrl->EventClickSkill.Connect(this, [this] { OnClickSkill(); });
    used_[1] = useItemPanelCtrl->EventClickUpSkill.Connect(this, [this] { OnDragUpSkill(); });
    used_[2] = useItemPanelCtrl->EventClickDownSkill.Connect(this, [this] { OnDragDownSkill(); });
  }
  const SceneObject* lessons = scenes::FindObject("TrackRoot/TutorialPrefab/TutourialRoot");
  // A course without this object has no lesson, and IsInTutourial stays false. So does a lesson
  // that isn't ready; if it is switched on, the log says so.
  const auto* lesson = lessons ? lessons->GetComponent<CourseLesson>() : nullptr;
  if (lesson && lesson->enableTutourial && !lesson->IsReady())
    Log::LogError("the lesson of course {0} has no first step: the race begins without it", Race().trackId);
  IsInTutourial = lesson && lesson->IsReady();
  Show(skipButton, !isNetGame);
  if (sceneNameRoot)
    Write(sceneName, LocalizationMgr::GetTextById("Track_" + std::to_string(Race().trackId)).value_or(""));
  if (wifiPanelCtrl) wifiPanelCtrl->SetEnable(isNetGame);
  pingMax = LuaSystem::LuaValue::Get<int>("PingMax");
  SetSpeedModUI(false);
  RefreshPingDisplay(true);
  SetUpVoiceButtons();
  Show(driftTrailEffect, false);
  // The two handlers are set only if both objects exist.
  if (objArShare && objArQuit) {
    mygui::EventTriggerListener::Get(objArShare.Get(), true)->onDown = [this](SceneObject* b) { OnClickArShare(b); };
    mygui::EventTriggerListener::Get(objArQuit.Get(), true)->onDown = [this](SceneObject* b) { OnClickArQuit(b); };
  }
}

void UIManager::OnClickArShare(SceneObject*) { LuaUtil::CallMethod("ARControl", "OnShareArRace"); }
void UIManager::OnClickArQuit(SceneObject*) { LuaUtil::CallMethod("ARControl", "OnQuitArRace"); }

void UIManager::OnDestroy() {
  // A newer HUD may have run Awake before this one is destroyed. Then instance_ already points to
  // it and must stay.
  if (instance_ == this) instance_ = nullptr;
}

// ---- voice ----

static void SetLook(const Button* button, Sprite* look) {
  if (button) SetSprite(button->GetComponent<Image>(), look);
}

// The buttons for microphone and speaker are shown only while the player is in a voice channel.
void UIManager::SetUpVoiceButtons() {
  if (!microphoneBtn || !speakerBtn) return;
  const std::shared_ptr<YIM>& voice = App::yimManager;
  // Without a voice service, a user name or a channel, both buttons are hidden and nothing is
  // connected.
  bool talks = voice && !voice->GetUserName().empty() && voice->IsInTalkChannel();
  Show(microphoneBtn, talks);
  Show(speakerBtn, talks);
  if (!talks) return;
  voice_[0] = microphoneBtn->onClick.event.Connect(this, [this] { OnClickMicrophoneBtn(microphoneBtn); });
  voice_[1] = speakerBtn->onClick.event.Connect(this, [this] { OnClickSpeakerBtn(speakerBtn); });
  // Looks and speaker start switched off together, so the first click on the speaker switches it
  // on.
  SetLook(speakerBtn, speOffImg);
  SetLook(microphoneBtn, micOffImg);
  voice->SetSpeakerStatus(false);
}

void UIManager::OnClickMicrophoneBtn(Button* btn) {
  const std::shared_ptr<YIM>& voice = App::yimManager;
  // While the speaker is off, clicks on the microphone do nothing.
  if (!voice || !voice->SpeakerOn()) return;
  bool on = !voice->MicrophoneOn();
  SetLook(btn, on ? micOnImg : micOffImg);
  voice->SetMicrophoneStatus(on);
}

// Switches the microphone, too.
void UIManager::OnClickSpeakerBtn(Button* btn) {
  const std::shared_ptr<YIM>& voice = App::yimManager;
  if (!voice) return;
  bool on = !voice->SpeakerOn();
  SetLook(btn, on ? speOnImg : speOffImg);
  // Both buttons take the speaker's new state. With the speaker on, the microphone can then be
  // switched by itself.
  SetLook(microphoneBtn, on ? micOnImg : micOffImg);
  voice->SetSpeakerStatus(on);
}

Camera* UIManager::UICamera() {
  if (!uicam)
    if (Transform* found = GetTransform().Find("UICamera")) uicam = found->GetComponent<Camera>();
  // It draws nothing. It sees the canvas as it lies on the screen, a unit for each pixel. It lies on the canvas itself,
  // which takes it along when the screen changes.
  if (uicam && !uicam->Enabled()) {
    // On a screen of 1920 by 1080 the middle is 960, 540. An orthographic size is half the visible
    // height, so 540 shows 1080 units, one for each pixel. A camera that is enabled keeps its own
    // place.
    Vector2 middle = Screen::Size() * 0.5f;
    uicam->orthographicSize = middle.y;
    uicam->GetTransform().SetPosition({middle.x, middle.y, -100});
    uicam->GetTransform().SetRotation({});
  }
  return uicam;
}

void UIManager::Update() {
  if (!frame::IsFocused()) LostFocusPause();  // perhaps since the race loaded
  PauseByKey();
  // The state is tested first, so the flag is set only once the intro has begun. After that the
  // banner and its sound don't start again until Awake resets run.
  if (Race().inGameState == RzInGameState::IGS_TrackIntro && !std::exchange(run.updateIntroSound, true)) {
    Show(sceneNameRoot, true);
    if (auto* banner = sceneNameRoot ? sceneNameRoot->GetComponent<Animator>() : nullptr) banner->SetTrigger("Show");
    PlayIntroSound();
  }
  // The return key presses it.
  if (IsShown(skipButton) && !run.isInPause) EventSystem::Select(skipButton);
  // What stands above also runs while the HUD is inactive: pausing, the intro and the skip button.
  if (!run.isHUDActive) return;
  // Counts frames down to a respawn: from 3, two frames lower it to 2 and 1, and the third sets
  // the control bit. At 0 it rests.
  if (doAssistRespawn >= 1 && --doAssistRespawn == 0) ctrl |= CTL_RESPAWN;
  FirstFrame();
  // Everything below is left out while this pause lasts, the displays too.
  if (run.isPauseUpdate) {
    // A lesson stands still until a button is pressed. Keys that are let go meanwhile must not stay down either.
    if (IsInTutourial) DriveByKeys();
    return;
  }
  if (run.hud_type == CtrlType_LeftRight) UpdateHudTypeLeftRight();
  if (IsInReplay) {
    // The player's own input must not mix with the replay, so the control word is emptied, with
    // any respawn bit set above.
    ctrl = 0;
    UpdateHudFromCtrl();
  } else {
    // keysDrive tells whether the keys drove in the frame before. So ReleaseKeys runs only in the
    // first frame of a pause, and keys held when it began don't stay down.
    if (!run.isInPause)
      DriveByKeys();
    else if (run.keysDrive)
      ReleaseKeys();
    run.keysDrive = !run.isInPause;
    ComposeInput();
  }
  UpdateDisplays();
  // Dropping the finished operation keeps the message from being logged again in every frame.
  if (loadGameResult && loadGameResult->isDone) {
    Log::LogInfo("<color=yellow>Load(GameResult)</color>");
    loadGameResult = nullptr;
  }
}

void DescribeHud() {
  using U = UIManager;
  // Makes a base's field one of the HUD, so that its offset counts from there.
  auto own = []<class F, class Part>(F Part::*member) -> F U::* { return member; };
  Describe<U> hud("UIManager", "Component");
// Each entry of the list becomes a field registered under its own name, so an element added there
// needs no line here. The macro is undefined afterwards, so that the list can be included
// elsewhere with another meaning.
#define ELEMENT(type, name) hud.Field(#name, own(&U::name));
#include "hud/HudElements.def"
#undef ELEMENT
  hud.Field("hudCtrls", own(&U::hudCtrls))
      .Field("keepFree", own(&U::keepFree))
      .Field("screenEffects", own(&U::screenEffects))
      .Field("rankTexture", own(&U::rankTexture))
      .Field("rankSelfTexture", own(&U::rankSelfTexture))
      .Field("offset", &U::offset)
      .Field("IsUpdateHead", &U::IsUpdateHead)
      .Field("btnDriftShrinkScaler", &U::btnDriftShrinkScaler)
      .Field("btnDriftPressScaler", &U::btnDriftPressScaler)
      .Field("btnDriftNoPressScaler", &U::btnDriftNoPressScaler)
      .Field("btnCtrlPressScaler", &U::btnCtrlPressScaler)
      .Field("btnCtrlNoPressScaler", &U::btnCtrlNoPressScaler)
      .Field("FinishGameDelay", &U::FinishGameDelay)
      .Field("finishAnimeTime", &U::finishAnimeTime)
      .Field("replay_kart_display_delay_time", own(&U::replay_kart_display_delay_time))
      .Field("_realName", &U::_realName)
      .Field("steer", own(&U::steer))
      .Field("ctrl", own(&U::ctrl));
}
static const engine::Description hudTypes(&DescribeHud);
