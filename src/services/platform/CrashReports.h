// Reports why the program crashed. A report is the file "logs/crash_<time>.txt" in the player's data: the place of the
// fault, the last lines of the log, and the machine.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

struct CrashReports {
  enum class Level { Plain, Info, Warning };
  using Extras = std::vector<std::pair<std::string, std::string>>;

  // Can be called before anything else.
  static void Log(Level level, const std::string& line);
  // Shows reports in the terminal too.
  static void SetDebugMode(bool on);
  // `appId` identifies the game to a service that collects reports. Files do not need it.
  static void Initialise(const std::string& appId);
  // Reports uncaught exceptions and fatal signals from now on.
  static void EnableExceptionHandler();
  // The provider is called at once and at every reported exception, because after a crash it would be too late.
  static void SetExtrasProvider(std::function<Extras()> provider);
  static void SetScene(int tag);
};
