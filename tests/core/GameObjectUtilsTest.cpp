/*
 * Pins down how the GameObjectUtils helpers search, place, clear and measure a small tree of scene
 * objects. The fixture builds the same four objects anew for each test, so a test may rename, move
 * or destroy them. Some effects show at once and others only when frame::Run ends a frame, so the
 * tests step frames by hand to tell the two apart.
 */
#include <gtest/gtest.h>

#include "core/CameraUtils.h"
#include "core/GameObjectUtils.h"
#include "engine/Camera.h"
#include "engine/Collider.h"
#include "engine/Frame.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Rigidbody.h"
#include "engine/Rooms.h"
#include "engine/Screen.h"

using namespace engine;
using U = GameObjectUtils;

namespace {

// A with the children B and C; D is a child of B.
class GameObjectUtilsTest : public testing::Test {
 protected:
  static SceneObject* Below(SceneObject* parent, const char* name) {
    return SceneObject::Create(name, &parent->GetTransform());
  }
  void SetUp() override {
    RegisterEngineTypes();
    a = SceneObject::Create("A");
    b = Below(a, "B");
    c = Below(a, "C");
    d = Below(b, "D");
  }
  void TearDown() override { frame::Shutdown(); }
  SceneObject *a, *b, *c, *d;
  using Objects = std::vector<SceneObject*>;
};

}  // namespace

TEST_F(GameObjectUtilsTest, WalksTheLastChildFirst) {
  std::string visited;
  // The comma expression appends the name and then yields false, with which the walk goes on to
  // the end. C comes before B, and D follows its parent.
  U::ForeachTransform(a->GetTransform(), [&](Transform& node) { return visited += node.Owner().name, false; });
  EXPECT_EQ(visited, "ACBD");
  c->name = "D";
  EXPECT_EQ(U::FindChildRecursively(*a, "D"), c);
  EXPECT_EQ(U::FindChildRecursively(*a, "A"), a);
  EXPECT_EQ(U::FindChildRecursively(*a, "E"), nullptr);
  // The leaves are siblings, so the tree stays shallow, but a search for a name that nobody has
  // must pass over a thousand objects. It then throws instead of returning null.
  for (int i = 0; i < 1025; ++i) Below(d, "leaf");
  EXPECT_ANY_THROW(U::FindChildRecursively(*a, "E"));
}

TEST_F(GameObjectUtilsTest, NamesPlacesAndFindsThem) {
  EXPECT_EQ(U::GetLocation(*d), "A/B/D");
  EXPECT_EQ(U::GetLocation(*d, 2), "B/D");
  EXPECT_EQ(U::GetLocation(*d, 1), "D");
  // A location is read from the object upwards, the reverse of GetLocation. The third name is not
  // compared here, since the grandparent is called A. A chain that does not fit gives an empty
  // list, while E, a name no object has, gives nullopt.
  EXPECT_EQ(U::GetObjectsByLocation(*a, "D/B/anything"), Objects{d});
  EXPECT_EQ(U::GetObjectsByLocation(*a, "D/C/A"), Objects{});
  EXPECT_EQ(U::GetObjectsByLocation(*a, "D/E/A"), std::nullopt);
  EXPECT_TRUE(U::IsChildOf(d, a));
  EXPECT_TRUE(U::IsChildOf(a, a));
  EXPECT_FALSE(U::IsChildOf(a, d));
  EXPECT_FALSE(U::IsChildOf(nullptr, a));
}

TEST_F(GameObjectUtilsTest, ClearsByLayerWithoutTouchingTheObjectItself) {
  a->layer = b->layer = 3;
  Ref<SceneObject> b_(b), c_(c), d_(d);
  // Bit 3 selects layer 3. A is on it but is only the starting point and stays; B goes at once and
  // takes D along, whatever D's layer.
  U::ClearByMask(*a, 1u << 3);
  EXPECT_FALSE(b_);
  EXPECT_FALSE(d_) << "it hung on B";
  ASSERT_TRUE(c_);
  // The mask is tested against an object's present layer: A is on 3 and keeps it, yet the walk
  // still reaches C on layer 0.
  U::SetLayerRecursively(*a, 5, 1u << 0);
  EXPECT_EQ(a->layer, 3);
  EXPECT_EQ(c->layer, 5);
}

TEST_F(GameObjectUtilsTest, DestroysChildrenAtTheEndOfTheFrame) {
  U::DestroyChildren(*a);
  EXPECT_EQ(a->GetTransform().ChildCount(), 2);
  EXPECT_FALSE(b->ActiveSelf()) << "not seen beside what takes its place";
  frame::Run(0.01f);
  EXPECT_EQ(a->GetTransform().ChildCount(), 0);
}

TEST_F(GameObjectUtilsTest, KeepsOrResetsThePlacementUnderANewParent) {
  c->GetTransform().SetLocalPosition({1, 2, 3});
  b->GetTransform().SetLocalPosition({10, 0, 0});
  // The local position is kept, not the place in the world: 10 + 1 gives x = 11.
  U::SetParent(c, b);
  EXPECT_EQ(c->GetTransform().Position(), (Vector3{11, 2, 3}));
  SceneObject* copy = U::Clone(*c);
  EXPECT_EQ(copy->Parent(), b);
  EXPECT_EQ(copy->GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
  U::SetParent(c, b, true);
  EXPECT_EQ(c->GetTransform().LocalPosition(), Vector3());
  U::SetParent(c, nullptr);
  EXPECT_EQ(c->Parent(), b);
}

TEST_F(GameObjectUtilsTest, FindsWhatStandsUnderAPointOfTheScreen) {
  const Vector2 middle{static_cast<float>(Screen::width) / 2, static_cast<float>(Screen::height) / 2};
  // A missing camera gives nullopt, as against the empty list for a point that hits nothing.
  EXPECT_EQ(U::FindBehaviourByScreenPos<Rigidbody>(middle, ~0u), std::nullopt) << "without a camera";
  CameraUtils::SetMainCamera(c->AddComponent<Camera>());
  a->GetTransform().SetPosition({0, 0, 0});
  // The box stands on its object's origin, so with a height of 1 its middle comes to y = 0,
  // straight ahead of the camera.
  d->GetTransform().SetPosition({0, -0.5f, 10});
  d->layer = 3;
  U::SetBoxCollider(*d, {1, 1, 1});  // its middle lies before the camera
  U::AddRigidbody(*b);
  EXPECT_EQ(U::FindBehaviourByScreenPos<Rigidbody>(middle, 1u << 3), Objects{d});
  // With its own Rigidbody gone, the hit on D is answered by B. The mask applies to the object
  // with the collider, as B is not on layer 3.
  DestroyNow(d->GetComponent<Rigidbody>());
  EXPECT_EQ(U::FindBehaviourByScreenPos<Rigidbody>(middle, 1u << 3), Objects{b}) << "the nearest ancestor";
  EXPECT_EQ(U::FindBehaviourByScreenPos<Rigidbody>(middle, 1u << 4), Objects{});
  // A tenth of the picture above its middle is more than a metre there.
  EXPECT_EQ(U::FindBehaviourByScreenPos<Rigidbody>(middle * Vector2{1, 0.8f}, ~0u), Objects{});
  EXPECT_EQ(U::GetColliderBounds(*a).max, (Vector3{0.5f, 0.5f, 10.5f})) << "from the object's own place on";
}

TEST_F(GameObjectUtilsTest, MovementsBeginAnewAtOnce) {
  frame::AddStep(frame::Step::Animators, &Animator::StepAll);
  Ref<Clip> rise = new Clip;
  rise->name = "Rise slowly";
  rise->tracks = {{"", "Transform", "localPosition", {{}, Curve::Linear(0, 2, 1, 4), {}}}};
  Ref<AnimatorController> controller = new AnimatorController;
  controller->states = {{"Rise", "", {{rise}}}};
  auto* animator = d->AddComponent<Animator>();
  animator->controller = controller;
  EXPECT_EQ(U::FindAnimation(*a, "slow"), animator);
  EXPECT_EQ(U::FindAnimation(*a, "fast"), nullptr);
  for (int i = 0; i < 3; ++i) frame::Run(0.25f);
  EXPECT_GT(d->GetTransform().LocalPosition().y, 2);
  for (bool plays : {false, true}) {
    // The first pose is applied within the call, before a frame runs. The flag decides whether the
    // next three frames lift D above 2 again.
    U::ResetAllAnim(*a, plays);
    EXPECT_EQ(d->GetTransform().LocalPosition().y, 2);
    for (int i = 0; i < 3; ++i) frame::Run(0.25f);
    EXPECT_EQ(d->GetTransform().LocalPosition().y > 2, plays);
  }
  frame::ClearSteps();
  DestroyNow(controller);
  DestroyNow(rise);
}

TEST_F(GameObjectUtilsTest, ListsWhatAnObjectIsDrawnWith) {
  Ref<Material> paint = new Material, glass = new Material;
  Ref<Mesh> body = new Mesh;
  body->vertices = {{{-1, 0, 0}}, {{3, 0, 0}}, {{0, 1, 0}}};
  body->Changed();
  for (SceneObject* object : {b, c}) {
    auto* renderer = object->AddComponent<MeshRenderer>();
    renderer->sharedMaterials = {paint, object == b ? nullptr : glass, paint};
    renderer->mesh = body;
  }
  EXPECT_EQ(U::GetAllMaterials(*a), (std::vector<Material*>{paint, glass}));
  EXPECT_EQ(U::GetRenderBounds(*a).max.x, 3);
  EXPECT_EQ(U::GetRenderBounds(*d).Size(), kOne) << "without a renderer";
  // Both calls hand out the same list and refill it, so the call for D, which has no renderer,
  // empties what the first caller still refers to. Whoever needs the result for longer must copy
  // it.
  auto& assets = U::GetDependAssetsList(*a);
  EXPECT_EQ(assets, (std::vector<Ref<Object>>{paint, body, glass}));
  EXPECT_EQ(&U::GetDependAssetsList(*d), &assets);
  EXPECT_TRUE(assets.empty());

  auto& renderer = *c->GetComponent<MeshRenderer>();
  // An entry for the renderer's own transform gives its number alone, and one for an ancestor adds
  // the path below it. B is only a sibling and gives nothing.
  EXPECT_EQ(U::GetLightmapKey(renderer, {{&c->GetTransform(), 7}, {&a->GetTransform(), 1}}), "7");
  EXPECT_EQ(U::GetLightmapKey(renderer, {{&a->GetTransform(), 1}}), "1|C");
  EXPECT_EQ(U::GetLightmapKey(renderer, {{&b->GetTransform(), 1}}), std::nullopt);
  // Their own components are found on an inactive object, too.
  c->SetActive(false);
  EXPECT_EQ(U::GetComponentsEx<MeshRenderer>(*c).size(), 1u);
  // From A the inactive C is passed over and B's renderer alone is counted, whereas FindComponent
  // still reaches C's.
  EXPECT_EQ(U::GetComponentsEx<MeshRenderer>(*a).size(), 1u);
  EXPECT_EQ(U::FindComponent<MeshRenderer>(*a), &renderer);
  for (Object* asset : {static_cast<Object*>(paint), static_cast<Object*>(glass), static_cast<Object*>(body)})
    DestroyNow(asset);
}
