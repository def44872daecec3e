// HTTP requests for scripts. A request continues through changes of scene and always ends with the callback. Any answer
// counts as success, even an error page.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/Http.h"
#include "engine/Routine.h"

struct WebRequestHelper {
  using Progress = std::function<void(uint64_t bytes, float fraction)>;
  using DownloadResult = std::function<void(std::optional<engine::Bytes> bytes, std::optional<std::string> error)>;
  using TextResult = std::function<void(bool success, std::string textOrError)>;

  static inline int TimeOut = 5;  // for a whole request, in seconds

  static void DownLoad(std::string url, Progress onProgress, DownloadResult onResult);
  static engine::Routine DoDownLoad(std::string url, Progress onProgress, DownloadResult onResult);
  static void Get(std::string url, TextResult onResult);
  static engine::Routine DoGet(std::string url, TextResult onResult);
  // Sends a request that the script has prepared; this class's time-out does not apply.
  static void Send(std::shared_ptr<engine::HttpRequest> www, std::function<void()> onComplete);
};
