/*
 * Shares one item among all who request the same file, and moves the unfinished ones on with each
 * Update. Both collections hold weak pointers, so a file that nobody holds any more stops loading.
 */
#include "content/DownloadManager.h"

#include "content/GameObjectCache.h"
#include "core/Containers.h"
#include "core/Immortal.h"

using namespace engine;

namespace resource {

static WeakDictionary<std::string, DownloadItem> items;  // by relative path
static std::vector<std::weak_ptr<DownloadItem>> loading;

std::shared_ptr<DownloadItem> DownloadManager::GetDownload(const std::string& name, bool is_fastest) {
  if (!FileManager::GetFileList()) return nullptr;
  FileInfoPtr info = FileManager::FindFileInfo(name);
  // Not remembered, so each request for an unknown name gets an item of its own.
  if (!info) return std::make_shared<DownloadItem>(name);
  auto item = items.Get(info->rel_pathname);
  // After an error the next request tries again with a new item.
  if (!item || item->HasError()) {
    item = std::make_shared<DownloadItem>(info, is_fastest);
    items.Add(info->rel_pathname, item);
    loading.push_back(item);
    Immortal::Add<DownloadManager>();
  } else if (is_fastest) {
    item->Speedup();
  }
  return item;
}

void DownloadManager::Update() {
  // The list is taken out first, because callbacks may request more files.
  for (const auto& waiting : std::exchange(loading, {})) {
    // Holds the item while its callbacks run, even if they drop the last other pointer.
    auto item = waiting.lock();
    if (!item) continue;
    item->UpdateLoading();
    if (item->IsDone())
      item->EndLoading();
    else
      loading.push_back(item);
  }
  AssetBundleManager::Update();
  AssetDestroyer::Update();
}

static const Description kDownloadManagerTypes([] {
  Describe<DownloadManager>("resource.DownloadManager", "Component")
      .Operation("CheckExtractResource", &DownloadManager::CheckExtractResource);
});

}  // namespace resource
