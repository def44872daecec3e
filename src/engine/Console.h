// The engine's message stream. Any thread may write; subscribers hear it on the main thread, in the order of writing.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"

namespace engine {

enum class MessageKind { Error, Assertion, Warning, Information, Exception };

namespace console {

struct Message {
  MessageKind kind;
  std::string text;
  std::string stack;
};

void Write(MessageKind kind, std::string_view text, std::string_view stack = {});
inline void Info(std::string_view text) { Write(MessageKind::Information, text); }
// An error that the program has dealt with. Subscribers get it as information, but the terminal always shows it.
void Handled(std::string_view text);
inline void Warning(std::string_view text) { Write(MessageKind::Warning, text); }
inline void Error(std::string_view text) { Write(MessageKind::Error, text); }
// To be called inside a catch block: reports the exception being handled, and where it was caught.
void CaughtException(std::string_view where);

// Raised on the main thread for every message: at once for messages of the main thread, in the next frame for others.
Event<const Message&>& OnMessage();
void DeliverForeignMessages();

// Also shows information in the terminal, not only errors and warnings.
inline bool verbose = false;

// The return addresses of the calls that led here, innermost first. Cheap: FunctionAt looks up a name only when asked.
std::vector<void*> CallFrames();
std::string FunctionAt(void* frame);
// The names of these functions, one a line.
std::string CallStack();

}  // namespace console
}  // namespace engine
