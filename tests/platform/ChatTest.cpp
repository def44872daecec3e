// Chat, voice and square codes as the scripts see them, with the services of this machine.
#include <gtest/gtest.h>

#include <ctime>
#include <filesystem>

#include "app/Main.h"
#include "app/Types.h"
#include "core/StringUtils.h"
#include "core/Task.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "platform/LocalChat.h"
#include "platform/VoiceTalkService.h"
#include "platform/YIM.h"
#include "scripting/LuaManager.h"

using namespace engine;
using LuaSystem::LuaManager;

namespace {

// Writes down what the program calls.
constexpr char kScripts[] = R"lua(
heard = {}
local function listener(name)
  return function(...)
    local words = {...}
    for i = 1, select("#", ...) do words[i] = type(words[i]) == "userdata" and #words[i] or tostring(words[i]) end
    heard[#heard + 1] = name .. "(" .. table.concat(words, ",") .. ")"
  end
end
IMManager, IMControl = {}, {OnQRCodeReadable = listener "OnQRCodeReadable"}
for _, name in ipairs {"OnLoginSuccess", "OnLogOut", "CheckIfReEnterTalkChannel", "OnRecvChatMessage", "OnRecvAudioMessage", "OnShowMyAudioMessage",
  "OnAudioMessageAvailable", "OnGetRecentHistory", "OnGetRecentContact", "OnJoinRoomSuccess", "OnLeaveRoomSuccess", "OnFinishAudioPlay", "OnBlockUser",
  "OnGetAllBlockUserList", "OnGetNearbyObjects"} do IMManager[name] = listener(name) end
function takeHeard() local all = table.concat(heard, " ") heard = {} return all end
)lua";

// Each test gets its own YIM on top of the fixture's chat service. What YIM tells the scripts ends
// up as text in the Lua list heard, and Heard() lets time pass and then takes that list, so a test
// compares one string with all calls since the last look, in their order.
class ChatTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // mkdtemp writes the final name over the six X, so this has to be an array that can be changed
    // and not a literal.
    char path[] = "/tmp/chat-XXXXXX";
    folder = mkdtemp(path);
    files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
  }
  static void TearDownTestSuite() {
    frame::Shutdown();
    std::filesystem::remove_all(folder);
  }
  // The scripts come before the service, so that IMManager has its listeners when the first call
  // arrives. YIM works on the chat member itself and not on a copy: refusals set later in a test
  // still count.
  void SetUp() override {
    App::luaManager = &LuaManager::Instance();
    Run(kScripts);
    App::yimManager = std::make_shared<YIM>(chat);
  }
  void TearDown() override {
    // The logout comes while the service and Lua are both there to take part in it. A test may
    // have given Lua a second reference to YIM, so setting the pointer to null need not be its
    // end.
    App::yimManager->LogOut();
    App::yimManager = nullptr;
    App::luaManager = nullptr;
    LuaManager::DoDestroy();
    frame::Run(0.01f);
  }

  static Value Run(std::string_view source) { return App::luaManager->Lua()->Run(source, "=test"); }
  // What the scripts were told in these frames.
  static std::string Heard(float seconds = 0.1f) {
    // Rounded, so that a float a little below the wanted number does not cost a frame: 0.1 seconds
    // are ten frames. Tasks run after each frame on a clock made from the engine's time, so pauses
    // of several seconds pass without real waiting.
    for (int i = 0; i < std::lround(seconds * 100); ++i) {
      frame::Run(0.01f);
      Task::UpdateAll(Main::TaskClock(Time::time));
    }
    return Run("return takeHeard()").ToText();
  }
  // Heard() also empties the list, so the login does not show up in what a test looks at next.
  void LogIn() {
    yim().InitYIM();
    yim().Login("me", "");
    EXPECT_EQ(Heard(), "OnLoginSuccess()");
  }
  static YIM& yim() { return *App::yimManager; }

  // Refuses so many logins.
  struct Chat : LocalChat {
    int refusals = 0, asked = 0;
    // The count is lowered with every call, also below zero. With refusals at 2 the first two
    // calls get the error and the third reaches LocalChat, while asked counts all three.
    ChatCode Login(const std::string& userId, const std::string& password, const std::string& token) override {
      ++asked;
      return refusals-- > 0 ? ChatCode{1004} : LocalChat::Login(userId, password, token);
    }
  };
  Chat chat;
  static inline std::string folder;
};

}  // namespace

TEST_F(ChatTest, ALoginIsTriedThreeTimesWithPauses) {
  yim().InitYIM();
  chat.refusals = 2;
  yim().Login("me", "");
  EXPECT_EQ(chat.asked, 1);
  // The first attempt was made at once. Three seconds hold exactly one more, and the third falls
  // into the three seconds after that.
  EXPECT_EQ(Heard(3), "");
  EXPECT_EQ(chat.asked, 2);
  EXPECT_EQ(Heard(3), "OnLoginSuccess()");
  // Whoever is there already is as good as logged in.
  yim().Login("me", "");
  EXPECT_EQ(Heard(), "OnLoginSuccess()");
  // An error that arrives while logged in starts the attempts again, without a call from the
  // scripts.
  yim().OnLogin(ChatCode{1004}, "me");
  EXPECT_EQ(Heard(3), "OnLoginSuccess()") << "lost and found";

  yim().LogOut();
  EXPECT_EQ(Heard(), "OnLogOut()");
  EXPECT_EQ(yim().GetUserName(), "me");
  chat.asked = 0, chat.refusals = 100;
  yim().Login("me", "");
  EXPECT_EQ(Heard(20), "");
  EXPECT_EQ(chat.asked, 3) << "then it gives up";
  // A new call starts with new attempts: one is made at once, which makes four. The logout then
  // has to stop the one that is waiting, or the count would go on rising in the twenty seconds
  // below.
  yim().Login("me", "");
  yim().LogOut();
  Heard(20);
  EXPECT_EQ(chat.asked, 4) << "a logout ends the attempts";
}

TEST_F(ChatTest, ThePartnerAnswersUntilHeIsBlocked) {
  LogIn();
  // The second field is cut out because it changes with the clock. When nothing was heard there is
  // no second field, hence the look at the size.
  auto say = [&](const char* to, bool isPrivate) {
    yim().SendChatMsg(to, isPrivate, "hi", false);
    auto words = StringUtils::Split(Heard(), ',');
    if (words.size() > 1) words.erase(words.begin() + 1);  // the time
    return StringUtils::Join(words, ",");
  };
  // The last field is the number of the message. The greeting took 1 and its answer takes 2.
  EXPECT_EQ(say("echo", true), "OnRecvChatMessage(echo,hi,me,true,2)");
  EXPECT_EQ(say("somebody", true), "");
  EXPECT_EQ(say("lobby", false), "") << "not in that room";
  yim().JoinChatRoom("lobby");
  EXPECT_EQ(Heard(), "OnJoinRoomSuccess(lobby)");
  // Of the two sends above that brought nothing, one took the number 3. This one takes 4, and its
  // answer 5. The receiver is now the room, and the fourth field says that it is not private.
  EXPECT_EQ(say("lobby", false), "OnRecvChatMessage(echo,hi,lobby,false,5)");
  yim().BlockUser("echo", true);
  yim().GetAllBlockUsers();
  EXPECT_EQ(Heard(), "OnBlockUser(echo,true) OnGetAllBlockUserList(1)");
  EXPECT_EQ(say("echo", true), "");
  yim().BlockUser("echo", false);
  Heard();
  EXPECT_EQ(say("echo", true), "OnRecvChatMessage(echo,hi,me,true,8)");
  // Five messages went between the two: 1 and 2 at first, 6 while he was blocked, then 7 and 8.
  // Those to others and to the room do not count here.
  yim().GetRecentHistory("echo");
  EXPECT_EQ(Heard(), "OnGetRecentHistory(echo,5)") << "each with its answer, but the one without";
}

TEST_F(ChatTest, TimesAreDigitsWithoutZerosInFront) {
  // The 2nd of January 2018, 03:04:05, since months count from 0 and years from 1900. Written
  // without zeros in front, 2018, 1, 2, 3, 4 and 5 give 201812345. Because mktime reads it as
  // local time, the digits do not depend on the time zone of the machine.
  std::tm local{.tm_sec = 5, .tm_min = 4, .tm_hour = 3, .tm_mday = 2, .tm_mon = 0, .tm_year = 118, .tm_isdst = -1};
  yim().OnRecvMessage({.requestId = 7, .sender = "a", .receiver = "b", .text = "t", .createTime = std::mktime(&local)});
  EXPECT_EQ(Heard(), "OnRecvChatMessage(a,201812345,t,b,true,7)");
}

TEST_F(ChatTest, ScriptsCanPlayTheService) {
  App::luaManager->Lua()->Set("yim", Value(Record{App::yimManager, &TypeOf<YIM>()}));
  Run("local m = ChatMessage() m.sender, m.receiver, m.text, m.chatType = 'a', 'b', 't', 2 yim:OnRecvMessage(m)");
  // Only the end is compared: the message has no time of its own, and what that looks like as text
  // depends on the time zone.
  EXPECT_TRUE(Heard().ends_with(",t,b,false,0)"));
  // Of these three calls only the first reaches the scripts. A code other than 0 is not passed on
  // as an empty list, and the volume is not passed on at all.
  Run("yim:OnGetBlockUsers(0, {'a', 'b'}) yim:OnGetBlockUsers(1004, {}) yim:OnRecordVolume(0.5)");
  EXPECT_EQ(Heard(), "OnGetAllBlockUserList(2)");
  // With all that a service tells.
  Run(R"(yim:OnSendMessageStatus(1, 0, 1700000000, false, 0, 0) yim:OnStartSendAudioMessage(1, 0, 'hi', '/a.wav', 2)
         yim:OnSendAudioMessageStatus(1, 0, 'hi', '/a.wav', 2, 1700000000, false, 0, 0)
         yim:OnStopAudioSpeechStatus(0, 1, 'https://x', 2, 99, '/a.wav', 'hi') yim:OnQueryHistoryMessage(0, 'a', 3, {ChatMessage()})
         yim:OnGetNearbyObjects(0, {}, 0, 9))");
  // The listener writes lists as their length. The history therefore shows 1, for the one message
  // in the list, and not the 3 that came with it.
  EXPECT_EQ(Heard(), "OnShowMyAudioMessage(/a.wav,2) OnGetRecentHistory(a,1) OnGetNearbyObjects(0)");
}

TEST_F(ChatTest, AVoiceMessageIsKeptWhereItBelongsWhoeverSendsIt) {
  // The handler fails at login, and the messages below must still be taken in.
  Run("IMManager.OnLoginSuccess = function() error 'a fault of the scripts' end");
  yim().InitYIM();
  yim().Login("me", "");
  Heard();
  std::set<std::string> paths;
  // The name of the sender goes into the name of the file. The same name twice must give two
  // files, and separators, dots, a drive letter or a line break must not lead to another folder.
  for (const char* sender : {"echo", "echo", "../../echo", "/etc/passwd", "a\\..\\b", "C:x", "..", "\n"}) {
    yim().OnRecvMessage({.requestId = paths.size() + 100, .sender = sender, .body = ChatBody::Voice});
    std::string path = Run("return heard[#heard]:match ',([^,]*%.wav),'").ToText();
    std::string inside = folder + "/data/im_audio/";
    ASSERT_TRUE(path.starts_with(inside)) << path;
    // Behind the folder the first of these characters has to be the dot of ".wav", four from the
    // end. A dot or separator from the sender's name would be found earlier.
    EXPECT_EQ(path.find_first_of("/\\:.\n", inside.size()), path.size() - 4) << path;
    EXPECT_TRUE(paths.insert(path).second) << "two have one file: " << path;
  }
}

TEST_F(ChatTest, VoiceMessagesGoThereAndBack) {
  LogIn();
  yim().StartRecordVoice("echo", true);
  yim().SendVoiceMsg();
  std::string heard = Heard();
  for (const char* call : {"OnShowMyAudioMessage(", "OnRecvAudioMessage(echo,", "OnAudioMessageAvailable("})
    EXPECT_NE(heard.find(call), heard.npos) << call << " in " << heard;
  // The last call heard has the path as its only argument, so it lies between the last opening
  // bracket and the closing one, which pop_back takes off.
  std::string path = heard.substr(heard.rfind('(') + 1);
  path.pop_back();
  auto bytes = files::Read(path);
  ASSERT_TRUE(bytes);
  EXPECT_EQ(AsText({bytes->data(), 4}), "RIFF");
  yim().StartPlayAudio(path);
  // The recording is longer than 0.8 seconds and shorter than 1.3, so its end has to fall into the
  // second wait.
  EXPECT_EQ(Heard(0.8f), "");
  EXPECT_EQ(Heard(0.5f), "OnFinishAudioPlay()");
  yim().StartPlayAudio(path);
  yim().StopPlayAudio();
  EXPECT_EQ(Heard(2), "");
}

TEST_F(ChatTest, TheVoiceServiceSaysWhoIsInAChannel) {
  // Before the login this has no effect, and it is not made up for later: the login below brings
  // only its own call.
  yim().EnterTalkChannel("early");
  EXPECT_EQ(Heard(), "");
  LogIn();
  yim().EnterTalkChannel("red");
  Heard();
  // Setting up a second time must not forget the channel.
  yim().InitYIM();
  EXPECT_TRUE(yim().IsInTalkChannel());
  yim().LeaveAllChannel();
  EXPECT_EQ(Heard(), "CheckIfReEnterTalkChannel()");
  EXPECT_FALSE(yim().IsInTalkChannel());
  yim().LeaveAllChannel();
  EXPECT_EQ(Heard(), "") << "there was none";
  // These have too few fields, or a letter where a number belongs. No channel is open at this
  // point, so an event taken in by half would show as being in one.
  for (const char* cut : {"", "2,0", "2,0,red", "x,0,red,me", "2,x,red,me"}) {
    VoiceTalkService::Instance().OnEvent(cut);
    EXPECT_FALSE(yim().IsInTalkChannel()) << cut;
  }
  yim().EnterTalkChannel("red");
  Heard();
  yim().LogOut();
  EXPECT_FALSE(yim().IsInTalkChannel());
}

TEST_F(ChatTest, TheVoiceServiceBeginsWithThePlayersSettings) {
  // Both are written before InitYIM, which reads them. The volume is cut to a whole number and not
  // rounded: 37.9 gives 37.
  Preferences::SetInt("YIM_Volume_State", 0);
  Preferences::SetFloat("YIM_Volume_Val", 37.9f);
  yim().InitYIM();
  Heard();
  EXPECT_FALSE(yim().SpeakerOn());
  EXPECT_EQ(yim().GetTalkVolume(), 37);
  yim().SetMicrophoneStatus(true);
  EXPECT_FALSE(yim().MicrophoneOn()) << "not without the speaker";
  yim().SetSpeakerStatus(true);
  // No second call for the microphone is needed: it comes on together with the speaker.
  EXPECT_TRUE(yim().MicrophoneOn());
}

TEST_F(ChatTest, ACodeIsDrawnSavedAndReadBack) {
  // Letters of several bytes, marks and a path have to come back exactly as they went in.
  std::string text = "赛车手 7 <b>../x";
  auto pixels = ValueTraits<std::vector<uint32_t>>::From(Value(yim().GenQRCodeFromID(text, 240, 200)));
  ASSERT_EQ(pixels.size(), 240u * 200u);
  EXPECT_EQ(yim().GenQRCodeFromID(std::string(5000, 'x'), 240, 200)->Count(), 0) << "too long for any code";
  // Each side is held to 2048, so a wish for a million by a million does not ask for that much
  // memory.
  EXPECT_EQ(yim().GenQRCodeFromID("x", 1'000'000, 1'000'000)->Count(), 2048 * 2048);

  files::Write(folder + "/codes/broken.png", "no picture");
  auto* image = SceneObject::Create("image", nullptr, true)->AddComponent<RawImage>();
  image->Owner().GetRect()->SetSize({600, 100});
  Preferences::SetString("ScanPictures", folder + "/codes");
  // Scripts call StartScanner again and again while they scan, so this does it every tenth of a
  // second and joins what was heard.
  auto scan = [&](float seconds) {
    std::string heard;
    for (float time = 0; time < seconds; time += 0.1f) yim().StartScanner(), heard += Heard();
    return heard;
  };
  // Without a camera this call has nothing to do and must not fail.
  yim().StartScanner();
  yim().InitScanCamera(image);
  EXPECT_EQ(scan(1.5f), "");
  files::Write(folder + "/codes/code.PNG", EncodePng(240, 200, pixels));
  EXPECT_EQ(scan(1.5f), "OnQRCodeReadable(" + text + ")");
  // The width of 600 stays, and the height becomes 450, which is 4 to 3. The picture with the code
  // is 240 by 200 and would have given 500.
  EXPECT_EQ(image->Owner().GetRect()->Size(), (Vector2{600, 450})) << "as wide as it was, in the camera's shape";
  EXPECT_EQ(scan(2), "OnQRCodeReadable(" + text + ")") << "a second later again";
  // A script may close the camera as soon as it has what it wants.
  App::luaManager->Lua()->Set("yim", Value(Record{App::yimManager, &TypeOf<YIM>()}));
  // Writing to the first place keeps this to one word per look, but scan joins the looks: a second
  // report after the close would give "closedclosed".
  Run("IMControl.OnQRCodeReadable = function() heard[1] = 'closed' yim:CloseScanCam() end");
  EXPECT_EQ(scan(3), "closed");
}
