// The host of the menu scripts: their bundles, their state and what happens to both from a start of the game to its
// end.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/Bundle.h"
#include "engine/Routine.h"
#include "scripting/ScriptState.h"

namespace LuaSystem {

// Finds scripts in bundles: "a/b/Name" is the asset "Name.lua.bytes" of the bundle "lua_a_b"; without a folder, of
// "lua".
class LuaLoader {
 public:
  ~LuaLoader();
  // The patched copy in the data folder; without one nothing happens.
  void AddBundle(const std::string& bundleName);
  // Patched or packaged. `onOK` is called whether or not the bundle could be had.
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

  // Made on first use, and again after DoDestroy.
  static LuaManager& Instance();
  static void AddLuaAssertBundleName(const std::string& name) { bundleList.insert(name); }

  // Loads the script bundles over several frames, then runs "logics/Game". On a started host it does nothing but what
  // the flag asks for: to call "Game.OnInitOK".
  engine::Routine AsynInitStart(bool callInitOK);
  // The same at once, from patched bundles only, with "Main.lua" first.
  void InitStart();

  scripting::ScriptState* Lua() { return lua.get(); }
  engine::Function raiseBeat;  // by its name, with what it tells
  engine::Value DoFile(const std::string& filename);
  // By dotted name. None, with a line, when there is no such function.
  engine::Value CallFunction(const std::string& funcName, engine::Arguments args);
  void LuaGC();
  // Both wait for the end of the frame when a script asks for them.
  void Close();
  static void DoDestroy();

 private:
  LuaManager();
  engine::Routine LoadBundles();
  void OpenNativeModules();
  void DefineRoutines();
  void StartLooper();
  scripting::ScriptState& Opened();
  // True when a script runs: `end` is then called at the end of the frame.
  static bool EndsLater(void (*end)());

  std::unique_ptr<scripting::ScriptState> lua;
  std::unique_ptr<LuaLoader> loader;
  engine::Ref<engine::Component> loop;
  bool isInit = false;
  static std::set<std::string> bundleList;
  static std::unique_ptr<LuaManager> _instance;
};

}  // namespace LuaSystem
