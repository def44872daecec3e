/*
 * Builds the paths of the writable and the packaged folders, confines paths given by scripts to
 * the folders the game writes to, and computes a file's MD5 digest.
 */
#include "core/Folders.h"

#include <filesystem>
#include <stdexcept>

#include "engine/Digest.h"
#include "engine/Files.h"

using namespace engine;

std::string Folders::DataPath() { return files::PersistentFolder() + "/rondel/"; }
std::string Folders::AppContentPath() { return files::PackagedFolder() + "/"; }
std::string Folders::PacketAssertWWWPath() { return "file://" + AppContentPath(); }
std::string Folders::HotPatchAssertWWWPatch() { return "file://" + DataPath(); }

std::string Folders::OwnPath(const std::string& path) {
  namespace fs = std::filesystem;
  // Works for a file that does not exist yet: links are resolved in the part that exists, and the
  // rest is only normalised.
  const fs::path place = fs::weakly_canonical(fs::absolute(path));
  for (const std::string& folder : {DataPath(), files::PersistentFolder(), files::CacheFolder()}) {
    // Compares whole path elements, so a sibling such as "rondel2" is not taken for "rondel". A
    // result of "." is the folder itself, which does not count as inside.
    const fs::path inside = place.lexically_relative(fs::weakly_canonical(folder));
    if (!inside.empty() && *inside.begin() != ".." && *inside.begin() != ".") return place.string();
  }
  throw std::invalid_argument("refused: " + path + " lies outside of the game's folders");
}

std::string Md5OfFile(const std::string& path) {
  auto bytes = files::Read(path);
  if (!bytes) throw std::runtime_error("md5file() fail, error:cannot read " + path);
  return Md5Hex(*bytes);
}
