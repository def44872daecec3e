#include "launch/PatchManager.h"

#include <cstdlib>
#include <filesystem>

#include "config/GameConfig.h"
#include "config/LocalizationMgr.h"
#include "core/Folders.h"
#include "core/TextFormat.h"
#include "engine/BundleFetch.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Http.h"
#include "platform/PellSDKManager.h"
#include "resource/FileDownload.h"
#include "resource/VersionHelper.h"

using namespace engine;

namespace Patch {

std::string PatchManager::TextId(const char* id) { return LocalizationMgr::GetTextById(id).value_or(id); }
std::string PatchManager::TextFormat(const char* id, const std::vector<Value>& param) {
  return FormatText(TextId(id), param);
}

// Opens the store's page if RONDEL_STORE_SCHEME names a store ("market"), or else a web page, if its address is as safe
// as that of downloads.
static void OpenUpdatePage(const std::string& url) {
  const char* setting = std::getenv("RONDEL_STORE_SCHEME");
  std::string store = setting ? setting : "";
  bool isStore = !store.empty() && url.starts_with(store + "://");
  if ((!isStore && !IsTrustedAddress(url)) || !Device::OpenAddress(url, store))
    console::Warning("the update's address is not opened: " + url);
}
static std::string CannotSaveText() { return PatchManager::TextFormat("Tip_CannotSave", {files::PersistentFolder()}); }
static std::string ListFile() { return Folders::DataPath() + "filelist.txt"; }
void NoneHandler::ShowMessage(const std::string& fmt, const std::vector<Value>& param) {
  console::Info(FormatText(fmt, param));
}
void NoneHandler::ShowProgress(float fPercent) { ShowMessage("ShowProgress : {0}", {fPercent}); }
void NoneHandler::MessageBox(const std::string& message, Action onOK, Action) {
  console::Info(message);
  if (onOK) onOK();
}
void NoneHandler::OnFaile() { console::Info("ILaunchHandler OnFaile"); }

static NoneHandler noScreen;

PatchManager::PatchManager() : Handler(&noScreen) {}

void PatchManager::Show(const char* textId) { Handler->ShowMessage(TextId(textId), {}); }

std::string PatchManager::GetHotPatchUrl() {
  const std::string& own = GameConfig::Instance().VersionServer;
  return own.empty() ? PellSDKManager::GetHost() + "/phone/vreltversion" : own;
}

void PatchManager::ReadPendingList() {
  if (!files::Exists(ListFile())) return;
  try {
    patchFileList = PatchFileList::FromFile(ListFile());
  } catch (const std::exception& error) {
    console::Error(std::string("damaged filelist.txt, the server is asked anew: ") + error.what());
    files::Remove(ListFile());
    patchFileList.reset();
  }
}

Routine PatchManager::Prepare() {
  asked.clear();
  installed.clear();
  declined.clear();
  for (bool waited = false; !folderLock.Take(files::PersistentFolder() + "/patch.lock"); waited = true) {
    if (!waited) Show("Tip_OtherGamePatches");
    co_yield nullptr;
  }
  VersionHelper::Init();  // another program may have patched the folder during the wait
  LaunchManager::CheckFirstLaunch();
  RemoveLeftOvers(files::PersistentFolder());
  bool isWritable = !VersionHelper::IsNeedReInstall() || VersionHelper::ReInstall();
  LocalizationMgr::ReLoad();  // the texts so far may be those of another program's update
  if (isWritable) co_return;
  // The game can be played with an unwritable folder, but nothing that the player does is saved.
  std::optional<bool> read;
  co_yield Answer(CannotSaveText(), false, &read);
}

void PatchManager::Finish() {
  folderLock.Release();
  Handler->OnFinish();
}

// ---- one pass ----

Routine PatchManager::Start() {
  console::Info("开始热更新！");
  if (VersionHelper::MainVersion != "0.1.0") {  // developers' builds have no server
    std::string stop;
    co_yield AskServer(&stop);
    if (!stop.empty()) co_return;
  }
  if (!patchFileList || patchFileList->Files.empty()) {
    Finish();
    co_return;
  }
  int64_t total = patchFileList->TotalSize();
  if (!PellSDKManager::IsInReview() && Device::NetworkReachability() == Reachability::Carrier && total > 0) {
    std::optional<bool> agreed;
    std::string message = TextFormat("Tip_NoneWifiDownload", {Format("{0:N2}", static_cast<float>(total) / 1048576)});
    co_yield Answer(message, true, &agreed);
    if (!*agreed) {
      frame::Quit();
      co_return;
    }
  }
  co_yield DownLoadPatchFile();
}

// Shows a question and waits for a button. `answer` belongs to the calling routine, which waits for this one.
Routine PatchManager::Answer(std::string message, bool cancel, std::optional<bool>* answer) {
  auto given = std::make_shared<std::optional<bool>>();
  auto say = [given](bool value) { return [given, value] { *given = value; }; };
  Handler->MessageBox(message, say(true), cancel ? ILaunchHandler::Action(say(false)) : ILaunchHandler::Action());
  while (!*given) co_yield nullptr;
  *answer = *given;
}

// Sets `stop` when the pass ends here.
Routine PatchManager::AskServer(std::string* stop) {
  ReadPendingList();
  std::string patch = patchFileList ? patchFileList->Version : VersionHelper::PatchVersion;
  clientVersion = VersionHelper::MainVersion;
  std::string url =
      Format("{0}/{1}?client={2}&patch={3}&pl={4}&build={5}&ver={6}", GetHotPatchUrl(), plantform, clientVersion,
             EscapeUrl(patch),  // it may come from a damaged file
             PellSDKManager::GetPLName(), VersionHelper::ClientBuildNumber, VersionHelper::PackageVersion());
  auto request = std::make_shared<HttpRequest>();
  request->url = url;
  request->timeoutSeconds = 10;
  request->largest = 1 << 20;
  request->secureOnly = true;  // it decides what is downloaded
  Handler->ShowProgress(0);
  Show(PellSDKManager::IsInReview() ? "Tip_NormalLaunch" : "Tip_GetResVersion");
  request->Send();
  co_yield request;
  Handler->ShowProgress(1);

  VersionRequestResult reply;
  std::string problem = request->error;
  if (problem.empty()) try {
      reply = VersionRequestResult::FromJson(std::string(request->Text()));
    } catch (const std::exception& error) {
      problem = error.what();
    }
  if (!problem.empty()) {
    console::Warning("version server: " + problem);
    OnVersionServerError();
    *stop = problem;
    co_return;
  }
  if (!reply.Url.empty() && (reply.NeedUpdate || reply.Url != declined)) {
    std::optional<bool> open;
    // Asks again after opening the page, so that the player can go on when he returns.
    do {
      co_yield Answer(TextId("Tip_NewVersionDownload"), !reply.NeedUpdate, &open);
      if (*open) OpenUpdatePage(reply.Url);
    } while (*open && Handler != &noScreen);
    if (*open) {
      *stop = "a new program is wanted";
      co_return;
    }
    declined = reply.Url;
  }
  if (std::erase_if(reply.FileList, [this](int patch) { return installed.contains(patch); }) > 0)
    console::Warning("version server: it names patches again that are installed; the launch goes on without");
  if (reply.FileList.empty()) co_return;
  bool failed = false;
  co_yield DownLoadVersionPatchList(reply.FileList, &failed);
  if (failed) *stop = "a list is missing";
}

Routine PatchManager::DownLoadVersionPatchList(std::vector<int> numbers, bool* failed) {
  if (!PellSDKManager::IsInReview()) Show("Tip_GetPatchFileList");
  Handler->ShowProgress(0);
  for (size_t i = 0; i < numbers.size(); ++i) {
    std::string name = Format("patch/{0}/{1}/{2}/filelist.txt", plantform, clientVersion, numbers[i]);
    // Written to another file first, because the pending list must survive until both are merged.
    std::string aside = ListFile() + kPart;
    auto download = FileDownload::MakeKS3Download(name, aside);
    download->Largest = 8 << 20;
    co_yield download->Start();
    std::optional<PatchFileList> list;
    if (download->IsSuccess) try {
        list = PatchFileList::FromFile(aside);
      } catch (const std::exception& error) {
        console::Error(name + ": " + error.what());
      }
    files::Remove(aside);
    if (!list) {
      OnDownloadFileFaile(name, download->CannotSave);
      *failed = true;
      co_return;
    }
    asked.insert(numbers[i]);
    const bool isFirst = !patchFileList;
    if (!isFirst) list->MergeFrom(*patchFileList);
    patchFileList = std::move(list);
    // The first list stays on the disk even without files: a server that is asked again hears of its version.
    if (isFirst)
      files::Write(ListFile(), patchFileList->ToJson());
    else
      UpdateVersionFile();
    Handler->ShowProgress(static_cast<float>(i) / static_cast<float>(numbers.size()));
  }
}

// Also true for files of an earlier patch, so that a repeated patch fetches only damaged files.
static bool IsInPlace(const PatchFile& file) {
  std::error_code error;
  std::string target = Folders::DataPath() + file.FileName;
  return std::filesystem::file_size(target, error) == static_cast<uintmax_t>(file.FileSize) && !error &&
         Md5OfFile(target) == file.FileMD5;
}

Routine PatchManager::DownLoadPatchFile() {
  ClearBundleCache();
  auto total = static_cast<uint64_t>(patchFileList->TotalSize());
  uint64_t done = 0;
  int tries = 0;
  while (patchFileList && !patchFileList->Files.empty()) {
    const PatchFile file = patchFileList->Files.back();
    const auto size = static_cast<uint64_t>(file.FileSize);
    std::string target = Folders::DataPath() + file.FileName, aside = target + kPart;
    bool arrived = false, whole = false, cannotSave = false, outdated = false;
    if (!files::IsPlainRelative(file.FileName)) {
      console::Error("refused: the patch names a file outside of the data folder: " + file.FileName);
      outdated = true;
    } else if (IsInPlace(file)) {
      arrived = whole = true;
      OnDownLoadProgress(done + size, total);
      co_yield nullptr;
    } else {
      auto download = FileDownload::MakeKS3Download(file.FileUrl, aside);
      if (file.FileSize > 0) download->Largest = file.FileSize;
      download->SetEvent([this, done, total](uint64_t bytes, float) { OnDownLoadProgress(done + bytes, total); }, {});
      co_yield download->Start();
      arrived = download->IsSuccess;
      cannotSave = download->CannotSave;
      outdated = download->Status >= 400 || download->IsTooLong;
      whole = arrived && Md5OfFile(aside) == file.FileMD5;
      if (arrived && !whole) console::Warning("wrong checksum: " + file.FileName);
      std::error_code ignored;
      if (whole && std::filesystem::is_directory(target, ignored)) std::filesystem::remove_all(target, ignored);
      if (whole && !files::Replace(aside, target)) arrived = whole = false, cannotSave = true;
      files::Remove(whole ? target + ".damaged" : aside);
    }
    if (!arrived || (!whole && ++tries >= kTries)) {
      console::Warning("下载热更新文件失败 : " + file.FileName);
      // The files on the network no longer match the list, or the list is wrong: ask the server for everything that is
      // needed now.
      if (arrived || outdated || cannotSave) {
        patchFileList.reset();
        asked.clear();
        VersionHelper::TakeBack();
      }
      OnDownloadFileFaile(file.FileName, cannotSave);
      co_return;
    }
    if (!whole) continue;
    tries = 0;
    patchFileList->Files.pop_back();
    done += size;
    UpdateVersionFile();
  }
  installed.merge(asked);
  Handler->ShowProgress(0);
  LocalizationMgr::ReLoad();
  co_yield Start();
}

// Keeps the list of missing files on the disk up to date. When nothing is missing, the new version is in force.
void PatchManager::UpdateVersionFile() {
  if (!patchFileList) return;
  if (!patchFileList->Files.empty()) {
    files::Write(ListFile(), patchFileList->ToJson());
    return;
  }
  VersionHelper::PatchVersion = patchFileList->Version;
  VersionHelper::UpdateVersionFile();
  files::Remove(ListFile());
  patchFileList.reset();
}

void PatchManager::OnDownLoadProgress(uint64_t done, uint64_t total) {
  uint64_t shown = std::min(done, total);
  if (!PellSDKManager::IsInReview())
    Handler->ShowMessage("{0:N3}M/{1:N3}M", {static_cast<float>(shown) / 1048576, static_cast<float>(total) / 1048576});
  Handler->ShowProgress(total ? static_cast<float>(shown) / static_cast<float>(total) : 1);
}

void PatchManager::OnVersionServerError() {
  Handler->MessageBox(TextId("Tip_ConnectVerServerFaile"), [this] { Handler->StartTask(Start()); }, {});
}
void PatchManager::OnDownloadFileFaile(const std::string&, bool cannotSave) {
  Handler->MessageBox(cannotSave ? CannotSaveText() : TextId("Tip_DownloadFileFaile"),
                      [this] { Handler->StartTask(Start()); }, {});
}

void PatchManager::OnNewClientVersion(const std::string& url, bool) {
  Handler->MessageBox(TextId("Tip_NewVersionDownload"), [url] { OpenUpdatePage(url); }, {});
}

// ---- the launch ----

PatchManager& LaunchManager::patchMgr() {
  static PatchManager manager;
  return manager;
}

void LaunchManager::SetHandler(ILaunchHandler* screen) { patchMgr().Handler = screen ? screen : &noScreen; }

void LaunchManager::CheckFirstLaunch() {
  IsFristLaunch = !files::Exists(VersionHelper::VersionFilePath()) || VersionHelper::IsNeedReInstall();
}

Routine LaunchManager::StartHotPatch() { co_yield patchMgr().Start(); }

Routine LaunchManager::Begin() {
  std::error_code ignored;
  std::filesystem::remove_all(Folders::DataPath() + "screenshot", ignored);
  patchMgr().Handler->ShowProgress(1);
  patchMgr().Handler->ShowMessage(PatchManager::TextId("Tip_NormalLaunch"), {});
  co_yield patchMgr().Prepare();
  patchMgr().Handler->ShowProgress(1);
  co_yield StartHotPatch();
}

}  // namespace Patch
