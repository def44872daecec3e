// One file of the list that is being loaded: it is read from this machine or fetched, then checked; a bundle is also
// opened, and its main assets are made. The owner calls UpdateLoading once a frame until it is done, then EndLoading;
// see DownloadManager.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/AssetBundleManager.h"
#include "content/FileManager.h"
#include "engine/Texture.h"

class WWWLoaderEx;

namespace resource {

// Progress of something that loads: bytes for files.
struct IProgress {
  virtual ~IProgress() = default;
  virtual float GetLoaded() const = 0;
  virtual float GetTotal() const = 0;
};
struct IProgressHelper {
  // From 0 to 1; 0 while nothing is known.
  static float GetRate(const IProgress& loader);
};

class DownloadItem;
using ItemLoadedCallback = std::function<void(DownloadItem& item)>;
using PreloadInfosCallback = std::function<void(DownloadItem& item, std::vector<PreloadInfo>& infos)>;

class DownloadItem : public IProgress {
 public:
  // Makes an item for a file that no list knows: it is done at once, with an error.
  explicit DownloadItem(const std::string& name);
  DownloadItem(FileInfoPtr info, bool is_fastest);
  DownloadItem(const DownloadItem&) = delete;
  ~DownloadItem() override { ClearAll(); }

  engine::Value data;                    // for use by the owner
  PreloadInfosCallback GetPreloadInfos;  // asked once, for more assets to make before it is done

  void StartLoading() {}  // it has started already
  void UpdateLoading();
  void EndLoading();
  // Calls at once if the item is done already.
  void SetCallback(ItemLoadedCallback callback);
  // Call it when somebody waits: reads without background loading where possible, makes no assets in advance, and goes
  // before other downloads.
  void Speedup();
  void SetPriority(WWWLoaderEx& loader) const;

  bool IsDone() const { return _is_done; }
  bool IsLost() const { return _is_lost; }
  bool HasError() const { return !_error.empty(); }
  const std::string& Error() const { return _error; }
  bool HasLoadFile() const { return _has_load_file; }
  const FileInfoPtr& info() const { return _info; }
  const std::string& BaseName() const { return _basename; }
  std::string RelPathname() const { return _info ? _info->rel_pathname : ""; }
  std::string Url() const { return _cfg ? _cfg->url : ""; }
  bool IsDynamicAdded() const { return _info && _info->is_dynamic_added; }
  bool IsAssetBundle() const { return _cfg && _cfg->is_ab; }
  float GetLoaded() const override { return static_cast<float>(_bytes_loaded); }
  float GetTotal() const override { return static_cast<float>(_bytes_total); }

  // ---- a bundle's objects ----

  // These two close the bundle's file, so assets that were not made yet cannot be loaded any more.
  engine::Object* MainObj();
  std::vector<engine::Ref<engine::Object>> AllObjs();
  engine::Object* LoadObj(const std::string& name) { return _ab ? _ab->LoadObj(name) : nullptr; }
  engine::Object* LoadedMainObj() const { return _ab ? _ab->LoadedMainObj() : nullptr; }
  void UnloadAssetbundle();
  // Works once: disables the template and removes everything on these layers.
  void OptimizeMainGo(uint32_t clear_mask);

  // ---- other files ----

  const engine::Bytes* Bytes() const { return _loaded_bytes ? &*_loaded_bytes : nullptr; }
  // Turns the bytes into a text; Bytes() gives none afterwards.
  const std::string* Text();
  const engine::Bytes* DecodedBytes();
  engine::Texture* DynamicTexture();

  void CollectResUse(ResUseInfo& info) const;
  void ClearAll();
  std::string ToString() const;
  void Dump(std::string& sb, const std::string& sp) const;

 private:
  engine::Routine Load();
  // These throw the reason when they fail.
  engine::Routine ReadFile(std::optional<engine::Bytes>* bytes);
  engine::Routine OpenBundle(engine::Bytes bytes);
  void SetDone(const std::string& error);

  std::string _basename;
  FileInfoPtr _info;
  std::optional<LoadingConfig> _cfg;
  bool _is_fastest = false;
  int _frame_create = 0, _frame_loaded = 0;
  bool _has_load_file = false;
  engine::Routine _load_fn;
  int _bytes_loaded = 0, _bytes_total = 0;
  bool _is_done = false, _is_lost = false;
  std::string _error;
  AssetBundleManager::Bundle _ab;
  int _ab_token = 0;
  bool _has_unload_false = false;
  std::optional<std::string> _loaded_text;
  std::optional<engine::Bytes> _loaded_bytes;
  bool _is_decoded = false;
  engine::Ref<engine::Texture> _dynamic_added_tex;
  bool _has_optimize_main_go = false;
  std::vector<ItemLoadedCallback> _callback;
  bool _is_speedup = false;
  std::shared_ptr<WWWLoaderEx> _tmp_loader;
};

}  // namespace resource
