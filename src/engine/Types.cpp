/*
 * Keeps a run-time registry of classes and uses it to read, write and call their members by name.
 * Description objects collect describing functions, MakeAll runs them, and they fill TypeInfo
 * entries through RegisterType and NameType; until then a name is not found. Access by name goes
 * from a Value through SelfOf to a raw pointer and its type, then along the bases to a field or
 * operation and the function stored there. The last functions turn loosely typed values into
 * numbers.
 */
#include "engine/Types.h"

#include <cstdlib>
#include <typeindex>
#include <unordered_map>

#include "engine/Overloads.h"
#include "engine/SceneObject.h"

namespace engine {

namespace {
struct Registry {
  std::unordered_map<std::type_index, TypeInfo*> byClass;
  // The keys are views into TypeInfo::name, so a type's key must be erased before its name
  // changes.
  std::unordered_map<std::string_view, TypeInfo*> byName;
  std::vector<const TypeInfo*> named;
};
Registry& Types() {
  // Made at first use and never destroyed, so types can be registered while other files' static
  // variables are still being set up.
  static auto* registry = new Registry;
  return *registry;
}
}  // namespace

namespace detail {

TypeInfo& RegisterType(const std::type_info& cppType, size_t size, Object* (*create)(), CallbackMask callbacks) {
  TypeInfo*& type = Types().byClass[cppType];
  if (!type) type = new TypeInfo;
  type->cppType = &cppType;
  type->size = size;
  type->create = create;
  type->callbacks = callbacks;
  return *type;
}

void NameType(TypeInfo& type, std::string_view name, std::string_view base) {
  // If the type was described before, the new description replaces the old one.
  if (!type.name.empty()) Types().byName.erase(type.name);
  type.fields.clear();
  type.operations.clear();
  type.constructors.clear();
  type.events.clear();
  type.constants.clear();
  // Must be read before the name is assigned; it keeps a type that is described again from being
  // listed twice.
  bool first = type.name.empty();
  type.name = name;
  type.baseName = base;
  Types().byName[type.name] = &type;
  if (first) Types().named.push_back(&type);
}

// An existing entry keeps its contents. A new one belongs to no C++ class, so it is missing from
// byClass.
TypeInfo& NamedType(std::string_view name) {
  if (auto found = Types().byName.find(name); found != Types().byName.end()) return *found->second;
  auto* type = new TypeInfo;
  NameType(*type, name, {});
  return *type;
}

}  // namespace detail

static std::vector<void (*)()>& Descriptions(bool more) {
  static std::vector<void (*)()> all[2];
  return all[more];
}
Description::Description(void (*describe)(), bool more) { Descriptions(more).push_back(describe); }
void Description::MakeAll() {
  for (bool more : {false, true})
    for (auto describe : Descriptions(more)) describe();
}

const TypeInfo* FindType(std::string_view name) {
  auto found = Types().byName.find(name);
  return found == Types().byName.end() ? nullptr : found->second;
}
std::vector<const TypeInfo*> AllTypes() { return Types().named; }

const TypeInfo& TypeOfObject(const Object& object) {
  // Looks up the object's actual class. If that was never registered, the result is plain Object,
  // not the nearest registered base.
  auto found = Types().byClass.find(typeid(object));
  return found == Types().byClass.end() ? TypeOf<Object>() : *found->second;
}

const TypeInfo& TypeOfClass(const std::type_info& cppType, const TypeInfo& known) {
  auto found = Types().byClass.find(cppType);
  return found != Types().byClass.end() && found->second->IsA(known) ? *found->second : known;
}

const TypeInfo* TypeInfo::Base() const {
  // Looked up when first needed, so a class may be described before its base. Only a hit is
  // remembered.
  if (!base_ && !baseName.empty()) base_ = FindType(baseName);
  return base_;
}

bool TypeInfo::IsA(const TypeInfo& other) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    if (type == &other) return true;
  return false;
}
bool IsKindOf(const TypeInfo& type, const TypeInfo& base) { return type.IsA(base); }

template <class T>
static const T* FindNamed(const std::vector<T>& list, std::string_view name) {
  for (const T& item : list)
    if (item.name == name) return &item;
  return nullptr;
}

const FieldInfo* TypeInfo::FindField(std::string_view wanted) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    if (auto* field = FindNamed(type->fields, wanted)) return field;
  return nullptr;
}
const EventInfo* TypeInfo::FindEvent(std::string_view wanted) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    if (auto* event = FindNamed(type->events, wanted)) return event;
  return nullptr;
}
const Value* TypeInfo::FindConstant(std::string_view wanted) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    for (auto& [constant, value] : type->constants)
      if (constant == wanted) return &value;
  return nullptr;
}
bool TypeInfo::HasOperation(std::string_view wanted) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    if (FindNamed(type->operations, wanted)) return true;
  return false;
}

int RankOf(const OperationInfo& operation, Arguments arguments) {
  int fit = operation.fit(arguments);
  if (fit == 0) return 0;
  int missing = operation.takesRest ? 0 : operation.parameters - static_cast<int>(arguments.size());
  // With two arguments and a fit of 5, an operation with two parameters ranks 100005 and one with
  // three ranks 99005. `missing` cannot be negative, because fit has already refused surplus
  // arguments.
  return 100000 - missing * 1000 + fit;
}

const OperationInfo* TypeInfo::FindOperation(std::string_view wanted, Arguments arguments) const {
  for (const TypeInfo* type = this; type; type = type->Base()) {
    // The nearest class that knows the name decides alone: its overloads hide those of its bases,
    // and if none of them fits, the search ends with an exception.
    if (!FindNamed(type->operations, wanted)) continue;
    auto isMeant = [wanted](const OperationInfo& operation) { return operation.name == wanted; };
    if (auto* best = BestOverload(type->operations, arguments, isMeant)) return best;
    std::string given;
    for (const Value& argument : arguments) given += (given.empty() ? "" : ", ") + std::string(argument.KindName());
    throw ConversionError(name + "." + std::string(wanted) + " cannot be called with (" + given + ")");
  }
  return nullptr;
}

const std::vector<const FieldInfo*>& TypeInfo::CopiedFields() const {
  // The extra one keeps the count from being 0, which marks a list not yet built. Two own fields
  // and three in the base give 6; describing another field makes it 7, and the list is rebuilt.
  size_t count = fields.size() + 1;
  for (const TypeInfo* type = Base(); type; type = type->Base()) count += type->fields.size();
  if (copiedCount_ == count) return copied_;
  copied_ = Base() ? Base()->CopiedFields() : std::vector<const FieldInfo*>();
  // Static fields and properties have no place in the object to copy. `kind` is null for
  // properties, so it may only be followed after that test.
  for (const FieldInfo& field : fields)
    if (!field.IsStatic() && !field.IsProperty() && field.kind->copy) copied_.push_back(&field);
  copiedCount_ = count;
  return copied_;
}

// Both pointers must lead to objects of this type, since the offsets are added to them directly.
void TypeInfo::CopyFields(void* to, const void* from) const {
  for (const FieldInfo* field : CopiedFields()) {
    char* target = static_cast<char*>(to) + field->offset;
    const char* source = static_cast<const char*>(from) + field->offset;
    if (field->kind->plainSize)
      std::memcpy(target, source, field->kind->plainSize);
    else
      field->kind->copy(target, source);
  }
}

Value FieldInfo::Get(void* self, const Value& owner) const {
  if (!self && !IsStatic()) throw ConversionError("field " + name + " needs an object, not its class");
  if (IsProperty()) return AnswerOf(owner, getter(self));
  // A static value lies in no object, so it is read without an owner.
  return kind->get(address ? address : static_cast<char*>(self) + offset, address ? Value() : owner);
}

void FieldInfo::Set(void* self, const Value& value) const {
  if (!self && !IsStatic()) throw ConversionError("field " + name + " needs an object, not its class");
  // AddProperty marks a property without a setter as read-only, so this also prevents a call to an
  // empty setter.
  if (readOnly) throw ConversionError("field " + name + " can only be read");
  try {
    if (IsProperty())
      setter(self, value);
    else
      kind->set(address ? address : static_cast<char*>(self) + offset, value);
  } catch (const ConversionError& error) {
    throw ConversionError("field " + name + ": " + error.what());
  }
}

// Sets `type` only when it returns. Null references throw NullReference; values that are neither
// object nor record throw ConversionError.
void* SelfOf(const Value& value, const TypeInfo*& type) {
  if (auto* object = value.If<Ref<Object>>()) {
    if (!*object) throw NullReference();
    type = &(*object)->Type();
    return object->Get();
  }
  if (auto* record = value.If<Record>()) {
    if (!record->Get()) throw NullReference();
    type = record->type;
    return record->Get();
  }
  throw ConversionError(std::string("a ") + value.KindName() + " has no members");
}

Value AnswerOf(const Value& object, Value answer) {
  auto* owner = object.If<Ref<Object>>();
  if (!owner) return answer;
  if (auto* list = answer.If<std::shared_ptr<List>>()) (*list)->LieInside(*owner);
  auto* record = answer.If<Record>();
  // A record that already has an owner, or whose data is held by a shared pointer, stays as it is.
  // Only borrowed data is tied to the object.
  if (!record || record->owned || record->data.use_count() > 0) return answer;
  return Record{record->data, record->type, *owner, true};
}

Value CallOn(const TypeInfo& type, void* self, std::string_view operation, Arguments arguments) {
  const OperationInfo* found = type.FindOperation(operation, arguments);
  if (!found) throw ConversionError(type.Name() + " has no operation " + std::string(operation));
  if (!found->isStatic && !self) throw ConversionError(type.Name() + "." + std::string(operation) + " needs an object");
  return found->call(*found, self, arguments);
}

Value Call(const Value& self, std::string_view operation, Arguments arguments) {
  const TypeInfo* type = nullptr;
  void* object = SelfOf(self, type);
  return CallOn(*type, object, operation, arguments);
}

static const FieldInfo& FieldOf(const TypeInfo& type, std::string_view name) {
  if (const FieldInfo* field = type.FindField(name)) return *field;
  throw ConversionError(type.Name() + " has no field " + std::string(name));
}

Value GetField(const Value& self, std::string_view field) {
  const TypeInfo* type = nullptr;
  void* object = SelfOf(self, type);
  // Passing `self` along ties a record or list found in the field to whatever it lies in.
  return FieldOf(*type, field).Get(object, self);
}

void SetFields(const Record& record, const Value& map) {
  auto entries = map.ToMap();
  // The copied record shares its data, so the caller's record changes. If an entry throws, those
  // set before it stay set.
  for (auto& [name, value] : entries->entries) SetField(Value(record), name.ToText(), value);
}

void SetField(const Value& self, std::string_view field, const Value& value) {
  const TypeInfo* type = nullptr;
  void* object = SelfOf(self, type);
  FieldOf(*type, field).Set(object, value);
}

Object* FindPart(Object* object, bool (*matches)(Object* part)) {
  auto* owner = dynamic_cast<SceneObject*>(object);
  if (!owner) return nullptr;
  for (Component* component : owner->Components())
    if (matches(component)) return component;
  return nullptr;
}

void ThrowMismatch(const char* wanted, const Value& given) {
  throw ConversionError(std::string(wanted) + " expected, " + given.KindName() + " given");
}

std::optional<double> NumberIn(const Value& value) {
  if (auto* number = value.If<double>()) return *number;
  if (auto* integer = value.If<int64_t>()) return static_cast<double>(*integer);
  auto* text = value.If<std::string>();
  if (!text || text->empty()) return {};
  char* end = nullptr;
  // The whole text must be used up: "12.5" gives 12.5, but "12px" gives nothing.
  double number = std::strtod(text->c_str(), &end);
  if (end != text->c_str() + text->size()) return {};
  return number;
}

std::optional<int64_t> IntegerIn(const Value& value) {
  if (auto* integer = value.If<int64_t>()) return *integer;
  if (auto* text = value.If<std::string>(); text && !text->empty()) {
    // Reads decimal texts, which can hold integers that a double cannot. Without a minus they may use all 64 bits,
    // which are taken as they are.
    char* end = nullptr;
    // The conversions report overflow through errno but never reset it.
    errno = 0;
    int64_t number = (*text)[0] == '-' ? std::strtoll(text->c_str(), &end, 10)
                                       : static_cast<int64_t>(std::strtoull(text->c_str(), &end, 10));
    // Other texts go on as doubles: "12.7" stops at the point and ends as 12, while
    // "99999999999999999999" overflows and ends as the largest integer.
    if (errno == 0 && end == text->c_str() + text->size()) return number;
  }
  auto number = NumberIn(value);
  if (!number) return {};
  if (std::isnan(*number)) return 0;
  // This is 2^63, one more than the largest int64_t. Casting a double outside the range is
  // undefined, so both ends are clamped first.
  if (*number >= 9223372036854775808.0) return std::numeric_limits<int64_t>::max();
  if (*number <= -9223372036854775808.0) return std::numeric_limits<int64_t>::min();
  return static_cast<int64_t>(*number);
}

bool NumbersIn(const Value& value, std::span<float> numbers) {
  auto take = [&](const float* from, size_t count) {
    // A Vector4 read into three floats loses its w; a Vector2 leaves the third float unchanged. A
    // list longer than the span is refused instead.
    if (count > numbers.size()) count = numbers.size();
    std::copy_n(from, count, numbers.begin());
    return true;
  };
  if (auto* v = value.If<Vector2>()) return take(&v->x, 2);
  if (auto* v = value.If<Vector3>()) return take(&v->x, 3);
  if (auto* v = value.If<Vector4>()) return take(&v->x, 4);
  if (auto* v = value.If<Quaternion>()) return take(&v->x, 4);
  if (auto* v = value.If<Color>()) return take(&v->r, 4);
  if (!value.Is(Value::Kind::List)) return false;
  int count = value.Count();
  if (count == 0 || count > static_cast<int>(numbers.size())) return false;
  for (int i = 0; i < count; ++i) {
    auto number = NumberIn(value[i]);
    // Numbers before the failing item have already been written, so after false the span may be
    // partly changed.
    if (!number) return false;
    numbers[i] = static_cast<float>(*number);
  }
  return true;
}

}  // namespace engine
