// A download that tries again: a request that fails or stands still is repeated several times at each address. Ask
// IsDone once a frame, because that drives it.
#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "engine/Http.h"

class WWWLoaderEx {
 public:
  static inline bool EnableInfo = false, EnableError = true;  // what it logs
  static inline float TimeOut = 10;                           // longest time without progress, in seconds
  static inline int MaxRetry = 5;                             // attempts at each address

  // Both constructors start the download. `total_size` in bytes is only for GetLoaded; 0: unknown. `backup_ip` lists
  // other addresses of the same server, separated by commas, to use when the URL fails. `secure_only` allows plain http
  // from this machine only: for content that will be run or trusted, because nothing is checked here.
  WWWLoaderEx(const std::string& url, int total_size, const std::string& backup_ip, bool secure_only = false);
  // Tries this address first, then the one that the URL names. `form` is "key=value&..." or empty.
  WWWLoaderEx(const std::string& url, const std::string& ip, const std::string& form);
  WWWLoaderEx(const WWWLoaderEx&) = delete;
  ~WWWLoaderEx() { Dispose(); }
  // What both constructors do. Called later, it begins anew with another file.
  void Init(const std::string& url, const std::string& ip, int total_size, const std::string& form,
            const std::string& backup_ip);

  // True after success and after a final error.
  bool IsDone();
  bool HasError() const { return !_error.empty(); }
  const std::string& Error() const { return _error; }
  void SetError(const std::string& err);
  // None after Dispose.
  engine::Bytes* Bytes() const { return _www ? &_www->data : nullptr; }
  std::string Text() const { return _www ? std::string(_www->Text()) : ""; }

  // 2 for most files, 4 for those that somebody waits for.
  int Priority() const { return _priority; }
  void SetPriority(int priority);

  const std::string& Url() const { return _cur_url; }
  const std::shared_ptr<engine::HttpRequest>& www() const { return _www; }
  // Bytes loaded. Once it is done this is the total size, even after an error.
  float GetLoaded() const;
  float GetTotal() const { return static_cast<float>(_total_size); }
  // Ends the request. A result that was already reported stays.
  void Dispose();

  std::string ToString() const;
  std::string GetWWWDumpInfo() const;

  // A number that changes every ten seconds.
  static int GetRandowVersion();
  // Adds the version to the file's address, so that no proxy answers with an older file. Only for plain http.
  static std::string GetVersionedUrl(const std::string& basepath, const std::string& rel_pathname,
                                     const std::string& version);
  static std::string GetVersionedUrl(const std::string& url);

 private:
  bool StartLoad();
  bool NextAddress();
  void CheckIsDone();

  const bool enable_info = EnableInfo, enable_error = EnableError;
  const float time_out = TimeOut;
  const int max_retry = MaxRetry;

  std::string _param_url, _used_url, _cur_url;  // as given; the present address; the present attempt
  int _total_size = 0;
  std::string _form;
  const bool _secure_only = false;
  std::string _backup_ip, _backup_host;  // what is left to try
  std::string _host;                     // for the "host" header, where the URL holds an address instead
  int _retry = 0;
  // Real time, because the network does not follow frames of a fixed length.
  using Clock = std::chrono::steady_clock;
  Clock::time_point _time_start, _last_time;  // of the attempt, and of its last progress
  int64_t _last_received = 0;                 // not the fraction: the length may be unknown
  std::shared_ptr<engine::HttpRequest> _www;
  int _priority = 2;
  bool _is_done = false;
  std::string _error;
};
