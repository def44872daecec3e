/*
 * Turns bundle names into loaded bundles and hands their assets to callbacks, with the shared data
 * in one State. Init reads the manifest, which gives the known names, hashes and dependencies. A
 * load then resolves its name, collects what is not loaded yet with AnalyzePreLoad, and waits in
 * DoLoad for the queue, which is given DoLoadAssetBundle. A failed load only leaves no entry in
 * m_LoadedAssetBundles, so the routines that give out assets look there again after waiting. Init
 * should finish before short names are used, because without a manifest they cannot be matched to
 * a folder.
 */
#include "resource/ResourceManager.h"

#include "core/Immortal.h"
#include "core/JsonHelper.h"
#include "core/MyExpception.h"
#include "core/StringUtils.h"
#include "engine/BundleFetch.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/RoutineValues.h"
#include "engine/SceneLoading.h"
#include "engine/Types.h"
#include "resource/LoadQueue.h"
#include "resource/PatchedCopies.h"
#include "scripting/LuaManager.h"

using namespace engine;

namespace LuaSystem {

constexpr char kManifest[] = "StreamingAssets";

struct ResourceManager::State {
  struct LoadSpritRequest {
    std::string subName;
    Function luaFunc;
    std::function<void(Sprite*)> sharpFunc;
  };
  Names m_AllManifest;  // kept by Clear
  bool hasManifest = false;
  std::map<std::string, Names> m_Dependencies;
  std::map<std::string, AssetBundleInfo> m_LoadedAssetBundles;
  // Keyed by atlas path. An entry also means that a LoadSprite routine for it is under way, so
  // only the request that creates the entry starts one.
  std::map<std::string, std::vector<LoadSpritRequest>> m_LoadSpriteRequests;
  // Survives Clear, so that the next manifest can show which bundles have changed.
  std::map<std::string, std::string> m_AssetBundleHash128;
  std::map<std::string, uint32_t> m_AssetbundleCrc;
  LoadQueue m_LoadQueue{&DoLoadAssetBundle, &StartCoroutine};
};

ResourceManager::State& ResourceManager::Get() {
  static auto* state = new State;
  return *state;
}

bool AsyncOperationYield::KeepWaiting() {
  if (!asyncOperation) return false;
  // Reported before the test, so that the callback also sees the finished state.
  if (onProgress) onProgress(asyncOperation->progress, asyncOperation->isDone);
  return !asyncOperation->isDone;
}

RoutineHandle ResourceManager::StartCoroutine(Routine routine) {
  return Immortal::Add<LoadBehaviour>().StartRoutine(std::move(routine));
}

// ---- manifest ----

void ResourceManager::Initialize(std::function<void()> onReady) { StartCoroutine(Init(std::move(onReady))); }

Routine ResourceManager::Init(std::function<void()> onReady) {
  co_yield LoadManifest();
  // Without a manifest `onReady` is not called and IsInitialized stays as it was.
  if (!Get().hasManifest) co_return;
  IsInitialized = true;
  if (onReady) onReady();
}

static std::map<std::string, uint32_t> ReadChecksums() {
  std::map<std::string, uint32_t> checksums;
  ResourceManager::ReadString("assetbundle_crc.txt", [&](const std::string& text) {
    if (text.empty()) return;
    auto members = JsonHelper::StringToJson(text).ToMap();
    // Read as 64 bits, because a checksum such as 3000000000 is above the largest signed 32-bit
    // number, 2147483647. A std::exception thrown here over a patched text makes
    // PatchedCopies::Read refuse that copy and take the built-in one.
    for (auto& [name, value] : members->entries) checksums[name.ToText()] = static_cast<uint32_t>(value.To<int64_t>());
  });
  return checksums;
}

Routine ResourceManager::LoadManifest() {
  State& state = Get();
  state.hasManifest = false;
  state.m_AssetbundleCrc = ReadChecksums();
  std::string problem;
  // A patched copy may open as a bundle and still hold no manifest. Fetch does not notice that, so
  // it is refused here and the loop runs once more with the packaged file. With no patched copy
  // left, Refuse gives false and the loop ends.
  do {
    std::shared_ptr<BundleFetch> fetch;
    co_yield PatchedCopies::Fetch(kManifest, "", 0, &fetch);
    auto* manifest = fetch->bundle ? fetch->bundle->TryLoad<BundleManifest>("AssetBundleManifest") : nullptr;
    problem = manifest ? "" : "no manifest can be read from " + GetAssetBundleUrl(kManifest) + ": " + fetch->error;
    if (manifest) TakeManifest(*manifest);
    // This also destroys the manifest object, so TakeManifest must have copied all it needs by
    // now.
    if (fetch->bundle) fetch->bundle->Unload(true);
  } while (!state.hasManifest && PatchedCopies::Refuse(kManifest, problem));
  if (!state.hasManifest) console::Error(problem);
}

void ResourceManager::TakeManifest(BundleManifest& manifest) {
  State& state = Get();
  state.hasManifest = true;
  state.m_AllManifest = manifest.GetAllAssetBundles();
  state.m_Dependencies.clear();
  for (const std::string& name : state.m_AllManifest) {
    if (name.starts_with("lua/")) LuaManager::AddLuaAssertBundleName(name);
    state.m_Dependencies[name] = manifest.GetAllDependencies(name);
    std::string hash = manifest.GetAssetBundleHash(name);
    // A new name or an unchanged hash needs nothing more. If the hash went from "a1" to "b2" while
    // the bundle was loaded, the bundle is released and its entry erased, so that the next load
    // fetches the new content. Unload(false) leaves the assets already taken from it alive.
    auto [known, added] = state.m_AssetBundleHash128.try_emplace(name, hash);
    if (added || known->second == hash) continue;
    known->second = hash;
    auto loaded = state.m_LoadedAssetBundles.find(name);
    if (loaded == state.m_LoadedAssetBundles.end()) continue;
    if (loaded->second.m_AssetBundle) loaded->second.m_AssetBundle->Unload(false);
    state.m_LoadedAssetBundles.erase(loaded);
  }
}

static std::string FullName(const std::string& name) {
  // "Icon" becomes "icon.ab", and "UI/Icon.AB" becomes "ui/icon.ab".
  std::string lower = StringUtils::ToLower(name);
  return lower.ends_with(".ab") ? lower : lower + ".ab";
}
// Compares only the part after the last slash. Without a slash rfind gives npos, and npos + 1
// wraps to 0, so the whole name is compared. If two folders hold the same file name, the first in
// the manifest wins. The pointer leads into the manifest and lasts only until that changes.
static const std::string* FindIn(const ResourceManager::Names& manifest, const std::string& full) {
  for (const std::string& known : manifest)
    if (std::string_view(known).substr(known.rfind('/') + 1) == full) return &known;
  return nullptr;
}

std::optional<std::string> ResourceManager::GetRealAssetPath(const std::string& name) {
  if (name == kManifest) return name;
  std::string full = FullName(name);
  const Names& manifest = Get().m_AllManifest;
  // Names with a folder are not looked up, nor are others while the list is empty; a wrong one
  // shows only when its load fails.
  if (full.find('/') != full.npos || manifest.empty()) return full;
  if (const std::string* found = FindIn(manifest, full)) return *found;
  console::Warning("GetRealAssetPath Error:>>" + full);
  return {};
}

bool ResourceManager::Exists(const std::string& name) {
  std::string full = FullName(name);
  const Names& manifest = Get().m_AllManifest;
  // Unlike GetRealAssetPath this does look up names with a folder, and it gives false while the
  // list is empty.
  return std::find(manifest.begin(), manifest.end(), full) != manifest.end() || FindIn(manifest, full);
}

void ResourceManager::Clear(bool unloadAll) {
  State& state = Get();
  state.m_LoadQueue.Clear();
  IsInitialized = false;
  // Without `unloadAll` the dependencies stay too, since the remaining bundles still need them for
  // their checks and for unloading.
  if (unloadAll) {
    for (auto& [name, info] : state.m_LoadedAssetBundles)
      if (info.m_AssetBundle) info.m_AssetBundle->Unload(true);
    state.m_LoadedAssetBundles.clear();
    state.m_Dependencies.clear();
  }
  // The entries must go together with the routines. If one stayed after its routine was stopped,
  // later requests for that atlas would join it, start nothing and wait for ever.
  state.m_LoadSpriteRequests.clear();
  Immortal::Add<LoadBehaviour>().StopAllRoutines();
  state.hasManifest = false;
}

// ---- bundles ----

std::string ResourceManager::GetAssetBundleUrl(const std::string& name) { return PatchedCopies::Url(name); }

Bundle* ResourceManager::GetAssetBundle(const std::string& name) {
  auto found = Get().m_LoadedAssetBundles.find(name);
  return found == Get().m_LoadedAssetBundles.end() ? nullptr : found->second.m_AssetBundle.Get();
}

// Null also when a listed dependency is not loaded, even though the bundle itself is. The pointer
// leads into the map and is valid until the entry is erased, so look it up again after a yield.
ResourceManager::AssetBundleInfo* ResourceManager::GetLoadedAssetBundle(const std::string& name) {
  State& state = Get();
  auto found = state.m_LoadedAssetBundles.find(name);
  if (found == state.m_LoadedAssetBundles.end()) return nullptr;
  if (auto needed = state.m_Dependencies.find(name); needed != state.m_Dependencies.end())
    for (const std::string& dependency : needed->second)
      if (!state.m_LoadedAssetBundles.contains(dependency)) {
        console::Info("ab :" + name + "缺少依赖 : " + dependency);
        return nullptr;
      }
  return &found->second;
}

void ResourceManager::AnalyzePreLoad(const std::string& name, std::set<std::string>& needed) {
  State& state = Get();
  // The failed insert stops the recursion when two bundles need each other. A loaded bundle ends
  // it too, so gaps among its dependencies are not found here; Require and LoadAssetBundles go
  // through those themselves.
  if (state.m_LoadedAssetBundles.contains(name) || !needed.insert(name).second) return;
  if (auto found = state.m_Dependencies.find(name); found != state.m_Dependencies.end())
    for (const std::string& dependency : found->second)
      if (!dependency.empty()) AnalyzePreLoad(dependency, needed);
}

Routine ResourceManager::DoLoad(std::set<std::string> names, Progress progress) {
  // Reports done even though there is nothing to load, so that whoever waits for the callback can
  // go on.
  if (names.empty()) {
    if (progress) progress(1, true);
    co_return;
  }
  auto waiter = std::make_shared<CountYield>();
  waiter->OnProgress = std::move(progress);
  waiter->AllWaiteCount = static_cast<int>(names.size());
  Get().m_LoadQueue.Add(names, waiter);
  co_yield waiter;
}

Routine ResourceManager::DoLoadAssetBundle(std::string name) {
  State& state = Get();
  // It may have been loaded since its name was put in the queue.
  if (state.m_LoadedAssetBundles.contains(name)) co_return;
  std::string hash = state.m_AssetBundleHash128[name];
  auto crc = state.m_AssetbundleCrc.find(name);
  std::shared_ptr<BundleFetch> fetch;
  co_yield PatchedCopies::Fetch(name, hash, crc == state.m_AssetbundleCrc.end() ? 0 : crc->second, &fetch);
  if (fetch->bundle)
    state.m_LoadedAssetBundles[name] = {fetch->bundle, 0};
  else
    console::Error(" OnLoadAssetBundle assetObj == null abName = " + name + " (" + fetch->error + ")");
}

Routine ResourceManager::LoadAssetBundle(std::string name, Progress progress) {
  auto real = GetRealAssetPath(name);
  if (!real) co_return;
  if (Get().m_LoadedAssetBundles.contains(*real)) {
    if (progress) progress(1, true);
    co_return;
  }
  std::set<std::string> needed;
  AnalyzePreLoad(*real, needed);
  co_yield DoLoad(std::move(needed), std::move(progress));
}

void ResourceManager::LoadAssetBundles(const Names& names, Progress progress) {
  // One set for all names, so that a shared dependency is asked for once and a single progress
  // covers the lot.
  std::set<std::string> needed;
  for (const std::string& name : names)
    if (auto real = GetRealAssetPath(name); real && !real->empty() && !GetLoadedAssetBundle(*real)) {
      // The bundle is known, but another one that it needs is missing.
      if (Get().m_LoadedAssetBundles.contains(*real))
        for (const std::string& dependency : Get().m_Dependencies[*real]) AnalyzePreLoad(dependency, needed);
      AnalyzePreLoad(*real, needed);
    }
  if (!needed.empty())
    StartCoroutine(DoLoad(std::move(needed), std::move(progress)));
  else if (progress)
    progress(1, true);
}

Routine ResourceManager::PreLoadAllAssertBundle(Progress progress) {
  if (!Get().hasManifest) co_yield Init();
  std::set<std::string> needed;
  for (const std::string& name : Get().m_AllManifest)
    if (name.find("lua/") == name.npos) AnalyzePreLoad(name, needed);
  co_yield DoLoad(std::move(needed), std::move(progress));
}

void ResourceManager::PreLoadAllByLua(Function func) {
  StartCoroutine(PreLoadAllAssertBundle([func](float fraction, bool done) {
    if (func) func(fraction, done);
  }));
}

void ResourceManager::UnloadAssetBundleInternal(const std::string& name, bool thorough) {
  AssetBundleInfo* info = GetLoadedAssetBundle(name);
  // Counts of 0 and 1 both lead to unloading, since they drop to -1 and 0; a count of 2 drops to 1
  // and the bundle stays. A bundle with a missing dependency is not found by GetLoadedAssetBundle
  // and stays as well.
  if (!info || --info->m_ReferencedCount > 0) return;
  if (info->m_AssetBundle) info->m_AssetBundle->Unload(thorough);
  Get().m_LoadedAssetBundles.erase(name);
  console::Info(name + " has been unloaded successfully");
}

// Those that another loaded bundle needs stay: pages share their letters and karts.
void ResourceManager::UnloadDependencies(const std::string& name, bool thorough) {
  State& state = Get();
  auto isNeeded = [&](const std::string& dependency) {
    return std::ranges::any_of(state.m_LoadedAssetBundles, [&](const auto& loaded) {
      auto found = state.m_Dependencies.find(loaded.first);
      return found != state.m_Dependencies.end() && std::ranges::count(found->second, dependency) > 0;
    });
  };
  for (const std::string& dependency : state.m_Dependencies[name])
    if (!isNeeded(dependency)) UnloadAssetBundleInternal(dependency, thorough);
}

void ResourceManager::UnloadAssetBundle(const std::string& name, bool thorough) {
  auto real = GetRealAssetPath(name);
  if (!real) return;
  auto report = [&](const char* when) {
    console::Info(std::to_string(Get().m_LoadedAssetBundles.size()) + " assetbundle(s) in memory " + when +
                  " unloading " + *real);
  };
  report("before");
  // The bundle goes first. While it is loaded, it counts as needing its dependencies, so none
  // would be released; and with one of them gone, GetLoadedAssetBundle would no longer find the
  // bundle itself. If it stays because of its count, its dependencies stay for the same reason.
  UnloadAssetBundleInternal(*real, thorough);
  UnloadDependencies(*real, thorough);
  report("after");
}

// ---- assets ----

// Loads a bundle and all that it needs. Check afterwards whether it is loaded.
Routine ResourceManager::Require(std::string name) {
  if (GetLoadedAssetBundle(name)) co_return;
  std::set<std::string> needed;
  // The dependencies are added by hand because AnalyzePreLoad stops at a loaded bundle: if
  // "shop.ab" is loaded but its "font.ab" is not, only this loop finds "font.ab".
  for (const std::string& dependency : Get().m_Dependencies[name]) AnalyzePreLoad(dependency, needed);
  AnalyzePreLoad(name, needed);
  co_yield DoLoad(std::move(needed), {});
}

void ResourceManager::LoadPrefab(const std::string& bundle, const std::string& asset, LoadedAsset func) {
  StartCoroutine(LoadAssetBundle(bundle, asset, std::move(func)));
}

Routine ResourceManager::LoadAssetBundle(std::string bundle, std::string asset, LoadedAsset func) {
  auto real = GetRealAssetPath(bundle);
  if (!real) co_return;
  co_yield Require(*real);
  AssetBundleInfo* info = GetLoadedAssetBundle(*real);
  if (!info || asset.empty()) co_return;
  // Taken before the yield, because an unload in the meantime may erase the entry that `info`
  // points to.
  Ref<Bundle> loaded = info->m_AssetBundle;
  co_yield nullptr;  // so that callbacks never run inside the call
  // An asset missing from a loaded bundle is answered with null, while a missing bundle gets no
  // answer.
  if (func && loaded) func(loaded->Has(asset, TypeOf<Object>()) ? loaded->Load(asset, TypeOf<Object>()) : nullptr);
}

void ResourceManager::LoadCommonSprite(const std::string& atlas, const std::string& sprite,
                                       std::function<void(Sprite*)> sharpFunc, Function luaFunc) {
  if (atlas.empty() || sprite.empty()) {
    if (sharpFunc) sharpFunc(nullptr);
    if (luaFunc) luaFunc();
    return;
  }
  auto real = GetRealAssetPath(atlas);
  if (!real) return console::Error("miss atlas name = " + atlas);
  auto [requests, first] = Get().m_LoadSpriteRequests.try_emplace(*real);
  requests->second.push_back({sprite, std::move(luaFunc), std::move(sharpFunc)});
  if (first) StartCoroutine(LoadSprite(*real));
}

// One routine for each atlas: requests that arrive while it loads are answered together.
Routine ResourceManager::LoadSprite(std::string atlas) {
  // Must give the same key that LoadCommonSprite used, or the requests would not be found.
  atlas = GetRealAssetPath(atlas).value_or(atlas);
  co_yield Require(atlas);
  co_yield nullptr;
  auto found = Get().m_LoadSpriteRequests.find(atlas);
  if (found == Get().m_LoadSpriteRequests.end()) co_return;
  // Moved out before the callbacks run. One of them may ask for the same atlas again, and that
  // request must make a new entry and start its own routine.
  auto requests = std::move(found->second);
  Get().m_LoadSpriteRequests.erase(found);  // also after a failure, so that a later request tries again
  AssetBundleInfo* info = GetLoadedAssetBundle(atlas);
  if (!info) co_return;
  Ref<Bundle> loaded = info->m_AssetBundle;
  for (auto& request : requests) {
    Ref<Sprite> sprite = loaded ? loaded->TryLoad<Sprite>(request.subName) : nullptr;
    if (request.sharpFunc) Guarded([&] { request.sharpFunc(sprite); });
    if (request.luaFunc) Guarded([&] { request.luaFunc(sprite); });
  }
}

void ResourceManager::LoadAllSprite(const std::string& atlas, LoadedSprites func) {
  StartCoroutine(LoadSprite(atlas, std::move(func)));
}

Routine ResourceManager::LoadSprite(std::string atlas, LoadedSprites func) {
  auto real = GetRealAssetPath(atlas);
  if (!real) co_return;
  co_yield Require(*real);
  co_yield nullptr;
  if (AssetBundleInfo* info = GetLoadedAssetBundle(*real); info && func) func(info->m_AssetBundle->LoadAll<Sprite>());
}

Sprite* ResourceManager::LoadMulitSpriteSync(const std::string& atlas, const std::string& sprite) {
  auto real = GetRealAssetPath(atlas);
  AssetBundleInfo* info = real ? GetLoadedAssetBundle(*real) : nullptr;
  return info ? info->m_AssetBundle->TryLoad<Sprite>(sprite) : nullptr;
}

// ---- texts ----

bool ResourceManager::ReadString(const std::string& path, const std::function<void(const std::string&)>& take) {
  // Built-in texts are named without their ending: "assetbundle_crc.txt" is "assetbundle_crc"
  // there. A name without a dot, or with one only at its start, is kept whole.
  size_t dot = path.rfind('.');
  return PatchedCopies::Read(path, dot == path.npos || dot == 0 ? path : path.substr(0, dot), take);
}

std::optional<std::string> ResourceManager::ReadString(const std::string& path) {
  std::string text;
  return ReadString(path, [&](const std::string& found) { text = found; }) ? std::optional(text) : std::nullopt;
}

std::optional<Bytes> ResourceManager::ReadBytes(const std::string& path) {
  auto text = ReadString(path);
  if (!text) return {};
  return Bytes(text->begin(), text->end());
}

// Gives scripts their names for the manager's functions. Overloaded ones need the cast to pick one
// address.
static void DescribeResourceManager() {
  using R = ResourceManager;
  Describe<R>("LuaSystem.ResourceManager")
      .StaticProperty(
          "IsInitialized", +[] { return R::IsInitialized; })
      .Static("Initialize", &R::Initialize)
      .Static("Init", &R::Init)
      .Static("PreLoadAllAssertBundle", &R::PreLoadAllAssertBundle)
      .Static("PreLoadAllByLua", &R::PreLoadAllByLua)
      .Static("LoadAssetBundle", static_cast<Routine (*)(std::string, R::Progress)>(&R::LoadAssetBundle))
      .Static("LoadAssetBundle",
              static_cast<Routine (*)(std::string, std::string, R::LoadedAsset)>(&R::LoadAssetBundle))
      .Static("LoadAssetBundles", &R::LoadAssetBundles)
      .Static("GetAssetBundle", &R::GetAssetBundle)
      .Static("UnloadAssetBundle", &R::UnloadAssetBundle)
      .Static("Clear", &R::Clear)
      .Static("ReadString", static_cast<std::optional<std::string> (*)(const std::string&)>(&R::ReadString))
      // Returned as text, which may hold any bytes in scripts.
      .Static("ReadBytes", static_cast<std::optional<std::string> (*)(const std::string&)>(&R::ReadString))
      .Static("StartCoroutine", &R::StartCoroutine)
      .Static("LoadPrefab", &R::LoadPrefab)
      .Static("LoadCommonSprite", &R::LoadCommonSprite)
      .Static("LoadAllSprite", &R::LoadAllSprite)
      .Static("LoadSprite", static_cast<Routine (*)(std::string, R::LoadedSprites)>(&R::LoadSprite))
      .Static("LoadSprite", static_cast<Routine (*)(std::string)>(&R::LoadSprite))
      .Static("LoadMulitSpriteSync", &R::LoadMulitSpriteSync)
      .Static("LoadSingleSpriteSync", &R::LoadSingleSpriteSync);
}
// Handed over while static objects are set up, so nothing else has to call the describer.
static const engine::Description kResourceManagerTypes(&DescribeResourceManager);

}  // namespace LuaSystem
