// What really arrives on the screen, drawn by the driver that is installed.
#include <gtest/gtest.h>

#include "engine/Bundle.h"
#include "engine/Camera.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/MeshCombiner.h"
#include "engine/Renderer.h"
#include "engine/Rooms.h"
#include "engine/Screen.h"
#include "engine/Window.h"

namespace {

using namespace engine;

// Draws into a window of 64 by 64 pixels and reads the result back. The camera sees 4 metres from
// top to bottom, so a metre is 16 pixels, and a place in the scene can be turned into a pixel by
// simple arithmetic.
class Pictures : public testing::Test {
 protected:
  void SetUp() override {
    RegisterEngineTypes();
    // TearDown runs after a skip as well, then without a window having been opened.
    if (!Window::Open("test", 64, 64)) GTEST_SKIP() << "nothing can be drawn here";
    Screen::samples = 1;
    auto* camera = SceneObject::Create("camera")->AddComponent<Camera>();
    camera->orthographic = true;
    camera->orthographicSize = 2;
    camera->clear = ClearKind::Color;
    camera->backgroundColor = {0, 0, 1, 1};
    grey->shader = Shader::Find("Unlit");
    grey->color = {0.4f, 0.4f, 0.4f, 1};
  }
  void TearDown() override {
    DestroyNow(grey);
    DestroyNow(mesh);
    frame::Shutdown();
    Window::Close();
  }
  // A square of one metre, `x` metres to the right.
  void AddSquare(float x) {
    // The square lies 5 metres in front of the camera and its normal points back at it. Squares
    // are only ever added to the one shared mesh, and the caller has to report them with Changed
    // or Grew before drawing.
    mesh->AddQuad({{x - 0.5f, -0.5f, 5}, {x - 0.5f, 0.5f, 5}, {x + 0.5f, 0.5f, 5}, {x + 0.5f, -0.5f, 5}}, {0, 0, 1, 1},
                  PackNormal({0, 0, -1}), 0xffffffff);
  }
  // Everything shown shares the one mesh and the grey material, so a change to either is seen on
  // all things until a renderer is given materials of its own.
  MeshRenderer* Show() {
    auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
    renderer->mesh = mesh;
    renderer->sharedMaterials = {grey};
    return renderer;
  }
  // The colour at `x` metres to the right.
  static std::vector<int> ColorAt(float x) {
    Window::Draw();
    int width = 0, height = 0;
    auto pixels = Graphics::Get().ReadBack(nullptr, width, height);
    // The middle row is read. With x = 1 the index is 32 * 64 + 32 + 16 = 2096, and with x = -1 it
    // is 2064. From x = 2 on it would run over into the next row.
    uint32_t pixel = pixels[static_cast<size_t>(height / 2 * width + width / 2 + static_cast<int>(x * 16))];
    // Red is in the lowest byte, then green, then blue. Alpha is left out.
    return {static_cast<int>(pixel & 0xff), static_cast<int>(pixel >> 8 & 0xff), static_cast<int>(pixel >> 16 & 0xff)};
  }
  Ref<Mesh> mesh = new Mesh;
  Ref<Material> grey = new Material;
};

TEST_F(Pictures, AMeshThatGrowsIsSeenWhole) {
  AddSquare(-1);
  mesh->Changed();
  Show();
  // The grey of 0.4 is 102 of 255. Where no square is, the blue background is seen.
  EXPECT_EQ(ColorAt(-1), (std::vector{102, 102, 102}));
  EXPECT_EQ(ColorAt(1), (std::vector{0, 0, 255}));
  // The mesh has been drawn once before it grows, so the new squares must be added to what the
  // driver already has. After each step the old places are looked at again as well as the new one.
  for (float x : {0.0f, 1.0f}) {
    AddSquare(x);
    mesh->Grew();
    for (float before = -1; before <= x; ++before) EXPECT_EQ(ColorAt(before), (std::vector{102, 102, 102})) << before;
  }
}

TEST_F(Pictures, AnObjectLooksAsItIsTold) {
  AddSquare(0);
  mesh->Changed();
  MeshRenderer* renderer = Show();
  struct Case {
    Color tint, blend;
    std::vector<int> seen;
  };
  // The tint multiplies: 0.4 * 2 * 255 is 204. The blend then moves the colour towards its own by
  // its alpha: halfway from 102 to 255 is 178.5, and from 102 to 0 it is 51. The alpha of the tint
  // decides how much covers the background, so with 0 even a full blend stays unseen. Values such
  // as 178.5 may be rounded either way, hence the tolerance of 1.
  const Case cases[] = {{{1, 1, 1, 1}, {0, 0, 0, 0}, {102, 102, 102}},
                        {{2, 1, 0, 1}, {0, 0, 0, 0}, {204, 102, 0}},
                        {{1, 1, 1, 1}, {1, 0, 0, 0.5f}, {179, 51, 51}},
                        {{1, 1, 1, 0.5f}, {0, 0, 0, 0}, {51, 51, 179}},  // over the blue behind it
                        {{1, 1, 1, 0}, {1, 0, 0, 1}, {0, 0, 255}}};
  for (const Case& test : cases) {
    renderer->tint = test.tint;
    renderer->blend = test.blend;
    std::vector<int> seen = ColorAt(0);
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(seen[i], test.seen[i], 1) << &test - cases << " part " << i;
  }
}

// What is solid on the screen is so on a picture that somebody keeps, whatever its material says.
TEST_F(Pictures, SolidThingsLeaveNoHoles) {
  AddSquare(0);
  mesh->Changed();
  Show();
  Ref<Texture> film = Texture::CreateTarget(64, 64);
  Camera* camera = scenes::FindComponents<Camera>().front();
  // With an empty background, any alpha found in the picture was written by the square itself.
  camera->backgroundColor = {0, 0, 0, 0};
  camera->targetTexture = film;
  // The material's alpha is 0 both times. The solid shader must write 255 in spite of it, while
  // the transparent one leaves the 0.
  for (auto [shader, alpha] : {std::pair{"Unlit", 255u}, {"Transparent", 0u}}) {
    grey->shader = Shader::Find(shader);
    grey->color.a = 0;
    camera->Render();
    int width = 0, height = 0;
    EXPECT_EQ(Graphics::Get().ReadBack(film, width, height)[32 * 64 + 32] >> 24, alpha) << shader;
  }
  DestroyNow(film);
}

TEST_F(Pictures, OneFadedObjectShowsThroughAnother) {
  AddSquare(0);
  mesh->Changed();
  MeshRenderer *one = Show(), *other = Show();
  // The roles are swapped in the second round, so the order must follow from the distance and not
  // from which object was made first.
  for (auto [nearer, farther] : {std::pair{one, other}, {other, one}}) {
    nearer->tint = {1, 1, 1, 0.5f};
    farther->tint = {2, 0, 0, 0.5f};
    nearer->GetTransform().SetPosition({0, 0, 1});
    farther->GetTransform().SetPosition({0, 0, 2});
    const std::vector<int> seen = ColorAt(0);
    // The red one is 204 and covers half of the blue, which gives 102, 0, 127.5. Half of the grey
    // 102 over that gives 102, 51, 114.75. Drawn the other way round, red would come out as 127.5.
    EXPECT_NEAR(seen[0], 102, 1) << "half of the red one, and then half grey";
    EXPECT_NEAR(seen[1], 51, 1);
    EXPECT_NEAR(seen[2], 115, 1);
  }
}

TEST_F(Pictures, EffectsAndSurfacesWithEachOthersShadersSpoilNothing) {
  struct Effect : ImageEffect {
    void OnRenderImage(Texture& picture, Texture* target) override {
      Graphics::Get().Lay(&picture, target, GetMaterial());
    }
  };
  AddSquare(0);
  mesh->Changed();
  Show();
  // The surface gets a shader made for whole pictures, and is still expected in its plain grey.
  grey->shader = Shader::Find("Hidden/Blur/ChromaticAberrationBlur");
  auto* effect = scenes::FindComponents<Camera>().front()->Owner().AddComponent<Effect>();
  for (const char* name : {"", "Lit"}) {
    effect->shader = Shader::Find(name);
    // Needed in each round, because an effect whose shader does not fit switches itself off when
    // it is drawn, as the check below shows.
    effect->SetEnabled(true);
    EXPECT_EQ(ColorAt(0), (std::vector{102, 102, 102}));
    EXPECT_FALSE(effect->Enabled()) << name;
  }
}

// One mesh of many looks as they did, follows their nodes, and takes one call.
TEST_F(Pictures, JoinedMeshesLookAndMoveAsBefore) {
  AddSquare(0);
  mesh->Changed();
  Ref<Material> lit = new Material, patterned = new Material;
  lit->color = {0.9f, 0.5f, 0.2f, 1};
  lit->gloss = 0.5f;
  lit->queue = 2002;
  std::vector<uint32_t> halves;
  // The left half is red and the right half green, with red in the lowest byte.
  for (int i = 0; i < 16; ++i) halves.push_back(i < 8 ? 0xff0000ff : 0xff00ff00);
  patterned->texture = Texture::Create(16, 1, halves);
  std::vector<MeshRenderer*> parts;
  const std::pair<float, Material*> looks[] = {{-1.2f, grey}, {0, lit}, {1.2f, patterned}};
  for (auto [x, look] : looks) {
    MeshRenderer* part = Show();
    part->sharedMaterials = {look};
    part->GetTransform().SetLocalPosition({x, 0, 0});
    parts.push_back(part);
  }
  // Hung as a mirrored wheel is: its triangles still show their outer side.
  parts[1]->GetTransform().SetLocalScale({-1, 1, 1});
  // One place on the grey square, one on the lit one, one on each half of the patterned one, which
  // reaches from 0.7 to 1.7, and 0.6 in the gap between the last two, where the background shows.
  constexpr float kPlaces[] = {-1.2f, 0, 1, 1.4f, 0.6f};
  std::vector<std::vector<int>> before, after;
  for (float x : kPlaces) before.push_back(ColorAt(x));
  EXPECT_EQ(drawStatistics.drawCalls, 3);

  SceneObject* whole = SceneObject::Create("whole");
  // The joined object stands somewhere else on purpose of the check: its parts must appear where
  // their own nodes are, not shifted by 3 and 1.
  whole->GetTransform().SetLocalPosition({3, 1, 0});
  JointRenderer& joined = CombineMeshes(parts, *whole);
  EXPECT_EQ(joined.sources.size(), 3u);
  EXPECT_EQ(joined.SharedMaterial()->Queue(), 2002) << "what lies on the road would else be drawn over a kart's wheels";
  // Otherwise the parts would be drawn a second time and counted as calls. Switching off the
  // renderer does not take a part out of the joined mesh; switching off its object does, as is
  // seen further down.
  for (MeshRenderer* part : parts) part->SetEnabled(false);
  for (float x : kPlaces) after.push_back(ColorAt(x));
  EXPECT_EQ(drawStatistics.drawCalls, 1);
  for (size_t i = 0; i < before.size(); ++i)
    for (size_t k = 0; k < 3; ++k) EXPECT_NEAR(after[i][k], before[i][k], 2) << kPlaces[i] << " part " << k;

  // Five metres up is outside the view, which ends 2 metres above the middle.
  parts[0]->GetTransform().SetLocalPosition({-1.2f, 5, 0});
  parts[2]->Owner().SetActive(false);
  EXPECT_EQ(ColorAt(-1.2f), (std::vector{0, 0, 255})) << "it has moved away";
  EXPECT_EQ(ColorAt(1.4f), (std::vector{0, 0, 255})) << "it is switched off";
  EXPECT_EQ(ColorAt(0), after[1]) << "this one has stayed";
}

TEST_F(Pictures, ATextureThatTheDriverAloneHoldsCanChangeAndIsReadAgainWhenItIsGone) {
  constexpr uint32_t kGreen = 0xff00ff00, kRed = 0xff0000ff;
  BundleWriter writer;
  writer.items = {{"green", "texture", EncodePng(2, 1, {kGreen, kGreen})}};
  const std::string path = testing::TempDir() + "green.ab";
  std::string error;
  Bundle* bundle = Bundle::Open(writer.Write(), "green.ab", error);
  ASSERT_TRUE(bundle && files::Write(path, writer.Write())) << error;
  // The file has to be written before this and must stay until the bundle is unloaded, because the
  // texture is read from it again below.
  bundle->LeaveIn(path);

  Ref<Texture> texture = bundle->Load<Texture>("green");
  texture->mipmaps = false;
  grey->texture = texture;
  grey->color = {1, 1, 1, 1};
  AddSquare(0);
  mesh->Changed();
  Show();
  // On a square from -0.5 to 0.5 this place is at nine tenths of the width, on the right one of
  // the two pixels.
  EXPECT_EQ(ColorAt(0.4f), (std::vector{0, 255, 0}));
  texture->SetRegion(1, 0, 1, 1, &kRed);
  EXPECT_EQ(ColorAt(0.4f), (std::vector{255, 0, 0}));
  // No drawing follows before the pixels are read, so the result must join the change that was
  // already drawn with the one still waiting.
  texture->SetRegion(0, 0, 1, 1, &kRed);
  EXPECT_EQ(texture->Pixels(), (std::vector{kRed, kRed})) << "with what was not drawn yet";

  auto collect = [] {
    UnloadUnusedAssets();
    for (int i = 0; i < 3; ++i) frame::Run(0.01f);
  };
  collect();
  EXPECT_TRUE(texture) << "it is in use";
  // Both the material and the test let go of the texture; with either of them holding it, it would
  // survive the collecting as it did just before.
  grey->texture = texture = nullptr;
  collect();
  texture = bundle->Load<Texture>("green");
  // The red was only in the loaded texture. Loading it again must bring the green of the file.
  EXPECT_EQ(texture->Pixels(), (std::vector{kGreen, kGreen})) << "as in the file";
  texture = nullptr;
  bundle->Unload(true);
  files::Remove(path);
}

}  // namespace
