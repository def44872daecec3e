// Mirrors, cards of light, rain, and small parts of scenes.
#include <gtest/gtest.h>

#include <map>

#include "app/Types.h"
#include "camera/RzBloomNormal.h"
#include "effects/FramePlayer.h"
#include "effects/RzRain.h"
#include "effects/RzReflectionFx.h"
#include "effects/SceneParts.h"
#include "engine/Frame.h"
#include "engine/Screen.h"
#include "engine/Ui.h"

using namespace engine;

namespace {

// Every test starts with the types registered and ends with nothing left over: what a test passes
// through Keep is destroyed first, and then the frame machinery is shut down.
class Sights : public testing::Test {
 protected:
  void SetUp() override { app::RegisterAllTypes(); }
  void TearDown() override {
    for (const Ref<Object>& asset : assets) DestroyNow(asset);
    frame::Shutdown();
  }
  template <class T>
  T* Keep(T* asset) {
    // The asset comes back unchanged, so that a line can make one, hand it over for the clean-up
    // and use it at once.
    assets.push_back(asset);
    return asset;
  }
  // A square of one metre whose picture is whole.
  MeshRenderer* Square() {
    auto* renderer = SceneObject::Create("square")->AddComponent<MeshRenderer>();
    renderer->mesh = Keep(new Mesh);
    // The corners run from the lower left one upwards and round, so vertex 0 has uv (0, 0) and
    // vertex 2 has (1, 1). The mesh test below counts on that order.
    renderer->mesh->AddQuad({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}, {0, 0, 1, 1}, 0, 0xffffffff);
    renderer->sharedMaterials = {Keep(new Material)};
    return renderer;
  }
  std::vector<Ref<Object>> assets;
};

TEST_F(Sights, AFilmOnASheetEndsOnItsFirstPicture) {
  auto* wall = Square();
  // Here the sheet is the right half of a texture.
  auto* panel = SceneObject::Create("panel")->AddComponent<Image>();
  // The rectangle starts at pixel 4 of 8, so the sprite's own u runs from 0.5 to 1 while its v
  // covers the whole height.
  panel->SetSprite(Keep(Sprite::Create(Keep(Texture::Create(8, 4)), {4, 0, 4, 4})));
  for (Component* screen : std::initializer_list<Component*>{wall, panel}) {
    auto* player = screen->Owner().AddComponent<FramePlayer>();
    player->XNum = 4, player->YNum = 2, player->PlayNum = 1;
  }
  // The upper row first.
  for (Vector2 corner : {Vector2{0.25f, 0.5f},
                         {0.5f, 0.5f},
                         {0.75f, 0.5f},
                         {0, 0},
                         {0.25f, 0},
                         {0.5f, 0},
                         {0.75f, 0},
                         {0, 0.5f},
                         {0, 0.5f}}) {
    // One frame of this length moves the film on by one of its eight pictures, so the first check
    // already sees the second picture. After the eighth it returns to the first, and the last two
    // equal corners show that it stays there once PlayNum is used up.
    frame::Run(0.0334f);
    EXPECT_EQ(wall->SharedMaterial(0)->scale, Vector2(0.25f, 0.5f));
    EXPECT_EQ(wall->SharedMaterial(0)->offset, corner);
    // The sprite's u starts at 0.5, and scaled by 0.25 that gives 0.125, so 0.375 must be added to
    // reach the sheet's left edge at 0.5. A corner at 0.25 then lies at 0.125 + 0.375 + 0.125 =
    // 0.625, a quarter into the right half.
    EXPECT_EQ(panel->material->offset, Vector2(0.375f + corner.x / 2, corner.y));
  }
}

TEST_F(Sights, AMirrorShowsWhatStandsAboveItsFloorUpsideDown) {
  // A floor at height 0 whose mirror lies 0.07 above it: an eye at 2 looks from -1.86.
  const Matrix4 mirror = RzReflectionFx::CalculateReflectionMatrix({0, 1, 0, -0.07f});
  // Mirrored in the plane y = 0.07, a height h becomes 0.14 - h.
  EXPECT_NEAR(mirror.Point({3, 2, 5}).y, -1.86f, 1e-5f);

  // What lies below the floor is nearer than the near plane of the mirrored view, and what stands on it is not.
  auto* floor = SceneObject::Create("floor")->AddComponent<RzReflectionFx>();
  auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
  eye->GetTransform().SetPosition({0, 2, 0});
  eye->GetTransform().SetEulerAngles({20, 0, 0});
  const Matrix4 projection = eye->Projection();
  // The mirror stands on the right of the product, so a world point is reflected first and then
  // seen by the eye where it really stands.
  eye->SetWorldToCamera(eye->WorldToCamera() * mirror, true);
  // The plane is taken from the eye after its view was mirrored, because it has to be in the same
  // space as the points that the bent projection gets.
  const Matrix4 bent = RzReflectionFx::CalculateObliqueMatrix(projection, floor->CameraSpacePlane(*eye, {}, kUp, 1));
  // Depth after the division by w: -1 is the near plane and 1 the far one, so anything below -1 is
  // cut away.
  auto depth = [&](Vector3 world) {
    const Vector3 seen = eye->WorldToCamera().Point(world);
    const Vector4 clip = bent * Vector4{seen.x, seen.y, seen.z, 1};
    return clip.z / clip.w;
  };
  EXPECT_LT(depth({0, -0.5f, 8}), -1);
  EXPECT_GT(depth({0, 0.5f, 8}), -1);
  EXPECT_LT(depth({0, 0.5f, 8}), 1);
}

TEST_F(Sights, EachMirrorLiesOnItsOwnFloor) {
  auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
  eye->Owner().tag = "MainCamera";
  eye->GetTransform().SetPosition({0, 9, 0});
  auto* mirrored = SceneObject::Create("mirrored")->AddComponent<Camera>();
  std::map<float, RzReflectionFx*> floors;
  for (float height : {0.0f, 5.0f}) {
    SceneObject* floor = SceneObject::Create("floor");
    // Only the child is raised. The object that carries the mirror stays at height 0, so the right
    // answer for the second floor depends on the surface below it.
    SceneObject::Create("surface", &floor->GetTransform())->GetTransform().SetPosition({0, height, 0});
    // As a course wakes beside the scene that loads it.
    Scene &course = scenes::Active(), &loading = scenes::Add("Loading");
    // The active scene is an empty one while the component is added, so a mirror that looked there
    // for its surface would find none.
    scenes::SetActive(loading);
    floors[height] = floor->AddComponent<RzReflectionFx>();
    scenes::SetActive(course);
    scenes::Remove(loading);
  }
  frame::Run(0.01f);
  for (auto [height, floor] : floors) {
    floor->RenderReflectionFor(*eye, *mirrored);
    // For the floor at 0 the mirrored eye is at 0.14 - 9 = -8.86, for the one at 5 at 10.14 - 9 =
    // 1.14. A height shared by both mirrors would fail one of them.
    EXPECT_NEAR(mirrored->GetTransform().Position().y, 2 * (height + 0.07f) - 9, 0.001f);
  }
}

TEST_F(Sights, AMirrorGivesItsMaterialsBackTheirTextures) {
  auto* floor = SceneObject::Create("floor")->AddComponent<RzReflectionFx>();
  Material* water = Keep(new Material);
  Texture* before = Keep(Texture::Create(1, 1));
  water->SetTexture("_ReflectionTex", before);
  floor->reflectiveMaterials = {nullptr, water};
  frame::Run(0.01f);
  water->SetTexture("_ReflectionTex", nullptr);
  // With the list emptied before the mirror is switched off, the old texture can only come back
  // from what the mirror itself remembers.
  floor->reflectiveMaterials = {};
  floor->SetEnabled(false);
  EXPECT_EQ(water->GetTexture("_ReflectionTex"), before);

  // So does a quality that has no mirrors.
  floor->SetEnabled(true);
  water->SetTexture("_ReflectionTex", nullptr);
  // The level is static and outlives the test, so the old value is kept here and put back after
  // the one frame that needs it.
  const int quality = std::exchange(Screen::qualityLevel, 0);
  frame::Run(0.01f);
  Screen::qualityLevel = quality;
  EXPECT_EQ(water->GetTexture("_ReflectionTex"), before);
}

TEST_F(Sights, ACardOfLightFadesAsOneLooksAlongIt) {
  MeshRenderer* square = Square();
  auto* card = SceneObject::CreateTemplate("card");
  Keep(card);
  card->AddComponent<MeshRenderer>();
  auto* glow = card->AddComponent<RzBloomNormal>();
  glow->BloomTex = Keep(Texture::Create(1, 1));
  glow->TintColor = {1, 0.5f, 0, 0.8f};
  SceneObject* made = Instantiate(*card, &square->GetTransform());
  auto* shown = made->GetComponent<RzBloomNormal>();
  auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
  struct Case {
    Vector3 from;
    float share;
  };
  // The share is the size of the cosine between the line of sight and the card's normal, here the
  // y axis. Both faces count alike, 30 degrees above the card gives 0.5, and a look along it gives
  // 0.
  for (const Case& test : {Case{{0, 5, 0}, 1}, {{0, -5, 0}, 1}, {{5 * 0.8660254f, 2.5f, 0}, 0.5f}, {{5, 0, 0}, 0}}) {
    eye->GetTransform().SetPosition(test.from);
    shown->BN_Adjust(eye);
    const Color now = made->GetComponent<MeshRenderer>()->SharedMaterial()->color;
    EXPECT_NEAR(now.r, test.share, 1e-5f);
    // Alpha fades together with the colour: at a share of 0.5 the tint's 0.8 becomes 0.4.
    EXPECT_NEAR(now.a, 0.8f * test.share, 1e-5f);
  }
}

TEST_F(Sights, RainWithoutMeasureIsKeptInBounds) {
  auto* rain = SceneObject::Create("rain")->AddComponent<RzRain>();
  rain->rain_drop_cnt = 1'000'000;
  rain->rain_grid_width = -2;
  // Not-a-number fails every comparison, so a plain clamp may let it through. It has to fall back
  // to 1 instead of to the nearer bound.
  rain->rain_size = std::numeric_limits<float>::quiet_NaN();
  rain->rain_drop_size = 1e9f;
  frame::Run(0.01f);
  EXPECT_EQ(rain->rain_drop_cnt, 5000);
  EXPECT_EQ(rain->rain_grid_width, 0);
  EXPECT_EQ(rain->rain_size, 1);
  EXPECT_EQ(rain->rain_drop_size, 10);
  EXPECT_EQ(rain->GetTransform().Find("RainDropRoot")->ChildCount(), 0);
  // Its meshes end with it, or each race in the rain would leave some behind.
  const Ref<Mesh> mesh = rain->GetPregenMesh();
  DestroyNow(&rain->Owner());
  frame::Run(0.01f);
  // The reference turns false when its mesh is destroyed, which is how a mesh that outlived the
  // rain would show.
  EXPECT_FALSE(mesh);
}

TEST_F(Sights, PartsOfScenesChangeNoOtherObjectsMesh) {
  MeshRenderer *square = Square(), *other = Square();
  // Both squares now draw the same mesh, so a part that wrote into it directly would change the
  // other square too.
  other->mesh = square->mesh;
  auto* atlas = square->Owner().AddComponent<MeshEffect>();
  atlas->uv_rects = {0.5f, 0, 0.5f, 0.5f};
  auto* paint = square->Owner().AddComponent<VertexColorModify>();
  frame::Run(0.01f);
  // The rectangle counts its y from the top: with y = 0 and a height of 0.5 it covers v from 0.5
  // to 1, and its u goes from 0.5 to 1.
  EXPECT_EQ(square->mesh->vertices[0].uv, (Vector2{0.5f, 0.5f}));
  EXPECT_EQ(square->mesh->vertices[2].uv, (Vector2{1, 1}));
  // The copy is made after the rectangle was applied. Applied a second time to the changed mesh,
  // it would take vertex 0 to (0.75, 0.75).
  SceneObject* copy = Instantiate(square->Owner());
  frame::Run(0.01f);
  EXPECT_EQ(copy->GetComponent<MeshRenderer>()->mesh->vertices[0].uv, (Vector2{0.5f, 0.5f})) << "as the one it copies";
  paint->vertexColor = {1, 0, 0, 1};
  frame::Run(0.01f);
  EXPECT_EQ(square->mesh->vertices[3].color, Color(1, 0, 0, 1).Packed());
  EXPECT_EQ(other->mesh->vertices[3].color, 0xffffffff);
  EXPECT_EQ(other->mesh->vertices[0].uv, Vector2());
}

TEST_F(Sights, OneLightIsHandedOverAlone) {
  MeshRenderer* square = Square();
  auto* lights = square->Owner().AddComponent<SynchronizeLights>();
  lights->light1 = SceneObject::Create("lamp")->AddComponent<SceneLight>();
  lights->light1->sunColor = {1, 0.5f, 0, 1};
  frame::Run(0.01f);
  const Material* material = square->SharedMaterial();
  EXPECT_EQ(material->GetColor("_LightDirection1"), Color(0, 0, -1, 0));
  EXPECT_EQ(material->GetColor("_MyLightColor1"), Color(1, 0.5f, 0, 1));
  // Light 0 was never given, so its property must stay absent rather than be written with some
  // default.
  EXPECT_FALSE(material->HasProperty("_LightDirection0"));
}

TEST_F(Sights, ThingsMirrorTheNearestSurroundings) {
  static const Shader* mirrors = Shader::Find("Surrounded");
  Texture* around[2];
  for (int i = 0; i < 2; ++i) {
    auto* node = SceneObject::Create("node")->AddComponent<CubemapNode>();
    node->GetTransform().SetPosition({static_cast<float>(i) * 10, 0, 0});
    node->cubemap = around[i] = Keep(Texture::Create(6, 1));
  }
  MeshRenderer* square = Square();
  square->SharedMaterial()->shader = mirrors;
  auto* user = square->Owner().AddComponent<CubemapUser>();
  user->realtimeSwitching = true;
  frame::Run(0.01f);
  EXPECT_EQ(square->SharedMaterial()->GetTexture("_Cube"), around[0]);
  // Also after it was out of sight.
  square->Owner().SetActive(false);
  square->Owner().SetActive(true);
  square->GetTransform().SetPosition({9, 0, 0});
  // From x = 9 the second node is 1 away and the first 9. Three frames leave the switch a little
  // time instead of asking for it in the first one.
  for (int i = 0; i < 3; ++i) frame::Run(0.01f);
  EXPECT_EQ(square->SharedMaterial()->GetTexture("_Cube"), around[1]);
}

}  // namespace
