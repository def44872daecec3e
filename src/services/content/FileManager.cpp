/*
 * Keeps the file list in use and decides, from a file's path and address, how it is to be read.
 * LoadFilelist fetches and parses a new list before SetFilelist puts it in place, so the old one
 * answers until then. GetLoadConfig combines the tests further down into one LoadingConfig.
 */
#include "content/FileManager.h"

#include "core/Log.h"
#include "engine/Clip.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/Texture.h"

using namespace engine;

namespace resource {

constexpr std::string_view kFile = "file:///", kPackaged = "jar:file:///";

void FileManager::SetFilelist(std::shared_ptr<FileList> list, bool append) {
  if (list && list->HasError) return Log::LogError("SetFilelist, the list has a fault, the old one stays");
  // Without an old list, append installs the new one whole. A null list takes the old one out of
  // use, with append too.
  if (append && _filelist && list)
    _filelist->Merge(*list);
  else
    _filelist = std::move(list);
}

Routine FileManager::LoadFilelist(std::string basepath) {
  FileList::SetQuality(1);
  auto request = Fetch(basepath + FileList::Filename);
  co_yield request;
  if (!request->Succeeded()) {
    Log::LogError("Can not load filelist, url:{0}, error:{1}", request->url, request->error);
    co_return;
  }
  auto list = std::make_shared<FileList>();
  // Nobody else can see the list while it fills over several frames. If Parse finds a fault,
  // SetFilelist refuses it.
  co_yield list->Parse(std::move(basepath), std::string(request->Text()), "");
  SetFilelist(list, false);
}

std::optional<LoadingConfig> FileManager::GetLoadConfig(const FileInfo& info, bool fastest) {
  if (!_filelist) return {};
  LoadingConfig config;
  config.is_ab = IsAssetBundle(info.rel_pathname);
  config.url = info.GetDownloadUrl();
  config.support_file_sync = IsSupportLoadFileSync(config.url);
  config.load_file_sync = fastest && config.support_file_sync;
  config.load_ab_async = !fastest;
  const TypeInfo* type = fastest ? nullptr : GetPreloadAssetType(info.rel_pathname);
  if (type) config.preload = {"main", type};
  return config;
}

bool FileManager::IsAssetBundle(std::string_view path) {
  for (const char* ending : {".ab", ".ani", ".mesh", ".mat", ".tex", ".lm"})
    if (path.ends_with(ending)) return true;
  return false;
}
bool FileManager::IsSupportLoadFileSync(std::string_view url) {
  return url.starts_with(kFile) || (url.starts_with(kPackaged) && UseJarSync);
}
bool FileManager::IsValidUrl(std::string_view url) {
  return url.starts_with("http:") || url.starts_with("file:") || url.starts_with("jar:");
}

const TypeInfo* FileManager::GetPreloadAssetType(std::string_view path) {
  if (!IsLoadAssetAsync) return nullptr;
  // Order matters: the sound folder is settled before the ending is looked at, and the two bundles
  // named below must be sorted out before ".ab" makes them scene objects.
  if (path.starts_with("sound/")) return FindType("SoundBank");
  if (!path.starts_with("prefab/") && !path.starts_with("animat/")) return nullptr;
  if (path == "animat/anim_clip_config.ab" || path == "prefab/skillconfig.ab") return nullptr;
  if (path.ends_with(".ab") || path.ends_with(".mesh")) return &TypeOf<SceneObject>();
  if (path.ends_with(".ani")) return &TypeOf<Clip>();
  return path.ends_with(".tex") ? &TypeOf<Texture>() : nullptr;
}

std::shared_ptr<HttpRequest> FileManager::Fetch(const std::string& url) {
  auto request = std::make_shared<HttpRequest>();
  request->url = url;
  request->largest = 256 << 20;
  request->secureOnly = !url.starts_with(kFile);
  request->Send();
  return request;
}

std::optional<Bytes> FileManager::ReadAllBytes(const std::string& url, const std::string& path, bool raise_error) {
  bool isFile = url.starts_with(kFile);
  auto bytes = isFile ? files::Read(url.substr(kFile.size())) : std::nullopt;
  if (!bytes && raise_error)
    Log::LogError("ReadAllBytes 失败, 未知的 url:{0}, fname:{1}", url,
                  isFile ? url.substr(kFile.size()) : "local_assets/" + path);
  return bytes;
}
bool FileManager::IsFileExist(const std::string& url, const std::string& path) {
  // A packaged address counts as present without a look into the package.
  return url.starts_with(kPackaged) || (url.starts_with(kFile) && files::Exists(url.substr(kFile.size())));
}

}  // namespace resource
