/*
 * Times repeated calls of LoadAllEx on one RzConfig, with the types registered once beforehand.
 */
#include <benchmark/benchmark.h>

#include "app/Types.h"
#include "config/RzConfig.h"

// Loads the packed sample tables.
static void LoadTables(benchmark::State& state) {
  app::RegisterAllTypes();
  for (auto _ : state) RzConfig::Instance().LoadAllEx();
}
BENCHMARK(LoadTables)->Unit(benchmark::kMillisecond);
