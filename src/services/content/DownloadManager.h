// Makes the items of the files that are asked for, and drives what loads. It can also keep a folder of content up to
// date, by the list "files.txt" of a server: "path|MD5", one file a line.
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
  // One item for each file, however many ask for it: it ends with the last of them, and until then a newer list does
  // not touch it. None without a list; a file that the list does not know gives a lost item.
  static std::shared_ptr<DownloadItem> GetDownload(const std::string& name, bool is_fastest);
  // On the object that outlives every scene, as soon as there is an item.
  void Update() override;

  // ---- the folder ----

  // Address of the server's folder, ending in "/". Empty: nothing is fetched. RONDEL_UPDATE_URL sets it.
  static std::string UpdateUrl;
  // Not the one of the hot patch, which has a "version.txt" of its own.
  static std::string DataFolder();

  // After a change of version the folder is filled from the packaged content first.
  void CheckExtractResource();
  engine::Routine OnExtractResource();
  // Files that are whole are not fetched again. One that fails stays as it was.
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
  // Throws with the line that is none. Names that lead out of the folder are passed over, with an error in the log.
  static std::vector<UpdateFile> ParseList(const std::string& text);
};

}  // namespace resource
