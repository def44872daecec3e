// Facts about the device, the program's folders and its memory, as texts and in the log. Scripts can ask for all of it.
#pragma once

#include <string>

#include "engine/Routine.h"
#include "engine/Value.h"

class MySystemInfo {
 public:
  // Unloads assets that nobody holds, then collects the scripts' garbage.
  static engine::Routine UnloadAndGC();

  static size_t ScriptMemory();  // bytes
  static std::string GetMemoryInfo();
  static void GetMemoryInfo(std::string& sb, const std::string& prefix);
  static std::string GetMemoryStr();  // in megabytes: scripts, in use, taken from the system
  static void DumpLeakMemory();

  static std::string GetSystemInfo(const std::string& line_end);
  static void GetSystemInfo(std::string& sb, const std::string& prefix, const std::string& line_end);
  static void DumpAllInfo();
  static void GetAllInfo(std::string& sb);

  // Always none, because only one family of phones has such a version.
  static engine::Value GetIOSVersion() { return {}; }
  static int GetIosDeviceEnum() { return 0; }
};
