// Loads bundles side by side, each one once however many wait for it.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/Task.h"
#include "engine/Routine.h"

namespace LuaSystem {

class LoadQueue {
 public:
  using Waiter = std::shared_ptr<CountYield>;
  using StartFunction = std::function<engine::RoutineHandle(engine::Routine)>;

  // How many loaders may run, by the memory of the device.
  static int QUEUE_COUNT();

  LoadQueue(std::function<engine::Routine(std::string)> load, StartFunction start)
      : LoadAssetBundle(std::move(load)), start_(std::move(start)) {}
  // The waiter's count rises by one for each name, whether or not it could be loaded.
  void Add(const std::set<std::string>& names, const Waiter& waiter);
  void Clear();

 private:
  struct Loader {
    engine::RoutineHandle Coro;
    bool busy = false;  // set before the routine starts: it may end inside of its start
  };
  void CheckLoad();
  void OnLoadFinish(const std::string& name);
  engine::Routine DoLoad(size_t index, int round);

  std::function<engine::Routine(std::string)> LoadAssetBundle;
  StartFunction start_;
  std::map<std::string, std::vector<Waiter>> nameCounterMap;
  std::deque<std::string> waiteQueue;
  std::vector<Loader> loaderList;
  int round_ = 0;  // routines of before a Clear end quietly
};

}  // namespace LuaSystem
