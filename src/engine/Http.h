// Fetches over http, https and from files. The transfer runs on the I/O thread, but a request is used on the main
// thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/AsyncOperation.h"
#include "engine/Bytes.h"

namespace engine {

struct HttpTransfer;

// Wait for it in a routine, or connect to `completed`. If all handles are dropped, the transfer still runs to its end.
struct HttpRequest : AsyncOperation, std::enable_shared_from_this<HttpRequest> {
  std::string url;
  std::string body;  // not empty: sent by POST
  std::vector<std::pair<std::string, std::string>> headers;
  float timeoutSeconds = 0;    // for the whole transfer; 0: none
  float stallSeconds = 20;     // fails when almost nothing has arrived for this long
  int64_t largest = 64 << 20;  // in decoded bytes; a longer answer fails

  int status = 0;
  bool isAnswered = false;          // a whole answer came, whatever its status
  bool tooLong = false;             // the answer was longer than `largest`
  Bytes data;                       // decoded
  int64_t received = 0, total = 0;  // in bytes; total is 0 while unknown
  std::vector<std::pair<std::string, std::string>> responseHeaders;

  std::string_view Text() const { return AsText(data); }
  bool Succeeded() const { return isDone && error.empty(); }

  // Allows only https, or http to this machine. For content that will be run or trusted.
  bool secureOnly = false;

  // 0 to 4. When one server sends several files over one line, the important ones come faster. Works at any time.
  void SetPriority(int priority);
  void Send();  // may be called again, and begins anew then
  void Cancel();

 private:
  friend struct HttpTransfer;
  std::shared_ptr<HttpTransfer> transfer_;
  int priority_ = 2;
};

std::shared_ptr<HttpRequest> Fetch(std::string url);

// Percent-encodes everything but letters, digits and -_.~
std::string EscapeUrl(std::string_view text);

// True for https addresses and for http addresses on this machine.
bool IsTrustedAddress(std::string_view url);

}  // namespace engine
