// Curves, clips, animators and colliders: what moves, and what notices it.
#include <gtest/gtest.h>

#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/Frame.h"
#include "engine/Particles.h"
#include "engine/Rigidbody.h"
#include "engine/Rooms.h"
#include "engine/Sound.h"
#include "engine/TemplateData.h"
#include "engine/Time.h"

using namespace engine;

namespace {

// Collects what clips and colliders do to it. The calls of a clip and both trigger callbacks
// append to the one string said, without separators, so a single comparison checks both the order
// and the number of events.
struct Actor : Component {
  float amount = 1;
  Curve curve;
  Gradient gradient;
  std::string said;
  void Say(std::string text) { said += text; }
  void OnTriggerEnter(Collider& other) override { said += "+" + other.Name(); }
  void OnTriggerExit(Collider& other) override { said += "-" + other.Name(); }
};

class MotionTest : public testing::Test {
 protected:
  // The engine's types are registered first because the description of Actor names Component as
  // its base. The actor is only built after that, and Arm hangs below it under the name that the
  // tracks in Lift look for.
  void SetUp() override {
    RegisterEngineTypes();
    Describe<Actor>("Actor", "Component")
        .Field("amount", &Actor::amount)
        .Field("curve", &Actor::curve)
        .Field("gradient", &Actor::gradient)
        .Operation("Say", &Actor::Say);
    // The list of steps outlives a test, so it is emptied before the two steps are added, and
    // emptied again in TearDown.
    frame::ClearSteps();
    frame::AddStep(frame::Step::Physics, &Collider::StepAll);
    frame::AddStep(frame::Step::Animators, &Animator::StepAll);
    actor = SceneObject::Create("actor")->AddComponent<Actor>();
    arm = &SceneObject::Create("Arm", &actor->GetTransform())->GetTransform();
    arm->SetLocalPosition({0, 1, 0});
    animator = actor->Owner().AddComponent<Animator>();
  }
  void TearDown() override {
    for (const Ref<Object>& asset : assets) DestroyNow(asset);
    frame::Shutdown();
    frame::ClearSteps();
  }

  // Lifts the arm from nothing to `degrees`, and says its name in the middle.
  Clip* Lift(std::string name, float degrees, float length = 1, bool loop = false) {
    // Builds three tracks: the angle of the child Arm, the field amount on the animated object
    // itself (an empty path), and a node that does not exist, which must be passed over without
    // harm to the others. The call lies at half the length: for 0.2 s it comes at 0.1 s in each
    // round.
    auto* clip = Make<Clip>();
    clip->length = length;
    clip->loop = loop;
    // Only one curve is given for a value of three parts. It drives x, which is the part Angle()
    // reads.
    clip->tracks = {{"Arm", "Transform", "localEulerAngles", {Curve::Linear(0, 0, length, degrees)}},
                    {"", "Actor", "amount", {Curve::Linear(0, 0, length, degrees)}},
                    {"Missing", "Transform", "localPosition", {Curve::Linear(0, 0, 1, 1)}}};
    clip->calls = {{length / 2, "Say", name}};
    return clip;
  }
  template <class T>
  T* Make() {
    // The list keeps a reference to each asset and TearDown destroys it, so tests may hand the
    // plain pointer to controllers and clips without freeing anything.
    auto* asset = new T;
    assets.push_back(asset);
    return asset;
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) frame::Run(0.1f);
  }
  float Angle() const { return arm->LocalEulerAngles().x; }

  Actor* actor = nullptr;
  Transform* arm = nullptr;
  Animator* animator = nullptr;
  std::vector<Ref<Object>> assets;
};

TEST_F(MotionTest, CurvesHoldTheirEndsAndNeverOvershoot) {
  Curve smooth, steps;
  // Keys are written as a flat list of time and value in turn: here 0 at 0 s, 10 at 1 s, 10 at 2 s
  // and 0 at 3 s.
  smooth.SetSmooth({0, 0, 1, 10, 2, 10, 3, 0});
  steps.SetSteps({0, 1, 1, 2});
  EXPECT_EQ(smooth.At(-1), 0);
  EXPECT_EQ(smooth.At(1.5f), 10) << "level between two equal keys";
  EXPECT_EQ(smooth.At(9), 0);
  // A stepped curve keeps the value of the last key reached, so it is still 1 just before the key
  // at 1 s and already 2 exactly on it.
  EXPECT_EQ(steps.At(0.99f), 1);
  EXPECT_EQ(steps.At(1), 2);
  // The expected value is 3t² - 2t³ at t = 0.25, which is 0.1875 - 0.03125 = 0.15625.
  EXPECT_FLOAT_EQ(Curve::EaseInOut(0, 0, 1, 1).At(0.25f), 3 * 0.0625f - 2 * 0.015625f);
  Gradient gradient{{0, 1}, {{1, 0, 0, 1}, {0, 0, 1, 0}}};
  EXPECT_EQ(gradient.At(0.5f), (Color{0.5f, 0, 0.5f, 0.5f}));
}

TEST_F(MotionTest, ContentWritesCurvesAndGradients) {
  auto table = [](std::vector<std::pair<const char*, Value>> entries) {
    auto map = std::make_shared<Map>();
    for (auto& [name, value] : entries) map->Set(name, value);
    return Value(map);
  };
  TemplateData data;
  // The straight curve has the keys (0, 2) and (4, 10), so at 1 s it gives 2 + 8 / 4 = 4.
  data.components = {{"Actor",
                      true,
                      {{"curve", table({{"straight", Value::ListOf({0, 2, 4, 10})}})},
                       {"gradient", table({{"times", Value::ListOf({0, 1})},
                                           {"colors", Value::ListOf({Color{0, 0, 0, 1}, Color{1, 0, 0, 1}})}})}},
                      ""}};
  // The data goes the whole way that content goes: written to bytes, read back, built as a
  // template and then copied. A field lost at any of these stages shows in the copy.
  SceneObject* built = BuildTemplate(TemplateData::Read(data.Write()), "test");
  auto* copy = Instantiate(*built)->GetComponent<Actor>();
  EXPECT_EQ(copy->curve.At(1), 4);
  EXPECT_EQ(copy->gradient.At(0.5f).r, 0.5f);
  DestroyNow(built);
}

TEST_F(MotionTest, AClipMovesNodesDrivesFieldsAndCalls) {
  auto* controller = Make<AnimatorController>();
  controller->states = {{"Rest"}, {"Lift", "", {{Lift("lift", 80)}}}, {"Swing", "", {{Lift("swing", 40, 0.2f, true)}}}};
  animator->controller = controller;
  // No state has this name, so the animator has to stay with the first state, Rest, which has no
  // clip.
  animator->Play("Nowhere");
  Frames(1);
  EXPECT_EQ(actor->amount, 1) << "a state without a clip touches nothing";

  animator->Play("Lift");
  Frames(1);
  EXPECT_EQ(actor->amount, 0) << "seen from its first moment on";
  // The first frame showed the clip at time 0, so five more bring it to 0.5 s, half of 80 degrees.
  Frames(5);
  EXPECT_NEAR(Angle(), 40, 0.01f);
  EXPECT_NEAR(actor->amount, 40, 0.01f);
  EXPECT_EQ(arm->LocalPosition(), (Vector3{0, 1, 0}));
  animator->Play("Lift");  // goes on
  // Playing the current state again must not restart it. Time runs on to 1.4 s and the clip holds
  // 80; a restart would have reached only 0.8 s, or 64 degrees, and said "lift" a second time.
  Frames(9);
  EXPECT_NEAR(Angle(), 80, 0.01f) << "and stays at its end";
  EXPECT_EQ(actor->said, "lift");

  animator->Play(NameHash("Swing"), 0.25f);
  // The first of the five frames shows the starting point and the other four add 0.4 s, which is
  // two rounds of 0.2 s. The call in the middle is therefore passed twice.
  Frames(5);
  EXPECT_EQ(actor->said, "liftswingswing") << "once each time round";
  animator->Play("Rest");
  Frames(1);
  EXPECT_EQ(actor->amount, 1) << "what no clip moves any more returns to its rest";
  EXPECT_NEAR(Angle(), 0, 0.01f);
}

TEST_F(MotionTest, StatesFadeIntoEachOther) {
  auto* controller = Make<AnimatorController>();
  controller->states = {{"Low", "", {{Lift("", 0)}}}, {"High", "", {{Lift("", 90, 2)}}}};
  // The angle of High is made constant at 90 while Low stays at 0, so the angle read later shows
  // the weight of the fade alone and not the progress of a clip.
  controller->states[1].clips[0].clip->tracks[0].parts = {Curve::Linear(0, 90, 1, 90)};
  animator->controller = controller;
  Frames(1);
  struct Case {
    // Exactly one of the two is set in each case. A fraction counts in lengths of the state faded
    // to: 0.2 of 2 s is the same 0.4 s as in the first case, so both share their expectations.
    float seconds, fraction;
  } cases[] = {{0.4f, 0}, {0, 0.2f}};  // the state lasts 2 s
  for (const Case& c : cases) {
    animator->Play("Low", 0);
    Frames(1);
    c.seconds > 0 ? animator->CrossFade("High", c.seconds) : animator->CrossFadeByFraction("High", c.fraction);
    // The target counts as the current state from the moment the fade is asked for, before a frame
    // has run.
    EXPECT_TRUE(animator->CurrentState().IsName("High"));
    // Three frames advance the fade by 0.2 s, since the first one shows its beginning. That is
    // half of 0.4 s, hence 45; two more complete it.
    Frames(3);
    EXPECT_NEAR(Angle(), 45, 0.1f);
    Frames(2);
    EXPECT_NEAR(Angle(), 90, 0.1f);
  }
}

TEST_F(MotionTest, ParametersMixClipsAndLeadFromStateToState) {
  using Condition = AnimatorTransition::Condition;
  auto* controller = Make<AnimatorController>();
  controller->parameters = {{"speed"}, {"wave", AnimatorParameter::Trigger}, {"armed", AnimatorParameter::Bool, 1}};
  // Move mixes two looping clips by speed, one placed at 0 and one at 2. At speed 1 each has half
  // the weight.
  controller->states = {{"Move", "speed", {{Lift("", 0, 1, true), 0}, {Lift("", 60, 1, true), 2}}},
                        {"Wave", "", {{Lift("", 10, 0.25f)}}}};
  // An empty source name lets the transition start from whichever state is current. The second
  // transition has no conditions and is taken when Wave has been played once through.
  controller->transitions = {{"", "Wave", {{"wave"}, {"armed"}, {"speed", Condition::Above, 0.5f}}},
                             {"Wave", "Move", {}, 1}};
  animator->controller = controller;
  animator->SetTrigger("wave");
  // The trigger is set and armed starts at 1, but speed is 0 and has to be above 0.5. The trigger
  // is not used up by this failed attempt, which is why setting speed alone is enough below.
  Frames(6);
  EXPECT_TRUE(animator->CurrentState().IsName("Move")) << "all conditions have to hold";
  EXPECT_EQ(Angle(), 0);
  animator->SetFloat("speed", 1);
  Frames(1);
  EXPECT_TRUE(animator->CurrentState().IsName("Wave"));
  // Wave lasts 0.25 s, so it ends within these frames. Speed and armed still hold then; only the
  // spent trigger keeps the animator from going straight back to Wave.
  Frames(4);
  EXPECT_TRUE(animator->CurrentState().IsName("Move")) << "at its end, and the trigger is used up";
  Frames(5);
  EXPECT_NEAR(Angle(), 0.5f * 60 * animator->CurrentState().time, 0.5f);

  // Shown again it begins anew; another controller brings other parameters.
  actor->Owner().SetActive(false);
  actor->Owner().SetActive(true);
  EXPECT_EQ(animator->GetFloat("speed"), 0);
  EXPECT_EQ(animator->GetFloat("armed"), 1);
  animator->controller = Make<AnimatorController>();
  Frames(1);
  EXPECT_TRUE(animator->Parameters().empty());
  EXPECT_EQ(actor->amount, 1);
}

// Scripts may write to what plays; nothing of the old content is touched then.
TEST_F(MotionTest, ContentMayChangeWhileItPlays) {
  auto* controller = Make<AnimatorController>();
  Clip* clip = Lift("lift", 80);
  controller->parameters = {{"speed"}};
  // The same clip stands twice in one mix, yet its call must be heard once only.
  controller->states = {{"Lift", "speed", {{clip}, {clip, 1}}}};
  controller->transitions = {{"", "Lift", {{"speed"}}}};
  animator->controller = controller;
  Frames(2);
  // At this point the clip is at 0.1 s and its call at 0.5 s still lies ahead, so both the
  // movement and the call have to come from a state that the controller no longer lists.
  controller->states = {};
  controller->parameters = {};
  controller->transitions = {};
  clip->tracks.resize(1);
  Frames(5);
  EXPECT_NEAR(Angle(), 80 * animator->CurrentState().time, 0.1f);
  EXPECT_EQ(actor->said, "lift");
}

TEST_F(MotionTest, OddNumbersStopNothing) {
  auto* controller = Make<AnimatorController>();
  controller->states = {{"Swing", "", {{Lift(".", 40, 0.2f, true)}}}};
  animator->controller = controller;
  auto* dust = actor->Owner().AddComponent<ParticleSystem>();
  dust->rate = dust->lifetime.x = dust->lifetime.y = 1e30f;
  dust->burst = 2000000000;
  dust->duration = 0.1f;
  // Each call adds one character, so the length of said counts the calls. At such speeds a clip of
  // 0.2 s would go round more often than can be worked through one by one.
  for (float odd : {1e30f, INFINITY, NAN, -1e30f}) {
    animator->speed = odd;
    actor->said.clear();
    Frames(2);
    EXPECT_LT(actor->said.size(), 1000u) << odd;
  }
  animator->speed = 1;
  // One frame of 0.1 s after the first is half of a clip of 0.2 s. The reading would be off if an
  // odd speed had left its mark on the time of the state.
  animator->Play("Swing", 0);
  Frames(2);
  EXPECT_NEAR(animator->CurrentState().time, 0.5f, 0.01f);

  // What is no speed of time leaves the old one.
  float before = Time::time;
  for (float odd : {NAN, -1.0f, 1e9f}) {
    Time::timeScale = odd;
    Frames(1);
  }
  EXPECT_NEAR(Time::time, before + 0.3f, 0.001f);
}

// Neither comes back into a scene, nor is left behind by what it belonged to.
TEST_F(MotionTest, WhatHasEndedStaysEnded) {
  // Destroys its owner while it is itself being destroyed, then tries to leave the hierarchy and
  // to add a child to it. Both happen inside the callbacks, so the destruction has to cope with
  // being entered again.
  struct Clinging : Component {
    void OnDisable() override { DestroyNow(&Owner()); }
    void OnDestroy() override {
      GetTransform().SetParent(nullptr);
      SceneObject::Create("late", &GetTransform());
    }
  };
  SceneObject* object = SceneObject::Create("clinging", &actor->GetTransform());
  DestroyNow(object->AddComponent<Clinging>());
  Frames(1);
  EXPECT_EQ(scenes::FindObject("clinging"), nullptr);
  EXPECT_EQ(scenes::FindObject("late"), nullptr);
}

TEST_F(MotionTest, NobodyPassesAGateUnseen) {
  struct Case {
    const char* name;
    Vector3 from, speed;
    Vector3 gateTurn;
    const char* heard;
  } cases[] = {
      {"a thin gate at 100 m/s", {0, 0, -5.3f}, {0, 0, 100}, {}, "+body-body"},
      {"slowly in and out again", {0, 0, -2}, {0, 0, 5}, {}, "+body-body"},
      {"past its side", {3, 0, -5}, {0, 0, 100}, {}, ""},
      {"past a gate that is turned away", {1.5f, 0, -5}, {0, 0, 100}, {0, 80, 0}, ""},
      {"put on the other side", {0, 0, -50}, {0, 0, 5000}, {}, ""},
  };
  for (const Case& c : cases) {
    actor->said.clear();
    auto* gate = actor->Owner().AddComponent<BoxCollider>();
    gate->isTrigger = true;
    gate->size = {4, 2, 0.05f};
    actor->GetTransform().SetEulerAngles(c.gateTurn);
    auto* body = SceneObject::Create("body")->AddComponent<BoxCollider>();
    for (int i = 0; i < 50; ++i) {
      // The position is set directly and no velocity is given, so the colliders have to work out
      // the movement from where the body was a step earlier.
      body->GetTransform().SetPosition(c.from + c.speed * (static_cast<float>(i) * 0.02f));
      frame::Run(0.02f);
    }
    EXPECT_EQ(actor->said, c.heard) << c.name;
    DestroyNow(&body->Owner());
    DestroyNow(gate);
  }
}

TEST_F(MotionTest, SoundsAreHeardWhereTheLastListenerIs) {
  auto* first = SceneObject::Create("menu")->AddComponent<AudioListener>();
  auto* second = SceneObject::Create("race")->AddComponent<AudioListener>();
  EXPECT_EQ(AudioListener::Active(), second);
  second->Owner().SetActive(false);
  EXPECT_EQ(AudioListener::Active(), first);
}

TEST_F(MotionTest, BodiesFallAndArePushedUntilTheyAreKinematic) {
  auto* body = actor->Owner().AddComponent<Rigidbody>();
  Transform& place = body->GetTransform();
  Frames(10);
  EXPECT_NEAR(place.Position().y, -9.81f / 2, 0.3f) << "after a second";
  // It looks to the right, and is pushed forward.
  place.SetEulerAngles({0, 90, 0});
  // The force is given in the body's own directions: its forward points along the world's x after
  // the turn. A force of 1 / fixedDeltaTime acting for one step changes the speed of a body of
  // mass 1 by 1 m/s, and velocity shows it at once.
  body->AddForce({0, 0, 1 / Time::fixedDeltaTime}, true);
  EXPECT_NEAR(body->velocity.x, 1, 1e-4);
  Frames(10);
  EXPECT_NEAR(place.Position().x, 1, 0.05f);
  // From here on neither gravity nor a force may move the body, so the place is compared exactly
  // and not within a tolerance.
  body->isKinematic = true;
  const Vector3 rest = place.Position();
  body->AddForce({5, 5, 5}, false);
  Frames(10);
  EXPECT_EQ(place.Position(), rest);
}

}  // namespace
