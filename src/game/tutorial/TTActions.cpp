// The small effects of a lesson's steps on the race and its HUD.
#include "camera/CameraManager.h"
#include "engine/Camera.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "tutorial/TTStateMachine.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace {

// The computer drives for the player, or gives the wheel back.
class TTAction_AIManaged : public TTAction {
 public:
  // Chooses the direction, not the moment: ctrlAtStart and ctrlAtEnd decide when the action runs.
  // Driving only for the length of one step takes two actions, one with true at its start and one
  // with false at its end.
  bool isManaged = false;
  void Act(bool) override {
    RzInputEvt event = isManaged ? RzInputEvt::IE_START_MANAGED : RzInputEvt::IE_END_MANAGED;
    RzGame::Instance()->AddInputEvent(static_cast<int>(event), 0, 0);
  }
};

// Enters or leaves bullet time according to startBullet, whether the step begins or ends. One
// action ticked for both moments would do the same thing twice, so entering and leaving need one
// action each.
class TTAction_BulletTime : public TTAction {
 public:
  bool startBullet = false;
  void Act(bool) override {
    if (UIManager* hud = lesson::Hud()) startBullet ? hud->EnterBulletTime() : hud->LeaveBulletTime();
  }
};

// Another camera; "Main" is that of the race.
class TTAction_CutScene : public TTAction {
 public:
  // Either "Main", the name of a scene object that has a camera on or below it, or empty when
  // changeCamera is already set.
  std::string cameraName;
  Ref<Camera> changeCamera;
  void Act(bool) override {
    bool isBack = cameraName == "Main";
    // The search runs only while changeCamera is empty. A camera set in the content therefore wins
    // over the name, and one found here is kept for the next time.
    if (!changeCamera && !isBack && !cameraName.empty())
      if (const SceneObject* found = scenes::FindObject(cameraName))
        changeCamera = found->GetComponentInChildren<Camera>();
    // The fade is asked for before the rig is looked at, so it comes even in a race that has no
    // camera rig.
    if (UIManager* hud = lesson::Hud()) hud->SetFulScreenFade(true);
    CameraManager* rig = RzVWorld::Instance().CarCamera;
    if (!rig) return;
    // "Main" gives the rig its own camera back and ignores changeCamera, even if one is set.
    isBack ? rig->RestoreCamera() : rig->ChangeToCamera(changeCamera);
  }
};

// Sets the drift button to the given state and leaves it so. Nothing here undoes it when the step
// ends; that takes a second action with the opposite value.
class TTAction_DriftButtonEnable : public TTAction {
 public:
  bool EnableDriftButton = true;
  void Act(bool) override {
    if (UIManager* hud = lesson::Hud()) hud->SetDriftButtonEnable(EnableDriftButton);
  }
};

// The race ends here.
class TTAction_FinishTutourial1 : public TTAction {
  void Act(bool) override {
    if (UIManager* hud = lesson::Hud()) hud->FinishInGameToMenu();
    // Written whether or not there is a HUD, and saved at once instead of waiting for a later
    // save.
    Preferences::SetInt("TutourialFinish", 1);
    Preferences::Save();
  }
};

// Shows just these parts of the HUD.
class TTAction_InGameUI : public TTAction, public UIManagerButtonSetting {
  void Act(bool) override {
    // The action is itself the settings object, by its second base class, so the HUD reads the
    // flags straight from the fields that the content has filled in.
    if (UIManager* hud = lesson::Hud()) hud->activeHudUI_FromSetting(*this);
  }
};

// Reports that the player has reached this point. Here the moment matters: on an object called
// "Turn", an action ticked for both start and end sends "Turn" and later "Turn(End)", with the
// same step numbers.
class TTAction_MarkStep : public TTAction {
 public:
  std::string gameType;
  int step = 0, subStep = 0;
  void Act(bool atEnd) override {
    mygui::UguiManager::SendMarkStep(gameType, step, subStep, Name() + (atEnd ? "(End)" : ""));
  }
};

// At the end it only stops the voice.
class TTAction_PlaySound : public TTAction {
 public:
  std::string evt;
  void Act(bool atEnd) override {
    // An empty event is what tells the lesson to stop its voice. An action without evt is skipped
    // altogether, so that it can't cut off a voice by accident; one that should only stop the
    // voice still needs some evt.
    if (!evt.empty()) TTStateMachine::PlayInScene(atEnd ? "" : evt);
  }
};

// Works in two ways. With a template and a parent it makes a new copy each time it acts and keeps
// the latest in spawnObj. Without one of them it only shows the object that the content has put in
// spawnObj.
class TTAction_SpawnObject : public TTAction {
 public:
  Ref<SceneObject> spawnTemplate, spawnObj;
  Ref<Transform> parent;
  void Act(bool) override {
    if (spawnTemplate && parent) {
      spawnObj = Instantiate(*spawnTemplate, parent);
      Transform& place = spawnObj->GetTransform();
      // The copy takes its place from the parent: position, rotation and scale that the template
      // had of its own are overwritten.
      place.SetLocalPosition({});
      place.SetLocalRotation({});
      place.SetLocalScale(kOne);
    }
    // Needed in both cases, since a template, and so its copy, may be switched off, as may an
    // object that already stands in the scene.
    if (spawnObj) spawnObj->SetActive(true);
  }
};

// Content may have it; it does nothing.
class TTAction_SpeedNitro : public TTAction {};

class TTAction_StartEngineSound : public TTAction {
  void Act(bool) override {
    if (UIManager* hud = lesson::Hud()) hud->StartEngineSound();
  }
};

// Starts or stops a chain beside the main one.
template <void (TTStateMachine::*what)(const TTStateMachine_SubMission*)>
class MissionAction : public TTAction {
 public:
  Ref<TTStateMachine> root;
  Ref<TTStateMachine_SubMission> subMission;
  void Act(bool) override {
    // Both references must be set. The machine then looks for the chain in its own subMissions and
    // ignores one that is not listed there.
    if (root && subMission) (root->*what)(subMission);
  }
  // Each method given as the template argument makes a type of its own, so starting and stopping
  // are described under separate names. The call is qualified because this function hides the
  // engine's function of the same name.
  static void Describe(const char* name) {
    engine::Describe<MissionAction>(name, "TTAction")
        .Field("root", &MissionAction::root)
        .Field("subMission", &MissionAction::subMission);
  }
};

class TTAction_UIState : public TTAction {
 public:
  int UIControlType = 0;
  // Values other than 1, 2 and 3, the default 0 among them, leave the HUD as it is.
  void Act(bool) override {
    UIManager* hud = lesson::Hud();
    if (!hud) return;
    if (UIControlType == 1) hud->activeHudUI_TutourialState1();
    if (UIControlType == 2) hud->activeHudUI_TutourialState2();
    if (UIControlType == 3) hud->activeHudUI_TutourialState3();
  }
};

void DescribeInGameUI() {
  using U = TTAction_InGameUI;
  // Makes a field of the settings one of the action, so that its offset counts from there.
  auto own = [](bool UIManagerButtonSetting::*flag) -> bool U::* { return flag; };
  // Each flag is described by hand, so a flag added to UIManagerButtonSetting needs a line here
  // too before the content can set it.
  Describe<U>("TTAction_InGameUI", "TTAction")
      .Field("showLeftRightButton", own(&U::showLeftRightButton))
      .Field("showBeginAccumBar", own(&U::showBeginAccumBar))
      .Field("showBeginEffectButton", own(&U::showBeginEffectButton))
      .Field("showDriftButton", own(&U::showDriftButton))
      .Field("showDriftButtonWhenStart", own(&U::showDriftButtonWhenStart))
      .Field("showToolButton", own(&U::showToolButton))
      .Field("showLookbackButton", own(&U::showLookbackButton))
      .Field("showBrakeButton", own(&U::showBrakeButton))
      .Field("showSpecialSkillButton", own(&U::showSpecialSkillButton))
      .Field("showPauseButton", own(&U::showPauseButton))
      .Field("showRespawnButton", own(&U::showRespawnButton))
      .Field("showSpeedNitroPanel", own(&U::showSpeedNitroPanel))
      .Field("showSpeedValue", own(&U::showSpeedValue))
      .Field("showComboPanel", own(&U::showComboPanel))
      .Field("showLeftTop", own(&U::showLeftTop))
      .Field("showRightTop", own(&U::showRightTop));
}

// The base type TTAction, with ctrlAtStart and ctrlAtEnd, is described in TTStateMachine.cpp; here
// it is referred to by its name alone.
void DescribeActions() {
  DescribeInGameUI();
  Describe<TTAction_AIManaged>("TTAction_AIManaged", "TTAction").Field("isManaged", &TTAction_AIManaged::isManaged);
  Describe<TTAction_BulletTime>("TTAction_BulletTime", "TTAction")
      .Field("startBullet", &TTAction_BulletTime::startBullet);
  Describe<TTAction_CutScene>("TTAction_CutScene", "TTAction")
      .Field("cameraName", &TTAction_CutScene::cameraName)
      .Field("changeCamera", &TTAction_CutScene::changeCamera);
  Describe<TTAction_DriftButtonEnable>("TTAction_DriftButtonEnable", "TTAction")
      .Field("EnableDriftButton", &TTAction_DriftButtonEnable::EnableDriftButton);
  Describe<TTAction_FinishTutourial1>("TTAction_FinishTutourial1", "TTAction");
  Describe<TTAction_MarkStep>("TTAction_MarkStep", "TTAction")
      .Field("gameType", &TTAction_MarkStep::gameType)
      .Field("step", &TTAction_MarkStep::step)
      .Field("subStep", &TTAction_MarkStep::subStep);
  Describe<TTAction_PlaySound>("TTAction_PlaySound", "TTAction").Field("evt", &TTAction_PlaySound::evt);
  Describe<TTAction_SpawnObject>("TTAction_SpawnObject", "TTAction")
      .Field("spawnTemplate", &TTAction_SpawnObject::spawnTemplate)
      .Field("parent", &TTAction_SpawnObject::parent)
      .Field("spawnObj", &TTAction_SpawnObject::spawnObj);
  Describe<TTAction_SpeedNitro>("TTAction_SpeedNitro", "TTAction");
  Describe<TTAction_StartEngineSound>("TTAction_StartEngineSound", "TTAction");
  // StartSubMission has two overloads, and the cast picks the one that takes a chain instead of a
  // name. StopSubMission has just one and needs no cast.
  MissionAction<static_cast<void (TTStateMachine::*)(const TTStateMachine_SubMission*)>(
      &TTStateMachine::StartSubMission)>::Describe("TTAction_StartMission");
  MissionAction<&TTStateMachine::StopSubMission>::Describe("TTAction_StopMission");
  Describe<TTAction_UIState>("TTAction_UIState", "TTAction").Field("UIControlType", &TTAction_UIState::UIControlType);
}
const Description actionTypes(&DescribeActions);

}  // namespace
