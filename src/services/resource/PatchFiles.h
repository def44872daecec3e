// What the version server and the content network answer.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Patch {

constexpr char kPart[] = ".part";  // ends the name of a file that is on its way
// What a download that was interrupted has left: files on their way, and those that were being written to be renamed.
void RemoveLeftOvers(const std::string& folder);

struct PatchFile {
  std::string FileName;  // below the data folder
  std::string FileMD5;   // lower-case hexadecimal
  std::string FileUrl;   // below the content network's address
  int64_t FileSize = 0;
};

// The files that lead to a version. The same form on the network and, while files are missing, in the data folder.
struct PatchFileList {
  std::string Version;
  std::vector<PatchFile> Files;

  // Both throw for what is no such list.
  static PatchFileList FromJson(const std::string& text);
  static PatchFileList FromFile(const std::string& path);
  std::string ToJson() const;
  // Adds what only the older list names. Where both name a file, this one's entry stands.
  void MergeFrom(const PatchFileList& older);
  int64_t TotalSize() const;
};

struct VersionRequestResult {
  bool NeedUpdate = false;
  int ApiLevel = 0;
  std::string NewVersion;
  std::vector<int> FileList;  // patch numbers, ascending
  std::string Url;
  static VersionRequestResult FromJson(const std::string& text);
};

}  // namespace Patch
