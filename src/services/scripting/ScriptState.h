// One Lua state, with every described class of the program under its full name. No other folder sees Lua.
//
// Values cross by the rules of engine::Value. Lists count from 0. Tables stay tables: the program gets a live view, and
// the script gets its own table back. 64-bit integers beyond 2^53 are decimal texts in scripts.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/Value.h"

namespace scripting {

// What a script did wrong, with its trace.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ScriptCore;

class ScriptState {
 public:
  // With the standard library and the native modules lpeg, bit, cjson, socket and mime.
  ScriptState();
  // Functions and tables that the program still holds are dead from now on.
  ~ScriptState();
  ScriptState(const ScriptState&) = delete;
  ScriptState& operator=(const ScriptState&) = delete;

  // Makes all described types reachable; again after more have been described.
  void ExposeTypes();

  // All three throw ScriptError. Several results come as a tuple.
  engine::Value Run(std::string_view source, const std::string& chunkName);
  engine::Value RunFile(const std::string& path);
  engine::Value Call(std::string_view functionPath, engine::Arguments arguments);

  // By dotted path ("RzLuaData.WanRoomData.mapId"), numbers as numeric keys; none when a part is missing.
  engine::Value Get(std::string_view path) const;
  // Creates the tables on the way.
  void Set(std::string_view path, const engine::Value& value);

  // Finds the source of a module for `require`, or none.
  void SetModuleLoader(std::function<std::optional<std::string>(const std::string& name)> loader);

  // Stops a script that runs longer than this without returning to the program; 0: never.
  void SetTimeLimit(double seconds);

  // Once a frame: gives back what the program no longer holds.
  void ReleaseDropped();
  void CollectGarbage();
  size_t MemoryUsed() const;
  // True while a script is running, directly or through the program.
  bool IsRunning() const;

  // File and line of the running script function, `level` calls up; for messages of functions given to scripts.
  std::string Where(int level = 1) const;

  // A script function that runs until it yields and is resumed by hand.
  class Thread {
   public:
    // The values given to yield, or the results at the end. Throws ScriptError, which also ends the thread.
    engine::Value Resume(engine::Arguments arguments = {});
    bool Done() const;

   private:
    friend class ScriptState;
    struct Body;
    std::shared_ptr<Body> body_;
  };
  Thread Start(const engine::Function& function);

 private:
  std::shared_ptr<ScriptCore> core_;
};

}  // namespace scripting
