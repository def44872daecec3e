/*
 * Builds the text of a file list once, then times how a new FileList parses it in each pass,
 * stepping the routine to its end.
 */
#include <benchmark/benchmark.h>

#include "content/FileList.h"

// Parses and indexes a release of 10,000 files.
static void ReadFileList(benchmark::State& state) {
  std::string text;
  for (int i = 0; i < 10000; ++i) {
    // Every third path has the longer ending: 3 gives prefab/part3/thing_3--q2.ab and 4 gives
    // prefab/part4/thing_4.ab.
    std::string path =
        "prefab/part" + std::to_string(i % 40) + "/thing_" + std::to_string(i) + (i % 3 ? ".ab" : "--q2.ab");
    text += resource::FileListUtils::FormatLine(path, i + 1, 1000 + i, 77777 + i);
  }
  for (auto _ : state) {
    resource::FileList list;
    engine::Routine parse = list.Parse("https://localhost/", text, "");
    while (parse.Step()) {
    }
    if (list.Count() != 10000) state.SkipWithError("files are missing");
  }
}
BENCHMARK(ReadFileList)->Unit(benchmark::kMillisecond);
