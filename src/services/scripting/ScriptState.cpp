/*
 * Runs scripts for the program: loads text as chunks, reads and writes values by dotted paths, and
 * steps coroutines. A loaded chunk goes through CallTop, which opens a Turn, adds a trace to
 * errors and throws them as ScriptError. Run, Get and Set work on the stack of `current`, so a
 * call that comes from a running script uses that script's coroutine. A Run or Resume under way
 * keeps the core alive, while threads refer to it weakly and leave their registry references in
 * `dropped` for ReleaseDropped.
 */
#include "scripting/ScriptState.h"

#include <cstdlib>

#include "engine/Files.h"
#include "scripting/ScriptCore.h"

namespace scripting {

using namespace engine;

namespace {

// Loads text only. Compiled chunks are refused, because Lua does not check them.
int LoadText(lua_State* lua, std::string_view source, const std::string& chunkName) {
  if (!source.starts_with('\x1b')) return luaL_loadbuffer(lua, source.data(), source.size(), chunkName.c_str());
  // Leaves a message and a status as luaL_loadbuffer does on failure, so callers handle both
  // alike.
  lua_pushfstring(lua, "%s is no script text", chunkName.c_str());
  return LUA_ERRSYNTAX;
}

// A searcher for require: it returns the loaded chunk, or a text that require adds to its message
// when nothing is found. A script that exists but does not load raises an error instead.
int FindModule(lua_State* lua) {
  return Protect(lua, [&] {
    auto& core = ScriptCore::Of(lua);
    std::string name = Read(lua, 1).ToText();
    auto source = core.loadModule ? core.loadModule(name) : std::nullopt;
    if (!source) return lua_pushstring(lua, "\n\tno packed script of this name"), 1;
    if (LoadText(lua, *source, "@" + name) != 0) throw ScriptError(lua_tostring(lua, -1));
    return 1;
  });
}

// Called for errors outside of any protected call, such as a lack of memory while the program passes a value. Lua would
// end the program after this function, so it throws instead.
int Panic(lua_State* lua) {
  const char* message = lua_tostring(lua, -1);
  throw ScriptError(message ? message : "script error outside of a protected call");
}

// Splits "a.b.c"; a part that is a whole number is a numeric key.
template <class F>
void ForEachPart(std::string_view path, F call) {
  // "units.3.name" gives the text "units", the number 3 and the text "name", the last one with
  // true. An empty path calls nothing, so Get then returns the table of globals.
  while (!path.empty()) {
    size_t dot = path.find('.');
    std::string_view part = path.substr(0, dot);
    bool isNumber = !part.empty() && part.find_first_not_of("0123456789") == part.npos;
    call(isNumber ? Value(std::atoi(std::string(part).c_str())) : Value(part), dot == path.npos);
    path = dot == path.npos ? std::string_view() : path.substr(dot + 1);
  }
}

}  // namespace

// The weak references to this core have expired, so nobody asks the state for values while it closes.
ScriptCore::~ScriptCore() {
  // Closing frees memory through Allocate, which still writes to `memory`; here the members exist.
  // `lua` is null if the state could not be created.
  if (lua) lua_close(lua);
}

Value CallTop(ScriptCore& core, lua_State* lua, int count) {
  int function = lua_gettop(lua) - count;
  // Takes the function, its arguments and the results off the stack on each way out, also when
  // Turn or Read throws. With 5 values and count 2, the function is at 3 and the top goes back to
  // 2.
  struct Cleared {
    lua_State* lua;
    int top;
    ~Cleared() { lua_settop(lua, top); }
  } cleared{lua, function - 1};
  Turn turn(core);
  lua_pushcfunction(lua, &AddTrace);
  lua_insert(lua, function);
  if (lua_pcall(lua, count, LUA_MULTRET, function) != 0) throw ScriptError(Read(lua, -1).ToText());
  int results = lua_gettop(lua) - function;
  Value result;
  if (results == 1) {
    result = Read(lua, -1);
  } else if (results > 1) {
    // Several results become one list; without results the value stays empty.
    auto all = std::make_shared<std::vector<Value>>();
    for (int i = 1; i <= results; ++i) all->push_back(Read(lua, function + i));
    result = Value(std::move(all));
  }
  return result;
}

static int GetInherited(lua_State* lua) {
  lua_gettable(lua, 1);
  return 1;
}

void PushEntry(lua_State* lua, const Value& key) {
  Push(lua, key);
  lua_rawget(lua, -2);
  // The raw look runs no script code. Only when it finds nil and there is a metatable does the
  // protected call follow, as __index may run a script or raise an error; hence the Turn.
  if (!lua_isnil(lua, -1) || !lua_getmetatable(lua, -2)) return;
  lua_pop(lua, 2);
  lua_pushcfunction(lua, &GetInherited);
  lua_pushvalue(lua, -2);
  Push(lua, key);
  Turn turn(ScriptCore::Of(lua));
  if (lua_pcall(lua, 2, 1, 0) == 0) return;
  lua_pop(lua, 1);
  lua_pushnil(lua);
}

ScriptState::ScriptState() : core_(std::make_shared<ScriptCore>()) {
  lua_State* lua = lua_newstate(&Allocate, core_.get());
  if (!lua) throw std::bad_alloc();
  core_->lua = core_->current = lua;
  // Set before the libraries are opened, because the calls that follow run outside of a protected
  // call.
  lua_atpanic(lua, &Panic);
  luaL_openlibs(lua);
  GuardLibraries(lua);
  CreateMetatables(lua);
  // Packed scripts are searched right after package.preload.
  lua_getglobal(lua, "package");
  lua_getfield(lua, -1, "loaders");
  // Goes from the top down so that no loader is overwritten: with 4 of them, 4 moves to 5, 3 to 4
  // and 2 to 3.
  for (int i = static_cast<int>(lua_objlen(lua, -1)); i >= 2; --i) {
    lua_rawgeti(lua, -1, i);
    lua_rawseti(lua, -2, i + 1);
  }
  lua_pushcfunction(lua, &FindModule);
  lua_rawseti(lua, -2, 2);
  lua_pop(lua, 2);
}

ScriptState::~ScriptState() = default;

void ScriptState::ExposeTypes() {
  for (const TypeInfo* type : AllTypes()) ExposeType(core_->lua, *type);
}

Value ScriptState::Run(std::string_view source, const std::string& chunkName) {
  auto core = core_;  // holds the core: if the state ends during the call, it is closed afterwards
  lua_State* lua = core_->current;
  if (LoadText(lua, source, chunkName) != 0) {
    std::string message = Read(lua, -1).ToText();
    lua_pop(lua, 1);
    throw ScriptError(message);
  }
  return CallTop(*core, lua, 0);
}

Value ScriptState::RunFile(const std::string& path) {
  auto source = files::ReadText(path);
  if (!source) throw ScriptError("no script " + path);
  return Run(*source, "@" + path);
}

Value ScriptState::Call(std::string_view functionPath, Arguments arguments) {
  Value function = Get(functionPath);
  if (!function.If<Function>()) throw ScriptError("no function " + std::string(functionPath));
  return function.If<Function>()->Call(arguments);
}

Value ScriptState::Get(std::string_view path) const {
  lua_State* lua = core_->current;
  int top = lua_gettop(lua);
  lua_pushvalue(lua, LUA_GLOBALSINDEX);
  ForEachPart(path, [&](const Value& key, bool) {
    // Once a part is missing or no table, the remaining parts give nil too.
    if (!lua_istable(lua, -1)) return lua_pushnil(lua);
    PushEntry(lua, key);
  });
  Value result = Read(lua, -1);
  lua_settop(lua, top);
  return result;
}

void ScriptState::Set(std::string_view path, const Value& value) {
  lua_State* lua = core_->current;
  int top = lua_gettop(lua);
  lua_pushvalue(lua, LUA_GLOBALSINDEX);
  ForEachPart(path, [&](const Value& key, bool last) {
    Push(lua, key);
    if (last) {
      Push(lua, value);
      return lua_rawset(lua, -3);
    }
    lua_rawget(lua, -2);
    // Anything else in the middle of the path is replaced by a new table: "a.b" set while `a` is 5
    // makes `a` a table. Access is raw, so no metamethod runs.
    if (lua_istable(lua, -1)) return;
    lua_pop(lua, 1);
    lua_newtable(lua);
    Push(lua, key);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, -4);
  });
  lua_settop(lua, top);
}

void ScriptState::SetModuleLoader(std::function<std::optional<std::string>(const std::string&)> loader) {
  core_->loadModule = std::move(loader);
}

void ScriptState::SetTimeLimit(double seconds) {
  // Counts from the next outermost Turn on, which works out the deadline.
  core_->timeLimit = seconds;
  // Lua counts steps for each coroutine separately, so the clock is checked often enough that many short ones cannot
  // add up.
  lua_sethook(core_->lua, seconds > 0 ? &StopWhenLate : nullptr, LUA_MASKCOUNT, 10000);
}

void ScriptState::ReleaseDropped() {
  for (int reference : core_->dropped) luaL_unref(core_->lua, LUA_REGISTRYINDEX, reference);
  core_->dropped.clear();
}
void ScriptState::CollectGarbage() {
  // The registry keeps dropped values alive until their references are given back, so this must
  // come before the collection.
  ReleaseDropped();
  lua_gc(core_->lua, LUA_GCCOLLECT, 0);
}
size_t ScriptState::MemoryUsed() const { return static_cast<size_t>(lua_gc(core_->lua, LUA_GCCOUNT, 0)) * 1024; }
bool ScriptState::IsRunning() const { return core_->depth > 0; }

struct ScriptState::Thread::Body {
  std::weak_ptr<ScriptCore> core;
  lua_State* lua = nullptr;
  int reference = LUA_NOREF;
  bool started = false, done = false;
  ~Body() {
    if (auto alive = core.lock()) alive->dropped.push_back(reference);
  }
};

ScriptState::Thread ScriptState::Start(const Function& function) {
  Thread thread;
  thread.body_ = std::make_shared<Thread::Body>();
  thread.body_->core = core_;
  thread.body_->lua = lua_newthread(core_->current);
  // Takes the new thread off the stack and keeps it in the registry, without which it could be
  // collected.
  thread.body_->reference = luaL_ref(core_->current, LUA_REGISTRYINDEX);
  Push(thread.body_->lua, Value(function));
  return thread;
}

bool ScriptState::Thread::Done() const { return !body_ || body_->done || body_->core.expired(); }

Value ScriptState::Thread::Resume(Arguments arguments) {
  if (Done()) return {};
  auto body = body_;
  auto core = body->core.lock();
  lua_State* lua = body->lua;
  for (const Value& argument : arguments) Push(lua, argument);
  body->done = true;  // false again if it yields
  Turn turn(*core);
  // Calls from the program during the resume must use the stack of this coroutine.
  lua_State* before = std::exchange(core->current, lua);
  int status = lua_resume(lua, static_cast<int>(arguments.size()));
  core->current = before;
  body->done = status != LUA_YIELD;
  if (status != 0 && status != LUA_YIELD) {
    lua_pushcfunction(lua, &AddTrace);  // adds a trace, as the failed thread still has its stack
    lua_insert(lua, -2);
    // The status does not matter: one value, the traced text or another error, is on top either
    // way.
    lua_pcall(lua, 1, 1, 0);
    throw ScriptError(Read(lua, -1).ToText());
  }
  // The negative count is the first slot, so further values are ignored. The stack is then
  // emptied, so that the next resume passes its own arguments alone.
  Value result = lua_gettop(lua) > 0 ? Read(lua, -lua_gettop(lua)) : Value();
  lua_settop(lua, 0);
  return result;
}

std::string ScriptState::Where(int level) const {
  lua_Debug info;
  // There are fewer calls than `level`: the text is empty.
  if (!lua_getstack(core_->current, level, &info)) return {};
  lua_getinfo(core_->current, "Sl", &info);
  return std::string(info.short_src) + ":" + std::to_string(info.currentline);
}

}  // namespace scripting
