// simrun [--track NAME] [--karts N] [--laps N] [--seed N] [--speed] [--strength 0..2] [--picture FILE]
// Races computer karts and tells how it went. The last line reads "hash=HEX ratio=TIMES".
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "engine/Files.h"
#include "engine/Texture.h"
#include "simrun/RaceSetup.h"

namespace {

using sim::V3;

// The course from above, with every kart's way: thick where it drifted, a cross where it hit something.
class Picture {
 public:
  explicit Picture(const sim::Track& track) : pixels_(kSize * kSize, 0xff5a8f4a) {
    V3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};
    for (const sim::Road& road : track.roads)
      for (const sim::Section& section : road.sections) {
        low = {std::min(low.x, section.pos.x), 0, std::min(low.z, section.pos.z)};
        high = {std::max(high.x, section.pos.x), 0, std::max(high.z, section.pos.z)};
      }
    scale_ = (kSize - 80) / std::max(high.x - low.x, high.z - low.z);
    middle_ = (low + high) * 0.5f;
    for (const sim::Road& road : track.roads)
      for (int s = 0; s < static_cast<int>(road.sections.size()); ++s) {
        const sim::Section& section = road.sections[static_cast<size_t>(s)];
        bool gap = section.flags & sim::Section::Gap, bridge = section.flags & (sim::Section::Bridge | sim::Section::Tunnel);
        for (float t = 0; t < 1; t += 0.2f) {
          const sim::Section& next = road.sections[static_cast<size_t>(road.Next(s))];
          V3 at = sim::Lerp(section.pos, next.pos, t);
          Line(at - section.right * section.wallLeft, at + section.right * section.wallRight, 0xff8fb5c9);
          Line(at - section.right * section.edgeLeft, at + section.right * section.edgeRight, gap ? 0xff303030 : bridge ? 0xff8a7a70 : 0xff6a5a50);
        }
      }
    for (const sim::Pad& pad : track.pads) Line(track.PointAt(pad.road, pad.from, (pad.left + pad.right) / 2), track.PointAt(pad.road, pad.to, (pad.left + pad.right) / 2), 0xff20c0ff, 3);
    for (V3 box : track.boxes) Dot(box, 0xffff60c0, 3);
    for (V3 coin : track.coins) Dot(coin, 0xff20e0ff, 2);
    Line(track.PointAt(0, 0, -7), track.PointAt(0, 0, 7), 0xffffffff, 2);
    // A mark every 100 metres, as many dots as hundreds, on the left of the road.
    for (int hundred = 1; static_cast<float>(hundred) * 100 < track.LapLength(); ++hundred)
      for (int dot = 0; dot < hundred; ++dot)
        Dot(track.PointAt(0, static_cast<float>(hundred) * 100, -14 - static_cast<float>(dot % 5) * 3) + V3{0, 0, static_cast<float>(dot / 5) * 3}, 0xff000000, 5);
  }
  void Dot(V3 at, uint32_t color, int size) {
    int x = static_cast<int>((at.x - middle_.x) * scale_) + kSize / 2, y = static_cast<int>((at.z - middle_.z) * scale_) + kSize / 2;
    for (int dy = 0; dy < size; ++dy)
      for (int dx = 0; dx < size; ++dx)
        if (x + dx >= 0 && x + dx < kSize && y + dy >= 0 && y + dy < kSize) pixels_[static_cast<size_t>((y + dy) * kSize + x + dx)] = color;
  }
  void Line(V3 a, V3 b, uint32_t color, int size = 1) {
    int steps = static_cast<int>(sim::Length(b - a) * scale_ * 1.5f) + 1;
    for (int i = 0; i <= steps; ++i) Dot(sim::Lerp(a, b, static_cast<float>(i) / static_cast<float>(steps)), color, size);
  }
  void Save(const char* path) { engine::files::Write(path, engine::EncodePng(kSize, kSize, pixels_)); }

 private:
  static constexpr int kSize = 1200;
  std::vector<uint32_t> pixels_;
  float scale_ = 1;
  V3 middle_;
};

constexpr uint32_t kColors[] = {0xff5b54f2, 0xfff2b646, 0xff3dc9ff, 0xff47b958, 0xffd05b8e, 0xff3d8aff, 0xffa4d03f, 0xffffffff};

}  // namespace

int main(int argc, char** argv) {
  RaceSetup setup;
  const char* picture = nullptr;
  for (int i = 1; i < argc; ++i) {
    auto is = [&](const char* name) { return std::strcmp(argv[i], name) == 0; };
    if (is("--speed")) {
      setup.mode = sim::Mode::Speed;
      continue;
    }
    if (i + 1 >= argc) return std::fprintf(stderr, "usage: simrun [--track NAME] [--karts N] [--laps N] [--seed N] [--speed] [--strength 0..2] [--picture FILE]\n"), 2;
    if (is("--track")) setup.track = argv[++i];
    else if (is("--karts")) setup.karts = sim::Clamp(std::atoi(argv[++i]), 1, 8);
    else if (is("--laps")) setup.laps = sim::Clamp(std::atoi(argv[++i]), 1, 99);
    else if (is("--seed")) setup.seed = static_cast<uint32_t>(std::atoi(argv[++i]));
    else if (is("--strength")) setup.strength = sim::Clamp(std::atoi(argv[++i]), 0, 2);
    else if (is("--picture")) picture = argv[++i];
    else return std::fprintf(stderr, "unknown option %s\n", argv[i]), 2;
  }
  try {
    RaceSetup::Open(std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().string() + "/content");
    sim::World world(setup.Read());
    std::optional<Picture> map;
    if (picture) map.emplace(world.track);
    uint32_t words[sim::kMostKarts];
    std::fill(std::begin(words), std::end(words), sim::control::kStraight);
    float stuck[sim::kMostKarts] = {}, longest = 0, laps[sim::kMostKarts][99] = {};
    std::chrono::duration<double> spent{};
    while (!world.state.over && world.state.time < 600) {
      auto start = std::chrono::steady_clock::now();
      world.Step(sim::kStep, words);
      spent += std::chrono::steady_clock::now() - start;
      for (int i = 0; i < world.Count(); ++i) {
        const sim::Kart& kart = world.state.karts[i];
        stuck[i] = world.state.started && !kart.finished && kart.speed < 2 ? stuck[i] + sim::kStep : 0;
        longest = std::max(longest, stuck[i]);
        if (kart.lap > 0 && kart.lap <= setup.laps) laps[i][kart.lap - 1] = kart.lastLap;
        if (map && !kart.finished && kart.respawn <= 0) map->Dot(kart.pos, kColors[i], kart.drift ? 3 : 1);
      }
      if (map)
        for (const sim::Event& event : world.events)
          if (event.type == 7 || event.type == 15) map->Dot(world.state.karts[event.kart].pos, event.type == 7 ? 0xff0000ff : 0xff000000, 6);
      world.events.clear();
    }
    std::printf("%s, %.0f m, %d karts, %d laps\n", setup.track.c_str(), static_cast<double>(world.LapLength()), world.Count(), setup.laps);
    for (int rank = 1; rank <= world.Count(); ++rank)
      for (int i = 0; i < world.Count(); ++i) {
        const sim::Kart& kart = world.state.karts[i];
        if (kart.rank != rank) continue;
        std::printf("%d. kart %d %s %8.3f s ", rank, i, kart.finished ? "finished" : "did not finish", static_cast<double>(kart.finished ? kart.finishTime : kart.raceTime));
        for (int lap = 0; lap < setup.laps; ++lap) std::printf(" %7.3f", static_cast<double>(laps[i][lap]));
        std::printf("  %d faults, %d drift boosts, %d hits\n", kart.counters.faults, kart.counters.driftNitros, kart.counters.attacks);
      }
    std::printf("longest standstill %.1f s\n", static_cast<double>(longest));
    if (map) map->Save(picture);
    std::printf("hash=%016llx ratio=%.0f\n", static_cast<unsigned long long>(world.Hash()), static_cast<double>(world.state.clock) / spent.count());
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
