/*
 * Shares the slots of Lightmap::all among entries that come and go. Create reserves a run of
 * neighbouring slots, SetData and SetVisible fill them through Apply, and SetLightmapProps moves
 * an object's indexes to that run. Create must come first: without it these three only log an
 * error. The list of created entries holds plain pointers, so an entry must stay where it is until
 * Destroy.
 */
#include "content/LightmapEntry.h"

#include <algorithm>
#include <array>

#include "core/Log.h"
#include "engine/Types.h"

using namespace engine;

namespace resource {

static std::array<bool, LightmapEntry::kSlots> taken;
static std::vector<LightmapEntry*> created_list;  // in the order of their creation

void LightmapEntry::Create(bool raise_error) {
  if (IsCreated()) return;
  // Takes the first gap that is long enough: with slots 0, 1 and 3 taken, two maps start at 4.
  auto run = std::search_n(taken.begin(), taken.end(), data_arr.size(), false);
  if (run == taken.end()) {
    if (!raise_error) return;
    Log::LogError("LightmapEntry.Create failed! this:{0}", ToString());
    return Dump();
  }
  std::fill_n(run, data_arr.size(), true);
  data_start = static_cast<int>(run - taken.begin());
  created_list.push_back(this);
}

void LightmapEntry::Destroy() {
  if (!IsCreated()) return;
  std::fill_n(taken.begin() + data_start, data_arr.size(), false);
  data_start = -1;
  // Must precede Apply, which would otherwise copy this entry to the start -1.
  std::erase(created_list, this);
  if (std::exchange(is_visible, false)) Apply();
}

void LightmapEntry::SetData(int i, Lightmap data) {
  if (!IsCreated()) return Log::LogError("LightmapEntry.SetData, 当前无效");
  // An index out of range throws. Data set while the entry is hidden is kept until SetVisible
  // shows it.
  data_arr.at(static_cast<size_t>(i)) = std::move(data);
  if (is_visible) Apply();
}

void LightmapEntry::SetData(int i, const LightmapDataBehaviour& data) { SetData(i, {data.far, data.near}); }

void LightmapEntry::SetVisible(bool visible) {
  if (!IsCreated()) return Log::LogError("LightmapEntry.Apply, 当前无效");
  if (std::exchange(is_visible, visible) != visible) Apply();
}

void LightmapEntry::Apply() {
  auto& all = Lightmap::all;
  all.clear();
  for (const LightmapEntry* entry : created_list) {
    if (!entry->is_visible) continue;
    auto start = static_cast<size_t>(entry->data_start), end = start + entry->data_arr.size();
    // Slots below a visible entry that nobody shows stay as empty maps, so positions still match
    // the renderers' indexes.
    if (all.size() < end) all.resize(end);
    std::copy(entry->data_arr.begin(), entry->data_arr.end(), all.begin() + entry->data_start);
  }
}

void LightmapEntry::SetLightmapProps(SceneObject& object) const {
  if (!IsCreated()) return Log::LogError("LightmapEntry.SetLightmapProps, 当前无效");
  // Index 1 with start 4 becomes 5. The start is added on each call, so a second call for the same
  // object would shift it again.
  for (MeshRenderer* renderer : object.GetComponentsInChildren<MeshRenderer>(true))
    if (renderer->lightmapIndex != Lightmap::kNone) renderer->lightmapIndex += data_start;
}

std::string LightmapEntry::ToString() const {
  return Format("  name:{0}, data_start:{1}, data_count:{2}, is_created:{3}, is_visible:{4}", name, data_start,
                data_arr.size(), IsCreated(), is_visible);
}

void LightmapEntry::Dump() {
  std::string text = "LightmapEntry.Dump\n";
  for (const LightmapEntry* entry : created_list) text += "  " + entry->ToString() + "\n";
  Log::LogInfo(text);
}

void LightmapDataBehaviour::Awake() {
  // If no run is free, the next two calls only log, and the indexes stay as they are.
  entry_.Create(true);
  entry_.SetData(0, *this);
  entry_.SetLightmapProps(Owner());
}

static const Description kLightmapTypes([] {
  Describe<LightmapDataBehaviour>("LightmapDataBehaviour", "Component")
      .Field("far", &LightmapDataBehaviour::far)
      .Field("near", &LightmapDataBehaviour::near);
});

}  // namespace resource
