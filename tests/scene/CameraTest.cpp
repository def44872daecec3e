// The race's camera, its controllers and its paths.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "camera/CameraControllers.h"
#include "camera/CameraManager.h"
#include "camera/RzCameraPath.h"
#include "camera/SmallCameras.h"
#include "camera/SpecialCameraRoot.h"
#include "core/CameraUtils.h"
#include "engine/Collider.h"
#include "engine/Device.h"
#include "engine/Frame.h"
#include "engine/Screen.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"

using namespace engine;

namespace {

// Everything a test makes hangs below one root, so that destroying the root clears it all away.
class CameraTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    app::RegisterAllTypes();
    // This runs for each suite that uses the fixture, but the static is set up only once, so the
    // physics step is not added twice.
    [[maybe_unused]] static const bool isAdded = (frame::AddStep(frame::Step::Physics, &Collider::StepAll), true);
  }
  void TearDown() override {
    DestroyNow(root);
    // The world is a single shared object. Only its base part is assigned, which drops what a test
    // has put there.
    static_cast<RzRaceShown&>(RzVWorld::Instance()) = {};
  }
  // Sixty frames make one second, so the 90 frames used in many places are one and a half.
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) frame::Run(1.0f / 60);
  }
  Ref<SceneObject> root = SceneObject::Create("Root");
};

// A rig behind a kart, with three controllers.
class RigTest : public CameraTest {
 protected:
  void SetUp() override {
    kart = SceneObject::Create("Kart", &root->GetTransform())->AddComponent<Rondel>();
    SceneObject* rigObject = SceneObject::Create("Rig", &root->GetTransform());
    // The rig stays inactive while it is built, so that it starts only when its nodes, its owner
    // and its controllers are complete.
    rigObject->SetActive(false);
    Transform* node = &rigObject->GetTransform();
    // Each node is made below the one before it, and after the loop the variable points to the
    // innermost, Eye.
    for (const char* name : {"Roll", "Pivot", "Eye"}) node = &SceneObject::Create(name, node)->GetTransform();
    eye = node->Owner().AddComponent<Camera>();
    rig = rigObject->AddComponent<CameraManager>();
    rig->followStep = CameraManager::FollowStep::Frame;
    rig->owner = kart;
    rig->SetTarget(&kart->GetTransform());
    // The pointer is always null and only carries the type, which lets one lambda add different
    // controllers.
    auto add = [&]<class T>(T*, int priority, float distance, float fov) {
      auto* controller = rigObject->AddComponent<T>();
      controller->priority = priority, controller->distance = distance, controller->fov = fov;
      controller->smoothTime = 0.2f;
    };
    // The lowest priority number is asked first. The special controller does not answer without a
    // stretch of course, the drift one answers only during a drift, and so the normal one remains
    // with its distance of 5.
    add(static_cast<SpecialCameraController*>(nullptr), 1, 20, 60);
    add(static_cast<DriftCarmerController*>(nullptr), 2, 7, 60);
    add(static_cast<NormalCameraController*>(nullptr), 3, 5, 60);
    rigObject->SetActive(true);
    Frames(2);
    // Sets the first view directly, so tests begin with the camera in place and need not wait for
    // it to glide there.
    rig->UpdateFollowTarget_First();
  }
  // Measured along the kart's own axis: positive behind it, negative in front of it, however the
  // kart is turned.
  float Behind() const { return -kart->GetTransform().InverseTransformPoint(eye->GetTransform().Position()).z; }

  Ref<Rondel> kart;
  Ref<CameraManager> rig;
  Ref<Camera> eye;
};

}  // namespace

TEST_F(RigTest, FollowsTheFirstControllerThatAnswers) {
  EXPECT_NEAR(Behind(), 5, 0.05f);
  // The drift controller takes over with its distance of 7. After one frame the camera has covered
  // less than a quarter of the way, and after 1.5 seconds it has arrived.
  kart->kart_status = TS_DRIFT_LEFT;
  Frames(1);
  EXPECT_LT(Behind(), 5.5f) << "it goes there softly";
  Frames(90);
  EXPECT_NEAR(Behind(), 7, 0.1f);
  EXPECT_NEAR(rig->GetDriftAng(), -15, 0.01f);
  kart->kart_status = 0;
  Frames(90);
  EXPECT_NEAR(Behind(), 5, 0.1f);
}

TEST_F(RigTest, SwingsInFromTheFrontAndLooksBackWhenAsked) {
  rig->DoStartPath();
  Frames(1);
  EXPECT_LT(Behind(), -4) << "the kart's face first";
  Frames(130);
  EXPECT_NEAR(Behind(), 5, 0.05f);
  // Looking back is a cut and not a glide: one frame is enough in both directions.
  rig->LookBack(true);
  Frames(1);
  EXPECT_LT(Behind(), -4);
  rig->LookBack(false);
  Frames(1);
  EXPECT_GT(Behind(), 4);
}

TEST_F(RigTest, ShowsSpeedLinesUntilTheFinish) {
  SceneObject* lines = SceneObject::Create("Lines", &root->GetTransform());
  // The first slot holds the speed lines; the frost test uses the third and leaves the two before
  // it empty, which must be allowed.
  rig->screenEffects = {lines};
  kart->kart_status = KS_DRIFT_NITRO;
  Frames(1);
  EXPECT_TRUE(lines->ActiveSelf());
  // A pad that he crosses after it brings none over the result.
  rig->isFinishLookBack = true;
  Frames(1);
  EXPECT_FALSE(lines->ActiveSelf());
}

TEST_F(RigTest, NoFrostStaysOnWhoThawsBeforeItShows) {
  SceneObject* frost = SceneObject::Create("Frost", &root->GetTransform());
  frost->SetActive(false);
  rig->screenEffects = {nullptr, nullptr, frost};
  // The frost is due after 0.3 seconds. The thaw comes after 0.1, and the 30 frames that follow go
  // well beyond the due time, so a show still pending would be seen.
  rig->SetFrozenEffect(true, 0.3f);
  Frames(6);
  rig->SetFrozenEffect(false, 0);
  Frames(30);
  EXPECT_FALSE(frost->ActiveSelf());
  // The same delay without a thaw proves that the frost does appear.
  rig->SetFrozenEffect(true, 0.3f);
  Frames(30);
  EXPECT_TRUE(frost->ActiveSelf());
}

TEST_F(RigTest, ALeapKeepsItsViewUntilTheLanding) {
  auto* shown = rig->Owner().AddComponent<Animator>();
  shown->controller = new AnimatorController;
  for (const char* state : {"Idle", "CameraShake", "CameraUp"}) shown->controller->states.push_back({.name = state});
  auto shows = [&](const char* state) { return shown->CurrentState().IsName(state); };
  rig->PlayCameraUp();
  Frames(1);  // the kart is told of its skill before it flies
  kart->kart_status = KS_LONGJUMP;
  // A shake is asked for during the leap and must not replace the leap's view.
  rig->PlayCameraShake();
  Frames(1);
  EXPECT_TRUE(shows("CameraUp"));
  rig->RestoreCameraUp();
  kart->kart_status = 0;
  Frames(1);
  EXPECT_TRUE(shows("Idle")) << "it glides back";
  rig->PlayCameraShake();
  EXPECT_TRUE(shows("CameraShake")) << "at the next jump";
  // The kart never enters a long jump here, so the view has to be released by the restore alone
  // and not by a landing.
  rig->PlayCameraUp();
  rig->RestoreCameraUp();
  rig->PlayCameraShake();
  EXPECT_TRUE(shows("CameraShake")) << "after a leap that was no long flight";
}

TEST_F(RigTest, RollsWithTheKartButNeverUpsideDown) {
  struct {
    // The roll goes against the tilt at six tenths of it, so 30 gives -18, and it stops at 27.
    // Only the kart's right side is passed in, and at 170 degrees it is as high as at 10, hence
    // -6.
    float kart, expected;
  } const cases[] = {{0, 0}, {30, -18}, {60, -27}, {-60, 27}, {170, -6}};
  for (auto [tilt, expected] : cases)
    EXPECT_NEAR(rig->GetCameraAng(Quaternion::Euler(0, 40, tilt) * kRight), expected, 0.01f) << tilt;
}

TEST_F(RigTest, LevelsALeaningRoadInBothDirections) {
  // The road leans by 20 degrees and six tenths of that, 12, are taken back, which leaves 8.
  kart->GetTransform().SetEulerAngles({0, 0, 20});
  for (bool back : {false, true}) {
    rig->LookBack(back);
    Frames(400);
    // Looking back turns the camera's right side round and with it the sign, so only the size is
    // compared.
    EXPECT_NEAR(std::abs(eye->GetTransform().Right().y), std::sin(8 * kDegToRad), 0.01f) << back;
  }
}

TEST_F(RigTest, AStretchOfTheCourseHasItsOwnView) {
  SceneObject* area = SceneObject::Create("Area", &root->GetTransform());
  // A gate is a trigger that the kart can pass through. The collider is returned because the
  // stretch lists its gates by their colliders.
  auto gateAt = [&](float z) {
    SceneObject* gate = SceneObject::Create("Gate", &area->GetTransform());
    gate->GetTransform().SetPosition({0, 0, z});
    gate->AddComponent<SpecialCameraNode>();
    auto* box = gate->AddComponent<BoxCollider>();
    box->isTrigger = true;
    return box;
  };
  auto* stretch = area->AddComponent<SpecialCameraRoot>();
  stretch->enterTriggers = {gateAt(20)}, stretch->leaveTriggers = {gateAt(40)};
  auto* view = area->AddComponent<SpecialCameraController>();
  view->distance = 9, view->smoothTime = 0.1f;
  kart->Owner().AddComponent<BoxCollider>();
  // The camera is known to the world, but no main player is set yet, so the kart counts as
  // somebody else's at first.
  RzVWorld::Instance().CarCamera = rig;

  // The kart jumps to its place, and 90 frames then leave the view time to settle.
  auto driveTo = [&](float z) {
    Frames(2);
    kart->GetTransform().SetPosition({0, 0, z});
    Frames(90);
  };
  driveTo(20);
  EXPECT_NEAR(Behind(), 5, 0.1f) << "others change nothing";
  // Back out of the gate, so that the next drive there is a new entry, this time as the main
  // player.
  driveTo(0);
  RzVWorld::Instance().main_player = kart;
  driveTo(20);
  EXPECT_NEAR(Behind(), 9, 0.1f);
  driveTo(40);
  EXPECT_NEAR(Behind(), 5, 0.1f);
}

TEST_F(CameraTest, APathIsPlayedFromPlaceToPlace) {
  auto* camera = SceneObject::Create("Camera", &root->GetTransform())->AddComponent<Camera>();
  auto* path = SceneObject::Create("Path", &root->GetTransform())->AddComponent<RzCameraPath>();
  path->useMainCamera = false;
  path->selectedCamera = camera;
  // Places and angles alternate. The points lie at x 0, 10 and 20, and only the last is turned, by
  // 90 degrees, so the camera ends up looking along +x.
  path->SetPlaces({{0, 0, 0}, {}, {10, 0, 0}, {}, {20, 0, 0}, {0, 90, 0}});
  Frames(1);
  auto at = [&] { return camera->GetTransform().Position().x; };

  path->PlayPath(1);
  // 29 of the 60 frames are just under half the time. 40 more go past the end, where the camera
  // must stay on the last point.
  Frames(29);
  EXPECT_NEAR(at(), 10, 0.5f) << "half the time takes it to the middle point";
  Frames(40);
  EXPECT_FLOAT_EQ(at(), 20);
  EXPECT_FALSE(path->IsPlaying());
  EXPECT_NEAR(camera->GetTransform().Forward().x, 1, 0.001f);

  // A flight ends when its object is hidden: whoever shows it again can begin a new one.
  path->PlayPath(1);
  path->Owner().SetActive(false);
  EXPECT_FALSE(path->IsPlaying());
  path->Owner().SetActive(true);

  // Only between two neighbours, and backwards when asked so.
  int ends = 0;
  path->PlayPathByIdx(1, 0, [&] { ++ends; });
  Frames(40);
  EXPECT_FLOAT_EQ(at(), 0);
  EXPECT_EQ(ends, 1);
  // Beyond the points nothing moves, and whoever waits is told.
  path->PlayPathByIdx(7, 9, [&] { ++ends; });
  Frames(2);
  EXPECT_FLOAT_EQ(at(), 0);
  EXPECT_EQ(ends, 2);
  auto* copy = Instantiate(path->Owner(), &root->GetTransform())->GetComponent<RzCameraPath>();
  // This point is used again below: the copy's way back ends at 50, not at 0.
  copy->points[0].position.x = 50;
  EXPECT_EQ(path->points[0].position.x, 0) << "a copy has points of its own";

  // A path finds the main camera also when it is used in the frame that makes it.
  camera->Owner().tag = "MainCamera";
  copy->useMainCamera = true;
  copy->selectedCamera = nullptr;
  // No frame has run since the copy was told to use the main camera, so the call itself has to
  // look for it by its tag.
  copy->SetCurrentWayPoint(1);
  copy->RefreshTransform();
  EXPECT_FLOAT_EQ(at(), 10);
  // Emptied again, so that playing a path must find the camera on its own as well.
  copy->selectedCamera = nullptr;
  copy->UpdateTimeInSeconds(1);
  copy->PlayPathByIdx(1, 0, [&] { ++ends; });
  Frames(40);
  EXPECT_FLOAT_EQ(at(), 50);
  EXPECT_EQ(ends, 3);
  // Another scene may have brought another one since.
  DestroyNow(camera);
  // The position helper captured this variable by reference, so from here on it reads the new
  // camera.
  camera = SceneObject::Create("Next", &root->GetTransform())->AddComponent<Camera>();
  camera->Owner().tag = "MainCamera";
  // No duration at all: the camera goes to the last point within a few frames.
  copy->PlayPath(0);
  Frames(3);
  EXPECT_FLOAT_EQ(at(), 20);
}

TEST_F(CameraTest, PortraitsShowAThingWholeUnlessItSaysFromWhereItWantsToBeSeen) {
  auto* camera = SceneObject::Create("Camera", &root->GetTransform())->AddComponent<Camera>();
  SceneObject* thing = SceneObject::Create("Thing", &root->GetTransform());
  auto* body = SceneObject::Create("Body", &thing->GetTransform())->AddComponent<BoxCollider>();
  // A tall, a wide, a deep and an even box, so that each direction decides the distance once. The
  // last one, 3 on each side, stays for the checks below.
  for (Vector3 size : {Vector3{1, 2, 1}, {4, 1, 1}, {1, 1, 4}, {3, 3, 3}}) {
    body->size = size;
    thing->GetTransform().SetPosition({10, 0, 5});
    CameraUtils::ViewObject(*camera, *thing);
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of the number choose the side on each axis: corner 5 is right, low and far.
      Vector3 sign{corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f};
      Vector3 seen = camera->WorldToViewportPoint({10 + sign.x * size.x, sign.y * size.y, 5 + sign.z * size.z});
      Vector2 aside{std::abs(seen.x - 0.5f), std::abs(seen.y - 0.5f)};
      // The picture reaches 0.5 from its centre, so 0.6 lets a corner stick out a little. The
      // depth must be positive, since a point behind the camera could otherwise pass.
      EXPECT_TRUE(aside.x < 0.6f && aside.y < 0.6f && seen.z > 0) << size.x << " " << corner;
    }
  }
  // The upper half fills the picture where the whole did.
  CameraUtils::ViewUpHalfObject(*camera, *thing);
  // The box reaches from -1.5 to 1.5, so 0.75 is the middle of its upper half. It must be near the
  // centre of the picture or above it, and the lower edge below the frame.
  EXPECT_GT(camera->WorldToViewportPoint({10, 0.75f, 5}).y, 0.4f);
  EXPECT_LT(camera->WorldToViewportPoint({10, -1.5f, 5}).y, 0);

  // The marker is found by its name even below a child. Its place is taken over as it is, and the
  // size of the thing no longer counts.
  SceneObject* look = SceneObject::Create(CameraUtils::CAMERA_WHOLE_BODY, &body->GetTransform());
  look->GetTransform().SetPosition({1, 2, 3});
  CameraUtils::ViewObject(*camera, *thing);
  EXPECT_EQ(camera->GetTransform().Position(), (Vector3{1, 2, 3}));
}

TEST_F(CameraTest, ASubCameraFollowsTheMainOne) {
  Ref<Camera> sub;
  // Without a main camera there is nothing to follow, so the call reports false and a position on
  // the screen is zero.
  EXPECT_FALSE(CameraUtils::CheckSubCameraWithMain(sub, "Sub", ClearKind::Depth, 5, 2));
  EXPECT_EQ(CameraUtils::World2ScreenPos({1, 2, 3}), Vector2{});
  auto* main = SceneObject::Create("Main", &root->GetTransform())->AddComponent<Camera>();
  CameraUtils::SetMainCamera(main);
  EXPECT_TRUE(CameraUtils::CheckSubCameraWithMain(sub, "Sub", ClearKind::Depth, 5, 2));
  EXPECT_EQ(sub->cullingMask, 1u << 5);
  main->fieldOfView = 42;
  // A second call keeps the same camera and only brings it up to date, here with the new field of
  // view.
  Camera* before = sub;
  EXPECT_TRUE(CameraUtils::CheckSubCameraWithMain(sub, "Sub", ClearKind::Depth, 5, 2));
  EXPECT_EQ(sub, before);
  EXPECT_EQ(sub->fieldOfView, 42);
  // From the top left: what lies low has a large y.
  EXPECT_GT(CameraUtils::World2ScreenPos({0, -4, 10}).y, static_cast<float>(Screen::height) * 0.8f);
}

TEST_F(CameraTest, ACameraThatIsTakenOffAThingDrawsNoMore) {
  SceneObject* thing = SceneObject::Create("Thing", &root->GetTransform());
  Ref<Camera> eye = SceneObject::Create("Eye", &thing->GetTransform())->AddComponent<Camera>();
  // The camera stops at once but is removed only with the next frame, when the reference becomes
  // empty.
  CameraUtils::DisableCamera(*thing);
  EXPECT_FALSE(eye->IsRunning()) << "not even in this frame";
  Frames(1);
  EXPECT_FALSE(eye);
}

TEST_F(CameraTest, ThingsFaceTheCameraInTheirOwnWay) {
  auto* eye = SceneObject::Create("Eye", &root->GetTransform())->AddComponent<Camera>();
  auto* thing = SceneObject::Create("Thing", &root->GetTransform())->AddComponent<FaceCamera>();
  SceneObject* menu = SceneObject::Create("CameraGroup", &root->GetTransform());
  SceneObject::Create("Main", &menu->GetTransform())->AddComponent<Camera>();
  // Lets the thing look for a camera by itself before one is assigned to it.
  Frames(1);
  thing->specialCamera = eye;  // counts also when another one was found before
  const Vector3 toEye = Vector3{6, 8, 0}.Normalized();
  using enum FaceCameraLockType;
  // The eye lies at (0.6, 0.8, 0) as a direction. LockUp may only turn about the upright axis, so
  // the height falls away and +x remains. LockForward keeps its front and leans its top towards
  // the eye. Free does not look at the place at all but turns against the camera's own direction.
  // An up of zero means that it is not checked.
  struct {
    FaceCameraLockType type;
    Vector3 eye, forward, up;  // what is expected of the thing, which stands upright and looks along +z
  } const cases[] = {{BillBoard, {6, 8, 0}, toEye, {0, 0, 0}},
                     {BillBoard, {0, 0.2f, 0}, kForward, kUp},  // too near
                     {Free, {6, 8, 0}, -kRight, kUp},
                     {LockUp, {6, 8, 0}, kRight, kUp},
                     {LockForward, {6, 8, 0}, kForward, toEye}};
  eye->GetTransform().SetForward(kRight);
  for (const auto& test : cases) {
    thing->lockType = test.type;
    // The locked kinds start from the rotation the thing has, so each case begins upright again.
    thing->GetTransform().SetRotation({});
    eye->GetTransform().SetPosition(test.eye);
    Frames(1);
    EXPECT_LT(Distance(thing->GetTransform().Forward(), test.forward), 0.001f) << &test - cases;
    EXPECT_TRUE(test.up == Vector3() || Distance(thing->GetTransform().Up(), test.up) < 0.001f) << &test - cases;
  }
}

TEST_F(CameraTest, TheViewFollowsTheDevicesTilt) {
  auto* eye = SceneObject::Create("Eye", &root->GetTransform())->AddComponent<Camera>();
  auto* tilt = eye->Owner().AddComponent<Gyro>();
  eye->GetTransform().SetEulerAngles({10, 50, 0});
  auto angles = [&] { return eye->GetTransform().EulerAngles(); };
  // No attitude can be asked for yet, so the view must stay where it was set.
  tilt->UpdateCamGyro(true, 1000, true);
  Frames(2);
  EXPECT_NEAR(angles().y, 50, 0.01f) << "a machine without gyroscope";

  Quaternion attitude;
  // Reads the local variable by reference, so turning it below turns the device. The hook is
  // shared and is emptied at the end, before the variable goes.
  Device::attitude = [&] { return attitude; };
  tilt->Init(0, 20, 40, 70);
  tilt->UpdateCamGyro(true, 1000, true);
  auto turnBy = [&](Vector3 degrees) {
    // Turns add up. The first brings the view from 50 to 62; the second would bring it to 102 and
    // is stopped at 70.
    attitude = attitude * Quaternion::Euler(degrees);
    Frames(1);
  };
  turnBy({0, 12, 0});
  EXPECT_NEAR(angles().y, 62, 0.5f);
  EXPECT_NEAR(angles().z, 0, 0.01f) << "it never rolls";
  turnBy({0, 40, 0});
  EXPECT_NEAR(angles().y, 70, 0.01f) << "not beyond its range";
  // The turns made so far are forgotten and the present attitude becomes the new zero, so the view
  // is back at 50.
  Screen::turnedOver = true;
  Frames(1);
  EXPECT_NEAR(angles().y, 50, 0.01f) << "the other way round it begins anew";
  // A narrow width makes the screen upright. Width and orientation are shared as well and are put
  // back below for the tests that follow.
  Screen::width = 400;
  turnBy({0, 12, 0});
  EXPECT_NEAR(angles().y, 50, 0.01f) << "upright it rests";
  Screen::width = 1280;
  Screen::turnedOver = false;
  Device::attitude = nullptr;
}

TEST_F(CameraTest, AViewCirclesItsThingWhenNobodyTouchesIt) {
  auto* view = SceneObject::Create("View", &root->GetTransform())->AddComponent<CameraRotate>();
  view->targetObject = &SceneObject::Create("Thing", &root->GetTransform())->GetTransform();
  view->targetObject->SetPosition({3, 0, 0});
  view->averageDistance = 8;
  // Gives the view time to reach its distance before the starting place is noted.
  Frames(50);
  Vector3 before = view->GetTransform().Position();
  EXPECT_NEAR(Distance(before, {3, 0, 0}), 8, 0.01f);
  // Ten seconds without a touch: the place must change while the distance stays 8, which makes it
  // a circle and no drift.
  Frames(600);
  EXPECT_GT(Distance(view->GetTransform().Position(), before), 1);
  EXPECT_NEAR(Distance(view->GetTransform().Position(), {3, 0, 0}), 8, 0.01f);

  // The view's target is destroyed under it. It must go on turning without touching what is gone.
  DestroyNow(&view->targetObject->Owner());
  before = view->GetTransform().Position();
  Frames(600);
  EXPECT_GT(Distance(view->GetTransform().Position(), before), 1) << "round what lies before it";
}
