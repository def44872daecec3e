// Decides which function gets a message of the game server.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Value.h"

namespace GameNet {

class OpcodeMap {
 public:
  // Sets a function that gets every message, whole.
  static void SetNetPackLuaCallBack(engine::Function cb) { netPackLuaCB = std::move(cb); }
  static bool DispatchLuaPack(const std::string& buffer);

  // Sets a handler for an id. If it has one already, that one stays.
  static void AddLuaCallback(int luaCode, engine::Function luaCallback);
  static bool DispathLuaMessage(int opcode, const std::string& msg);

  // Handlers of (ok, data). A second one for an id throws.
  static void AddCallback(uint32_t opcode, engine::Function callback);
  static bool DispatchMessage(uint32_t opcode, bool ok, const engine::Value& data);

  // Sets a handler for a tagged message by its class "S2C_...". The message's id is the constant of that name in
  // OpCodes_S2C.
  static void AddCallback(const std::string& type, engine::Function callback);
  // The same, if the class has this id.
  static void AddCallback(uint32_t opcode, engine::Function callback, const std::string& type);
  static bool DispatchProbuf(uint32_t opcode, const engine::Value& obj);

 private:
  static inline engine::Function netPackLuaCB;
  static inline std::map<uint32_t, engine::Function> jsonMap, probufMap;
  static inline std::map<int, engine::Function> luaMap;
};

}  // namespace GameNet
