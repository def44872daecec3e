// Downloads files, either to a given path or into a cache with one copy for each address.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/Http.h"
#include "engine/Routine.h"

// Reports a request's progress once a frame until it is done.
struct DowndLoadYield : engine::Awaitable {
  std::shared_ptr<engine::HttpRequest> www;
  std::function<void(uint64_t, float)> onCompleteSize;
  DowndLoadYield(std::shared_ptr<engine::HttpRequest> request, std::function<void(uint64_t, float)> onSize);
  bool KeepWaiting() override;
};

class FileDownload : public std::enable_shared_from_this<FileDownload> {
 public:
  using Handle = std::shared_ptr<FileDownload>;
  using Progress = std::function<void(uint64_t bytes, float fraction)>;
  // Called at the end. The path is none when the download failed.
  using Cached = std::function<void(const std::string& url, const std::optional<std::string>& path)>;

  // Base addresses of the content network, each ending in "/". Scripts may change them.
  static std::string KS3Url, KS3NoneCDNUrl;

  FileDownload(std::string url, std::string savePath) : Url(std::move(url)), SavePath(std::move(savePath)) {}
  static Handle MakeKS3Download(const std::string& name, const std::string& savePath) {
    return std::make_shared<FileDownload>(KS3Url + name, savePath);
  }
  static Handle MakeKS3DownloadNoneCDN(const std::string& name, const std::string& savePath) {
    return std::make_shared<FileDownload>(KS3NoneCDNUrl + name, savePath);
  }

  std::string Url, SavePath;
  static constexpr int64_t kLargest = 256 << 20;
  int64_t Largest = kLargest;  // in bytes; a longer file fails
  bool SecureOnly = false;     // allows only https, or http to this machine; always on for the content network
  bool IsSuccess = false;
  bool CannotSave = false;  // the file could not be written, although the network was fine
  int Status = 0;           // of the answer; 0 without an answer
  bool IsTooLong = false;   // longer than `Largest`
  std::optional<std::string> ErrorMsg;

  void SetEvent(Progress progress, std::function<void(Handle)> finish);
  // The file gets its name only when it is complete.
  engine::Routine Start();
  void Do();

  // Returns the path that the file will have.
  static std::string DowndLoadWithCache(const std::string& url, Cached onResult);
  static void DowndLoadWithCacheBatch(const std::vector<std::string>& urls, Cached onResult, Progress);

 private:
  engine::Routine Run(Handle self);
  Progress onProgress;
  std::function<void(Handle)> onFinish;
};

class BatchCacheDownload : public std::enable_shared_from_this<BatchCacheDownload> {
 public:
  void Add(const std::string& url);
  // Call it once, when all addresses have been added.
  void Start();
  std::optional<std::string> GetReadyFileByUrl(const std::string& url) const;
  void AddListion(std::function<void(float fraction, bool done)> listener);
  bool IsStart = false;
  bool IsComplete() const { return IsStart && urlFileMap.size() == urlList.size(); }

 private:
  void UpdateProgress();
  std::set<std::string> urlList;
  std::map<std::string, std::optional<std::string>> urlFileMap;
  std::vector<std::function<void(float, bool)>> onProgress;
};
