// What stands beside and on a course, and answers karts or helps those who build it.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "course/DriftMarks.h"
#include "course/InGameTrack.h"
#include "course/TrackMarkers.h"
#include "engine/Camera.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Surfaces.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;

namespace {

// Whatever a test builds hangs below root and goes away with it. The race world and the game mode
// outlive a test, so TearDown has to put them back as well.
class MarksTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    app::RegisterAllTypes();
    // This function runs once for each suite, and SignsTest inherits it. The static lets the
    // collider step be added only the first time, as a second one would step all colliders twice
    // in a frame.
    [[maybe_unused]] static const bool isAdded = (frame::AddStep(frame::Step::Physics, &Collider::StepAll), true);
  }
  void TearDown() override {
    DestroyNow(root);
    // Only the RzRaceShown part of the world is replaced by a fresh one. This also drops
    // main_player and whatever else that part holds, if it points to things that went with root.
    static_cast<RzRaceShown&>(RzVWorld::Instance()) = {};
    Race().singleGameMode = RzSingleGameMode::SubMode_None;
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) frame::Run(1.0f / 60);
  }
  Transform& Add(const char* name, Transform& parent, Vector3 position = {}) {
    Transform& node = SceneObject::Create(name, &parent)->GetTransform();
    node.SetPosition(position);
    return node;
  }
  // The box is centred on the node, so a node at z = 10 with a depth of 20 covers z from 0 to 20.
  // As a trigger it reports karts without stopping them.
  template <class T>
  T& Zone(Transform& node, Vector3 size) {
    auto* box = node.Owner().AddComponent<BoxCollider>();
    box->isTrigger = true;
    box->size = size;
    return *node.Owner().AddComponent<T>();
  }
  // The kart needs a collider of its own to be noticed by the zones.
  Rondel& AddKart(int index, Vector3 position) {
    Transform& node = Add("Kart", root->GetTransform(), position);
    auto* kart = node.Owner().AddComponent<Rondel>();
    kart->player_idx = index;
    node.Owner().AddComponent<BoxCollider>();
    return *kart;
  }
  // Members of the base are made before those of a derived fixture, so SignsTest can already add
  // its kart below root in an initializer.
  Ref<SceneObject> root = SceneObject::Create("Root");
};

// Each sign has the sides A1 and A2 with one face below each, and its zones beside them. The
// manager is not added in SetUp, so that a test can first change the group that the manager will
// find.
class SignsTest : public MarksTest {
 protected:
  // A sign with two zones that overlap: from z = 0 to 20, and from 15 to 35.
  void SetUp() override {
    // The mode has to be set before the manager has its first frame, since it hides the group in
    // other modes.
    Race().singleGameMode = RzSingleGameMode::SubMode_Drift;
    group = &Add("Signs", root->GetTransform()).Owner();
    Transform& sign = Add("Sign1", group->GetTransform());
    sign.Owner().AddComponent<DriftMarkObject>();
    for (const char* side : {"A1", "A2"}) {
      auto* face = Add("Face", Add(side, sign)).Owner().AddComponent<MeshRenderer>();
      face->sharedMaterials = {normal};
      faces.push_back(face);
    }
    Zone<DriftMarkTrigger>(Add("Zone", sign, {0, 0, 10}), {10, 5, 20});
    Zone<DriftMarkTrigger>(Add("Zone", sign, {0, 0, 25}), {10, 5, 20});
  }
  // Adds the manager last, when signs, materials and player are there, and gives it three frames
  // to settle before a test looks at the faces.
  void Watch() {
    auto* manager = group->AddComponent<DriftMarkManager>();
    manager->A1NormalMat = manager->A2NormalMat = normal;
    manager->A1SpecialMat = manager->A2SpecialMat = bright;
    RzVWorld::Instance().main_player = kart;
    Frames(3);
  }
  // Both sides must change together, so the first face can then answer for the sign.
  bool Shines() const {
    EXPECT_EQ(faces[0]->sharedMaterials, faces[1]->sharedMaterials);
    return faces[0]->sharedMaterials[0] == bright;
  }
  Ref<SceneObject> group;
  std::vector<Ref<MeshRenderer>> faces;
  Ref<Material> normal = new Material, bright = new Material;
  // It starts at z = -20, well before the first zone.
  Ref<Rondel> kart = &AddKart(0, {0, 0, -20});
};

}  // namespace

// Each step goes on from the state that the one before has left. At z = 17 the kart is in both
// zones, and at 30 only in the second: leaving the first must not put out the sign. A drift needs
// both a drift bit and a direction, so kLeft alone and KS_ON_NORMAL_DRIFT alone do not count,
// while a perfect drift does.
TEST_F(SignsTest, ASignShinesWhileThePlayerDriftsInItsZones) {
  // It stands in the first zone while the player, drifting, is still outside. The sign must stay
  // dark.
  Ref<Rondel> other = &AddKart(1, {0, 0, 5});
  Watch();
  constexpr uint32_t kLeft = TS_DRIFT_LEFT, kDrift = KS_ON_NORMAL_DRIFT | kLeft;
  struct {
    const char* what;
    float z;
    uint32_t status;
    bool shines;
  } const steps[] = {{"another kart is there", -20, kDrift, false},
                     {"no drift", 5, kLeft, false},
                     {"a drift", 5, kDrift, true},
                     {"in both zones", 17, kDrift, true},
                     {"out of the first one", 30, kDrift, true},
                     {"the drift ends inside", 30, KS_ON_NORMAL_DRIFT, false},
                     {"another one begins", 30, KS_ON_PERFECT_DRIFT | kLeft, true},
                     {"it is passed", 60, kDrift, false}};
  for (const auto& step : steps) {
    kart->GetTransform().SetPosition({0, 0, step.z});
    kart->kart_status = step.status;
    // Place and status change together, and three frames let the zones and then the sign take
    // notice.
    Frames(3);
    EXPECT_EQ(Shines(), step.shines) << step.what;
  }
  Race().singleGameMode = RzSingleGameMode::SubMode_None;
  Frames(1);
  EXPECT_FALSE(group->ActiveSelf()) << "only drift races have signs";
}

// Each case spoils a fresh copy of the group before its manager is added. A side without its face,
// or with a second child, hides the whole group. A sign that has lost its mark does not.
TEST_F(SignsTest, AGroupIsHiddenWhenASignLacksAFace) {
  struct {
    const char* what;
    void (*spoil)(SceneObject& sign);
    bool isSeen = false;
  } const cases[] = {
      {"a mark", [](SceneObject& sign) { DestroyNow(sign.GetComponent<DriftMarkObject>()); }, true},
      {"a face", [](SceneObject& sign) { DestroyNow(&sign.GetTransform().Find("A2/Face")->Owner()); }},
      {"one face a side", [](SceneObject& sign) { SceneObject::Create("Another", sign.GetTransform().Find("A1")); }}};
  for (const auto& test : cases) {
    SceneObject* copy = Instantiate(*group, &root->GetTransform());
    // The first child of the copy is its Sign1.
    test.spoil(copy->GetTransform().Child(0)->Owner());
    copy->AddComponent<DriftMarkManager>();
    Frames(2);
    EXPECT_EQ(copy->ActiveSelf(), test.isSeen) << test.what;
  }
}

// All times count from the arrival, at 60 frames a second: after 16 frames the arm is on its way,
// after 46 it is up at 70 degrees, after 106 it is still up, and after 166 it is down again. The
// kart never leaves the zone, so standing there does not keep the barrier open.
TEST_F(MarksTest, ABarrierLiftsForWhoeverComesAndFallsLater) {
  Transform& node = Add("Barrier", root->GetTransform());
  auto& barrier = Zone<GanUpTrigger>(node, {4, 4, 4});
  barrier.gan = &Add("Arm", node);
  // Taken as a difference from 0, an angle just below 360 reads as a small negative one, so the
  // checks near 0 hold on both sides.
  auto angle = [&] { return DeltaAngle(0, barrier.gan->LocalEulerAngles().x); };
  // Its index is 5 and no main player is set: the barrier asks nobody who he is.
  Rondel& kart = AddKart(5, {0, 0, -20});
  Frames(30);
  EXPECT_NEAR(angle(), 0, 0.01f);
  kart.GetTransform().SetPosition({0, 0, 0});
  Frames(16);
  EXPECT_GT(angle(), 20);
  EXPECT_LT(angle(), 50);
  Frames(30);
  EXPECT_NEAR(angle(), 70, 0.01f);
  Frames(60);
  EXPECT_NEAR(angle(), 70, 0.01f);
  Frames(60);
  EXPECT_NEAR(angle(), 0, 0.01f) << "two seconds after the last arrival, and the time that it takes";
}

TEST_F(MarksTest, MarksStickToTheRoadAndKnowTheirPlace) {
  // A road that rises by 45 degrees towards +z, through the origin.
  auto* road = Add("Road", root->GetTransform()).Owner().AddComponent<MeshRenderer>();
  road->Owner().layer = kLayerRoad;
  road->mesh = new Mesh;
  road->mesh->AddQuad({{-50, -50, -50}, {-50, 50, 50}, {50, 50, 50}, {50, -50, -50}}, {}, 0, 0xffffffff);
  road->mesh->Changed();
  auto& gate = *Add("Gate", root->GetTransform(), {3, 8, 2}).Owner().AddComponent<WayPoint>();
  auto& above = *Add("Above", root->GetTransform(), {0, 90, 0}).Owner().AddComponent<WayPoint>();

  gate.StickToRoad(false);
  // The mark is lifted 0.1 along the road's normal, which leans to -z, so y gains and z loses 0.1
  // / sqrt(2), about 0.07. Below the gate, at z = 2, the road is at height 2.
  const float step = 0.1f / std::sqrt(2.0f);
  EXPECT_LT(Distance(gate.GetTransform().Position(), {3, 2 + step, 2 - step}), 0.001f) << "a little above the road";
  EXPECT_EQ(gate.GetTransform().Up(), kUp);
  // With false the mark keeps its upright stand, and with true it tilts to the normal of the road.
  gate.StickToRoad(true);
  EXPECT_GT(Dot(gate.GetTransform().Up(), Vector3{0, 1, -1}.Normalized()), 0.999f);
  // The same surface is still below, but no longer on the road layer, so the mark must stay where
  // it is.
  road->Owner().layer = kLayerDefault;
  above.StickToRoad(true);
  EXPECT_EQ(above.GetTransform().Position(), (Vector3{0, 90, 0})) << "nothing but roads counts";

  // Gates at z = 0 and 10; a start belongs between them.
  Transform &first = Add("First", root->GetTransform()), &second = Add("Second", root->GetTransform(), {0, 0, 10});
  auto* way = first.Owner().AddComponent<WayPoint>();
  auto* start = Add("Start", first).Owner().AddComponent<SpawnPoint>();
  // The comma moves the start first and then asks, so each check is about the new place.
  auto isValidAt = [&](float z) { return start->GetTransform().SetPosition({2, 0, z}), start->is_valid(); };
  EXPECT_TRUE(isValidAt(40)) << "nothing follows the gate";
  way->next = {&second};
  // The near end belongs to the stretch and the far end does not: 0 is valid and 10 is not, so a
  // start lies in one stretch only.
  for (auto [z, expected] : {std::pair{-0.1f, false}, {0.0f, true}, {9.9f, true}, {10.0f, false}})
    EXPECT_EQ(isValidAt(z), expected) << z;
  // A start takes its parent for its gate, and root has no WayPoint.
  start->GetTransform().SetParent(&root->GetTransform());
  EXPECT_FALSE(isValidAt(5)) << "it has no gate";
  second.SetPosition({10, 0, 0});
  way->PointToNext();
  EXPECT_NEAR(first.Forward().x, 1, 0.001f);
}

TEST_F(MarksTest, ItemBoxesStandWhereTheFileOfTheCourseHasThem) {
  // The usual folder is read before SetFolders replaces it, and is put back at the end for the
  // tests that follow.
  const std::string folder = testing::TempDir() + "item_boxes", usual = files::PackagedFolder();
  files::SetFolders(folder, "", "");
  // Two of them: each with its place and its angles.
  const unsigned char two[] = {2, 0, 0, 0};
  // The file is a count of four bytes, lowest first, and then six floats for each box: 4 + 2 * 24
  // = 52 bytes. The floats are copied as they lie in memory.
  const float places[] = {1, 2, 3, 0, 90, 0, -4, 0, 5, 0, 0, 0};
  Bytes file(two, two + sizeof two);
  const auto* numbers = reinterpret_cast<const unsigned char*>(places);
  file.insert(file.end(), numbers, numbers + sizeof places);
  ASSERT_TRUE(files::Write(folder + "/Levels/Quay.bytes", file));

  auto* course = root->AddComponent<InGameTrack>();
  Transform& boxes = Add("ToolBoxes", root->GetTransform());
  Frames(1);
  course->InitDesignData("Quay");
  ASSERT_EQ(boxes.ChildCount(), 2);
  EXPECT_EQ(boxes.Child(0)->Name(), "tb_1");
  EXPECT_NEAR(Distance(boxes.Child(0)->Position(), {1, 2, 3}), 0, 0.001f);
  EXPECT_NEAR(boxes.Child(0)->LocalEulerAngles().y, 90, 0.01f);
  EXPECT_NEAR(Distance(boxes.Child(1)->Position(), {-4, 0, 5}), 0, 0.001f);
  // The name becomes part of a file path, so one that leads out of the folder must be refused.
  EXPECT_ANY_THROW(course->InitDesignData("../Quay"));
  files::SetFolders(usual, "", "");
}

// The picture covers x from -2 to 2 and z from -1 to 1, half on the flat part and half on the
// slope. The wall at x = 1 goes right through it.
TEST_F(MarksTest, APictureLiesOnTheGroundBelow) {
  auto* ground = Add("Ground", root->GetTransform()).Owner().AddComponent<MeshRenderer>();
  ground->Owner().layer = kLayerRoad;
  ground->mesh = new Mesh;
  // Flat for z below 0, then rising by 45 degrees; and a wall.
  ground->mesh->AddQuad({{-9, 0, -9}, {-9, 0, 0}, {9, 0, 0}, {9, 0, -9}}, {}, 0, 0xffffffff);
  ground->mesh->AddQuad({{-9, 0, 0}, {-9, 9, 9}, {9, 9, 9}, {9, 0, 0}}, {}, 0, 0xffffffff);
  ground->mesh->AddQuad({{1, 0, -9}, {1, 9, -9}, {1, 9, 9}, {1, 0, 9}}, {}, 0, 0xffffffff);
  ground->mesh->Changed();
  auto* picture = Add("Picture", root->GetTransform(), {0, 3, 0}).Owner().AddComponent<Projector>();
  picture->GetTransform().SetLocalScale({4, 6, 2});
  auto* eye = Add("Eye", root->GetTransform()).Owner().AddComponent<Camera>();
  Ref<Mesh> laid = new Mesh;
  picture->Write(*eye, *laid);
  float area = 0;
  for (size_t i = 0; i + 2 < laid->indices.size(); i += 3) {
    auto at = [&](size_t k) { return laid->vertices[laid->indices[i + k]].position; };
    Vector3 across = Cross(at(1) - at(0), at(2) - at(0));
    // The y of the cross product is twice the triangle's area as seen from above, so the slope
    // does not enlarge it: 4 * 2 = 8. An upright wall would add nothing here, which is why the
    // corners are checked too.
    area += std::abs(across.y) / 2;
  }
  EXPECT_NEAR(area, 8, 0.01f) << "as large as the picture, seen from above";
  for (const Vertex& corner : laid->vertices) {
    EXPECT_NEAR(corner.position.y, std::max(corner.position.z, 0.0f), 0.001f) << "on the ground, and not on the wall";
    EXPECT_NEAR(corner.uv.x, corner.position.x / 4 + 0.5f, 0.001f);
    // The picture begins at height 3 and reaches 6 down: the alpha is 0.5 on the ground at 0 and
    // about 0.67 where the slope reaches 1.
    EXPECT_NEAR(static_cast<float>(corner.color >> 24) / 255, 1 - (3 - corner.position.y) / 6, 0.01f) << "it fades";
  }
  DestroyNow(laid);
}
