/*
 * Finds the program's folders, and reads, replaces and locks files. Write() leaves the target
 * alone until the new content is on the disk: it fills a file beside it, syncs that and renames it
 * over the target. Meanwhile it tries to share a lock on the folder, which RemoveLeftOver() must
 * hold alone before it deletes. The folder paths are worked out at first use and kept in one
 * object that SetFolders() can change.
 */
#include "engine/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>
#include <utility>

#include "engine/Console.h"

namespace engine::files {

namespace fs = std::filesystem;

namespace {

// A new folder for this run, which only this user can write to. Scripts are run from these folders, so a fixed name in
// the shared temporary folder would be unsafe: another user could create it first.
std::string FolderForThisStart() {
  std::error_code error;
  // Static, as the exit handler needs the name, and mkdtemp writes the real one over the X's in
  // place. A second call would find no X's left; Home() keeps the result and so calls this once.
  static std::string made = (fs::temp_directory_path(error) / "rondel-XXXXXX").string();
  if (!mkdtemp(made.data())) return "/dev/null";  // writing will fail there, and the launch reports it
  std::atexit([] {
    std::error_code ignored;
    fs::remove_all(made, ignored);
  });
  return made;
}

const std::string& Home() {
  static const std::string home = [] {
    const char* told = std::getenv("HOME");
    // HOME is taken as it is, while the folder from the user database must be writable.
    if (told && *told) return std::string(told);
    const passwd* user = getpwuid(getuid());
    return user && access(user->pw_dir, W_OK) == 0 ? std::string(user->pw_dir) : FolderForThisStart();
  }();
  return home;
}

// An empty variable counts as unset. `below` starts with a slash, since it is joined as plain
// text.
std::string FromEnvironment(const char* variable, const char* below) {
  const char* base = std::getenv(variable);
  return base && *base ? std::string(base) : Home() + below;
}

struct Folders {
  std::string packaged, persistent, cache;
  Folders() {
    std::error_code error;
    fs::path program = fs::read_symlink("/proc/self/exe", error);
    // Beside the folder of the program: /opt/game/bin/run leads to /opt/game/content.
    packaged = (program.parent_path().parent_path() / "content").string();
    persistent = FromEnvironment("XDG_DATA_HOME", "/.local/share") + "/rondel";
    cache = FromEnvironment("XDG_CACHE_HOME", "/.cache") + "/rondel";
  }
};
Folders& Get() {
  // Never destroyed, so code that runs at exit can still ask for the folders.
  static auto* folders = new Folders;
  return *folders;
}

// Returns the path even if the folder could not be made; using it then fails.
const std::string& Created(const std::string& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  return folder;
}

// A lock on the folder of a file. Whoever writes there shares it with others who do, so that who has it alone knows: no
// temporary file there is still being written.
struct FolderLock {
  FolderLock(const std::string& file, int kind, int patience = 0)  // in milliseconds
      : folder(open(fs::path(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    // LOCK_NB makes flock return at once when others hold the lock. Each further try costs one
    // unit of patience and a millisecond: 100 allows 100 more tries, 0 none. Any other error ends
    // the loop.
    while (folder >= 0 && !(isTaken = flock(folder, kind | LOCK_NB) == 0) && errno == EWOULDBLOCK && patience-- > 0)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // Closing the descriptor also gives up the lock.
  ~FolderLock() {
    if (folder >= 0) close(folder);
  }
  FolderLock(const FolderLock&) = delete;
  const int folder;
  // Stays false if the folder cannot be opened, too. Write() goes on regardless, RemoveLeftOver()
  // does not.
  bool isTaken = false;
};

// Returns when all bytes are on the disk, or with the error.
std::error_code WriteThrough(const std::string& path, std::span<const uint8_t> bytes) {
  int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
  auto lastError = [] { return std::error_code(errno, std::generic_category()); };
  if (file < 0) return lastError();
  std::error_code error;
  // One call may take only part of the bytes, and the rest is offered again. An interrupted call
  // changes nothing and is repeated.
  while (!bytes.empty() && !error) {
    ssize_t written = write(file, bytes.data(), bytes.size());
    if (written >= 0)
      bytes = bytes.subspan(static_cast<size_t>(written));
    else if (errno != EINTR)
      error = lastError();
  }
  // Must come before the rename in Write(), or a power cut could leave the new name on incomplete
  // content.
  if (!error && fsync(file) != 0) error = lastError();
  // Closing may report a late write error, but an earlier one is kept as the cause.
  if (close(file) != 0 && !error) error = lastError();
  return error;
}

}  // namespace

const std::string& PackagedFolder() { return Get().packaged; }
const std::string& PersistentFolder() { return Created(Get().persistent); }
const std::string& CacheFolder() { return Created(Get().cache); }

std::string PicturesFolder() {
  if (const char* told = std::getenv("XDG_PICTURES_DIR"); told && *told) return told;
  // The desktop lists its folders in lines like XDG_PICTURES_DIR="$HOME/Pictures".
  constexpr std::string_view kKey = "\nXDG_PICTURES_DIR=\"", kHome = "$HOME";
  // The added line break lets the key match in the first line too. As the key starts with a line
  // break, a line commented out with # does not match.
  std::string list = "\n" + ReadText(FromEnvironment("XDG_CONFIG_HOME", "/.config") + "/user-dirs.dirs").value_or("");
  size_t begin = list.find(kKey);
  if (begin == list.npos) return Home() + "/Pictures";
  begin += kKey.size();
  std::string folder = list.substr(begin, list.find('"', begin) - begin);
  while (folder.ends_with('/')) folder.pop_back();
  // With /home/ann as home, "$HOME/Bilder" becomes /home/ann/Bilder.
  return folder.starts_with(kHome) ? Home() + folder.substr(kHome.size()) : folder;
}

// An empty argument leaves its folder as it was. The getters return references to these strings,
// so a change reaches whoever still holds one.
void SetFolders(std::string packaged, std::string persistent, std::string cache) {
  if (!packaged.empty()) Get().packaged = std::move(packaged);
  if (!persistent.empty()) Get().persistent = std::move(persistent);
  if (!cache.empty()) Get().cache = std::move(cache);
}

static std::optional<Bytes> ReadUpTo(std::streamoff largest, const std::string& path) {
  std::error_code error;
  // Leaves out folders and pipes, which have no content of a known size.
  if (!fs::is_regular_file(path, error)) return {};
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  // The file was opened at its end, so the position is its size. One of exactly `largest` bytes is
  // still read.
  if (!file || file.tellg() > largest) return {};
  Bytes bytes(static_cast<size_t>(file.tellg()));
  file.seekg(0);
  // Fewer bytes than the size promised give none instead of a part. An empty file gives empty
  // bytes.
  if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()))) return {};
  return bytes;
}

std::optional<Bytes> Read(const std::string& path) { return ReadUpTo(512 << 20, path); }

std::optional<std::string> ReadText(const std::string& path) {
  auto bytes = ReadUpTo(32 << 20, path);
  if (!bytes) return {};
  return std::string(AsText(*bytes));
}

bool Write(const std::string& path, std::span<const uint8_t> bytes) {
  std::error_code error, ignored;
  if (fs::path folder = fs::path(path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
  // In the same folder, because a rename cannot cross file systems. The process number keeps
  // programs that write the same path apart.
  std::string aside = path + kUnfinished + std::to_string(getpid());
  // Who has the folder alone deletes one file. Who keeps it longer hangs, and holds up no other game.
  FolderLock writing(path, LOCK_SH, 100);
  if (!error) error = WriteThrough(aside, bytes);
  // Replaces the target in one step: a reader finds the old content or the new, never a mixture.
  if (!error) fs::rename(aside, path, error);
  // Uses its own error variable, so the message below still tells the first cause.
  if (error) fs::remove(aside, ignored);
  if (error) console::Error("cannot write " + path + ": " + error.message());
  return !error;
}
bool Write(const std::string& path, std::string_view text) { return Write(path, AsBytes(text)); }

void RemoveLeftOver(const std::string& path) {
  // Does not wait: while someone else has the folder, the file stays for a later call.
  FolderLock alone(path, LOCK_EX);
  if (alone.isTaken) Remove(path);
}

bool Replace(const std::string& from, const std::string& path) {
  std::error_code error;
  fs::rename(from, path, error);
  if (error) return console::Error("cannot write " + path + ": " + error.message()), false;
  // The new name is an entry in the folder, which needs a sync of its own to last through a power
  // cut. The rename is done by then, so failures from here on still return true.
  int folder = open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return true;
  fsync(folder);
  close(folder);
  return true;
}

bool Exists(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}
bool HasContent(const std::string& path) {
  std::error_code error;
  uintmax_t size = fs::file_size(path, error);
  return !error && size > 0;
}
// Also false when there was nothing to remove.
bool Remove(const std::string& path) {
  std::error_code error;
  return fs::remove(path, error);
}

// False only when someone else holds the lock. A file that cannot be opened, or a system without
// locks, gives true. After false the file stays open, and the next call just tries again.
bool Lock::Take(const std::string& path) {
  if (file_ < 0) file_ = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
  return file_ < 0 || flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
void Lock::Release() {
  // Closing gives up the lock, and -1 lets Take() open the file again. The file itself remains.
  if (file_ >= 0) close(std::exchange(file_, -1));
}

// Checks the path part by part: "a/b.txt" passes, while "/a", "a//b" and "a/" fail for an empty
// part and "../a" for its dots.
bool IsPlainRelative(std::string_view path) {
  if (path.empty()) return false;
  for (char c : path)
    if (c == '\\' || c == ':' || static_cast<unsigned char>(c) < 0x20) return false;
  while (true) {
    size_t slash = path.find('/');
    std::string_view part = path.substr(0, slash);
    if (part.empty() || part == "." || part == "..") return false;
    if (slash == path.npos) return true;
    path.remove_prefix(slash + 1);
  }
}

}  // namespace engine::files
