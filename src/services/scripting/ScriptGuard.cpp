// Protects the game from errors in scripts: limits time and memory, so that no pcall can get round them, and replaces
// standard functions that could end or corrupt the program.
#include <chrono>
#include <cstdlib>

#include "scripting/ScriptCore.h"
#include "scripting/ScriptState.h"

namespace scripting {

namespace {

// Scripts and program can call each other in turn. Each level needs room on the program's stack.
constexpr int kMostDepth = 150;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Adds the calls that led here, from `level` on, to the text on top of the stack.
void AddCalls(lua_State* lua, int level) {
  lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.traceback");
  lua_insert(lua, -2);
  lua_pushinteger(lua, level);
  lua_call(lua, 2, 1);
}

// When the time is over, pcall passes the error on instead of catching it.
int Rethrow(lua_State* lua) { return lua_error(lua); }

int ProtectedCall(lua_State* lua) {
  luaL_checkany(lua, 1);
  int status = lua_pcall(lua, lua_gettop(lua) - 1, LUA_MULTRET, 0);
  if (status != 0 && ScriptCore::Of(lua).late) return Rethrow(lua);
  lua_pushboolean(lua, status == 0);
  lua_insert(lua, 1);
  return lua_gettop(lua);
}

// Does not run the script's handler when the time is over, because nothing could stop it then.
int HandleError(lua_State* lua) {
  if (ScriptCore::Of(lua).late) return 1;
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, 1, 1);
  return 1;
}

// xpcall(function, handler, ...): what follows the handler goes to the function.
int ProtectedCallWithHandler(lua_State* lua) {
  luaL_checkany(lua, 2);
  lua_pushvalue(lua, 2);
  lua_pushcclosure(lua, &HandleError, 1);
  lua_pushvalue(lua, 1);
  lua_replace(lua, 2);
  lua_replace(lua, 1);
  int status = lua_pcall(lua, lua_gettop(lua) - 2, LUA_MULTRET, 1);
  if (status != 0 && ScriptCore::Of(lua).late) return Rethrow(lua);
  lua_pushboolean(lua, status == 0);
  lua_replace(lua, 1);
  return lua_gettop(lua);
}

// pairs() that also takes the program's maps. It goes through their entries as they are at that moment.
int Pairs(lua_State* lua) {
  if (HeldIn(lua, 1))
    Protect(lua, [&] {
      if (auto entries = HeldIn(lua, 1)->ToMap()) Push(lua, engine::Value(std::move(entries))), lua_replace(lua, 1);
      return 0;
    });
  luaL_checktype(lua, 1, LUA_TTABLE);
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_pushvalue(lua, 1);
  lua_pushnil(lua);
  return 3;
}

// Resumes a coroutine. The function in the upvalue gives false and a text when the coroutine failed.
int ResumeCoroutine(lua_State* lua) {
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  if (lua_toboolean(lua, 1) || !ScriptCore::Of(lua).late) return lua_gettop(lua);
  lua_settop(lua, 2);
  return Rethrow(lua);
}

constexpr char kSafeLibraries[] = R"lua(
local traceback = debug.traceback
for name in pairs(debug) do
  if name ~= "traceback" and name ~= "getinfo" and name ~= "getlocal" then debug[name] = nil end
end
-- Finalisers of scripts would run where nothing can catch or stop them.
newproxy = nil
local metatableOf = getmetatable
function getmetatable(value)
  local found = metatableOf(value)
  if type(value) ~= "userdata" or type(found) ~= "table" then return found end
  local copy = {}
  for key, entry in pairs(found) do copy[key] = entry end
  return copy
end
os.exit = function() error("a script cannot end the program; the game ends with QuitApp", 2) end
-- Only source text: Lua believes every byte of a compiled chunk.
string.dump = nil
local loadText, open = loadstring, io.open
function loadstring(text, name)
  if type(text) == "string" and text:byte() == 27 then return nil, "compiled scripts are not loaded" end
  return loadText(text, name)
end
function load(read, name)
  local parts = {}
  for part in read do
    if part == "" then break end
    parts[#parts + 1] = part
  end
  return loadstring(table.concat(parts), name or "=(load)")
end
function loadfile(path)
  local file, problem = open(path, "rb")
  if not file then return nil, problem end
  local text = file:read("*a")
  file:close()
  return loadstring(text, "@" .. path)
end
function dofile(path) return assert(loadfile(path))() end
)lua";

}  // namespace

void* Allocate(void* core, void* block, size_t before, size_t size) {
  size_t& memory = static_cast<ScriptCore*>(core)->memory;
  if (size > before && memory + (size - before) > kMostMemory) return nullptr;
  void* changed = nullptr;
  if (size == 0)
    std::free(block);
  else if (!(changed = std::realloc(block, size)))
    return nullptr;
  memory += size - before;
  return changed;
}

void StopWhenLate(lua_State* lua, lua_Debug*) {
  auto& core = ScriptCore::Of(lua);
  if (core.deadline == 0 || Now() <= core.deadline) return;
  core.late = true;
  luaL_where(lua, 0);
  lua_pushstring(lua, "stopped: the script ran for too long");
  lua_concat(lua, 2);
  AddCalls(lua, 1);
  lua_error(lua);
}

int AddTrace(lua_State* lua) {
  if (ScriptCore::Of(lua).late) return 1;  // the message has a trace of the place where the script was stopped
  if (!lua_isstring(lua, 1) && !luaL_callmeta(lua, 1, "__tostring")) lua_pushstring(lua, "error without a text");
  AddCalls(lua, 2);
  return 1;
}

Turn::Turn(ScriptCore& to) : core(to), current(to.current), depth(to.depth) {
  if (depth >= kMostDepth) throw ScriptError("scripts and program call each other without end");
  if (core.depth++ == 0 && core.timeLimit > 0) core.deadline = Now() + core.timeLimit;
}
Turn::~Turn() {
  core.current = current;
  core.depth = depth;
  if (depth > 0) return;
  core.deadline = 0;
  core.late = false;
}

void GuardLibraries(lua_State* lua) {
  lua_getglobal(lua, "debug");
  lua_getfield(lua, -1, "traceback");
  lua_setfield(lua, LUA_REGISTRYINDEX, "rondel.traceback");
  lua_getglobal(lua, "coroutine");
  lua_getfield(lua, -1, "resume");
  lua_pushcclosure(lua, &ResumeCoroutine, 1);
  lua_setfield(lua, -2, "resume");
  lua_pop(lua, 2);
  lua_getglobal(lua, "next");
  lua_pushcclosure(lua, &Pairs, 1);
  lua_setglobal(lua, "pairs");
  lua_register(lua, "pcall", &ProtectedCall);
  lua_register(lua, "xpcall", &ProtectedCallWithHandler);
  OpenPatterns(lua);
  if (luaL_dostring(lua, kSafeLibraries) != 0) throw ScriptError(lua_tostring(lua, -1));
}

}  // namespace scripting
