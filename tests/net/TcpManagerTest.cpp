/*
 * Tests the plain connection manager against a Peer that the test plays itself. Scripts connect
 * and send, and their callbacks write to the globals result, lost and heard, which the tests wait
 * for by running frames. Connect sets these up anew each time and ends with both sides joined, so
 * a test can call it several times.
 */
#include "NetTest.h"
#include "net/NetWorkManager.h"

using namespace std::string_literals;
using engine::Value;

namespace {

class TcpManagerTest : public NetTest {
 protected:
  // then is Lua that runs inside the callback, after result is set. The blanks at both ends let
  // the pieces be joined.
  static std::string ConnectTo(int port, const std::string& then = "") {
    return " TcpManager.LuaConnectServer('127.0.0.1', " + std::to_string(port) + ", function(ok) result = ok " + then +
           " end) ";
  }
  void Connect() {
    Run("result, lost, heard = nil, 0, {}"
        " TcpManager.SetLuaOnDisconnect(function() lost = lost + 1 end)"
        " TcpManager.SetNetPackLuaCallBack(function(m) heard[#heard + 1] = m if m == '!' then error 'on purpose' end "
        "end)" +
        ConnectTo(peer.port));
    // The system completes a connection while it waits in the queue, so the client hears of
    // success before Accept is called.
    ASSERT_TRUE(UntilTrue("result == true"));
    peer.Accept();
  }
  Peer peer;
};

}  // namespace

TEST_F(TcpManagerTest, CarriesMessagesBothWays) {
  Connect();
  EXPECT_GT(peer.port, 32767) << "the system gives out high ports, which travel as negative numbers";
  EXPECT_EQ(Run("return NetWorkManager.IsConnected"), Value(true));
  Run("TcpManager.SendLuaCmd '\\171\\205\\239' TcpManager.SendPacket '' TcpManager.SendPacket 'raw'"
      " TcpManager.SendLuaCmd(('x'):rep(65536)) TcpManager.SendLuaCmd(('x'):rep(65535))");
  // A message has its length in two bytes, highest first: 00 03 and three bytes. The raw packet
  // goes without a length, the empty one adds nothing, and 65536 does not fit and is dropped, so
  // FF FF with the first x of 65535 follows. That makes 5 + 3 + 3 = 11 bytes.
  EXPECT_EQ(peer.Receive(11), "\x00\x03\xAB\xCD\xEFraw\xFF\xFFx"s);

  // An empty message says nothing; one whose handler fails is lost alone.
  peer.Send("\x00\x02\x11\x22\x00\x00\x00\x01!\x00\x01\x33"s);
  ASSERT_TRUE(UntilTrue("#heard == 3"));
  EXPECT_EQ(Run("return heard[1] .. heard[2] .. heard[3]"), Value("\x11\x22!\x33"));
}

TEST_F(TcpManagerTest, TellsThatTheServerHasGone) {
  // Close ends the connection in order, Reset breaks it off. The scripts must hear of either just
  // once.
  for (auto end : {&Peer::Close, &Peer::Reset}) {
    Connect();
    (peer.*end)();
    ASSERT_TRUE(UntilTrue("lost == 1"));
    EXPECT_EQ(Run("return TcpManager.IsConnected"), Value(false));
  }
  Connect();
  Run("TcpManager.Close()");
  EXPECT_TRUE(peer.IsLeft());
  Wait(1);
  EXPECT_EQ(Run("return lost"), Value(0)) << "who closes need not be told";
}

TEST_F(TcpManagerTest, ANewConnectionIsNotHurtByTheOldOne) {
  // Begun inside the news that the first attempt has failed.
  Peer gone;
  int noPort = gone.port;
  gone.StopListening();
  // The second attempt starts inside the callback of the first, so cleaning up the failed one
  // afterwards must not touch its successor.
  Run("result = nil" + ConnectTo(noPort, "if not ok then" + ConnectTo(peer.port) + "end"));
  ASSERT_TRUE(UntilTrue("result == true"));
  peer.Accept();
  EXPECT_EQ(Run("return TcpManager.IsConnected"), Value(true));

  // The old server's goodbye is still on its way to the scripts when they have gone to another one.
  Connect();
  peer.Close();
  // Yields without running a frame: the connection sees the end, but the news of it stays queued
  // for the scripts.
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
  while (TcpManager::IsConnected() && std::chrono::steady_clock::now() < end) std::this_thread::yield();
  ASSERT_FALSE(TcpManager::IsConnected());
  Peer second;
  Run("result = nil" + ConnectTo(second.port));
  ASSERT_TRUE(UntilTrue("result == true"));
  // lost is still 0, so the old connection's end was not taken for that of the new one.
  EXPECT_EQ(Run("return TcpManager.IsConnected and lost"), Value(0));
}

TEST_F(TcpManagerTest, FindsAServerThatListensOnOneOfItsAddresses) {
  Run("result = nil TcpManager.LuaConnectServer('two.test', " + std::to_string(peer.port) +
      ", function(ok) result = ok end)");
  ASSERT_TRUE(UntilTrue("result ~= nil"));
  EXPECT_EQ(Run("return result"), Value(true));
}

TEST_F(TcpManagerTest, GivesUpAServerThatNeverAnswers) {
  Peer busy(0);
  std::vector<std::unique_ptr<engine::Socket>> others;
  for (int i = 0; i < 3; ++i) {
    others.push_back(std::make_unique<engine::Socket>(engine::SocketEvents{}));
    others.back()->Connect("127.0.0.1", busy.port);
  }
  // The first connection takes the one place in the queue of busy, so a later one gets no answer
  // at all, neither yes nor no.
  ASSERT_TRUE(Until([&] { return others[0]->IsConnected(); }));
  Run("result = nil" + ConnectTo(busy.port));
  // Game time: after 10 seconds the attempt is still open, and by 12 it has to have failed.
  Wait(10);
  EXPECT_EQ(Run("return result"), Value());
  Wait(2);
  EXPECT_EQ(Run("return result"), Value(false));
}
