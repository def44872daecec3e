// What the version server and the content network answer.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Patch {

constexpr char kPart[] = ".part";  // ending of a file that is still being downloaded
// Deletes what killed programs have left: partial downloads, and temporary files that were never renamed. Folders to
// which another game is writing are left for the next time.
void RemoveLeftOvers(const std::string& folder);

struct PatchFile {
  std::string FileName;  // below the data folder
  std::string FileMD5;   // lower-case hexadecimal
  std::string FileUrl;   // below the content network's address
  int64_t FileSize = 0;
};

// The files needed for a version. This form is used on the network, and for the list of missing files in the data
// folder.
struct PatchFileList {
  std::string Version;
  std::vector<PatchFile> Files;

  // Both throw when the text is not such a list.
  static PatchFileList FromJson(const std::string& text);
  static PatchFileList FromFile(const std::string& path);
  std::string ToJson() const;
  // Adds files that only the older list has. For files in both, this list's entry stays.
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
