// What hints wait for: a time or a click, buttons of the HUD, or something that the kart does.
#include <algorithm>

#include "core/Log.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "tutorial/TTState_UIDisplay.h"
#include "ui/EventTriggerListener.h"
#include "ui/MixAnimation.h"

using namespace engine;

namespace {

// Begins when its hint is shown.
class ShownCondition : public TTUIDisplayCondition {
 public:
  // Init is virtual, so each showing runs the whole Init of the derived condition, with its
  // connections and flags.
  void OnEnable() override { Init(); }
  void Init() override {
    TTUIDisplayCondition::Init();
    timer = 0;
  }

 protected:
  float timer = 0;  // real seconds: the race may stand still
};

class TTUIDisplayCondition_Time : public ShownCondition {
 public:
  // A click counts only after more than timeToClick seconds, while displayTime closes the hint
  // even without one.
  float displayTime = 3, timeToClick = 1;
  bool clickToClose = false;

  void Init() override {
    ShownCondition::Init();
    type = UIDisplayConditionType::WaitTime;
    // The click area is the first child. If there is none, the hint closes by time alone.
    Transform* first = clickToClose ? GetTransform().Child(0) : nullptr;
    if (!first) return;
    button_ = &first->Owner().GetOrAddComponent<Button>();
    clicked_ = button_->onClick.event.Connect(this, [this] { OnClick(); });
  }
  void OnDisable() override {
    // The connection ends before its button is destroyed. The next showing gets or adds a Button
    // again in Init.
    if (!clickToClose || !button_) return;
    clicked_.End();
    Destroy(button_);
  }
  void Update() override {
    if (isFinish || type != UIDisplayConditionType::WaitTime) return;
    timer += lesson::Seconds();
    if (timer >= displayTime) Finish();
  }
  // A click first shows the rest of a hint that is still moving.
  void OnClick() {
    if (mixAnim && mixAnim->Playing()) return mixAnim->SkipAnim();
    // Does not finish here, but moves the timer past the limit for the next Update: with
    // displayTime 3 it becomes 4, and 4 >= 3. With timeToClick 1, a click at 0.8 seconds is lost.
    if (clickToClose && timer > timeToClick) timer = displayTime + 1;
  }

 private:
  Ref<Button> button_;
  Connection clicked_;
};

// All of these buttons are held at once.
class TTUIDisplayCondition_AllKey : public ShownCondition {
 public:
  std::vector<TutorialKey> touchButtonTypes;
  float timeToClose = 1;

  void Init() override {
    ShownCondition::Init();
    type = UIDisplayConditionType::WaitTouch;
    // Warns when the real keys are too few. Of three entries with one None, AllKey needs 3, and 3
    // + 1 > 3 warns; AnyKey needs 1, and 1 + 1 > 3 does not. An empty list warns for AnyKey alone,
    // as 0 + 0 > 0 is false.
    auto missing = std::count(touchButtonTypes.begin(), touchButtonTypes.end(), TutorialKey::None);
    if (Needed() + static_cast<size_t>(missing) > touchButtonTypes.size())
      Log::LogWarning("{0} waits for a key that is none", Name());
  }
  void Update() override {
    if (type != UIDisplayConditionType::WaitTouch) return;
    timer += lesson::Seconds();
    UIManager* hud = lesson::Hud();
    if (timer < timeToClose || !hud) return;
    size_t held = 0;
    for (TutorialKey key : touchButtonTypes) {
      const BrixTouchButton* button = hud->GetTutorialButton(key);
      if (!button || !button->IsOnTouch()) continue;
      ++held;
      // Done for each touched key, even while others are still missing.
      hud->ForceHoldTutorialButton(key);
    }
    // With an empty list AllKey needs 0, so it finishes as soon as timeToClose is reached and
    // there is a HUD.
    if (held >= Needed()) Finish();
  }

 protected:
  virtual size_t Needed() const { return touchButtonTypes.size(); }
};

class TTUIDisplayCondition_AnyKey : public TTUIDisplayCondition_AllKey {
  size_t Needed() const override { return 1; }
};

// A press that began after the hint had been there for a while.
class TTUIDisplayCondition_OneKey : public ShownCondition {
 public:
  TutorialKey touchButtonType = TutorialKey::None;
  float timeToClose = 1;

  void Init() override {
    // Passes over ShownCondition::Init, which would set the timer to 0. With timeToClose 1, a
    // showing of 0.4 seconds leaves 0.6 for the next one.
    TTUIDisplayCondition::Init();  // the time goes on from one showing to the next
    type = UIDisplayConditionType::WaitTouch;
    keyDown = false;
    UIManager* hud = lesson::Hud();
    BrixTouchButton* button = hud ? hud->GetTutorialButton(touchButtonType) : nullptr;
    if (!button) return;
    // Makes one handler for each direction; down is copied into it, since the parameter is gone
    // when the event comes. The time is tested at the event itself, so a button held since before
    // timeToClose has to be pressed again.
    auto hold = [this](bool down) {
      return [this, down] {
        if (timer >= timeToClose && type == UIDisplayConditionType::WaitTouch) keyDown = down;
      };
    };
    heard_[0] = button->onDown.event.Connect(this, hold(true));
    heard_[1] = button->onUp.event.Connect(this, hold(false));
  }
  void OnDisable() override {
    for (Connection& heard : heard_) heard.End();
  }
  void Update() override {
    if (type != UIDisplayConditionType::WaitTouch) return;
    timer += lesson::Seconds();
    // keyDown is looked at once a frame, so a press that is released again before the next Update
    // does not count.
    if (timer >= timeToClose && keyDown) Finish();
  }

 private:
  bool keyDown = false;
  Connection heard_[2];
};

class TTUIDisplayCondition_KartState : public ShownCondition {
 public:
  bool checkSpeedGreat = false, checkSpeedLess = false;
  float targetSpeed = 0;  // km/h
  // Only the first one that is set counts.
  bool checkDriftState = false, checkDriftBlue = false, checkDriftRed = false, checkDriftNitro = false,
       checkSpeedNitroGet = false, checkSpeedNitroUse = false, checkKartOnJumpMat = false, checkKartTool = false,
       checkSpecialEnable = false;

  void Init() override {
    ShownCondition::Init();
    kart = RzVWorld::Instance().main_player;
  }
  void Update() override {
    if (isFinish) return;
    // Without a kart there is nothing to wait for: the flag is set directly, without going through
    // Finish.
    if (!kart)
      isFinish = true;
    else if (IsAtSpeed() || IsInState())
      Finish();
  }

 private:
  // checkSpeedGreat wins if both are set. Both limits include targetSpeed itself.
  bool IsAtSpeed() const {
    if (checkSpeedGreat) return kart->GetCurSpeedKmh() >= targetSpeed;
    return checkSpeedLess && kart->GetCurSpeedKmh() <= targetSpeed;
  }
  // Each test returns its own answer, so a set flag hides those below it: with checkDriftState and
  // checkKartTool both set, a kart that has a tool but does not drift gives false. IsAtSpeed is
  // asked separately, and either one is enough.
  bool IsInState() const {
    if (checkDriftState) return kart->IsDrifting();
    if (checkDriftBlue) return kart->CheckKartStatus(KS_DRIFT_BOOST_READY_1);
    if (checkDriftRed) return kart->CheckKartStatus(KS_DRIFT_BOOST_READY_2);
    if (checkDriftNitro) return kart->CheckKartStatus(KS_DRIFT_NITRO);
    if (checkSpeedNitroGet) return kart->CheckGetSpeedNitro();
    if (checkSpeedNitroUse) return kart->CheckUseSpeedNitro();
    if (checkKartOnJumpMat) return kart->CheckOnJumpMaterial();
    if (checkKartTool) return kart->CheckHasTool();
    return checkSpecialEnable && kart->specialSkillFlag;
  }

  Ref<Rondel> kart;
};

// A touch of an object within a short time; too late is as good.
class TTUIDisplayCondition_QTE : public ShownCondition {
 public:
  float qteTime = 0;
  Ref<SceneObject> targetButton;

  void Init() override {
    ShownCondition::Init();
    keydown = false;
    // Without a target, time alone ends the hint.
    if (targetButton)
      touched_ = mygui::EventTriggerListener::Get(targetButton.Get(), true)->onDown.Connect(this, [this](SceneObject*) {
        Log::LogInfo("<color=red>OnKeyDown</color>");
        keydown = true;
      });
  }
  void Finish() override {
    // Ends the listening with the hint, so that later touches of the target no longer set keydown.
    touched_.End();
    TTUIDisplayCondition::Finish();
  }
  void Update() override {
    timer += lesson::Seconds();
    if (timer >= qteTime || keydown) Finish();
  }

 private:
  bool keydown = false;
  Connection touched_;
};

void DescribeConditions() {
  DescribeEnum("TutorialKey")
      .Constant("None", TutorialKey::None)
      .Constant("Key_LeftButton", TutorialKey::Key_LeftButton)
      .Constant("Key_RightButton", TutorialKey::Key_RightButton)
      .Constant("Key_DriftButton", TutorialKey::Key_DriftButton)
      .Constant("Key_ToolButton", TutorialKey::Key_ToolButton)
      .Constant("Key_ToolDownButton", TutorialKey::Key_ToolDownButton)
      .Constant("Key_SpecialButton", TutorialKey::Key_SpecialButton)
      .Constant("Key_BeginButton", TutorialKey::Key_BeginButton);
  using T = TTUIDisplayCondition_Time;
  using A = TTUIDisplayCondition_AllKey;
  using O = TTUIDisplayCondition_OneKey;
  using K = TTUIDisplayCondition_KartState;
  using Q = TTUIDisplayCondition_QTE;
  // The base named here is TTUIDisplayCondition, not ShownCondition, which has no description of
  // its own.
  Describe<T>("TTUIDisplayCondition_Time", "TTUIDisplayCondition")
      .Field("displayTime", &T::displayTime)
      .Field("clickToClose", &T::clickToClose)
      .Field("timeToClick", &T::timeToClick);
  Describe<A>("TTUIDisplayCondition_AllKey", "TTUIDisplayCondition")
      .Field("touchButtonTypes", &A::touchButtonTypes)
      .Field("timeToClose", &A::timeToClose);
  // Adds no fields: touchButtonTypes and timeToClose come from the description of its base.
  Describe<TTUIDisplayCondition_AnyKey>("TTUIDisplayCondition_AnyKey", "TTUIDisplayCondition_AllKey");
  Describe<O>("TTUIDisplayCondition_OneKey", "TTUIDisplayCondition")
      .Field("touchButtonType", &O::touchButtonType)
      .Field("timeToClose", &O::timeToClose);
  Describe<K>("TTUIDisplayCondition_KartState", "TTUIDisplayCondition")
      .Field("checkSpeedGreat", &K::checkSpeedGreat)
      .Field("checkSpeedLess", &K::checkSpeedLess)
      .Field("targetSpeed", &K::targetSpeed)
      .Field("checkDriftState", &K::checkDriftState)
      .Field("checkDriftBlue", &K::checkDriftBlue)
      .Field("checkDriftRed", &K::checkDriftRed)
      .Field("checkDriftNitro", &K::checkDriftNitro)
      .Field("checkSpeedNitroGet", &K::checkSpeedNitroGet)
      .Field("checkSpeedNitroUse", &K::checkSpeedNitroUse)
      .Field("checkKartOnJumpMat", &K::checkKartOnJumpMat)
      .Field("checkKartTool", &K::checkKartTool)
      .Field("checkSpecialEnable", &K::checkSpecialEnable);
  Describe<Q>("TTUIDisplayCondition_QTE", "TTUIDisplayCondition")
      .Field("qteTime", &Q::qteTime)
      .Field("targetButton", &Q::targetButton);
}
// These types cannot be named outside this file; this object, built during static initialization,
// hands over what describes them.
const Description conditionTypes(&DescribeConditions);

}  // namespace
