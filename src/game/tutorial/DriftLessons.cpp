// Steps that wait for a place on the track, or for a drift done right.
#include "core/Log.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "tutorial/TTState_UIDisplay.h"

using namespace engine;
using hud::Show;

namespace {

// ---- a place on the track ----

class TTState_TriggerPause : public TTStateBase {
 public:
  Ref<SceneObject> TriggerObject;
  bool pauseGame = false, teleportKart = false, shutdownKart = false, giveTool = false;
  // These are pairs by position: playerIdx {0, 2} with toolId {5, 7} gives tool 5 to player 0 and
  // tool 7 to player 2. If the lengths differ, nobody gets anything.
  std::vector<int> playerIdx, toolId;  // who gets what

  void Init() override {
    TTStateBase::Init();
    Show(TriggerObject, true);
    FindTrigger();
  }
  void ResetState() override {
    TTStateBase::ResetState();
    Show(TriggerObject, false);
    FindTrigger();
    if (trigger) trigger->isTriggered = false;
  }
  void Update() override {
    // A step with no trigger does not wait. It finishes in its first Update, where DoAction can
    // still pause the race but has nobody to act on.
    if (isFinish || (trigger && !trigger->isTriggered)) return;
    isFinish = true;
    DoAction();
  }

 private:
  void FindTrigger() { trigger = TriggerObject ? TriggerObject->GetComponent<TTTrigger>() : nullptr; }
  // The pause needs no trigger; what comes after it needs the object that set the trigger off.
  // That object may be a part below the kart, so the Rondel is looked for among its parents.
  // Without one, items are still given.
  void DoAction() {
    if (pauseGame) lesson::PauseRace();
    if (!trigger || !trigger->triggeredObj) return;
    auto* driver = trigger->triggeredObj->GetComponentInParent<Rondel>();
    if (teleportKart && driver) driver->DoTeleport();
    if (shutdownKart && driver) driver->DoShutdown();
    if (giveTool && playerIdx.size() == toolId.size()) GiveItems();
  }
  // All of them go through the first kart, which tells the simulation who gets them.
  void GiveItems() {
    // Player and tool share one number: tool 7 for player 2 is 7 + 2 * 256 = 519. A tool id has to
    // stay below 256, since 300 for player 0 would be the same number as 44 for player 1.
    constexpr int kPerPlayer = 256;
    for (size_t i = 0; i < toolId.size(); ++i) {
      Rondel* kart = RzVWorld::Instance().GetKart(0);
      if (!kart) continue;
      kart->AddTutorialTool(toolId[i] + playerIdx[i] * kPerPlayer);
      Log::LogInfo("AddTutorialTool");
      if (playerIdx[i] == 0) kart->PlayGetToolEffect();
    }
  }

  Ref<TTTrigger> trigger;
};

// ---- a drift ----

// While it lasts, the HUD drifts to one side as soon as the button is held.
class DriftLesson : public TTStateBase {
 public:
  int leftOrRight = -1;                      // -1 left, 1 right
  bool checkBlue = false, checkRed = false;  // the boost that is to be earned; red counts more

  void Init() override {
    TTStateBase::Init();
    if (UIManager* hud = lesson::Hud()) hud->SetAutoDrift(leftOrRight);
    kart = RzVWorld::Instance().main_player;
    timer = 0;
    phase = 0;
  }
  void ResetState() override {
    TTStateBase::ResetState();
    ResumeGame();
    EndDrift();
  }
  void Finish() override {
    EndDrift();
    TTStateBase::Finish();
  }

  // Only what this lesson itself has stopped goes on.
  void PauseGame() {
    // std::exchange gives the old flag back, so PauseRace is called on the change alone. Hold can
    // therefore call this in every frame in which the button is up.
    if (!std::exchange(isGamePaused, true)) lesson::PauseRace();
  }
  void ResumeGame() {
    if (std::exchange(isGamePaused, false)) lesson::ResumeRace();
  }

 protected:
  bool HasBoost() const {
    return kart && kart->CheckKartStatus(checkRed ? KS_DRIFT_BOOST_READY_2 : KS_DRIFT_BOOST_READY_1);
  }
  BrixTouchButton* DirectionButton(const UIManager& hud) const {
    return leftOrRight == 1    ? hud.GetTutorialButton(TutorialKey::Key_RightButton)
           : leftOrRight == -1 ? hud.GetTutorialButton(TutorialKey::Key_LeftButton)
                               : nullptr;
  }
  static void EndDrift() {
    if (UIManager* hud = lesson::Hud()) hud->ResetAutoDrift();
  }

  Ref<Rondel> kart;
  float timer = 0;  // real seconds in the second phase
  int phase = 0;
  bool isGamePaused = false;
};

// The race stands still whenever the player lets go too early, and once more when it is time to let go.
class TTState_DriftTeaching : public DriftLesson {
 public:
  Ref<SceneObject> UIClip_HoldButton, UIClip_ReleaseButton;

  void ResetState() override {
    DriftLesson::ResetState();
    Show(UIClip_HoldButton, false);
    Show(UIClip_ReleaseButton, false);
  }
  void Update() override {
    UIManager* hud = lesson::Hud();
    if (!hud || isFinish) return;
    phase == 0 ? Hold(*hud) : Release(*hud);
  }
  void CountIn(TTStateMachine& lesson) const override { lesson.EventOnFinishBlueDriftTeach(); }

 protected:
  // What a derived lesson can change in Hold: the turn that counts as right, whether the direction
  // button is pressed for the player, and whether the check of the drift button is suspended.
  virtual KartTurnStatus WantedTurn() const { return TS_DRIFT_LEFT; }
  virtual bool Steers() const { return true; }
  virtual bool Waits() const { return false; }

 private:
  void Hold(UIManager& hud) {
    // Tested before the buttons, so a boost that is ready ends this phase whatever is being
    // touched. The race stops here, and from the next frame Release waits for the player to let
    // go.
    if (HasBoost()) {
      phase = 1;
      Show(UIClip_HoldButton, false);
      return PauseGame();
    }
    const BrixTouchButton *drift = hud.GetTutorialButton(TutorialKey::Key_DriftButton),
                          *direction = DirectionButton(hud);
    if (!drift || !direction) return;
    // The direction is pressed for the player while the kart is not yet in the wanted drift and he
    // does not press it himself. Without a kart nothing is pressed.
    if (Steers() && kart && !kart->CheckTurnStatus(WantedTurn()) && !direction->IsOnTouch())
      hud.ForceDirButtonTouch(leftOrRight);
    if (Waits()) return;
    bool held = drift->IsOnTouch();
    if (held) {
      ResumeGame();
    } else {
      // Has to come before PauseGame, which sets isGamePaused. That way ten frames without the
      // button raise the event once, not ten times.
      if (parent && !isGamePaused) parent->EventOnDriftPause();
      PauseGame();
    }
    Show(UIClip_HoldButton, !held);
  }
  void Release(const UIManager& hud) {
    // Real seconds are added because the race stands still in this phase. While timer is still 0,
    // no release is accepted; after that, a button that is missing counts as released.
    timer += lesson::Seconds();
    const BrixTouchButton* drift = hud.GetTutorialButton(TutorialKey::Key_DriftButton);
    if (timer <= 0) return;
    bool held = drift && drift->IsOnTouch();
    Show(UIClip_ReleaseButton, held);
    if (held) return;
    ResumeGame();
    isFinish = true;
  }
};

// With a lesson in turning built in, which runs as a chain of its own.
class TTState_DriftTeachingEx : public TTState_DriftTeaching {
 public:
  Ref<TTTrigger> submission_Trigger;
  Ref<TTStateMachine_SubMission> submission_TurnRight;

  void Init() override {
    TTState_DriftTeaching::Init();
    turn = Turn::NotYet;
  }
  void Update() override {
    // Moves on by one stage at most in a frame, and before the base's Update, because Hold asks
    // Steers and Waits, which read turn. If either reference is empty, turn stays NotYet.
    if (submission_Trigger && submission_TurnRight) {
      if (turn == Turn::NotYet && submission_Trigger->isTriggered && submission_TurnRight->isActive)
        turn = Turn::Runs;
      else if (turn == Turn::Runs && submission_TurnRight->isFinish)
        turn = Turn::IsOver;
    }
    TTState_DriftTeaching::Update();
  }
  void CountIn(TTStateMachine& lesson) const override { lesson.EventOnFinishRedDriftTeach(); }

 private:
  enum class Turn { NotYet, Runs, IsOver };
  KartTurnStatus WantedTurn() const override { return leftOrRight == 1 ? TS_DRIFT_RIGHT : TS_DRIFT_LEFT; }
  bool Steers() const override { return turn == Turn::NotYet; }
  // Keeps Hold from pausing the race while the player is busy with the turn. At NotYet it waits
  // only if the inner chain is already active, at Runs it waits regardless, and at IsOver no
  // longer.
  bool Waits() const override {
    bool isActive = submission_TurnRight && submission_TurnRight->isActive;
    return turn != Turn::IsOver && (turn != Turn::NotYet || isActive);
  }

  Turn turn = Turn::NotYet;
};

// A finger that slides from one area to another in one go fires the nitro in the drift.
class TTState_CrazyDriftTeaching : public DriftLesson {
 public:
  Ref<BrixTouchTouchPad> speedNitroCtrlPad;
  Ref<RectTransform> startTransform, endTransform;  // also from the second to the first
  Ref<RectTransform> ptTransform;                   // follows the finger
  Ref<TTUIDisplayCondition> uiCondition;            // over when the finger has done it
  // Counted from the completed slide, as timer stands at 0 in phase 0. With 3, the lesson ends in
  // the first frame in which timer is above 3, boost or not.
  float holdBtnTime = 0;                            // seconds until the lesson is over all the same

  void Init() override {
    DriftLesson::Init();
    isStartTouched = isEndTouched = false;
  }
  void Start() override {
    // Measured once: an area that moves after Start is still tested at its old place.
    if (startTransform) startBound = UIManager::BoundOf(&startTransform->Owner());
    if (endTransform) endBound = UIManager::BoundOf(&endTransform->Owner());
  }
  void ResetState() override {
    DriftLesson::ResetState();
    phase = 0;
    timer = 0;
    isStartTouched = isEndTouched = false;
  }
  void Update() override {
    UIManager* hud = lesson::Hud();
    if (!hud) return;
    phase == 0 ? FollowFinger(*hud) : void(timer += lesson::Seconds());
    const BrixTouchButton* direction = DirectionButton(*hud);
    if (hud->GetTutorialButton(TutorialKey::Key_DriftButton) && direction && !direction->IsOnTouch())
      hud->ForceDirButtonTouch(leftOrRight);
    // A boost ends the lesson in either phase, so one that is earned without the slide counts too.
    if (!HasBoost() && timer <= holdBtnTime) return;
    isFinish = true;
    EndDrift();
  }
  void OnSpecialCtrl_TouchDown() { isTouchDown = true; }
  void OnSpecialCtrl_TouchUp() {
    // An up without a down before it is ignored. A real one forgets both areas, so a slide that
    // was broken off has to start anew.
    if (!std::exchange(isTouchDown, false)) return;
    Log::LogInfo("TouchUp");
    isStartTouched = isEndTouched = false;
  }

 private:
  void FollowFinger(UIManager& hud) {
    if (isTouchDown && speedNitroCtrlPad) {
      Vector3 at = speedNitroCtrlPad->lastTouchWorldPosition;
      int x = static_cast<int>(at.x), y = static_cast<int>(at.y);
      if (ptTransform) ptTransform->SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
      if (startTransform && startBound.IsInBound(x, y)) isStartTouched = true;
      if (endTransform && endBound.IsInBound(x, y)) isEndTouched = true;
    } else if (!isTouchDown) {
      for (const auto& area : {startTransform, endTransform})
        if (auto* image = area ? area->Owner().GetComponent<Image>() : nullptr) image->color = {};
    }
    if (!isStartTouched || !isEndTouched) return;
    // Ends the calls of FollowFinger, so what follows happens once for a completed slide: the hint
    // finishes, the tool button is held for the player, and the drift to leftOrRight is set again.
    phase = 1;
    if (uiCondition) uiCondition->Finish();
    hud.ForceHoldTutorialButton(TutorialKey::Key_ToolButton);
    hud.SetAutoDrift(leftOrRight);
  }

  bool isStartTouched = false, isEndTouched = false, isTouchDown = false;
  UIManager::CtrlBound2D startBound, endBound;
};

void DescribeLessons() {
  using P = TTState_TriggerPause;
  using D = DriftLesson;
  using T = TTState_DriftTeaching;
  using X = TTState_DriftTeachingEx;
  using C = TTState_CrazyDriftTeaching;
  Describe<P>("TTState_TriggerPause", "TTStateBase")
      .Field("TriggerObject", &P::TriggerObject)
      .Field("pauseGame", &P::pauseGame)
      .Field("teleportKart", &P::teleportKart)
      .Field("shutdownKart", &P::shutdownKart)
      .Field("giveTool", &P::giveTool)
      .Field("playerIdx", &P::playerIdx)
      .Field("toolId", &P::toolId);
  Describe<D>("DriftLesson", "TTStateBase")
      .Field("leftOrRight", &D::leftOrRight)
      .Field("checkBlue", &D::checkBlue)
      .Field("checkRed", &D::checkRed)
      .Operation("PauseGame", &D::PauseGame)
      .Operation("ResumeGame", &D::ResumeGame);
  Describe<T>("TTState_DriftTeaching", "DriftLesson")
      .Field("UIClip_HoldButton", &T::UIClip_HoldButton)
      .Field("UIClip_ReleaseButton", &T::UIClip_ReleaseButton);
  Describe<X>("TTState_DriftTeachingEx", "TTState_DriftTeaching")
      .Field("submission_Trigger", &X::submission_Trigger)
      .Field("submission_TurnRight", &X::submission_TurnRight);
  Describe<C>("TTState_CrazyDriftTeaching", "DriftLesson")
      .Field("speedNitroCtrlPad", &C::speedNitroCtrlPad)
      .Field("startTransform", &C::startTransform)
      .Field("endTransform", &C::endTransform)
      .Field("ptTransform", &C::ptTransform)
      .Field("uiCondition", &C::uiCondition)
      .Field("holdBtnTime", &C::holdBtnTime)
      .Operation("OnSpecialCtrl_TouchDown", &C::OnSpecialCtrl_TouchDown)
      .Operation("OnSpecialCtrl_TouchUp", &C::OnSpecialCtrl_TouchUp);
}
// The types above cannot be named outside this file, so their descriptions are handed over by this
// object, which is built during static initialization.
const Description lessonTypes(&DescribeLessons);

}  // namespace
