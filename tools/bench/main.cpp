/*
 * Registers the app's types, then runs the benchmarks that the command line selects.
 */
#include <benchmark/benchmark.h>

#include "app/Types.h"

int main(int argc, char** argv) {
  app::RegisterAllTypes();
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
