/*
 * Builds the base folders and their file URLs, each with a slash at the end so that a relative
 * name can follow directly, and computes the MD5 of files.
 */
#include "core/Folders.h"

#include <stdexcept>

#include "engine/Digest.h"
#include "engine/Files.h"

using namespace engine;

std::string Folders::DataPath() { return files::PersistentFolder() + "/rondel/"; }
std::string Folders::AppContentPath() { return files::PackagedFolder() + "/"; }
std::string Folders::PacketAssertWWWPath() { return "file://" + AppContentPath(); }
std::string Folders::HotPatchAssertWWWPatch() { return "file://" + DataPath(); }

std::string Md5OfFile(const std::string& path) {
  // Takes the whole file into memory.
  auto bytes = files::Read(path);
  if (!bytes) throw std::runtime_error("md5file() fail, error:cannot read " + path);
  return Md5Hex(*bytes);
}
