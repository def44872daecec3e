/*
 * Gives the scripts static functions for the network and passes most of them on to the
 * NetworkControl of the module manager or to OpcodeMap. Its own part is the flag `connected`:
 * OnConnected sets it, and the first OnDisconnect afterwards clears it and starts the delayed call
 * of the scripts' function.
 */
#include "net/NetWorkManager.h"

#include "core/Task.h"
#include "engine/Types.h"
#include "net/NetworkControl.h"
#include "net/OpcodeMap.h"
#include "net/TcpManager.h"

using engine::Function;

static GameNet::NetworkControl& Network() { return *MM::Get().network; }

void NetWorkManager::LuaConnectServer(const std::string& ip, int port, Function result) {
  Network().LuaConnectServer(ip, port, std::move(result));
}
void NetWorkManager::SendLuaCmd(const engine::Bytes& data) { Network().SendLuaCmd(data); }
void NetWorkManager::SetNetPackLuaCallBack(Function cb) { GameNet::OpcodeMap::SetNetPackLuaCallBack(std::move(cb)); }
void NetWorkManager::Close() { Network().Close(); }
bool NetWorkManager::IsConnected() { return connected || TcpManager::IsConnected(); }

// Calls the function that is set when the second is over, which may be a new one.
static engine::Routine CallInASecond(const Function* callback) {
  co_yield engine::Seconds(1);
  // The function may belong to scripts that were closed during the wait, so it is tested only now.
  if (callback->Alive()) (*callback)();
}

void NetWorkManager::OnDisconnect() {
  // Reads and clears the flag in one step, so that repeated calls start a single routine.
  if (!std::exchange(connected, false)) return;
  // The address stays valid during the wait because onDisconnect is a static member.
  Task::RunNow(CallInASecond(&onDisconnect));
}

static void DescribeNetWorkManager() {
  using N = NetWorkManager;
  engine::Describe<N>("NetWorkManager")
      .Static("LuaConnectServer", &N::LuaConnectServer)
      .Static("SetLuaOnDisconnect", &N::SetLuaOnDisconnect)
      .Static("SendLuaCmd", &N::SendLuaCmd)
      .Static("SetNetPackLuaCallBack", &N::SetNetPackLuaCallBack)
      .Static("Close", &N::Close)
      .StaticProperty("IsConnected", &N::IsConnected)
      .Static("OnConnected", &N::OnConnected)
      .Static("OnDisconnect", &N::OnDisconnect);
}
static const engine::Description kNetWorkManagerTypes(&DescribeNetWorkManager);
