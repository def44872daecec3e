/*
 * Converts between JSON text and the engine's values, and gives scripts functions to read and
 * extend them. Parsing first builds the library's ordered tree, which FromJson turns into lists
 * and JsonObject nodes; writing goes the other way through ToJson. A JsonObject shares its member
 * map with its holders, so a member added through one Value shows in the others. The getters look
 * a member up by key and leave most of the conversion to Value.
 */
#include "core/JsonHelper.h"

#include <nlohmann/json.hpp>

#include "core/StringUtils.h"
#include "engine/Types.h"

using namespace engine;
using Json = nlohmann::ordered_json;

namespace {

// Limits nesting: a table that contains itself would never end, and each level needs room on the stack.
constexpr int kDeepest = 500;
// The outermost value has depth 0 and depth 500 still passes; 501 throws. Both directions call
// this before they go a level deeper.
void CheckDepth(int depth) {
  if (depth > kDeepest) throw std::invalid_argument("JSON nested too deeply, or a table that holds itself");
}

// Scripts change the object itself, as with arrays, and see its members in their order, also those without a value.
struct JsonObject : List {
  // ToMap hands out this same pointer, so a change made through the map is a change to the object.
  std::shared_ptr<Map> members = std::make_shared<Map>();

  int Count() const override { return static_cast<int>(members->entries.size()); }
  // A missing member and one that holds null both come back as none. To tell them apart, ask the
  // map, whose Find returns a null pointer only for the missing one.
  Value Find(const Value& key) const override {
    const Value* found = members->Find(key);
    return found ? *found : Value();
  }
  // None takes the member away.
  void Assign(const Value& key, const Value& value) override {
    if (value.IsNone())
      std::erase_if(members->entries, [&](const auto& entry) { return entry.first == key; });
    else
      members->Set(key, value);
  }
  // The index is a key here and not a position: Insert(3, x) moves nothing along, it sets the
  // member whose key is the number 3.
  Value Get(int index) const override { return Find(index); }
  void Set(int index, const Value& value) override { Assign(index, value); }
  void Insert(int index, const Value& value) override { Assign(index, value); }
  void Remove(int index) override { Assign(index, {}); }
  bool HasNames() const override { return true; }
  std::shared_ptr<Map> ToMap() const override { return members; }
};

Value FromJson(const Json& json, int depth = 0) {
  CheckDepth(depth);
  switch (json.type()) {
    case Json::value_t::boolean: return json.get<bool>();
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned: {
      constexpr int64_t kExact = int64_t{1} << 53;
      // This test must come before get<int64_t>, which would wrap a large unsigned number:
      // 18446744073709551615 would turn into -1.
      if (json.get<double>() >= 0x1p63) return json.get<double>();  // more than 64 bits with a sign can hold
      int64_t number = json.get<int64_t>();
      // Below 2^53 in size a double holds each whole number exactly, so the common case is a plain
      // double. 9007199254740991 becomes a double, while 9007199254740992 stays an int64_t.
      return number > -kExact && number < kExact ? Value(static_cast<double>(number)) : Value(number);
    }
    case Json::value_t::number_float: return json.get<double>();
    case Json::value_t::string: return json.get<std::string>();
    case Json::value_t::array: {
      std::vector<Value> items;
      for (const Json& item : json) items.push_back(FromJson(item, depth + 1));
      return Value::ListOf(std::move(items));
    }
    case Json::value_t::object: {
      auto object = std::make_shared<JsonObject>();
      // Entries are appended directly, in the order of the text. Assign would drop the members
      // that are null, and no search for duplicates is needed because the parsed object has unique
      // keys.
      for (auto& [key, item] : json.items()) object->members->entries.emplace_back(key, FromJson(item, depth + 1));
      // Stored as a pointer to List, the type that IsArray and Add ask for; IsArray finds the
      // JsonObject again by dynamic_cast.
      return Value(std::static_pointer_cast<List>(object));
    }
    default: return {};
  }
}

// A script's table may be either; an empty one counts as an array.
bool IsArray(const Value& value) {
  auto* list = value.If<std::shared_ptr<List>>();
  // A JsonObject is no array even when it is empty, so a parsed {} is written as {} and not as [].
  if (!list || dynamic_cast<const JsonObject*>(list->get())) return false;
  auto members = (*list)->ToMap();
  // The first entry decides for a table: with the key 1 in front and a Count above 0 it is an
  // array, with the key "name" in front an object.
  return !members || members->entries.empty() || (value.Count() > 0 && members->entries.front().first.IsNumber());
}

Json ToJson(const Value& value, int depth = 0) {
  CheckDepth(depth);
  if (value.IsNone()) return nullptr;
  if (auto* flag = value.If<bool>()) return *flag;
  if (auto* integer = value.If<int64_t>()) return *integer;
  if (auto* number = value.If<double>()) {
    // Takes back the doubles that FromJson made of whole numbers, so 5 is written as 5 and not as
    // 5.0. The bound lies just under 2^53, where the cast is still exact. NaN and infinity fail
    // the test and stay doubles, which the library writes as null.
    if (*number == std::floor(*number) && std::abs(*number) < 9e15) return static_cast<int64_t>(*number);
    return *number;
  }
  if (IsArray(value)) {
    Json json = Json::array();
    for (int i = 0; i < value.Count(); ++i) json.push_back(ToJson(value[i], depth + 1));
    return json;
  }
  if (auto map = value.ToMap()) {
    Json json = Json::object();
    // JSON keys are text, so the key 1 becomes "1". If two keys have the same text, the later
    // value replaces the earlier one.
    for (auto& [key, item] : map->entries) json[key.ToText()] = ToJson(item, depth + 1);
    return json;
  }
  return value.ToText();
}

Value Add(const Value& json, const std::string& key, Value val) {
  auto members = json.ToMap();
  if (!members) throw ConversionError("members can be added to a JSON object only");
  // Find points to the entry itself, so a member that holds null also counts as present.
  if (members->Find(std::string_view(key))) throw std::invalid_argument("the JSON object has a member " + key);
  if (auto* object = json.If<std::shared_ptr<List>>())
    (*object)->Assign(key, val);
  else
    members->Set(key, std::move(val));
  // The same object comes back, not a copy, so calls can be chained.
  return json;
}

}  // namespace

Value JsonHelper::Parse(std::string_view text) {
  try {
    // Nesting that is too deep throws from FromJson and passes the handler below, but callers see
    // std::invalid_argument in both cases.
    return FromJson(Json::parse(text));
  } catch (const Json::parse_error& error) {
    // The parser's own message quotes the text, and errors are logged: an answer may hold a password or a token.
    throw std::invalid_argument("this is no JSON, from byte " + std::to_string(error.byte) + " on");
  }
}
std::string JsonHelper::Write(const Value& value, int indent) {
  // Bytes that are not valid UTF-8 are replaced; with the library's default handler dump would
  // throw on them.
  return ToJson(value).dump(indent, ' ', false, Json::error_handler_t::replace);
}

Value JsonHelper::StringToJson(const std::string& strJson) {
  Value json = Parse(strJson);
  if (!json.ToMap()) throw std::invalid_argument("a JSON object is wanted");
  return json;
}
// Walks the members in order and returns the first match: with "Id" before "ID", asking for "id"
// gives the value of "Id". Without a match the result is none.
Value JsonHelper::Member(const Value& json, std::string_view name) {
  std::string wanted = StringUtils::ToLower(std::string(name));
  if (auto members = json.ToMap())
    for (auto& [key, value] : members->entries)
      if (StringUtils::ToLower(key.ToText()) == wanted) return value;
  return {};
}
Value JsonHelper::GetData(const Value& values, const std::string& key) { return values[key]; }

std::string JsonHelper::GetString(const Value& values, const std::string& key) {
  Value member = values[key];
  return member.Is(Value::Kind::List) || member.Is(Value::Kind::Map) ? Write(member, 2) : member.ToText();
}
// True counts as 1.
static Value NumberOf(const Value& member) {
  auto* flag = member.If<bool>();
  return flag ? Value(int{*flag}) : member;
}
int JsonHelper::GetInt(const Value& values, const std::string& key) { return NumberOf(values[key]).To<int>(); }
int64_t JsonHelper::GetLong(const Value& values, const std::string& key) { return NumberOf(values[key]).To<int64_t>(); }

Value JsonHelper::ToList(const Value& values) {
  static const Value empty = Value::ListOf({});
  if (!values.Is(Value::Kind::List) && !values.Is(Value::Kind::Map)) return empty;
  std::vector<Value> items;
  // Arrays are read by index, objects by entry without their keys: {"a":1,"b":2} gives [1,2].
  if (IsArray(values))
    for (int i = 0; i < values.Count(); ++i) items.push_back(values[i]);
  else
    for (auto& [key, item] : values.ToMap()->entries) items.push_back(item);
  return Value::ListOf(std::move(items));
}

Value JsonHelper::AddString(const Value& json, const std::string& key, const std::string& val) {
  return Add(json, key, val);
}
Value JsonHelper::AddInt(const Value& json, const std::string& key, int val) { return Add(json, key, val); }
Value JsonHelper::AddNumber(const Value& json, const std::string& key, double val) { return Add(json, key, val); }

static void DescribeJsonHelper() {
  Describe<JsonHelper>("JsonHelper")
      .Static("StringToJson", &JsonHelper::StringToJson)
      .Static("GetData", &JsonHelper::GetData)
      .Static("GetString", &JsonHelper::GetString)
      .Static("GetInt", &JsonHelper::GetInt)
      .Static("GetLong", &JsonHelper::GetLong)
      .Static("ToList", &JsonHelper::ToList)
      .Static("AddString", &JsonHelper::AddString)
      .Static("AddInt", &JsonHelper::AddInt)
      .Static("AddNumber", &JsonHelper::AddNumber);
}
static const engine::Description kJsonHelperTypes(&DescribeJsonHelper);
