// Bundles from an address: through a cache of downloaded ones when their content hash is known.
#pragma once

#include <memory>
#include <string>

#include "engine/AsyncOperation.h"
#include "engine/Bundle.h"

namespace engine {

struct BundleFetch : AsyncOperation {
  Ref<Bundle> bundle;  // none when it failed; `error` says why
};

// Takes at least one frame. With a checksum other than 0 the file must have it. The hash is the cache's key; files on
// this machine are read where they are.
std::shared_ptr<BundleFetch> FetchBundle(const std::string& url, const std::string& name, const std::string& hash = {},
                                         uint32_t crc = 0);
void ClearBundleCache();

}  // namespace engine
