#include "platform/PellSDKPlatform.h"

#include <dlfcn.h>

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/Console.h"
#include "engine/Types.h"

namespace {

void* Find(const char* name) {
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
  return reinterpret_cast<R (*)(A...)>(place)(arguments...);
}

PellSDKPlatform::Text Hold(const char* text) { return {text, true}; }

PellSDKPlatform::Optional Take(PellSDKPlatform::Text text) {
  PellSDKPlatform::Optional copy;
  if (text.pointer) copy = text.pointer;
  PellSDKPlatform::freeStr(text);
  return copy;
}

}  // namespace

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
  void P::name(const std::string& text) { CALL(void, name, text.c_str()); }
#define TELLS(name)                      \
  P::Text P::name() { CALL_TEXT(name); } \
  P::Optional P::name##F() { return Take(name()); }
#define ASKS(name)                                                            \
  P::Text P::name(const std::string& text) { CALL_TEXT(name, text.c_str()); } \
  P::Optional P::name##F(const std::string& text) { return Take(name(text)); }
#define FLAG(name) \
  bool P::name() { CALL(int32_t, name) != 0; }
#include "platform/PellSDKCalls.def"

void P::initSDK(const std::string& jsonString, SDKCallBackDelegate dlg) {
  CALL(void, initSDK, jsonString.c_str(), dlg);
}
void P::addLocalNotification(const std::string& n_key, const std::string& n_body, int n_time, int repeatInterval) {
  CALL(void, addLocalNotification, n_key.c_str(), n_body.c_str(), int32_t{n_time}, int32_t{repeatInterval});
}
void P::sendTracking(const std::string& type, const std::string& extend) {
  CALL(void, sendTracking, type.c_str(), extend.c_str());
}
void P::callUniversalFunction(const std::string& functionName, const std::string& jsonString) {
  CALL(void, callUniversalFunction, functionName.c_str(), jsonString.c_str());
}
P::Text P::callUniversalFunctionWithBack(const std::string& functionName, const std::string& jsonString) {
  CALL_TEXT(callUniversalFunctionWithBack, functionName.c_str(), jsonString.c_str());
}
P::Optional P::callUniversalFunctionWithBackF(const std::string& functionName, const std::string& jsonString) {
  return Take(callUniversalFunctionWithBack(functionName, jsonString));
}
void P::callUniversalWebFunction(int kType, const std::string& functionName, const std::string& jsonString) {
  CALL(void, callUniversalWebFunction, int32_t{kType}, functionName.c_str(), jsonString.c_str());
}
void P::setDebugEnv(bool isDebugEnv) { CALL(void, setDebugEnv, int32_t{isDebugEnv}); }

void P::freeStr(Text& text) {
  if (!std::exchange(text.held, false))
    return engine::console::Warning("freeStr: not a text of the platform library, or given back before");
  CALL(void, freeStr, std::exchange(text.pointer, nullptr));
}

P::Optional P::getMainScreenBrightness() {
  static void* place = nullptr;
  char* text = Call<char*>(place, "getMainScreenBrightness");
  Optional copy;
  if (text) copy = text;
  std::free(text);
  return copy;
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
  type.Static("addLocalNotification", &P::addLocalNotification)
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
