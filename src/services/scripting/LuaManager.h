// Runs the menu scripts: loads their bundles, and creates and closes their state with each start of the game.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/Bundle.h"
#include "engine/Routine.h"
#include "scripting/ScriptState.h"

namespace LuaSystem {

// Finds scripts in bundles: "a/b/Name" is the asset "Name.lua.bytes" of the bundle "lua_a_b"; without a folder, of
// "lua".
class LuaLoader {
 public:
  ~LuaLoader();
  // Adds the patched copy from the data folder, if there is one.
  void AddBundle(const std::string& bundleName);
  // Adds the patched or the packaged bundle. `onOK` is called even if neither could be loaded.
  engine::Routine AsynAddBundle(std::string bundleName, std::function<void()> onOK);
  std::optional<std::string> ReadFile(const std::string& fileName) const;

 private:
  void Register(const std::string& bundleName, engine::Bundle* bundle);
  std::map<std::string, engine::Ref<engine::Bundle>> bundles_;
};

class LuaManager {
 public:
  // Runs routines of the host and of the scripts.
  class LoadBehaviour : public engine::Component {};

  // Created on first use, and again after DoDestroy.
  static LuaManager& Instance();
  static void AddLuaAssertBundleName(const std::string& name) { bundleList.insert(name); }

  // Loads the script bundles over several frames, then runs "logics/Game" and, if `callInitOK` is set, "Game.OnInitOK".
  // If scripts are running already, it only does the latter.
  engine::Routine AsynInitStart(bool callInitOK);
  // Does the same at once, from patched bundles only, and runs "Main.lua" first.
  void InitStart();

  scripting::ScriptState* Lua() { return lua.get(); }
  engine::Function raiseBeat;  // calls all functions of a beat, given its name and arguments
  engine::Value DoFile(const std::string& filename);
  // Calls a function by its dotted name. None, with a line in the log, when it does not exist.
  engine::Value CallFunction(const std::string& funcName, engine::Arguments args);
  void LuaGC();
  // Tells the scripts where their debugger is, if it is installed.
  void OpenZbsDebugger(const std::string& ip);
  // Writes to the log what script functions can be added to.
  static void PrintDelegate();
  // If a script calls these, they wait until the end of the frame.
  void Close();
  static void DoDestroy();

 private:
  LuaManager();
  engine::Routine LoadBundles();
  void OpenNativeModules();
  void DefineRoutines();
  void StartLooper();
  scripting::ScriptState& Opened();
  // While a script is running, calls `end` at the end of the frame and gives true.
  static bool EndsLater(void (*end)());

  std::unique_ptr<scripting::ScriptState> lua;
  std::unique_ptr<LuaLoader> loader;
  engine::Ref<engine::Component> loop;
  bool isInit = false;
  static std::set<std::string> bundleList;
  static std::unique_ptr<LuaManager> _instance;
};

}  // namespace LuaSystem
