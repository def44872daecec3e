// The way from the sign-in to the game server, and what is sent on behalf of the player. The answers are written here;
// the local library carries them.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "app/Types.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Types.h"
#include "platform/PellSDKManager.h"
#include "scripting/ScriptState.h"

using namespace engine;
using M = PellSDKManager;

// The manager is set up once and keeps its state in static members, so what one test chooses or
// receives is still there in the next. Tests that need a certain server therefore choose it first.
struct AccountTest : testing::Test {
  static inline std::string folder;
  static void SetUpTestSuite() {
    char path[] = "/tmp/account-test-XXXXXX";
    folder = mkdtemp(path);
    files::SetFolders(CONTENT_DIR, folder, folder + "/cache");
    // The settings are written and named in the environment before Init, so that they are there
    // when the platform starts.
    files::Write(folder + "/sdk.json", R"({"silent": [2, 3, 4]})");
    setenv("RONDEL_SDK_SETTINGS", (folder + "/sdk.json").c_str(), 1);
    app::RegisterAllTypes();
    M::Init({});
    frame::Run(0.01f);
  }
  static void TearDownTestSuite() { std::filesystem::remove_all(folder); }

  // Feeds in an answer the way the platform library does, as a number and a JSON text. The frame
  // afterwards lets waiting work run, so a test may check the outcome directly.
  static void Answer(CallBackType type, const char* json) {
    M::OnCallBack(static_cast<int>(type), json);
    frame::Run(0.01f);
  }
  // GetHash already notes which server was meant, so the choice is known even when the answer is a
  // refusal.
  static void ChooseServer(const char* id, const char* answer) {
    M::GetHash(id, {});
    Answer(CallBackType::kGetHash, answer);
  }
};

// The same member comes in both forms: the port is a text in the first entry and a number in the
// second, and so is hot.
constexpr char kServers[] = R"({"root": {"item": [
  {"groupid": "1", "name": "East", "status": 1, "hot": "0", "new": 1, "tj": 0, "serverIndex": 1, "port": "9000", "host": "127.0.0.1"},
  {"groupid": "2", "name": "West", "status": 1, "hot": 0, "new": 0, "tj": 0, "serverIndex": 2, "port": 40000, "host": "::1"}]}})";
constexpr char kHash[] =
    R"({"err_code": 0, "serverID": "s1003", "pid": "77", "plosgn": "abc", "feignRoleId": "a b&c", "qid": "5"})";

TEST_F(AccountTest, ServersCanBeChosenFrom) {
  size_t told = 0;
  M::GetServerList([&](auto& servers, auto&) { told = servers.size(); });
  Answer(CallBackType::kGetServerlist, kServers);
  EXPECT_EQ(told, 2u);
  EXPECT_EQ(M::CacheData().ServerInfoList[0]->Port, 9000) << "numbers also come as texts";

  ChooseServer("2", R"({"err_code": 2})");
  EXPECT_EQ(M::SelecrServerInfo()->ServerName, "West") << "the one that was asked for, although it has refused";
  ChooseServer("9", R"({"err_code": 2})");
  EXPECT_EQ(M::SelecrServerInfo()->ServerName, "East") << "an unknown one is the first";

  // A damaged list ends at its damage, and nobody is told that it is there.
  told = 0;
  M::GetServerList([&](auto& servers, auto&) { told = 99; });
  // The entry has no name or port, so the list ends before it and stays empty. With no first
  // server to fall back on, the selected one is null.
  Answer(CallBackType::kGetServerlist, R"({"root": {"item": [{"groupid": "1"}]}})");
  EXPECT_EQ(told, 0u);
  EXPECT_EQ(M::SelecrServerInfo(), nullptr);
}

TEST_F(AccountTest, HashGoesWithEveryRequestUntilThePlayerSignsOut) {
  ChooseServer("s1", kHash);
  // The server named in the hash counts, not the s1 that was asked for. Its leading letter is
  // dropped where only the number is wanted, which makes 1003.
  EXPECT_EQ(M::ServerID(), "s1003");
  EXPECT_EQ(M::CacheData().GetServerId(), "1003");
  EXPECT_EQ(M::retentionBaseData->ServerID + M::retentionBaseData->Pid + M::retentionBaseData->Plosgn, "100377abc");
  M::LogOut({});
  // Without a hash there is no server number, and asking for it throws and does not give an empty
  // text.
  EXPECT_THROW(M::CacheData().GetServerId(), std::exception);
  EXPECT_EQ(M::retentionBaseData->ServerID, "");

  // Scripts may write the members of a hash themselves.
  scripting::ScriptState scripts;
  scripts.ExposeTypes();
  scripts.Run("PellSDKManager.CacheData.HashValue.serverID = 's7'", "@test");
  EXPECT_EQ(M::CacheData().GetServerId(), "7");
  // The cache is shared with the other tests, which would else find the server that the script has
  // written.
  M::CacheData().Clear();
}

TEST_F(AccountTest, AddressesKeepThePlayerOutOfTheLog) {
  ChooseServer("s1", kHash);
  // The role a b&c has to be escaped, or its ampersand would start a new parameter.
  std::string who = "login_name=a%20b%26c&groupid=1003&uuid=" + M::GetUUID() + "&qid=5&sign=local";
  EXPECT_EQ(M::FillAndSignUrl("https://ask.example/form"), "https://ask.example/form?" + who);
  // An address that already has a question mark is continued with an ampersand.
  EXPECT_EQ(M::FillAndSignUrl("https://ask.example/?a=1"), "https://ask.example/?a=1&" + who);

  std::string said;
  Connection listening = console::OnMessage().Connect([&](const console::Message& message) { said += message.text; });
  M::OpenWebView("https://ask.example/form?key=secret", 100, 100, 0, 0, true, true);
  M::OpenWebView("file:///etc/passwd", 100, 100, 0, 0, true, true);
  EXPECT_NE(said.find("https://ask.example/form"), said.npos);
  EXPECT_NE(said.find("not opened: file:///etc/passwd"), said.npos);
  // What was said is gathered from the console and from the log file, so the secrets are looked
  // for in both. If there is no file, the next check fails.
  said += files::ReadText(folder + "/logs/log000.txt").value_or("no log");
  // The line break directly after the address shows that the query was cut off and nothing
  // follows.
  EXPECT_NE(said.find("GetQuestionnaireUrl url => https://ask.example/form\n"), said.npos);
  for (const char* secret : {"secret", "login_name"}) EXPECT_EQ(said.find(secret), said.npos) << said;
}

TEST_F(AccountTest, AnswersReachWhoeverHasAsked) {
  ChooseServer("s1", kHash);
  std::string said, heard;
  Connection listening = console::OnMessage().Connect([&](const console::Message& message) { said += message.text; });
  // The text pointer is copied into the callback, because the callback is called after hear has
  // returned; only heard is shared.
  auto hear = [&](const char* what) { return [&heard, what](const Value&) { heard += what; }; };
  M::GetActivity(true, hear("activity "));
  M::GetActivity(false, hear("poster "));
  M::GetBrowseActive(1, hear("notice "));
  M::GetPlatformUserInfo(hear("user "));
  M::GetAddiction(60, hear("time "));
  M::ShareScrennShot("Rondel", "/race.png", true, hear("shared"), false);
  // The fourth argument is left out. Called by name through the type, the method has to fill in
  // its default, which shows up below as repeatInterval = 1.
  const Value withoutInterval[] = {"tea", "Race at five", 1};
  CallOn(*FindType("PellSDKManager"), nullptr, "AddLocalNotification", withoutInterval);
  frame::Run(0.01f);
  EXPECT_EQ(heard, "activity poster notice user time shared");
  for (const char* part : {R"("serverKey":"1003","category":6})", R"({"pl":"local","os":"linux","xpid":"77"})",
                           R"("scene":"0","type":"2","pIcon":)", "time = 1 repeatInterval = 1, body = Race at five"})
    EXPECT_NE(said.find(part), said.npos) << part << " is missing in " << said;
}

TEST_F(AccountTest, NotificationsComeAtTheirTimeOfDay) {
  const char* zone = std::getenv("TZ");
  // Copied, because the pointer from getenv may no longer be good once setenv has changed the
  // variable.
  std::string before = zone ? zone : "";
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  // The C library takes over the changed zone with this call.
  tzset();
  // Summer time is two hours ahead, so this is 18:30 in UTC. The winter dates below are one hour
  // ahead: 20:30 is 19:30 in UTC, or 1577907000, and one day of 86400 seconds more gives
  // 1577993400, two days 1578079800.
  EXPECT_EQ(M::MakeNotifyTime(0, "2037-07-01 20:30"), 2130085800) << "still to come, in summer time";
  EXPECT_EQ(M::MakeNotifyTime(0, "2020-01-01 20:30"), 1577993400) << "over: a day later";
  EXPECT_EQ(M::MakeNotifyTime(2, "2020-01-01 20:30"), 1578079800) << "so many days later, whatever the time is now";
  // A variable that was not set before is removed again and not left behind empty, since later
  // tests run in the same process.
  zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
  tzset();
}
