/*
 * Measures the parts of a race of eight karts: a simulation step, writing and reading its visual
 * record, copying its state, and a whole game frame without drawing. The first four time a world
 * that has already been driven for a while, so that they do not measure the standing start. The
 * last one sets up the game's own race data and scene, and needs the tables that making such a
 * world opens.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "engine/Frame.h"
#include "kart/Rondel.h"
#include "record/VisualRecord.h"
#include "simrun/RaceSetup.h"
#include "simrun/SmallRace.h"
#include "simulation/Visual.h"

using namespace sim;

namespace {

World MakeWorld() {
  // A static's initializer runs once, so the content folder is opened for the first world only,
  // however often the library calls the benchmarks. The folder lies beside the one that holds the
  // program.
  static bool open =
      (RaceSetup::Open(std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().string() + "/content"),
       true);
  (void)open;
  World world(RaceSetup().Read());
  uint32_t words[MAX_KART_CNT] = {100, 100, 100, 100, 100, 100, 100, 100};
  // Nobody reads the events here, so they are cleared after each step; otherwise they could pile
  // up over the 1200 steps.
  for (int i = 0; i < 1200; ++i) world.Step(kStep, words), world.events.clear();
  return world;
}

void RaceStep8Karts(benchmark::State& state) {
  World world = MakeWorld();
  uint32_t words[MAX_KART_CNT] = {100, 100, 100, 100, 100, 100, 100, 100};
  for (auto _ : state) {
    world.Step(kStep, words);
    world.events.clear();
  }
}
// The world moves on while it is timed. A fixed count makes repeated runs cover the same stretch,
// the 6000 steps that follow the first 1200.
BENCHMARK(RaceStep8Karts)->Iterations(6000)->Unit(benchmark::kMicrosecond);

void RaceVisualRecord(benchmark::State& state) {
  World world = MakeWorld();
  VisualWriter visual;
  std::vector<uint8_t> buffer(1 << 20);
  for (auto _ : state) {
    // A new Out begins at the buffer's start again, so the records do not run on behind each other
    // until the buffer is full.
    Out out(buffer.data(), buffer.size());
    visual.Write(world, out, 1);
    state.counters["bytes"] = static_cast<double>(out.Size());
  }
}
BENCHMARK(RaceVisualRecord)->Unit(benchmark::kMicrosecond);

void RaceVisualRecordRead(benchmark::State& state) {
  World world = MakeWorld();
  std::vector<uint8_t> buffer(1 << 20);
  Out out(buffer.data(), buffer.size());
  VisualWriter().Write(world, out, 1);
  VisualRecord record;
  for (auto _ : state) benchmark::DoNotOptimize(record.Decode(buffer, MAX_KART_CNT));
}
BENCHMARK(RaceVisualRecordRead)->Unit(benchmark::kMicrosecond);

void RaceSnapshot(benchmark::State& state) {
  World world = MakeWorld();
  for (auto _ : state) {
    RaceState copy = world.state;
    benchmark::DoNotOptimize(copy);
  }
  state.counters["bytes"] = sizeof(RaceState);
}
BENCHMARK(RaceSnapshot)->Unit(benchmark::kMicrosecond);

// A frame of a race of eight, without drawing.
void RaceFrame8Karts(benchmark::State& state) {
  MakeWorld();  // opens the tables
  SmallScene& scene = SmallScene::Install();
  RzInGameData& race = RzData::Instance().ingameData;
  race.inGameType = RzInGameType::IGT_Single;
  race.sectionId = 1;
  race.trackId = 0;
  race.trackIntroTime = 0;
  race.SetUpRacers();
  scene.OnEnterScene();
  RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_InGame);
  std::vector<double> frames;
  for (auto _ : state) {
    auto start = std::chrono::steady_clock::now();
    engine::frame::Run(kStep);
    frames.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
  }
  // Only the middle element has to be in its place, which needs no full sort. Unlike the mean, the
  // median is hardly moved by a few slow frames.
  std::nth_element(frames.begin(), frames.begin() + static_cast<std::ptrdiff_t>(frames.size() / 2), frames.end());
  state.counters["median_us"] = frames[frames.size() / 2];
  state.counters["karts"] = static_cast<double>(RzVWorld::Instance().AllKartInGame().size());
  RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_None);
}
BENCHMARK(RaceFrame8Karts)->Iterations(3600)->Unit(benchmark::kMicrosecond);

}  // namespace
