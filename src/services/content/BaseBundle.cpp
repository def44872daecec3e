/*
 * Takes a bundle from its list of files to a built object. Collect requests the files, either at
 * once or through a task that goes on adding them. IsDone has to be polled, as it is what moves
 * the state from Loading through Loaded to Done. Build refuses to work before that, or when an
 * item has an error. Progress, errors and reports are all drawn from _items.
 */
#include "content/BaseBundle.h"

#include "content/DownloadHelper.h"
#include "content/DownloadManager.h"
#include "core/CameraUtils.h"
#include "core/Log.h"

using namespace engine;

namespace resource {

void BaseBundle::Collect() {
  // False means that further items become known only over time, so a task collects them.
  if (CollectAllItems()) return;
  _collect_sub_items_task = Task::Create();
  _collect_sub_items_task->Start(CollectSubItems());
}
void BaseBundle::StopSubItems() {
  if (_collect_sub_items_task) _collect_sub_items_task->Stop();
}

std::shared_ptr<DownloadItem> BaseBundle::AddDownload(const std::string& name) {
  auto item = DownloadManager::GetDownload(name, _is_fastest);
  // A name without a download is not listed, so IsDone does not wait for it.
  if (item) _items.push_back(item);
  return item;
}

bool BaseBundle::IsDone() {
  if (_is_done == Loading) {
    // While the task runs the list can still grow, and finished items would not mean that all is
    // loaded.
    if (_collect_sub_items_task && _collect_sub_items_task->IsRunning()) return false;
    _collect_sub_items_task = nullptr;
    if (DownloadHelper::IsAllDone(_items)) _is_done = Loaded;
  }
  if (_is_done == Loaded) {
    // Set before the call, so that OnLoadDone can itself use IsDone or Build without being called
    // again.
    _is_done = Done;
    OnLoadDone();
  }
  return _is_done == Done;
}

Object* BaseBundle::Build() {
  if (!IsDone()) return Log::LogError("Build, not done! config:{0}", _config), nullptr;
  // Done only means that loading has ended; an item may still have failed.
  if (auto item = ErrorItem())
    return Log::LogError("Build, has error! config:{0}, err:{1}, {2}", _config, item->ToString(), item->Error()),
           nullptr;
  Object* built = OnBuild();
  if (!built) Log::LogError("Build, call OnBuild failed! config:{0}, this:{1}", _config, ToString());
  return built;
}

void BaseBundle::InitGO(SceneObject* go, bool disable_cameras) const {
  if (!go || !NeedInitGo) return;
  go->name = _config;
  if (disable_cameras) CameraUtils::DisableCamera(*go);
}

namespace {
struct BundleHolder : Component {
  std::shared_ptr<BaseBundle> bundle;
};
const Description kHolderTypes([] {
  // A described field, so that copies of the object hold the bundle too.
  Describe<BundleHolder>("resource.BundleHolder", "Component").ReadOnly("bundle", &BundleHolder::bundle);
});
}  // namespace
// The bundle must already be owned by a shared_ptr, or shared_from_this throws. An object holds
// one bundle this way: a second call replaces the first.
void BaseBundle::KeepFor(SceneObject& go) { go.GetOrAddComponent<BundleHolder>().bundle = shared_from_this(); }

std::shared_ptr<DownloadItem> BaseBundle::ErrorItem() const { return DownloadHelper::GetErrorItem(_items); }
float BaseBundle::GetLoaded() const { return DownloadHelper::GetLoaded(_items); }
float BaseBundle::GetTotal() const { return DownloadHelper::GetTotal(_items); }
void BaseBundle::CollectResUse(ResUseInfo& info) const {
  for (const auto& item : _items) item->CollectResUse(info);
}

std::string BaseBundle::ToString() const {
  return Format("{0}, config:{1}, is_fastest:{2}", Kind(), _config, _is_fastest);
}
void BaseBundle::Dump() const {
  std::string text = ToString() + "\n";
  for (const auto& item : _items) text += Format("  {0}\n", item->ToString());
  Log::LogInfo(text);
}
std::string BaseBundle::GetWhyNotDone() const {
  std::string text = Format("config:{0}, _is_done:{1}, _is_fastest:{2}, _split_done:{3}", _config, int{_is_done},
                            _is_fastest, _split_done);
  if (const auto& task = _collect_sub_items_task)
    text += Format(", sub_task:{0}, is_run:{1}", task->ToString(), task->IsRunning());
  text += Format(", items-count:{0}", static_cast<int>(_items.size()));
  for (const auto& item : _items) text += Format(", item:({0})", item->ToString());
  return text;
}

}  // namespace resource
