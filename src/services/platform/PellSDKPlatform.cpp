/*
 * Forwards calls to the publisher's library, which is loaded at the first call, and turns optional
 * texts into C pointers and back. Most of the functions come from the list in PellSDKCalls.def: it
 * is included once with macros that define them and again with macros that register them for
 * scripts. The functions with other parameters are written out by hand and must be registered by
 * hand as well. Returned texts stay the library's property until freeStr gets them; the F forms
 * copy the text and do this themselves.
 */
#include "platform/PellSDKPlatform.h"

#include <dlfcn.h>

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Types.h"

namespace {

void* Find(const char* name) {
  // Loading is tried once, for "libnew_sdk.so", and a failure is kept too, so later calls throw
  // without trying again. RTLD_NOW makes unresolved symbols show up here and not in the middle of
  // a later call.
  static void* library = dlopen(("lib" + std::string(PellSDKPlatform::libname) + ".so").c_str(), RTLD_NOW);
  void* found = library ? dlsym(library, name) : nullptr;
  if (!found) throw std::runtime_error("the platform library has no entry point " + std::string(name));
  return found;
}

// Calls a function of the library by name: `Call<void(const char*)>(&place, "login", ...)`. Its address is kept in
// `place`.
template <class R, class... A>
R Call(void*& place, const char* name, A... arguments) {
  if (!place) place = Find(name);
  // The function's type is built from the arguments as passed, and nothing checks it against the
  // library. Callers must therefore pass the exact C types, which is why they use PointerOf and
  // int32_t{...}.
  return reinterpret_cast<R (*)(A...)>(place)(arguments...);
}

// The pointer is valid only as long as `text` lives and is unchanged. An empty text gives a
// pointer to "", not null.
const char* PointerOf(const PellSDKPlatform::Optional& text) { return text ? text->c_str() : nullptr; }

PellSDKPlatform::Text Hold(const char* text) { return {text, true}; }

PellSDKPlatform::Optional Take(PellSDKPlatform::Text text) {
  PellSDKPlatform::Optional copy;
  if (text.pointer) copy = text.pointer;
  // The copy has to be made before this call, which gives the memory back and clears the pointer.
  PellSDKPlatform::freeStr(text);
  return copy;
}

}  // namespace

// Each function that uses the macro gets its own `place`, so an address is looked up once per
// function. The macro ends in an open return expression, which lets FLAG append its "!= 0".
#define CALL(R, name, ...)      \
  static void* place = nullptr; \
  return Call<R>(place, #name __VA_OPT__(, ) __VA_ARGS__)
#define CALL_TEXT(name, ...)    \
  static void* place = nullptr; \
  return Hold(Call<const char*>(place, #name __VA_OPT__(, ) __VA_ARGS__))

using P = PellSDKPlatform;
#define PLAIN(name) \
  void P::name() { CALL(void, name); }
#define SENDS(name) \
  void P::name(const Optional& text) { CALL(void, name, PointerOf(text)); }
#define TELLS(name)                      \
  P::Text P::name() { CALL_TEXT(name); } \
  P::Optional P::name##F() { return Take(name()); }
#define ASKS(name)                                                            \
  P::Text P::name(const Optional& text) { CALL_TEXT(name, PointerOf(text)); } \
  P::Optional P::name##F(const Optional& text) { return Take(name(text)); }
#define FLAG(name) \
  bool P::name() { CALL(int32_t, name) != 0; }
#include "platform/PellSDKCalls.def"

void P::initSDK(const Optional& jsonString, SDKCallBackDelegate dlg) {
  CALL(void, initSDK, PointerOf(jsonString), dlg);
}
void P::addLocalNotification(const Optional& n_key, const Optional& n_body, int n_time, int repeatInterval) {
  CALL(void, addLocalNotification, PointerOf(n_key), PointerOf(n_body), int32_t{n_time}, int32_t{repeatInterval});
}
void P::sendTracking(const Optional& type, const Optional& extend) {
  CALL(void, sendTracking, PointerOf(type), PointerOf(extend));
}
void P::callUniversalFunction(const Optional& functionName, const Optional& jsonString) {
  CALL(void, callUniversalFunction, PointerOf(functionName), PointerOf(jsonString));
}
P::Text P::callUniversalFunctionWithBack(const Optional& functionName, const Optional& jsonString) {
  CALL_TEXT(callUniversalFunctionWithBack, PointerOf(functionName), PointerOf(jsonString));
}
P::Optional P::callUniversalFunctionWithBackF(const Optional& functionName, const Optional& jsonString) {
  return Take(callUniversalFunctionWithBack(functionName, jsonString));
}
void P::callUniversalWebFunction(int kType, const Optional& functionName, const Optional& jsonString) {
  CALL(void, callUniversalWebFunction, int32_t{kType}, PointerOf(functionName), PointerOf(jsonString));
}
void P::setDebugEnv(bool isDebugEnv) { CALL(void, setDebugEnv, int32_t{isDebugEnv}); }

void P::freeStr(Text& text) {
  // The flag is cleared before the text is given back, so a second call with the same object only
  // warns. A copied Text has a flag of its own, so only one of the copies may be given back.
  if (!std::exchange(text.held, false))
    return engine::console::Warning("freeStr: not a text of the platform library, or given back before");
  CALL(void, freeStr, std::exchange(text.pointer, nullptr));
}

P::Optional P::getMainScreenBrightness() {
  static void* place = nullptr;
  char* text = Call<char*>(place, "getMainScreenBrightness");
  Optional copy;
  if (text) copy = text;
  // This text is released with std::free and not with freeStr, so it must not be wrapped in a
  // Text. A null pointer is allowed here.
  std::free(text);
  return copy;
}

// For scripts, which hear all answers from then on, on the main thread. PellSDKManager gets none any more.
static void InitForScripts(const P::Optional& jsonString, engine::Function dlg) {
  // It is static because the library takes a plain function pointer, and a lambda with captures
  // cannot become one. It is set before initSDK, so that the first answer already finds it.
  static engine::Function answers;
  answers = std::move(dlg);
  P::initSDK(jsonString, [](int32_t type, const char* json) {
    engine::frame::Post([type, text = json ? engine::Value(json) : engine::Value()] {
      if (answers) answers(type, text);
    });
  });
}

static void DescribePellSDKPlatform() {
  engine::Describe<P::Text>("PellSDKPlatform.Text");
  engine::Describe<P> type("PellSDKPlatform");
  type.Constructor<>().Constant("libname", std::string(P::libname));
#define PLAIN(name) type.Static(#name, &P::name);
#define SENDS(name) type.Static(#name, &P::name);
#define TELLS(name) type.Static(#name, &P::name).Static(#name "F", &P::name##F);
#define ASKS(name) type.Static(#name, &P::name).Static(#name "F", &P::name##F);
#define FLAG(name) type.Static(#name, &P::name);
#include "platform/PellSDKCalls.def"
  type.Static("initSDK", &InitForScripts)
      .Static("addLocalNotification", &P::addLocalNotification)
      .Static("sendTracking", &P::sendTracking)
      .Static("callUniversalFunction", &P::callUniversalFunction)
      .Static("callUniversalFunctionWithBack", &P::callUniversalFunctionWithBack)
      .Static("callUniversalFunctionWithBackF", &P::callUniversalFunctionWithBackF)
      .Static("callUniversalWebFunction", &P::callUniversalWebFunction)
      .Static("setDebugEnv", &P::setDebugEnv)
      .Static("freeStr", &P::freeStr)
      .Static("getMainScreenBrightness", &P::getMainScreenBrightness);
}
static const engine::Description kPellSDKPlatformTypes(&DescribePellSDKPlatform);
