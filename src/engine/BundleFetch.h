// Fetches bundles from an address. Downloaded ones are cached when their content hash is known.
#pragma once

#include <memory>
#include <string>

#include "engine/AsyncOperation.h"
#include "engine/Bundle.h"

namespace engine {

struct BundleFetch : AsyncOperation {
  Ref<Bundle> bundle;  // none when the fetch failed; `error` then says why
};

// Takes at least one frame. A checksum other than 0 must match the file. The hash is the key in the cache; files on
// this machine are read in place, without the cache.
std::shared_ptr<BundleFetch> FetchBundle(const std::string& url, const std::string& name, const std::string& hash = {},
                                         uint32_t crc = 0);
void ClearBundleCache();

}  // namespace engine
