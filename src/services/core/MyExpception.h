// What went wrong: every message of the engine's console passes here, and so does each exception the game has caught
// before it carries on.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Containers.h"
#include "core/DateTime.h"
#include "engine/Console.h"

// The text of an exception, for messages.
std::string TextOfException(const std::exception_ptr& e);

// A moment and the calls that led to it. `CallSite{}` has its caller as frame 0; `CallSite()` may put a constructor
// before.
struct CallSite {
  DateTime time = DateTime::Now();
  std::vector<void*> frames = engine::console::CallFrames();
  // "{time} : Class.Function Class.Function", `count` frames after the `start` innermost.
  std::string Describe(int start, int count) const;
};

// The two subclasses each have lists of their own.
template <class Book>
class ExceptionCapture {
 public:
  static constexpr int MAX_STACK_TRACE = 600;
  static constexpr int max_logs = 200;
  static engine::Event<engine::MessageKind, const std::string&> OnErrorEvent;
  static engine::Event<const std::exception_ptr&> OnExceptionEvent;

  static void OnLogCallback(const std::string& condition, const std::string& stackTrace, engine::MessageKind type);
  // Errors since the start of the process; clearing the lists leaves it alone.
  static int ErrorCount() { return _err_list.TotalCount(); }
  static std::vector<std::string>& ErrorList() { return _err_list.List(); }
  static std::vector<std::string>& WarningList() { return _warn_list.List(); }
  static std::vector<std::string>& InfoList() { return _info_list.List(); }
  static void ClearLogs();
  // Describes the present call stack; frame 0 is this function.
  static std::string GetFramesDesc(int start, int count);
  // Reports the exception and gives true, so that the caller goes on. Inside a catch block the argument may be left
  // out.
  static bool HandleException(const std::exception_ptr& e = std::current_exception());

 private:
  static MaxSizeList<std::string> _err_list, _warn_list, _info_list;
};

using MyExpception = ExceptionCapture<struct GameBook>;
using KartExpception = ExceptionCapture<struct DownloadBook>;

// Runs a call that leads to scripts or to somebody else's handler. An exception is reported and ends only this call;
// then the result is false.
template <class Call>
bool Guarded(Call call) {
  try {
    call();
    return true;
  } catch (...) {
    MyExpception::HandleException();
    return false;
  }
}

// Remembers objects that should be destroyed at some time, and lists those that still exist.
class LeakManager {
 public:
  template <class T>
  static void AddWatch(const std::shared_ptr<T>& obj, std::function<std::string(const T&)> text = {}) {
    std::weak_ptr<T> weak = obj;
    Add({weak,
         [weak, text = std::move(text)] {
           auto alive = weak.lock();
           return alive && text ? text(*alive) : std::string();
         },
         typeid(T).name()});
  }
  static void MiniSize();
  static std::string Dump();

 private:
  struct Watched {
    std::weak_ptr<void> object;
    std::function<std::string()> text;
    const char* type;
  };
  static void Add(Watched watched);
  static std::vector<Watched> _obj_list;
  static int _dirty_count;
};
