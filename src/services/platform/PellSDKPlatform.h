// The functions of the publisher's library "new_sdk". Each one is looked up at its first call. If it is missing, only
// that call fails, with the function's name.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Gets the library's answers, from any thread: the type, and a JSON text or null.
using SDKCallBackDelegate = void (*)(int32_t type, const char* json);

struct PellSDKPlatform {
  static constexpr char libname[] = "new_sdk";
  // A text that belongs to the library, which must get it back exactly once.
  struct Text {
    const char* pointer = nullptr;
    bool held = false;
  };
  // A missing text reaches the library as a null pointer, and comes from it as one.
  using Optional = std::optional<std::string>;

#define PLAIN(name) static void name();
#define SENDS(name) static void name(const Optional& text);
#define TELLS(name)   \
  static Text name(); \
  static Optional name##F();
#define ASKS(name)                        \
  static Text name(const Optional& text); \
  static Optional name##F(const Optional& text);
#define FLAG(name) static bool name();
#include "platform/PellSDKCalls.def"

  static void initSDK(const Optional& jsonString, SDKCallBackDelegate dlg);
  static void addLocalNotification(const Optional& n_key, const Optional& n_body, int n_time, int repeatInterval);
  static void sendTracking(const Optional& type, const Optional& extend);
  static void callUniversalFunction(const Optional& functionName, const Optional& jsonString);
  static Text callUniversalFunctionWithBack(const Optional& functionName, const Optional& jsonString);
  static Optional callUniversalFunctionWithBackF(const Optional& functionName, const Optional& jsonString);
  static void callUniversalWebFunction(int kType, const Optional& functionName, const Optional& jsonString);
  static void setDebugEnv(bool isDebugEnv);
  // Only for texts that the library has returned, and only once for each.
  static void freeStr(Text& text);
  static Optional getMainScreenBrightness();
};
