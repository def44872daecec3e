// The file list in use, and what it says about files and addresses. A normal start installs no list; there are then no
// files to ask for.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "content/FileList.h"
#include "engine/Http.h"
#include "engine/Types.h"

namespace resource {

struct PreloadInfo {
  std::string name;  // inside the bundle
  const engine::TypeInfo* type = nullptr;
};

// Says how to read one file.
struct LoadingConfig {
  bool is_ab = false;  // it is a bundle
  std::string url;
  bool support_file_sync = false, load_file_sync = false;  // reads at once instead of in the background
  bool load_ab_async = false;
  std::optional<PreloadInfo> preload;
};

struct FileManager {
  static inline bool UseJarSync = true, IsLoadAssetAsync = true;

  // A list with a fault is refused, and the old one stays in use. With `append`, new entries replace old ones of the
  // same file.
  static void SetFilelist(std::shared_ptr<FileList> list, bool append);
  // Fetches and installs the list of the folder at this address, which must end in "/".
  static engine::Routine LoadFilelist(std::string basepath);
  static const std::shared_ptr<FileList>& GetFileList() { return _filelist; }
  static FileInfoPtr FindFileInfo(std::string_view name) { return _filelist ? _filelist->GetFileInfo(name) : nullptr; }
  static bool HasFileInfo(std::string_view name) { return FindFileInfo(name) != nullptr; }
  // None without a list.
  static std::optional<LoadingConfig> GetLoadConfig(const FileInfo& info, bool fastest);

  static bool IsAssetBundle(std::string_view path);
  static bool IsSupportLoadFileSync(std::string_view url);
  static const engine::TypeInfo* GetPreloadAssetType(std::string_view path);
  static bool IsValidUrl(std::string_view url);

  // Downloaded content is trusted, so it must come over https, from this machine or from a file.
  static std::shared_ptr<engine::HttpRequest> Fetch(const std::string& url);
  // Files are named "file:///" and then their path, which begins with a slash of its own.
  static std::optional<engine::Bytes> ReadAllBytes(const std::string& url, const std::string& path, bool raise_error);
  static bool IsFileExist(const std::string& url, const std::string& path);

 private:
  static inline std::shared_ptr<FileList> _filelist;
};

}  // namespace resource
