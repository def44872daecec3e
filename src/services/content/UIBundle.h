// Parts of the interface, by their names in the bundle. Its text "deps" lists the atlases and icons that they show.
#pragma once

#include <string>
#include <vector>

#include "content/GameObjectCache.h"
#include "content/PrefabBundle.h"

namespace resource {

class UIBundle : public PrefabBundle {
 public:
  static constexpr char kKind[] = "UIBundle";
  static constexpr std::string_view CACHE_KEY_PREFIX = "ui_cache_";
  // The bundle whose parts are being built; empty at other times.
  static inline std::string CurrentBundleConfig;

  using PrefabBundle::PrefabBundle;
  const char* Kind() const override { return kKind; }

  engine::SceneObject* BuildByName(const std::string& name);

  // ---- parts of closed panels, kept for reuse ----
  static engine::SceneObject* GetFromCache(const std::string& config, const std::string& name);
  static void AddToCache(const std::string& config, const std::string& name, engine::SceneObject* go);
  static std::string GetCacheKey(const std::string& config, const std::string& name) {
    return std::string(CACHE_KEY_PREFIX) + config + "/" + name;
  }
  static bool IsCacheKey(std::string_view key) { return key.starts_with(CACHE_KEY_PREFIX); }

  static void Unload(engine::Object* object) { engine::Destroy(object); }
  // "ui_shop" was made by "shop"; empty for other names.
  static std::string GetItemCreator(const engine::SceneObject& go) {
    return go.name.starts_with("ui_") ? go.name.substr(3) : "";
  }

 protected:
  void ParseDepends() override;
  engine::Object* OnBuild() override;

 private:
  static GameObjectCache* _cache;  // made on first use
  std::vector<std::string> _dep_atlas, _dep_texs;
};

}  // namespace resource
