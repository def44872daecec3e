// Files and the program's folders.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Bytes.h"

namespace engine::files {

// Paths without a trailing slash. Packaged content is read-only; persistent data and cache are created on first use.
const std::string& PackagedFolder();
const std::string& PersistentFolder();
const std::string& CacheFolder();
// Where the user looks for his pictures. It may not be there yet.
std::string PicturesFolder();
// An empty argument keeps the present folder. Call it before anything else uses the folders.
void SetFolders(std::string packaged, std::string persistent, std::string cache);

// Files of more than 512 MB, or texts of more than 32 MB, are none of the game's: they count as unreadable, so that a
// damaged one cannot take all memory.
std::optional<Bytes> Read(const std::string& path);
std::optional<std::string> ReadText(const std::string& path);
// Writes a temporary file beside the target, then renames it: the old file stays whole until the new one is on the
// disk, even when the power fails. Creates missing folders. False, with a line in the console, when it fails.
bool Write(const std::string& path, std::span<const uint8_t> bytes);
bool Write(const std::string& path, std::string_view text);
// What the temporary file's name adds, followed by the program's number. It stays when the program is killed meanwhile.
constexpr char kUnfinished[] = ".new";
// Deletes such a file, but none while any program writes to its folder.
void RemoveLeftOver(const std::string& path);
// Renames a file that Write has made over another one, and waits until the disk holds the change.
bool Replace(const std::string& from, const std::string& path);
bool Exists(const std::string& path);
// The file exists and is not empty. After a power failure some disks leave an empty file where one was being written.
bool HasContent(const std::string& path);
bool Remove(const std::string& path);

// A file that only one program at a time can hold. The system releases it when the program ends, even by a crash.
class Lock {
 public:
  // False while another program holds it. True, without a lock, where the file cannot be made.
  bool Take(const std::string& path);
  void Release();

 private:
  int file_ = -1;
};

// For paths that come from outside: true when `path` is relative and plain (no "..", no empty part, no backslash, no
// drive, no control characters), so that it stays inside the folder it is appended to.
bool IsPlainRelative(std::string_view path);

}  // namespace engine::files
