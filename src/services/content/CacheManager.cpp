/*
 * Stores fetched files under the path the list gives them, and returns a copy only if it still
 * passes the list's check.
 */
#include "content/CacheManager.h"

#include <filesystem>

#include "core/App.h"
#include "core/Log.h"
#include "engine/Files.h"

using namespace engine;

namespace resource {

const std::string& CacheManager::GetAssetPath() {
  // Asked for once and remembered. The returned reference is to the shared string, so its content
  // changes with ClearCache.
  if (_asset_path.empty()) _asset_path = App::GetAssetPath();
  return _asset_path;
}

void CacheManager::ClearCache() {
  Log::LogGameState("CacheManager.ClearCache");
  std::error_code ignored;
  std::filesystem::remove_all(GetAssetPath(), ignored);
  _asset_path.clear();
  GetAssetPath();
}

std::optional<Bytes> CacheManager::Read(const FileInfo& info) {
  // A crc of 0 means there is nothing to check a copy against, so the disk is not even read.
  auto bytes = info.crc != 0 ? files::Read(GetAssetPath() + info.rel_pathname) : std::nullopt;
  return bytes && info.FaultOf(*bytes).empty() ? std::move(bytes) : std::nullopt;
}
void CacheManager::Keep(const FileInfo& info, const Bytes& bytes) {
  if (info.crc != 0) files::Write(GetAssetPath() + info.rel_pathname, bytes);
}

}  // namespace resource
