// Converts values between the program and Lua.
#include <algorithm>

#include "scripting/ScriptCore.h"
#include "scripting/ScriptState.h"

namespace scripting {

using namespace engine;

namespace {

// A reference to a value in Lua's registry, released when nobody holds it any more.
struct Anchor {
  // Weak, so a value the program keeps does not keep the Lua state open. Once the state is closed
  // the lock fails, and the users of the anchor give an empty result.
  std::weak_ptr<ScriptCore> core;
  int reference;
  // Stays unique as long as the registry reference keeps the Lua value from being collected and
  // its address from being reused.
  const void* identity;

  Anchor(lua_State* lua, int index) : core(ScriptCore::Of(lua).weak_from_this()), identity(lua_topointer(lua, index)) {
    lua_pushvalue(lua, index);
    // luaL_ref pops the copy pushed above, so the caller's stack is as it was.
    reference = luaL_ref(lua, LUA_REGISTRYINDEX);
  }
  Anchor(const Anchor&) = delete;
  ~Anchor() {
    // Only queues the reference. The last holder may let go in the middle of other work, and this
    // way neither the Lua stack nor the registry is touched here.
    if (auto alive = core.lock()) alive->dropped.push_back(reference);
  }
  // Pushes the value on the stack of its own state; false when that is closed.
  bool Push(lua_State* lua) const {
    auto alive = core.lock();
    // A reference is a mere number in one state's registry. In another state the same number would
    // name an unrelated value.
    if (!alive || &ScriptCore::Of(lua) != alive.get()) return false;
    lua_rawgeti(lua, LUA_REGISTRYINDEX, reference);
    return true;
  }
};

struct ScriptFunction : Function::Body {
  Anchor anchor;
  ScriptFunction(lua_State* lua, int index) : anchor(lua, index) {}
  bool Alive() const override { return !anchor.core.expired(); }
  const void* Identity() const override { return anchor.identity; }
  Value Call(Arguments arguments) override {
    auto core = anchor.core.lock();
    if (!core) return {};
    // All coroutines of a state share one registry, so the function can be called on the current
    // one and not just on the one it was read from.
    lua_State* lua = core->current;
    // Room for the function, its arguments and some working space: three arguments ask for 11
    // slots.
    if (!lua_checkstack(lua, static_cast<int>(arguments.size()) + 8)) throw ScriptError("script stack overflow");
    lua_rawgeti(lua, LUA_REGISTRYINDEX, anchor.reference);
    for (const Value& argument : arguments) Push(lua, argument);
    return CallTop(*core, lua, static_cast<int>(arguments.size()));
  }
};

// A live view of a script's table. Index 0 is the table's element 1.
struct ScriptTable : List {
  Anchor anchor;
  ScriptTable(lua_State* lua, int index) : anchor(lua, index) {}

  // Runs `call` with the table on top of the stack, at -1, and then restores the old top, so
  // `call` may leave values behind. It must return something, which is why the writers return 0.
  // After the state is closed the result is the empty one of its type: a count of 0, or no value.
  template <class F>
  auto With(F call) const -> decltype(call(static_cast<lua_State*>(nullptr))) {
    auto core = anchor.core.lock();
    if (!core) return {};
    lua_State* lua = core->current;
    int top = lua_gettop(lua);
    lua_checkstack(lua, 8);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, anchor.reference);
    auto result = call(lua);
    lua_settop(lua, top);
    return result;
  }
  int Count() const override {
    // The raw length, without metamethods. In a table with nil gaps Lua may report the end before
    // any of the gaps.
    return With([](lua_State* lua) { return static_cast<int>(lua_objlen(lua, -1)); });
  }
  Value Get(int index) const override {
    return With([=](lua_State* lua) {
      lua_rawgeti(lua, -1, index + 1);
      return Read(lua, -1);
    });
  }
  Value Find(const Value& key) const override {
    return With([&](lua_State* lua) {
      if (key.IsNone()) return Value();
      PushEntry(lua, key);
      return Read(lua, -1);
    });
  }
  void Set(int index, const Value& value) override {
    With([&](lua_State* lua) {
      Push(lua, value);
      // Storing none writes nil, which removes the element; Remove relies on this to shorten the
      // list.
      lua_rawseti(lua, -2, index + 1);
      return 0;
    });
  }
  void Assign(const Value& key, const Value& value) override {
    With([&](lua_State* lua) {
      Push(lua, key);
      Push(lua, value);
      // Lua raises an error for a nil key, so such an assignment is ignored. With clears both
      // pushed values in either case.
      if (!lua_isnil(lua, -2)) lua_rawset(lua, -3);
      return 0;
    });
  }
  void Insert(int index, const Value& value) override {
    // Goes from the back, so that each element is copied before its place is overwritten.
    // Inserting x at 1 in [a, b, c] moves c to 3 and b to 2, then writes x to 1. At or beyond the
    // end nothing moves.
    for (int i = Count(); i > index; --i) Set(i, Get(i - 1));
    Set(index, value);
  }
  void Remove(int index) override {
    int count = Count();
    // Moves the later elements down and clears the last place: removing 0 from [a, b, c] writes b,
    // c and nil. An index at or past the count changes nothing.
    for (int i = index; i < count; ++i) Set(i, i + 1 < count ? Get(i + 1) : Value());
  }
  const void* Identity() const override { return anchor.identity; }
  bool HasNames() const override { return true; }
  // Sorted, numbers first, because the order of a table's keys changes from run to run.
  std::shared_ptr<Map> ToMap() const override {
    auto map = std::make_shared<Map>();
    With([&](lua_State* lua) {
      lua_pushnil(lua);
      while (lua_next(lua, -2)) {
        // Keys of other types are left out, because the sort below can compare only numbers and
        // texts. Read takes each key by its own type, so a numeric key is not turned into text in
        // place, which would confuse lua_next.
        if (lua_type(lua, -2) == LUA_TNUMBER || lua_type(lua, -2) == LUA_TSTRING)
          map->entries.emplace_back(Read(lua, -2), Read(lua, -1));
        // Drops the value but leaves the key, from which lua_next finds the following entry.
        lua_pop(lua, 1);
      }
      return 0;
    });
    std::sort(map->entries.begin(), map->entries.end(), [](const auto& a, const auto& b) {
      // The keys "b", 10, "a" and 2 come out as 2, 10, "a", "b".
      if (a.first.IsNumber() != b.first.IsNumber()) return a.first.IsNumber();
      if (a.first.IsNumber()) return *a.first.template If<double>() < *b.first.template If<double>();
      return *a.first.template If<std::string>() < *b.first.template If<std::string>();
    });
    return map;
  }
};

// Compares class and ownership too, because an object and its first member have the same address. `held` may have lain
// in an object that is gone, and whose place another one has taken.
bool IsSame(const Value& held, const Value& value) {
  const Record *left = held.If<Record>(), *right = value.If<Record>();
  // Two values that are both no records count as the same, since the caller has already matched
  // their address. A record never matches something that is not one.
  if (!left || !right) return !left && !right;
  // Neither owner coming before the other means that both share one owner.
  return left->Get() && left->type == right->type && !left->data.owner_before(right->data) &&
         !right->data.owner_before(left->data);
}

// Pushes userdata for a value. The same object or record always gives the same userdata, so that == works and tables
// can use it as a key.
void PushHeld(lua_State* lua, const Value& value, const char* metatable, const void* identity) {
  // Without an identity each push makes new userdata; functions, lists and vectors come this way.
  if (identity) {
    lua_getfield(lua, LUA_REGISTRYINDEX, "rondel.instances");
    lua_pushlightuserdata(lua, const_cast<void*>(identity));
    lua_rawget(lua, -2);
    if (auto* held = static_cast<Value*>(lua_touserdata(lua, -1))) {
      if (IsSame(*held, value)) {
        lua_remove(lua, -2);
        return;
      }
    }
    // Removes only the failed or outdated lookup. The instance table stays below the new userdata
    // for the store at the end, which replaces an outdated entry.
    lua_pop(lua, 1);
  }
  new (lua_newuserdata(lua, sizeof(Value))) Value(value);
  luaL_getmetatable(lua, metatable);
  lua_setmetatable(lua, -2);
  if (!identity) return;
  lua_pushlightuserdata(lua, const_cast<void*>(identity));
  lua_pushvalue(lua, -2);
  // The stack holds table, userdata, key and a copy of the userdata, so the table is at -4. The
  // store takes the last two, and removing the table leaves the userdata alone on top.
  lua_rawset(lua, -4);
  lua_remove(lua, -2);
}

constexpr int64_t kWholeLimit = int64_t{1} << 53;  // beyond 2^53 a double cannot hold every integer

// 9007199254740992 (2^53) still goes as a number, 9007199254740993 as text. The longest text has
// 20 characters with its sign, so the buffer is large enough.
void PushInteger(lua_State* lua, int64_t value) {
  if (value >= -kWholeLimit && value <= kWholeLimit) return lua_pushnumber(lua, static_cast<double>(value));
  char text[32];
  int length = snprintf(text, sizeof text, "%lld", static_cast<long long>(value));
  lua_pushlstring(lua, text, length);
}

int CallHeld(lua_State* lua) {
  return Protect(lua, [&] {
    // The first upvalue is the userdata that PushFunction bound to this closure; it holds the
    // program's function.
    auto* held = static_cast<Value*>(lua_touserdata(lua, lua_upvalueindex(1)));
    std::vector<Value> arguments;
    for (int i = 1, count = lua_gettop(lua); i <= count; ++i) arguments.push_back(Read(lua, i));
    Value result = held->If<Function>()->Call(arguments);
    Push(lua, result);
    return 1;
  });
}

void PushFunction(lua_State* lua, const Value& value) {
  const Function& function = *value.If<Function>();
  // A script's own function returns to its state as itself, so comparing it in the script still
  // works. In another state Push fails, and it is wrapped like a function of the program.
  if (auto* script = dynamic_cast<ScriptFunction*>(function.Shared().get()); script && script->anchor.Push(lua)) return;
  PushHeld(lua, value, "rondel.held", nullptr);
  lua_pushcclosure(lua, &CallHeld, 1);
}

// The entry under one of the program's keys in a value's metatable.
void* Marked(lua_State* lua, int index, char& key) {
  // Nothing has been pushed when there is no metatable, so nothing may be popped either.
  if (!lua_getmetatable(lua, index)) return nullptr;
  // The address of `key` serves as the table key, so it cannot clash with a name that a script or
  // a native module uses.
  lua_pushlightuserdata(lua, &key);
  lua_rawget(lua, -2);
  void* found = lua_touserdata(lua, -1);
  lua_pop(lua, 2);
  return found;
}

}  // namespace

// Userdata of other origin, such as that of native modules, lacks the mark and gives null, so its
// memory is not taken for a Value.
Value* HeldIn(lua_State* lua, int index) {
  return lua_type(lua, index) == LUA_TUSERDATA && Marked(lua, index, heldKey)
             ? static_cast<Value*>(lua_touserdata(lua, index))
             : nullptr;
}
const TypeInfo* ClassAt(lua_State* lua, int index) {
  return lua_type(lua, index) == LUA_TTABLE ? static_cast<const TypeInfo*>(Marked(lua, index, typeKey)) : nullptr;
}

void Push(lua_State* lua, const Value& value) {
  // Maps push their entries recursively, so each level reserves its own slots.
  if (!lua_checkstack(lua, 8)) throw ScriptError("script stack overflow");
  if (value.IsNone()) return lua_pushnil(lua);
  switch (value.GetKind()) {
    case Value::Kind::None: return lua_pushnil(lua);
    case Value::Kind::Bool: return lua_pushboolean(lua, *value.If<bool>());
    case Value::Kind::Number: return lua_pushnumber(lua, *value.If<double>());
    case Value::Kind::Integer: return PushInteger(lua, *value.If<int64_t>());
    case Value::Kind::Text:
      return lua_pushlstring(lua, value.If<std::string>()->data(), value.If<std::string>()->size());
    case Value::Kind::Object: return PushHeld(lua, value, "rondel.object", value.If<Ref<Object>>()->Identity());
    case Value::Kind::Record: {
      auto* record = value.If<Record>();
      // A class goes over as its class table and not as userdata; Read turns it back by way of
      // ClassAt.
      if (record->type == &TypeOf<TypeInfo>()) return PushClass(lua, *static_cast<TypeInfo*>(record->Get()));
      return PushHeld(lua, value, "rondel.object", record->Get());
    }
    case Value::Kind::List: {
      // A view of this state's table becomes that very table again. One from another state, or a
      // list of the program, is wrapped in userdata.
      auto* table = dynamic_cast<ScriptTable*>(value.If<std::shared_ptr<List>>()->get());
      if (table && table->anchor.Push(lua)) return;
      return PushHeld(lua, value, value.HasNames() ? "rondel.map" : "rondel.list", nullptr);
    }
    case Value::Kind::Map:
      // A map is copied into a new table, so later changes on one side do not show on the other,
      // unlike with lists.
      lua_newtable(lua);
      for (auto& [key, item] : (*value.If<std::shared_ptr<Map>>())->entries) {
        Push(lua, key);
        Push(lua, item);
        lua_rawset(lua, -3);
      }
      return;
    case Value::Kind::Function: return PushFunction(lua, value);
    case Value::Kind::Tuple: {  // only the first value; results of a call are spread where they are returned
      auto& results = **value.If<Value::Tuple>();
      return Push(lua, results.empty() ? Value() : results[0]);
    }
    default: return PushHeld(lua, value, "rondel.vector", nullptr);
  }
}

Value Read(lua_State* lua, int index) {
  // Pushes would shift what a negative index means, so it is made absolute: with five values -1
  // becomes 5. Pseudo-indices, such as those of upvalues, are left as they are.
  if (index < 0 && index > LUA_REGISTRYINDEX) index = lua_gettop(lua) + index + 1;
  switch (lua_type(lua, index)) {
    case LUA_TBOOLEAN: return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER: return static_cast<double>(lua_tonumber(lua, index));
    case LUA_TSTRING: {
      size_t length = 0;
      // Taken with its length, because a Lua string may contain zero bytes.
      const char* text = lua_tolstring(lua, index, &length);
      return std::string(text, length);
    }
    case LUA_TFUNCTION: {
      // A closure made by PushFunction is unwrapped to the function it holds, so passing it back
      // and forth does not add layers.
      if (lua_tocfunction(lua, index) == &CallHeld) {
        lua_getupvalue(lua, index, 1);
        Value held = *static_cast<Value*>(lua_touserdata(lua, -1));
        lua_pop(lua, 1);
        return held;
      }
      return Function(std::make_shared<ScriptFunction>(lua, index));
    }
    case LUA_TTABLE:
      // Classes are tables too, so they must be recognised before the general case.
      if (const TypeInfo* type = ClassAt(lua, index)) return ValueTraits<const TypeInfo*>::To(type);
      return Value(std::static_pointer_cast<List>(std::make_shared<ScriptTable>(lua, index)));
    case LUA_TUSERDATA: {
      Value* held = HeldIn(lua, index);
      return held ? *held : Value();
    }
    default: return {};
  }
}

}  // namespace scripting
