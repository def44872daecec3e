#include "scripting/LuaValue.h"

#include <charconv>

#include "core/App.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Transform.h"
#include "scripting/LuaManager.h"
#include "scripting/LuaUtil.h"

using engine::Value;
namespace console = engine::console;

namespace LuaSystem {

static scripting::ScriptState* State() { return App::luaManager ? App::luaManager->Lua() : nullptr; }

Value LuaValue::Read(const std::string& fullPath) { return State() ? State()->Get(fullPath) : Value(); }

static Value TableOf(const Value& value) { return value.Is(Value::Kind::List) ? value : Value(); }

Value LuaValue::Walk(const std::string& fullPath) {
  if (!State()) return {};
  auto parts = StringUtils::Split(fullPath, '.');
  Value table = GetTable(parts[0]);
  size_t at = 1;
  while (at + 1 < parts.size() && !table.IsNone()) table = TableOf(table[parts[at++]]);
  if (at < parts.size())
    if (Value found = table[parts[at]]; !found.IsNone()) return found;
  std::string walked;
  for (size_t i = 0; i <= at && i < parts.size(); ++i) walked += parts[i] + ".";
  console::Error("Can't find value " + walked + " in " + fullPath);
  return {};
}

void LuaValue::Set(const std::string& fullPath, const Value& value) {
  if (State()) State()->Set(fullPath, value);
}

bool LuaValue::SetPb(const std::string& fullPath, const Value& value) {
  size_t dot = fullPath.rfind('.');
  if (!State() || dot == fullPath.npos || TableOf(State()->Get(fullPath.substr(0, dot))).IsNone()) return false;
  State()->Set(fullPath, value);
  return true;
}

Value LuaValue::GetTable(const std::string& tableName) { return TableOf(Read(tableName)); }

int64_t LuaValue::GetLongData(const std::string& fullPath) { return LuaUtil::Long(Read(fullPath)); }

uint64_t LuaValue::TempConvertUid(const Value& value) {
  if (!value.Is(Value::Kind::Text)) return 0;
  std::string text = StringUtils::Trim(value.ToText());
  uint64_t uid = 0;
  auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), uid, 16);
  if (problem != std::errc() || end != text.data() + text.size())
    throw std::invalid_argument("no hexadecimal number: \"" + text + "\"");
  return uid;
}

engine::Transform* LuaValue::GetTrans(const Value& value) { return value.To<engine::Transform*>(); }

}  // namespace LuaSystem
