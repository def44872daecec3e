/*
 * Gathers figures about memory, device, graphics and folders and appends them as labelled lines to
 * a text the caller owns. The larger reports are built from the smaller ones: GetAllInfo writes
 * its own sections and then lets the memory and system reports append theirs, and the dump methods
 * send the finished text to the log. UnloadAndGC stands apart as a routine that spreads its
 * cleaning up over frames. At the end the methods are described for scripts, with wrappers where a
 * method fills a text by reference.
 */
#include "platform/MySystemInfo.h"

#include <cstdlib>
#include <filesystem>

#include "content/AssetBundleManager.h"
#include "content/FileList.h"
#include "content/ShaderManager.h"
#include "core/App.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/QualityUtils.h"
#include "engine/Bundle.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/RoutineValues.h"
#include "engine/Screen.h"
#include "scripting/LuaManager.h"

using namespace engine;

Routine MySystemInfo::UnloadAndGC() {
  UnloadUnusedAssets();
  // The flag is shared between the routine and the posted call, so it stays valid for whichever of
  // the two lives longer.
  auto done = std::make_shared<bool>(false);
  frame::Post([done] { *done = true; });  // calls that were posted earlier come first
  while (!*done) co_yield nullptr;
  // This comes last so that the collection runs after the unloading and the calls it may have
  // posted. There may be no script manager, and then this step is skipped.
  if (App::luaManager) App::luaManager->LuaGC();
}

// ---- memory ----

size_t MySystemInfo::ScriptMemory() {
  // Gives 0 both when there is no script manager and when the manager has no script state, so the
  // reports work without scripts.
  auto* scripts = App::luaManager ? App::luaManager->Lua() : nullptr;
  return scripts ? scripts->MemoryUsed() : 0;
}

std::string MySystemInfo::GetMemoryInfo() {
  std::string sb;
  // The comma makes the other overload fill sb first; sb is then the value returned.
  return GetMemoryInfo(sb, ""), sb;
}

void MySystemInfo::GetMemoryInfo(std::string& sb, const std::string& prefix) {
  Device::Memory program = Device::ProgramMemory();
  // Three of the labels show the same script figure, so they must not be added up. The other rows
  // come from one reading of the program's memory, taken above, and therefore belong together.
  const std::pair<const char*, size_t> figures[] = {{"TotalMemory", ScriptMemory()},
                                                    {"UsedHeapSize", program.used},
                                                    {"ScriptHeapSize", ScriptMemory()},
                                                    {"ScriptUsedSize", ScriptMemory()},
                                                    {"TotalAllocatedMemory", program.used},
                                                    {"TotalReservedMemory", program.reserved},
                                                    {"TotalUnusedReservedMemory", program.unused}};
  sb += prefix + "MemoryInfo\n";
  // The prefix starts each line, and figures are set two spaces deeper than the heading, so a
  // caller can nest the report in its own text.
  for (auto& [label, bytes] : figures) sb += Format("{0}  {1}:{2:N0}\n", prefix, label, bytes);
}

std::string MySystemInfo::GetMemoryStr() {
  Device::Memory program = Device::ProgramMemory();
  // Shifting by 20 bits divides by 1,048,576 and rounds down: 5,767,168 bytes, which is 5.5
  // megabytes, shows as 5.
  return Format("mem:{0},{1}/{2}", ScriptMemory() >> 20, program.used >> 20, program.reserved >> 20);
}

void MySystemInfo::DumpLeakMemory() {
  // Each part is a log entry of its own, unlike DumpAllInfo, which joins everything into one.
  Log::LogInfo("---- DumpLeakMemory ----");
  Log::LogInfo(GetMemoryInfo());
  Log::LogInfo(LeakManager::Dump());
  Log::LogInfo(resource::AssetBundleManager::Dump());
}

// ---- the device ----

std::string MySystemInfo::GetSystemInfo(const std::string& line_end) {
  std::string sb;
  return GetSystemInfo(sb, "", line_end), sb;
}

void MySystemInfo::GetSystemInfo(std::string& sb, const std::string& prefix, const std::string& line_end) {
  // Value lets texts, numbers and flags stand in one table, so a new property needs just one more
  // row.
  const std::pair<const char*, Value> properties[] = {{"deviceModel", Device::Model()},
                                                      {"deviceName", Device::HostName()},
                                                      {"graphicsDeviceName", Device::graphicsName},
                                                      {"graphicsDeviceVersion", Device::graphicsVersion},
                                                      {"processorCount", Device::ProcessorCount()},
                                                      {"processorFrequency", Device::ProcessorMegahertz()},
                                                      {"systemMemorySize", Device::SystemMemoryMegabytes()},
                                                      {"supportsTouch", Device::hasTouchScreen}};
  sb += prefix + "SystemInfo" + line_end;
  for (auto& [name, value] : properties) sb += Format("{0}  {1}:{2}{3}", prefix, name, value, line_end);
  // The screen size is made of two values and so does not fit the table of single ones above.
  sb += Format("{0}  ScreenSize:{1}x{2}{3}", prefix, Screen::width, Screen::height, line_end);
}

// ---- all of it ----

static void AddSection(std::string& sb, const char* title, std::initializer_list<std::pair<const char*, Value>> lines) {
  // Appends to sb and clears nothing, so the order of the calls is the order of the sections. An
  // empty list leaves just the title.
  sb += std::string(title) + "\n";
  for (auto& [label, value] : lines) sb += Format("  {0}:{1}\n", label, value);
}

void MySystemInfo::GetAllInfo(std::string& sb) {
  // getenv gives null when LANG is not set; the systemLanguage row below turns that into an empty
  // text.
  const char* language = std::getenv("LANG");
  AddSection(sb, "BuilderConfig", {});
  AddSection(sb, "Graphic",
             {{"deviceName", Device::HostName()},
              {"deviceModel", Device::Model()},
              {"graphicsDeviceName", Device::graphicsName},
              {"graphicsDeviceVersion", Device::graphicsVersion},
              {"graphicsShaderLevel", Device::graphicsShaders},
              {"graphicsMemorySize", Device::graphicsMegabytes}});
  AddSection(sb, "Application",
             {{"cur_path", std::filesystem::current_path().string()},
              {"dataPath", App::GetAssetPath()},
              {"packagedPath", files::PackagedFolder()},
              {"temporaryCachePath", files::CacheFolder()},
              {"persistentDataPath", files::PersistentFolder()},
              {"systemLanguage", language ? language : ""}});
  AddSection(sb, "Others",
             {{"CanUseCutout", resource::ShaderManager::CanUseCutout()},
              {"OpenGL-ver", resource::ShaderManager::GetOpenGLVersion()},
              {"IsLowMem", QualityUtils::IsLowMem()},
              {"qualityLevel", Screen::qualityLevel},
              {"flielist-name", resource::FileList::Filename}});
  // The empty prefix puts these two reports on the same level as the sections above, and "\n"
  // matches the line ends used there.
  GetMemoryInfo(sb, "");
  GetSystemInfo(sb, "", "\n");
}

void MySystemInfo::DumpAllInfo() {
  std::string sb = "DumpAllInfo\n";
  GetAllInfo(sb);
  Log::LogInfo(sb);
}

// Overloaded methods need a static_cast to pick one signature, and the plus sign turns a lambda
// into a plain function pointer. GetMemoryInfo, for example, is entered twice under one name:
// without arguments, and with a text and a prefix.
static const Description kSystemInfoTypes([] {
  using M = MySystemInfo;
  using Text = std::string;
  // A script's text cannot be added to: it gets back a new one, with the report behind it.
  Describe<M>("MySystemInfo")
      .Static("UnloadAndGC", &M::UnloadAndGC)
      .Static("GetMemoryInfo", static_cast<std::string (*)()>(&M::GetMemoryInfo))
      .Static(
          "GetMemoryInfo", +[](Text sb, const Text& prefix) { return M::GetMemoryInfo(sb, prefix), sb; })
      .Static("GetMemoryStr", &M::GetMemoryStr)
      .Static("DumpLeakMemory", &M::DumpLeakMemory)
      .Static("GetSystemInfo", static_cast<std::string (*)(const std::string&)>(&M::GetSystemInfo))
      .Static(
          "GetSystemInfo",
          +[](Text sb, const Text& prefix, const Text& line_end) { return M::GetSystemInfo(sb, prefix, line_end), sb; })
      .Static("DumpAllInfo", &M::DumpAllInfo)
      .Static(
          "GetAllInfo", +[](Text sb) { return M::GetAllInfo(sb), sb; })
      .Static("GetIOSVersion", &M::GetIOSVersion)
      .Static("GetIosDeviceEnum", &M::GetIosDeviceEnum);
});
