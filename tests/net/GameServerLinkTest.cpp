#include <thread>

#include "NetTest.h"
#include "net/ByteUtils.h"
#include "net/NetWorkManager.h"

using namespace std::string_literals;
using engine::Value;
using GameNet::GameSocket;
using GameNet::NetConnState;

namespace {

// A message's length in front, the id behind it with the low byte first.
const std::string kHello = "\x00\x05\x07\x00\x00\x00!"s, kSecond = "\x00\x04\x08\x00\x00\x00"s;

class LinkTest : public NetTest {
 protected:
  // Signs in as a menu script does.
  void Connect() {
    Run("result, lost, heard = nil, 0, {}"
        " NetWorkManager.SetLuaOnDisconnect(function() lost = lost + 1 end)"
        " NetWorkManager.SetNetPackLuaCallBack(function(m) heard[#heard + 1] = m if m:byte(5) == 33 then error 'on "
        "purpose' end end)"
        " NetWorkManager.LuaConnectServer('127.0.0.1', " +
        std::to_string(peer.port) + ", function(ok) result = ok end)");
    ASSERT_TRUE(UntilTrue("result == true"));
    peer.Accept();
  }
  Peer peer;
};

}  // namespace

TEST(Frames, ComeOutWholeHoweverTheyAreCut) {
  std::string stream = kHello + "\0\0"s + kSecond;
  for (size_t piece = 1; piece <= stream.size(); ++piece) {
    FrameReader reader;
    std::vector<std::string> messages;
    for (size_t at = 0; at < stream.size(); at += piece) {
      auto bytes = engine::AsBytes(std::string_view(stream).substr(at, piece));
      while (auto message = reader.Next(bytes)) messages.emplace_back(engine::AsText(*message));
    }
    EXPECT_EQ(messages, (std::vector{"\x07\0\0\0!"s, ""s, "\x08\0\0\0"s})) << "in pieces of " << piece;
  }
}

TEST(Frames, BytesAreShownSixteenALine) {
  engine::Bytes bytes(20, 0xAB);
  std::string half = "AB AB AB AB AB AB AB AB";
  EXPECT_EQ(ByteUtils::FormatBytes(bytes),
            "FormatBytes, length: 20\n00000000  " + half + " - " + half + "\n00000010  AB AB AB AB ");
}

TEST_F(LinkTest, ScriptsTalkToTheServer) {
  Connect();
  EXPECT_EQ(Run("return NetWorkManager.IsConnected"), Value(true));
  Run("NetWorkManager.SendLuaCmd('\\171\\205\\239') NetWorkManager.SendLuaCmd('second')");
  EXPECT_EQ(peer.Receive(13), "\x00\x03\xAB\xCD\xEF\x00\x06second"s);

  // A handler that fails costs its message only, and not the rest of the frame.
  Run("LuaSystem.LuaTransBase.GetNetManager().OnRecvPackSucceedEvent:Add(function() error 'here too' end)");
  peer.Send(kHello + kSecond);
  ASSERT_TRUE(UntilTrue("#heard == 2"));
  EXPECT_EQ(Run("return heard[1] .. heard[2]"), Value("\x07\0\0\0!\x08\0\0\0"s));
  EXPECT_TRUE(IsLogged("on purpose") && IsLogged("here too") && !IsLogged("in root.Update")) << lines;
  EXPECT_EQ(network._last_recv_code, 8u);

  // What no frame can hold is refused, and the next message goes through.
  Run("NetWorkManager.SendLuaCmd(('x'):rep(65536)) NetWorkManager.SendLuaCmd(('x'):rep(65535))");
  EXPECT_TRUE(IsLogged("65536 bytes is too long"));
  EXPECT_EQ(peer.Receive(3), "\xFF\xFFx"s);
}

TEST_F(LinkTest, ALostLinkIsToldOnceASecondLater) {
  struct Case {
    const char* how;
    std::function<void()> end;
    const char* message;
  } cases[] = {{"the server closes", [&] { peer.Close(); }, "Error, msg:OnRead: bytesRead is zero!, sock:"},
               {"the line is cut", [&] { peer.Reset(); }, "Error, msg:OnRead: "},
               {"a message without an id", [&] { peer.Send("\x00\x03\x01\x02\x03"s); }, "Error, msg:OnRead: "},
               {"the scripts close", [] { NetWorkManager::Close(); }, "Error, msg:Close, sock:"}};
  for (auto& [how, end, message] : cases) {
    SCOPED_TRACE(how);
    Connect();
    // Scripts may keep the state: it tells how things stand now.
    EXPECT_TRUE(Run("state = LuaSystem.LuaTransBase.GetNetManager():GetMainSockState() return state.msg").IsNone());
    end();
    ASSERT_TRUE(Until([] { return !NetWorkManager::IsConnected(); }));
    EXPECT_TRUE(Run("return state.msg").ToText().starts_with(message));
    Wait(0.8f);
    EXPECT_EQ(Run("return lost"), Value(0));
    Wait(3);
    EXPECT_EQ(Run("return lost"), Value(1));
  }
}

TEST_F(LinkTest, AServerThatIsNotThereIsToldToTheCaller) {
  peer.StopListening();
  Run("lost = 0 NetWorkManager.SetLuaOnDisconnect(function() lost = 1 end)");
  for (std::string address :
       {"'127.0.0.1', " + std::to_string(peer.port), "'127.0.0.1', 70000"s, "'no such name', 80"s}) {
    Run("result = nil NetWorkManager.LuaConnectServer(" + address + ", function(ok) result = ok end)");
    EXPECT_TRUE(UntilTrue("result == false")) << address;
  }
  Wait(2);
  EXPECT_EQ(Run("return lost"), Value(0)) << "there was no link to lose";
}

TEST_F(LinkTest, ASecondSignInLeavesTheFirstConnection) {
  Connect();
  Peer second;
  // Looked up like a name. "localhost" may be another address than the one that is listened at.
  Run("result = nil NetWorkManager.LuaConnectServer('127.1', " + std::to_string(second.port) +
      ", function(ok) result = ok end)");
  ASSERT_TRUE(UntilTrue("result == true"));
  EXPECT_TRUE(peer.IsLeft());
  EXPECT_EQ(Run("return NetWorkManager.IsConnected"), Value(true));
}

TEST_F(LinkTest, AnAttemptThatFailsLateDoesNotHideTheEndOfTheNextOne) {
  Peer full(0);  // takes one connection, and leaves the next one waiting
  auto connect = [&](int port) {
    Run("NetWorkManager.LuaConnectServer('127.0.0.1', " + std::to_string(port) + ", function(ok) result = ok end)");
  };
  connect(full.port);
  ASSERT_TRUE(UntilTrue("result == true"));
  connect(full.port);
  Connect();
  full.StopListening();
  ASSERT_TRUE(Until([&] { return IsLogged("Network closed!"); }));
  EXPECT_TRUE(NetWorkManager::IsConnected());
  NetWorkManager::Close();
  Wait(2);
  EXPECT_FALSE(NetWorkManager::IsConnected());
  EXPECT_EQ(Run("return lost"), Value(1));
}

TEST_F(LinkTest, ARequestWithoutAnAnswerIsToldOnce) {
  Connect();
  Run("late = {} net = LuaSystem.LuaTransBase.GetNetManager()"
      " net.OnRecvPackTimeoutEvent:Add(function(id) late[#late + 1] = id end)"
      " net.lastSendCode = 42 NetWorkManager.SendLuaCmd 'ping'");
  Wait(5.5f);
  EXPECT_EQ(Run("return #late"), Value(0));
  Wait(5);
  EXPECT_EQ(Run("return #late == 1 and late[1]"), Value(42));
  Run("NetWorkManager.SendLuaCmd 'ping'");
  peer.Send(kSecond);
  ASSERT_TRUE(UntilTrue("#heard == 1"));
  Wait(10);
  EXPECT_EQ(Run("return #late"), Value(1)) << "there was an answer";
}

TEST_F(LinkTest, ScriptsThatAreGoneHearNothing) {
  Connect();
  scripts = std::make_unique<scripting::ScriptState>();
  scripts->ExposeTypes();
  peer.Send(kSecond);
  EXPECT_TRUE(Until([&] { return network._last_recv_code == 8; }));
  peer.Close();
  Wait(2);
  Connect();  // the link and its tables serve the next ones
  peer.Send(kHello);
  EXPECT_TRUE(UntilTrue("#heard == 1"));
}

TEST_F(LinkTest, ASecondSocketIsHeardToo) {
  Connect();
  int64_t before = network.TotalRecvSize();
  Peer global;
  auto socket = std::make_shared<GameSocket>();
  Task::Run(socket->ConnectAndRegister("127.0.0.1", global.port, 0, 0, ""));
  network.SetGlobalPkSocket(socket);
  global.Accept();
  global.Send(kSecond);
  ASSERT_TRUE(UntilTrue("#heard == 1"));
  peer.Send(kHello);
  ASSERT_TRUE(UntilTrue("#heard == 2"));
  EXPECT_EQ(network.TotalRecvSize(), before + static_cast<int64_t>(kSecond.size() + kHello.size()));
  network.CloseSock2();
  EXPECT_TRUE(global.IsLeft());
  EXPECT_TRUE(network.IsConnected());
  EXPECT_EQ(network.TotalRecvSize(), before + static_cast<int64_t>(kSecond.size() + kHello.size()));
}

TEST_F(LinkTest, MessagesWaitBehindABlockedOne) {
  Connect();
  network.SetBlockRecvLuaCode(7);
  std::string all = kSecond + kHello + kSecond;
  int64_t before = network.TotalRecvSize();
  peer.Send(all);
  ASSERT_TRUE(Until([&] { return network.TotalRecvSize() == before + static_cast<int64_t>(all.size()); }));
  ASSERT_TRUE(UntilTrue("#heard == 1"));
  Wait(1);
  EXPECT_EQ(Run("return #heard"), Value(1));
  network.SetBlockRecvLuaCode(0);
  EXPECT_TRUE(UntilTrue("#heard == 3"));
}

TEST_F(LinkTest, AnEmptyMessageEndsTheUnderstanding) {
  Connect();
  peer.Send(kSecond + "\0\0"s + kHello);
  ASSERT_TRUE(Until([&] { return IsLogged("OnRead1Byte, 21"); }));
  EXPECT_TRUE(IsLogged("OnRead, size is zero!\nPrev data\nFormatBytes, length: 4\n00000000  08 00 00 00 \n"));
  EXPECT_EQ(Run("return #heard"), Value(1));
  peer.Send(std::string(1000, '?'));
  peer.Close();
  ASSERT_TRUE(Until([&] { return IsLogged("OnRead1Byte: bytesRead is zero!"); }));
  EXPECT_LT(std::count(lines.begin(), lines.end(), '\n'), 120) << "a line for each byte would fill the log";
}

TEST_F(LinkTest, AServerThatSendsTooMuchHasToWait) {
  Connect();
  network.SetBlockRecvLuaCode(GameSocket::kBlockAll);
  std::string frame = "\xFF\xFF"s + std::string(65535, '\1');
  constexpr int kFrames = 1600;  // a hundred megabytes
  std::thread sender([&] {
    for (int i = 0; i < kFrames; ++i) peer.Send(frame);
  });
  EXPECT_TRUE(Until([&] { return network.TotalRecvSize() > 60 << 20; }));
  // From here on it comes to rest.
  int64_t before = -1;
  while (before != network.TotalRecvSize()) {
    before = network.TotalRecvSize();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  EXPECT_LT(before, 70 << 20);
  network.SetBlockRecvLuaCode(0);
  // What has waited comes a little at a time, so that the game goes on.
  Run("NetWorkManager.SetNetPackLuaCallBack(function() lost = lost + 1 end)");
  engine::frame::Run(0.0f);
  EXPECT_LE(Run("return lost").To<int>(), 10);
  EXPECT_TRUE(UntilTrue("lost == " + std::to_string(kFrames)));
  sender.join();
}

TEST_F(LinkTest, AServerThatNeverStopsDoesNotHoldUpTheGame) {
  Connect();
  Run("NetWorkManager.SetNetPackLuaCallBack(function() lost = lost + 1 end)");
  network.SetBlockRecvLuaCode(GameSocket::kBlockAll);
  constexpr int kMessages = 2000;
  int64_t all = network.TotalRecvSize() + int64_t{kMessages} * 6;
  for (int i = 0; i < kMessages; ++i) peer.Send(kSecond);
  ASSERT_TRUE(Until([&] { return network.TotalRecvSize() == all; }));
  network.SetBlockRecvLuaCode(0);
  engine::frame::Run(0.01f);
  EXPECT_EQ(Run("return lost > 0 and lost < " + std::to_string(kMessages)), Value(true)) << "the rest has to wait";
  EXPECT_TRUE(UntilTrue("lost == " + std::to_string(kMessages)));
}

TEST_F(LinkTest, ScriptsThatNameNothingAreToldSo) {
  for (const char* call :
       {"LuaSystem.LuaTransBase.GetNetManager():HandleBinaryPacket(1, nil)", "WebRequestHelper.Send(nil)"})
    EXPECT_THROW(Run(call), std::exception) << call;
}

TEST(Bandwidth, CountsTheLast150Frames) {
  GameNet::BandwidthStat traffic;
  for (int i = 1; i <= 150; ++i) traffic.Update(i * 10, 0);
  EXPECT_EQ(traffic.RecSendSize(), 1500);
  traffic.Update(1500, 0);
  EXPECT_EQ(traffic.RecSendSize(), 1490);
}
