/*
 * Runs cameras, renderers and canvases without a graphics card and checks what they would have
 * drawn. Notes stands in for the drawing side: a test builds a scene, calls Camera::RenderAll or
 * Canvas::DrawOverlays, and reads what was noted. The list of items is replaced at each drawing,
 * while the views add up over all cameras. The fixture remembers the meshes and materials it makes
 * and destroys them at the end.
 */
#include <gtest/gtest.h>

#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Particles.h"
#include "engine/Renderer.h"
#include "engine/Ribbons.h"
#include "engine/Rooms.h"
#include "engine/Screen.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "engine/Window.h"

namespace {

using namespace engine;

// Notes what would be drawn.
struct Notes : Graphics {
  bool IsDrawing() const override { return true; }
  // The x of the eye tells cameras apart, so tests that care about their order give each its own.
  void BeginView(const View& view) override { views.push_back(view.eye.x); }
  void Draw(std::span<const DrawItem> list) override { items.assign(list.begin(), list.end()); }
  void DrawUi(UiDrawing& drawing) override {
    corners = drawing.vertices;
    changed = drawing.changedTo - drawing.changedFrom;
    // The range is emptied once it has been counted, so the next count covers what changed after
    // this drawing.
    drawing.changedFrom = drawing.changedTo = 0;
  }
  std::vector<float> views;
  std::vector<DrawItem> items;
  std::vector<UiVertex> corners;
  size_t changed = 0;
};

class DrawTest : public testing::Test {
 protected:
  void SetUp() override {
    RegisterEngineTypes();
    auto room = std::make_unique<Notes>();
    // Taken before the move, which leaves room empty; from then on Graphics owns the notes.
    notes = room.get();
    Graphics::Set(std::move(room));
  }
  void TearDown() override {
    for (const Ref<Object>& asset : assets) DestroyNow(asset);
    frame::Shutdown();
    Graphics::Set(nullptr);
  }
  Camera* CameraAt(float x, float depth) {
    auto* camera = SceneObject::Create("camera")->AddComponent<Camera>();
    camera->GetTransform().SetPosition({x, 0, 0});
    camera->depth = depth;
    return camera;
  }
  Mesh* TriangleAt(Vector3 place) {
    Mesh* mesh = Make<Mesh>();
    // The place goes into the vertices and not into the transform, so an object that stays put can
    // be given a mesh that lies elsewhere.
    mesh->vertices = {{place}, {place + kUp}, {place + kRight}};
    mesh->indices = {0, 1, 2};
    mesh->Changed();
    return mesh;
  }
  MeshRenderer* Show(Mesh* mesh, Material* material) {
    auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
    renderer->mesh = mesh;
    renderer->sharedMaterials = {material};
    return renderer;
  }
  template <class T>
  T* Make() {
    auto* asset = new T;
    assets.push_back(asset);
    return asset;
  }
  Notes* notes = nullptr;
  std::vector<Ref<Object>> assets;
};

TEST_F(DrawTest, AnotherMeshIsSeenWhereItIs) {
  CameraAt(0, 0);
  auto* renderer = Show(TriangleAt({0, 0, -10}), Make<Material>());
  Camera::RenderAll();
  EXPECT_EQ(notes->items.size(), 0u) << "it lies behind the camera";
  // The object itself has not moved, so bounds remembered from the old mesh would keep it out of
  // sight.
  renderer->mesh = TriangleAt({0, 0, 10});
  Camera::RenderAll();
  EXPECT_EQ(notes->items.size(), 1u);
}

TEST_F(DrawTest, ChangingAnOwnMaterialTouchesNoOtherObject) {
  Ref<Material> red = Make<Material>(), blue = Make<Material>();
  auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
  renderer->sharedMaterials = {red};
  red->gloss = 0.5f;
  red->SetFloat("_Wet", 0.7f);
  Material* own = renderer->OwnMaterial();
  EXPECT_NE(own, red);
  EXPECT_EQ(renderer->OwnMaterial(), own) << "one copy is enough";
  EXPECT_EQ(own->gloss, 0.5f);
  EXPECT_EQ(own->GetFloat("_Wet"), 0.7f);

  // Dressed anew, the object needs a copy of the new material.
  renderer->sharedMaterials = {blue};
  EXPECT_NE(renderer->OwnMaterial(), blue);

  // What others may wear outlives the object, whether or not it had a copy.
  renderer->sharedMaterials = {blue};
  DestroyNow(&renderer->Owner());
  frame::Run(0.01f);
  EXPECT_TRUE(red);
  EXPECT_TRUE(blue);
}

TEST_F(DrawTest, ACameraThatAListenerTakesAwayDrawsNoMore) {
  Camera *first = CameraAt(1, 1), *second = CameraAt(2, 2);
  CameraAt(3, 3);
  // This strikes while the cameras take their turns: 1 has just drawn and 2 is next, so 2 must be
  // passed over and 3 still be reached.
  Connection ending = first->onPostRender.Connect([&](Camera&) { DestroyNow(&second->Owner()); });
  // Made last but with the lowest depth, it draws first: the order comes from depth, not from age.
  CameraAt(0, 0);
  Camera::RenderAll();
  EXPECT_EQ(notes->views, (std::vector<float>{0, 1, 3}));
}

TEST_F(DrawTest, CamerasTellTheirTurnAlsoWhereNobodyLooks) {
  Camera* camera = CameraAt(1, 1);
  int told = 0;
  Connection before = camera->onPreRender.Connect([&](Camera&) { ++told; });
  Connection after = camera->onPostRender.Connect([&](Camera&) { ++told; });
  Screen::drawing = false;
  Window::Draw();
  // Put back before the checks, as the switch is shared by the whole program.
  Screen::drawing = true;
  EXPECT_EQ(told, 2);
  EXPECT_TRUE(notes->views.empty());
}

TEST(Screen, APictureKeepsItsShareOfTheWindow) {
  struct Case {
    int asked[2], window[2], shown[2];
  } cases[] = {
      {{0, 0}, {1000, 500}, {1000, 500}},  // as large as the window
      {{640, 360}, {1920, 1080}, {960, 540}},
      {{640, 360}, {1000, 1000}, {500, 500}},  // no circle becomes an egg
  };
  for (const Case& c : cases) {
    // The resolution is asked for in a window of 1280 by 720 and kept as a share of it: 640 by 360
    // is half, hence 960 by 540 in a window of 1920 by 1080.
    Screen::WindowResized(1280, 720);
    Screen::SetResolution(c.asked[0], c.asked[1]);
    // Passing through a tiny window must not spoil the share, as it would if each size were worked
    // out from the rounded one before.
    Screen::WindowResized(10, 10);
    Screen::WindowResized(c.window[0], c.window[1]);
    EXPECT_EQ(Screen::width, c.shown[0]);
    EXPECT_EQ(Screen::height, c.shown[1]);
  }
  // Screen has one state for the whole program, so the usual size is put back for other tests.
  Screen::SetResolution(0, 0);
  Screen::WindowResized(1280, 720);
}

TEST_F(DrawTest, OneSeesWhoIsHitAndWhoFadesWithoutAnotherCallForEach) {
  CameraAt(0, 0);
  Mesh *wheel = TriangleAt({0, 0, 10}), *body = TriangleAt({0, 0, 11});
  auto* paint = Make<Material>();
  std::vector<MeshRenderer*> karts;
  for (int i = 0; i < 4; ++i) {
    karts.push_back(Show(wheel, paint));
    Show(body, paint);
  }
  // Wheel 0 is hit, 1 half faded, 2 mirrored and 3 gone. Of eight things seven remain: four
  // bodies, a plain wheel, a mirrored one and one that is seen through.
  karts[0]->blend = {1, 0, 0, 0.4f};
  karts[1]->tint.a = 0.5f;
  // A negative scale along one axis turns the winding of the triangles round, so this wheel cannot
  // share a call with the others.
  karts[2]->GetTransform().SetLocalScale({-1, 1, 1});
  karts[3]->tint.a = 0;
  Camera::RenderAll();
  ASSERT_EQ(notes->items.size(), 7u) << "what has faded whole is not there";
  int calls = 1;
  for (size_t i = 1; i < notes->items.size(); ++i) {
    const DrawItem &a = notes->items[i - 1], &b = notes->items[i];
    // The material is the same throughout and need not be compared. Blend and tint belong to the
    // single item, so a difference in them counts as no new call.
    calls += a.mesh != b.mesh || a.mirrored != b.mirrored || a.queue != b.queue;
  }
  EXPECT_EQ(calls, 4) << "bodies, wheels, mirrored wheels, and the one that is seen through";
  EXPECT_EQ(notes->items.back().look.tint.a, 0.5f) << "over everything else";
}

TEST_F(DrawTest, SmallThingsFadeBeforeTheLens) {
  // A thing of size 1 is whole at 6 metres, half faded at 4 and gone at 2, while one of size 8
  // stays whole even at 2.
  CameraAt(0, 0)->fadesWithin = 5;
  struct {
    float distance, size, roll, seen;
  } const cases[] = {{6, 1, 0, 1},       {4, 1, 0, 0.5f},     {2, 1, 0, 0},
                     {4, 4.3f, 0, 0.5f}, {4, 4.3f, 45, 0.5f}, {2, 8, 0, 1}};
  auto* renderer = Show(TriangleAt({}), Make<Material>());
  for (auto [distance, size, roll, seen] : cases) {
    renderer->GetTransform().SetPosition({0, 0, distance});
    // Rolled by 45 degrees, the triangle of 4.3 needs a larger upright box, whose diagonal grows
    // from 6.1 to 6.8. The thing itself has not grown, so its fading must stay at 0.5.
    renderer->GetTransform().SetLocalEulerAngles({0, 0, roll});
    renderer->GetTransform().SetLocalScale(kOne * size);
    Camera::RenderAll();
    EXPECT_NEAR(notes->items.empty() ? 0 : notes->items[0].look.tint.a, seen, 0.001f)
        << distance << " " << size << " " << roll;
  }
}

// They burn farther from the lens than the middle of the kart, which is gone already.
TEST_F(DrawTest, FlamesFadeWithTheirKart) {
  CameraAt(0, 0)->fadesWithin = 5;
  auto* kart = SceneObject::Create("kart");
  // The group ties the flames to the kart. With the kart at 2 metres they burn at 5, where fading
  // has barely begun, and yet must be gone; with the kart at 6 they burn at 9 and are drawn.
  kart->AddComponent<DetailGroup>();
  auto* flames = SceneObject::Create("flames")->AddComponent<ParticleSystem>();
  flames->GetTransform().SetParent(&kart->GetTransform(), false);
  flames->GetTransform().SetLocalPosition({0, 0, 3});
  flames->sharedMaterials = {Make<Material>()};
  flames->burst = 1;
  flames->Stop();
  flames->Play();
  for (float distance : {2.0f, 6.0f}) {
    kart->GetTransform().SetPosition({0, 0, distance});
    Camera::RenderAll();
    EXPECT_EQ(notes->items.empty(), distance < 5) << distance;
  }
}

// A kart at ten metres, which the camera follows, and another between.
TEST_F(DrawTest, WhatCoversTheSubjectFades) {
  Camera* camera = CameraAt(0, 0);
  // Nothing here comes within a metre of the lens, so what fades does so for the subject's sake.
  camera->fadesWithin = 1;
  camera->subject = &Show(TriangleAt({}), Make<Material>())->GetTransform();
  camera->subject->SetPosition({0, 0, 10});
  Transform& other = Show(TriangleAt({}), Make<Material>())->GetTransform();
  struct {
    const char* where;
    Vector3 place;
    bool fades;
  } const cases[] = {{"before it", {0, 0, 6}, true},
                     {"half over its edge", {1, 0, 7}, true},
                     {"beside the line of sight", {2, 0, 7}, false},
                     {"at its side", {1.5f, 0, 9.8f}, false},
                     {"behind it", {0, 0, 14}, false}};
  for (const auto& c : cases) {
    other.SetPosition(c.place);
    Camera::RenderAll();
    // What covers the subject grows thinner but stays in the list, so both things are counted in
    // all cases.
    ASSERT_EQ(notes->items.size(), 2u);
    const auto faded = std::ranges::count_if(notes->items, [](const DrawItem& item) { return item.look.tint.a < 1; });
    EXPECT_EQ(faded, c.fades) << c.where;
  }
}

TEST_F(DrawTest, ALowerQualityShowsLessFarAwayAndMirrorsNothing) {
  CameraAt(0, 0);
  SceneObject::Create("light")->AddComponent<SceneLight>()->wetness = 1;
  // Each thing is mirrored as well, where there are mirrors.
  for (float metres : {10.0f, 70.0f}) {
    MeshRenderer* thing = Show(TriangleAt({}), Make<Material>());
    thing->GetTransform().SetPosition({0, 0, metres});
    // Both things lie within 80 metres, so it is the quality level that takes the farther one
    // away.
    thing->showTo = 80;
  }
  constexpr int kPlainest = 1, kRichest = 3;
  // Two things with one material each make two items, so the third at the richest level is a
  // reflection.
  for (auto [level, drawn] : {std::pair{kPlainest, 1u}, {kRichest, 3u}}) {
    const int before = std::exchange(Screen::qualityLevel, level);
    Camera::RenderAll();
    Screen::qualityLevel = before;
    EXPECT_EQ(notes->items.size(), drawn) << level;
  }
}

// So that nothing appears suddenly. Of a group's two forms one stands in for the other at full size.
TEST_F(DrawTest, WhatStandsAloneGrowsAsTheCameraComesNearer) {
  CameraAt(0, 0);
  auto* renderer = Show(TriangleAt({}), Make<Material>());
  // The last 25 metres are spent growing: at 95 the size is (100 - 95) / 25 = 0.2, at 85 it is
  // 0.6, and at 70 the 1.2 is held at 1.
  renderer->showTo = 100;
  auto sizeAt = [&](float distance) {
    renderer->GetTransform().SetPosition({0, 0, distance});
    Camera::RenderAll();
    // The length of a unit vector after the transform is the scale, and a thing that is not drawn
    // counts as 0.
    return notes->items.empty() ? 0 : notes->items[0].world.Direction(kUp).Length();
  };
  for (auto [distance, size] : {std::pair{101.0f, 0.0f}, {95.0f, 0.2f}, {85.0f, 0.6f}, {70.0f, 1.0f}})
    EXPECT_NEAR(sizeAt(distance), size, 0.001f) << distance;
  // In a group another form may take over at 100, so this one keeps its full size up to there.
  renderer->Owner().AddComponent<DetailGroup>();
  EXPECT_NEAR(sizeAt(95), 1, 0.001f);
  // A form that begins at 50 instead of 0 is taken for the farthest, with none to follow it, so it
  // shrinks again.
  renderer->showFrom = 50;
  EXPECT_NEAR(sizeAt(95), 0.2f, 0.001f) << "the last form of all";
}

TEST_F(DrawTest, ThroughALensThatMagnifiesFineFormsAreSeenFartherAway) {
  Camera* camera = CameraAt(0, 0);
  MeshRenderer* fine = Show(TriangleAt({}), Make<Material>());
  fine->Owner().AddComponent<DetailGroup>();
  fine->GetTransform().SetPosition({0, 0, 40});
  // At 30 degrees the 40 metres are too far for a limit of 22. A lens of 8 degrees shows things
  // about 3.8 times as large, as if they stood at some 10 metres.
  fine->showTo = 22;
  for (auto [degrees, drawn] : {std::pair{30.0f, 0u}, {8.0f, 1u}}) {
    camera->fieldOfView = degrees;
    Camera::RenderAll();
    EXPECT_EQ(notes->items.size(), drawn) << degrees;
  }
}

TEST_F(DrawTest, WhatAShaderKnowsIsSetByItsName) {
  auto* material = Make<Material>();
  // Two names write to one field: the colour comes from this one and the alpha from _ColorLerp, so
  // the 1 given here gives way to 0.4.
  material->SetColor("_ColorMod", {0, 1, 1, 1});
  material->SetFloat("_ColorLerp", 0.4f);
  // A name that belongs to no field is kept all the same and can be read back.
  material->SetFloat("_Unheard", 3);
  EXPECT_EQ(material->blend, (Color{0, 1, 1, 0.4f}));
  EXPECT_EQ(material->GetFloat("_Unheard"), 3);
  EXPECT_TRUE(material->HasProperty("_ColorAlpha"));
  EXPECT_FALSE(material->HasProperty("_Cube"));
  SetField(Value(material), "shader", Value("Additive"));
  EXPECT_GT(material->Queue(), Shader::kSeeThroughQueue);
  // The misspelt name throws and leaves the material with the shader it had.
  EXPECT_THROW(SetField(Value(material), "shader", Value("Addititive")), ConversionError);
  EXPECT_EQ(material->shader, Shader::Find("Additive"));
}

TEST_F(DrawTest, SparksOfOneMaterialAreDrawnTogether) {
  CameraAt(0, 0);
  auto* spark = Make<Material>();
  for (float x : {-1.0f, 0.0f, 1.0f}) {
    auto* sparks = SceneObject::Create("sparks")->AddComponent<ParticleSystem>();
    sparks->GetTransform().SetPosition({x, 0, 10});
    sparks->sharedMaterials = {spark};
    sparks->burst = 5;
    sparks->Stop();
    sparks->Play();
  }
  Camera::RenderAll();
  ASSERT_EQ(notes->items.size(), 1u);
  // Three systems of five sparks, with six indices for the two triangles of each spark, make 90 in
  // a single item.
  EXPECT_EQ(notes->items[0].mesh->indices.size(), 3u * 5 * 6);
}

TEST_F(DrawTest, ATrailFollowsAndEnds) {
  auto* trail = SceneObject::Create("kart")->AddComponent<TrailRenderer>();
  trail->time = 0.5f;
  auto drive = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      trail->GetTransform().Translate({0, 0, 1});
      frame::Run(0.1f);
    }
    return trail->WorldBounds().Size().z;
  };
  // From the first frame to the third lie two metres. The other 0.1 is there even when the trail
  // has run out, as the last check shows.
  EXPECT_NEAR(drive(3), 2.1f, 0.01f);
  EXPECT_NEAR(drive(20), 4.1f, 0.01f) << "half a second at 10 m/s";
  trail->emitting = false;
  // Five frames last the whole half second, so what was laid down before has expired.
  drive(5);
  EXPECT_NEAR(trail->WorldBounds().Size().z, 0.1f, 0.01f);
}

TEST_F(DrawTest, AChangeOnTheHudCostsTheGraphicThatChanged) {
  struct Counted : Graphic {
    int made = 0;
    void OnPopulateMesh(std::vector<UiVertex>& quads) override {
      // Counts how often quads are asked for, which a change of colour or place must do without.
      ++made;
      Rect rect = PixelAdjustedRect();
      quads.assign(4, UiVertex{{rect.width, 0, 0}, 0xffffffff, {}});
    }
  };
  auto* canvas = SceneObject::Create("canvas", nullptr, true);
  canvas->AddComponent<Canvas>();
  std::vector<Counted*> graphics;
  for (int i = 0; i < 10; ++i)
    graphics.push_back(SceneObject::Create("graphic", &canvas->GetTransform(), true)->AddComponent<Counted>());
  Canvas::DrawOverlays();
  // Ten graphics of four corners each: the first drawing changes them all.
  EXPECT_EQ(notes->changed, 40u);

  struct Case {
    const char* what;
    std::function<void(Counted& graphic)> change;
    int made;
  };
  // Colour and place can be written into corners that exist already, so nothing is made; a new
  // size and SetAllDirty each make the quads once.
  const Case cases[] = {{"nothing", [](Counted&) {}, 0},
                        {"a colour", [](Counted& graphic) { graphic.color.r = 0; }, 0},
                        {"a place",
                         [](Counted& graphic) {
                           graphic.GetTransform().Translate({5, 0, 0});
                         },
                         0},
                        {"a size",
                         [](Counted& graphic) {
                           graphic.GetTransform().AsRect()->SetSize({7, 7});
                         },
                         1},
                        {"its quads", [](Counted& graphic) { graphic.SetAllDirty(); }, 1}};
  for (const Case& test : cases) {
    for (Counted* graphic : graphics) graphic->made = 0;
    // One from the middle, so that a change reaching too far would show in neighbours on either
    // side.
    test.change(*graphics[4]);
    Canvas::DrawOverlays();
    // The first row changes nothing; in the others one graphic's four corners of the forty are
    // touched.
    EXPECT_EQ(notes->changed, &test == cases ? 0u : 4u) << test.what;
    for (Counted* graphic : graphics) EXPECT_EQ(graphic->made, graphic == graphics[4] ? test.made : 0) << test.what;
  }
  // Hiding one moves the others up, without asking them again.
  graphics[2]->Owner().SetActive(false);
  Canvas::DrawOverlays();
  EXPECT_EQ(notes->corners.size(), 36u);
  // Its count was set to 0 in the last round, and its four corners moved up with the quads they
  // had.
  EXPECT_EQ(graphics[3]->made, 0);
}

}  // namespace
