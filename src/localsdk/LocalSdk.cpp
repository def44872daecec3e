// Simulates the publisher's platform on this machine: it knows one player and one server, and answers as the real
// library would.
//
// A settings file, named by RONDEL_SDK_SETTINGS, can make answers late, wrong or missing. It is a JSON object:
//   {"delay": 0.5, "thread": true, "silent": [19], "answers": {"1": {"errornu": "3"}}, "host": "http://127.0.0.1:8080"}
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <thread>
#include <vector>

#include "engine/Device.h"

using Json = nlohmann::ordered_json;
using Clock = std::chrono::steady_clock;

// C linkage keeps the plain function name and default visibility keeps it in the library's symbol
// table, so a program that loads the library can find it by name.
#define EXPORT extern "C" [[gnu::visibility("default")]]

namespace {

// An answer waiting for Tick. It owns its text, since the caller's JSON is gone by the time it is
// delivered.
struct Answer {
  Clock::time_point due;
  int32_t type;
  std::string text;
};

// All state behind the exported functions. Requests end in Reply, which chooses the text and hands
// it either to the queue, emptied by Tick, or to a thread that delivers it by itself.
struct Platform {
  void (*callback)(int32_t, const char*) = nullptr;
  Json settings = Json::object();
  std::vector<Answer> queue;  // used by the game's thread only
  // Kept until the end to be joined; each answer in thread mode adds one.
  std::vector<std::thread> threads;
  std::map<std::string, std::string> notifications;
  bool isLogined = false, isDebug = false;
  std::string brightness = "1";

  Platform() {
    const char* path = std::getenv("RONDEL_SDK_SETTINGS");
    if (!path) return;
    std::ifstream file(path);
    // With exceptions off, a missing or malformed file gives a discarded value. That is no object,
    // so the settings stay empty and each lookup uses its default.
    Json read = Json::parse(file, nullptr, false);
    if (read.is_object()) settings = read;
  }
  ~Platform() {
    // The threads use this object, and destroying a std::thread that is still joinable ends the
    // program. Leaving may therefore take as long as the delay.
    for (std::thread& thread : threads) thread.join();
  }

  void Reply(int32_t type, Json answer) {
    if (!callback) return;
    // Entries are compared as JSON numbers: 19 silences type 19, the text "19" does not.
    for (const Json& silent : settings.value("silent", Json::array()))
      if (silent == type) return;
    Json own = settings.value("answers", Json::object());
    // The settings' answer replaces the whole reply and is not merged into it: {"errornu": "3"}
    // for type 3 arrives without a "root".
    if (auto found = own.find(std::to_string(type)); found != own.end()) answer = *found;
    // A string is sent without quotes, so the settings can also deliver text that is not valid
    // JSON.
    std::string text = answer.is_string() ? answer.get<std::string>() : answer.dump();
    // Seconds become whole milliseconds: 0.5 gives 500, and anything below 0.001 gives 0.
    auto delay = std::chrono::milliseconds(static_cast<int>(settings.value("delay", 0.0) * 1000));
    if (settings.value("thread", false))
      threads.emplace_back([=, this] {
        // The callback runs on this thread and not on the game's, so the receiver has to accept
        // calls from any thread. Type and text are copies, as Reply has long returned.
        std::this_thread::sleep_for(delay);
        callback(type, text.c_str());
      });
    else
      queue.push_back({Clock::now() + delay, type, text});
  }
  // Even with no delay an answer waits for the next tick, so in queue mode the callback never runs
  // inside the request that caused it.
  void Tick() {
    for (size_t i = 0; i < queue.size();) {
      if (queue[i].due > Clock::now()) {
        ++i;
        continue;
      }
      // Taken out before the callback, which may make a new request and so grow the queue, moving
      // its elements. The index stays, because the next answer has slid into this place; one added
      // meanwhile is delivered in the same pass if it is due.
      Answer answer = std::move(queue[i]);
      queue.erase(queue.begin() + static_cast<std::ptrdiff_t>(i));
      callback(answer.type, answer.text.c_str());
    }
  }
};

Platform& The() {
  // Built at the first call of an exported function that needs it, which is when the settings are
  // read; later changes to the file have no effect.
  static Platform platform;
  return platform;
}

const Json kFine = {{"errornu", "0"}};

// strdup allocates with malloc, which matches the free in freeStr. A caller owns each copy, even
// of an empty text.
const char* Copy(const std::string& text) { return strdup(text.c_str()); }

Json Read(const char* text) {
  // Null, malformed text and JSON that is no object all become an empty object, because value()
  // throws on anything else.
  Json json = Json::parse(text ? text : "", nullptr, false);
  return json.is_object() ? json : Json::object();
}

// Opens a page in the system's browser. Without a window it only prints the address, and never the part after "?",
// which may hold secrets.
void OpenPage(std::string url) {
  // Other schemes, and the empty text of a missing url, do nothing.
  if (!url.starts_with("http://") && !url.starts_with("https://")) return;
  const char* driver = std::getenv("SDL_VIDEODRIVER");
  // The offscreen driver counts as having no window even when a display is set.
  bool isUnseen = driver && std::string(driver) == "offscreen";
  if (isUnseen || (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))) {
    // Cuts at "#" as well; with neither sign in it, the address is printed whole.
    std::fprintf(stderr, "platform: the page %s\n", url.substr(0, url.find_first_of("?#")).c_str());
    return;
  }
  // The argument list wants writable characters, hence an array here and the url taken by value.
  char program[] = "xdg-open";
  char* arguments[] = {program, url.data(), nullptr};
  pid_t child = 0;
  // The url goes as a single argument without a shell, so "&" and ";" in it have no special
  // meaning.
  if (posix_spawnp(&child, program, nullptr, nullptr, arguments, environ) != 0) {
    std::fprintf(stderr, "platform: there is no %s to show a page\n", program);
    return;
  }
  // Waits for the browser in a thread of its own, or it would stay as a zombie when it ends.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
}

}  // namespace

// ---- start ----

EXPORT void initSDK(const char*, void (*callback)(int32_t, const char*)) {
  // Must be stored first, since Reply drops every answer while there is no callback.
  The().callback = callback;
  The().Reply(1, kFine);
}
EXPORT void setDebugEnv(int32_t on) { The().isDebug = on != 0; }
EXPORT void tickLoop() { The().Tick(); }
EXPORT void getVersionInfo(const char*) { The().Reply(5, kFine); }
EXPORT void getAppleReview(const char*) { The().Reply(19, {{"ret", 0}, {"msg", ""}, {"applereview", 0}, {"ip", ""}}); }
EXPORT void retention(const char* json) {
  // Each call appends one line and closes the file again, so the lines can be read while the game
  // runs. Without the variable they are dropped.
  const char* path = std::getenv("RONDEL_SDK_TRACKING");
  if (path && json) std::ofstream(path, std::ios::app) << json << "\n";
}
EXPORT void onPressBack() { The().Reply(7, kFine); }
EXPORT void onPause() {}

// ---- account and servers ----

EXPORT void login() {
  // Set before the reply, so that a callback asking for getPid already gets "1001". It stays set
  // even if the settings silence the answer or turn it into an error.
  The().isLogined = true;
  The().Reply(2, {{"errornu", "0"}, {"pid", "1001"}});
}
EXPORT void logout() {
  The().isLogined = false;
  The().Reply(8, kFine);
}
EXPORT int32_t isLogined() { return The().isLogined; }
EXPORT void accountSwitch() {}
EXPORT void getServerList(const char*) {
  // The groupid is the one that getHash assumes when a request names none.
  Json server = {{"groupid", "s1"}, {"name", "Local"},  {"status", 1},  {"hot", 0},           {"new", 1},
                 {"tj", 1},         {"serverIndex", 1}, {"port", 9000}, {"host", "127.0.0.1"}};
  The().Reply(3, {{"errornu", "0"}, {"root", {{"item", Json::array({server})}}}});
}
EXPORT void getHash(const char* json) {
  // The serverID repeats the request's group_id in whatever JSON type it came, and the pid is the
  // one login gave.
  The().Reply(4, {{"errornu", "0"},
                  {"err_code", 0},
                  {"serverID", Read(json).value("group_id", Json("s1"))},
                  {"pid", "1001"},
                  {"plosgn", "local"},
                  {"feignRoleId", "1001"},
                  {"qid", "0"}});
}
EXPORT void getHashWithSimulation(const char* json) { getHash(json); }
EXPORT void getLoginedServerInfo(const char*) { The().Reply(16, {{"errornu", "0"}, {"list", Json::array()}}); }
EXPORT void enterUserCenter() {}
EXPORT void showToolBar() {}
EXPORT void hideToolBar() {}
EXPORT void sendInformationToPlatform(const char*) {}
EXPORT void setSimulationInfo(const char*) {}
EXPORT void getUserInformation() { The().Reply(21, kFine); }

// ---- pages, notices, sharing ----

EXPORT void shareWeixin(const char*) { The().Reply(11, kFine); }
EXPORT void playVideo(const char*) { The().Reply(12, kFine); }
EXPORT void showLogoView() { The().Reply(15, kFine); }
EXPORT void getNotice(const char*) { The().Reply(17, kFine); }
EXPORT void question(const char*) { The().Reply(18, kFine); }
EXPORT void getBrowseActive(const char*) { The().Reply(22, {{"errornu", "0"}, {"noticear", Json::array()}}); }
EXPORT void getForceFix(const char*) { The().Reply(25, kFine); }
EXPORT void searchHandleUrl() { The().Reply(26, kFine); }
EXPORT void openCustomWebView(const char* json) { OpenPage(Read(json).value("url", "")); }
EXPORT void closeCustomWebView() {}
EXPORT void openUrl(const char* url) { OpenPage(url ? url : ""); }
EXPORT void sendAdstat() {}
EXPORT void sendLog(const char*) {}
EXPORT void sendTracking(const char*, const char*) {}
EXPORT void callUniversalFunction(const char*, const char*) {}
EXPORT void callUniversalWebFunction(int32_t type, const char*, const char*) {
  // Answers under the number the caller passed, so the game can use types of its own, such as 110
  // in CustormCallback.
  The().Reply(type, {{"errornu", "0"}, {"data", Json::array()}});
}

EXPORT void addLocalNotification(const char* key, const char* body, int32_t, int32_t) {
  // A second notification with the same key replaces the first, and a null key counts as the empty
  // one. The entries are only stored here.
  The().notifications[key ? key : ""] = body ? body : "";
}
EXPORT void addRemoteNotification(const char*) {}
EXPORT void cancelLocalNotification(const char* key) { The().notifications.erase(key ? key : ""); }
EXPORT void cancelAllLocalNotification() { The().notifications.clear(); }

// ---- texts; each comes back to freeStr ----

EXPORT void freeStr(char* text) { std::free(text); }
EXPORT const char* getPL() { return Copy("local"); }
EXPORT const char* getOS() { return Copy("linux"); }
EXPORT const char* getHost() { return Copy(The().settings.value("host", "http://127.0.0.1:8090")); }
// Goes through getHost, so a "host" in the settings moves both.
EXPORT const char* getLogHost() { return getHost(); }
// The engine is not in this library, but in the program that loads it.
EXPORT const char* getUUID() { return Copy(engine::Device::Identifier()); }
EXPORT const char* getUserCenterName() { return Copy(""); }
EXPORT const char* getGN() { return Copy(""); }
EXPORT const char* getUrlParam() { return Copy(""); }
EXPORT const char* getIdfa() { return Copy(""); }
EXPORT const char* getSDKVersion() { return Copy("1.0"); }
EXPORT const char* getStandAlone() { return Copy(""); }
EXPORT const char* getDeviceInfo() { return Copy(""); }
EXPORT const char* getPid() { return Copy(The().isLogined ? "1001" : ""); }
EXPORT const char* getSuperNotice(const char*) { return Copy("{}"); }
EXPORT const char* compleUrl(const char* url) { return Copy(url ? url : ""); }
// Joined with "&", so the url is expected to have a "?" part already.
EXPORT const char* signUrl(const char* url) { return Copy(std::string(url ? url : "") + "&sign=local"); }
EXPORT const char* callUniversalFunctionWithBack(const char*, const char*) { return Copy(""); }
EXPORT int32_t isDebug() { return The().isDebug; }
EXPORT int32_t isAd() { return 0; }

// Kept as the text it came in, without reading it as a number; null becomes empty text.
EXPORT void setMainScreenBrightness(const char* value) { The().brightness = value ? value : ""; }
// unlike the texts above, the program frees this one itself
EXPORT char* getMainScreenBrightness() { return strdup(The().brightness.c_str()); }
