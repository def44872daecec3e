#include <malloc.h>

#include <cstdlib>
#include <ctime>
#include <random>

#include "NetTest.h"

using namespace std::string_literals;

namespace {

class EnduranceTest : public NetTest {
 protected:
  struct Used {
    long threads, files;
    size_t bytes;
  };
  static long CountIn(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
  }
  static Used Measure() { return {CountIn("/proc/self/task"), CountIn("/proc/self/fd"), mallinfo2().uordblks}; }

  void Reconnect(int times) {
    for (int i = 0; i < times; ++i) {
      Run("result, second = nil, nil"
          " NetWorkManager.LuaConnectServer('127.0.0.1', port, function(ok) result = ok end)"
          " TcpManager.LuaConnectServer('127.0.0.1', port, function(ok) second = ok end)");
      ASSERT_TRUE(UntilTrue("result and second"));
      peer.Accept();
      peer.Accept();
    }
    Run("NetWorkManager.Close() TcpManager.Close()");
    Wait(25);  // who watches a connection looks at it every twenty seconds
    lines = {};
    scripts->ReleaseDropped();
    scripts->CollectGarbage();
  }
  Peer peer;
};

}  // namespace

TEST_F(EnduranceTest, HundredsOfSignInsLeaveNothingBehind) {
  Run("port = " + std::to_string(peer.port));
  Reconnect(500);  // fills what has an upper limit
  Used before = Measure();
  Reconnect(500);
  EXPECT_TRUE(Until([&] { return Measure().files <= before.files; })) << "the last are closed in a moment";
  Used after = Measure();
  EXPECT_EQ(after.threads, before.threads);
  EXPECT_LT(after.bytes, before.bytes + 100000);
}

// Whatever a server sends: for a second here, or as long as RONDEL_FUZZ_SECONDS says.
TEST_F(EnduranceTest, NoServerBringsItDown) {
  const char* wish = std::getenv("RONDEL_FUZZ_SECONDS");
  const char* again = std::getenv("RONDEL_FUZZ_SEED");
  auto seed =
      again ? static_cast<uint32_t>(std::strtoul(again, nullptr, 10)) : static_cast<uint32_t>(std::time(nullptr));
  std::printf("RONDEL_FUZZ_SEED=%u\n", seed);
  std::mt19937 chance(seed);
  scripts->SetModuleLoader([](const std::string&) { return std::nullopt; });
  scripts->RunFile(SOURCE_DIR "/content/scripts/logics/Messages.lua");
  Run("port = " + std::to_string(peer.port) +
      " Messages.On(1, function(content) content.name:upper() end)"
      " TcpManager.SetNetPackLuaCallBack(function(m) GameNet.OpcodeMap.DispatchLuaPack(m) end)");
  auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(wish ? std::atof(wish) : 1);
  for (int connections = 0; std::chrono::steady_clock::now() < end; ++connections) {
    Run((connections % 2 ? "TcpManager"s : "NetWorkManager"s) + ".LuaConnectServer('127.0.0.1', port, function() end)");
    peer.Accept();
    for (int i = 0; i < 20; ++i) {
      // Mostly messages, some of them right but for a byte, now and then noise.
      std::string text = "\1\0\0\0{\"name\":\"x\"}"s.substr(0, chance() % 18);
      if (!text.empty() && chance() % 2) text[chance() % text.size()] = static_cast<char>(chance());
      std::string head{'\0', static_cast<char>(chance() % 20 ? text.size() : chance())};
      try {
        peer.Send(head + text);
      } catch (const std::runtime_error&) {
        break;  // the game has hung up, as it may
      }
      engine::frame::Run(0.01f);
    }
    chance() % 2 ? peer.Close() : peer.Reset();
    lines.clear();
  }
}
