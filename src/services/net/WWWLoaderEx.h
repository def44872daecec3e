// A download that does not give up at once: a request that fails or stands still is made anew, several times at each
// address, and then at a second address. Ask IsDone once a frame; that drives it.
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

  // Both begin at once. The size in bytes serves GetLoaded only; 0: unknown. Then come addresses of the same server,
  // separated by commas, for the case that the URL fails. With `secure_only` nothing comes over plain http, except from
  // this machine: for what will be run or trusted, because nothing is checked here.
  WWWLoaderEx(const std::string& url, int total_size, const std::string& backup_ip, bool secure_only = false);
  // First at this address, then at the one that the URL names. The form, as "key=value&...", may be empty.
  WWWLoaderEx(const std::string& url, const std::string& ip, const std::string& form);
  WWWLoaderEx(const WWWLoaderEx&) = delete;
  ~WWWLoaderEx() { Dispose(); }

  // With success or with a final error.
  bool IsDone();
  bool HasError() const { return !_error.empty(); }
  const std::string& Error() const { return _error; }
  void SetError(const std::string& err);
  // None after Dispose.
  engine::Bytes* Bytes() const { return _www ? &_www->data : nullptr; }
  std::string Text() const { return _www ? std::string(_www->Text()) : ""; }

  const std::string& Url() const { return _cur_url; }
  const std::shared_ptr<engine::HttpRequest>& www() const { return _www; }
  // In bytes; all of them once it is done, also after an error.
  float GetLoaded() const;
  float GetTotal() const { return static_cast<float>(_total_size); }
  // Ends the request. What has been said of the outcome stays.
  void Dispose();

  std::string ToString() const;
  std::string GetWWWDumpInfo() const;

  // Another one every ten seconds.
  static int GetRandowVersion();
  // Names of their own for each version, so that no proxy answers with an older file. Only over plain http.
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

  std::string _param_url, _used_url, _cur_url;  // as given, of the present address, of the present attempt
  int _total_size = 0;
  std::string _form;
  bool _secure_only = false;
  std::string _backup_ip, _backup_host;  // what is left to try
  std::string _host;                     // for the "host" header, where the URL holds an address instead
  int _retry = 0;
  // A network keeps real time, also where frames have a fixed one.
  using Clock = std::chrono::steady_clock;
  Clock::time_point _time_start, _last_time;  // of the attempt, and of its last progress
  int64_t _last_received = 0;                 // not the fraction: the length may be unknown
  std::shared_ptr<engine::HttpRequest> _www;
  bool _is_done = false;
  std::string _error;
};
