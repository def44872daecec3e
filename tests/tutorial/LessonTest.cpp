// The steps of a lesson on the track, with no race around them.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "hud/UIManager.h"
#include "input/BrixTouchButton.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "tutorial/DriftFaults.h"
#include "tutorial/TTState_UIDisplay.h"

using namespace engine;

namespace {

class LessonTest : public testing::Test {
 protected:
  // Make finds types by name, so they have to be registered before the first test. The derived
  // fixture is a suite of its own and runs this again, so registering has to bear repeating.
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  void TearDown() override {
    frame::Shutdown();
    // The manager outlives the test, and the next one needs its events to be counted again.
    MainGameManager::Instance().isRepeatTutourial = false;
  }

  // A hidden object with one component, as the lesson's template has them.
  template <class T = TTStateBase>
  T* Make(const char* type, SceneObject* parent) {
    auto* object = SceneObject::Create(type, &parent->GetTransform());
    object->SetActive(false);
    // The name must be that of a registered type which derives from T, since neither is checked.
    return static_cast<T*>(object->AddComponent(*FindType(type)));
  }
  static void Frames(int count) {
    // Each frame is half a second, so Frames(7) lets 3.5 seconds pass.
    for (int i = 0; i < count; ++i) frame::Run(0.5f);
  }
  SceneObject* root = SceneObject::Create("TutourialRoot");
  TTStateMachine* machine = root->AddComponent<TTStateMachine>();
};

TEST_F(LessonTest, HintsFollowEachOtherAndHolesAreSteppedOver) {
  auto* hints = Make<TTState_UIDisplay>("TTState_UIDisplay", root);
  auto* first = Make<TTUIDisplayCondition>("TTUIDisplayCondition_Time", root);  // three seconds
  auto* last = Make<TTUIDisplayCondition>("TTUIDisplayCondition_Time", root);
  // There are holes at the start, in the middle and at the end, as each is met at another moment.
  hints->UIClips = {nullptr, &first->Owner(), nullptr, &last->Owner(), nullptr};
  auto* begin = Make("TTState_Entry", root);
  begin->nextState = hints;
  machine->enableTutourial = true;
  machine->entry = begin;
  std::string errors;
  Connection heard = console::OnMessage().Connect([&](const console::Message& message) { errors += message.text; });

  machine->StartTutourial();
  Frames(2);
  EXPECT_TRUE(first->Owner().ActiveSelf());
  EXPECT_FALSE(begin->Owner().ActiveSelf() || last->Owner().ActiveSelf());
  EXPECT_NE(errors.find("TTState_UIDisplay:UIClip[0] = null"), std::string::npos) << errors;
  // After 4.5 seconds the first hint has had its three and the second is still up; the 8 frames
  // further down make it 8.5, past both.
  Frames(7);
  EXPECT_TRUE(last->Owner().ActiveSelf());
  EXPECT_FALSE(first->Owner().ActiveSelf() || machine->isFinish);
  Frames(8);
  EXPECT_TRUE(machine->isFinish);
  EXPECT_FALSE(last->Owner().ActiveSelf() || hints->Owner().ActiveSelf());

  machine->StartTutourial();
  Frames(2);
  // The hints are the running state by now, so the machine has to notice their end without hearing
  // from them.
  Destroy(&hints->Owner());
  Frames(2);
  EXPECT_TRUE(machine->isFinish) << "nobody waits for a state that is gone";
}

TEST_F(LessonTest, ASecondChainRunsAgainOnlyIfItMay) {
  auto* mission = SceneObject::Create("turn", &root->GetTransform())->AddComponent<TTStateMachine_SubMission>();
  auto* step = Make("TTState_Entry", &mission->Owner());
  mission->entry = step;
  machine->StartSubMission(mission);
  EXPECT_FALSE(mission->isActive) << "it is not in the list";
  machine->subMissions = {mission};
  // The order counts: the mission is new only in the first round, where it may run once. In the
  // second it has run already, so even the start by name needs canReActivate.
  for (bool again : {false, true}) {
    mission->canReActivate = again;
    machine->StartSubMission("turn");
    Frames(2);
    EXPECT_TRUE(mission->isFinish && !step->Owner().ActiveSelf());
    machine->StartSubMission(mission);
    EXPECT_EQ(step->Owner().ActiveSelf(), again) << "without being stopped before";
    machine->StopSubMission(mission);
    machine->StartSubMission(mission);
    EXPECT_EQ(mission->isActive, again);
    machine->StopSubMission(mission);
  }
}

TEST_F(LessonTest, WhatThePlayerDidIsKeptUnlessHeRepeatsTheLesson) {
  machine->data.tutourialId = 1;
  // A second coin leaves getCoin at 1, while the second nitro below brings bluefireNitro to 2.
  machine->EventOnGetCoin(), machine->EventOnGetCoin();
  machine->EventBlueFireNitro(), machine->EventBlueFireNitro();
  // Beginning effects 1 and 2 leaves beginEffect2 at 0 and beginEffect3 at 1, so the numbers in
  // the keys are not the ones handed in.
  machine->EventOnBeginEffectUse(1), machine->EventOnBeginEffectUse(2);
  machine->EventOnFinishGame(true);
  std::string kept = Preferences::GetString("Tutourial1_Log");
  for (const char* line :
       {"\"getCoin\": 1,", "\"bluefireNitro\": 2,", "\"beginEffect2\": 0,", "\"beginEffect3\": 1,", "\"winGame\": 1,"})
    EXPECT_NE(kept.find(line), std::string::npos) << line << " in " << kept;
  MainGameManager::Instance().isRepeatTutourial = true;
  machine->EventOnGetCoin(), machine->EventBlueFireNitro();
  // Lost this time, so a record written anew would differ from the kept one in winGame.
  machine->EventOnFinishGame(false);
  EXPECT_EQ(Preferences::GetString("Tutourial1_Log"), kept);
}

// ---- drifts, with a HUD and a kart ----

class DriftLessonTest : public LessonTest {
 protected:
  DriftLessonTest() {
    files::SetFolders(CONTENT_DIR, testing::TempDir() + "lesson", testing::TempDir() + "lesson");
    hud->DriftButton = Shown<BrixTouchButton>("drift"), hud->leftButton = Shown<BrixTouchButton>("left");
    // The steps are given neither hud nor kart by the test, so both have to be in this shared
    // instance before a step runs. They exist by now, as members are made before the constructor's
    // body runs.
    RzVWorld::Instance().InGameUIManager = hud;
    RzVWorld::Instance().main_player = kart;
  }
  template <class T>
  T* Shown(const char* name) {
    return SceneObject::Create(name, &root->GetTransform(), true)->AddComponent<T>();
  }
  UIManager* hud = Shown<UIManager>("hud");
  Rondel* kart = Shown<Rondel>("kart");
};

TEST_F(DriftLessonTest, ADriftCountsWhenItIsHeldUntilTheSparks) {
  for (const char* type : {"TTState_DriftTeaching", "TTState_DriftTeachingEx"}) {
    auto* drift = Make(type, root);
    SceneObject *hold = SceneObject::Create("hold"), *release = SceneObject::Create("release");
    hold->SetActive(false), release->SetActive(false);
    SetField(Value(drift), "UIClip_HoldButton", Value(hold));
    SetField(Value(drift), "UIClip_ReleaseButton", Value(release));
    // Kart and counts are shared by both rounds, so what the first one left there is wiped out.
    kart->kart_status = 0;
    machine->data = {};
    drift->Owner().SetActive(true);
    drift->Init();
    Frames(3);
    EXPECT_TRUE(hold->ActiveSelf()) << type;
    EXPECT_EQ(machine->data.driftPause, 1) << "a pause counts once";
    hud->DriftButton->OnPointerDown();
    Frames(1);
    EXPECT_EQ(hud->forceDirButtonTouch, -1) << "the kart is steered into the drift";
    EXPECT_FALSE(hold->ActiveSelf());
    // No race turns the button into a drift here, so the status is set by hand: a drift to the
    // left with its boost ready. The step must still wait, as the button is held.
    kart->kart_status = uint32_t{TS_DRIFT_LEFT} | KS_DRIFT_BOOST_READY_1;
    Frames(2);
    EXPECT_TRUE(release->ActiveSelf() && !drift->isFinish) << type;
    hud->DriftButton->OnPointerUp();
    Frames(1);
    EXPECT_TRUE(drift->isFinish && !release->ActiveSelf()) << type;
    drift->Finish();
    drift->Owner().SetActive(false);
    EXPECT_FALSE(hud->isAutoHoldDrift);
  }
}

TEST_F(DriftLessonTest, ASwipeFiresTheNitroOnlyInOneGo) {
  auto* swipe = Make("TTState_CrazyDriftTeaching", root);
  auto* pad = Shown<BrixTouchTouchPad>("pad");
  const std::pair<const char*, Vector3> areas[] = {{"startTransform", {100, 100, 0}}, {"endTransform", {400, 100, 0}}};
  for (auto& [name, place] : areas) {
    auto* area = SceneObject::Create(name, &root->GetTransform(), true);
    area->GetRect()->SetSizeDelta({50, 50});
    area->GetTransform().SetPosition(place);
    SetField(Value(swipe), name, Value(&area->GetTransform()));
  }
  SetField(Value(swipe), "speedNitroCtrlPad", Value(pad));
  swipe->Owner().SetActive(true);
  swipe->Init();
  auto touch = [&](const char* event) { CallOn(swipe->Type(), swipe, event, {}); };
  // The swipe that lifts in between comes first, because the one in one go finishes the step. Each
  // new touch position needs a frame to be noticed.
  for (bool lifts : {true, false}) {
    touch("OnSpecialCtrl_TouchDown");
    pad->lastTouchWorldPosition = areas[0].second;
    Frames(1);
    if (lifts) touch("OnSpecialCtrl_TouchUp"), touch("OnSpecialCtrl_TouchDown");
    pad->lastTouchWorldPosition = areas[1].second;
    Frames(1);
    EXPECT_EQ(hud->forceToolButtonTouch, lifts ? 0 : 1);
    touch("OnSpecialCtrl_TouchUp");
  }
  Frames(1);
  EXPECT_TRUE(swipe->isFinish);
}

TEST(DriftTries, EachOneThatFailsIsExplained) {
  using enum DriftFault;
  // Whether the button is held, the wheel turned, a boost ready, and the side of the drift. The road bends to the left.
  const DriftMoment pressed{true, false, false, 0}, steered{true, true, false, 0}, drifts{true, true, false, -1},
      sparks{true, true, true, -1}, outwards{true, true, false, 1};
  // An empty moment lets go of everything and ends the try. In the fourth case the boost was
  // ready, but the drift is over with the button still held: too late. The last case lets go while
  // the boost is ready and has no fault.
  const struct {
    std::vector<DriftMoment> moments;
    std::optional<DriftFault> fault;
  } cases[] = {
      {{pressed, {}}, NotSteered},
      {{steered, {}}, TooSlow},
      {{steered, drifts, {false, true, false, -1}, {}}, TooEarly},
      {{steered, drifts, sparks, steered, {}}, TooLate},
      {{steered, outwards, {}}, WrongSide},
      {{steered, drifts, sparks, {false, true, true, -1}, {}}, std::nullopt},
  };
  // One object follows all cases, so each try also has to leave it ready for the next.
  DriftTries tries;
  for (const auto& one : cases) {
    std::vector<DriftFault> faults;
    for (const DriftMoment& moment : one.moments)
      if (auto fault = tries.Follow(moment, -1)) faults.push_back(*fault);
    // A failed try must give exactly one fault; naming it again at a later moment would fail as
    // well.
    EXPECT_EQ(faults, one.fault ? std::vector{*one.fault} : std::vector<DriftFault>{}) << &one - cases;
  }
}

}  // namespace
