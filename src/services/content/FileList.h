// The list of files of a content release, one a line: "ui/icon--len-q2.ab,3,1024,77" is path, version, size and
// checksum. The tags between "--" and the ending mark variants of a file by language and quality.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Routine.h"

namespace resource {

struct FileInfo {
  std::string basepath;  // address of the folder that the list came from
  std::string rel_pathname;
  int version = 0, size = 0;
  int64_t crc = 0;                  // 0: unknown
  std::string basename, fmts, ext;  // "icon", "--len-q2", ".ab"
  bool is_dynamic_added = false;    // a picture outside of any bundle

  std::string ToString() const;
  std::string VersionInfo() const;
  bool HasError() const { return rel_pathname.empty() || basename.empty() || version == 0 || size == 0; }
  std::string GetDownloadUrl() const;
  // What is wrong with these bytes as the content of this file, with the line of the list; empty when nothing is.
  std::string FaultOf(std::span<const uint8_t> bytes) const;
  bool IsVersionMatch(const FileInfo& other) const { return version == other.version && size == other.size; }
};
using FileInfoPtr = std::shared_ptr<FileInfo>;

// Entries by key, in the order in which they were added.
class FileMap {
 public:
  using Entry = std::pair<std::string_view, FileInfoPtr>;

  FileMap() = default;
  FileMap(FileMap&&) = default;  // not copyable: the entries' names point to this object's keys

  FileInfoPtr Find(std::string_view key) const;
  void Set(std::string_view key, FileInfoPtr info);
  // An entry with the same key stays, and is returned.
  FileInfoPtr Add(std::string_view key, const FileInfoPtr& info);
  void Remove(std::string_view key);
  void Reserve(size_t count);
  int Count() const { return static_cast<int>(places_.size()); }
  std::vector<Entry> All() const;

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  std::unordered_map<std::string, size_t, Hash, std::equal_to<>> places_;
  std::vector<Entry> entries_;  // names point to the keys above; removed entries are empty
};

struct FileListUtils {
  // Gives none when a line is invalid, and names it in the log. Skips lines that begin with the prefix. The first empty
  // line ends the list.
  static std::optional<FileMap> ParseFilelist(const std::string& basepath, std::string_view text,
                                              std::string_view skip_prefix = {});
  static FileInfoPtr ParseInfo(std::string_view line);
  static std::string FormatLine(std::string_view path, int version, int size, int64_t crc);
  static std::string SaveLocalFilelist(const FileMap& files);

  // ---- tags: "--len-q2" ----
  static std::pair<std::string, std::string> SplitBaseNameFormat(std::string_view fname);  // name and tags
  static bool HasFormat(std::string_view fmts, std::string_view prefix) { return fmts.find(prefix) != fmts.npos; }
  static std::string GetFormat(std::string_view fmts, std::string_view prefix);
  static std::string RemoveFormat(std::string_view fmts, std::string_view prefix);
  static std::string AddFormat(std::string_view fmts, std::string_view prefix);
};

class FileList {
 public:
  static inline std::string Filename;
  // For each pair: a file whose tags hold the first text can be found by its short name only if they also hold the
  // second.
  static inline std::map<std::string, std::string> Formats;

  bool HasError = false;

  // Spreads long lists over several frames; the list must exist until it ends.
  engine::Routine Parse(std::string basepath, std::string text, std::string skip_prefix);
  void Merge(const FileList& other);
  void Remove(std::string_view rel_pathname) { rel_pathname_map.Remove(rel_pathname); }

  // Finds a file by its relative path, its path without tags, a bundle's bare name, or its file name.
  FileInfoPtr GetFileInfo(std::string_view name) const;
  std::vector<FileInfoPtr> FindFiles(std::string_view prefix) const;
  std::vector<FileInfoPtr> GetAllFiles() const { return FindFiles({}); }
  int Count() const { return rel_pathname_map.Count(); }
  std::string Dump() const;

  static void SetQuality(int quality) { Filename = GetFilename(quality); }
  static std::string GetFilename(int) { return "filelist"; }
  static std::string GetNameFormat(const std::string& lang_id, int quality);

 private:
  void Index(const FileInfoPtr& info, std::string& clashes);

  FileMap rel_pathname_map, uni_pathname_map, short_name_map, fname_map;
};

}  // namespace resource
