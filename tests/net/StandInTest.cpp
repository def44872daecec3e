/*
 * Plays the sample's scripts against the gameserver program, run as a child process with options
 * that make it misbehave. Start launches it, reads its process id and port from its output,
 * connects by script and sends a sign-in and an echo request. The tests then look at the script
 * variables that the callbacks fill. Stop has to come before the next Start, and TearDown calls it
 * for the last server.
 */
#include <csignal>
#include <cstdio>

#include "NetTest.h"
#include "net/NetWorkManager.h"

using engine::Value;

namespace {

// The sample's scripts and the server that stands in for the real ones.
class StandInTest : public NetTest {
 protected:
  void SetUp() override {
    NetTest::SetUp();
    // Modules that the scripts ask for are reported as not found, so Messages.lua runs without the
    // rest of the game.
    scripts->SetModuleLoader([](const std::string&) { return std::nullopt; });
    scripts->RunFile(SOURCE_DIR "/content/scripts/logics/Messages.lua");
  }
  void TearDown() override {
    Stop();
    NetTest::TearDown();
  }
  void Start(const std::string& options) {
    std::string bin = std::filesystem::canonical("/proc/self/exe").parent_path();
    // The shell prints its own process id and exec then puts the server in its place under that
    // same id, so the kill in Stop reaches the server and not a shell around it. Port 0 lets the
    // system choose, and the server prints what it got.
    output = popen(("echo $$; exec '" + bin + "/gameserver' --port 0 " + options).c_str(), "r");
    int port = 0;
    ASSERT_EQ(std::fscanf(output, "%d listening on 127.0.0.1:%d", &process, &port), 2);
    Run("isThere, lost, welcome, echo, late = nil, nil, nil, nil, nil"
        " Messages.On(Messages.SignedIn, function(answer) welcome = answer end)"
        " Messages.On(77, function(answer) echo = answer end)"
        " LuaSystem.LuaTransBase.GetNetManager().OnRecvPackTimeoutEvent:Add(function() late = true end)"
        " NetWorkManager.SetLuaOnDisconnect(function() lost = true end)"
        " NetWorkManager.LuaConnectServer('127.0.0.1', " +
        std::to_string(port) + ", function(ok) isThere = ok end)");
    ASSERT_TRUE(UntilTrue("isThere"));
    Run("Messages.Send(Messages.SignIn, {account = 'Wren'}) Messages.Send(77, {1, 2})");
  }
  void Stop() {
    // Makes a second call harmless: TearDown calls Stop again after a test that has stopped its
    // server itself.
    if (!output) return;
    kill(process, SIGTERM);
    // pclose also waits for the process to end, so no two servers overlap.
    pclose(output);
    output = nullptr;
    Wait(0.1f);  // the next server's time begins later than this one's answers
  }
  bool IsAnswered() {
    return UntilTrue("welcome and echo and welcome.ok and welcome.account == 'Wren' and echo[2] == 2");
  }

  FILE* output = nullptr;
  int process = 0;
};

}  // namespace

TEST_F(StandInTest, AnswersASignInAndSendsTheRestBack) {
  Start("");
  EXPECT_TRUE(IsAnswered());
  // The answer would be longer than a message can be.
  Run("echo = nil Messages.Send(Messages.SignIn, {account = ('x'):rep(65500)}) Messages.Send(77, {1, 2})");
  // The refused sign-in comes back with ok not set, and the echo behind it shows that the
  // connection has survived.
  EXPECT_TRUE(UntilTrue("echo and not welcome.ok"));
}

TEST_F(StandInTest, DamagedMessagesCostALineEach) {
  Start("--damaged");
  EXPECT_TRUE(IsAnswered());
  EXPECT_TRUE(IsLogged("DispatchMessage error(2147483647, no handle found."));
  EXPECT_TRUE(IsLogged("MyExpception.HandleException"));
}

TEST_F(StandInTest, IsLateSilentOrGoneWhenAsked) {
  auto start = std::chrono::steady_clock::now();
  Start("--late 0.2");
  EXPECT_TRUE(IsAnswered());
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(200));
  Stop();

  Start("--silent");
  // Seven seconds of game time, enough for the time-out event of the network manager to fire.
  Wait(7);
  EXPECT_EQ(Run("return late and not echo"), Value(true));
  Stop();

  Start("--gone 2");
  ASSERT_TRUE(Until([] { return !NetWorkManager::IsConnected(); }));
  Wait(2);
  // The sign-in was answered before the server went, the echo was not, and the scripts were told
  // of the loss.
  EXPECT_EQ(Run("return lost and welcome.ok and not echo"), Value(true));
}
