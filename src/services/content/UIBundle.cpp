#include "content/UIBundle.h"

#include "core/Log.h"

using namespace engine;

namespace resource {

GameObjectCache* UIBundle::_cache = nullptr;

void UIBundle::ParseDepends() {
  auto add = [&](const char* key, const std::string& folder, std::vector<std::string>& names) {
    names = StringUtils::ParseStringArr(StringDictUtils::GetString(_deps, key), ',');
    for (const std::string& name : names) AddDependItem(name, folder + name + ".ab");
  };
  add("atlas", "atlas/", _dep_atlas);
  add("texs", "icons/", _dep_texs);
}

Object* UIBundle::OnBuild() {
  struct Building {
    explicit Building(const std::string& config) { CurrentBundleConfig = config; }
    ~Building() { CurrentBundleConfig.clear(); }
  } building(Config());
  SceneObject* built = BuildByName("main");
  if (built) built->name = Config();
  return built;
}

SceneObject* UIBundle::BuildByName(const std::string& name) {
  SceneObject* built = GetFromCache(Config(), name);
  if (!built) {
    auto* prefab = dynamic_cast<SceneObject*>(_item ? _item->LoadObj(name) : nullptr);
    if (!prefab) return Log::LogError("BuildByName, cant load! config:{0}, name:{1}", Config(), name), nullptr;
    built = Instantiate(*prefab);
    KeepFor(*built);
  }
  built->name = name;
  return built;
}

SceneObject* UIBundle::GetFromCache(const std::string& config, const std::string& name) {
  return _cache ? _cache->Get(GetCacheKey(config, name)) : nullptr;
}
void UIBundle::AddToCache(const std::string& config, const std::string& name, SceneObject* go) {
  if (!_cache) _cache = new GameObjectCache("UIBundle", 20, 1, true, true);
  std::string key = GetCacheKey(config, name);
  if (go) go->name = key;
  _cache->Add(key, go);
}

}  // namespace resource
