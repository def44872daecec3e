/*
 * Runs HTTP and file transfers on one background thread and hands their results to the main
 * thread. Send copies a request's settings into a new HttpTransfer and queues it; the thread's
 * loop gives queued transfers to libcurl, drops cancelled ones and posts progress and results
 * through frame::Post. A result counts only while the request still holds the transfer it came
 * from. While a transfer runs, the two threads share only its atomic fields; the rest passes to
 * the main thread with the final post.
 */
#include "engine/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>

#include "engine/Frame.h"
#include "engine/IoThread.h"

namespace engine {

// The part of a request that the I/O thread works with. The request itself is used on the main thread only.
struct HttpTransfer {
  std::weak_ptr<HttpRequest> request;
  CURL* curl = nullptr;
  curl_slist* headers = nullptr;
  std::string body;
  Bytes data;
  std::vector<std::pair<std::string, std::string>> responseHeaders;
  int64_t largest = 0;
  char error[CURL_ERROR_SIZE] = {};
  std::atomic<int64_t> received{0}, total{0};
  std::atomic<bool> cancelled{false}, reportUnderWay{false};
  std::atomic<int> priority{0};
  bool tooLong = false;

  ~HttpTransfer() {
    if (curl) curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
  }

  // Called on the I/O thread. True when more has arrived since the last call.
  bool Measure() {
    curl_off_t now = 0, all = 0;
    curl_easy_getinfo(curl, CURLINFO_SIZE_DOWNLOAD_T, &now);
    curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &all);
    total = std::max<int64_t>(all, 0);
    return received.exchange(now) != now;
  }

  // ---- called on the main thread ----

  // None when nobody waits for this transfer any more.
  static std::shared_ptr<HttpRequest> RequestOf(const std::shared_ptr<HttpTransfer>& transfer) {
    auto request = transfer->request.lock();
    // After a second Send the request still lives but holds a newer transfer, so results of the
    // old one are dropped.
    return request && request->transfer_ == transfer ? request : nullptr;
  }
  static void ShowProgress(HttpRequest& request, const HttpTransfer& transfer) {
    request.received = transfer.received;
    request.total = transfer.total;
    if (request.total > 0) request.progress = static_cast<float>(request.received) / static_cast<float>(request.total);
  }
  static void Deliver(const std::shared_ptr<HttpTransfer>& transfer, int status, std::string problem) {
    auto request = RequestOf(transfer);
    if (!request) return;
    request->status = status;
    request->tooLong = transfer->tooLong;
    request->data = std::move(transfer->data);
    request->responseHeaders = std::move(transfer->responseHeaders);
    ShowProgress(*request, *transfer);
    // Cleared before Finish, so that a Send begun from there would keep its new transfer.
    request->transfer_ = nullptr;
    // Set before the status is judged: a 404 counts as answered, yet finishes with an error.
    request->isAnswered = problem.empty();
    if (problem.empty() && status >= 400) problem = std::to_string(status) + " from " + request->url;
    request->Finish(std::move(problem));
  }
};

namespace {

constexpr long kSlowest = 200;  // bytes a second; even the slowest phone connection is faster

size_t OnData(char* bytes, size_t size, size_t count, void* user) {
  auto& transfer = *static_cast<HttpTransfer*>(user);
  size_t length = size * count;
  // Checked before storing, so the data never grows past the limit: with 60 bytes held, 10
  // arriving and 64 allowed, none of the 10 are kept. Returning 0 makes curl end the transfer with
  // a write error.
  transfer.tooLong = static_cast<int64_t>(transfer.data.size() + length) > transfer.largest;
  if (transfer.cancelled || transfer.tooLong) return 0;
  transfer.data.insert(transfer.data.end(), bytes, bytes + length);
  return length;
}

class IoThread {
 public:
  static IoThread& Get() {
    static IoThread thread;
    return thread;
  }

  // Curl's multi handle must not be used by two threads at once, curl_multi_wakeup excepted, so
  // other threads only leave their transfers in incoming_.
  void Add(std::shared_ptr<HttpTransfer> transfer) {
    {
      std::lock_guard guard(lock_);
      incoming_.push_back(std::move(transfer));
    }
    curl_multi_wakeup(multi_);
  }
  void Wake() { curl_multi_wakeup(multi_); }

 private:
  IoThread() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }
  ~IoThread() {
    ending_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
    running_.clear();
    curl_multi_cleanup(multi_);
  }

  void Run() {
    curl_waitfd sockets{io::SocketsDescriptor(), CURL_WAIT_POLLIN, 0};
    while (!ending_) {
      io::ServeSockets();
      TakeIncoming();
      DropCancelled();
      int active = 0;
      curl_multi_perform(multi_, &active);
      FinishDone();
      ReportProgress();
      // Sleeps until there is traffic, a wake-up or the time limit. Cancelling wakes nobody, so
      // while transfers are active the 50 ms limit how long a cancelled one lingers. A wake-up
      // sent before the poll starts is not lost: it ends the poll at once.
      curl_multi_poll(multi_, &sockets, 1, active > 0 ? 50 : 1000, nullptr);
    }
    io::ServeSockets();  // for sockets that were closed last
    for (auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->curl);
  }

  void TakeIncoming() {
    std::lock_guard guard(lock_);
    for (auto& transfer : incoming_) {
      curl_multi_add_handle(multi_, transfer->curl);
      running_.push_back(std::move(transfer));
    }
    incoming_.clear();
  }

  // Ends cancelled transfers here, because one whose server sends nothing would never call OnData.
  void DropCancelled() {
    std::erase_if(running_, [this](auto& transfer) {
      bool isOver = transfer->cancelled;
      if (isOver) curl_multi_remove_handle(multi_, transfer->curl);
      return isOver;
    });
  }

  void FinishDone() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Copied out now, because the message is no longer valid once its handle is removed below.
      CURL* curl = message->easy_handle;
      CURLcode code = message->data.result;
      auto found =
          std::find_if(running_.begin(), running_.end(), [&](auto& transfer) { return transfer->curl == curl; });
      auto transfer = std::move(*found);
      running_.erase(found);
      transfer->Measure();
      long status = 0;
      curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
      // The -1 picks the last answer, so headers of redirects on the way are left out.
      for (curl_header* header = nullptr; (header = curl_easy_nextheader(curl, CURLH_HEADER, -1, header));)
        transfer->responseHeaders.emplace_back(header->name, header->value);
      curl_multi_remove_handle(multi_, curl);
      std::string problem;
      if (code != CURLE_OK) problem = transfer->error[0] ? transfer->error : curl_easy_strerror(code);
      if (code == CURLE_COULDNT_RESOLVE_HOST) problem = "Host not found. " + problem;
      if (transfer->tooLong) problem = "the answer is longer than " + std::to_string(transfer->largest) + " bytes";
      frame::Post([transfer = std::move(transfer), status, problem = std::move(problem)] {
        HttpTransfer::Deliver(transfer, static_cast<int>(status), problem);
      });
    }
  }

  void ReportProgress() {
    for (auto& transfer : running_) {
      // Set again on each pass, so that a changed priority reaches running transfers: 0 gives 4, 2
      // gives 16, 4 gives 64.
      curl_easy_setopt(transfer->curl, CURLOPT_STREAM_WEIGHT, 4L << transfer->priority);  // 16 by default
      // Keeps at most one progress report per transfer waiting, however slow the main thread is.
      if (!transfer->Measure() || transfer->reportUnderWay.exchange(true)) continue;
      frame::Post([transfer] {
        // Cleared before the counts are read: bytes measured after that cause a new report, and
        // earlier ones are already in the counts.
        transfer->reportUnderWay = false;
        if (auto request = HttpTransfer::RequestOf(transfer)) HttpTransfer::ShowProgress(*request, *transfer);
      });
    }
  }

  CURLM* multi_ = nullptr;
  std::mutex lock_;
  std::vector<std::shared_ptr<HttpTransfer>> incoming_, running_;
  std::atomic<bool> ending_{false};
  std::thread thread_;
};

}  // namespace

void io::Start() { IoThread::Get(); }

// Names of files and folders may have spaces, which the transfer refuses in an address.
static std::string WithoutSpaces(std::string url) {
  for (size_t at = 0; (at = url.find(' ', at)) != url.npos;) url.replace(at, 1, "%20");
  return url;
}

void HttpRequest::Send() {
  if (auto before = std::exchange(transfer_, nullptr)) before->cancelled = true;
  isDone = isAnswered = false, progress = 0, error.clear();
  if (secureOnly && !IsTrustedAddress(url)) return Finish("refused: " + url + " is neither https nor on this machine");
  auto transfer = std::make_shared<HttpTransfer>();
  // Needs a request owned by a shared_ptr, as Fetch makes it; otherwise the link is empty and no
  // result is delivered.
  transfer->request = weak_from_this();
  transfer->largest = largest;
  // Curl does not copy the POST data, so the transfer keeps its own, which outlasts changes to the
  // request.
  transfer->body = body;
  CURL* curl = transfer->curl = curl_easy_init();
  curl_easy_setopt(curl, CURLOPT_URL, WithoutSpaces(url).c_str());
  curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https,file");
  // Redirects are held to a narrower list than the first address: none may lead to a file.
  curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, secureOnly ? "https" : "http,https");
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
  curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, 10L);
  curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // do not wait for a running name look-up when a transfer ends
  curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, static_cast<long>(timeoutSeconds * 1000));
  curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, kSlowest);
  // Whole seconds only: 20.9 becomes 20, and 0.5 becomes 0, which turns the check off.
  curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, static_cast<long>(stallSeconds));
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &OnData);
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, transfer.get());
  curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, transfer->error);
  for (auto& [key, value] : headers)
    transfer->headers = curl_slist_append(transfer->headers, (key + ": " + value).c_str());
  if (transfer->headers) curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer->headers);
  if (!body.empty()) {
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, transfer->body.data());
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer->body.size()));
  }
  transfer->priority = priority_;
  transfer_ = transfer;
  IoThread::Get().Add(std::move(transfer));
}

void HttpRequest::SetPriority(int priority) {
  priority_ = std::clamp(priority, 0, 4);
  if (transfer_) transfer_->priority = priority_;
}

// The request finishes here at once, without waiting for the I/O thread, which drops the transfer
// later. Once the request is done, a call changes nothing.
void HttpRequest::Cancel() {
  if (isDone) return;
  if (transfer_) transfer_->cancelled = true;
  transfer_ = nullptr;
  Finish("cancelled");
}

std::shared_ptr<HttpRequest> Fetch(std::string url) {
  auto request = std::make_shared<HttpRequest>();
  request->url = std::move(url);
  request->Send();
  return request;
}

// Works byte by byte on unsigned values: a space, 0x20, gives %20, and é in UTF-8 gives %C3%A9. A
// slash becomes %2F too, so this suits one part of an address, not a whole one.
std::string EscapeUrl(std::string_view text) {
  std::string escaped;
  for (unsigned char c : text) {
    if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~') {
      escaped += static_cast<char>(c);
    } else {
      escaped += '%';
      escaped += "0123456789ABCDEF"[c >> 4];
      escaped += "0123456789ABCDEF"[c & 15];
    }
  }
  return escaped;
}

// Letters are compared exactly, so a scheme or host in capitals gives false.
bool IsTrustedAddress(std::string_view url) {
  if (url.starts_with("https://")) return true;
  if (!url.starts_with("http://")) return false;
  url.remove_prefix(7);
  std::string_view authority = url.substr(0, url.find_first_of("/?#\\"));
  if (authority.find('@') != authority.npos) return false;  // "127.0.0.1@elsewhere" is an address of elsewhere
  if (authority.starts_with("[::1]")) return true;
  // From localhost:8080 the port is cut off, which leaves localhost. The whole host is compared,
  // so a longer name that only begins this way does not match.
  std::string_view host = authority.substr(0, authority.find(':'));
  return host == "localhost" || host == "127.0.0.1";
}

}  // namespace engine
