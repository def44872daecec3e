/*
 * Gives scripts one shared connection to a game server through static functions. Those that touch
 * the connection reach the same AsynClient::TcpClient through Client(), which makes it at first
 * use and wires its callbacks. Packets and the loss of the connection go to two stored script
 * functions, which the setters replace. LuaConnectServer wraps a script's function for the result
 * and passes it on to ConnectServer.
 */
#include "net/TcpManager.h"

#include "core/Log.h"
#include "core/ScriptCall.h"
#include "engine/Types.h"
#include "net/AsynClient.h"
#include "net/NetWorkManager.h"

using engine::Bytes;
using engine::Function;
namespace console = engine::console;

namespace {

Function luaOnDisconnect, luaPacketHandle;

void OnDisconnect() {
  console::Info("TcpManager.OnDisconnect");
  // CallScript reports an exception of the script and returns, so NetWorkManager is told even when
  // the script fails.
  if (luaOnDisconnect.Alive()) CallScript(luaOnDisconnect);
  NetWorkManager::OnDisconnect();
}

void OnRecivePacket(const Bytes& packet) { CallScript(luaPacketHandle, engine::AsText(packet)); }

AsynClient::TcpClient& Client() {
  // Never deleted, so it is still there for calls while the program ends.
  static auto* client = [] {
    auto* made = new AsynClient::TcpClient;
    made->OnConnectClose = &OnDisconnect;
    made->OnNewPacket = &OnRecivePacket;
    made->OnException = [](const std::string& problem) { console::Error(problem); };
    made->OnLogMsg = [](const std::string& text) { console::Info(text); };
    return made;
  }();
  return *client;
}

}  // namespace

void TcpManager::Init() { Client(); }

void TcpManager::LuaConnectServer(const std::string& ip, int port, Function result) {
  // The function moves into the callback and so lives until the result arrives.
  ConnectServer(ip, port, [result = std::move(result)](bool ok) {
    console::Info(std::string("ConnectServer result = ") + (ok ? "True" : "False"));
    CallScript(result, ok);
  });
}

void TcpManager::ConnectServer(const std::string& ip, int port, std::function<void(bool)> onConnectResult) {
  Client().ClearPacket();
  Client().Connect(ip, static_cast<int16_t>(port), std::move(onConnectResult));
}

void TcpManager::SetLuaOnDisconnect(Function func) { luaOnDisconnect = std::move(func); }
void TcpManager::SetNetPackLuaCallBack(Function cb) { luaPacketHandle = std::move(cb); }
bool TcpManager::IsConnected() { return Client().IsConnect(); }
void TcpManager::Close() { Client().Disconnect(); }
// The client gets a copy, so the caller may change or drop its bytes at once.
void TcpManager::SendPacket(const Bytes& packet) { Client().SendPacket(std::make_shared<const Bytes>(packet)); }
void TcpManager::SendLuaCmd(const Bytes& data) {
  // MakeFrame gives nothing when the data is too long; then only the log tells of it.
  if (auto frame = MakeFrame(data))
    Client().SendPacket(std::move(frame));
  else
    Log::LogError("a message of {0} bytes is too long and was not sent", data.size());
}
void TcpManager::Update() { Client().Update(); }

static void DescribeTcpManager() {
  using T = TcpManager;
  engine::Describe<T>("TcpManager")
      .Static("LuaConnectServer", &T::LuaConnectServer)
      .Static("ConnectServer", &T::ConnectServer)
      .Static("SetLuaOnDisconnect", &T::SetLuaOnDisconnect)
      .Static("SetNetPackLuaCallBack", &T::SetNetPackLuaCallBack)
      .StaticProperty("IsConnected", &T::IsConnected)
      .Static("Close", &T::Close)
      .Static("SendPacket", &T::SendPacket)
      .Static("SendLuaCmd", &T::SendLuaCmd)
      .Static("Update", &T::Update);
}
static const engine::Description kTcpManagerTypes(&DescribeTcpManager);
