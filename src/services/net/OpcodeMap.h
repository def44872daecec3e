// Decides which function gets a message of the game server.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Value.h"

namespace GameNet {

class OpcodeMap {
 public:
  using NetPackLuaCallback = engine::Function;     // (message)
  using NetPackJsonCallback = engine::Function;    // (ok, data)
  using NetPackProbufCallback = engine::Function;  // (tagged message)

  // Sets a function that gets every message, whole.
  static void SetNetPackLuaCallBack(NetPackLuaCallback cb) { netPackLuaCB = std::move(cb); }
  static bool DispatchLuaPack(const std::string& buffer);

  // Sets a handler for an id. If it has one already, that one stays.
  static void AddLuaCallback(int luaCode, NetPackLuaCallback luaCallback);
  static bool DispathLuaMessage(int opcode, const std::string& msg);

  // A second handler for an id throws.
  static void AddCallback(uint32_t opcode, NetPackJsonCallback callback);
  static bool DispatchMessage(uint32_t opcode, bool ok, const engine::Value& data);

  // Sets a handler for a tagged message by its class "S2C_...". The message's id is the constant of that name in
  // OpCodes_S2C.
  static void AddCallback(const std::string& type, NetPackProbufCallback callback);
  // The same, if the class has this id.
  static void AddCallback(uint32_t opcode, NetPackProbufCallback callback, const std::string& type);
  static bool DispatchProbuf(uint32_t opcode, const engine::Value& obj);

 private:
  static inline NetPackLuaCallback netPackLuaCB;
  static inline std::map<uint32_t, NetPackJsonCallback> jsonMap;
  static inline std::map<uint32_t, NetPackProbufCallback> probufMap;
  static inline std::map<int, NetPackLuaCallback> luaMap;
};

}  // namespace GameNet
