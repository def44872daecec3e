// Files of the list that were fetched before, kept in a folder of their own.
#pragma once

#include <optional>
#include <string>

#include "content/FileList.h"
#include "engine/Bytes.h"

namespace resource {

struct CacheManager {
  static const std::string& GetAssetPath();
  // Deletes the folder with all files. It is created again when a file is to be kept.
  static void ClearCache();

  // None when there is no copy, or its checksum differs from the list's. Only files with a checksum are kept.
  static std::optional<engine::Bytes> Read(const FileInfo& info);
  static void Keep(const FileInfo& info, const engine::Bytes& bytes);

 private:
  static inline std::string _asset_path;
};

}  // namespace resource
