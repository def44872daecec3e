// The menus' showroom: its turntable, its camera and what stands behind the karts.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/Frame.h"
#include "showroom/AutoMoveAndRotate.h"
#include "showroom/KartShow.h"
#include "showroom/UI3DControl.h"

using namespace engine;

namespace {

// Runs the one showroom of the program against a small scene that is built anew for each test.
// SetUp creates the turntable, backgrounds and camera and only then calls OnGameSceneInit, which
// ties the long-lived showroom to these objects. The tests then call the showroom and look at the
// scene objects themselves, running frames where time matters. TearDown destroys both trees, so
// the showroom must be tied again before its next use.
class ShowroomTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  void SetUp() override {
    SceneObject* show = Below(Below(root, "kartShowCamera"), "RotRoot");
    turntable = show->AddComponent<AutoMoveAndRotate>();
    board = Below(show, "Board");
    Below(show, "KartShow")->AddComponent<KartShow>();
    SceneObject* holder = Below(root, "Background");
    // Two share a name on purpose, so that a search by name has to choose between them.
    for (const char* name : {"Beach", "Wood", "Wood"}) backgrounds.push_back(Below(holder, name));
    eye = Below(cameras, "Main")->AddComponent<Camera>();
    // These values are set before OnGameSceneInit, because they are the state that ResetKartCamera
    // has to bring back.
    eye->fieldOfView = 35, eye->depth = 2;
    eye->GetTransform().SetLocalPosition({1, 2, 3});
    showroom.OnGameSceneInit();
  }
  void TearDown() override {
    DestroyNow(root);
    DestroyNow(cameras);
  }
  static SceneObject* Below(SceneObject* parent, const char* name) {
    return SceneObject::Create(name, &parent->GetTransform());
  }
  // Degrees that the turntable goes in this time.
  float TurnIn(float seconds) {
    Quaternion before = turntable->GetTransform().LocalRotation();
    // Time passes in frames of a hundredth of a second, so half a second is 50 frames. Rounding
    // keeps a product that falls just short of a whole number from losing a frame.
    for (int i = 0; i < static_cast<int>(std::lround(seconds * 100)); ++i) frame::Run(0.01f);
    // This is the angle between two attitudes, so it tells nothing of the direction, and a turn
    // past 180 degrees would read as a smaller one.
    return Angle(before, turntable->GetTransform().LocalRotation());
  }

  SceneObject *root = SceneObject::Create("ModelRoot"), *cameras = SceneObject::Create("CameraGroup");
  std::vector<SceneObject*> backgrounds;
  SceneObject* board = nullptr;
  Ref<AutoMoveAndRotate> turntable;
  Ref<Camera> eye;
  UI3DControl& showroom = *MM::Get().MagicShow;
};

}  // namespace

TEST_F(ShowroomTest, TurnsWithTheFingerAndThenByItself) {
  turntable->rotateDegreesPerSecond.value = {0, 90, 0};
  // Left alone, it turns at its own speed: 90 degrees a second for half a second is 45.
  EXPECT_NEAR(TurnIn(0.5f), 45, 1);
  PointerEvent drag;
  // The large vertical part must not count: the speed afterwards is 60 degrees a second, not
  // something in proportion to 500.
  drag.delta = {10, 500};
  showroom.HandleRot(drag, false);
  EXPECT_NEAR(TurnIn(0.5f), 30, 1) << "sixty degrees a second, as long as the finger may still move";
  EXPECT_NEAR(TurnIn(1), 30, 2) << "half of it while it coasts";
  // Half a second of dragging and one of coasting are over, so its own 90 degrees a second are
  // back. The wider tolerance allows for the frames at which one phase passes into the next.
  EXPECT_NEAR(TurnIn(0.5f), 45, 2);
  showroom.SetAutoRotateStatus(false);
  EXPECT_NEAR(TurnIn(0.5f), 0, 0.01f);
}

TEST_F(ShowroomTest, CameraFindsItsWayBack) {
  showroom.SetKartCameraTrans({7, 7, 7}, {10, 20, 30}, {2, 2, 2}, 60);
  showroom.SetKartCameraDepth(5);
  EXPECT_EQ(eye->clear, ClearKind::Depth);
  showroom.ResetKartCamera();
  EXPECT_EQ(eye->GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(eye->GetTransform().LocalScale(), kOne);
  EXPECT_EQ(eye->fieldOfView, 35);
  EXPECT_EQ(eye->depth, 2);
  EXPECT_EQ(eye->clear, ClearKind::Sky);
}

TEST_F(ShowroomTest, BackgroundsAreFoundByNameAndTakenAway) {
  backgrounds[1]->SetActive(false);
  EXPECT_EQ(showroom.SetNewBackground("Wood"), backgrounds[1]) << "the first of that name";
  EXPECT_TRUE(backgrounds[1]->ActiveSelf());
  // The chosen background moves behind its siblings, from place 1 to 2. The vector here keeps the
  // order of creation, so its indices still hold.
  EXPECT_EQ(backgrounds[1]->GetTransform().SiblingIndex(), 2);
  EXPECT_EQ(showroom.SetNewBackground(""), nullptr);
  EXPECT_EQ(showroom.SetNewBackground("Beach"), backgrounds[0]) << "it stays the main one, though it is the last now";
  showroom.SetMainBackgroundActive(false);
  showroom.ResetDefBackground();
  EXPECT_TRUE(backgrounds[0]->ActiveSelf());
  EXPECT_FALSE(backgrounds[1]->ActiveSelf());
}

TEST_F(ShowroomTest, ChangesReachWhoeverListens) {
  // All three listeners write into this one list, so each check sees what the latest event
  // carried; a bool arrives as 0 or 1.
  std::vector<int> heard;
  Connection role = showroom.EventChangeRole.Connect([&](int id, int skin, int hat) { heard = {id, skin, hat}; });
  Connection kart = showroom.EventChangeKart.Connect([&](int id, int skin, bool hides) { heard = {id, skin, hides}; });
  Connection all = showroom.EventChangeAll.Connect([&](const std::vector<int>& parts) { heard = parts; });
  showroom.SendEventChangeRole(5, 2);
  EXPECT_EQ(heard, (std::vector{5, 2, 0})) << "without a hat";
  showroom.SendEventChangeKart(3, true);
  EXPECT_EQ(heard, (std::vector{3, 0, 1})) << "without a skin";
  showroom.SendEventChangeAll(1, 2, 3, 4, 5, 6, 7);
  EXPECT_EQ(heard, (std::vector{1, 2, 3, 4, 5, 6, 7}));
}

TEST_F(ShowroomTest, ShowsAgainAfterItWasMadeAnew) {
  KartShow* made = showroom.GetKartShow()->ReCover();
  // The frame gives work that was put off a chance to run, after which the showroom must hold the
  // new object and not the one it replaced.
  frame::Run(0.01f);
  EXPECT_EQ(showroom.GetKartShow(), made);
}

// The scene may close while the scripts go on asking.
TEST_F(ShowroomTest, AnswersWithoutAScene) {
  DestroyNow(root), DestroyNow(cameras);
  // The new roots bear other names and have no children, and OnGameSceneInit is not called again,
  // so the showroom is left with what it found in the scene now destroyed. They also give TearDown
  // something to destroy.
  root = SceneObject::Create("Root"), cameras = SceneObject::Create("Cameras");
  turntable = nullptr;
  // These six calls have no result to compare; they pass by coming back without touching a
  // destroyed object.
  showroom.LoadModelType(1);
  showroom.SetBoostOn(1, true);
  showroom.ResetKartCamera();
  showroom.ResetDefBackground();
  showroom.RemoveShowBoard();
  showroom.ResetDefaultModelContent();
  EXPECT_FALSE(showroom.IsAnimatorPlaying());
  EXPECT_TRUE(showroom.GetAllTriggersIdx().empty());
  EXPECT_EQ(showroom.SetNewBackground("Wood"), nullptr);
}
