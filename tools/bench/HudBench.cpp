#include <benchmark/benchmark.h>

#include "bench/Frames.h"
#include "hud/UIManager.h"
#include "race/GhostBattle.h"
#include "race/RzVWorld.h"

using namespace engine;

namespace {

// The time that the HUD of a race of eight adds to each frame: frames with it, minus frames in which it is disabled.
void RaceHud8Karts(benchmark::State& state) {
  Session session("launch");
  auto runUntil = [](auto isSo) {
    for (int i = 0; i < 60 * 120 && !isSo(); ++i) Session::Run(1);
    return isSo();
  };
  constexpr int kEight = 5;  // the section with eight karts
  if (!runUntil([] { return scenes::FindObject("GameRootView/Main/UIRoot/MainPanel/TitleView"); }))
    return state.SkipWithError("the game is not packed");
  LuaSystem::GhostBattle::StartInstanceGame(kEight);
  if (!runUntil([] { return UIManager::Instance() && UIManager::Instance()->IsRaceStart; }))
    return state.SkipWithError("the race does not begin");
  Session::Run(300);
  Graphics::Set(std::make_unique<Sink>());
  SceneObject& hud = UIManager::Instance()->Owner();
  std::vector<double> with, without;
  for (auto _ : state) {
    for (bool shown : {true, false}) {
      hud.SetActive(shown);
      for (int i = 0; i < 3; ++i) FrameMicroseconds();  // the first frames rebuild what was disabled
      for (int i = 0; i < 20; ++i) (shown ? with : without).push_back(FrameMicroseconds());
    }
  }
  state.counters["karts"] = static_cast<double>(RzVWorld::Instance().AllKartInGame().size());
  state.counters["corners"] = static_cast<double>(Sink::corners);
  state.counters["frame_us"] = Median(with);
  state.counters["hud_us"] = Median(with) - Median(without);
}
BENCHMARK(RaceHud8Karts)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
