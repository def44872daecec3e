// Loads several bundles at the same time, each one only once even if many wait for it.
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
  using StartFunction = std::function<void(engine::Routine)>;

  // How many loaders may run, by the memory of the device.
  static int QUEUE_COUNT();

  LoadQueue(std::function<engine::Routine(std::string)> load, StartFunction start)
      : LoadAssetBundle(std::move(load)), start_(std::move(start)) {}
  // Adds one to the waiter's count for each name, even if it could not be loaded.
  void Add(const std::set<std::string>& names, const Waiter& waiter);
  void Clear();

 private:
  void CheckLoad();
  void OnLoadFinish(const std::string& name);
  engine::Routine DoLoad(size_t index, int round);

  std::function<engine::Routine(std::string)> LoadAssetBundle;
  StartFunction start_;
  std::map<std::string, std::vector<Waiter>> nameCounterMap;
  std::deque<std::string> waiteQueue;
  std::vector<bool> loaderList;  // which of the loaders are busy
  int round_ = 0;                // changed by Clear; routines of an earlier round end without an effect
};

}  // namespace LuaSystem
