// Bundles loaded for files of the list, and the objects taken out of them. The objects outlive the bundle's file, and
// all users of one file share them.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "content/ResUseMap.h"
#include "engine/AsyncOperation.h"
#include "engine/Bundle.h"

namespace resource {

struct AssetLoad : engine::AsyncOperation {
  engine::Ref<engine::Object> asset;  // none: there is no such asset
};

// Its references keep the loaded objects alive after the file was closed.
class AssetBundleInfo {
 public:
  AssetBundleInfo(std::string name, engine::Bundle* ab) : _name(std::move(name)), _ab(ab) {}

  bool HasAB() const { return _ab != nullptr; }
  bool HasObj() const { return _main_obj || !_obj_arr.empty() || !_obj_dict.empty(); }

  // The asset "main", or the only asset.
  engine::Object* MainObj();
  engine::Object* LoadedMainObj() const { return _main_obj; }
  const std::vector<engine::Ref<engine::Object>>& AllObjs();
  engine::Object* LoadObj(const std::string& name);
  void AddObj(const std::string& name, engine::Object* object);
  // Takes at least one frame. None when nothing can be loaded.
  std::shared_ptr<AssetLoad> LoadAsync(const std::string& name, const engine::TypeInfo* type);

  void UnloadAB(bool unload_all);
  void UnloadObjs();
  static void UnloadObj(engine::Object* object) { engine::DestroyNow(object); }
  void CollectResUse(ResUseInfo& info) const;

 private:
  bool AssertHasAB() const;
  std::string AssetName(const std::string& name) const;

  std::string _name;
  engine::Ref<engine::Bundle> _ab;
  engine::Ref<engine::Object> _main_obj;
  std::vector<engine::Ref<engine::Object>> _obj_arr;
  std::map<std::string, engine::Ref<engine::Object>> _obj_dict;  // also holds names that were not found
};

// Open bundles by relative path. Each call that gives a bundle also gives a token, and only the newest token can unload
// it.
struct AssetBundleManager {
  using Bundle = std::shared_ptr<AssetBundleInfo>;

  // Gives none and token 0 when the bundle is not loaded.
  static Bundle Reuse(const std::string& name, int& token);
  // Throws when a bundle of this name is already loaded.
  static Bundle Add(const std::string& name, engine::Bundle* ab, int& token);
  // May be called from any thread; Update does the work. Without `unload_all` the loaded objects stay.
  static void Unload(const std::string& name, int token, bool unload_all);
  // Once a frame.
  static void Update();
  static void UnloadNow(const std::string& name, int token, bool unload_all);
  static void Clear();
  static std::string Dump();
  template <class... Args>
  static void Trace(std::string_view fmt, const Args&... args) {}
};

}  // namespace resource
