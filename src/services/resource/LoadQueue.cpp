#include "resource/LoadQueue.h"

#include "core/QualityUtils.h"

namespace LuaSystem {

int LoadQueue::QUEUE_COUNT() {
  static const int count = QualityUtils::TotalMemory() < 1024 ? 40 : 100;
  return count;
}

void LoadQueue::Add(const std::set<std::string>& names, const Waiter& waiter) {
  for (const std::string& name : names) {
    auto [waiters, added] = nameCounterMap.try_emplace(name);
    waiters->second.push_back(waiter);
    if (added) waiteQueue.push_back(name);
  }
  CheckLoad();
}

// Each loader takes a name as soon as it starts, which shortens the list, so about half as many start as there are
// names. They share the rest.
void LoadQueue::CheckLoad() {
  loaderList.resize(static_cast<size_t>(QUEUE_COUNT()));
  size_t started = 0;
  for (size_t i = 0; i < loaderList.size() && !waiteQueue.empty(); ++i) {
    if (loaderList[i]) continue;
    if (++started > waiteQueue.size()) break;
    loaderList[i] = true;  // first, because the loader may end at once
    start_(DoLoad(i, round_));
  }
}

engine::Routine LoadQueue::DoLoad(size_t index, int round) {
  while (round == round_ && !waiteQueue.empty()) {
    std::string name = std::move(waiteQueue.front());
    waiteQueue.pop_front();
    co_yield LoadAssetBundle(name);
    if (round == round_) OnLoadFinish(name);
  }
  if (round == round_) loaderList[index] = false;
}

void LoadQueue::OnLoadFinish(const std::string& name) {
  auto found = nameCounterMap.find(name);
  if (found == nameCounterMap.end()) return;
  auto waiters = std::move(found->second);
  nameCounterMap.erase(found);
  for (const Waiter& waiter : waiters) Guarded([&] { waiter->SetCompleteCount(waiter->CompleteCount() + 1); });
}

void LoadQueue::Clear() {
  nameCounterMap.clear();
  waiteQueue.clear();
  loaderList.clear();
  ++round_;
}

}  // namespace LuaSystem
