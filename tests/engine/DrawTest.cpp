#include <gtest/gtest.h>

#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Rooms.h"
#include "engine/Screen.h"
#include "engine/Window.h"

namespace {

using namespace engine;

// Notes what would be drawn.
struct Notes : Graphics {
  bool IsDrawing() const override { return true; }
  void BeginView(const View& view) override { views.push_back(view.eye.x); }
  void Draw(std::span<const DrawItem> items) override { drawn = items.size(); }
  std::vector<float> views;
  size_t drawn = 0;
};

class DrawTest : public testing::Test {
 protected:
  void SetUp() override {
    RegisterEngineTypes();
    auto room = std::make_unique<Notes>();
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
    mesh->vertices = {{place}, {place + kUp}, {place + kRight}};
    mesh->indices = {0, 1, 2};
    mesh->Changed();
    return mesh;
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
  auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
  renderer->sharedMaterials = {Make<Material>()};
  renderer->mesh = TriangleAt({0, 0, -10});
  Camera::RenderAll();
  EXPECT_EQ(notes->drawn, 0u) << "it lies behind the camera";
  renderer->mesh = TriangleAt({0, 0, 10});
  Camera::RenderAll();
  EXPECT_EQ(notes->drawn, 1u);
}

TEST_F(DrawTest, ChangingAnOwnMaterialTouchesNoOtherObject) {
  Ref<Material> red = Make<Material>(), blue = Make<Material>();
  auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
  renderer->sharedMaterials = {red};
  Material* own = renderer->OwnMaterial();
  EXPECT_NE(own, red);
  EXPECT_EQ(renderer->OwnMaterial(), own) << "one copy is enough";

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
  Connection ending = first->onPostRender.Connect([&](Camera&) { DestroyNow(&second->Owner()); });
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
    Screen::WindowResized(1280, 720);
    Screen::SetResolution(c.asked[0], c.asked[1]);
    Screen::WindowResized(10, 10);
    Screen::WindowResized(c.window[0], c.window[1]);
    EXPECT_EQ(Screen::width, c.shown[0]);
    EXPECT_EQ(Screen::height, c.shown[1]);
  }
  Screen::SetResolution(0, 0);
  Screen::WindowResized(1280, 720);
}

}  // namespace
