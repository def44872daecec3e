// Shared by the files that speak to Lua: the state, what is remembered about it, and how values cross.
//
// Lua's errors jump over C++ frames. So nothing here calls a Lua function that can raise one while a C++ object is
// alive, except inside a protected call; and Protect() turns C++ exceptions into Lua errors at each border.
#pragma once

#include <lua.hpp>

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Types.h"
#include "engine/Value.h"

namespace scripting {

// All overloads of an operation that a type offers under one name.
struct Method {
  const engine::TypeInfo* type;
  std::string name;
  std::vector<std::reference_wrapper<const engine::OperationInfo>> overloads;
};

struct ScriptCore : std::enable_shared_from_this<ScriptCore> {
  lua_State* lua = nullptr;
  lua_State* current = nullptr;  // the coroutine that runs, or the main one
  int depth = 0;                 // calls into Lua that are under way
  std::vector<int> dropped;      // registry references to give back
  std::list<Method> methods;     // addresses are kept in closures
  std::function<std::optional<std::string>(const std::string&)> loadModule;
  double timeLimit = 0;
  double deadline = 0;
  bool late = false;  // the deadline has ended a script, whose errors now end all that called it
  size_t memory = 0;  // bytes in use

  ~ScriptCore();
  static ScriptCore& Of(lua_State* lua) {
    void* core = nullptr;
    lua_getallocf(lua, &core);
    return *static_cast<ScriptCore*>(core);
  }
};

// A call from the program into scripts. The outermost one has the time limit.
struct Turn {
  explicit Turn(ScriptCore& core);
  // Also puts right what a lack of memory, which jumps over the program's functions, has left as it was inside.
  ~Turn();
  ScriptCore& core;
  lua_State* current;
  int depth;
};

// The state's allocator, error handler and hook.
void* Allocate(void* core, void* block, size_t before, size_t size);
int AddTrace(lua_State* lua);
void StopWhenLate(lua_State* lua, lua_Debug*);
constexpr size_t kMostMemory = size_t{1} << 30;  // bytes a state may hold
// The pattern functions of texts.
void OpenPatterns(lua_State* lua);
// Replaces standard functions that would let a script end the program or outlive its time.
void GuardLibraries(lua_State* lua);

// Marks the metatables of the program's own values; its address is a key that no script can name.
inline char heldKey, typeKey;
// The value that userdata holds; none when it is no userdata of the program.
engine::Value* HeldIn(lua_State* lua, int index);
// The class that a table stands for, if it does.
const engine::TypeInfo* ClassAt(lua_State* lua, int index);

// The table that stands for a class in scripts.
void PushClass(lua_State* lua, const engine::TypeInfo& type);

// Leaves one value on the stack.
void Push(lua_State* lua, const engine::Value& value);
engine::Value Read(lua_State* lua, int index);
// Pushes what the table on top of the stack has, or inherits, under this key. An unknown one that it refuses is missing
// like any other.
void PushEntry(lua_State* lua, const engine::Value& key);
// Calls what lies below `count` arguments on the stack; throws ScriptError.
engine::Value CallTop(ScriptCore& core, lua_State* lua, int count);

void CreateMetatables(lua_State* lua);
void ExposeType(lua_State* lua, const engine::TypeInfo& type);

// Runs `call` and returns its number of results; a C++ exception becomes a Lua error once all C++ objects are gone.
template <class F>
int Protect(lua_State* lua, F call) {
  static char message[4096];
  int results = -1;
  ScriptCore& core = ScriptCore::Of(lua);
  lua_State* before = core.current;
  core.current = lua;
  try {
    results = call();
  } catch (const std::exception& error) {
    snprintf(message, sizeof message, "%s", error.what());
  } catch (...) {
    snprintf(message, sizeof message, "unknown exception");
  }
  core.current = before;
  if (results >= 0) return results;
  luaL_where(lua, 1);
  lua_pushstring(lua, message);
  lua_concat(lua, 2);
  return lua_error(lua);
}

}  // namespace scripting
