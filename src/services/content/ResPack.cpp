/*
 * Gathers loads under their names and reports when all of them have ended. ResPack sorts names
 * into templates and single files, and its owner polls IsDone until CheckDone finds both lists
 * finished and calls OnLoaded. SceneResPack only waits for its scene bundle; whatever else the
 * scene needs is loaded and counted by the owner through `wanted`.
 */
#include "content/ResPack.h"

#include "content/AssetBundles.h"
#include "content/DownloadHelper.h"
#include "content/DownloadManager.h"
#include "core/Log.h"

using namespace resource;

// Templates and single files share this one list, so a name is taken once whichever method adds
// it.
bool ResPack::AddName(const std::string& name) {
  if (std::find(_names.begin(), _names.end(), name) != _names.end()) return false;
  _names.push_back(name);
  return true;
}

void ResPack::AddItems(const std::vector<std::string>& names) {
  for (const std::string& name : names)
    if (name.starts_with("go_"))
      AddPrefab(name);
    else
      AddSingle(name);
}
void ResPack::AddPrefab(const std::string& name) {
  if (AddName(name)) _prefab_bundles.push_back(BaseBundle::Make<PrefabBundle>(name, _is_fastest));
}
void ResPack::AddSingle(const std::string& name) {
  if (!AddName(name)) return;
  // Without a download the name stays in GetNames, but there is nothing to wait for and GetItem
  // does not find it.
  if (auto item = DownloadManager::GetDownload(name, _is_fastest)) _items.push_back(std::move(item));
}
void ResPack::AddAudio(int sound_id) { AddSingle(AudioBundle::GetResName(sound_id)); }

std::shared_ptr<DownloadItem> ResPack::GetItem(const std::string& name) const {
  return DownloadHelper::FindItem(_items, name);
}

// Poll through IsDone, which stops coming here after the first success; every direct call that
// finds all loads ended runs OnLoaded again. Names added after that success are not waited for.
bool ResPack::CheckDone() {
  if (!DownloadHelper::IsAllDone(_items) || !DownloadHelper::IsAllDone(_prefab_bundles)) return false;
  _is_done = true;  // even if something it has loaded turns out to be damaged
  OnLoaded();
  return true;
}

void ResPack::CollectResUse(ResUseInfo& info) const {
  for (const auto& item : _items) item->CollectResUse(info);
  for (const auto& bundle : _prefab_bundles) bundle->CollectResUse(info);
}

// ---- a scene ----

engine::Routine SceneResPack::LoadAll() {
  _load_state = Loading;
  // The owner may count arrivals only after this reset. `scene_bundle` must be set by now, as it
  // is used without a check.
  wanted.loaded = 0;
  _res_total = static_cast<int>(wanted.anim_res_ids.size() + wanted.prefab_infos.size() + wanted.ac_list.size() +
                                wanted.au_list.size());
  while (!wanted.scene_bundle->IsDone()) co_yield nullptr;
  _load_state = Done;
}

float SceneResPack::GetLoaded() const { return wanted.scene_bundle->GetLoaded() + static_cast<float>(wanted.loaded); }
// With 40 objects in the scene and 10 other resources the total is 50. Before the scene's
// description is read it is 110, as the bundle reports 100 until then.
float SceneResPack::GetTotal() const { return wanted.scene_bundle->GetTotal() + static_cast<float>(_res_total); }

void SceneResPack::CollectResUse(ResUseInfo& info) const {
  for (const auto& bundle : wanted.loaded_bundles) bundle->CollectResUse(info);
  wanted.scene_bundle->CollectResUse(info);
}

void SceneResPack::TraceEnd() const { Log::LogInfo(_sb); }
