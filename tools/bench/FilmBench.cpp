#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>
#include <numeric>
#include <thread>

#include "bench/Frames.h"
#include "engine/FilmPlayer.h"

using namespace engine;

static double ThreadMicroseconds() {
  timespec spent{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
  return static_cast<double>(spent.tv_sec) * 1e6 + static_cast<double>(spent.tv_nsec) / 1e3;
}

// Plays the gallery's film of 1280 x 720. Measures the time it adds to the main thread's frames, including the upload
// of its pictures, and how far sound and picture are apart.
static void FilmFrame(benchmark::State& state) {
  Session session("gallery", true);
  Screen::samples = 1;
  session.Run(10);
  SceneObject* shown = scenes::FindObject("Canvas/Pages");
  Transform* film = shown ? shown->GetTransform().Find("Films/Intro") : nullptr;
  if (!film) return state.SkipWithError("the gallery is not packed");
  scenes::FindObject("World")->SetActive(false);
  for (Transform* page : shown->GetTransform().Children()) page->Owner().SetActive(false);
  film->Parent()->Owner().SetActive(true);
  film->Parent()->Find("Lesson")->Owner().SetActive(false);
  auto* player = film->Owner().GetComponent<FilmPlayer>();
  std::vector<double> with, without, apart;
  for (auto _ : state) {
    for (bool plays : {true, false}) {
      if (plays)
        player->Play();
      else
        player->Pause();
      for (int i = 0; i < 120; ++i) {
        auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16667);
        double before = ThreadMicroseconds();
        frame::Run();
        double spent = ThreadMicroseconds() - before;
        std::optional<double> heard = player->HeardMs();
        std::this_thread::sleep_until(next);
        if (i < 30) continue;  // at first, sound and picture are still being synchronised
        (plays ? with : without).push_back(spent);
        if (heard) apart.push_back(std::abs(*heard - player->PictureMs()));
      }
    }
  }
  if (apart.empty()) return state.SkipWithError("nothing is heard");
  // The mean over all frames, because only some of them bring a new picture.
  auto mean = [](const std::vector<double>& all) {
    return std::reduce(all.begin(), all.end()) / static_cast<double>(all.size());
  };
  state.counters["film_us"] = mean(with) - mean(without);
  state.counters["apart_ms"] = Median(apart);
  state.counters["most_apart_ms"] = *std::max_element(apart.begin(), apart.end());
}
BENCHMARK(FilmFrame)->Iterations(2)->Unit(benchmark::kMillisecond);
