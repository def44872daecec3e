#include "resource/FileDownload.h"

#include "core/Immortal.h"
#include "core/MyExpception.h"
#include "engine/Console.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/RoutineValues.h"
#include "engine/Types.h"

using namespace engine;

// Where updates are. As downloads are run as scripts, the address must begin with https or name this machine.
static std::string ContentAddress() {
  const char* value = std::getenv("RONDEL_CONTENT_URL");
  std::string address = value && *value ? value : "https://localhost";
  return address.ends_with('/') ? address : address + "/";
}
std::string FileDownload::KS3Url = ContentAddress();
std::string FileDownload::KS3NoneCDNUrl = ContentAddress();

DowndLoadYield::DowndLoadYield(std::shared_ptr<HttpRequest> request, std::function<void(uint64_t, float)> onSize)
    : www(std::move(request)), onCompleteSize(std::move(onSize)) {
  if (www) www->Send();
}
bool DowndLoadYield::KeepWaiting() {
  if (!www) return false;
  // One that fails is not called again, and the wait goes on.
  if (onCompleteSize && !Guarded([this] { onCompleteSize(static_cast<uint64_t>(www->received), www->progress); }))
    onCompleteSize = nullptr;
  return !www->isDone;
}

static std::shared_ptr<HttpRequest> RequestFor(const std::string& url, int64_t largest = FileDownload::kLargest) {
  auto request = std::make_shared<HttpRequest>();
  request->url = url;
  request->largest = largest;
  request->secureOnly = url.starts_with(FileDownload::KS3Url) || url.starts_with(FileDownload::KS3NoneCDNUrl);
  return request;  // the transfer handles compression by itself
}

void FileDownload::SetEvent(Progress progress, std::function<void(Handle)> finish) {
  onProgress = std::move(progress);
  onFinish = std::move(finish);
}

Routine FileDownload::Start() { return Run(shared_from_this()); }

// Keeps itself alive, because the caller may drop it during the download.
Routine FileDownload::Run(Handle self) {
  auto request = RequestFor(Url, Largest);
  request->secureOnly |= SecureOnly;
  co_yield std::make_shared<DowndLoadYield>(request, onProgress);
  Status = request->status;
  IsTooLong = request->tooLong;
  bool arrived = request->Succeeded();
  IsSuccess = arrived && files::Write(SavePath, request->data);
  CannotSave = arrived && !IsSuccess;
  if (!IsSuccess) {
    ErrorMsg = CannotSave ? "cannot write " + SavePath : Status >= 400 ? std::string(request->Text()) : request->error;
    console::Warning(*ErrorMsg);
  }
  if (onFinish) onFinish(self);
}

void FileDownload::Do() { Immortal::StartCoroutine(Start()); }

// ---- cache ----

static Routine LoadIntoCache(std::string url, std::string path, FileDownload::Cached onResult) {
  bool success = files::HasContent(path);
  if (success) {
    co_yield EndOfFrame();
  } else {
    auto request = RequestFor(url);
    request->Send();
    co_yield request;
    success = request->Succeeded() && request->status < 400 && files::Write(path, request->data);
    if (!success) {
      console::Warning(request->status >= 400 ? std::string(request->Text()) : request->error);
      console::Warning("文件下载失败 =>" + url);
    }
  }
  if (onResult) onResult(url, success ? std::optional(path) : std::nullopt);
}

std::string FileDownload::DowndLoadWithCache(const std::string& url, Cached onResult) {
  std::string path = files::CacheFolder() + "/file_download_cache/" + engine::Md5Hex(url);
  Immortal::StartCoroutine(LoadIntoCache(url, path, std::move(onResult)));
  return path;
}
void FileDownload::DowndLoadWithCacheBatch(const std::vector<std::string>& urls, Cached onResult, Progress) {
  for (const std::string& url : urls) DowndLoadWithCache(url, onResult);
}

void BatchCacheDownload::Add(const std::string& url) {
  if (!url.empty()) urlList.insert(url);
}
void BatchCacheDownload::Start() {
  IsStart = true;
  if (urlList.empty()) return UpdateProgress();
  for (const std::string& url : urlList)
    FileDownload::DowndLoadWithCache(
        url, [self = shared_from_this()](const std::string& from, const std::optional<std::string>& path) {
          self->urlFileMap[from] = path;
          self->UpdateProgress();
        });
}
std::optional<std::string> BatchCacheDownload::GetReadyFileByUrl(const std::string& url) const {
  auto found = urlFileMap.find(url);
  return found == urlFileMap.end() ? std::nullopt : found->second;
}
void BatchCacheDownload::AddListion(std::function<void(float, bool)> listener) {
  if (!listener) return;
  onProgress.push_back(std::move(listener));
  if (IsStart) UpdateProgress();
}
void BatchCacheDownload::UpdateProgress() {
  float fraction = urlList.empty() ? 1 : static_cast<float>(urlFileMap.size()) / static_cast<float>(urlList.size());
  bool done = urlFileMap.size() == urlList.size();
  for (size_t i = 0; i < onProgress.size(); ++i) Guarded([&, listener = onProgress[i]] { listener(fraction, done); });
}

static void DescribeDownloads() {
  using F = FileDownload;
  using B = BatchCacheDownload;
  Describe<F>("FileDownload")
      .Constructor<std::string, std::string>()
      .StaticField("KS3Url", &F::KS3Url)
      .StaticField("KS3NoneCDNUrl", &F::KS3NoneCDNUrl)
      .Field("Url", &F::Url)
      .Field("SavePath", &F::SavePath)
      .Field("IsSuccess", &F::IsSuccess)
      .Field("ErrorMsg", &F::ErrorMsg)
      .Static("MakeKS3Download", &F::MakeKS3Download)
      .Static("MakeKS3DownloadNoneCDN", &F::MakeKS3DownloadNoneCDN)
      .Static("DowndLoadWithCache", &F::DowndLoadWithCache)
      .Static("DowndLoadWithCacheBatch", &F::DowndLoadWithCacheBatch)
      .Operation("SetEvent", &F::SetEvent)
      .Operation("Start", &F::Start)
      .Operation("Do", &F::Do);
  Describe<B>("BatchCacheDownload")
      .Constructor<>()
      .Field("IsStart", &B::IsStart)
      .Property("IsComplete", &B::IsComplete)
      .Operation("Add", &B::Add)
      .Operation("Start", &B::Start)
      .Operation("GetReadyFileByUrl", &B::GetReadyFileByUrl)
      .Operation("AddListion", &B::AddListion);
}
static const engine::Description kDownloadsTypes(&DescribeDownloads);
