// Keeps unused scene objects by name, so that they can be used again instead of being built anew.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Containers.h"
#include "core/Log.h"
#include "engine/Recycling.h"
#include "engine/SceneObject.h"

class GameObjectCache {
 public:
  // `max_same` limits objects of one name; 0: no limit. An inactive pool disables its objects. A pool with a rectangle
  // keeps the layout of interface objects.
  GameObjectCache(const std::string& name, int max_item, int max_same, bool inactive, bool has_rt);
  GameObjectCache(const GameObjectCache&) = delete;
  ~GameObjectCache() { Destroy(); }

  // Raised for every object that the pool is about to destroy.
  engine::Event<engine::SceneObject*> OnDestroyEvent;

  void Add(const std::string& name, engine::SceneObject* go);
  // The object of this name that was added last. It stays below the pool's object, and inactive, until the caller moves
  // it.
  engine::SceneObject* Get(std::string_view name);
  int FindSameNum(std::string_view name) const;
  bool HasCache(std::string_view name) const { return FindSameNum(name) > 0; }
  void ClearCache();
  // Ends the pool.
  void Destroy();
  void DestroyGo(engine::SceneObject* go, bool now);

  const std::string& Name() const { return _name; }
  int MaxItem() const { return _max_item; }
  int MaxSame() const { return _max_same; }
  int CurCount() const { return static_cast<int>(_list.size()); }
  int MissCount() const { return _count.miss; }
  int GetCount() const { return _count.get; }
  int AddCount() const { return _count.add; }
  void ResetCounter() { _count = {}; }

  static const std::vector<GameObjectCache*>& GetAllCaches() { return s_all_caches; }
  static void ResetAllCounter();
  static void ClearAllCaches();

  static inline bool EnableTrace = false;
  template <class... Args>
  static void Trace(std::string_view fmt, const Args&... args) {
    if (EnableTrace) Log::LogInfo(fmt, args...);
  }
  void AddCacheMiss(const std::string& name);
  static const std::vector<std::string>& Logs() { return _logs.List(); }
  static void ClearLogs() { _logs.Clear(); }

 private:
  // Races use pools all the time, so their keys must not allocate.
  using Key = std::basic_string<char, std::char_traits<char>, engine::Recycler<char>>;
  struct Item {
    Key name;
    engine::Ref<engine::SceneObject> go;
  };
  struct Counter {
    int miss = 0, get = 0, add = 0;
  };
  static inline std::vector<GameObjectCache*> s_all_caches;
  static inline MaxSizeList<std::string> _logs{256};

  std::string _name;
  engine::Ref<engine::SceneObject> _root;
  std::vector<Item> _list;  // the newest first
  int _max_item, _max_same;
  Counter _count;
};

// Destroys assets on the main thread. Any thread may move a reference here; only the main thread may copy one.
struct AssetDestroyer {
  static void Destroy(engine::Ref<engine::Object> object);
  // Once a frame.
  static void Update();
};
