// One Lua state, with all described classes of the program under their full names. Only this folder includes Lua.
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

// An error in a script, with its trace.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ScriptCore;

class ScriptState {
 public:
  // Has the standard library and the native modules lpeg, bit, cjson, socket and mime.
  ScriptState();
  // Functions and tables of scripts that the program still holds can no longer be used.
  ~ScriptState();
  ScriptState(const ScriptState&) = delete;
  ScriptState& operator=(const ScriptState&) = delete;

  // Makes all described types available. Call it again when more have been described.
  void ExposeTypes();

  // All three throw ScriptError. Several results are returned as a tuple.
  engine::Value Run(std::string_view source, const std::string& chunkName);
  engine::Value RunFile(const std::string& path);
  engine::Value Call(std::string_view functionPath, engine::Arguments arguments);

  // Reads a value by its dotted path ("RzLuaData.WanRoomData.mapId"); whole numbers are numeric keys. None when a part
  // is missing.
  engine::Value Get(std::string_view path) const;
  // Creates missing tables on the path.
  void Set(std::string_view path, const engine::Value& value);

  // The loader gives the source of a module for `require`, or none.
  void SetModuleLoader(std::function<std::optional<std::string>(const std::string& name)> loader);

  // Stops a script that runs for this many seconds without returning to the program; 0: no limit.
  void SetTimeLimit(double seconds);

  // Releases script values that the program no longer holds. Call it once a frame.
  void ReleaseDropped();
  void CollectGarbage();
  size_t MemoryUsed() const;
  // True while a script is running, directly or through the program.
  bool IsRunning() const;

  // File and line of the running script, `level` calls up, for error messages.
  std::string Where(int level = 1) const;

  // A script function that runs until it yields, and goes on when Resume is called.
  class Thread {
   public:
    // Gives the yielded values, or the results at the end. Throws ScriptError, which ends the thread too.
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
