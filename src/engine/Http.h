// Fetching over http, https and from files. The transfer runs on the I/O thread; everything here is for the main
// thread.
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

// Wait for it in a routine, or connect to `completed`. Dropping the last handle lets the transfer run to its end
// unheard.
struct HttpRequest : AsyncOperation, std::enable_shared_from_this<HttpRequest> {
  std::string url;
  std::string body;  // not empty: sent by POST
  std::vector<std::pair<std::string, std::string>> headers;
  float timeoutSeconds = 0;    // for the whole transfer; 0: none
  float stallSeconds = 20;     // gives up when next to nothing has come for so long
  int64_t largest = 64 << 20;  // in decoded bytes; a longer answer fails

  int status = 0;
  bool isAnswered = false;          // a whole answer came, whatever its status
  bool tooLong = false;             // longer than that
  Bytes data;                       // decoded
  int64_t received = 0, total = 0;  // in bytes; total is 0 while unknown
  std::vector<std::pair<std::string, std::string>> responseHeaders;

  std::string_view Text() const { return AsText(data); }
  bool Succeeded() const { return isDone && error.empty(); }

  // Only https, and plain http where the address is this machine: for what will be run or trusted.
  bool secureOnly = false;

  void Send();
  void Cancel();

 private:
  friend struct HttpTransfer;
  std::shared_ptr<HttpTransfer> transfer_;
};

std::shared_ptr<HttpRequest> Fetch(std::string url);

// Percent-encodes everything but letters, digits and -_.~
std::string EscapeUrl(std::string_view text);

// True for https addresses and for http addresses on this machine.
bool IsTrustedAddress(std::string_view url);

}  // namespace engine
