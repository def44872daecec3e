// DownloadManager's folder of content: filled from the package, then brought up to date.
#include "content/DownloadManager.h"
#include "core/App.h"
#include "core/DateTime.h"
#include "core/Folders.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "resource/FileDownload.h"
#include "resource/PatchFiles.h"
#include "resource/ResourceManager.h"
#include "resource/VersionHelper.h"
#include "scripting/LuaManager.h"

using namespace engine;
using Patch::VersionHelper;

namespace resource {

// The list has the same name in the package, in the data folder and at UpdateUrl.
constexpr char kList[] = "files.txt";

// Without the variable the address is empty, and OnUpdateResource then fetches nothing and goes on
// to OnResourceInited. File names are appended directly, so the address has to end with its
// separator.
static std::string UrlSetting() {
  const char* value = std::getenv("RONDEL_UPDATE_URL");
  return value ? value : "";
}
std::string DownloadManager::UpdateUrl = UrlSetting();

// The hot patch keeps its own "version.txt" in the same folder.
static std::string VersionFile() { return Folders::DataPath() + "files-version.txt"; }

// Each line is "name|md5", and blank lines are skipped. A checksum that is not 32 lower-case hex
// digits, or is absent, throws and so rejects the whole list.
std::vector<UpdateFile> UpdateFile::ParseList(const std::string& text) {
  std::vector<UpdateFile> list;
  for (const std::string& line : StringUtils::Split(text, '\n')) {
    if (StringUtils::Trim(line).empty()) continue;
    auto fields = StringUtils::Split(line, '|');
    UpdateFile file{StringUtils::Trim(fields[0]), fields.size() > 1 ? StringUtils::Trim(fields[1]) : ""};
    if (file.md5.size() != 32 || file.md5.find_first_not_of("0123456789abcdef") != file.md5.npos)
      throw std::runtime_error(std::string(kList) + " has a wrong line: " + line);
    // The name is later appended to the path of the data folder, so it has to be relative and stay
    // inside. Unlike a wrong checksum, a refused name costs only its own line.
    if (files::IsPlainRelative(file.name))
      list.push_back(std::move(file));
    else
      console::Error(std::string("refused: ") + kList + " names a file outside of its folder: " + line);
  }
  return list;
}

void DownloadManager::CheckExtractResource() {
  // A version file that cannot be read compares as different, so the first start unpacks the
  // package.
  bool isCurrent = files::ReadText(VersionFile()) == VersionHelper::GetVersionString();
  StartRoutine(isCurrent ? OnUpdateResource() : OnExtractResource());
}
bool DownloadManager::WriteVersion() { return files::Write(VersionFile(), VersionHelper::GetVersionString()); }

// Copies the package's files into the data folder, at most one in a frame, and then starts the
// update. Files that are already there are passed over without waiting for a frame.
Routine DownloadManager::OnExtractResource() {
  std::string target = Folders::DataPath(), source = Folders::AppContentPath();
  auto text = files::ReadText(source + kList);
  if (!text) throw std::runtime_error("cannot read " + source + kList);
  auto list = UpdateFile::ParseList(*text);  // throws before any file is touched
  files::Write(target + kList, *text);
  co_yield EndOfFrame();
  for (const UpdateFile& file : list) {
    // A patched copy is newer than the package: the folder is emptied when another build is installed.
    if (files::Exists(target + file.name)) continue;
    auto bytes = files::Read(source + file.name);
    // As the version is written last, an interrupted copy starts anew the next time.
    if (!bytes || !files::Write(target + file.name, *bytes)) throw std::runtime_error("cannot unpack " + file.name);
    co_yield EndOfFrame();
  }
  co_yield Seconds(0.1f);
  WriteVersion();
  StartRoutine(OnUpdateResource());
}

// The check for existence comes first, so that no checksum is taken of an absent file.
static bool IsWhole(const std::string& path, const std::string& md5) {
  return files::Exists(path) && Md5OfFile(path) == md5;
}

// Fetches the current list, compares each file with its checksum and loads those that differ, one
// after the other. With no address the list stays empty and the loop has nothing to do.
Routine DownloadManager::OnUpdateResource() {
  std::vector<UpdateFile> list;
  std::string stamp = "?v=" + DateTime::Now().Format("yyyymmddhhmmss");  // an address that no proxy has cached
  if (!UpdateUrl.empty()) {
    std::string url = UpdateUrl + kList + stamp;
    console::Warning("LoadUpdate---->>>" + url);
    auto request = FileManager::Fetch(url);
    co_yield request;
    // A failed request and an unreadable list both end up in this text, so that one branch below
    // handles them.
    std::string problem = request->error;
    if (problem.empty()) try {
        list = UpdateFile::ParseList(std::string(request->Text()));
      } catch (const std::exception& error) {
        problem = error.what();
      }
    // Without a list the routine ends here and does not call OnResourceInited. A single file that
    // fails further down is reported by name, but the remaining files and OnResourceInited still
    // get their turn.
    if (!problem.empty()) {
      console::Error("no update: " + problem);
      OnUpdateFailed("");
      co_return;
    }
    // Stored only after it has been parsed, so a damaged answer does not replace the list in the
    // folder.
    files::Write(Folders::DataPath() + kList, request->data);
  }
  for (const UpdateFile& file : list) {
    // The download is written next to the real file, which keeps its old content until the new one
    // has the right checksum.
    std::string path = Folders::DataPath() + file.name, aside = path + Patch::kPart;
    if (IsWhole(path, file.md5)) continue;
    // It had been downloaded before the program was ended.
    if (IsWhole(aside, file.md5) && files::Replace(aside, path)) continue;
    console::Info(UpdateUrl + file.name + stamp);
    // While ErrorMsg is unset the download is still running. An empty message also means failure,
    // and then the HTTP status is what gets logged.
    auto download = BeginDownload(UpdateUrl + file.name + stamp, aside);
    while (!download->IsSuccess && !download->ErrorMsg) co_yield EndOfFrame();
    // The order matters: Replace comes last, so that only a completed download with the listed
    // checksum takes the place of the old file.
    if (IsDownOK(aside) && IsWhole(aside, file.md5) && files::Replace(aside, path)) continue;
    console::Error("not updated: " + file.name + "|" + file.md5 + ": " +
                   (download->IsSuccess           ? "the file has another checksum"
                    : download->ErrorMsg->empty() ? "HTTP " + std::to_string(download->Status)
                                                  : *download->ErrorMsg));
    files::Remove(aside);
    OnUpdateFailed(file.name);
  }
  Patch::RemoveLeftOvers(Folders::DataPath());
  co_yield EndOfFrame();
  OnResourceInited();
}

std::shared_ptr<FileDownload> DownloadManager::BeginDownload(const std::string& url, const std::string& file) {
  auto download = std::make_shared<FileDownload>(url, file);
  download->SecureOnly = true;
  // Forgets an earlier download to the same path; otherwise IsDownOK could answer for that one.
  // This, like the handler, has to be in place before Do starts the transfer.
  std::erase(downloadFiles, file);
  download->SetEvent({}, [](const FileDownload::Handle& done) {
    if (done->IsSuccess) OnThreadCompleted({UPDATE_DOWNLOAD, done->SavePath});
  });
  download->Do();
  return download;
}
void DownloadManager::OnThreadCompleted(const NotiData& data) {
  if (data.evName == UPDATE_DOWNLOAD) downloadFiles.push_back(data.evParam.ToText());
}
// Says only that the transfer to this path has succeeded; the content is checked by IsWhole.
bool DownloadManager::IsDownOK(const std::string& file) {
  return std::find(downloadFiles.begin(), downloadFiles.end(), file) != downloadFiles.end();
}

void DownloadManager::OnResourceInited() {
  // The scripts start from the callback, so InitStart does not run before Initialize has reported
  // back.
  LuaSystem::ResourceManager::Initialize([] {
    console::Info("Initialize OK!!!");
    if (App::luaManager) App::luaManager->InitStart();
  });
}

}  // namespace resource
