// Finds, loads and unloads all bundles, and gives out their assets. A patched copy in the data folder is used before
// the packaged file. Bundle names may be given without folder and ending, and in any case: "Icon" finds "ui/icon.ab".
//
// Callbacks are never called for something that cannot be found. To avoid waiting for ever, ask GetRealAssetPath first.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/AsyncOperation.h"
#include "engine/Bundle.h"
#include "engine/Routine.h"
#include "engine/Texture.h"

namespace LuaSystem {

// Reports an operation's progress once a frame until it is done.
struct AsyncOperationYield : engine::Awaitable {
  std::shared_ptr<engine::AsyncOperation> asyncOperation;
  std::function<void(float, bool)> onProgress;
  AsyncOperationYield(std::shared_ptr<engine::AsyncOperation> operation, std::function<void(float, bool)> progress)
      : asyncOperation(std::move(operation)), onProgress(std::move(progress)) {}
  bool KeepWaiting() override;
};

class ResourceManager {
 public:
  using Progress = std::function<void(float fraction, bool done)>;
  using LoadedAsset = std::function<void(engine::Object*)>;
  using LoadedSprites = std::function<void(const std::vector<engine::Sprite*>&)>;
  using Names = std::vector<std::string>;

  // Hosts the manager's routines.
  class LoadBehaviour : public engine::Component {};
  struct AssetBundleInfo {
    engine::Ref<engine::Bundle> m_AssetBundle;
    int m_ReferencedCount = 0;
  };

  // ---- manifest ----
  static void Initialize(std::function<void()> onReady);
  // Reads the manifest and the checksums, patched ones first.
  static engine::Routine Init(std::function<void()> onReady = {});
  static inline bool IsInitialized = false;
  // Stops all loads and forgets the manifest. Loaded bundles stay unless `unloadAll`.
  static void Clear(bool unloadAll);
  // The bundle's full path. None, with a line in the log, when the manifest does not have it.
  static std::optional<std::string> GetRealAssetPath(const std::string& name);
  // Asks the same without the line in the log.
  static bool Exists(const std::string& name);

  // ---- bundles ----
  // Loads all bundles except those with scripts.
  static engine::Routine PreLoadAllAssertBundle(Progress progress);
  static void PreLoadAllByLua(engine::Function func);
  static engine::Routine LoadAssetBundle(std::string name, Progress progress);
  static void LoadAssetBundles(const Names& names, Progress progress);
  // Takes the exact name. Does not check whether the bundles that it needs are loaded.
  static engine::Bundle* GetAssetBundle(const std::string& name);
  static AssetBundleInfo* GetLoadedAssetBundle(const std::string& name);
  // `thorough` also destroys the assets that were loaded from the bundle.
  static void UnloadAssetBundle(const std::string& name, bool thorough);
  static std::string GetAssetBundleUrl(const std::string& name);

  // ---- assets ----
  static void LoadPrefab(const std::string& bundle, const std::string& asset, LoadedAsset func);
  static engine::Routine LoadAssetBundle(std::string bundle, std::string asset, LoadedAsset func);
  // Tells both functions.
  static void LoadCommonSprite(const std::string& atlas, const std::string& sprite,
                               std::function<void(engine::Sprite*)> sharpFunc, engine::Function luaFunc = {});
  static void LoadAllSprite(const std::string& atlas, LoadedSprites func);
  static engine::Routine LoadSprite(std::string atlas, LoadedSprites func);
  // Answers what LoadCommonSprite was asked for in this atlas.
  static engine::Routine LoadSprite(std::string atlas);
  // Works only for atlases that are loaded already.
  static engine::Sprite* LoadMulitSpriteSync(const std::string& atlas, const std::string& sprite);
  static engine::Sprite* LoadSingleSpriteSync(const std::string& atlas, const std::string& sprite) {
    return LoadMulitSpriteSync(atlas, sprite);
  }

  // ---- texts from the data folder, or else built-in ones ----
  static std::optional<std::string> ReadString(const std::string& path);
  static std::optional<engine::Bytes> ReadBytes(const std::string& path);
  // `take` throws when the text is damaged; then the built-in one is tried.
  static bool ReadString(const std::string& path, const std::function<void(const std::string&)>& take);

  static engine::RoutineHandle StartCoroutine(engine::Routine routine);

 private:
  struct State;
  static State& Get();
  static engine::Routine LoadManifest();
  static void TakeManifest(engine::BundleManifest& manifest);
  static engine::Routine DoLoad(std::set<std::string> names, Progress progress);
  static engine::Routine DoLoadAssetBundle(std::string name);
  static engine::Routine Require(std::string name);
  static void AnalyzePreLoad(const std::string& name, std::set<std::string>& needed);
  static void UnloadAssetBundleInternal(const std::string& name, bool thorough);
  static void UnloadDependencies(const std::string& name, bool thorough);
};

}  // namespace LuaSystem
