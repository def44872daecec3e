// What the menu scripts call to talk to the game servers.
#pragma once

#include <string>

#include "engine/Bytes.h"
#include "engine/Value.h"

struct NetWorkManager {
  // `result` is called with true when the connection stands.
  static void LuaConnectServer(const std::string& ip, int port, engine::Function result);
  // Called a second after the link was lost or closed.
  static void SetLuaOnDisconnect(engine::Function func) { onDisconnect = std::move(func); }
  static void SendLuaCmd(const engine::Bytes& data);
  static void SetNetPackLuaCallBack(engine::Function cb);
  static void Close();
  static bool IsConnected();

  static void OnConnected() { connected = true; }
  // May be called every frame while there is no connection: only the first call after a connect has an effect.
  static void OnDisconnect();

 private:
  static inline engine::Function onDisconnect;
  static inline bool connected = false;
};
