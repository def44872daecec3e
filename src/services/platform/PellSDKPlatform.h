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
  using Optional = std::optional<std::string>;

#define PLAIN(name) static void name();
#define SENDS(name) static void name(const std::string& text);
#define TELLS(name)   \
  static Text name(); \
  static Optional name##F();
#define ASKS(name)                           \
  static Text name(const std::string& text); \
  static Optional name##F(const std::string& text);
#define FLAG(name) static bool name();
#include "platform/PellSDKCalls.def"

  static void initSDK(const std::string& jsonString, SDKCallBackDelegate dlg);
  static void addLocalNotification(const std::string& n_key, const std::string& n_body, int n_time, int repeatInterval);
  static void sendTracking(const std::string& type, const std::string& extend);
  static void callUniversalFunction(const std::string& functionName, const std::string& jsonString);
  static Text callUniversalFunctionWithBack(const std::string& functionName, const std::string& jsonString);
  static Optional callUniversalFunctionWithBackF(const std::string& functionName, const std::string& jsonString);
  static void callUniversalWebFunction(int kType, const std::string& functionName, const std::string& jsonString);
  static void setDebugEnv(bool isDebugEnv);
  // Only for texts that the library has returned, and only once for each.
  static void freeStr(Text& text);
  static Optional getMainScreenBrightness();
};
