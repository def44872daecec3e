// simrun [--track NAME] [--karts N] [--laps N] [--seed N] [--speed] [--strength 0..2] [--picture FILE]
// Races computer karts and prints the result. The last line is "hash=HEX ratio=TIMES".
// simrun --person [RACES]
// Shows how simulated people do against them.
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "simrun/Odds.h"
#include "simrun/Picture.h"
#include "simrun/RaceSetup.h"

namespace {

// One for each kart by its index, which is why --karts stops at 8.
constexpr uint32_t kColors[] = {0xff5b54f2, 0xfff2b646, 0xff3dc9ff, 0xff47b958,
                                0xffd05b8e, 0xff3d8aff, 0xffa4d03f, 0xffffffff};

}  // namespace

int main(int argc, char** argv) {
  RaceSetup setup;
  const char* picture = nullptr;
  // Goes from the program's own file up two folders, so the current folder does not matter:
  // /game/bin/simrun reads /game/content.
  std::string content = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().string() + "/content";
  // Counts only as the first argument, and the other options are then not read.
  if (argc > 1 && std::strcmp(argv[1], "--person") == 0) {
    RaceSetup::Open(content);
    PrintOdds(argc > 2 ? std::atoi(argv[2]) : 20);
    return 0;
  }
  for (int i = 1; i < argc; ++i) {
    auto is = [&](const char* name) { return std::strcmp(argv[i], name) == 0; };
    // The only option without a value, so it has to be handled before the check that a value
    // follows.
    if (is("--speed")) {
      setup.mode = sim::IGM_Speed;
      continue;
    }
    if (i + 1 >= argc)
      return std::fprintf(stderr,
                          "usage: simrun [--track NAME] [--karts N] [--laps N] [--seed N] [--speed] [--strength 0..2] "
                          "[--picture FILE]\n       simrun --person [RACES]\n"),
             2;
    if (is("--track"))
      setup.track = argv[++i];
    else if (is("--karts"))
      setup.karts = sim::Clamp(std::atoi(argv[++i]), 1, 8);
    else if (is("--laps"))
      setup.laps = sim::Clamp(std::atoi(argv[++i]), 1, 99);
    else if (is("--seed"))
      setup.seed = static_cast<uint32_t>(std::atoi(argv[++i]));
    else if (is("--strength"))
      setup.strength = sim::Clamp(std::atoi(argv[++i]), 0, 2);
    else if (is("--picture"))
      picture = argv[++i];
    else
      return std::fprintf(stderr, "unknown option %s\n", argv[i]), 2;
  }
  try {
    RaceSetup::Open(content);
    sim::World world(setup.Read());
    std::optional<Picture> map;
    // The map starts with the roads, and the race is painted over them step by step.
    if (picture) map.emplace(world.track);
    uint32_t words[MAX_KART_CNT];
    // The words stay like this for the whole race: no humans are set up, so the computer drives
    // every kart.
    std::fill(std::begin(words), std::end(words), kSteerStraight);
    // The 99 columns match the upper limit of --laps.
    float stuck[MAX_KART_CNT] = {}, longest = 0, laps[MAX_KART_CNT][99] = {};
    std::chrono::duration<double> spent{};
    while (!world.state.over && world.state.time < 600) {
      // Only the step itself is timed, so that drawing the picture does not change the ratio.
      auto start = std::chrono::steady_clock::now();
      world.Step(sim::kStep, words);
      spent += std::chrono::steady_clock::now() - start;
      for (int i = 0; i < world.Count(); ++i) {
        const sim::Kart& kart = world.state.karts[i];
        // Adds up while a racing kart is slower than 2 and falls back to zero once it moves or
        // finishes. Waiting for the start does not count.
        stuck[i] = world.state.started && !kart.finished && kart.speed < 2 ? stuck[i] + sim::kStep : 0;
        longest = std::max(longest, stuck[i]);
        // Once one lap is complete its time goes to index 0. It is written again in each step
        // until the next lap ends, which does no harm, as the value is the same.
        if (kart.lap > 0 && kart.lap <= setup.laps) laps[i][kart.lap - 1] = kart.lastLap;
        // Each step adds a short piece worked out from the velocity instead of the last position,
        // so a kart that is put back on the road leaves no line across the map. Drifts are drawn
        // wider.
        if (map && !kart.finished && kart.respawn <= 0)
          map->Line(kart.pos - kart.velocity * sim::kStep, kart.pos, kart.drift ? 0.7f : 0.15f, kColors[i]);
      }
      if (map)
        for (const sim::Event& event : world.events)
          if (event.type == sim::VKE_CRASH_WALL || event.type == sim::VKE_RESPAWN_EVENT)
            map->Spot(world.state.karts[event.kart].pos, 0.9f,
                      event.type == sim::VKE_CRASH_WALL ? 0xff0000ff : 0xff000000);
      world.events.clear();
    }
    std::printf("%s, %.0f m, %d karts, %d laps\n", setup.track.c_str(), static_cast<double>(world.LapLength()),
                world.Count(), setup.laps);
    // Goes through the ranks and looks for the kart with each, which prints the karts in order of
    // rank without sorting them.
    for (int rank = 1; rank <= world.Count(); ++rank)
      for (int i = 0; i < world.Count(); ++i) {
        const sim::Kart& kart = world.state.karts[i];
        if (kart.rank != rank) continue;
        // A kart that did not finish shows its race time so far, and laps it did not complete are
        // printed as 0.000.
        std::printf("%d. kart %d %s %8.3f s ", rank, i, kart.finished ? "finished" : "did not finish",
                    static_cast<double>(kart.finished ? kart.finishTime : kart.raceTime));
        for (int lap = 0; lap < setup.laps; ++lap) std::printf(" %7.3f", static_cast<double>(laps[i][lap]));
        std::printf("  %d faults, %d drift boosts, %d hits\n", kart.counters.faults, kart.counters.driftNitros,
                    kart.counters.attacks);
      }
    std::printf("longest standstill %.1f s\n", static_cast<double>(longest));
    if (map) map->Save(picture);
    // The hash lets two runs with the same settings be compared. A clock of 180 after half a
    // second spent in steps gives a ratio of 360.
    std::printf("hash=%016llx ratio=%.0f\n", static_cast<unsigned long long>(world.Hash()),
                static_cast<double>(world.state.clock) / spent.count());
    return 0;
  } catch (const std::exception& error) {
    // Missing content, a refused description and a picture that cannot be saved all arrive here
    // and give exit code 1; wrong arguments give 2.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
