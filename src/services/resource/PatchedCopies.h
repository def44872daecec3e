// Patched files in the data folder are used instead of packaged ones of the same name. A damaged copy is put aside and
// asked for again, so that it cannot break every later start.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/BundleFetch.h"
#include "engine/Routine.h"

struct PatchedCopies {
  static bool Has(const std::string& name);
  // The address of the patched copy, or else of the packaged file.
  static std::string Url(const std::string& name);
  // Puts a damaged copy aside, so that the packaged file is used. False when there was no patched copy.
  static bool Refuse(const std::string& name, const std::string& problem);
  // Ignores all patched copies until the next start, for when it is not known which one is damaged. False when there
  // are none, or all are ignored already.
  static bool RefuseAll(const std::string& problem);

  // Loads a bundle, patched or packaged. If the checksum is not 0 and differs, that alone is only a warning.
  static engine::Routine Fetch(std::string name, std::string hash, uint32_t checksum,
                               std::shared_ptr<engine::BundleFetch>* fetch);
  // Gives the patched text to `take`. If there is none or `take` throws, it gives the built-in one. False when both
  // fail.
  static bool Read(const std::string& name, const std::string& builtin,
                   const std::function<void(const std::string&)>& take);
};
