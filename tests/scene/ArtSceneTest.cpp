// Scenes that are put together from their description.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "content/ArtScene.h"
#include "engine/Frame.h"

using namespace engine;
using namespace resource;

namespace {

class ArtSceneTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  void TearDown() override { frame::Shutdown(); }
  // A new object for each call, but all of them share one mesh and one material, so that their
  // group can be drawn together.
  SceneObject* Crate() {
    auto* renderer = SceneObject::Create("crate")->AddComponent<MeshRenderer>();
    renderer->mesh = mesh;
    renderer->sharedMaterials = {wood};
    return &renderer->Owner();
  }
  // A square with sides of one, from the origin to (1, 1, 0). The bounds expected further down
  // follow from this size.
  Ref<Mesh> mesh = [] {
    auto* made = new Mesh;
    made->AddQuad({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}, {0, 0, 1, 1}, PackNormal(kForward * -1), 0xffffffff);
    made->Changed();
    return made;
  }();
  Ref<Material> wood = new Material;
};

}  // namespace

TEST_F(ArtSceneTest, WhatIsWrongInADescriptionIsNamedWithItsLine) {
  struct {
    const char *element, *fault;
  } const cases[] = {
      {R"(<go prefab="../../secret"/>)", "yard.xml:3: prefab=\"../../secret\" leads out of its folder"},
      {R"(<go name="a" fov="wide"/>)", "yard.xml:3: fov=\"wide\" is no number"},
      {R"(<lightmap near="1"/>)", "yard.xml:3: index=\"\" is no whole number"},
      {R"(<go name="a")", "yard.xml:3: "},
  };
  for (auto [element, fault] : cases) {
    try {
      ArtSceneFile::Read(std::string("<?xml version=\"1.0\"?>\n<scene name=\"yard\">\n") + element + "</scene>",
                         "yard.xml");
      ADD_FAILURE() << element << " was taken";
    } catch (const std::exception& problem) {
      // Only the beginning is compared, because the last case leaves open how the parser words an
      // unfinished tag.
      EXPECT_EQ(std::string(problem.what()).substr(0, std::string(fault).size()), fault);
    }
  }
}

TEST_F(ArtSceneTest, ItStandsHiddenUntilItIsShownWithItsLightAndItsAir) {
  ArtScene scene(ArtSceneFile::Read(R"(<scene name="yard">
    <part><go prefab="crate" pos="1,2,3" scale="2,2,2" group="pile"/></part>
    <go prefab="crate" pos="5,0,0" name="second" group="pile"/>
    <go prefab="crate" mr_enabled="0"/>
    <go name="eye" fov="40" width="64" height="32"/>
    <lightmap index="0" far="sun"/>
    <lm_attrib key="1" index="0" offset="0.5,0.5,0,0"/>
    <lm_attrib key="2" index="1" offset="1,1,0,0"/>
    <rs fog="1" fogMode="1" fogColor="1,0,0,1" fogStartDistance="5" fogEndDistance="50" ambientLight="0.5,0.5,0.5,1"/>
  </scene>)",
                                    "yard.xml"),
                 "yard");
  // The index is the place of the element in the description, counted across parts. The fourth is
  // the camera, which names no prefab and therefore gets no object.
  for (size_t i = 0; i < 4; ++i) scene.CreateGo(i, i < 3 ? Crate() : nullptr);
  // Hidden means moved far below the ground, so objects can be found and asked before the scene is
  // shown.
  EXPECT_LT(scenes::FindObject("second")->GetTransform().Position().y, -1000);
  EXPECT_FALSE(scenes::FindObject("yard/crate")->GetComponent<MeshRenderer>()->Enabled());
  ASSERT_TRUE(scene.GetSmallMapCamera());
  EXPECT_EQ(scene.GetSmallMapCamera()->fieldOfView, 40);

  Ref<Texture> light = Texture::Create(2, 2);
  // The scene asks for its lightmaps by name, and only "sun" is known here.
  scene.SetVisible(true, [&](const std::string& name) { return name == "sun" ? light.Get() : nullptr; });
  EXPECT_EQ(scenes::FindObject("second")->GetTransform().Position(), (Vector3{5, 0, 0}));
  EXPECT_EQ(SceneLight::Current().fogEnd, 50);
  EXPECT_EQ(SceneLight::Current().skyAmbient.r, 0.5f);
  ASSERT_EQ(Lightmap::all.size(), 1u);
  EXPECT_EQ(Lightmap::all[0].color.Get(), light.Get());
  // The pile is drawn at once, except where its light is another.
  auto sheets = scenes::FindObject("pile")->GetComponents<MeshRenderer>();
  // The crates of the pile use different lightmaps and cannot share one sheet. The second asks for
  // index 1, which the description does not define, so its sheet has no lightmap.
  ASSERT_EQ(sheets.size(), 2u);
  EXPECT_EQ(sheets[0]->lightmapIndex, 0);
  // The unit square, doubled and moved to (1, 2, 3), reaches to (3, 4, 3).
  EXPECT_EQ(sheets[0]->WorldBounds(), (Bounds{{1, 2, 3}, {3, 4, 3}}));
  EXPECT_EQ(sheets[1]->lightmapIndex, Lightmap::kNone);
  // The sheet draws this crate now, so its own renderer is off; otherwise it would be drawn twice.
  EXPECT_FALSE(scenes::FindObject("second")->GetComponent<MeshRenderer>()->Enabled());

  // Lightmaps and fog are shared by all scenes, so hiding has to take them back.
  scene.SetVisible(false);
  EXPECT_TRUE(Lightmap::all.empty());
  EXPECT_NE(SceneLight::Current().fogEnd, 50);
}

TEST_F(ArtSceneTest, LightmapsShareOneTable) {
  // 100, 100 and 54 slots fill the table of 254, and not even one more fits. Once b is gone its
  // slots from 100 on are free again, and the next entry starts there.
  LightmapEntry a("a", 100), b("b", 100), c("c", 54), none("none", 1);
  for (LightmapEntry* entry : {&a, &b, &c, &none}) entry->Create(false);
  EXPECT_EQ(c.Start(), 200) << "the last slots are free, too";
  EXPECT_FALSE(none.IsCreated());
  b.Destroy();
  none.Create(false);
  EXPECT_EQ(none.Start(), 100);
}
