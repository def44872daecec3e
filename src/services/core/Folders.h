// Where the game finds and keeps its files.
#pragma once

#include <string>

struct Folders {
  // The writable data folder, with a trailing slash. Patched files lie here.
  static std::string DataPath();
  // In the data folder, but no patch: what the player has made himself. It stays when the game is updated.
  static constexpr const char* kOwn = "own";
  // The packaged content, with a trailing slash.
  static std::string AppContentPath();
  // Bases to which an asset's relative name is appended: packaged and patched.
  static std::string PacketAssertWWWPath();
  static std::string HotPatchAssertWWWPatch();
  // Resolves links and ".." in a path given by a script. Throws when it leads out of the folders that the game writes
  // to.
  static std::string OwnPath(const std::string& path);
};

// 32 lower-case hexadecimal digits; throws when the file cannot be read.
std::string Md5OfFile(const std::string& path);
