/*
 * Hands out bundles by kind and name, so that repeated requests share one object while it is
 * cached. Each ordinary kind has a cache whose limit comes from a table; scenes have a smaller
 * one, which tries not to lose a scene on show. A request looks in the cache first and makes a new
 * bundle when none is found or the known one has failed. All caches hang on one pointer that Init
 * sets, and requests made before that throw. The last part describes the types to the scripts.
 */
#include "content/BundleManager.h"

#include "content/AnimatBundle.h"
#include "content/AssetBundles.h"
#include "content/PrefabBundle.h"
#include "content/SceneBundle.h"
#include "content/UIBundle.h"
#include "core/Log.h"
#include "core/QualityUtils.h"
#include "engine/Device.h"
#include "engine/RoutineValues.h"
#include "platform/MySystemInfo.h"

using engine::Describe;

namespace resource {

namespace {

struct KindRow {
  const char* name;
  // Init picks one of the two: for UIBundle 30 normally, 15 when memory is low. The choice stands
  // until Init runs again.
  int count, countInLowMemory;
  BundleManager::Bundle (*make)(const std::string& config, bool is_fastest);
};
template <class T>
BundleManager::Bundle Make(const std::string& config, bool is_fastest) {
  return BaseBundle::Make<T>(config, is_fastest);
}
constexpr KindRow kKinds[] = {
    {AnimatBundle::kKind, 20, 10, &Make<AnimatBundle>},     {PrefabBundle::kKind, 20, 10, &Make<PrefabBundle>},
    {AnimClipBundle::kKind, 30, 20, &Make<AnimClipBundle>}, {AudioBundle::kKind, 20, 10, &Make<AudioBundle>},
    {SingleBundle::kKind, 15, 10, &Make<SingleBundle>},     {UIBundle::kKind, 30, 15, &Make<UIBundle>}};

struct Cache {
  // Refers into kKinds, which lasts as long as the program, so it stays valid when the vector
  // moves its elements.
  const KindRow& kind;
  ManagedCache<std::string, BaseBundle> bundles;
};
struct Caches {
  std::vector<Cache> kinds;
  CachedDictionary<std::string, std::shared_ptr<SceneBundle>> scene_bundles{2};
};
Caches* caches = nullptr;  // kept until the process ends

Caches& Get() {
  if (!caches) throw std::logic_error("BundleManager.Init has not been called");
  return *caches;
}

}  // namespace

void BundleManager::Init() {
  if (caches) caches->scene_bundles.Clear();
  // The new caches are in place before the old ones are destroyed, so whatever runs during the
  // deletion finds the new ones through Get. Bundles that callers still hold outlive the exchange.
  delete std::exchange(caches, new Caches);
  bool isLow = QualityUtils::IsLowMem();
  for (const KindRow& kind : kKinds)
    caches->kinds.push_back({kind, ManagedCache<std::string, BaseBundle>(isLow ? kind.countInLowMemory : kind.count)});
  caches->scene_bundles.OnRemoveEvent.Add([](const std::shared_ptr<SceneBundle>& scene) { scene->Destroy(); });
}

BundleManager::Bundle BundleManager::GetBundle(const std::string& config, bool is_fastest, const std::string& kind) {
  if (kind == SceneBundle::kKind) return GetSceneBundle(config);
  for (Cache& cache : Get().kinds) {
    if (cache.kind.name != kind) continue;
    Bundle bundle = cache.bundles.Get(config);
    // By the rule of the base class, a bundle that is still loading has not failed, so it is
    // shared too. A failed one is replaced here, but whoever holds it keeps the failed object.
    if (bundle && !bundle->HasFailed()) return bundle;
    cache.bundles.Remove(config);
    cache.bundles.Add(config, bundle = cache.kind.make(config, is_fastest));
    return bundle;
  }
  throw std::invalid_argument("no bundles of the kind " + kind);
}

std::shared_ptr<SceneBundle> BundleManager::GetSceneBundle(const std::string& scene_name) {
  const std::string name = StringUtils::ToLower(scene_name);  // as all files of scenes have it
  auto& scenes = Get().scene_bundles;
  if (auto known = scenes.Get(name)) {
    // A scene on show is returned even if it failed, since the handler from Init destroys scenes
    // that are removed.
    if (known->Visible() || !known->HasFailed()) return known;
    scenes.Remove(name);
  }
  // Marks shown scenes as used last, so that the new one pushes out a hidden one first. With A
  // shown and B hidden but requested later, A would be the one to go; after this loop it is B.
  for (const auto& scene : scenes.GetAllValues())
    if (scene->Visible()) scenes.Use(scene->Config());
  auto scene = BaseBundle::Make<SceneBundle>(name, false);
  scenes.Add(name, scene);
  return scene;
}

void BundleManager::ClearCache(bool clearScene) {
  for (Cache& cache : Get().kinds) cache.bundles.Clear();
  if (clearScene) ClearHiddenSceneBundles();
}
void BundleManager::ClearHiddenSceneBundles() {
  auto& scenes = Get().scene_bundles;
  for (const auto& scene : scenes.GetAllValues())
    if (!scene->Visible()) scenes.Remove(scene->Config());
}

void BundleManager::CollectResUse(ResUseMap& map) {
  // Unlike the requests, this may run before Init and then reports nothing.
  if (!caches) return;
  for (const Cache& cache : caches->kinds) {
    ResUseInfo& info = map.GetOrCreate(Format("BundleManager.cache({0})", cache.kind.name));
    for (const Bundle& bundle : cache.bundles.GetAllValues()) bundle->CollectResUse(info);
  }
  for (const auto& scene : caches->scene_bundles.GetAllValues())
    scene->CollectResUse(map.GetOrCreate(Format("BundleManager.scene({0})", scene->Config())));
}

// What each hidden scene takes.
static engine::Routine TestSceneBundles() {
  auto measure = [] { return std::pair(MySystemInfo::ScriptMemory(), engine::Device::ProgramMemory().used); };
  co_yield Task::Call(MySystemInfo::UnloadAndGC());
  auto [gc, heap] = measure();
  std::string text = Format("_TestSceneBundleMemory, init, gc:{0:N0}, heap:{1:N0}\n", gc, heap);
  auto names = Get().scene_bundles.GetAllKeys();
  for (const std::string& name : names) {
    // Looked up anew on each turn: during the pauses Init may have replaced the caches, and the
    // scene may have been dropped or shown.
    auto& scenes = Get().scene_bundles;
    auto scene = scenes.Get(name);
    if (!scene || scene->Visible()) continue;
    scenes.Remove(name);
    // Otherwise the routine's own pointer would keep the bundle alive while the memory is
    // measured.
    scene = nullptr;
    co_yield Task::Call(MySystemInfo::UnloadAndGC());
    auto [gcNow, heapNow] = measure();
    // Differences are against the start, not the previous scene: from 500, falls to 450 and then
    // 420 are written as -50 and -80.
    text += Format("  remove scene:{0}, gc:{1:N0}({2:N0}), heap:{3:N0}({4:N0})\n", name, gcNow,
                   static_cast<int64_t>(gcNow - gc), heapNow, static_cast<int64_t>(heapNow - heap));
  }
  Log::LogInfo(text);
}
void BundleManager::TestSceneBundleMemory() { Task::Run(TestSceneBundles()); }

// ---- for the scripts of the workshop ----

template <class T>
static engine::Value ValueOf(const std::shared_ptr<T>& bundle) {
  // The static type T decides how the script sees the bundle, hence the separate path for scenes
  // below.
  return engine::ValueTraits<std::shared_ptr<T>>::To(bundle);
}

static const engine::Description kBundleTypes([] {
  Describe<BaseBundle>("resource.BaseBundle")
      .Property("Config", &BaseBundle::Config)
      .Operation("IsDone", &BaseBundle::IsDone)
      .Operation("HasError", &BaseBundle::HasError)
      .Operation("Build", &BaseBundle::Build)
      .Operation("GetWhyNotDone", &BaseBundle::GetWhyNotDone);
  Describe<SceneBundle>("resource.SceneBundle", "resource.BaseBundle")
      .Property("Visible", &SceneBundle::Visible, &SceneBundle::SetVisible);
  Describe<BundleManager>("resource.BundleManager")
      .Static("Init", &BundleManager::Init)
      .Static(
          "GetBundle",
          +[](const std::string& config, bool is_fastest, const std::string& kind) {
            // Scenes have more operations than other bundles.
            if (kind == SceneBundle::kKind) return ValueOf(BundleManager::GetSceneBundle(config));
            return ValueOf(BundleManager::GetBundle(config, is_fastest, kind));
          })
      .Static("ClearCache", &BundleManager::ClearCache);
  Describe<FileManager>("resource.FileManager").Static("LoadFilelist", &FileManager::LoadFilelist);
});

}  // namespace resource
