/*
 * Runs the whole program in its gallery scene. GalleryFrame visits each page once, then times and
 * counts single frames, with the changes of page kept outside the timing. ScrollingList takes its
 * own times, in turns with the list's page shown and hidden, and reports the difference of the
 * medians; the benchmark's own time covers a whole round of both and says little about the list.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/Frames.h"
#include "engine/Input.h"
#include "engine/Widgets.h"

using namespace engine;

// A frame of the whole program on each page of the gallery, with a finger moving over it. Everything on the page has
// been shown before.
static void GalleryFrame(benchmark::State& state) {
  Session session("gallery", true);
  session.Run(10);
  std::vector<Toggle*> tabs;
  if (SceneObject* bar = scenes::FindObject("Canvas/Tabs")) tabs = bar->GetComponentsInChildren<Toggle>();
  if (tabs.empty()) return state.SkipWithError("the gallery is not packed");
  Input::SetFinger(0, true, {300, 300});
  // This round takes the first-time costs of each page, which would otherwise be counted below.
  for (Toggle* tab : tabs) {
    tab->SetIsOn(true);
    session.Run(200);
  }
  uint64_t sum = 0;
  size_t page = 0;
  for (auto _ : state) {
    state.PauseTiming();
    tabs[page++ % tabs.size()]->SetIsOn(true);
    // Three untimed frames take the cost of changing the page.
    session.Run(3);
    // The page number has already been raised, so the finger goes to 301, then 300, and so on. It
    // moves by one unit before each timed frame.
    Input::SetFinger(0, true, {page % 2 == 0 ? 300.0f : 301.0f, 300});
    uint64_t before = allocations;
    state.ResumeTiming();
    session.Run(1);
    sum += allocations - before;
  }
  state.counters["allocations"] = static_cast<double>(sum);
  state.counters["draw_calls"] = drawStatistics.drawCalls;
}
BENCHMARK(GalleryFrame)->Iterations(100)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The time that a scrolling list adds to each frame: frames with its page, minus frames without it.
static void ScrollingList(benchmark::State& state, const std::string& page, const std::string& view) {
  Session session("gallery");
  session.Run(10);
  SceneObject* pages = scenes::FindObject("Canvas/Pages");
  Transform* shown = pages ? pages->GetTransform().Find(page) : nullptr;
  if (!shown) return state.SkipWithError("the gallery is not packed");
  for (Transform* other : pages->GetTransform().Children()) other->Owner().SetActive(false);
  // Replaces the Graphics only after the session has started and the other pages are hidden.
  Graphics::Set(std::make_unique<Sink>());
  Sink::corners = 0;
  auto* list = shown->Find(view)->Owner().GetComponent<ScrollRect>();
  std::vector<double> with, without;
  float place = 1;
  for (auto _ : state) {
    for (bool isShown : {true, false}) {
      shown->Owner().SetActive(isShown);
      // Of 25 frames the first five are dropped, because they follow the switch between shown and
      // hidden. The place moves on in hidden rounds too, but is not applied there.
      for (int i = 0; i < 25; ++i) {
        // Scrolls by one row in every frame.
        place -= 100 / std::max(list->content->Size().y, 1000.0f);
        // Starts again at 1 after passing 0. A content lower than 1000 counts as 1000, so a step
        // is at most 0.1.
        if (place < 0) place = 1;
        if (isShown) list->SetNormalizedPosition({0, place});
        double spent = FrameMicroseconds();
        if (i >= 5) (isShown ? with : without).push_back(spent);
      }
    }
  }
  state.counters["corners"] = static_cast<double>(Sink::corners);
  state.counters["frame_us"] = Median(with);
  // Median reorders the values but keeps them all, so it can be called twice on the same vector.
  state.counters["list_us"] = Median(with) - Median(without);
}
BENCHMARK_CAPTURE(ScrollingList, FiftyChatLines, "Chat", "Card")->Iterations(20)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ScrollingList, TenThousandRows, "Grid", "Card/View")->Iterations(20)->Unit(benchmark::kMillisecond);
