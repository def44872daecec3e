// Draws what players see in a race at 1280 x 720, driver included: a lap behind eight karts, with the HUD. PlainClear
// draws an empty picture, to show how slow the machine itself is.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "engine/Bundle.h"
#include "engine/Camera.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/SceneLoading.h"
#include "engine/Screen.h"
#include "engine/Window.h"

using namespace engine;

namespace {

// On failure the benchmark is already marked as skipped, so the caller only has to return. After
// success it must call Close.
bool OpenWindow(benchmark::State& state) {
  // The last argument, 0, keeps a value that is already set, so another video driver can be chosen
  // from outside.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Screen::samples = 1;  // as without a graphics processor
  if (Window::Open("bench", 1280, 720)) return true;
  state.SkipWithError("nothing can be drawn here");
  return false;
}
void Close(benchmark::State& state) {
  // A rate is divided by the measured time, which is wall time here: 200 pictures in 2 seconds are
  // shown as 100.
  state.counters["pictures"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
  frame::Shutdown();
  Window::Close();
}

void PlainClear(benchmark::State& state) {
  if (!OpenWindow(state)) return;
  auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
  eye->clear = ClearKind::Color;
  for (auto _ : state) {
    frame::Run(0.01f);
    Window::Draw();
  }
  Close(state);
}
BENCHMARK(PlainClear)->Unit(benchmark::kMillisecond)->UseRealTime();

// The launch does this in the game.
void OpenBundles(const std::string& folder) {
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    // Names are relative to the folder and use forward slashes, the form in which Course looks for
    // "ui/ingameui.ab".
    std::string name = std::filesystem::relative(entry.path(), folder).generic_string(), error;
    // Course runs many times in one process, so bundles that an earlier run has opened are passed
    // over.
    if (name.ends_with(".ab") && name != "builtin.ab" && !Bundle::Find(name))
      Bundle::Open(*files::Read(entry.path().string()), name, error);
  }
}

// The plainest pictures, or the richest.
enum Pictures { Low, High };

void Course(benchmark::State& state, const char* name, Pictures pictures) {
  constexpr float kAhead[] = {0, 9, 13, 20, 27, 36, 48, 62}, kAside[] = {0, -3, 2.5f, -1, 3, -2.5f, 1, -0.5f};
  // The content lies next to the program's own folder: /x/bin/bench reads /x/content. This needs
  // Linux's /proc.
  const std::string folder =
      std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().string() + "/content";
  files::SetFolders(folder, "", "");
  Screen::qualityLevel = pictures == Low ? 1 : 3;
  Screen::shaderDetail = pictures == Low ? 200 : 600;
  if (!OpenWindow(state)) return;
  OpenBundles(folder);
  scenes::Load(name);
  for (int i = 0; i < 3; ++i) frame::Run(0.01f);
  SceneObject* way = scenes::FindObject("Way/Road0");
  // The window is open by now, so leaving early has to go through Close too.
  if (!way) return Close(state), state.SkipWithError("no such course");
  if (auto* hud = Bundle::Find("ui/ingameui.ab")->Load<SceneObject>("InGameUI"))
    Instantiate(*hud, &scenes::FindObject("TrackRoot")->GetTransform())
        ->GetTransform()
        .Find("HUD")
        ->Owner()
        .SetActive(true);
  // Places a thing on the way, whose points are taken to be 4 units apart. The whole part of along
  // / 4 picks the point, wrapping at the end, and the rest is the distance beyond it: 30 gives
  // point 7 and 2 units. The place is local to the point, so aside and up follow its axes.
  auto put = [&](Transform& thing, float along, float aside, float up) {
    const int point = static_cast<int>(along / 4) % way->GetTransform().ChildCount();
    thing.SetParent(way->GetTransform().Child(point), false);
    thing.SetLocalPosition({aside, up, std::fmod(along, 4.0f)});
  };
  Transform& eye = scenes::FindObject("Eye")->GetTransform();
  Transform* karts[8];
  for (int i = 0; i < 8; ++i) karts[i] = &scenes::FindObject("Karts/Kart" + std::to_string(i))->GetTransform();
  // Uses the same 4 units for each point as put does: 100 points make a lap of 400.
  const float lap = static_cast<float>(way->GetTransform().ChildCount()) * 4;
  float along = 0;
  for (auto _ : state) {
    // Moves 7 units for each picture, however long the last one took, so a slow machine draws the
    // same views as a fast one. With a lap of 400, 396 is followed by 3.
    along = std::fmod(along + 7, lap);
    put(eye, along, 0, 2.4f);
    // The karts keep their distances to the eye, from 5.2 to 67.2 units. Near the end of the lap
    // these places pass its length, and put wraps them to the start.
    for (size_t i = 0; i < 8; ++i) put(*karts[i], along + 5.2f + kAhead[i], kAside[i], 0);
    frame::Run(0.01f);
    Window::Draw();
  }
  Close(state);
}
// The label becomes part of the benchmark's name and the rest goes to Course. Processor time is
// counted for the whole process, so the work of a driver's other threads is included, while the
// rate of pictures follows the wall clock.
#define COURSE(label, ...)                      \
  BENCHMARK_CAPTURE(Course, label, __VA_ARGS__) \
      ->Unit(benchmark::kMillisecond)           \
      ->MeasureProcessCPUTime()                 \
      ->UseRealTime()                           \
      ->MinTime(2)
COURSE(PalmBay, "palm_bay", High);
COURSE(PalmBayLow, "palm_bay", Low);
COURSE(PalmBayInTheRain, "palm_bay_rain", High);
COURSE(PalmBayInTheRainLow, "palm_bay_rain", Low);
COURSE(OwlPass, "owl_pass", High);
COURSE(OwlPassLow, "owl_pass", Low);
COURSE(ShellBeach, "shell_beach", High);
COURSE(ShellBeachLow, "shell_beach", Low);
COURSE(FrostFair, "frost_fair", High);
COURSE(FrostFairLow, "frost_fair", Low);
COURSE(KiteHeights, "kite_heights", High);
COURSE(KiteHeightsLow, "kite_heights", Low);

}  // namespace
