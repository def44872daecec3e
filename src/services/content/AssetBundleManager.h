// The bundles that were loaded for the files of a list, and what was taken out of them. A bundle's objects outlive its
// file, and two users of one file share it.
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

// References from here are what keeps the objects, once the file is closed.
class AssetBundleInfo {
 public:
  AssetBundleInfo(std::string name, engine::Bundle* ab) : _name(std::move(name)), _ab(ab) {}

  bool HasAB() const { return _ab != nullptr; }
  bool HasObj() const { return _main_obj || !_obj_arr.empty() || !_obj_dict.empty(); }

  // The asset "main", or the only one.
  engine::Object* MainObj();
  engine::Object* LoadedMainObj() const { return _main_obj; }
  const std::vector<engine::Ref<engine::Object>>& AllObjs();
  engine::Object* LoadObj(const std::string& name);
  void AddObj(const std::string& name, engine::Object* object);
  // Takes at least one frame. None when nothing can be loaded.
  std::shared_ptr<AssetLoad> LoadAsync(const std::string& name, const engine::TypeInfo* type);

  void UnloadAB(bool unload_all);
  void UnloadObjs();
  void CollectResUse(ResUseInfo& info) const;

 private:
  bool AssertHasAB() const;
  std::string AssetName(const std::string& name) const;

  std::string _name;
  engine::Ref<engine::Bundle> _ab;
  engine::Ref<engine::Object> _main_obj;
  std::vector<engine::Ref<engine::Object>> _obj_arr;
  std::map<std::string, engine::Ref<engine::Object>> _obj_dict;  // also names that were looked for in vain
};

// By relative path. Whoever takes a bundle gets a token; only the newest one can unload it.
struct AssetBundleManager {
  using Bundle = std::shared_ptr<AssetBundleInfo>;

  // None, and token 0, when it is not there.
  static Bundle Reuse(const std::string& name, int& token);
  // Throws for a name that is there already.
  static Bundle Add(const std::string& name, engine::Bundle* ab, int& token);
  // From any thread; carried out by Update. Without `unload_all` the loaded objects stay.
  static void Unload(const std::string& name, int token, bool unload_all);
  // Once a frame.
  static void Update();
  static void UnloadNow(const std::string& name, int token, bool unload_all);
  static void Clear();
  static std::string Dump();
};

}  // namespace resource
