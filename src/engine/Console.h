// The engine's message stream. Any thread may write; subscribers hear it on the main thread, in the order of writing.
#pragma once

#include <functional>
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
// An error that the program has dealt with: information to those who listen, and yet always shown in the terminal.
void Handled(std::string_view text);
inline void Warning(std::string_view text) { Write(MessageKind::Warning, text); }
inline void Error(std::string_view text) { Write(MessageKind::Error, text); }
// To be called inside a catch block: reports the exception being handled, and where it was caught.
void CaughtException(std::string_view where);

// Raised for every message on the main thread: at once for its own, at the next frame for those of other threads.
Event<const Message&>& OnMessage();
void DeliverForeignMessages();

// The terminal shows errors and warnings; with this also information.
inline bool verbose = false;

// Where the program is, innermost first, without this call. Cheap: the names are looked up only when they are read.
std::vector<void*> CallFrames();
std::string FunctionAt(void* frame);
// The same as lines of text.
std::string CallStack();

}  // namespace console
}  // namespace engine
