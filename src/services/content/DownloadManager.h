// Creates the items of requested files and drives their loading. It can also keep the patched files up to date with a
// server, by its list "files.txt": one "path|MD5" a line.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/DownloadItem.h"
#include "core/ParseDataThread.h"
#include "engine/Component.h"

class FileDownload;

namespace resource {

class DownloadManager : public engine::Component {
 public:
  // All who ask for a file get the same item, which lives until the last of them drops it; a newer list does not change
  // it. None without a list; a file that the list does not know gives an item with an error.
  static std::shared_ptr<DownloadItem> GetDownload(const std::string& name, bool is_fastest);
  // Runs on the object that outlives every scene, from the first item on.
  void Update() override;

  // ---- the folder ----

  // Address of the server's folder, ending in "/". Empty: nothing is fetched. RONDEL_UPDATE_URL sets it.
  static std::string UpdateUrl;

  // After a change of version, first copies into the folder of patched files what it lacks of the packaged content.
  void CheckExtractResource();
  engine::Routine OnExtractResource();
  // Fetches only files that are missing or damaged. When a download fails, the old file stays.
  engine::Routine OnUpdateResource();
  static bool WriteVersion();

  static constexpr char UPDATE_DOWNLOAD[] = "UpdateDownload", UPDATE_PROGRESS[] = "UpdateProgress";
  static std::shared_ptr<FileDownload> BeginDownload(const std::string& url, const std::string& file);
  static void OnThreadCompleted(const NotiData& data);
  static bool IsDownOK(const std::string& file);
  static void OnUpdateFailed(const std::string& file) {}
  static void OnResourceInited();

 private:
  static inline std::vector<std::string> downloadFiles;
};

struct UpdateFile {
  std::string name, md5;
  // Throws with the first line that is invalid. Names that lead out of the folder are skipped, with an error in the
  // log.
  static std::vector<UpdateFile> ParseList(const std::string& text);
};

}  // namespace resource
