/*
 * Measures how fast queued network messages reach a Lua handler. A socket without a connection is
 * filled by hand, the network takes packets from it one by one, and the script adds up their
 * lengths, which proves at the end that none was lost.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "engine/Files.h"
#include "net/NetworkControl.h"
#include "net/OpcodeMap.h"
#include "scripting/ScriptState.h"

using namespace engine;

namespace {

struct FilledSocket : GameNet::GameSocket {
  void Fill(const SharedBytes& message, int count) {
    for (int i = 0; i < count; ++i) OnPack(message);
  }
};

// The main thread's work for each message of a kilobyte, from the socket's queue to the script's handler.
void MessageToScript(benchmark::State& state) {
  char folder[] = "/tmp/net-bench-XXXXXX";
  std::string own = mkdtemp(folder);
  files::SetFolders("", own, own);  // each message writes lines to the log
  scripting::ScriptState script;
  script.ExposeTypes();
  script.Run("received = 0 NetWorkManager.SetNetPackLuaCallBack(function(m) received = received + #m end)", "=bench");
  auto& network = *MM::Get().network;
  auto socket = std::make_shared<FilledSocket>();
  network.SetMainSocket(socket);
  auto message = std::make_shared<const Bytes>(1024, 1);
  constexpr int kAtOnce = 1000;
  int64_t count = 0;
  // The loop counts messages, not batches, so the reported time is that of one message. Filling
  // the queue happens with the clock stopped.
  while (state.KeepRunningBatch(kAtOnce)) {
    state.PauseTiming();
    socket->Fill(message, kAtOnce);
    state.ResumeTiming();
    while (auto pack = network.GetNextPacket()) network.HandleBinaryPacket(pack->code, *pack);
    count += kAtOnce;
  }
  // The handler adds 1024 for each message: after two batches it must hold 2000 * 1024 = 2048000.
  if (script.Get("received").To<int64_t>() != count * 1024) state.SkipWithError("the script has not heard them all");
  network.SetMainSocket(nullptr);
  std::filesystem::remove_all(own);
}
BENCHMARK(MessageToScript)->Unit(benchmark::kMicrosecond);

}  // namespace
