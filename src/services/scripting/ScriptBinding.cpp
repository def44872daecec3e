// What a script sees of the program's classes: tables with static members, and userdata for objects, records, lists and
// vectors. All of it follows from the type descriptions.
#include <algorithm>
#include <string_view>

#include "core/JsonHelper.h"
#include "engine/Overloads.h"
#include "scripting/ScriptCore.h"

namespace scripting {

using namespace engine;

namespace {

Value& HeldAt(lua_State* lua, int index) { return *static_cast<Value*>(lua_touserdata(lua, index)); }

int Collect(lua_State* lua) {
  HeldAt(lua, 1).~Value();
  return 0;
}

struct CallArguments {
  explicit CallArguments(lua_State* lua, int first = 1) {
    int count = lua_gettop(lua) - first + 1;
    if (count > static_cast<int>(std::size(few))) many.resize(count);
    Value* place = many.empty() ? few : many.data();
    for (int i = 0; i < count; ++i) place[i] = Read(lua, first + i);
    all = Arguments(place, static_cast<size_t>(std::max(count, 0)));
  }
  Value few[8];
  std::vector<Value> many;
  Arguments all;
};

int PushResults(lua_State* lua, const Value& result) {
  auto* several = result.If<Value::Tuple>();
  if (!several) return Push(lua, result), 1;
  for (const Value& item : **several) Push(lua, item);
  return static_cast<int>((*several)->size());
}

std::string Kinds(Arguments arguments) {
  std::string text;
  for (const Value& argument : arguments) text += (text.empty() ? "" : ", ") + std::string(argument.KindName());
  return text;
}

template <class Operations>
const OperationInfo* Best(const Operations& operations, bool isStatic, Arguments arguments) {
  return BestOverload(operations, arguments,
                      [isStatic](const OperationInfo& operation) { return operation.isStatic == isStatic; });
}

struct Chosen {
  const OperationInfo* operation = nullptr;
  void* self = nullptr;
  Arguments arguments;
};

// object:Name(...), Class.Name(...) and Class:Name(...) all come here; statics may be called through an object.
Chosen Choose(const Method& method, Arguments arguments) {
  const TypeInfo* selfType = nullptr;
  void* self = nullptr;
  if (!arguments.empty() && !arguments[0].IsNone() && (arguments[0].If<Ref<Object>>() || arguments[0].If<Record>()))
    self = SelfOf(arguments[0], selfType);
  Arguments rest = arguments.empty() ? arguments : arguments.subspan(1);
  if (self && selfType->IsA(*method.type))
    if (auto* operation = Best(method.overloads, false, rest)) return {operation, self, rest};
  if (auto* operation = Best(method.overloads, true, arguments)) return {operation, nullptr, arguments};
  if (self)
    if (auto* operation = Best(method.overloads, true, rest)) return {operation, nullptr, rest};
  return {};
}

// A nil at the end counts like any argument; only when nothing takes it, it is as good as missing.
bool DropLastNil(Arguments& arguments) {
  if (arguments.empty() || !arguments.back().Is(Value::Kind::None)) return false;
  arguments = arguments.first(arguments.size() - 1);
  return true;
}

Value Dispatch(const Method& method, Arguments arguments) {
  Arguments given = arguments;
  do {
    if (Chosen call = Choose(method, given); call.operation) {
      Value answer = call.operation->call(*call.operation, call.self, call.arguments);
      return call.self ? AnswerOf(arguments[0], std::move(answer)) : answer;
    }
  } while (DropLastNil(given));
  if (!arguments.empty() && arguments[0].IsNone() && !arguments[0].Is(Value::Kind::None)) throw NullReference();
  throw ConversionError(method.type->Name() + "." + method.name + " cannot be called with (" + Kinds(arguments) + ")");
}

int CallMethod(lua_State* lua) {
  return Protect(lua, [&] {
    auto& method = *static_cast<const Method*>(lua_touserdata(lua, lua_upvalueindex(1)));
    CallArguments arguments(lua);
    return PushResults(lua, Dispatch(method, arguments.all));
  });
}

void PushMethod(lua_State* lua, const TypeInfo& type, const char* name) {
  Method method{&type, name, {}};
  for (const TypeInfo* at = &type; at && method.overloads.empty(); at = at->Base())
    for (const OperationInfo& operation : at->operations)
      if (operation.name == name) method.type = at, method.overloads.push_back(operation);
  auto& methods = ScriptCore::Of(lua).methods;
  methods.push_back(std::move(method));
  lua_pushlightuserdata(lua, &methods.back());
  lua_pushcclosure(lua, &CallMethod, 1);
}

// ---- events: owner.OnSomething:Add(handler), :Remove(handler) ----

struct EventAccess {
  const EventInfo* info;
  void* event;
  Function handler;
};

EventAccess EventCall(lua_State* lua) {
  auto* info = static_cast<const EventInfo*>(lua_touserdata(lua, lua_upvalueindex(1)));
  const TypeInfo* type = nullptr;
  void* event = static_cast<char*>(SelfOf(HeldAt(lua, lua_upvalueindex(2)), type)) + info->offset;
  return {info, event, lua_gettop(lua) > 0 ? Read(lua, -1).To<Function>() : Function()};
}

int AddHandler(lua_State* lua) {
  return Protect(lua, [&] {
    auto [info, event, handler] = EventCall(lua);
    if (!handler) throw ConversionError("a handler of " + info->name + " must be a function");
    info->add(event, handler);
    return 0;
  });
}

int RemoveHandler(lua_State* lua) {
  return Protect(lua, [&] {
    auto [info, event, handler] = EventCall(lua);
    info->remove(event, handler);
    return 0;
  });
}

// Of the userdata at the bottom of the stack.
void PushEvent(lua_State* lua, const EventInfo& event) {
  lua_newtable(lua);
  for (auto [name, function] : {std::pair{"Add", &AddHandler}, std::pair{"Remove", &RemoveHandler}}) {
    lua_pushlightuserdata(lua, const_cast<EventInfo*>(&event));
    lua_pushvalue(lua, 1);
    lua_pushcclosure(lua, function, 2);
    lua_setfield(lua, -2, name);
  }
}

// ---- members ----

// Looks a name up in the members of a type that were asked for before: a function is a method, light userdata a field,
// false a name that is neither. Leaves the entry on the stack.
void PushMember(lua_State* lua, const TypeInfo& type, int key) {
  lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&type));
  lua_rawget(lua, lua_upvalueindex(1));
  if (lua_isnil(lua, -1)) {
    lua_pop(lua, 1);
    lua_newtable(lua);
    lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&type));
    lua_pushvalue(lua, -2);
    lua_rawset(lua, lua_upvalueindex(1));
  }
  lua_pushvalue(lua, key);
  lua_rawget(lua, -2);
  if (!lua_isnil(lua, -1)) return lua_remove(lua, -2);
  lua_pop(lua, 1);
  const char* name = lua_type(lua, key) == LUA_TSTRING ? lua_tostring(lua, key) : "";
  if (const FieldInfo* field = type.FindField(name))
    lua_pushlightuserdata(lua, const_cast<FieldInfo*>(field));
  else if (type.HasOperation(name))
    PushMethod(lua, type, name);
  else
    lua_pushboolean(lua, 0);
  lua_pushvalue(lua, key);
  lua_pushvalue(lua, -2);
  lua_rawset(lua, -4);
  lua_remove(lua, -2);
}

int IndexObject(lua_State* lua) {
  return Protect(lua, [&] {
    const Value& self = HeldAt(lua, 1);
    const TypeInfo* type = nullptr;
    void* object = SelfOf(self, type);
    PushMember(lua, *type, 2);
    if (lua_isfunction(lua, -1)) return 1;
    if (auto* field = static_cast<const FieldInfo*>(lua_touserdata(lua, -1)))
      return Push(lua, field->Get(object, self)), 1;
    const char* name = lua_tostring(lua, 2);
    if (const EventInfo* event = name ? type->FindEvent(name) : nullptr) return PushEvent(lua, *event), 1;
    if (const Value* constant = name ? type->FindConstant(name) : nullptr) return Push(lua, *constant), 1;
    return lua_pushnil(lua), 1;
  });
}

int AssignObject(lua_State* lua) {
  return Protect(lua, [&] {
    size_t length = 0;
    const char* field = lua_type(lua, 2) == LUA_TSTRING ? lua_tolstring(lua, 2, &length) : nullptr;
    if (!field) throw ConversionError("a field has a name, not " + Read(lua, 2).ToText());
    SetField(HeldAt(lua, 1), {field, length}, Read(lua, 3));
    return 0;
  });
}

int DescribeValue(lua_State* lua) {
  return Protect(lua, [&] {
    const Value& value = HeldAt(lua, 1);
    auto* record = value.If<Record>();
    const bool hasText = record && !value.IsNone() && record->type->HasOperation("ToString");
    return Push(lua, hasText ? Call(value, "ToString", {}) : value.ToText()), 1;
  });
}

int IsNone(lua_State* lua) {
  return Protect(lua, [&] { return lua_pushboolean(lua, Read(lua, 1).IsNone()), 1; });
}

// Lists and vectors get new userdata each time they are asked for.
int SameValue(lua_State* lua) {
  return Protect(lua, [&] { return lua_pushboolean(lua, HeldAt(lua, 1) == HeldAt(lua, 2)), 1; });
}

// ---- classes ----

int IndexClass(lua_State* lua) {
  return Protect(lua, [&] {
    const TypeInfo& type = *ClassAt(lua, 1);
    PushMember(lua, type, 2);
    if (lua_isfunction(lua, -1)) return 1;
    if (auto* field = static_cast<const FieldInfo*>(lua_touserdata(lua, -1))) return Push(lua, field->Get(nullptr)), 1;
    const char* name = lua_tostring(lua, 2);
    if (const Value* constant = name ? type.FindConstant(name) : nullptr) return Push(lua, *constant), 1;
    return lua_pushnil(lua), 1;
  });
}

int AssignClass(lua_State* lua) {
  return Protect(lua, [&] {
    const TypeInfo& type = *ClassAt(lua, 1);
    std::string name = Read(lua, 2).ToText();
    const FieldInfo* field = type.FindField(name);
    if (!field) throw ConversionError(type.Name() + " has no field " + name);
    field->Set(nullptr, Read(lua, 3));
    return 0;
  });
}

int Construct(lua_State* lua) {
  return Protect(lua, [&] {
    const TypeInfo& type = *ClassAt(lua, 1);
    CallArguments arguments(lua, 2);
    Arguments given = arguments.all;
    do {
      if (auto* constructor = Best(type.constructors, true, given))
        return Push(lua, constructor->call(*constructor, nullptr, given)), 1;
    } while (DropLastNil(given));
    throw ConversionError(type.Name() + " cannot be made from (" + Kinds(arguments.all) + ")");
  });
}

// ---- lists ----

List& ListAt(lua_State* lua) {
  Value* held = HeldIn(lua, 1);
  auto* list = held ? held->If<std::shared_ptr<List>>() : nullptr;
  if (!list) throw ConversionError("a list's operations are called with a colon, as in list:Add(item)");
  return **list;
}

struct ListOperation {
  const char* name;
  lua_CFunction call;
};
const ListOperation kListOperations[] = {
    {"Add",
     [](lua_State* lua) {
       return Protect(lua, [&] { return ListAt(lua).Insert(ListAt(lua).Count(), Read(lua, 2)), 0; });
     }},
    {"Insert",
     [](lua_State* lua) {
       return Protect(lua, [&] { return ListAt(lua).Insert(Read(lua, 2).To<int>(), Read(lua, 3)), 0; });
     }},
    {"Remove",
     [](lua_State* lua) { return Protect(lua, [&] { return ListAt(lua).Remove(Read(lua, 2).To<int>()), 0; }); }},
};

int CountList(lua_State* lua) {
  return Protect(lua, [&] { return lua_pushnumber(lua, ListAt(lua).Count()), 1; });
}

int IndexList(lua_State* lua) {
  return Protect(lua, [&] {
    if (lua_type(lua, 2) == LUA_TNUMBER) return Push(lua, ListAt(lua).Get(static_cast<int>(lua_tonumber(lua, 2)))), 1;
    std::string name = Read(lua, 2).ToText();
    if (name == "Count") return lua_pushnumber(lua, ListAt(lua).Count()), 1;
    for (const ListOperation& operation : kListOperations)
      if (name == operation.name) return lua_pushcfunction(lua, operation.call), 1;
    return lua_pushnil(lua), 1;
  });
}

int AssignList(lua_State* lua) {
  return Protect(lua, [&] { return ListAt(lua).Set(Read(lua, 2).To<int>(), Read(lua, 3)), 0; });
}

// ---- maps ----

int IndexMap(lua_State* lua) {
  return Protect(lua, [&] { return Push(lua, ListAt(lua).Find(Read(lua, 2))), 1; });
}

int AssignMap(lua_State* lua) {
  return Protect(lua, [&] { return ListAt(lua).Assign(Read(lua, 2), Read(lua, 3)), 0; });
}

// What JsonHelper has put together is a map; scripts send it as a text.
int WriteMap(lua_State* lua) {
  return Protect(lua, [&] { return Push(lua, JsonHelper::Write(HeldAt(lua, 1))), 1; });
}

// ---- vectors, quaternions, colours ----

struct Components {
  float* numbers = nullptr;
  int count = 0;
  const char* names = "";
};

Components ComponentsOf(const Value& value) {
  auto of = [](const auto* v, int count, const char* names) {
    return Components{const_cast<float*>(reinterpret_cast<const float*>(v)), count, names};
  };
  if (auto* v = value.If<Vector2>()) return of(v, 2, "xy");
  if (auto* v = value.If<Vector3>()) return of(v, 3, "xyz");
  if (auto* v = value.If<Vector4>()) return of(v, 4, "xyzw");
  if (auto* v = value.If<Quaternion>()) return of(v, 4, "xyzw");
  if (auto* v = value.If<Color>()) return of(v, 4, "rgba");
  return {};
}

float* ComponentAt(lua_State* lua) {
  Components parts = ComponentsOf(HeldAt(lua, 1));
  const char* name = lua_type(lua, 2) == LUA_TSTRING ? lua_tostring(lua, 2) : "";
  const char* found = name[0] && !name[1] ? strchr(parts.names, name[0]) : nullptr;
  return found ? parts.numbers + (found - parts.names) : nullptr;
}

int IndexVector(lua_State* lua) {
  if (float* number = ComponentAt(lua))
    lua_pushnumber(lua, *number);
  else
    lua_pushnil(lua);
  return 1;
}
int AssignVector(lua_State* lua) {
  float* number = ComponentAt(lua);
  if (!number) return luaL_error(lua, "no such component");
  *number = static_cast<float>(luaL_checknumber(lua, 3));
  return 0;
}

// Component by component; one side may be one number for all.
template <class F>
int Combine(lua_State* lua, F combine) {
  return Protect(lua, [&] {
    Value left = Read(lua, 1), right = Read(lua, 2), result = left.IsNumber() ? right : left;
    Components a = ComponentsOf(left), b = ComponentsOf(right), to = ComponentsOf(result);
    if (!to.count || (a.count != b.count && !left.IsNumber() && !right.IsNumber()))
      throw ConversionError("these values cannot be combined");
    for (int i = 0; i < to.count; ++i)
      to.numbers[i] = combine(a.count ? a.numbers[i] : left.To<float>(), b.count ? b.numbers[i] : right.To<float>());
    return Push(lua, result), 1;
  });
}

template <class T>
int MakeVector(lua_State* lua) {
  return Protect(lua, [&] {
    T value{};
    float* numbers = reinterpret_cast<float*>(&value);
    for (int i = 0, count = std::min<int>(lua_gettop(lua), sizeof(T) / sizeof(float)); i < count; ++i)
      numbers[i] = static_cast<float>(lua_tonumber(lua, i + 1));
    return Push(lua, Value(value)), 1;
  });
}

// ---- set-up ----

struct Metamethod {
  const char* name;
  lua_CFunction function;
};

void CreateMetatable(lua_State* lua, const char* name, std::initializer_list<Metamethod> methods) {
  luaL_newmetatable(lua, name);
  lua_pushlightuserdata(lua, &heldKey);
  lua_pushlightuserdata(lua, &heldKey);
  lua_rawset(lua, -3);
  lua_pushboolean(lua, 0);
  lua_setfield(lua, -2, "__metatable");  // scripts do not get hold of it
  for (const Metamethod& method : methods) {
    lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.members");
    lua_pushcclosure(lua, method.function, 1);
    lua_setfield(lua, -2, method.name);
  }
  lua_pop(lua, 1);
}

}  // namespace

void CreateMetatables(lua_State* lua) {
  for (const char* table : {"rondel.members", "rondel.classes", "rondel.instances"}) {
    lua_newtable(lua);
    lua_setfield(lua, LUA_REGISTRYINDEX, table);
  }
  lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.instances");
  lua_newtable(lua);
  lua_pushstring(lua, "v");
  lua_setfield(lua, -2, "__mode");
  lua_setmetatable(lua, -2);
  lua_pop(lua, 1);

  CreateMetatable(lua, "rondel.held", {{"__gc", &Collect}});
  CreateMetatable(
      lua, "rondel.object",
      {{"__gc", &Collect}, {"__index", &IndexObject}, {"__newindex", &AssignObject}, {"__tostring", &DescribeValue}});
  CreateMetatable(lua, "rondel.list",
                  {{"__gc", &Collect},
                   {"__index", &IndexList},
                   {"__newindex", &AssignList},
                   {"__len", &CountList},
                   {"__eq", &SameValue}});
  CreateMetatable(lua, "rondel.map",
                  {{"__gc", &Collect},
                   {"__index", &IndexMap},
                   {"__newindex", &AssignMap},
                   {"__len", &CountList},
                   {"__eq", &SameValue},
                   {"__tostring", &WriteMap}});
  CreateMetatable(lua, "rondel.vector",
                  {{"__gc", &Collect},
                   {"__index", &IndexVector},
                   {"__newindex", &AssignVector},
                   {"__eq", &SameValue},
                   {"__tostring", &DescribeValue},
                   {"__add", [](lua_State* l) { return Combine(l, [](float a, float b) { return a + b; }); }},
                   {"__sub", [](lua_State* l) { return Combine(l, [](float a, float b) { return a - b; }); }},
                   {"__mul", [](lua_State* l) { return Combine(l, [](float a, float b) { return a * b; }); }},
                   {"__div", [](lua_State* l) { return Combine(l, [](float a, float b) { return a / b; }); }},
                   {"__unm", [](lua_State* l) { return Combine(l, [](float a, float) { return -a; }); }}});
  lua_register(lua, "Vector2", &MakeVector<Vector2>);
  lua_register(lua, "Vector3", &MakeVector<Vector3>);
  lua_register(lua, "Vector4", &MakeVector<Vector4>);
  lua_register(lua, "Quaternion", &MakeVector<Quaternion>);
  lua_register(lua, "Color", &MakeVector<Color>);
  lua_register(lua, "IsNone", &IsNone);
}

void PushClass(lua_State* lua, const TypeInfo& type) {
  lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.classes");
  lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&type));
  lua_rawget(lua, -2);
  lua_remove(lua, -2);
}

// Puts the table of this name, which is made if need be, in the place of the one on top of the stack.
static void EnterTable(lua_State* lua, std::string_view name) {
  lua_pushlstring(lua, name.data(), name.size());
  lua_rawget(lua, -2);
  if (!lua_istable(lua, -1)) {
    lua_pop(lua, 1);
    lua_newtable(lua);
    lua_pushlstring(lua, name.data(), name.size());
    lua_pushvalue(lua, -2);
    lua_rawset(lua, -4);
  }
  lua_remove(lua, -2);
}

void ExposeType(lua_State* lua, const TypeInfo& type) {
  PushClass(lua, type);
  bool known = !lua_isnil(lua, -1);
  lua_pop(lua, 1);
  if (known) return;

  // A class may hold other classes, and its table may have been made for one of them.
  lua_pushvalue(lua, LUA_GLOBALSINDEX);
  std::string_view name = type.Name();
  for (size_t dot = name.find('.'); dot != name.npos; name.remove_prefix(dot + 1), dot = name.find('.'))
    EnterTable(lua, name.substr(0, dot));
  EnterTable(lua, name);

  lua_newtable(lua);
  lua_pushlightuserdata(lua, &typeKey);
  lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&type));
  lua_rawset(lua, -3);
  lua_pushboolean(lua, 0);
  lua_setfield(lua, -2, "__metatable");
  for (const Metamethod& method :
       {Metamethod{"__index", &IndexClass}, {"__newindex", &AssignClass}, {"__call", &Construct}}) {
    lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.members");
    lua_pushcclosure(lua, method.function, 1);
    lua_setfield(lua, -2, method.name);
  }
  lua_setmetatable(lua, -2);

  lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.classes");
  lua_pushlightuserdata(lua, const_cast<TypeInfo*>(&type));
  lua_pushvalue(lua, -3);
  lua_rawset(lua, -3);
  lua_pop(lua, 2);
}

}  // namespace scripting
