/*
 * Measures what the engine does for a picture of many meshes or for a canvas of many widgets. Most
 * benchmarks here install Sink as the Graphics, which takes the finished lists and drops them;
 * Picture40000Triangles opens a window instead and includes the driver. Each builds its objects
 * and runs a first frame before the timed loop. At the end, frame::Shutdown comes before the
 * Graphics is removed or the window closed.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "bench/Allocations.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Renderer.h"
#include "engine/Rooms.h"
#include "engine/Text.h"
#include "engine/Ui.h"
#include "engine/Window.h"

using namespace engine;

namespace {

// A Graphics that draws nothing, so that only the work before the driver is measured.
struct Sink : Graphics {
  // Code that asks is told that drawing takes place, although the lists go nowhere.
  bool IsDrawing() const override { return true; }
  void Draw(std::span<const DrawItem> items) override { benchmark::DoNotOptimize(items.data()); }
  void DrawUi(UiDrawing& drawing) override { benchmark::DoNotOptimize(drawing.vertices.data()); }
};

// 200 meshes of 200 triangles, each with a material of its own, all in view.
void BuildScene() {
  auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
  eye->GetTransform().SetPosition({0, 0, -30});
  for (int i = 0; i < 200; ++i) {
    auto* mesh = new Mesh;
    // Each mesh is a fan around its centre. 200 steps of 0.0314 make 6.28, a full circle, and each
    // triangle is 0.04 wide, so neighbours overlap a little. Corners are not shared, which gives
    // 600 vertices for each mesh.
    for (int k = 0; k < 200; ++k) {
      float angle = static_cast<float>(k) * 0.0314f;
      for (Vector3 corner : {Vector3{}, Vector3{std::sin(angle), std::cos(angle), 0},
                             Vector3{std::sin(angle + 0.04f), std::cos(angle + 0.04f), 0}}) {
        // The index is the number of vertices so far, so it has to be added before its vertex.
        mesh->indices.push_back(static_cast<uint32_t>(mesh->vertices.size()));
        mesh->vertices.push_back({corner, PackNormal({0, 0, -1}), 0xffffffff, {}});
      }
    }
    auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
    renderer->mesh = mesh;
    renderer->sharedMaterials = {new Material};
    // Twenty columns and ten rows, 2 units apart and centred before the eye: thing 0 is at (-19,
    // -9) and thing 199 at (19, 9).
    renderer->GetTransform().SetPosition({static_cast<float>(i % 20) * 2 - 19, static_cast<float>(i / 20) * 2 - 9, 0});
  }
}

void Frame40000Triangles(benchmark::State& state) {
  RegisterEngineTypes();
  Graphics::Set(std::make_unique<Sink>());
  BuildScene();
  frame::Run(0.01f);
  // Only the cameras' work is timed; the components' updates ran in the frame before.
  for (auto _ : state) Camera::RenderAll();
  frame::Shutdown();
  Graphics::Set(nullptr);
}
BENCHMARK(Frame40000Triangles)->Unit(benchmark::kMicrosecond);

// Draws with the installed driver, at 1280 x 720.
void Picture40000Triangles(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  RegisterEngineTypes();
  if (!Window::Open("bench", 1280, 720)) return state.SkipWithError("nothing can be drawn here");
  BuildScene();
  frame::Run(0.01f);
  for (auto _ : state) {
    frame::Run(0.01f);
    Window::Draw();
  }
  state.counters["draw_calls"] = drawStatistics.drawCalls;
  state.counters["triangles"] = drawStatistics.triangles;
  state.counters["pictures"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
  frame::Shutdown();
  Window::Close();
}
BENCHMARK(Picture40000Triangles)->Unit(benchmark::kMillisecond)->UseRealTime();

void Canvas300UnchangedWidgets(benchmark::State& state) {
  RegisterEngineTypes();
  Graphics::Set(std::make_unique<Sink>());
  auto* canvas = SceneObject::Create("canvas", nullptr, true);
  canvas->AddComponent<Canvas>();
  for (int i = 0; i < 300; ++i) {
    auto* object = SceneObject::Create("widget", &canvas->GetTransform(), true);
    // This makes 100 texts and 200 images.
    if (i % 3 == 0)
      object->AddComponent<Text>()->SetText("Widget " + std::to_string(i));
    else
      object->AddComponent<Image>();
  }
  frame::Run(0.01f);
  // The first update builds all widgets, so it must stay outside the loop, which is about widgets
  // that are already built.
  Canvas::UpdateAll();
  for (auto _ : state) {
    Canvas::UpdateAll();
    Canvas::DrawOverlays();
  }
  frame::Shutdown();
  Graphics::Set(nullptr);
}
BENCHMARK(Canvas300UnchangedWidgets)->Unit(benchmark::kMicrosecond);

// A race's HUD in which every frame changes two texts, a bar, a place and a colour.
void Hud5Of140GraphicsChange(benchmark::State& state) {
  RegisterEngineTypes();
  Graphics::Set(std::make_unique<Sink>());
  auto* canvas = SceneObject::Create("canvas", nullptr, true);
  canvas->AddComponent<Canvas>();
  std::vector<Image*> pictures;
  std::vector<Text*> texts;
  for (int i = 0; i < 140; ++i) {
    auto* object = SceneObject::Create("graphic", &canvas->GetTransform(), true);
    // Two of every seven are texts, so 140 graphics give 40 texts and 100 pictures. The fixed
    // indices in change rely on these numbers.
    if (i % 7 < 2) {
      texts.push_back(object->AddComponent<Text>());
      texts.back()->outlineWidth = 3;
      texts.back()->SetText("00:52:418");
    } else {
      pictures.push_back(object->AddComponent<Image>());
    }
  }
  std::string time = "00:52:418", speed = "118";
  int frame = 0;
  auto change = [&] {
    ++frame;
    // Replaces the last digit of both texts: frame 7 shows 00:52:417 and 117. The lengths stay the
    // same, so the strings are changed in place.
    time[8] = static_cast<char>('0' + frame % 10), speed[2] = time[8];
    texts[3]->SetText(time);
    texts[20]->SetText(speed);
    pictures[10]->fillAmount = static_cast<float>(frame % 100) * 0.01f;
    pictures[40]->GetTransform().AsRect()->SetAnchoredPosition({static_cast<float>(frame % 50), 0});
    pictures[80]->color.a = static_cast<float>(frame % 100) * 0.01f;
    Canvas::UpdateAll();
    Canvas::DrawOverlays();
  };
  // Twenty rounds show each last digit twice before counting starts, so that first-time work is
  // not counted.
  for (int i = 0; i < 20; ++i) change();
  uint64_t before = allocations;
  for (auto _ : state) change();
  // This is the sum over all iterations, not a mean, so a single allocation in any of them shows.
  state.counters["allocations"] = static_cast<double>(allocations - before);
  frame::Shutdown();
  Graphics::Set(nullptr);
}
BENCHMARK(Hud5Of140GraphicsChange)->Unit(benchmark::kMicrosecond);

}  // namespace
