// Files and the program's folders.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Bytes.h"

namespace engine::files {

// Each without a trailing slash. Packaged content is read-only; persistent data and cache are created on first use.
const std::string& PackagedFolder();
const std::string& PersistentFolder();
const std::string& CacheFolder();
// The user's own folder for pictures; empty where there is none.
std::string PicturesFolder();
// Empty ones stay as they are. Before anything else uses them.
void SetFolders(std::string packaged, std::string persistent, std::string cache);

std::optional<Bytes> Read(const std::string& path);
std::optional<std::string> ReadText(const std::string& path);
// Goes to a temporary file beside the target, which is then renamed: the old file stays whole until the new one is on
// the disk, even when the power fails. Creates missing folders. False, with a line in the console, when that fails.
bool Write(const std::string& path, std::span<const uint8_t> bytes);
bool Write(const std::string& path, std::string_view text);
// A file that Write has made takes another's place. It is there for good before anything written later is.
bool Replace(const std::string& from, const std::string& path);
bool Exists(const std::string& path);
// A file that holds something: an empty one is what some disks leave of one that was being written.
bool HasContent(const std::string& path);
bool Remove(const std::string& path);

// One program at a time has it, and loses it when it ends, however that happens.
class Lock {
 public:
  // False while another program has it. Where no such file can be made there is nothing to guard.
  bool Take(const std::string& path);
  void Release();

 private:
  int file_ = -1;
};

// For paths that come from outside: true when `path` is relative and plain (no "..", no empty part, no backslash, no
// drive, no control characters), so that it stays inside the folder it is appended to.
bool IsPlainRelative(std::string_view path);

}  // namespace engine::files
