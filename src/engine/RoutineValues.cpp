/*
 * Connects script values with routines. YieldOf turns what a script yielded into a Yield that
 * RoutineRunner can wait for, and DescribeRoutines gives scripts the handles, operations and web
 * requests that they may yield.
 */
#include "engine/RoutineValues.h"

#include "engine/Http.h"

namespace engine {

Yield YieldOf(const Value& value) {
  if (value.IsNumber()) return Seconds(value.To<float>());
  if (auto* text = value.If<std::string>(); text && *text == "EndOfFrame") return EndOfFrame();
  // The routine is moved out, so a value can be run once. Yielding it again gives an empty
  // Routine, which waits one frame.
  if (Routine* routine = ValueTraits<Routine>::Held(value)) return std::move(*routine);
  if (auto* record = value.If<Record>()) {
    if (record->type == &TypeOf<RoutineRun>()) return std::static_pointer_cast<RoutineRun>(record->data);
    if (record->type && record->type->IsA(TypeOf<AsyncOperation>()))
      return std::static_pointer_cast<AsyncOperation>(record->data);
  }
  // Other values, such as an unknown text, also wait one frame.
  return {};
}

// Appends without a search, so setting a name twice keeps both entries.
static void SetHeader(HttpRequest& request, std::string name, std::string value) {
  request.headers.emplace_back(std::move(name), std::move(value));
}

void DescribeRoutines() {
  Describe<Routine>("Routine");
  Describe<RoutineRun>("RoutineHandle").ReadOnly("done", &RoutineRun::done);
  Describe<AsyncOperation>("AsyncOperation")
      .ReadOnly("isDone", &AsyncOperation::isDone)
      .ReadOnly("progress", &AsyncOperation::progress)
      .Property("error", &AsyncOperation::Reason);
  // The base "AsyncOperation" is what lets YieldOf accept a request.
  Describe<HttpRequest>("HttpRequest", "AsyncOperation")
      .Constructor<>()
      .Field("url", &HttpRequest::url)
      .Field("body", &HttpRequest::body)
      .Field("timeoutSeconds", &HttpRequest::timeoutSeconds)
      .ReadOnly("status", &HttpRequest::status)
      .ReadOnly("isAnswered", &HttpRequest::isAnswered)
      .ReadOnly("received", &HttpRequest::received)
      .ReadOnly("data", &HttpRequest::data)
      .Operation("SetHeader", &SetHeader)
      .Operation("Send", &HttpRequest::Send)
      .Operation("Cancel", &HttpRequest::Cancel)
      .Static("Fetch", &Fetch);
}

}  // namespace engine
