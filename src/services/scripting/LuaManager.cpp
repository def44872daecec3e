/*
 * Hosts the game's script state: it loads script bundles, finds modules in them, starts the game's
 * scripts and calls them every frame. The first Instance call builds the state with its module
 * loader, native modules, routine functions and beats. Bundle names must be in bundleList before
 * InitStart or AsynInitStart, because the scripts are read from the bundles which these load. From
 * then on LuaLooper raises the beats. Close ends the state and DoDestroy the host as well; both
 * wait until a running script has returned.
 */
#include "scripting/LuaManager.h"

#include <algorithm>

#include "core/App.h"
#include "core/Folders.h"
#include "core/Immortal.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/BundleFetch.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/RoutineValues.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "resource/PatchedCopies.h"
#include "scripting/LuaDefConst.h"
#include "scripting/LuaUtil.h"

using namespace engine;

namespace LuaSystem {

namespace {

std::string Without(std::string text, std::string_view part) {
  // Searches from the start after each cut, so a match formed by the cut goes, too: "x.a.abb"
  // without ".ab" becomes "x.ab" and then "x". The part must not be empty, or the loop would not
  // end.
  for (size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
  return text;
}

// Defined before the game's scripts run: the beats, which call functions every frame, and routines.
constexpr char kBaseScript[] = R"lua(
local function traceback(problem) return debug.traceback(tostring(problem), 2) end
local function beat()
  local handlers = {}  -- another list whenever it changes: who joins or leaves meanwhile counts from the next time on
  return {
    Add = function(_, f, owner)
      handlers = {unpack(handlers)}
      handlers[#handlers + 1] = {f, owner}
    end,
    Remove = function(_, f, owner)
      local left = {}
      for _, handler in ipairs(handlers) do
        if handler[1] ~= f or handler[2] ~= owner then left[#left + 1] = handler end
      end
      handlers = left
    end,
    Raise = function(_, ...)
      for _, handler in ipairs(handlers) do
        local ok, problem
        if handler[2] ~= nil then ok, problem = xpcall(handler[1], traceback, handler[2], ...)
        else ok, problem = xpcall(handler[1], traceback, ...) end
        if not ok then LuaSystem.LuaUtil.LogError(problem) end
      end
    end,
  }
end
UpdateBeat, LateUpdateBeat, FixedUpdateBeat = beat(), beat(), beat()
Yield = coroutine.yield
EndOfFrame = "EndOfFrame"

-- For the program. Scripts may bring beats of their own.
return function(name, ...)
  local beat = _G[name]
  if beat and beat.Raise then beat:Raise(...) end
end
)lua";

// Calls the scripts' beats, even when the game has no focus.
class LuaLooper : public Component {
 public:
  void Update() override {
    Raise("UpdateBeat", Time::deltaTime, Time::unscaledDeltaTime);
    // The state is asked for again after the beat instead of being kept from before it.
    if (auto* lua = State()) lua->ReleaseDropped();
  }
  void LateUpdate() override { Raise("LateUpdateBeat"); }
  void FixedUpdate() override { Raise("FixedUpdateBeat", Time::fixedDeltaTime); }

 private:
  static scripting::ScriptState* State() { return LuaManager::Instance().Lua(); }
  template <class... Args>
  void Raise(const char* beat, const Args&... args) {
    // The beat is looked up by name at each call, so one that a script has put in its place
    // counts. An error in one handler is logged and the next handler still runs.
    if (State()) LuaManager::Instance().raiseBeat(beat, args...);
  }
};

// Runs a script function, and waits for each value that it yields.
Routine RunThread(scripting::ScriptState::Thread thread, std::vector<Value> arguments) {
  // The thread and the arguments are taken by value, because the routine goes on after its caller
  // has returned. The arguments go into the first Resume; a function that does not yield is done
  // there and skips the loop.
  Value yielded = thread.Resume(arguments);
  while (!thread.Done()) {
    co_yield YieldOf(yielded);
    yielded = thread.Resume();
  }
}

}  // namespace

std::string LuaDefConst::FrameworkRoot() { return files::PackagedFolder() + "/Script/core/luaBase"; }

// ---- bundles ----

LuaLoader::~LuaLoader() {
  for (auto& [name, bundle] : bundles_)
    if (bundle) bundle->Unload(true);
}

void LuaLoader::Register(const std::string& bundleName, Bundle* bundle) {
  // The key must match the one that ReadFile builds: "lua/lua_logics.ab" is kept as "lua_logics".
  // A second bundle of the same name unloads the first.
  Ref<Bundle>& place = bundles_[Without(Without(bundleName, "lua/"), ".ab")];
  if (place) place->Unload(true);
  place = bundle;
}

void LuaLoader::AddBundle(const std::string& bundleName) {
  std::string path = Folders::DataPath() + StringUtils::ToLower(bundleName);
  auto bytes = files::Read(path);
  // A file that cannot be read is passed over without a message, while one that is there but does
  // not open is refused with its error.
  if (!bytes) return;
  Log::LogInfo("AddBundle url = " + path);
  std::string error;
  if (Bundle* bundle = Bundle::Open(std::move(*bytes), StringUtils::ToLower(bundleName), error))
    Register(StringUtils::ToLower(bundleName), bundle);
  else
    PatchedCopies::Refuse(StringUtils::ToLower(bundleName), error);
}

Routine LuaLoader::AsynAddBundle(std::string bundleName, std::function<void()> onOK) {
  bundleName = StringUtils::ToLower(bundleName);
  std::shared_ptr<BundleFetch> fetch;
  co_yield PatchedCopies::Fetch(bundleName, "", 0, &fetch);
  if (fetch->bundle) {
    Register(bundleName, fetch->bundle);
  } else {
    Log::LogInfo("Can't load lua AssetBundle : {0}", PatchedCopies::Url(bundleName));
    console::Error(bundleName + ": " + fetch->error);
  }
  // Called after a failure, too: LoadBundles counts these calls and would otherwise wait for ever.
  if (onOK) onOK();
}

// The folder picks the bundle and the rest the asset: "logics/Game" is "Game.lua.bytes" in
// "lua_logics", and "Main.lua" is "Main.lua.bytes" in "lua". The folder is put in lower case, but
// the file name keeps its case. Gives nothing when the bundle or the asset is missing.
std::optional<std::string> LuaLoader::ReadFile(const std::string& fileName) const {
  size_t slash = fileName.rfind('/');
  std::string folder = slash == fileName.npos ? "" : "_" + StringUtils::ToLower(fileName.substr(0, slash));
  std::replace(folder.begin(), folder.end(), '/', '_');
  // Without a slash, npos + 1 wraps round to 0 and the whole name is taken.
  std::string name = fileName.substr(slash + 1);
  if (!name.ends_with(".lua")) name += ".lua";
  auto bundle = bundles_.find("lua" + folder);
  if (bundle == bundles_.end() || !bundle->second) return {};
  auto* asset = bundle->second->TryLoad<TextAsset>(name + ".bytes");
  if (!asset) return {};
  return asset->text;
}

// ---- the host ----

std::set<std::string> LuaManager::bundleList;
std::unique_ptr<LuaManager> LuaManager::_instance;

LuaManager& LuaManager::Instance() {
  // _instance stays empty until the constructor returns, so nothing that the constructor calls may
  // ask for Instance. After DoDestroy the next call builds a new host.
  if (!_instance) _instance.reset(new LuaManager);
  return *_instance;
}

LuaManager::LuaManager() : lua(std::make_unique<scripting::ScriptState>()), loader(std::make_unique<LuaLoader>()) {
  Immortal::Add<LoadBehaviour>();
  // Turns the dots of a module name into slashes, so require "logics.Game" reads the same file as
  // DoFile("logics/Game").
  lua->SetModuleLoader([this](const std::string& name) {
    std::string path = name;
    std::replace(path.begin(), path.end(), '.', '/');
    return loader->ReadFile(path);
  });
  lua->SetTimeLimit(10);  // ends a script that loops for ever
  OpenNativeModules();
  lua->ExposeTypes();
  DefineRoutines();
  // The base script gives back the function that raises a beat by its name; LuaLooper calls it
  // through this member.
  raiseBeat = lua->Run(kBaseScript, "=base").To<Function>();
}

static std::string DebuggerFolder() { return files::PersistentFolder() + "/Android/Lua/mobdebug/"; }

// The order matters to scripts. Modules for binary messages do not exist here; a script that requires one gets an error
// that says so.
void LuaManager::OpenNativeModules() {
  // require looks in package.preload first, so the absent modules fail with their own message. The
  // others are loaded under pcall: one that fails is printed and the rest still follow.
  lua->Run(R"lua(
    for _, name in ipairs {"pb", "sproto.core", "protobuf.c"} do
      package.preload[name] = function() error("the module " .. name .. " is not part of this build") end
    end
    for _, name in ipairs {"lpeg", "bit", "socket.core", "cjson", "cjson.safe", "mime.core"} do
      local ok, problem = pcall(require, name)
      if not ok then print(problem) end
    end
  )lua",
           "=modules");
  if (files::Exists(DebuggerFolder())) OpenZbsDebugger("127.0.0.1");
}

void LuaManager::OpenZbsDebugger(const std::string& ip) {
  if (!files::Exists(DebuggerFolder())) return Log::LogWarning("no script debugger in {0}", DebuggerFolder());
  Opened().Set("DebugServerIp", ip);
}

void LuaManager::PrintDelegate() {
  Log::LogInfo("PrintDelegate----------->");
  for (const TypeInfo* type : AllTypes())
    for (const EventInfo& event : type->events) Log::LogInfo(type->Name() + "." + event.name);
  Log::LogInfo("PrintDelegate----------- end>");
}

void LuaManager::DefineRoutines() {
  auto define = [&](const char* name, std::function<Value(Arguments)> call) {
    lua->Set(name, Function::Of(std::move(call)));
  };
  // StartRoutine(function, ...) or StartRoutine(routine)
  define("StartRoutine", [this](Arguments a) -> Value {
    if (a.empty()) throw ConversionError("StartRoutine wants a function or a routine");
    auto& holder = Immortal::Add<LoadBehaviour>();
    // A ready routine is started as it is. Otherwise a[0] becomes a script thread and the rest its
    // arguments: StartRoutine(f, 1, 2) runs f(1, 2).
    if (ValueTraits<Routine>::Held(a[0]))
      return ValueTraits<RoutineHandle>::To(holder.StartRoutine(a[0].To<Routine>()));
    auto thread = lua->Start(a[0].To<Function>());
    return ValueTraits<RoutineHandle>::To(holder.StartRoutine(RunThread(thread, {a.begin() + 1, a.end()})));
  });
  define("StopRoutine", [](Arguments a) {
    // Takes the handle that StartRoutine gave; without an argument it does nothing.
    if (!a.empty()) Immortal::Add<LoadBehaviour>().StopRoutine(a[0].To<RoutineHandle>());
    return Value();
  });
}

void LuaManager::StartLooper() { loop = Immortal::Instance().AddComponent<LuaLooper>(); }

Routine LuaManager::LoadBundles() {
  auto& holder = Immortal::Add<LoadBehaviour>();
  // Shared with the callbacks, each of which adds one when its bundle is done, loaded or not. The
  // bundles load side by side; with an empty list the wait ends at once.
  auto counter = std::make_shared<size_t>(0);
  size_t started = bundleList.size();  // names added during the loop wait for the next start
  for (const std::string& name : bundleList)
    holder.StartRoutine(loader->AsynAddBundle(name, [counter] { ++*counter; }));
  while (*counter < started) co_yield 1;
}

Routine LuaManager::AsynInitStart(bool callInitOK) {
  if (!isInit) {
    // The bundles must be there before DoFile can read from them, and the beats begin once the
    // game's script has run. If that script throws, isInit stays false and a later call tries
    // again. When already started, a call just reports OnInitOK if asked to.
    co_yield LoadBundles();
    DoFile("logics/Game");
    StartLooper();
  }
  isInit = true;
  if (callInitOK) LuaUtil::CallMethod("Game", "OnInitOK", LuaUtil::kPlatform);
}

void LuaManager::InitStart() {
  // Sets the flag before the work, so a second call returns at once, even one made by a script
  // that is started here.
  if (std::exchange(isInit, true)) return;
  for (const std::string& name : bundleList) loader->AddBundle(name);
  DoFile("Main.lua");
  Opened().Call("Main", {});
  StartLooper();
  DoFile("logics/Game");
  LuaUtil::CallMethod("Game", "OnInitOK", LuaUtil::kPlatform);
}

scripting::ScriptState& LuaManager::Opened() {
  // DoFile and the other users of Opened fail loudly after Close, whereas CallFunction and LuaGC
  // quietly do nothing.
  if (!lua) throw std::logic_error("the script host is closed");
  return *lua;
}

Value LuaManager::DoFile(const std::string& filename) {
  // Must come before the loader is used, as Close drops both and this check throws first.
  auto& state = Opened();
  Log::LogInfo("lua.DoFile(filename) filename " + filename);
  auto source = loader->ReadFile(filename);
  if (!source) throw scripting::ScriptError("no script " + filename);
  // The "@" tells Lua that the chunk's name is a file name, which error messages then show.
  return state.Run(*source, "@" + filename);
}

Value LuaManager::CallFunction(const std::string& funcName, Arguments args) {
  // A closed host and an unknown name both give an empty value, so the caller cannot tell them
  // from a function that returns nothing.
  if (!lua) return {};
  Log::LogInfo("Lua manager CallFunction funcName = " + funcName);
  Value function = lua->Get(funcName);
  if (auto* found = function.If<Function>()) return found->Call(args);
  Log::LogInfo("no script function " + funcName);
  return {};
}

void LuaManager::LuaGC() {
  if (lua) lua->CollectGarbage();
}

// A script that ends its own state must return from it first.
bool LuaManager::EndsLater(void (*end)()) {
  // False tells the caller to go on at once. True means that the end has been put off and the
  // caller must return. As the function pointer can carry no state, the put-off call has to look
  // up _instance again.
  if (!_instance || !_instance->lua || !_instance->lua->IsRunning()) return false;
  frame::AfterDestruction(end);
  return true;
}

void LuaManager::Close() {
  if (EndsLater([] {
        if (_instance) _instance->Close();
      }))
    return;
  // The looper goes first, as it calls into the state. The loader goes last, because the state's
  // module loader reads through it.
  DestroyNow(loop);
  lua.reset();
  loader.reset();
}

void LuaManager::DoDestroy() {
  if (EndsLater(&DoDestroy)) return;
  // Routines started by scripts hold threads of the state, so they are stopped before it is
  // closed. This happens even when there is no host.
  Immortal::Add<LoadBehaviour>().StopAllRoutines();
  if (!_instance) return;
  _instance->Close();
  // Clears the program's pointer only if it points to this host, which is about to be deleted.
  if (App::luaManager == _instance.get()) App::luaManager = nullptr;
  _instance.reset();
}

static void DescribeLuaManager() {
  using C = LuaDefConst;
  Describe<C>("LuaSystem.LuaDefConst")
      .Constant("AppName", C::AppName)
      .Constant("LuaTempDir", C::LuaTempDir)
      .Constant("AppPrefix", C::AppPrefix)
      .Constant("ExtName", C::ExtName)
      .Constant("AssetDir", C::AssetDir)
      .Constant("WebUrl", C::WebUrl)
      .Constant("ResPrefabPath", C::ResPrefabPath)
      .StaticProperty("FrameworkRoot", &C::FrameworkRoot)
      .StaticField("UserId", &C::UserId)
      .StaticField("SocketPort", &C::SocketPort)
      .StaticField("SocketAddress", &C::SocketAddress);
  // Described by name alone, so that the Lua property has a type that scripts can hold.
  Describe<scripting::ScriptState>("LuaState");
  Describe<LuaManager>("LuaSystem.LuaManager")
      .StaticProperty("Instance", &LuaManager::Instance)
      .Property("Lua", &LuaManager::Lua)
      .Static("AddLuaAssertBundleName", &LuaManager::AddLuaAssertBundleName)
      .Static("DoDestroy", &LuaManager::DoDestroy)
      .Operation("AsynInitStart", &LuaManager::AsynInitStart)
      .Operation("InitStart", &LuaManager::InitStart)
      .Operation("DoFile", &LuaManager::DoFile)
      .Operation(
          "CallFunction", +[](LuaManager& host, const std::string& name,
                              const std::vector<Value>& args) { return host.CallFunction(name, args); })
      .Operation("LuaGC", &LuaManager::LuaGC)
      .Operation("Close", &LuaManager::Close)
      .Operation("OpenZbsDebugger", &LuaManager::OpenZbsDebugger);
}
static const engine::Description kLuaManagerTypes(&DescribeLuaManager);

}  // namespace LuaSystem
