/*
 * Keeps unused scene objects in pools and destroys assets that any thread hands over. A pool lists
 * its objects newest first, drops the oldest when it is too full and registers itself in a list
 * that the pools share. The pools have no lock, so they must not be used from several threads at
 * once; the queue of AssetDestroyer has one.
 */
#include "content/GameObjectCache.h"

#include <mutex>

#include "core/MyExpception.h"
#include "engine/Time.h"

using namespace engine;

// Parked objects are kept out of sight, far away.
static Transform& SharedRoot() {
  static Ref<SceneObject> s_root;
  if (!s_root) {
    s_root = SceneObject::Create("Game Object Cache");
    s_root->GetTransform().SetPosition({-1000, -1000, -1000});
    Persist(*s_root);
  }
  return s_root->GetTransform();
}

GameObjectCache::GameObjectCache(const std::string& name, int max_item, int max_same, bool inactive, bool has_rt)
    : _name(name), _root(SceneObject::Create(name, &SharedRoot(), has_rt)), _max_item(max_item), _max_same(max_same) {
  _root->SetActive(!inactive);
  // One more than the limit, because Add inserts before it drops the oldest; a full pool then
  // needs no new memory for the list.
  _list.reserve(static_cast<size_t>(std::max(max_item, 0)) + 1);
  s_all_caches.push_back(this);
}

void GameObjectCache::Add(const std::string& name, SceneObject* go) {
  if (!go) return Log::LogError("Add, go invalid!, name:{0}", name);
  ++_count.add;
  if (_max_same > 0 && FindSameNum(name) >= _max_same) return DestroyGo(go, true);
  _list.insert(_list.begin(), {Key(name), go});
  go->GetTransform().SetParent(&_root->GetTransform(), false);
  // With max_item 2, adding c to b and a drops a. With 0 the new object itself goes.
  if (CurCount() <= _max_item) return;
  Item oldest = std::move(_list.back());
  _list.pop_back();
  DestroyGo(oldest.go, false);
}

SceneObject* GameObjectCache::Get(std::string_view name) {
  ++_count.get;
  auto found = std::find_if(_list.begin(), _list.end(), [&](const Item& item) { return item.name == name; });
  if (found == _list.end()) return ++_count.miss, nullptr;
  Item item = std::move(*found);
  _list.erase(found);
  return item.go;
}

int GameObjectCache::FindSameNum(std::string_view name) const {
  return static_cast<int>(
      std::count_if(_list.begin(), _list.end(), [&](const Item& item) { return item.name == name; }));
}

void GameObjectCache::DestroyGo(SceneObject* go, bool now) {
  if (!go) return;
  Guarded([&] { OnDestroyEvent.Raise(go); });
  if (now)
    DestroyNow(go);
  else
    engine::Destroy(go);
}

void GameObjectCache::ClearCache() {
  // Empties the list first, so that a handler of OnDestroyEvent may use the pool without
  // disturbing this loop.
  for (const Item& item : std::exchange(_list, {})) DestroyGo(item.go, false);
}
void GameObjectCache::Destroy() {
  // A second call, such as the destructor's after an explicit one, ends here.
  if (std::erase(s_all_caches, this) == 0) return;
  ClearCache();
  engine::Destroy(_root);
}

void GameObjectCache::ResetAllCounter() {
  for (GameObjectCache* cache : s_all_caches) cache->ResetCounter();
}
void GameObjectCache::ClearAllCaches() {
  for (GameObjectCache* cache : s_all_caches) cache->ClearCache();
}

void GameObjectCache::AddCacheMiss(const std::string& name) {
  _logs.Add(Format("time:{0:f3}, type:{1}, name:{2}", Time::RealtimeSinceStartup(), _name, name));
}

// ---- assets ----

static std::mutex lock;
static std::vector<Ref<Object>> waiting;

void AssetDestroyer::Destroy(Ref<Object> object) {
  std::lock_guard guard(lock);
  waiting.push_back(std::move(object));
}

void AssetDestroyer::Update() {
  std::vector<Ref<Object>> taken;
  {
    std::lock_guard guard(lock);
    // Objects are destroyed outside the lock: if that hands over another object, Destroy would
    // otherwise lock the mutex a second time on the same thread.
    taken.swap(waiting);
  }
  for (const Ref<Object>& object : taken) DestroyNow(object);
}
