/*
 * Runs HTTP requests as coroutines on Immortal and hands the outcome to a callback. DownLoad and
 * Get each start their Do... routine, which a script can also run by itself; Send does the same
 * for a request that is already filled in. The routines take their arguments by value, because
 * they go on after the caller has returned.
 */
#include "net/WebRequestHelper.h"

#include "core/Immortal.h"
#include "engine/RoutineValues.h"
#include "engine/Types.h"
#include "resource/FileDownload.h"

using namespace engine;

static std::shared_ptr<HttpRequest> RequestFor(const std::string& url) {
  auto request = std::make_shared<HttpRequest>();
  request->url = url;
  request->timeoutSeconds = static_cast<float>(WebRequestHelper::TimeOut);
  request->stallSeconds = 0;  // only the time-out counts
  return request;
}

Routine WebRequestHelper::DoDownLoad(std::string url, Progress onProgress, DownloadResult onResult) {
  auto request = RequestFor(url);
  request->largest = FileDownload::kLargest;
  co_yield std::make_shared<DowndLoadYield>(request, std::move(onProgress));
  if (!onResult) co_return;
  // Exactly one of the two arguments is filled, so a script can tell an empty file from a failure.
  if (request->isAnswered)
    onResult(std::move(request->data), std::nullopt);
  else
    onResult(std::nullopt, request->error);
}
void WebRequestHelper::DownLoad(std::string url, Progress onProgress, DownloadResult onResult) {
  Immortal::StartCoroutine(DoDownLoad(std::move(url), std::move(onProgress), std::move(onResult)));
}

Routine WebRequestHelper::DoGet(std::string url, TextResult onResult) {
  auto request = RequestFor(url);
  request->Send();
  co_yield request;
  if (onResult) onResult(request->isAnswered, request->isAnswered ? std::string(request->Text()) : request->error);
}
void WebRequestHelper::Get(std::string url, TextResult onResult) {
  Immortal::StartCoroutine(DoGet(std::move(url), std::move(onResult)));
}

static Routine SendAndWait(std::shared_ptr<HttpRequest> www, std::function<void()> onComplete) {
  // A time-out of 0 leaves the request's own stall limit in force, so that something still ends
  // the wait.
  if (www->timeoutSeconds > 0) www->stallSeconds = 0;  // the script decides how long to wait
  www->Send();
  co_yield www;
  if (onComplete) onComplete();
}
void WebRequestHelper::Send(std::shared_ptr<HttpRequest> www, std::function<void()> onComplete) {
  // Checked here and not in the routine, so that the caller itself gets the exception.
  if (!www) throw std::invalid_argument("there is no request to send");
  Immortal::StartCoroutine(SendAndWait(std::move(www), std::move(onComplete)));
}

static const Description kWebRequestTypes([] {
  using W = WebRequestHelper;
  Describe<W>("WebRequestHelper")
      .StaticField("TimeOut", &W::TimeOut)
      .Static("DownLoad", &W::DownLoad)
      .Static("DoDownLoad", &W::DoDownLoad)
      .Static("Get", &W::Get)
      .Static("DoGet", &W::DoGet)
      .Static("Send", &W::Send);
});
