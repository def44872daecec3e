/*
 * Gives a tagged value its behaviour: calls, lookups, comparison and text. Plain data such as
 * numbers, texts and vectors sits in the variant itself, while lists, maps and functions are held
 * by shared pointers, so a copied value still refers to the same list. Lookups in a map compare
 * keys with the equality defined here, which is why its rules for numbers also decide which entry
 * is found. A lookup that misses gives none.
 */
#include "engine/Value.h"

#include <charconv>

#include "engine/Console.h"
#include "engine/Types.h"

namespace engine {

// Each call makes a new body, and equality goes by the body's identity. Wrapping the same callable
// twice therefore gives two unequal functions; whoever wants to remove a handler later must keep a
// copy of the Function that was added.
Function Function::Of(std::function<Value(Arguments)> call) {
  struct Native : Body {
    std::function<Value(Arguments)> call;
    Value Call(Arguments arguments) override { return call(arguments); }
  };
  auto body = std::make_shared<Native>();
  body->call = std::move(call);
  return Function(std::move(body));
}

Value Function::Call(Arguments arguments) const {
  if (!body_) throw ConversionError("call of a function that was never set");
  if (!body_->Alive()) {
    console::Warning("call of a function whose script state is closed");
    return {};
  }
  // The callee may drop the last Function that holds this body, for instance by removing itself as
  // a handler. The local copy keeps the body alive until the call returns.
  auto keep = body_;
  return keep->Call(arguments);
}

Value Value::ListOf(std::vector<Value> items) {
  return Value(std::static_pointer_cast<List>(std::make_shared<ValueList>(std::move(items))));
}

// The kind stays Object or Record when the thing itself is gone, so this can be true where
// Is(Kind::None) is false.
bool Value::IsNone() const {
  if (auto* object = If<Ref<Object>>()) return !*object;
  if (auto* record = If<Record>()) return !record->Get();
  return Is(Kind::None);
}

const char* Value::KindName() const {
  // Indexed by the variant's position. Kind, the alternatives of data_ and these names must keep
  // one common order.
  static const char* const names[] = {"none",    "bool",    "number",     "integer", "text",   "vector2",
                                      "vector3", "vector4", "quaternion", "colour",  "object", "record",
                                      "list",    "map",     "function",   "results"};
  return names[data_.index()];
}

void List::Assign(const Value& key, const Value& value) { Set(key.To<int>(), value); }
// A key that is no number finds nothing here, while Assign tries to convert it and passes on the
// ConversionError.
Value List::Find(const Value& key) const { return key.IsNumber() ? Get(key.To<int>()) : Value(); }

bool Value::HasNames() const {
  auto* list = If<std::shared_ptr<List>>();
  return Is(Kind::Map) || (list && (*list)->HasNames());
}
// A map comes back as itself, not as a copy, so changes to the result change the value's own map.
std::shared_ptr<Map> Value::ToMap() const {
  if (auto* map = If<std::shared_ptr<Map>>()) return *map;
  auto* list = If<std::shared_ptr<List>>();
  return list ? (*list)->ToMap() : nullptr;
}

Value Value::operator[](std::string_view key) const {
  if (auto* list = If<std::shared_ptr<List>>()) return (*list)->Find(Value(key));
  auto* map = If<std::shared_ptr<Map>>();
  const Value* found = map ? (*map)->Find(key) : nullptr;
  return found ? *found : Value();
}

Value Value::operator[](int index) const {
  if (auto* list = If<std::shared_ptr<List>>()) return (*list)->Get(index);
  // The index becomes a double, yet it also finds a key stored as a 64-bit integer, because
  // equality compares numbers across kinds.
  if (auto* map = If<std::shared_ptr<Map>>())
    if (const Value* found = (*map)->Find(Value(index))) return *found;
  return {};
}

int Value::Count() const {
  if (auto* list = If<std::shared_ptr<List>>()) return (*list)->Count();
  if (auto* map = If<std::shared_ptr<Map>>()) return static_cast<int>((*map)->entries.size());
  return 0;
}

bool Value::operator==(const Value& other) const {
  // Must come first: a reference to a destroyed object then equals a plain none, although their
  // kinds differ.
  if (IsNone() || other.IsNone()) return IsNone() && other.IsNone();
  // Integer 2 equals number 2.0. Two integers do not come here but are compared with all their
  // digits below.
  if (IsNumber() && other.IsNumber() && GetKind() != other.GetKind()) return To<double>() == other.To<double>();
  auto *list = If<std::shared_ptr<List>>(), *otherList = other.If<std::shared_ptr<List>>();
  if (list && otherList) return (*list)->Identity() == (*otherList)->Identity();
  return data_ == other.data_;
}

// The shortest text that reads back as the same number.
template <class T>
static std::string ShortText(T number) {
  char buffer[64];
  T size = std::abs(number);
  // Fixed form outside this range could need hundreds of digits and overflow the buffer. 0.00005
  // becomes 5e-05. Infinity and NaN fail both tests and take the scientific branch.
  bool isPlain = size == 0 || (size >= T(1e-4) && size < T(1e16));
  auto form = isPlain ? std::chars_format::fixed : std::chars_format::scientific;
  return {buffer, std::to_chars(buffer, std::end(buffer), number, form).ptr};
}

static std::string TextOf(double number) {
  std::string text = ShortText(number);
  // A float stored as double gets digits from rounding. Writing it as float gives 0.1, not 0.10000000149011612.
  float single = static_cast<float>(number);
  // One third as a double is also long, but differs from its float, so it keeps its digits.
  return text.size() > 16 && single == number ? ShortText(single) : text;
}

std::string Value::ToText() const {
  auto numbers = [&](std::initializer_list<float> values) {
    std::string text = "(";
    for (float value : values) text += (text.size() > 1 ? ", " : "") + ShortText(value);
    return text + ")";
  };
  switch (GetKind()) {
    case Kind::None: return "";
    case Kind::Bool: return *If<bool>() ? "True" : "False";
    case Kind::Number: return TextOf(*If<double>());
    case Kind::Integer: return std::to_string(*If<int64_t>());
    case Kind::Text: return *If<std::string>();
    case Kind::Vector2: return numbers({If<Vector2>()->x, If<Vector2>()->y});
    case Kind::Vector3: return numbers({If<Vector3>()->x, If<Vector3>()->y, If<Vector3>()->z});
    case Kind::Vector4: return numbers({If<Vector4>()->x, If<Vector4>()->y, If<Vector4>()->z, If<Vector4>()->w});
    case Kind::Quaternion:
      return numbers({If<Quaternion>()->x, If<Quaternion>()->y, If<Quaternion>()->z, If<Quaternion>()->w});
    case Kind::Color: return numbers({If<Color>()->r, If<Color>()->g, If<Color>()->b, If<Color>()->a});
    case Kind::Object: {
      Object* object = *If<Ref<Object>>();
      return object ? object->Name() + " (" + object->Type().Name() + ")" : "";
    }
    case Kind::Record: return If<Record>()->type ? If<Record>()->type->Name() : "record";
    // Lists, maps, functions and results show only their kind, so a list that contains itself
    // cannot cause endless recursion.
    default: return KindName();
  }
}

// Searches from the front. The pointer leads into entries and must not be kept across a Set, which
// may move them.
const Value* Map::Find(const Value& key) const {
  for (auto& [k, v] : entries)
    if (k == key) return &v;
  return nullptr;
}

const Value* Map::Find(std::string_view key) const {
  for (auto& [k, v] : entries)
    if (auto* text = k.If<std::string>(); text && *text == key) return &v;
  return nullptr;
}

// An existing key keeps its place and its stored form; only the value is replaced.
void Map::Set(Value key, Value value) {
  if (const Value* found = Find(key))
    *const_cast<Value*>(found) = std::move(value);
  else
    entries.emplace_back(std::move(key), std::move(value));
}

}  // namespace engine
