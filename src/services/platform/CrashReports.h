// Tells the operators why the program ended when it should not have. Here a report is a file, "logs/crash_<time>.txt"
// of the player's data: where it happened, the last lines of the log, and what machine it was.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

struct CrashReports {
  enum class Level { Plain, Info, Warning };
  using Extras = std::vector<std::pair<std::string, std::string>>;

  // Can be used before all else.
  static void Log(Level level, const std::string& line);
  // Reports are then shown in the terminal too.
  static void SetDebugMode(bool on);
  // The id names the game to a service that collects reports. Files need none.
  static void Initialise(const std::string& appId);
  // From now on uncaught exceptions and fatal signals are reported.
  static void EnableExceptionHandler();
  // Asked at once, and at every exception that the program reports: once it has crashed, it is too late.
  static void SetExtrasProvider(std::function<Extras()> provider);
  static void SetScene(int tag);
};
