/*
 * Checks how objects, components, scenes and routines behave over the course of frames: when
 * callbacks come, how long references hold, what a copy takes along and where transforms end up.
 * Components write their callbacks into the global list heard, and Heard() takes the list and
 * leaves it empty, so each expectation covers only what came since the last one. Routines append
 * letters to the global string steps, which the fixture does not clear; a test that uses it has to
 * do so itself. Much is put off until a frame ends, so the place of each frame::Run is part of
 * what is tested.
 */
#include <gtest/gtest.h>

#include "engine/Frame.h"
#include "engine/Routine.h"
#include "engine/SceneLoading.h"
#include "engine/Time.h"

using namespace engine;

namespace {

std::vector<std::string> heard;

// Reports each callback with its label. The three described fields are what a copy receives.
struct Probe : Component {
  std::string label = "probe";
  Ref<SceneObject> target;
  std::vector<Ref<Probe>> friends;
  // Left out of the description on purpose of the copy test: a copy has to start with 0 here,
  // whatever the source has counted.
  int runtimeCount = 0;

  void Hear(const char* what) { heard.push_back(label + "." + what); }
  void Awake() override { Hear("Awake"); }
  void OnEnable() override { Hear("OnEnable"); }
  void Start() override { Hear("Start"); }
  void FixedUpdate() override { Hear("FixedUpdate"); }
  void Update() override {
    ++runtimeCount;
    Hear("Update");
  }
  void LateUpdate() override { Hear("LateUpdate"); }
  void OnDisable() override { Hear("OnDisable"); }
  void OnDestroy() override { Hear("OnDestroy"); }
};

// Has no Start of its own.
struct Follower : Component {
  void Update() override { heard.push_back("Update"); }
  void LateUpdate() override { heard.push_back("LateUpdate"); }
};

// Throws in every Update, to show that the frame contains the damage.
struct Thrower : Component {
  void Update() override { throw std::runtime_error("on purpose"); }
};

class SceneTest : public testing::Test {
 protected:
  // The time scale and the list are global, so they are set back here in case an earlier test has
  // left something in them.
  void SetUp() override {
    Describe<Probe>("Probe", "Component")
        .Field("label", &Probe::label)
        .Field("target", &Probe::target)
        .Field("friends", &Probe::friends);
    heard.clear();
    Time::timeScale = 1;
  }
  void TearDown() override { frame::Shutdown(); }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
  using Words = std::vector<std::string>;
};

}  // namespace

TEST_F(SceneTest, CallbacksComeInTheirOrder) {
  auto* object = SceneObject::Create("a");
  auto* probe = object->AddComponent<Probe>();
  EXPECT_EQ(Heard(), (Words{"probe.Awake", "probe.OnEnable"}));
  // A frame of 0.02 s is long enough for one fixed step. The later frames of 0.001 s are not,
  // which is why FixedUpdate is missing from their lists.
  frame::Run(0.02f);
  EXPECT_EQ(Heard(), (Words{"probe.Start", "probe.FixedUpdate", "probe.Update", "probe.LateUpdate"}));
  object->SetActive(false);
  // Hiding what is hidden already must not send a second OnDisable.
  object->SetActive(false);
  frame::Run(0.001f);
  EXPECT_EQ(Heard(), (Words{"probe.OnDisable"}));
  object->SetActive(true);
  // Destroy only marks the object. The next frame still runs Update and LateUpdate, and OnDisable
  // and OnDestroy follow at its end. Start is not repeated, although the object was hidden in
  // between.
  Destroy(object);
  EXPECT_TRUE(scenes::FindObject("a")) << "alive until the frame ends";
  frame::Run(0.001f);
  EXPECT_EQ(Heard(),
            (Words{"probe.OnEnable", "probe.Update", "probe.LateUpdate", "probe.OnDisable", "probe.OnDestroy"}));
  (void)probe;
}

TEST_F(SceneTest, WhatNeverWokeIsNotDestroyedAloud) {
  auto* parent = SceneObject::Create("hidden");
  parent->SetActive(false);
  // Below a hidden parent the probe never gets Awake, and so it must not get OnDestroy either.
  SceneObject::Create("child", &parent->GetTransform())->AddComponent<Probe>();
  DestroyNow(parent);
  EXPECT_TRUE(Heard().empty());
}

TEST_F(SceneTest, AFailingCallbackEndsAloneAndTheFrameGoesOn) {
  SceneObject::Create("bad")->AddComponent<Thrower>();
  auto* probe = SceneObject::Create("good")->AddComponent<Probe>();
  frame::Run(0.001f);
  EXPECT_EQ(probe->runtimeCount, 1);
}

TEST_F(SceneTest, ReferencesReadAsNoneOnceTheTargetIsGone) {
  Ref<SceneObject> ref = SceneObject::Create("a");
  // The component is watched as well, because it has to read as none together with its object,
  // although only the object was destroyed.
  Ref<Probe> probe = ref->AddComponent<Probe>();
  Destroy(ref);
  EXPECT_TRUE(ref);
  frame::Run(0.001f);
  EXPECT_FALSE(ref);
  EXPECT_EQ(probe, nullptr);
  // Use of an empty reference throws, so a callback that does it can be caught like any other
  // failure.
  EXPECT_THROW(ref->SetActive(true), NullReference);
}

TEST_F(SceneTest, ACopyPointsIntoItselfAndStartsFresh) {
  auto* outside = SceneObject::Create("outside");
  auto* source = SceneObject::CreateTemplate("kart");
  auto* wheel = SceneObject::Create("wheel", &source->GetTransform());
  wheel->GetTransform().SetLocalPosition({1, 2, 3});
  auto* first = source->AddComponent<Probe>();
  auto* second = wheel->AddComponent<Probe>();
  // References of both kinds: two point inside the template and have to lead to the copied parts,
  // while the third points outside and has to keep its target.
  first->target = wheel;
  first->friends = {second};
  second->target = outside;
  first->runtimeCount = 7;
  EXPECT_TRUE(Heard().empty()) << "no callback runs on a template";

  SceneObject* copy = Instantiate(*source);
  auto* copied = copy->GetComponent<Probe>();
  SceneObject* copiedWheel = &copy->GetTransform().Child(0)->Owner();
  EXPECT_EQ(copy->name, "kart");
  EXPECT_EQ(copied->target.Get(), copiedWheel);
  EXPECT_EQ(copied->friends[0].Get(), copiedWheel->GetComponent<Probe>());
  EXPECT_EQ(copiedWheel->GetComponent<Probe>()->target.Get(), outside);
  EXPECT_EQ(copied->runtimeCount, 0);
  // The copy's root stands at the origin, so the wheel's local place is also its place in the
  // world.
  EXPECT_EQ(copiedWheel->GetTransform().Position(), (Vector3{1, 2, 3}));
  // Awake and OnEnable for each of the two probes.
  EXPECT_EQ(Heard().size(), 4u) << "both woke inside the call";
  DestroyNow(source);
}

TEST_F(SceneTest, LookUpsFollowTheirRules) {
  auto* root = SceneObject::Create("GameRootView");
  auto* main = SceneObject::Create("Main", &root->GetTransform());
  auto* ui = SceneObject::Create("UIRoot", &main->GetTransform());
  auto* hidden = SceneObject::Create("Hidden", &ui->GetTransform());
  hidden->SetActive(false);
  // A path may begin at any object, not just at a root, unless it starts with a slash: Main is no
  // root, so "/Main/UIRoot" finds nothing. Hidden objects are skipped here, but Transform::Find
  // reaches them.
  EXPECT_EQ(scenes::FindObject("GameRootView/Main/UIRoot"), ui);
  EXPECT_EQ(scenes::FindObject("Main/UIRoot"), ui);
  EXPECT_EQ(scenes::FindObject("/Main/UIRoot"), nullptr);
  EXPECT_EQ(scenes::FindObject("Hidden"), nullptr);
  EXPECT_EQ(&root->GetTransform().Find("Main/UIRoot/Hidden")->Owner(), hidden);
}

TEST_F(SceneTest, RectanglesFollowTheirParents) {
  auto* canvas = SceneObject::Create("canvas", nullptr, true)->GetRect();
  canvas->SetSizeDelta({1920, 1080});
  auto* corner = SceneObject::Create("corner", canvas, true)->GetRect();
  struct Case {
    Vector2 anchorMin, anchorMax, pivot, position, delta;
    Vector3 local;
    Vector2 size;
  } cases[] = {
      {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {20, 10}, {200, 100}, {20, 10, 0}, {200, 100}},
      {{1, 1}, {1, 1}, {1, 1}, {-20, -10}, {200, 100}, {940, 530, 0}, {200, 100}},
      {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}, {0, 0, 0}, {1920, 1080}},
      {{0.5f, 0}, {1, 1}, {0, 0}, {0, 0}, {0, -80}, {0, -540, 0}, {960, 1000}},
  };
  for (const Case& c : cases) {
    corner->SetAnchorMin(c.anchorMin);
    corner->SetAnchorMax(c.anchorMax);
    corner->SetPivot(c.pivot);
    corner->SetAnchoredPosition(c.position);
    corner->SetSizeDelta(c.delta);
    EXPECT_EQ(corner->LocalPosition(), c.local);
    EXPECT_EQ(corner->Size(), c.size);
  }
  // The last case is still set: half of 960 is 480, and 540 - 80 is 460. No frame runs in between.
  canvas->SetSizeDelta({960, 540});
  EXPECT_EQ(corner->Size(), (Vector2{480, 460})) << "a new parent size reaches the child at once";
}

TEST_F(SceneTest, ReparentingKeepsTheWorldPlaceOrTheLocalOne) {
  auto* parent = SceneObject::Create("parent");
  parent->GetTransform().SetPosition({10, 0, 0});
  parent->GetTransform().SetEulerAngles({0, 90, 0});
  auto& child = SceneObject::Create("child")->GetTransform();
  child.SetPosition({1, 2, 3});
  // By default the place in the world is kept and the local one is worked out anew; with false it
  // is the other way round.
  child.SetParent(&parent->GetTransform());
  EXPECT_LT(Distance(child.Position(), {1, 2, 3}), 1e-5f);
  child.SetParent(nullptr);
  child.SetParent(&parent->GetTransform(), false);
  EXPECT_LT(Distance(child.LocalPosition(), {1, 2, 3}), 1e-5f);
  // A turn of 90 degrees about y takes (1, 2, 3) to (3, 2, -1), and the parent's place adds 10 to
  // x.
  EXPECT_LT(Distance(child.Position(), {13, 2, -1}), 1e-5f);
}

namespace {
std::string steps;
// Runs "i" inside the call that starts it and "j" when a later frame resumes it.
Routine Inner() {
  steps += "i";
  co_yield nullptr;
  steps += "j";
}
// Passes through each kind of wait: a nested routine, a time, the end of a frame. StopAllRoutines
// is called from inside, so "e" still follows, because a running step goes on to its next
// co_yield; after that it is not resumed. Until "d" the parameter self is not used, so a start
// that ends earlier may pass nullptr.
Routine Outer(Ref<Component> self) {
  steps += "a";
  co_yield Inner();
  steps += "b";
  co_yield Seconds(0.05f);
  steps += "c";
  co_yield EndOfFrame();
  steps += "d";
  self->StopAllRoutines();
  steps += "e";
  co_yield nullptr;
  steps += "never";
}
}  // namespace

TEST_F(SceneTest, ReparentingBelowAMirrorKeepsWhatIsSeen) {
  // Each scale has an odd number of negative factors, so it turns left into right. The factors are
  // of equal size, so nothing is skewed and the child's old place can be reached exactly by a
  // local turn and a scale.
  for (Vector3 mirror : {Vector3{-1, 1, 1}, Vector3{2, 2, -2}, Vector3{-3, -3, -3}}) {
    auto& root = SceneObject::Create("root")->GetTransform();
    root.SetLocalEulerAngles({0, 70, 20});
    root.SetLocalScale(mirror);
    auto& parent = SceneObject::Create("parent", &root)->GetTransform();
    parent.SetLocalEulerAngles({0, 180, 0});
    auto& child = SceneObject::Create("child")->GetTransform();
    child.SetEulerAngles({10, 20, 30});
    Matrix4 before = child.LocalToWorld();
    child.SetParent(&parent);
    for (Vector3 point : {kRight, kUp, kForward})
      EXPECT_LT(Distance(child.TransformPoint(point), before.Point(point)), 1e-5f) << mirror.x << mirror.z;
    // A mirrored matrix can be split into turn and scale in several ways. The points above fit any
    // of them, so the direction that follows from the turn is checked on its own.
    EXPECT_LT(Distance(child.Forward(), before.Direction(kForward)), 1e-5f);
  }
}

TEST_F(SceneTest, ASceneThatIsLeftIsActiveNoMore) {
  scenes::SetActive(scenes::Add("Loading"));
  scenes::Add("Game");
  scenes::Add("Extra");
  auto* old = scenes::Find("Loading");
  // Extra goes first although it is still listed until the frame ends. The choice of a new active
  // scene has to pass over it and take Game.
  scenes::Unload("Extra");
  scenes::Unload("Loading");
  EXPECT_EQ(scenes::Active().name, "Game") << "at once, for what is made or loaded in the same frame";
  EXPECT_EQ(scenes::Find("Loading"), old);
  frame::Run(0.01f);
  EXPECT_FALSE(scenes::Find("Loading") || scenes::Find("Extra"));
  EXPECT_EQ(scenes::Active().name, "Game");
}

TEST_F(SceneTest, AnEventDoesNotReachWhoIsGone) {
  Event<> event;
  auto* probe = SceneObject::Create("a")->AddComponent<Probe>();
  Connection connection = event.Connect(probe, [] { heard.push_back("event"); });
  // Drops the Awake and OnEnable from adding the probe.
  Heard();
  event();
  DestroyNow(probe);
  event();
  EXPECT_EQ(Heard(), (Words{"event", "probe.OnDisable", "probe.OnDestroy"}));
}

TEST_F(SceneTest, WhatIsMadeDuringAFrameBeginsWithTheNext) {
  Describe<Follower>("Follower", "Component");
  struct Maker : Component {
    // Get-or-add keeps it at one Follower, although this runs in every frame.
    void Update() override { Owner().GetOrAddComponent<Follower>(); }
  };
  Describe<Maker>("Maker", "Component");
  SceneObject::Create("a")->AddComponent<Maker>();
  frame::Run(0.001f);
  EXPECT_EQ(Heard(), Words{});
  frame::Run(0.001f);
  EXPECT_EQ(Heard(), (Words{"Update", "LateUpdate"}));
}

TEST_F(SceneTest, RoutinesWaitNestAndStopThemselves) {
  steps.clear();
  auto* probe = SceneObject::Create("a")->AddComponent<Probe>();
  auto run = probe->StartRoutine(Outer(probe));
  EXPECT_EQ(steps, "ai") << "the first step and a nested routine run inside the call";
  // The nested routine ends in this frame and the outer one goes on in the same frame, so "j" and
  // "b" come together. The wait of 0.05 s begins here.
  frame::Run(0.02f);
  EXPECT_EQ(steps, "aijb");
  probe->SetEnabled(false);  // does not stop routines
  frame::Run(0.02f);
  EXPECT_EQ(steps, "aijb");
  // Now 0.06 s have passed. The steps "c", "d" and "e" fall into one frame, since the end of the
  // frame is waited for within it.
  frame::Run(0.04f);
  EXPECT_EQ(steps, "aijbcde");
  frame::Run(0.02f);
  EXPECT_EQ(steps, "aijbcde");
  EXPECT_TRUE(run->done);
}

TEST_F(SceneTest, HidingTheObjectEndsItsRoutines) {
  steps.clear();
  auto* probe = SceneObject::Create("a")->AddComponent<Probe>();
  probe->StartRoutine(Outer(probe));
  probe->Owner().SetActive(false);
  // Showing the object again does not bring back what hiding it has ended.
  probe->Owner().SetActive(true);
  frame::Run(0.02f);
  frame::Run(0.02f);
  EXPECT_EQ(steps, "ai");

  probe->Owner().SetActive(false);
  // The first step still runs inside the call, hence the second "ai", but the handle comes back
  // finished.
  EXPECT_TRUE(probe->StartRoutine(Outer(probe))->done) << "and none goes on that is started on a hidden one";
  frame::Run(0.02f);
  EXPECT_EQ(steps, "aiai");
}

namespace {
// The result is static because the component itself is gone when the test looks at it.
struct Leaver : Component {
  static inline bool couldBeNamed = false;
  void OnDestroy() override { couldBeNamed = Ref<Leaver>(this) && Ref<Transform>(&GetTransform()); }
};
Routine Failing() {
  co_yield nullptr;
  throw std::runtime_error("on purpose");
}
Routine Waiting(RoutineHandle other) {
  steps += "w";
  co_yield other;
  steps += "never";
}
}  // namespace

TEST_F(SceneTest, TheLastCallbackCanStillHandItsObjectOn) {
  Describe<Leaver>("Leaver", "Component");
  DestroyNow(&SceneObject::Create("a")->AddComponent<Leaver>()->Owner());
  EXPECT_TRUE(Leaver::couldBeNamed);
}

TEST_F(SceneTest, WhoWaitsForARoutineThatFailsIsNotWoken) {
  steps.clear();
  auto* probe = SceneObject::Create("a")->AddComponent<Probe>();
  // The inner start runs first as an argument, so the failing routine already stands at its
  // co_yield when the other begins to wait for it.
  probe->StartRoutine(Waiting(probe->StartRoutine(Failing())));
  // The first frame lets the routine fail; the others leave time for a mistaken wake-up to show.
  for (int i = 0; i < 4; ++i) frame::Run(0.02f);
  EXPECT_EQ(steps, "w");
}

TEST_F(SceneTest, ADestroyedComponentKeepsNoRoutine) {
  steps.clear();
  auto* probe = SceneObject::Create("a")->AddComponent<Probe>();
  DestroyNow(&probe->Owner());
  EXPECT_TRUE(probe->StartRoutine(Outer(nullptr))->done) << "its memory lasts until the frame ends, and no longer";
  frame::Run(0.02f);
  EXPECT_EQ(steps, "ai");
}
