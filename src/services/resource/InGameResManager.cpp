#include "resource/InGameResManager.h"

#include <algorithm>

#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "resource/ResourceManager.h"

using namespace engine;
using LuaSystem::ResourceManager;

constexpr char kPrefabs[] = "res/prefab", kMaterials[] = "res/mat", kTextures[] = "res/pic";

std::map<std::string, Ref<Object>> InGameResManager::preLoadCache;

ResAssetBundleInfo InGameResManager::GetAssetBundleInfo(const std::string& root, const std::string& path) {
  size_t slash = path.rfind('/');
  std::string folder = slash == path.npos ? "" : path.substr(0, slash);
  std::replace(folder.begin(), folder.end(), '/', '_');
  std::string name = slash == path.npos ? path : path.substr(slash + 1);
  return {StringUtils::ToLower(folder.empty() ? root + ".ab" : root + "/" + folder + ".ab"), name};
}

Object* InGameResManager::LoadAsset(const std::string& root, const std::string& path, const TypeInfo& kind) {
  auto [bundleName, name] = GetAssetBundleInfo(root, path);
  Bundle* bundle = ResourceManager::GetAssetBundle(bundleName);
  if (!bundle) return console::Error("缺少ab :" + bundleName), nullptr;
  return !name.empty() && bundle->Has(name, kind) ? bundle->Load(name, kind) : nullptr;
}

Object* InGameResManager::Preloaded(const std::string& path) {
  auto found = preLoadCache.find(path);
  return found == preLoadCache.end() ? nullptr : found->second.Get();
}

template <class T>
T* InGameResManager::Cached(const std::string& root, const std::string& path) {
  if (Object* kept = Preloaded(path)) return dynamic_cast<T*>(kept);
  return dynamic_cast<T*>(LoadAsset(root, path, TypeOf<T>()));
}

SceneObject* InGameResManager::LoadPrefab(const std::string& path) { return Cached<SceneObject>(kPrefabs, path); }
Material* InGameResManager::LoadMaterial(const std::string& path) { return Cached<Material>(kMaterials, path); }
Texture* InGameResManager::LoadTexture(const std::string& path) { return Cached<Texture>(kTextures, path); }
SceneObject* InGameResManager::LoadPYPrefab(const std::string& path) { return Cached<SceneObject>("artdynamic", path); }
SceneObject* InGameResManager::LoadUIPrefab(const std::string& path) {
  std::string full = path.find('/') == path.npos ? path + "/" + path : path;
  return dynamic_cast<SceneObject*>(LoadAsset("ui", full, TypeOf<SceneObject>()));
}

Routine InGameResManager::LoadOrNone(std::string bundle, std::string name, std::function<void(Object*)> func) {
  auto isAnswered = std::make_shared<bool>(false);
  ResourceManager::LoadedAsset take = [isAnswered, func](Object* asset) {
    *isAnswered = true;
    if (func) func(asset);
  };
  Routine loading = ResourceManager::LoadAssetBundle(bundle, name, take);
  co_yield std::move(loading);
  if (!*isAnswered && func) func(nullptr);
}
static void LoadLater(const char* root, const std::string& path, std::function<void(Object*)> func) {
  auto info = InGameResManager::GetAssetBundleInfo(root, path);
  ResourceManager::StartCoroutine(InGameResManager::LoadOrNone(info.AssetBundleName, info.ResName, std::move(func)));
}
void InGameResManager::LoadPrefab(const std::string& path, std::function<void(Object*)> func) {
  LoadLater(kPrefabs, path, std::move(func));
}
void InGameResManager::LoadMaterial(const std::string& path, std::function<void(Object*)> func) {
  LoadLater(kMaterials, path, std::move(func));
}

std::shared_ptr<PreLoadingProgress> InGameResManager::PreLoading(const Paths& prefabs, const Paths& materials) {
  auto progress = std::make_shared<PreLoadingProgress>(static_cast<int>(prefabs.size() + materials.size()));
  auto load = [&](const char* root, const Paths& paths) {
    for (const std::string& path : paths) {
      if (Preloaded(path)) {
        progress->Complete(1);
        continue;
      }
      LoadLater(root, path, [progress, path](Object* asset) {
        if (asset) preLoadCache[path] = asset;
        progress->Complete(1);
      });
    }
  };
  load(kPrefabs, prefabs);
  load(kMaterials, materials);
  return progress;
}

static void DescribeInGameResManager() {
  using R = InGameResManager;
  using Later = void (*)(const std::string&, std::function<void(Object*)>);
  Describe<PreLoadingProgress>("PreLoadingProgress")
      .Constructor<int>()
      .Field("AllCount", &PreLoadingProgress::AllCount)
      .Field("CompleteCount", &PreLoadingProgress::CompleteCount)
      .Property("Progress", &PreLoadingProgress::Progress)
      .Property("IsDone", &PreLoadingProgress::IsDone)
      .Operation("Complete", &PreLoadingProgress::Complete);
  Describe<R>("InGameResManager")
      .Static("LoadPrefab", static_cast<SceneObject* (*)(const std::string&)>(&R::LoadPrefab))
      .Static("LoadPrefab", static_cast<Later>(&R::LoadPrefab))
      .Static("LoadMaterial", static_cast<Material* (*)(const std::string&)>(&R::LoadMaterial))
      .Static("LoadMaterial", static_cast<Later>(&R::LoadMaterial))
      .Static("LoadTexture", &R::LoadTexture)
      .Static("LoadPYPrefab", &R::LoadPYPrefab)
      .Static("LoadUIPrefab", &R::LoadUIPrefab)
      .Static("PreLoading", &R::PreLoading)
      .Static("Clear", &R::Clear);
}
static const engine::Description kInGameResManagerTypes(&DescribeInGameResManager);
