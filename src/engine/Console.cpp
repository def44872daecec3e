#include "engine/Console.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <mutex>
#include <thread>

namespace engine::console {

namespace {
const std::thread::id mainThread = std::this_thread::get_id();
std::mutex queueLock;
std::vector<Message>& Queue() {
  static auto* queue = new std::vector<Message>;
  return *queue;
}

// Where a desktop starts the program, what it prints lands in a file: servers must not fill the disk with it.
void Print(MessageKind kind, const std::string& text) {
  static const char* const names[] = {"error", "assertion", "warning", "info", "exception"};
  static std::atomic<int64_t> left = 20'000'000;  // bytes
  if (left <= 0 && !verbose) return;
  left -= std::fprintf(stderr, "%s: %s\n", names[static_cast<int>(kind)], text.c_str());
  if (left <= 0 && !verbose) std::fputs("No more is printed, because it has become too much.\n", stderr);
}

// A subscriber's exception must not reach the code that reports something, which may itself be handling an exception.
void Tell(const Message& message) {
  try {
    OnMessage().Raise(message);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "exception: %s (in a subscriber of the console)\n", error.what());
  }
}

std::string Demangled(const char* symbol) {
  std::string text = symbol;
  size_t begin = text.find('('), end = text.find('+', begin);
  if (begin == text.npos || end == text.npos || end == begin + 1) return text;
  std::string name = text.substr(begin + 1, end - begin - 1);
  int status = 0;
  char* plain = abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status);
  if (status == 0) name = plain;
  std::free(plain);
  return name;
}

void Publish(Message message) {
  if (std::this_thread::get_id() == mainThread) return Tell(message);
  std::lock_guard guard(queueLock);
  Queue().push_back(std::move(message));
}
}  // namespace

Event<const Message&>& OnMessage() {
  static auto* event = new Event<const Message&>;
  return *event;
}

void Write(MessageKind kind, std::string_view text, std::string_view stack) {
  // Reuses the last message's memory, unless a subscriber writes meanwhile or the message must wait for the main
  // thread.
  static thread_local Message last;
  Message message = std::move(last);
  message.kind = kind;
  message.text = text;
  message.stack = stack;
  if (kind != MessageKind::Information || verbose) Print(kind, message.text);
  if (std::this_thread::get_id() != mainThread) return Publish(std::move(message));
  Tell(message);
  last = std::move(message);
}

void Handled(std::string_view text) {
  Message message{MessageKind::Information, std::string(text), {}};
  Print(MessageKind::Error, message.text);
  Publish(std::move(message));
}

void DeliverForeignMessages() {
  std::vector<Message> messages;
  {
    std::lock_guard guard(queueLock);
    if (Queue().empty()) return;
    messages.swap(Queue());
  }
  for (const Message& message : messages) Tell(message);
}

void CaughtException(std::string_view where) {
  std::string text = "unknown exception";
  try {
    throw;
  } catch (const std::exception& error) {
    text = error.what();
  } catch (...) {
  }
  Write(MessageKind::Exception, text + " (in " + std::string(where) + ")", CallStack());
}

std::vector<void*> CallFrames() {
  void* frames[32];
  void** end = frames + backtrace(frames, 32);
  // Sanitizers put a frame of their own before this function's.
  void** caller = std::find(frames, end, __builtin_return_address(0));
  return std::vector<void*>(caller, end);
}

std::string FunctionAt(void* frame) {
  char** symbol = backtrace_symbols(&frame, 1);
  std::string name = symbol ? Demangled(symbol[0]) : "";
  std::free(symbol);
  return name;
}

std::string CallStack() {
  std::string text;
  for (void* frame : CallFrames()) text += FunctionAt(frame) + "\n";
  return text;
}

}  // namespace engine::console
