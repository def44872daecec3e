#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "app/Program.h"
#include "bench/Frames.h"
#include "engine/Files.h"
#include "engine/Screen.h"
#include "hud/UIManager.h"
#include "race/GhostBattle.h"
#include "race/RzVWorld.h"

using namespace engine;

namespace {

// What the HUD of a race of eight costs in each frame: frames with it, less frames in which it sleeps.
void RaceHud8Karts(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  std::string folder = std::filesystem::temp_directory_path() / "rondel-bench-hud";
  files::SetFolders("", folder + "/data", folder + "/cache");
  Screen::drawing = false;
  app::Start("launch");
  auto runUntil = [](auto isSo) {
    for (int i = 0; i < 60 * 120 && !isSo(); ++i) frame::Run(1.0f / 60);
    return isSo();
  };
  constexpr int kEight = 5;  // the section
  if (!runUntil([] { return scenes::FindObject("GameRootView/Main/UIRoot/MainPanel/TitleView"); }))
    return state.SkipWithError("the game is not packed");
  LuaSystem::GhostBattle::StartInstanceGame(kEight);
  if (!runUntil([] { return UIManager::Instance() && UIManager::Instance()->IsRaceStart; }))
    return state.SkipWithError("the race does not begin");
  for (int i = 0; i < 300; ++i) frame::Run(1.0f / 60);
  Graphics::Set(std::make_unique<Sink>());
  SceneObject& hud = UIManager::Instance()->Owner();
  std::vector<double> with, without;
  for (auto _ : state) {
    for (bool shown : {true, false}) {
      hud.SetActive(shown);
      for (int i = 0; i < 3; ++i) FrameMicroseconds();  // what is made anew after it has slept
      for (int i = 0; i < 20; ++i) (shown ? with : without).push_back(FrameMicroseconds());
    }
  }
  state.counters["karts"] = static_cast<double>(RzVWorld::Instance().AllKartInGame().size());
  state.counters["corners"] = static_cast<double>(Sink::corners);
  state.counters["frame_us"] = Median(with);
  state.counters["hud_us"] = Median(with) - Median(without);
  app::Stop();
  Screen::drawing = true;
  std::filesystem::remove_all(folder);
}
BENCHMARK(RaceHud8Karts)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
