// Files of the data folder that win over the packaged ones of the same name, as long as they can be used. One that
// cannot is put aside and the server is asked anew, so that no damaged file ends every start from then on.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/BundleFetch.h"
#include "engine/Routine.h"

struct PatchedCopies {
  static bool Has(const std::string& name);
  // Of the patched copy, else of the packaged file.
  static std::string Url(const std::string& name);
  // From now on the packaged file serves. False when there was no patched copy.
  static bool Refuse(const std::string& name, const std::string& problem);
  // For this start, when nobody can say which file it is. False when there was none, or all are refused already.
  static bool RefuseAll(const std::string& problem);

  // A bundle, patched or packaged. With a checksum other than 0 it should have that; a difference alone is a warning.
  static engine::Routine Fetch(std::string name, std::string hash, uint32_t checksum,
                               std::shared_ptr<engine::BundleFetch>* fetch);
  // Hands over the patched text; the built-in one when there is none or `take` throws. False when there is neither.
  static bool Read(const std::string& name, const std::string& builtin,
                   const std::function<void(const std::string&)>& take);
};
