/*
 * Gets a bundle from a local file, the cache or the network and reports through the returned
 * BundleFetch. Local and cached files are read in a posted step; anything else is downloaded and,
 * if its hash is usable as a path, also written to the cache. Bytes from each source pass through
 * Open, which checks them, opens the bundle and finishes the fetch.
 */
#include "engine/BundleFetch.h"

#include <filesystem>

#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Http.h"

namespace engine {

namespace {

constexpr std::string_view kFilePrefix = "file://";

std::string CachePath(const std::string& hash) { return files::CacheFolder() + "/bundles/" + hash; }

void Open(BundleFetch& fetch, Bytes bytes, const std::string& name, uint32_t crc, const std::string& cached) {
  std::string error;
  if (crc != 0 && Crc32(bytes) != crc)
    error = "the checksum of " + name + " differs";
  else
    fetch.bundle = Bundle::Open(std::move(bytes), name, error);
  // Removes the damaged copy before anybody is told: the listener may fetch the bundle again.
  if (!fetch.bundle && !cached.empty()) files::Remove(cached);
  // Listeners run inside this call, so `bundle` must be set before it.
  fetch.Finish(error);
}

void OpenFile(BundleFetch& fetch, const std::string& path, const std::string& name, uint32_t crc,
              const std::string& cached) {
  auto bytes = files::Read(path);
  if (!bytes) return fetch.Finish("cannot read " + path);
  Open(fetch, std::move(*bytes), name, crc, cached);
  // Follows Finish, so whatever listeners load during it still comes from memory.
  if (fetch.bundle) fetch.bundle->LeaveIn(path);
}

}  // namespace

std::shared_ptr<BundleFetch> FetchBundle(const std::string& url, const std::string& name, const std::string& hash,
                                         uint32_t crc) {
  auto fetch = std::make_shared<BundleFetch>();
  // The hash becomes part of a path, so one that is not plain and relative turns the cache off.
  std::string cached = files::IsPlainRelative(hash) ? CachePath(hash) : "";  // the hash comes from a manifest
  if (url.starts_with(kFilePrefix) || (!cached.empty() && files::HasContent(cached))) {
    std::string path = url.starts_with(kFilePrefix) ? url.substr(kFilePrefix.size()) : cached;
    // Posted even though the file is at hand, so that the caller can connect to `completed` first.
    frame::Post([=] { OpenFile(*fetch, path, name, crc, cached); });
    return fetch;
  }
  auto request = std::make_shared<HttpRequest>();
  request->url = url;
  request->largest = 256 << 20;
  request->Send();
  // The handler holds the request, which keeps it alive until it is done.
  request->completed.Add([=] {
    if (!request->Succeeded()) return fetch->Finish(request->error);
    Bytes bytes = std::move(request->data);
    // Written before Open takes the bytes away. A download with a wrong checksum is not stored.
    if (!cached.empty() && (crc == 0 || Crc32(bytes) == crc)) files::Write(cached, bytes);
    Open(*fetch, std::move(bytes), name, crc, cached);
    frame::Post([request] { request->completed.Clear(); });
  });
  return fetch;
}

void ClearBundleCache() {
  // With an error code, remove_all reports failures there instead of throwing.
  std::error_code ignored;
  std::filesystem::remove_all(files::CacheFolder() + "/bundles", ignored);
}

}  // namespace engine
