// Assets of races by path: "kart/body/b01" below a root is the asset "b01" of the bundle "<root>/kart_body.ab".
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Material.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "engine/Texture.h"

struct ResAssetBundleInfo {
  std::string AssetBundleName, ResName;
  bool operator==(const ResAssetBundleInfo&) const = default;
};

// Progress of several loads together.
struct PreLoadingProgress {
  explicit PreLoadingProgress(int count) : AllCount(count) {}
  int AllCount, CompleteCount = 0;
  float Progress() const {
    return AllCount == 0 ? 1 : static_cast<float>(CompleteCount) / static_cast<float>(AllCount);
  }
  bool IsDone() const { return CompleteCount == AllCount; }
  void Complete(int count) { CompleteCount += count; }
};

class InGameResManager {
 public:
  using Paths = std::vector<std::string>;

  static ResAssetBundleInfo GetAssetBundleInfo(const std::string& root, const std::string& path);
  // Takes an asset from a bundle that must be loaded already. None, with a line in the log, when it is not.
  static engine::Object* LoadAsset(const std::string& root, const std::string& path, const engine::TypeInfo& kind);

  // Looks among the assets loaded by PreLoading first.
  static engine::SceneObject* LoadPrefab(const std::string& path);
  static void LoadPrefab(const std::string& path, std::function<void(engine::Object*)> func);
  static engine::Material* LoadMaterial(const std::string& path);
  static void LoadMaterial(const std::string& path, std::function<void(engine::Object*)> func);
  static engine::Texture* LoadTexture(const std::string& path);
  static engine::SceneObject* LoadPYPrefab(const std::string& path);
  static engine::SceneObject* LoadUIPrefab(const std::string& path);

  // Calls back in any case: with none when the asset is missing, or its whole bundle is.
  static engine::Routine LoadOrNone(std::string bundle, std::string name, std::function<void(engine::Object*)> func);

  static std::shared_ptr<PreLoadingProgress> PreLoading(const Paths& prefabs, const Paths& materials);
  static void Clear() { preLoadCache.clear(); }

 private:
  // None also when its bundle was unloaded meanwhile.
  static engine::Object* Preloaded(const std::string& path);
  template <class T>
  static T* Cached(const std::string& root, const std::string& path);
  static std::map<std::string, engine::Ref<engine::Object>> preLoadCache;
};
