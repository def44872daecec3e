// A second way for the menu scripts to a game server, beside GameNet::NetworkControl.
#pragma once

#include <functional>
#include <string>

#include "engine/Bytes.h"
#include "engine/Value.h"

struct TcpManager {
  // Makes the client, once. The others do so themselves when there is none.
  static void Init();
  static void LuaConnectServer(const std::string& ip, int port, engine::Function result);
  static void ConnectServer(const std::string& ip, int port, std::function<void(bool)> onConnectResult);
  static void SetLuaOnDisconnect(engine::Function func);
  static void SetNetPackLuaCallBack(engine::Function cb);
  static bool IsConnected();
  // Closes the connection without calling anybody.
  static void Close();
  // Sends the bytes as they are, without a length in front.
  static void SendPacket(const engine::Bytes& packet);
  static void SendLuaCmd(const engine::Bytes& data);
  static void Update();
};
