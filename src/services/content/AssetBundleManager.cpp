/*
 * Shares loaded bundles by name and caches the objects taken out of them. A caller tries Reuse
 * first, and if that gives none, loads the bundle and passes it to Add; both hand out a new token
 * that makes older ones void. Unload only queues a request, which Update carries out if its token
 * is still the newest. Just this queue has a lock, so everything else has to stay on one thread.
 */
#include "content/AssetBundleManager.h"

#include <mutex>
#include <stdexcept>

#include "core/Log.h"
#include "engine/Frame.h"

using namespace engine;

namespace resource {

// ---- one bundle ----

bool AssetBundleInfo::AssertHasAB() const {
  if (!_ab) Log::LogError("AssetHasAB failed!, name:{0}", _name);
  return _ab != nullptr;
}

// "main" is replaced only when the bundle has exactly one asset; otherwise the name is used as it
// is. Needs an open bundle, so callers check AssertHasAB first.
std::string AssetBundleInfo::AssetName(const std::string& name) const {
  auto names = name == "main" ? _ab->Names() : std::vector<std::string>();
  return names.size() == 1 ? names[0] : name;
}

Object* AssetBundleInfo::MainObj() {
  // A failed load is not remembered, so the next call tries again.
  if (!_main_obj && AssertHasAB()) _main_obj = _ab->TryLoad<Object>(AssetName("main"));
  return _main_obj;
}

const std::vector<Ref<Object>>& AssetBundleInfo::AllObjs() {
  if (_obj_arr.empty() && AssertHasAB())
    for (Object* object : _ab->LoadAll<Object>()) _obj_arr.push_back(object);
  return _obj_arr;
}

Object* AssetBundleInfo::LoadObj(const std::string& name) {
  if (name == "main" && _main_obj) return _main_obj;
  // Once AllObjs has filled the list, it alone answers, which also works after the file was
  // closed.
  if (!_obj_arr.empty()) {
    auto found = std::find_if(_obj_arr.begin(), _obj_arr.end(),
                              [&](const Ref<Object>& object) { return object && object->Name() == name; });
    return found == _obj_arr.end() ? nullptr : found->Get();
  }
  auto known = _obj_dict.find(name);
  if (known != _obj_dict.end()) return known->second;
  return _obj_dict[name] = AssertHasAB() ? _ab->TryLoad<Object>(AssetName(name)) : nullptr;
}

void AssetBundleInfo::AddObj(const std::string& name, Object* object) {
  // "main" may be set again, but any other name only once. A name that LoadObj has stored as not
  // found counts as taken too.
  if (name == "main")
    _main_obj = object;
  else if (!_obj_dict.emplace(name, object).second)
    throw std::invalid_argument("AddObj: " + _name + " has an object " + name);
}

std::shared_ptr<AssetLoad> AssetBundleInfo::LoadAsync(const std::string& name, const TypeInfo* type) {
  if (!AssertHasAB() || !type) {
    Log::LogError("LoadAsync failed, name:{0}, type:{1}, _name:{2}", name, type ? type->Name() : "", _name);
    return nullptr;
  }
  auto load = std::make_shared<AssetLoad>();
  // The operation holds copies instead of `this`, so it does not need this object to be alive when
  // it runs. It finishes even when there is no asset, so that nobody waits forever.
  frame::Post([load, type, ab = _ab, asset = AssetName(name)] {
    if (ab && ab->Has(asset, *type)) load->asset = ab->Load(asset, *type);
    load->Finish();
  });
  return load;
}

void AssetBundleInfo::UnloadAB(bool unload_all) {
  if (_ab) _ab->Unload(unload_all);
  _ab = nullptr;
}

void AssetBundleInfo::UnloadObjs() {
  UnloadObj(_main_obj);
  for (const Ref<Object>& object : _obj_arr) UnloadObj(object);
  for (auto& [name, object] : _obj_dict) UnloadObj(object);
  _main_obj = nullptr;
  _obj_arr.clear();
  _obj_dict.clear();
}

void AssetBundleInfo::CollectResUse(ResUseInfo& info) const {
  info.AddObj(_main_obj);
  for (const Ref<Object>& object : _obj_arr) info.AddObj(object);
  for (auto& [name, object] : _obj_dict) info.AddObj(object);
}

// ---- all of them ----

namespace {

struct Info {
  AssetBundleManager::Bundle ab;
  int token;
};
struct Request {
  std::string name;
  int token;
  bool unload_all;
};
std::map<std::string, Info> _infos;
int _next_token = 1;
std::mutex _lock;
std::vector<Request> _dead_list;

}  // namespace

AssetBundleManager::Bundle AssetBundleManager::Reuse(const std::string& name, int& token) {
  auto found = _infos.find(name);
  // Tokens start at 1, which leaves 0 free for "not loaded". If Add gave 1 and Reuse then gave 2,
  // unloading with 1 does nothing and only 2 works.
  token = found == _infos.end() ? 0 : _next_token++;
  if (token == 0) return nullptr;
  found->second.token = token;
  return found->second.ab;
}

AssetBundleManager::Bundle AssetBundleManager::Add(const std::string& name, engine::Bundle* ab, int& token) {
  if (_infos.contains(name)) throw std::invalid_argument("AssetBundleManager.Add: " + name + " is there already");
  token = _next_token++;
  return _infos[name] = {std::make_shared<AssetBundleInfo>(name, ab), token}, _infos[name].ab;
}

void AssetBundleManager::Unload(const std::string& name, int token, bool unload_all) {
  std::lock_guard guard(_lock);
  _dead_list.push_back({name, token, unload_all});
}

void AssetBundleManager::Update() {
  std::vector<Request> requests;
  {
    std::lock_guard guard(_lock);
    // The swap keeps the lock short. Requests that arrive during the unloading wait for the next
    // Update.
    requests.swap(_dead_list);
  }
  for (const Request& request : requests) UnloadNow(request.name, request.token, request.unload_all);
}

void AssetBundleManager::UnloadNow(const std::string& name, int token, bool unload_all) {
  auto found = _infos.find(name);
  if (found == _infos.end() || found->second.token != token) return;
  // This copy keeps the bundle's info alive after its entry is erased.
  Bundle ab = found->second.ab;
  // Without unload_all the entry and its token stay, so the same token can later unload the
  // objects too.
  if (unload_all) _infos.erase(found);
  ab->UnloadAB(unload_all);
  if (unload_all) ab->UnloadObjs();
}

// The entries go as well: an emptied bundle would be of no use to the next caller.
void AssetBundleManager::Clear() {
  // The map is emptied before anything is unloaded; requests still queued then find no entry and
  // do nothing.
  for (auto& [name, info] : std::exchange(_infos, {})) {
    info.ab->UnloadAB(true);
    info.ab->UnloadObjs();
  }
}

std::string AssetBundleManager::Dump() {
  std::string text = "AssetBundleManager.Dump\n";
  for (auto& [name, info] : _infos)
    if (info.ab->HasAB()) text += "  " + name + "\n";
  return text;
}

}  // namespace resource
