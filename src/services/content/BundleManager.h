// Keeps the bundles that were used last, by kind and name. Older ones are still found while anybody holds them.
#pragma once

#include <memory>
#include <string>

#include "content/BaseBundle.h"

namespace resource {

class SceneBundle;

struct BundleManager {
  using Bundle = std::shared_ptr<BaseBundle>;

  // Call it before anything else here.
  static void Init();
  // `kind` is the name of the class. Throws for one that has no cache.
  static Bundle GetBundle(const std::string& config, bool is_fastest, const std::string& kind);
  template <class T>
  static std::shared_ptr<T> GetBundle(const std::string& config, bool is_fastest) {
    return std::dynamic_pointer_cast<T>(GetBundle(config, is_fastest, T::kKind));
  }
  // Keeps two scenes at most, and drops hidden ones before one that is shown.
  static std::shared_ptr<SceneBundle> GetSceneBundle(const std::string& scene_name);

  static void ClearCache(bool clearScene);
  static void ClearHiddenSceneBundles();
  static void CollectResUse(ResUseMap& map);
  // Drops the hidden scenes one by one and writes to the log how much memory each one gives back.
  static void TestSceneBundleMemory();
};

}  // namespace resource
