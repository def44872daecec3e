#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "app/Program.h"
#include "bench/Allocations.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/Widgets.h"

using namespace engine;

// An ordinary frame of the whole program on each page of the gallery, once everything there has been shown; a finger
// moves over it.
static void GalleryFrame(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  std::string folder = std::filesystem::temp_directory_path() / "rondel-bench";
  files::SetFolders("", folder + "/data", folder + "/cache");
  app::Start("gallery");
  auto run = [](int frames) {
    for (int i = 0; i < frames; ++i) frame::Run(1.0f / 60);
  };
  run(10);
  std::vector<Toggle*> tabs;
  if (SceneObject* bar = scenes::FindObject("Canvas/Tabs")) tabs = bar->GetComponentsInChildren<Toggle>();
  if (tabs.empty()) return state.SkipWithError("the gallery is not packed");
  Input::SetFinger(0, true, {300, 300});
  for (Toggle* tab : tabs) {
    tab->SetIsOn(true);
    run(200);
  }
  uint64_t sum = 0;
  size_t page = 0;
  for (auto _ : state) {
    state.PauseTiming();
    tabs[page++ % tabs.size()]->SetIsOn(true);
    run(3);
    Input::SetFinger(0, true, {page % 2 == 0 ? 300.0f : 301.0f, 300});
    uint64_t before = allocations;
    state.ResumeTiming();
    run(1);
    sum += allocations - before;
  }
  state.counters["allocations"] = static_cast<double>(sum);
  state.counters["draw_calls"] = drawStatistics.drawCalls;
  app::Stop();
  std::filesystem::remove_all(folder);
}
BENCHMARK(GalleryFrame)->Iterations(100)->Unit(benchmark::kMicrosecond)->UseRealTime();
