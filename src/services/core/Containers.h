// Small containers with one policy each.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <queue>
#include <string>
#include <utility>
#include <vector>

#include "engine/Event.h"
#include "engine/Types.h"

// Keeps the `max_count` most recently used entries.
template <class K, class V>
class CachedDictionary {
 public:
  explicit CachedDictionary(int max_count) : _max_count(max_count) {}

  engine::Event<const V&> OnRemoveEvent;

  int MaxCount() const { return _max_count; }
  int Count() const { return static_cast<int>(_list.size()); }
  // A key that exists already keeps its value and its place.
  void Add(const K& key, V value) {
    if (ContainsKey(key)) return;
    _dict.emplace(key, std::move(value));
    _list.insert(_list.begin(), key);
    if (Count() > _max_count) Remove(K(_list.back()));
  }
  V* TryGetValue(const K& key) {
    auto found = _dict.find(key);
    if (found == _dict.end()) return nullptr;
    Use(key);
    return &found->second;
  }
  V Get(const K& key) {
    V* value = TryGetValue(key);
    return value ? *value : V{};
  }
  void Use(const K& key) {
    auto found = std::find(_list.begin(), _list.end(), key);
    if (found != _list.end()) std::rotate(_list.begin(), found, found + 1);
  }
  bool ContainsKey(const K& key) const { return _dict.contains(key); }
  void Remove(const K& key) {
    auto found = _dict.find(key);
    if (found == _dict.end()) return;
    V value = std::move(found->second);
    _dict.erase(found);
    std::erase(_list, key);
    OnRemoveEvent.Raise(value);
  }
  void Clear() {
    auto values = std::exchange(_dict, {});
    _list.clear();
    for (auto& [key, value] : values) OnRemoveEvent.Raise(value);
  }
  const std::vector<K>& GetAllKeys() const { return _list; }
  std::vector<V> GetAllValues() const {
    std::vector<V> values;
    for (auto& [key, value] : _dict) values.push_back(value);
    return values;
  }

 private:
  std::vector<K> _list;  // most recently used first
  std::map<K, V> _dict;
  int _max_count;
};

// Remembers shared values without keeping them alive.
template <class K, class V>
class WeakDictionary {
 public:
  void Add(const K& key, const std::shared_ptr<V>& value) {
    if (++_dirty_count > 100) FreeUnused();
    _dict[key] = value;
  }
  void Remove(const K& key) { _dict.erase(key); }
  std::shared_ptr<V> Get(const K& key) const {
    auto found = _dict.find(key);
    return found == _dict.end() ? nullptr : found->second.lock();
  }
  std::vector<std::pair<K, std::shared_ptr<V>>> GetAll() const {
    std::vector<std::pair<K, std::shared_ptr<V>>> all;
    for (auto& [key, value] : _dict)
      if (auto alive = value.lock()) all.emplace_back(key, std::move(alive));
    return all;
  }
  std::vector<std::shared_ptr<V>> GetAllValues() const {
    std::vector<std::shared_ptr<V>> values;
    for (auto& [key, value] : GetAll()) values.push_back(value);
    return values;
  }
  void FreeUnused() {
    _dirty_count = 0;
    std::erase_if(_dict, [](const auto& entry) { return entry.second.expired(); });
  }

 private:
  std::map<K, std::weak_ptr<V>> _dict;
  int _dirty_count = 0;
};

// Keeps the most recently used values. Older ones are still found as long as anybody else holds them.
template <class K, class V>
class ManagedCache {
 public:
  explicit ManagedCache(int max_count) : _cache(max_count) {}
  void Add(const K& key, const std::shared_ptr<V>& value) {
    _cache.Add(key, value);
    _weak.Add(key, value);
  }
  std::shared_ptr<V> Get(const K& key) {
    if (auto* held = _cache.TryGetValue(key)) return *held;
    auto value = _weak.Get(key);
    if (value) _cache.Add(key, value);
    return value;
  }
  void Remove(const K& key) {
    _cache.Remove(key);
    _weak.Remove(key);
  }
  std::vector<std::shared_ptr<V>> GetAllValues() const { return _weak.GetAllValues(); }
  void Clear() {
    _cache.Clear();
    _weak.FreeUnused();
  }

 private:
  CachedDictionary<K, std::shared_ptr<V>> _cache;
  WeakDictionary<K, V> _weak;
};

// Keeps only its newest entries.
template <class T>
class MaxSizeList {
 public:
  explicit MaxSizeList(int max_count) : _max_count(max_count) {}
  int MaxCount() const { return _max_count; }
  void SetMaxCount(int max_count) {
    _max_count = max_count;
    DropOldest();
  }
  int TotalCount() const { return _total_count; }
  int CurCount() const { return static_cast<int>(_list.size()); }
  std::vector<T>& List() { return _list; }
  void Add(T value) {
    _list.push_back(std::move(value));
    ++_total_count;
    DropOldest();
  }
  void Clear() { _list.clear(); }

 private:
  void DropOldest() {
    if (CurCount() > _max_count) _list.erase(_list.begin(), _list.end() - _max_count);
  }
  int _total_count = 0;
  int _max_count;
  std::vector<T> _list;  // oldest first
};

// A list that may change while its snapshot is being walked. A new snapshot is made only after a change.
template <class T>
class ArrayListT {
 public:
  using Snapshot = std::shared_ptr<const std::vector<T>>;
  Snapshot Array() {
    if (!_array) _array = std::make_shared<const std::vector<T>>(_list);
    return _array;
  }
  std::vector<T>& List() { return _array = nullptr, _list; }
  bool IsChanged() const { return !_array; }
  void Add(T item) { List().push_back(std::move(item)); }
  void Insert(int index, T item) { List().insert(_list.begin() + index, std::move(item)); }
  void RemoveAt(int index) { List().erase(_list.begin() + index); }
  void Clear() { List().clear(); }
  bool Remove(const T& value) {
    int index = IndexOf(value);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  const T* Find(const std::function<bool(const T&)>& match) const {
    auto found = std::find_if(_list.begin(), _list.end(), match);
    return found == _list.end() ? nullptr : &*found;
  }
  int IndexOf(const T& value) const {
    auto found = std::find(_list.begin(), _list.end(), value);
    return found == _list.end() ? -1 : static_cast<int>(found - _list.begin());
  }
  const T& operator[](int index) const { return _list.at(static_cast<size_t>(index)); }
  int Count() const { return static_cast<int>(_list.size()); }
  bool Contains(const T& value) const { return IndexOf(value) >= 0; }

 private:
  std::vector<T> _list;
  Snapshot _array;
};

namespace AsynClient {

// A queue that hands things from one thread to another.
template <class T>
class SafeQueue {
 public:
  void Enqueue(T item) {
    std::lock_guard guard(lock);
    queue.push(std::move(item));
  }
  std::optional<T> Dequeue() {
    std::lock_guard guard(lock);
    if (queue.empty()) return {};
    T item = std::move(queue.front());
    queue.pop();
    return item;
  }
  std::optional<T> Peek() {
    std::lock_guard guard(lock);
    return queue.empty() ? std::nullopt : std::optional<T>(queue.front());
  }
  void Clear() {
    std::lock_guard guard(lock);
    queue = {};
  }

 private:
  std::mutex lock;
  std::queue<T> queue;
};

}  // namespace AsynClient

void ReportMissingKey(const std::string& key, const char* type);
void ReportKnownKey(const std::string& key, const char* type, const std::string& value);

// A map that writes an error line where others would throw.
template <class K, class V>
class SafeDictionary {
 public:
  V Get(const K& key) const {
    if (auto found = _dict.find(key); found != _dict.end()) return found->second;
    ReportMissingKey(engine::Value(key).ToText(), engine::ValueTraits<V>::Name());
    return V{};
  }
  void Set(const K& key, V value) { _dict[key] = std::move(value); }
  bool TryGetValue(const K& key, V& v) const {
    auto found = _dict.find(key);
    v = found == _dict.end() ? V{} : found->second;
    return found != _dict.end();
  }
  bool HasKey(const K& key) const { return _dict.contains(key); }
  void Clear() { _dict.clear(); }
  // Converts key and value. A key that exists already keeps its value.
  void Add(const engine::Value& tkey, const engine::Value& value) {
    K key = tkey.To<K>();
    if (HasKey(key))
      ReportKnownKey(tkey.ToText(), engine::ValueTraits<V>::Name(), value.ToText());
    else
      _dict.emplace(std::move(key), value.To<V>());
  }

 private:
  std::map<K, V> _dict;
};

// Flags of a fixed number of slots, and the search for a free run of them.
class FlagArray {
 public:
  explicit FlagArray(int count) : _arr(static_cast<size_t>(count), false) {}
  const std::vector<bool>& GetBuff() const { return _arr; }
  void Set(int start, int count, bool value) { std::fill_n(_arr.begin() + start, count, value); }
  // The first index of the first run of `count` clear flags; -1 when there is none.
  int Find(int count) const {
    int length = static_cast<int>(_arr.size());
    for (int start = 0; start + count <= length;) {
      int end = start;
      while (end < start + count && !_arr[static_cast<size_t>(end)]) ++end;
      if (end == start + count) return start;
      start = end + 1;  // go on behind the flag that is set
    }
    return -1;
  }

 private:
  std::vector<bool> _arr;
};

// Raises events when the value changes, and when it becomes the default.
template <class T>
class ValueChangeAction {
 public:
  static ValueChangeAction SetDefault(T v) {
    ValueChangeAction tracker;
    tracker.defaultValue = tracker.curValue = tracker.prevValue = v;
    return tracker;
  }
  T defaultValue{}, curValue{}, prevValue{};
  engine::Event<> OnReachDefault, OnLeaveDefault;

  void SetAction(std::function<void()> reachAction, std::function<void()> leaveAction) {
    OnReachDefault.Clear();
    OnLeaveDefault.Clear();
    if (reachAction) OnReachDefault.Add(std::move(reachAction));
    if (leaveAction) OnLeaveDefault.Add(std::move(leaveAction));
  }
  void SetValue(T v) {
    prevValue = std::exchange(curValue, v);
    if (curValue == prevValue) return;
    (curValue == defaultValue ? OnReachDefault : OnLeaveDefault).Raise();
  }
};
