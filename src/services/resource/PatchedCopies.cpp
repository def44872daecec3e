/*
 * Picks between a patched file in the data folder and the packaged one, and falls back to the
 * packaged one when a copy turns out damaged. Has makes the choice, and Url, Refuse, Fetch and
 * Read go by it. Refusing a copy makes Has false for that name, so the next look-up leads to the
 * packaged file; the retries rely on this to end.
 */
#include "resource/PatchedCopies.h"

#include <filesystem>
#include <set>

#include "core/Folders.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/SceneLoading.h"
#include "resource/VersionHelper.h"

using namespace engine;

static std::set<std::string> immovable;  // damaged copies that could not be renamed
static bool allRefused = false;

// A folder does not count as a copy: renaming it would take all patched files in it away.
bool PatchedCopies::Has(const std::string& name) {
  std::error_code failure;
  return !allRefused && !immovable.contains(name) &&
         std::filesystem::is_regular_file(Folders::DataPath() + name, failure);
}

std::string PatchedCopies::Url(const std::string& name) {
  return (Has(name) ? Folders::HotPatchAssertWWWPatch() : Folders::PacketAssertWWWPath()) + name;
}

bool PatchedCopies::Refuse(const std::string& name, const std::string& problem) {
  if (!Has(name)) return false;
  std::string copy = Folders::DataPath() + name;
  std::error_code failure;
  // If the rename fails, the name is remembered instead, so that Has turns false in both cases.
  std::filesystem::rename(copy, copy + ".damaged", failure);
  if (failure) immovable.insert(name);
  console::Error(name + ": " + problem + "; put aside as " + copy + ".damaged, the packaged one is used");
  Patch::VersionHelper::TakeBack();
  return true;
}

// Ignores files that the game itself keeps in the folder.
static bool HasAny() {
  static const std::set<std::string> own = {"version.txt",       "filelist.txt", "files.txt",
                                            "files-version.txt", "icon.png",     "share.png"};
  std::error_code failure;
  for (std::filesystem::recursive_directory_iterator at(Folders::DataPath(), failure), end; !failure && at != end;
       at.increment(failure)) {
    if (at->path().filename() == Folders::kOwn) at.disable_recursion_pending();
    if (at->is_regular_file(failure) && at->path().extension() != ".damaged" && !own.contains(at->path().filename()))
      return true;
  }
  return false;
}

bool PatchedCopies::RefuseAll(const std::string& problem) {
  if (allRefused || !HasAny()) return false;
  allRefused = true;
  console::Error(problem + "; this start does without all patched files");
  Patch::VersionHelper::TakeBack();
  return true;
}

Routine PatchedCopies::Fetch(std::string name, std::string hash, uint32_t checksum,
                             std::shared_ptr<BundleFetch>* fetch) {
  // With a damaged copy the first pass uses the patched address, Refuse changes what Url gives,
  // and the second pass uses the packaged one. If that fails too, Refuse does nothing, the address
  // stays the same and the loop ends with the last failed fetch in *fetch.
  for (std::string url; url != Url(name);) {
    url = Url(name);
    *fetch = FetchBundle(url, name, hash, checksum);
    co_yield *fetch;
    if (checksum != 0 && !(*fetch)->bundle) {
      console::Warning(name + ": " + (*fetch)->error + "; once more without its checksum");
      *fetch = FetchBundle(url, name, hash);
      co_yield *fetch;
    }
    if ((*fetch)->bundle) co_return;
    Refuse(name, (*fetch)->error);
  }
}

bool PatchedCopies::Read(const std::string& name, const std::string& builtin,
                         const std::function<void(const std::string&)>& take) {
  // `take` can run twice, first with the patched text and then with the built-in one, so it must
  // cope with what a failed first run left behind.
  if (Has(name)) try {
      auto text = files::ReadText(Folders::DataPath() + name);
      if (!text) throw std::runtime_error("it cannot be read");
      take(*text);
      return true;
    } catch (const std::exception& error) {
      Refuse(name, error.what());
    }
  auto* asset = resources::Load<TextAsset>(builtin);
  if (asset) take(asset->text);
  return asset != nullptr;
}
