// The platform bridge with the local library: late, silent and wrong answers.
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "app/Types.h"
#include "core/Immortal.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "platform/PellSDKPlatform.h"

using namespace engine;

// The settings file makes the library answer from a thread of its own, so each answer is awaited
// while frames run. Cases without a wait check what must happen within the call itself.
TEST(PlatformTest, AnswersReachTheOneWhoWaits) {
  char path[] = "/tmp/platform-test-XXXXXX";
  std::string folder = mkdtemp(path);
  files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
  // One error number is written as text and the other as a number, and both must be read: type 1
  // yields 3, type 3 yields 5.
  files::Write(
      folder + "/sdk.json",
      R"({"thread": true, "silent": [19], "answers": {"1": {"errornu": "3"}, "3": {"errornu": 5, "errordesc": "x"}}})");
  setenv("RONDEL_SDK_SETTINGS", (folder + "/sdk.json").c_str(), 1);
  app::RegisterAllTypes();
  // Gives up after 2000 frames and then asks the condition once more, so an answer that never
  // comes makes the expectation fail instead of hanging the test.
  auto waitFor = [](auto condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
      frame::Run(0.01f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // answers come from a thread of the library
    }
    return condition();
  };

  int code = -9;
  PellSDKManager::Init([&](int given) { code = given; });
  EXPECT_TRUE(waitFor([&] { return code == 3; })) << "the code is handed on as it came";
  // No waiting here: a repeated Init has to call back with 0 before it returns.
  PellSDKManager::Init([&](int given) { code = given; });
  EXPECT_EQ(code, 0) << "once is enough";

  std::string heard;
  PellSDKManager::SetErrorHandle([&](int type, int error, const std::optional<std::string>& text) {
    heard += std::to_string(type) + std::to_string(error) + text.value_or("-");
  });
  PellSDKManager::UnRegistHandle = [&](int type, const Value&) { heard += " nobody " + std::to_string(type); };
  // An answer that carries an error must not reach the registered callback, so "never" may not
  // turn up in the text.
  PellSDKManager::RegistCallBack(3, [&](const Value&) { heard += "never"; });
  PellSDKPlatform::getServerList("{}");
  EXPECT_TRUE(waitFor([&] { return !heard.empty(); }));
  PellSDKPlatform::getServerList("{}");
  EXPECT_TRUE(waitFor([&] { return heard.size() > 3; }));
  EXPECT_EQ(heard, "35x nobody 3");

  bool asked = false;
  // The flag is a parameter and not a capture, because the lambda is a temporary that is gone when
  // the coroutine resumes, while parameters live on in its frame.
  Immortal::StartCoroutine([](bool& done) -> Routine {
    co_yield PellSDKManager::GetAppleReview();
    done = true;
  }(asked));
  // 299 frames of 0.01 seconds are 2.99 seconds, just short of the limit; ten more pass it.
  for (int i = 0; i < 299; ++i) frame::Run(0.01f);
  EXPECT_FALSE(asked);
  for (int i = 0; i < 10; ++i) frame::Run(0.01f);
  EXPECT_TRUE(asked) << "three seconds are the most";
  EXPECT_FALSE(PellSDKManager::IsInReview());

  // A script that starts the library itself hears its answers, although they come from another thread.
  heard.clear();
  std::function<void(int, std::string)> hear = [&](int type, std::string text) { heard = std::to_string(type) + text; };
  const Value given[] = {Value(), ValueTraits<decltype(hear)>::To(hear)};
  CallOn(TypeOf<PellSDKPlatform>(), nullptr, "initSDK", given);
  EXPECT_TRUE(waitFor([&] { return !heard.empty(); }));
  EXPECT_EQ(heard, R"(1{"errornu":"3"})");
  // Both handlers are shared and hold references to locals of this test, so they are emptied
  // before those locals go.
  PellSDKManager::UnRegistHandle = {};
  PellSDKManager::SetErrorHandle({});
  frame::Shutdown();
  std::filesystem::remove_all(folder);
}
