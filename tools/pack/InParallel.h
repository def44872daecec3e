// Runs independent parts of some work on all cores.
#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <future>
#include <thread>
#include <vector>

namespace pack {

// Calls part(0) to part(count - 1). An exception of a part is thrown here, after all parts have ended.
template <class Part>
void InParallel(size_t count, const Part& part) {
  std::atomic<size_t> next = 0;
  std::vector<std::future<void>> workers;
  for (size_t i = 0; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
    workers.push_back(std::async(std::launch::async, [&] {
      for (size_t mine = next++; mine < count; mine = next++) part(mine);
    }));
  for (auto& worker : workers) worker.wait();
  for (auto& worker : workers) worker.get();
}

}  // namespace pack
