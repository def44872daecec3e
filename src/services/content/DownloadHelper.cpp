/*
 * Turns polling into callbacks and sums up the state of several files. The waiting functions go
 * through one polling routine, which asks again after each pause and calls back once. The list
 * functions read the items directly, so no entry may be null; note that DownloadManager returns
 * null while there is no file list.
 */
#include "content/DownloadHelper.h"

#include "content/BundleManager.h"
#include "content/PrefabBundle.h"
#include "content/ResPack.h"
#include "core/Log.h"
#include "core/Task.h"

using namespace engine;

// Both functions are taken by value, so they live in the routine after the caller has returned.
// Whatever they capture, such as the bundle waited for, is kept alive until the end.
static Routine Poll(std::function<bool()> isDone, std::function<void()> callback) {
  while (!isDone()) co_yield 100;
  callback();
}
static void WaitFor(std::function<bool()> isDone, std::function<void()> callback) {
  // If it is done already, the callback runs before this function returns, so callers must have
  // their own state ready.
  if (isDone())
    callback();
  else
    Task::Run(Poll(std::move(isDone), std::move(callback)));
}

void DownloadHelper::WaitBundle(Bundle bundle, WaitBundleCallback callback, Context context) {
  WaitFor([bundle] { return bundle->IsDone(); }, [=, callback = std::move(callback)] { callback(bundle, context); });
}
void DownloadHelper::WaitPack(std::shared_ptr<ResPack> pack, std::function<void()> callback) {
  WaitFor([pack] { return pack->IsDone(); }, std::move(callback));
}
Routine DownloadHelper::AddSingleWWWLoop(Item item, AddSingleWWWCallback callback, Context context) {
  return Poll([item] { return item->IsDone(); }, [=, callback = std::move(callback)] { callback(item, context); });
}

void DownloadHelper::DelayAddGameObject(SceneObject* parent, Bundle bundle) {
  auto add = [](const Bundle& done, Context context) {
    // The parent comes through the context and not through a capture, because it may be destroyed
    // during the wait. In that case nothing is built and nothing logged.
    auto* parent = dynamic_cast<SceneObject*>(context.Get());
    if (!parent) return;
    auto* built = dynamic_cast<SceneObject*>(done->Build());
    if (!built) return Log::LogError("DelayAddGameObjectCallback, failed:" + done->Config());
    built->GetTransform().SetParent(&parent->GetTransform(), false);
    built->SetActive(true);
  };
  WaitBundle(std::move(bundle), add, parent);
}
void DownloadHelper::DelayAddGameObject(SceneObject* parent, const std::string& res_id) {
  using namespace resource;
  DelayAddGameObject(parent, BundleManager::GetBundle<PrefabBundle>(PrefabBundle::GetResName(res_id), false));
}

bool DownloadHelper::IsAllDone(const Items& items) {
  // An empty list counts as done.
  return std::all_of(items.begin(), items.end(), [](const Item& item) { return item->IsDone(); });
}
bool DownloadHelper::IsAllDone(const std::vector<std::shared_ptr<resource::PrefabBundle>>& bundles) {
  return std::all_of(bundles.begin(), bundles.end(), [](const auto& bundle) { return bundle->IsDone(); });
}
float DownloadHelper::GetLoaded(const Items& items) {
  float sum = 0;
  for (const Item& item : items) sum += item->GetLoaded();
  return sum;
}
float DownloadHelper::GetTotal(const Items& items) {
  float sum = 0;
  for (const Item& item : items) sum += item->GetTotal();
  return sum;
}
DownloadHelper::Item DownloadHelper::GetErrorItem(const Items& items) {
  auto found = std::find_if(items.begin(), items.end(), [](const Item& item) { return item->HasError(); });
  return found == items.end() ? nullptr : *found;
}
DownloadHelper::Item DownloadHelper::FindItem(const Items& items, const std::string& name) {
  // Compares names without folders; if two items have the same one, the first in the list wins.
  auto found = std::find_if(items.begin(), items.end(), [&](const Item& item) { return item->BaseName() == name; });
  return found == items.end() ? nullptr : *found;
}

std::map<std::string, std::string> DownloadHelper::LoadAllTextAssets(engine::Bundle& bundle) {
  std::map<std::string, std::string> texts;
  // Of several assets with the same name, the last one stays.
  for (TextAsset* asset : bundle.LoadAll<TextAsset>()) texts[asset->name] = asset->text;
  return texts;
}
