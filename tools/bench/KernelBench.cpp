/*
 * Measures the engine's core: updating components, waiting routines, copying a tree of objects,
 * and calling an operation by name or from a script. It also defines the allocation counter and
 * the global operator new that feeds it, on which the other benchmarks of this program rely when
 * they read the counter. Ticker is the small component that the benchmarks share, so that the time
 * is spent in the engine and not in the component.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "bench/Allocations.h"
#include "engine/Frame.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "scripting/ScriptState.h"

using namespace engine;

// Set to zero before any constructor runs, so allocations by other static objects can be counted
// too.
std::atomic<uint64_t> allocations;
// Replaces the operator for the whole program. The standard array form calls this one and is
// counted too, but direct calls of malloc and over-aligned types are not.
[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* block = std::malloc(size)) return block;
  throw std::bad_alloc();
}
// Blocks come from malloc above, so both forms of delete have to give them back with free.
[[gnu::noinline]] void operator delete(void* block) noexcept { std::free(block); }
[[gnu::noinline]] void operator delete(void* block, size_t) noexcept { std::free(block); }

namespace {

struct Ticker : Component {
  int count = 0;
  float speed = 1;
  Ref<SceneObject> target;
  void Update() override { ++count; }
  int Add(int a, int b) { return a + b; }
};

// Must run before "Add" is called by name or the types are exposed to a script.
void DescribeTicker() {
  Describe<Ticker>("Ticker", "Component")
      .Field("speed", &Ticker::speed)
      .Field("target", &Ticker::target)
      .Operation("Add", &Ticker::Add);
}

// Waits a thousand million seconds, so it does not wake during a benchmark and only the cost of
// waiting is measured.
Routine Sleep() { co_yield Seconds(1e9f); }

void Frame10000Components(benchmark::State& state) {
  auto* object = SceneObject::Create("many");
  for (int i = 0; i < 10000; ++i) object->AddComponent<Ticker>();
  frame::Run(0.001f);
  for (auto _ : state) frame::Run(0.001f);
  frame::Shutdown();
}
BENCHMARK(Frame10000Components)->Unit(benchmark::kMicrosecond);

void Frame1000WaitingRoutines(benchmark::State& state) {
  auto* ticker = SceneObject::Create("waiting")->AddComponent<Ticker>();
  for (int i = 0; i < 1000; ++i) ticker->StartRoutine(Sleep());
  // Runs the routines up to their wait, so that starting them is neither timed nor counted.
  frame::Run(0.001f);
  uint64_t before = allocations;
  for (auto _ : state) frame::Run(0.001f);
  state.counters["allocations"] = static_cast<double>(allocations - before);
  frame::Shutdown();
}
BENCHMARK(Frame1000WaitingRoutines)->Unit(benchmark::kMicrosecond);

void Instantiate200Nodes(benchmark::State& state) {
  DescribeTicker();
  auto* root = SceneObject::CreateTemplate("root");
  for (int i = 1; i < 200; ++i) {
    // Every eighth child goes under the root's first child, which exists since i = 1. So 175 nodes
    // hang on the root and 24 one level deeper.
    auto* child =
        SceneObject::Create("child", &(i % 8 ? root : &root->GetTransform().Child(0)->Owner())->GetTransform());
    // Each node refers back to the root, so a copy has to deal with 199 references into the tree
    // itself.
    child->AddComponent<Ticker>()->target = root;
  }
  for (auto _ : state) {
    SceneObject* copy = Instantiate(*root);
    // Destroying the copy and the frame after it are not timed, and no copies pile up between
    // passes.
    state.PauseTiming();
    DestroyNow(copy);
    frame::Run(0.001f);
    state.ResumeTiming();
  }
  DestroyNow(root);
  frame::Shutdown();
}
BENCHMARK(Instantiate200Nodes)->Unit(benchmark::kMicrosecond);

void CallOperationByName(benchmark::State& state) {
  DescribeTicker();
  Value self(SceneObject::Create("one")->AddComponent<Ticker>());
  // Made once, so that the loop measures the call and not the making of its arguments.
  const Value arguments[] = {Value(1), Value(2)};
  for (auto _ : state) benchmark::DoNotOptimize(Call(self, "Add", arguments));
  frame::Shutdown();
}
BENCHMARK(CallOperationByName);

void CallFromScriptAndBack(benchmark::State& state) {
  DescribeTicker();
  scripting::ScriptState script;
  script.ExposeTypes();
  script.Set("ticker", Value(SceneObject::Create("one")->AddComponent<Ticker>()));
  // The script runs once and returns a function. One call of that makes 1000 calls of Add, so
  // entering the script hardly weighs on the result.
  Function many =
      script.Run("return function() local t = ticker for _ = 1, 1000 do t:Add(1, 2) end end", "=bench").To<Function>();
  for (auto _ : state) many();
  // The 1000 must match the script's loop. The inverted rate is the time for one Add: a pass of 50
  // microseconds gives 50 nanoseconds.
  state.counters["per_call"] =
      benchmark::Counter(1000, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  frame::Shutdown();
}
BENCHMARK(CallFromScriptAndBack)->Unit(benchmark::kMicrosecond);

}  // namespace
