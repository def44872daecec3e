/*
 * Keeps the scripts' handlers for messages and calls them. Whole packets go to the single function
 * netPackLuaCB; the other ways find a handler by id in one of three separate maps, so the same id
 * may have a handler in each. Handlers by message class must also match a constant of OpCodes_S2C.
 * Entries are not removed, only replaced once their scripts are closed.
 */
#include "net/OpcodeMap.h"

#include "core/Log.h"
#include "engine/Types.h"
#include "net/PBBase.h"
#include "net/PBMessage.h"

namespace GameNet {

using engine::Function;
using engine::Value;

// The pointer leads into the map. It stays valid while a handler runs and adds others, because
// std::map does not move its entries.
template <class K>
static const Function* Find(const std::map<K, Function>& handlers, K id) {
  auto found = handlers.find(id);
  return found == handlers.end() ? nullptr : &found->second;
}

// False when the id has a handler already. A handler of scripts that were closed, as by a restart, is replaced.
template <class K>
static bool Add(std::map<K, Function>& handlers, K id, Function callback) {
  // Creates an empty entry for a new id, which then counts as not alive and is filled like an
  // outdated one.
  Function& handler = handlers[id];
  if (handler.Alive()) return false;
  handler = std::move(callback);
  return true;
}

static void AddOnly(std::map<uint32_t, Function>& handlers, uint32_t id, Function callback) {
  // A second live handler is an error here, while AddLuaCallback ignores it and keeps the first.
  if (!Add(handlers, id, std::move(callback)))
    throw std::invalid_argument(Format("message {0} has a handler already", id));
}

bool OpcodeMap::DispatchLuaPack(const std::string& buffer) {
  if (!netPackLuaCB) {
    Log::LogError("DispatchLuaPack error, no handle found.");
    return false;
  }
  Function callback = netPackLuaCB;  // a copy, because the callback may replace itself
  callback(buffer);
  return true;
}

void OpcodeMap::AddLuaCallback(int luaCode, Function luaCallback) { Add(luaMap, luaCode, std::move(luaCallback)); }

bool OpcodeMap::DispathLuaMessage(int opcode, const std::string& msg) {
  // A handler's own result is not used; the return value only says whether there was one.
  const Function* handler = Find(luaMap, opcode);
  if (handler)
    (*handler)(msg);
  else
    Log::LogError("DispatchMessage error({0}, no handle found.", opcode);
  return handler != nullptr;
}

void OpcodeMap::AddCallback(uint32_t opcode, Function callback) { AddOnly(jsonMap, opcode, std::move(callback)); }

bool OpcodeMap::DispatchMessage(uint32_t opcode, bool ok, const Value& data) {
  const Function* handler = Find(jsonMap, opcode);
  // A missing handler is not logged here, so the caller has to look at the result.
  if (handler) (*handler)(ok, data);
  return handler != nullptr;
}

// The id of a message class. None, with a line in the log, when the class is unknown.
static std::optional<uint32_t> OpcodeOf(const std::string& type) {
  // The mark must be at place 1 or 3: "S2C_Login" has it at 1 and "ABC2C_Login" at 3. A name
  // without it gives npos and is refused.
  size_t mark = type.find("2C_");
  const Value* opcode = engine::FindType("OpCodes_S2C")->FindConstant(type);
  if (mark != 1 && mark != 3)
    Log::LogError("AddCallback failed .message name must like X2C_.type:{0}.", type);
  else if (!opcode)
    Log::LogError("AddCallback failed .opcode not defined yet.type:{0}.", type);
  else
    return opcode->To<uint32_t>();
  return {};
}

static void RegisterMessage(uint32_t opcode, const std::string& type) {
  const engine::TypeInfo* messageClass = engine::FindType(type);
  // A class that is unknown or has no GetPBMsgInfo leads to the log line below; the handler is
  // added by the caller all the same.
  bool isDescribed = messageClass && messageClass->HasOperation("GetPBMsgInfo");
  if (auto info = isDescribed ? PBBase::CPBMessageInfo::Of(*messageClass) : nullptr)
    PBBase::CPBBase::RegisterPBMsg(static_cast<int>(opcode), info, false);
  else
    Log::LogError("GetPBMsgInfo null");
}

void OpcodeMap::AddCallback(const std::string& type, Function callback) {
  // Passing the id that was just found makes the comparison in the other overload succeed.
  if (auto opcode = OpcodeOf(type)) AddCallback(*opcode, std::move(callback), type);
}

void OpcodeMap::AddCallback(uint32_t opcode, Function callback, const std::string& type) {
  auto known = OpcodeOf(type);
  if (!known) return;
  // The id given must be that of the class: 12 for a class whose constant is 13 is logged and
  // nothing is added.
  if (*known != opcode) return Log::LogError("AddCallback failed .opcode:{0}!={1}.", opcode, type);
  // Done before AddOnly, which may throw; the class is then registered although the new handler is
  // not.
  RegisterMessage(opcode, type);
  AddOnly(probufMap, opcode, std::move(callback));
}

bool OpcodeMap::DispatchProbuf(uint32_t opcode, const Value& obj) {
  const Function* handler = Find(probufMap, opcode);
  if (handler)
    (*handler)(obj);
  else
    Log::LogError("DispatchProbuf error({0}), lua_code:{1}={2}, no handle found.", opcode, static_cast<int>(opcode),
                  opcode);
  return handler != nullptr;
}

static void DescribeOpcodeMap() {
  using O = OpcodeMap;
  // OpcodeOf finds the type by this name and uses it at once, so it has to be described even
  // without constants.
  engine::DescribeEnum("OpCodes_S2C");  // the servers send no tagged messages yet
  // The casts pick one of the three overloads of AddCallback for each entry.
  engine::Describe<O>("GameNet.OpcodeMap")
      .Static("SetNetPackLuaCallBack", &O::SetNetPackLuaCallBack)
      .Static("DispatchLuaPack", &O::DispatchLuaPack)
      .Static("AddLuaCallback", &O::AddLuaCallback)
      .Static("DispathLuaMessage", &O::DispathLuaMessage)
      .Static("AddCallback", static_cast<void (*)(uint32_t, Function)>(&O::AddCallback))
      .Static("AddCallback", static_cast<void (*)(const std::string&, Function)>(&O::AddCallback))
      .Static("AddCallback", static_cast<void (*)(uint32_t, Function, const std::string&)>(&O::AddCallback))
      .Static("DispatchMessage", &O::DispatchMessage)
      .Static("DispatchProbuf", &O::DispatchProbuf);
}
static const engine::Description kOpcodeMapTypes(&DescribeOpcodeMap);

}  // namespace GameNet
