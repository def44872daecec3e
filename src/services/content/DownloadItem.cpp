/*
 * Loads one file in small steps, so that the game goes on meanwhile. Each UpdateLoading moves the
 * routine Load on by one step; Load in turn drives ReadFile, checks the bytes, and then either
 * opens a bundle or keeps the bytes. A failure in any of these is thrown and ends up as the item's
 * error, so an item that is done may still have failed. Afterwards the accessors convert the
 * content on demand, some of them using up the bytes.
 */
#include "content/DownloadItem.h"

#include "content/CacheManager.h"
#include "content/GameObjectCache.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "core/ZipUtils.h"
#include "engine/Time.h"
#include "net/WWWLoaderEx.h"

using namespace engine;

namespace resource {

float IProgressHelper::GetRate(const IProgress& loader) {
  // 30 of 120 bytes give 0.25; more bytes than announced are cut to 1.
  float rate = loader.GetLoaded() / loader.GetTotal();
  return rate >= 0 ? std::min(rate, 1.0f) : 0;  // without a total it may be no number
}

DownloadItem::DownloadItem(const std::string& name) : _is_done(true), _is_lost(true), _error("lost! name=" + name) {}

DownloadItem::DownloadItem(FileInfoPtr info, bool is_fastest)
    : _basename(info->basename),
      _info(std::move(info)),
      _cfg(FileManager::GetLoadConfig(*_info, is_fastest)),
      _is_fastest(is_fastest),
      _frame_create(Time::frameCount),
      _load_fn(Load()) {
  // The first step is taken here, when all members are set: earlier, those declared after _load_fn
  // would get their defaults over its results. A file that is read synchronously may be done when
  // the constructor returns.
  UpdateLoading();
}

// ---- loading ----

void DownloadItem::UpdateLoading() {
  if (_is_done) return;
  try {
    // True means there is more to do. On success Load has already called SetDone itself.
    if (_load_fn.Step()) return;
  } catch (const std::exception& error) {
    SetDone(error.what());
  }
  _load_fn = {};
}

void DownloadItem::SetDone(const std::string& error) {
  if (!error.empty()) Log::LogError("Set Done, error:{0}, rel_pathname:{1}", error, RelPathname());
  _is_done = true;
  _error = error;
  _frame_loaded = Time::frameCount;
}

Routine DownloadItem::Load() {
  if (!_cfg) throw std::runtime_error("no file list says how to load it");
  _bytes_total = _info->size;
  // This pause also lets a Speedup that comes before the next step switch the file to synchronous
  // reading.
  if (!_cfg->load_file_sync) co_yield nullptr;
  std::optional<engine::Bytes> bytes;
  for (Routine step = ReadFile(&bytes); step.Step();) co_yield nullptr;
  // Checks the bytes from every source, also those read from this machine.
  if (std::string problem = _info->FaultOf(*bytes); !problem.empty()) throw std::runtime_error(problem);
  // The real size replaces the one from the list, so progress shows 1 while a bundle is still
  // being opened.
  _bytes_loaded = _bytes_total = static_cast<int>(bytes->size());
  _has_load_file = true;
  if (_cfg->is_ab)
    for (Routine step = OpenBundle(std::move(*bytes)); step.Step();) co_yield nullptr;
  else
    _loaded_bytes = std::move(bytes);
  SetDone("");
}

namespace {
// Of a thousand files that are asked for at once, the last would be given up before their turn came.
struct Transfer {
  // Ordinary files start below 32 transfers, urgent ones below 64. With 40 under way, an urgent
  // file starts at once, an ordinary one waits until 31 are left.
  static constexpr int kMost = 32;
  static inline int underWay = 0;
  // There is always some left for files that somebody waits for.
  static bool HasRoom(bool isUrgent) { return underWay < (isUrgent ? 2 * kMost : kMost); }
  Transfer() { ++underWay; }
  Transfer(const Transfer&) = delete;
  ~Transfer() { --underWay; }
};
}  // namespace

Routine DownloadItem::ReadFile(std::optional<engine::Bytes>* bytes) {
  if (_cfg->load_file_sync) {
    *bytes = FileManager::ReadAllBytes(_cfg->url, _info->rel_pathname, true);
    if (!*bytes) throw std::runtime_error("cannot read " + _cfg->url);
    co_return;
  }
  bool isRemote = !_cfg->support_file_sync;
  if (isRemote && (*bytes = CacheManager::Read(*_info))) co_return;
  while (!Transfer::HasRoom(_is_speedup)) co_yield nullptr;
  // The place is given back when the routine's frame goes: at the end, on an error, or when the
  // item is cleared halfway.
  Transfer transfer;
  // Downloaded content is trusted, so it must come over https, from this machine or from a file.
  _tmp_loader = std::make_shared<WWWLoaderEx>(_cfg->url, _info->size, "", isRemote);
  SetPriority(*_tmp_loader);
  while (!_tmp_loader->IsDone()) {
    _bytes_loaded = static_cast<int>(_tmp_loader->GetLoaded());
    co_yield nullptr;
  }
  // Taken out of the member, so that a later Speedup no longer reaches a finished loader.
  auto loader = std::exchange(_tmp_loader, nullptr);
  if (loader->HasError()) throw std::runtime_error(loader->Error());
  *bytes = std::move(*loader->Bytes());
  // Damaged bytes are not kept; Load then finds the same fault and reports it.
  if (isRemote && _info->FaultOf(**bytes).empty()) CacheManager::Keep(*_info, **bytes);
}

Routine DownloadItem::OpenBundle(engine::Bytes bytes) {
  // A reference into _info, which must therefore stay as long as this routine runs.
  const std::string& name = _info->rel_pathname;
  if (_cfg->load_ab_async) co_yield nullptr;
  // If the same file is open already, it is shared: the bytes just read are dropped and no assets
  // are made in advance.
  _ab = AssetBundleManager::Reuse(name, _ab_token);
  if (_ab) co_return;
  std::string error;
  Bundle* made = Bundle::Open(std::move(bytes), name, error);
  if (!made) throw std::runtime_error("ab is null. " + error);
  _ab = AssetBundleManager::Add(name, made, _ab_token);

  std::vector<PreloadInfo> wanted;
  if (_cfg->preload) wanted.push_back(*_cfg->preload);
  if (auto ask = std::exchange(GetPreloadInfos, nullptr)) ask(*this, wanted);
  for (const PreloadInfo& asset : wanted) {
    // Somebody waits now, so the remaining assets are left to be made on demand.
    if (_is_speedup) break;
    std::string which = Format("name:{0}, type:{1}", asset.name, asset.type ? asset.type->Name() : "");
    auto load = _ab->LoadAsync(asset.name, asset.type);
    if (!load) throw std::runtime_error("LoadAsync failed. " + which);
    while (!load->isDone) co_yield nullptr;
    if (!load->asset) throw std::runtime_error("asset is null. " + which);
    _ab->AddObj(asset.name, load->asset);
  }
}

void DownloadItem::SetCallback(ItemLoadedCallback callback) {
  // A callback called here may throw into the caller, while EndLoading logs such errors.
  if (_is_done)
    callback(*this);
  else
    _callback.push_back(std::move(callback));
}

void DownloadItem::EndLoading() {
  // The list is taken out first, so each callback runs once, even if one of them clears the item.
  // They also run after a failed load and have to check HasError.
  for (const ItemLoadedCallback& callback : std::exchange(_callback, {})) try {
      callback(*this);
    } catch (const std::exception& error) {
      Log::LogError("_SetComplete, callback error! name:{0}, error:{1}", RelPathname(), error.what());
    }
}

void DownloadItem::Speedup() {
  // Items without a configuration, such as lost ones, have nothing to speed up. The changes below
  // affect only steps that Load has not reached yet.
  if (std::exchange(_is_speedup, true) || !_cfg) return;
  _cfg->load_file_sync = _cfg->support_file_sync;
  _cfg->load_ab_async = false;
  _cfg->preload.reset();
  if (_tmp_loader) SetPriority(*_tmp_loader);
}
void DownloadItem::SetPriority(WWWLoaderEx& loader) const { loader.SetPriority(_is_speedup ? 4 : 2); }

// ---- what it holds ----

Object* DownloadItem::MainObj() {
  Object* main = _ab ? _ab->MainObj() : nullptr;
  UnloadAssetbundle();
  return main;
}
std::vector<Ref<Object>> DownloadItem::AllObjs() {
  auto all = _ab ? _ab->AllObjs() : std::vector<Ref<Object>>();
  UnloadAssetbundle();
  return all;
}
void DownloadItem::UnloadAssetbundle() {
  if (_ab && !std::exchange(_has_unload_false, true)) AssetBundleManager::Unload(RelPathname(), _ab_token, false);
}

void DownloadItem::OptimizeMainGo(uint32_t clear_mask) {
  // The first call counts even if it finds no object, so call it after the main asset was made.
  if (std::exchange(_has_optimize_main_go, true)) return;
  auto* main = dynamic_cast<SceneObject*>(LoadedMainObj());
  if (!main) return Log::LogError("OptimizeMainGo, no main_go, name:{0}", _basename);
  main->SetActive(false);
  if (clear_mask != 0) GameObjectUtils::ClearByMask(*main, clear_mask);
}

const std::string* DownloadItem::Text() {
  if (_loaded_bytes) _loaded_text = AsText(*std::exchange(_loaded_bytes, std::nullopt));
  return _loaded_text ? &*_loaded_text : nullptr;
}
const engine::Bytes* DownloadItem::DecodedBytes() {
  if (_loaded_bytes && !_is_decoded) ZipUtils::DecompressFast(*_loaded_bytes);
  // Stays false while there are no bytes, so a call that comes too early does not prevent decoding
  // later. The bytes are unpacked in place, so Bytes and Text give the decoded content too.
  _is_decoded = _loaded_bytes.has_value();
  return Bytes();
}
Texture* DownloadItem::DynamicTexture() {
  // Uses up the bytes. The texture belongs to this item and is destroyed in ClearAll.
  if (!_dynamic_added_tex && _loaded_bytes && IsDynamicAdded())
    _dynamic_added_tex = Texture::FromFile(*std::exchange(_loaded_bytes, std::nullopt));
  return _dynamic_added_tex;
}

void DownloadItem::CollectResUse(ResUseInfo& info) const {
  if (_ab) _ab->CollectResUse(info);
}

void DownloadItem::ClearAll() {
  _tmp_loader = nullptr;
  // Needs the path from _info, which is why _info is dropped last.
  if (_ab) AssetBundleManager::Unload(RelPathname(), _ab_token, true);
  if (_dynamic_added_tex) AssetDestroyer::Destroy(_dynamic_added_tex);
  _ab = nullptr;
  _dynamic_added_tex = nullptr;
  _loaded_text.reset();
  _loaded_bytes.reset();
  _callback.clear();
  _load_fn = {};
  _cfg.reset();
  _info = nullptr;
}

// ---- for the log ----

std::string DownloadItem::ToString() const {
  std::string text = Format("DownloadItem, name:{0}, is_done:{1}", _info ? _info->rel_pathname : _basename, _is_done);
  if (!_cfg) return text;
  // The digits after sync stand for reading in the background, a pause before opening, and an
  // asset to make in advance: 101 has the first and the last.
  return text + Format(", load_time:{0}, sync:{1}{2}{3}, is_fastest:{4}, _is_speedup:{5}, ab:{6}, url:{7}",
                       _frame_loaded - _frame_create, int{!_cfg->load_file_sync}, int{_cfg->load_ab_async},
                       int{_cfg->preload.has_value()}, _is_fastest, _is_speedup, _ab && _ab->HasAB(), _cfg->url);
}

void DownloadItem::Dump(std::string& sb, const std::string& sp) const {
  sb += sp + "DownloadItem";
  if (_info) sb += ", rel_pathname:" + _info->rel_pathname;
  if (_cfg)
    sb += Format(", is_ab:{0}, async:{1}{2}", _cfg->is_ab, int{!_cfg->load_file_sync}, int{_cfg->load_ab_async});
  sb += Format(", is_done:{0}", _is_done);
  // Counted in frames: created in frame 100 and done in 130 gives 30.
  if (_is_done) sb += Format(", time_load:{0}", _frame_loaded - _frame_create);
  if (HasError()) sb += ", error:" + _error;
  sb += "\n";
}

}  // namespace resource
