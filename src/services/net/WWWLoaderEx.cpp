/*
 * Loads one file over HTTP and keeps trying until it arrives, a final error comes or the addresses
 * run out. Init stores the addresses and starts the first attempt. After that the download moves
 * on only when IsDone is called, because CheckIsDone is what looks at the request and decides
 * between waiting, success, another attempt and failure. StartLoad replaces _www for each attempt,
 * so a pointer to the request's bytes that was taken before the end can go stale.
 */
#include "net/WWWLoaderEx.h"

#include <algorithm>

#include "core/DateTime.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "net/NetworkUtils.h"

static bool IsPlainHttp(const std::string& url) { return url.starts_with("http://"); }

WWWLoaderEx::WWWLoaderEx(const std::string& url, int total_size, const std::string& backup_ip, bool secure_only)
    : _secure_only(secure_only) {
  Init(url, "", total_size, "", backup_ip);
}
WWWLoaderEx::WWWLoaderEx(const std::string& url, const std::string& ip, const std::string& form) {
  Init(url, ip, 0, form, "");
}

void WWWLoaderEx::Init(const std::string& url, const std::string& ip, int total_size, const std::string& form,
                       const std::string& backup_ip) {
  _param_url = _used_url = url;
  _total_size = total_size;
  _form = form;
  _backup_ip = backup_ip;
  _backup_host.clear();
  _host.clear();
  _retry = 0;
  _is_done = false;
  _error.clear();
  // _backup_host has two uses: it supplies the name for the host header, and while it is not empty
  // NextAddress knows that the URL as given is still to be tried.
  if (!ip.empty()) {
    _used_url = NetworkUtils::ReplaceHost2Ip(url, ip, _backup_host);
    _host = _backup_host;
    Log::LogInfo("WWWLoaderEx.Init, backup_host:{0}, used_url:{1}", _backup_host, _used_url);
  }
  StartLoad();
}

// Starts the next attempt; false when there is none left.
bool WWWLoaderEx::StartLoad() {
  // _retry counts the attempts at the present address. With max_retry 5 the sixth call moves on
  // and counts from 1 again, so one further address allows ten attempts in all.
  if (_retry >= max_retry && !NextAddress()) return false;
  ++_retry;
  _last_time = _time_start = Clock::now();
  _last_received = 0;
  _cur_url = _used_url;
  // A repeat gets a URL of its own, so that a cache on the way does not answer with the same bad
  // reply: the second attempt at "a?x=1" asks for "a?x=1&_retry=2". The suffix goes onto a fresh
  // copy of _used_url, so suffixes do not pile up.
  if (_retry >= 2 && IsPlainHttp(_cur_url))
    _cur_url += (_cur_url.find('?') == _cur_url.npos ? "?_retry=" : "&_retry=") + std::to_string(_retry);
  Dispose();
  _www = std::make_shared<engine::HttpRequest>();
  _www->url = _cur_url;
  _www->body = _form;
  if (!_host.empty()) _www->headers = {{"host", _host}};
  _www->secureOnly = _secure_only;
  _www->stallSeconds = 0;  // CheckIsDone watches
  _www->largest = 256 << 20;
  _www->SetPriority(_priority);
  _www->Send();
  if (enable_info) Log::LogInfo("start WWW, url:{0}", _cur_url);
  return true;
}

bool WWWLoaderEx::NextAddress() {
  // Each source is emptied once it is taken, so it cannot be offered twice and the attempts come
  // to an end. The spare address goes before the original URL.
  if (!_backup_ip.empty()) {
    _used_url = NetworkUtils::ReplaceHost2Ip(_param_url, _backup_ip, _host);
    Log::LogInfo("WWWLoaderEx, use backup ip. param_url:{0}, backup_ip:{1}, url2:{2}, host:{3}", _param_url, _backup_ip,
                 _used_url, _host);
    _backup_ip.clear();
  } else if (!_backup_host.empty()) {
    Log::LogInfo("WWWLoaderEx, use backup host. param_url:{0}", _param_url);
    _used_url = _param_url;
    _backup_host.clear();
    _host.clear();
  } else {
    return false;
  }
  _retry = 0;
  return true;
}

bool WWWLoaderEx::IsDone() {
  if (!_is_done) CheckIsDone();
  return _is_done;
}

static float SecondsBetween(std::chrono::steady_clock::time_point from, std::chrono::steady_clock::time_point to) {
  return std::chrono::duration<float>(to - from).count();
}

// True for errors that another attempt would meet again.
static bool IsFinal(const std::string& error) {
  return error.starts_with("404") || error.starts_with("403") || error.starts_with("Couldn't open file") ||
         error.find("Host not found") != error.npos;
}

void WWWLoaderEx::CheckIsDone() {
  if (!_www) return SetError("www is null");
  auto now = Clock::now();
  if (!_www->isDone) {
    // The exchange stores the new count and gives back the old one. Bytes that arrived since the
    // last call restart the wait, so a slow download that still moves is not cut off.
    if (std::exchange(_last_received, _www->received) != _www->received)
      _last_time = now;
    else if (SecondsBetween(_last_time, now) >= time_out && !StartLoad())
      SetError("time out");
    return;
  }
  if (_www->Succeeded()) {
    _is_done = true;
    if (enable_info) Log::LogInfo("loaded WWW, time:{0}, url:{1}", SecondsBetween(_time_start, now), _cur_url);
    return;
  }
  // Copied first, because StartLoad lets go of this request.
  std::string error = _www->error;
  if (enable_error) Log::LogWarning("Load Error, url:{0}, error:{1}", _cur_url, error);
  // A final error ends the download at once, even with attempts or addresses left.
  if (IsFinal(error) || !StartLoad()) SetError(error);
}

void WWWLoaderEx::SetError(const std::string& err) {
  _is_done = true;
  _error = err;
  if (enable_error) Log::LogError("SetError, url:{0}, error:{1}", _cur_url, err);
}

void WWWLoaderEx::SetPriority(int priority) {
  _priority = priority;
  if (_www) _www->SetPriority(priority);
}

float WWWLoaderEx::GetLoaded() const {
  if (_is_done) return GetTotal();
  // With a total of 2000 and a progress of 0.25 this gives 500. With an unknown total it stays 0.
  return _www ? std::clamp(_www->progress, 0.0f, 1.0f) * GetTotal() : 0;
}

void WWWLoaderEx::Dispose() {
  // _www is emptied before Cancel runs, so it is null even if Cancel throws. The destructor comes
  // through here, and an exception that left it would end the program.
  auto www = std::exchange(_www, nullptr);
  if (!www) return;
  try {
    www->Cancel();
  } catch (...) {
    KartExpception::HandleException();
  }
}

// ---- for the log ----

std::string WWWLoaderEx::ToString() const {
  return Format("WWWLoaderEx, url:{0}, www:{1}", _cur_url, _www ? _www->url : "");
}

std::string WWWLoaderEx::GetWWWDumpInfo() const {
  std::string text;
  if (!_host.empty()) text += "host:" + _host + "\n";
  text += "error:" + _error + "\n";
  if (!_www) return text + "www is null\n";
  if (!_www->isDone) return text + "www has not done\n";
  text += "url:" + _www->url + "\n";
  if (!_www->error.empty()) text += "error:" + _www->error + "\n";
  text += Format("prog:{0}, size:{1}, text:{2}\n", _www->progress, _www->data.size(), Text());
  for (const auto& [name, value] : _www->responseHeaders) text += name + ":" + value + "\n";
  return text;
}

// ---- addresses ----

int WWWLoaderEx::GetRandowVersion() {
  // Second 1234567 gives 123456 and second 1234570 gives 123457. The mask keeps the number from
  // being negative as an int.
  return static_cast<int>((DateTime::Now().ticks / (10 * DateTime::kTicksPerSecond)) & 0x7fffffff);
}
std::string WWWLoaderEx::GetVersionedUrl(const std::string& basepath, const std::string& rel_pathname,
                                         const std::string& version) {
  std::string url = basepath + rel_pathname;
  return IsPlainHttp(basepath) ? url + "." + version + ".VERSION" : url;
}
std::string WWWLoaderEx::GetVersionedUrl(const std::string& url) {
  return IsPlainHttp(url) ? url + "?" + std::to_string(GetRandowVersion()) : url;
}
