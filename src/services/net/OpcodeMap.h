// Which function a message from the game server goes to.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Value.h"

namespace GameNet {

class OpcodeMap {
 public:
  // Hears every message, whole.
  static void SetNetPackLuaCallBack(engine::Function cb) { netPackLuaCB = std::move(cb); }
  static bool DispatchLuaPack(const std::string& buffer);

  // By id. The first handler of an id stays.
  static void AddLuaCallback(int luaCode, engine::Function luaCallback);
  static bool DispathLuaMessage(int opcode, const std::string& msg);

  // Handlers of (ok, data). A second one for an id throws.
  static void AddCallback(uint32_t opcode, engine::Function callback);
  static bool DispatchMessage(uint32_t opcode, bool ok, const engine::Value& data);

  // Handlers of tagged messages, by the class "S2C_..." of the message; its id is the value of that name in
  // OpCodes_S2C.
  static void AddCallback(const std::string& type, engine::Function callback);
  // Only when that is the id.
  static void AddCallback(uint32_t opcode, engine::Function callback, const std::string& type);
  static bool DispatchProbuf(uint32_t opcode, const engine::Value& obj);

 private:
  static inline engine::Function netPackLuaCB;
  static inline std::map<uint32_t, engine::Function> jsonMap, probufMap;
  static inline std::map<int, engine::Function> luaMap;
};

}  // namespace GameNet
