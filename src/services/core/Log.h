// The game's log: rotating files in "logs/", the console by level, and short lists kept in memory. Any thread may use
// it.
#pragma once

#include <string>
#include <string_view>

#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Types.h"

class Log {
 public:
  static inline bool& Enable = engine::console::verbose;
  static inline bool EnableGameState = true;
  static inline bool EnableNetLog = true;
  static inline bool EnableUI = false;

  // Without arguments the format is written as it is, with its braces.
  template <class... Args>
  static void LogInfo(std::string_view fmt, const Args&... args) {
    Call(&WriteInfo, fmt, args...);
  }
  template <class... Args>
  static void LogGameState(std::string_view fmt, const Args&... args) {
    if (Enable && EnableGameState) LogInfo(fmt, args...);
  }
  template <class... Args>
  static void LogUI(std::string_view fmt, const Args&... args) {
    Call(&WriteUI, fmt, args...);
  }
  template <class... Args>
  static void LogWarning(std::string_view fmt, const Args&... args) {
    Call(&WriteWarning, fmt, args...);
  }
  // Always reaches the file and the terminal, and the console as information. The file leaves out what addresses ask.
  template <class... Args>
  static void LogError(std::string_view fmt, const Args&... args) {
    Call(&WriteError, fmt, args...);
  }
  // Throws the text as an exception.
  template <class... Args>
  [[noreturn]] static void LogException(std::string_view fmt, const Args&... args) {
    throw std::runtime_error(Format(fmt, args...));
  }
  template <class... Args>
  static void LogCrash(std::string_view fmt, const Args&... args) {}
  template <class... Args>
  static void AddNetLog(std::string_view fmt, const Args&... args) {
    Call(&WriteNetLog, fmt, args...);
  }
  // The last five of these lines are added to every captured error.
  template <class... Args>
  static void AddTempLog(std::string_view fmt, const Args&... args) {
    Call(&WriteTempLog, fmt, args...);
  }
  static std::string GetTempLog();

  // A live view of the list: it shows lines that are logged later, and changes to it change the log's list.
  static std::shared_ptr<engine::List> NetLogList();
  static void ClearLogs();

  static void Log2File(std::string_view msg);

 private:
  friend void DescribeLog();
  using Writer = void (*)(std::string_view fmt, engine::Arguments args);
  template <class... Args>
  static void Call(Writer writer, std::string_view fmt, const Args&... args) {
    const engine::Value values[] = {engine::Value(args)..., engine::Value()};
    writer(fmt, {values, sizeof...(Args)});
  }
  static void WriteInfo(std::string_view fmt, engine::Arguments args);
  static void WriteUI(std::string_view fmt, engine::Arguments args);
  static void WriteWarning(std::string_view fmt, engine::Arguments args);
  static void WriteError(std::string_view fmt, engine::Arguments args);
  static void WriteNetLog(std::string_view fmt, engine::Arguments args);
  static void WriteTempLog(std::string_view fmt, engine::Arguments args);
};
