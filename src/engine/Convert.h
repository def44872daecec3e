// How C++ types become values and back. One set of rules for content, scripts, interface events and clips.
#pragma once

#include <concepts>
#include <limits>
#include <map>
#include <optional>
#include <tuple>
#include <typeinfo>
#include <unordered_map>

#include "engine/Records.h"
#include "engine/Value.h"

namespace engine {

class TypeInfo;
template <class T>
TypeInfo& TypeOf();
bool IsKindOf(const TypeInfo& type, const TypeInfo& base);
const TypeInfo& TypeOfObject(const Object& object);
// The description of the class `cppType` if it has one that derives from `known`, else `known`.
const TypeInfo& TypeOfClass(const std::type_info& cppType, const TypeInfo& known);
[[noreturn]] void ThrowMismatch(const char* wanted, const Value& given);

template <class T>
concept IsObject = std::is_base_of_v<Object, T>;

// How well a value fits a parameter; overloads are chosen by the sum.
enum Fit { NoFit = 0, LooseFit = 1, GoodFit = 4, ExactFit = 5 };

void SetFields(const Record& record, const Value& map);

// A described class that is not an Object travels as a shared record.
template <class T>
struct ValueTraits {
  static_assert(std::is_class_v<T>, "no conversion for this type");
  static const char* Name() { return "record"; }
  // Copies the value into a record of its own: changes made through the Value do not reach the
  // original. The To for pointers borrows instead.
  static Value To(const T& value) { return Record{std::make_shared<T>(value), Type()}; }
  // Points into the record, so the result is good only as long as something keeps the record. Null
  // when the value is no record, has no type, or has a type that is neither T nor derived from it.
  static T* Find(const Value& value) {
    auto* record = value.If<Record>();
    return record && record->type && IsKindOf(*record->type, *Type()) ? static_cast<T*>(record->Get()) : nullptr;
  }
  // The names in a map are not compared with the fields, so a map fits each record type equally
  // loosely.
  static Fit Fits(const Value& value) {
    return Find(value) ? ExactFit : value.IsNone() || value.HasNames() ? LooseFit : NoFit;
  }
  // A map, or a script's table, is read as the record's fields by name. Those that it does not name are as in
  // `present`.
  static T From(const Value& value, T present = {}) {
    // A matching record is copied whole and None gives a fresh T, both without regard to
    // `present`. Only a value with names builds on it: with `present` {x: 1, y: 2}, the map {y: 5}
    // gives {x: 1, y: 5}.
    if (T* found = Find(value)) return *found;
    if (value.IsNone()) return T{};
    if (!value.HasNames()) ThrowMismatch(Name(), value);
    SetFields(Record{Borrowed(&present), Type()}, value);
    return present;
  }
  static const TypeInfo* Type() { return &TypeOf<T>(); }
};

// Only the general ValueTraits has a Type(), so this holds for described classes and not for
// numbers, texts, lists or the other types with a specialization.
template <class T>
concept IsRecord = requires {
  ValueTraits<T>::Type();
};
// Reading a field of such a record type gives a copy, as with numbers. For other records it gives the record itself.
template <class T>
concept ReadAsCopy = requires {
  requires T::kReadAsCopy;
};

// The described class of the object that a pointer to a base really points to.
template <class T>
const TypeInfo* TypeBehind(const T* value) {
  // typeid looks at the object itself only when the class has virtual functions; without them the
  // declared type is all there is. `value` must not be null, since typeid would throw
  // std::bad_typeid, so the To functions test it first.
  if constexpr (std::is_polymorphic_v<T>) return &TypeOfClass(typeid(*value), TypeOf<T>());
  return &TypeOf<T>();
}

template <>
struct ValueTraits<Value> {
  static const char* Name() { return "value"; }
  static Value To(const Value& value) { return value; }
  // Fits anything, but loosely, so an overload with a closer match for the value wins.
  static Fit Fits(const Value&) { return LooseFit; }
  static Value From(const Value& value) { return value; }
};

template <>
struct ValueTraits<bool> {
  static const char* Name() { return "bool"; }
  static Value To(bool value) { return value; }
  // Numbers are refused, here and in From: 0 and 1 do not pass as false and true.
  static Fit Fits(const Value& value) {
    return value.Is(Value::Kind::Bool) ? ExactFit : value.IsNone() ? LooseFit : NoFit;
  }
  static bool From(const Value& value) {
    if (auto* flag = value.If<bool>()) return *flag;
    if (value.IsNone()) return false;
    ThrowMismatch(Name(), value);
  }
};

// Any number as a double; a text counts when all of it is a decimal number.
std::optional<double> NumberIn(const Value& value);
// Truncates and saturates to 64 bits; not-a-number gives 0.
std::optional<int64_t> IntegerIn(const Value& value);

template <PlainNumber T>
struct ValueTraits<T> {
  static const char* Name() { return std::is_integral_v<T> ? "whole number" : "number"; }
  static Value To(T value) { return value; }
  static Fit Fits(const Value& value) {
    if (value.IsNone()) return LooseFit;
    // A text counts as a number for 64-bit types only: "12" fits a double loosely but not a float
    // or an int, though From for a float would read it.
    if (!value.IsNumber()) return value.Is(Value::Kind::Text) && sizeof(T) == 8 && NumberIn(value) ? LooseFit : NoFit;
    double number = *NumberIn(value);
    // Decides between overloads: 3 scores 5 for a whole number and 4 for a double, so the whole
    // number wins; 3.5 scores 1 and 4, so the double does.
    if constexpr (std::is_integral_v<T>) return number == std::floor(number) ? ExactFit : LooseFit;
    return GoodFit;
  }
  static T From(const Value& value) {
    if (value.IsNone()) return T{};
    if constexpr (std::is_integral_v<T>) {
      auto whole = IntegerIn(value);
      if (!whole) ThrowMismatch(Name(), value);
      // 32-bit types saturate, shorter ones keep the low bits, and unsigned 64-bit ones take the bits as they are.
      if constexpr (sizeof(T) == 8) return static_cast<T>(*whole);
      // Negative numbers keep their bit pattern and large ones saturate: -1 gives 4294967295, and
      // so does 5000000000.
      if constexpr (std::is_unsigned_v<T> && sizeof(T) == 4)
        return static_cast<T>(
            std::clamp<int64_t>(*whole, std::numeric_limits<int32_t>::min(), std::numeric_limits<uint32_t>::max()));
      // The clamp comes before the cast, also for shorter types: in an unsigned 8-bit type 300
      // gives 44, its low bits, but 5000000000 first becomes 2147483647 and then gives 255.
      return static_cast<T>(
          std::clamp<int64_t>(*whole, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
    } else {
      auto number = NumberIn(value);
      if (!number) ThrowMismatch(Name(), value);
      return static_cast<T>(*number);
    }
  }
};

template <Enumeration T>
struct ValueTraits<T> {
  using Number = ValueTraits<int>;
  static const char* Name() { return "enum"; }
  static Value To(T value) { return value; }
  static Fit Fits(const Value& value) { return Number::Fits(value); }
  // Reads any enum through int, whatever its underlying type, and accepts numbers that name none
  // of its members.
  static T From(const Value& value) { return static_cast<T>(Number::From(value)); }
};

template <>
struct ValueTraits<std::string> {
  static const char* Name() { return "text"; }
  static Value To(const std::string& value) { return value; }
  static Fit Fits(const Value& value) {
    return value.Is(Value::Kind::Text) ? ExactFit : value.IsNone() || value.IsNumber() ? LooseFit : NoFit;
  }
  static std::string From(const Value& value) {
    if (!Fits(value)) ThrowMismatch(Name(), value);
    return value.ToText();
  }
};
// From still gives a std::string. A view made from it is valid only while that temporary lives,
// which in Apply below is until the call returns.
template <>
struct ValueTraits<std::string_view> : ValueTraits<std::string> {};

// Bytes travel as a text that may hold any byte.
template <>
struct ValueTraits<std::vector<uint8_t>> {
  static const char* Name() { return "bytes"; }
  static Value To(const std::vector<uint8_t>& value) { return std::string(value.begin(), value.end()); }
  static Fit Fits(const Value& value) {
    // One less than std::string gives, so a text goes to the overload that takes text when both
    // exist. Numbers do not fit.
    return value.Is(Value::Kind::Text) ? GoodFit : value.IsNone() ? LooseFit : NoFit;
  }
  static std::vector<uint8_t> From(const Value& value) {
    if (!Fits(value)) ThrowMismatch(Name(), value);
    std::string text = value.ToText();
    return {text.begin(), text.end()};
  }
};

// The numbers of a vector, quaternion or colour, taken from any of these or from a list, if the count fits.
bool NumbersIn(const Value& value, std::span<float> numbers);
template <class T>
concept Numbers = std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4> ||
    std::same_as<T, Quaternion> || std::same_as<T, Color>;
template <Numbers T>
struct ValueTraits<T> {
  static const char* Name() { return Value(T{}).KindName(); }
  static Value To(T value) { return value; }
  static Fit Fits(const Value& value) {
    float numbers[4];
    if (value.If<T>()) return ExactFit;
    // These types are treated as nothing but floats, so their size over 4 is the count: 3 for
    // Vector3, 4 for a colour. The numbers read here are thrown away; only the success matters.
    return value.IsNone() || NumbersIn(value, {numbers, sizeof(T) / 4}) ? LooseFit : NoFit;
  }
  static T From(const Value& value) {
    T result{};
    if (auto* same = value.If<T>()) return *same;
    if (!value.IsNone() && !NumbersIn(value, {reinterpret_cast<float*>(&result), sizeof(T) / 4}))
      ThrowMismatch(Name(), value);
    return result;
  }
};

// The first component of a scene object that matches; none for all other objects.
Object* FindPart(Object* object, bool (*matches)(Object* part));

// The object itself, or the first component of a scene object that is a T.
template <class T>
T* ObjectAs(Object* object) {
  if (T* same = dynamic_cast<T*>(object)) return same;
  return dynamic_cast<T*>(FindPart(object, [](Object* part) { return dynamic_cast<T*>(part) != nullptr; }));
}

template <class T>
struct ValueTraits<Ref<T>> {
  static const char* Name() { return "object"; }
  static Value To(const Ref<T>& value) { return Value(static_cast<Object*>(value.Get())); }
  static Fit Fits(const Value& value) {
    if (value.IsNone()) return LooseFit;
    auto* object = value.If<Ref<Object>>();
    if (!object) return NoFit;
    // The object itself scores 5, a component found in it 1: an overload for the scene object wins
    // over one for its component.
    return dynamic_cast<T*>(object->Get()) ? ExactFit : ObjectAs<T>(object->Get()) ? LooseFit : NoFit;
  }
  static Ref<T> From(const Value& value) {
    if (value.IsNone()) return {};
    auto* object = value.If<Ref<Object>>();
    T* target = object ? ObjectAs<T>(object->Get()) : nullptr;
    if (!target) ThrowMismatch(TypeName(), value);
    return target;
  }
  static const char* TypeName();
};

template <class T>
struct ValueTraits<T*> {
  using Plain = std::remove_const_t<T>;
  static const char* Name() { return "object"; }
  static Value To(T* value) {
    // Objects travel as references, other things as records that only borrow them, so the pointee
    // must outlive the Value. The const is cast away, and the Value does not remember it.
    if constexpr (IsObject<Plain>)
      return Value(static_cast<Object*>(const_cast<Plain*>(value)));
    else
      return value ? Value(Record{Borrowed(const_cast<Plain*>(value)), TypeBehind<Plain>(value)}) : Value();
  }
  // A map does not fit a plain pointer, as nothing would own the record made from it;
  // std::shared_ptr below takes one.
  static Fit Fits(const Value& value) {
    if constexpr (IsObject<Plain>)
      return ValueTraits<Ref<Plain>>::Fits(value);
    else
      return ValueTraits<Plain>::Find(value) ? ExactFit : value.IsNone() ? LooseFit : NoFit;
  }
  static T* From(const Value& value) {
    if constexpr (IsObject<Plain>) {
      return ValueTraits<Ref<Plain>>::From(value).Get();
    } else {
      T* found = ValueTraits<Plain>::Find(value);
      if (!found && !value.IsNone()) ThrowMismatch(Name(), value);
      return found;
    }
  }
};

template <class T>
struct ValueTraits<Needed<T>> : ValueTraits<T*> {
  static Needed<T> From(const Value& value) { return ValueTraits<T*>::From(value); }
};

template <class T>
struct ValueTraits<std::shared_ptr<T>> {
  static const char* Name() { return "record"; }
  // The Value shares ownership, so the record lives as long as either side needs it. A null
  // pointer becomes None.
  static Value To(const std::shared_ptr<T>& value) {
    if constexpr (std::same_as<T, List> || std::same_as<T, Map>)
      return value ? Value(value) : Value();
    else
      return value ? Value(Record{std::const_pointer_cast<std::remove_const_t<T>>(value),
                                  TypeBehind<std::remove_const_t<T>>(value.get())})
                   : Value();
  }
  static Fit Fits(const Value& value) {
    if constexpr (std::same_as<T, List> || std::same_as<T, Map>)
      return value.If<std::shared_ptr<T>>() ? ExactFit : value.IsNone() ? LooseFit : NoFit;
    else
      return ValueTraits<std::remove_const_t<T>>::Fits(value);
  }
  static std::shared_ptr<T> From(const Value& value) {
    if (value.IsNone()) return {};
    // A record gives the same object, not a copy, so changes are seen on both sides; a value with
    // names gives a new object.
    if (!Fits(value)) ThrowMismatch(Name(), value);
    if constexpr (std::same_as<T, List> || std::same_as<T, Map>)
      return *value.If<std::shared_ptr<T>>();
    else if (auto* record = value.If<Record>())
      return std::static_pointer_cast<T>(record->data);
    else
      return MadeFrom(value);
  }

 private:
  // From the record's fields by name.
  static std::shared_ptr<T> MadeFrom(const Value& value) {
    if constexpr (std::is_default_constructible_v<T>) {
      auto made = std::make_shared<std::remove_const_t<T>>();
      SetFields(Record{made, ValueTraits<std::remove_const_t<T>>::Type()}, value);
      return made;
    } else {
      ThrowMismatch(Name(), value);
    }
  }
};

template <class T>
struct ValueTraits<std::optional<T>> {
  static const char* Name() { return ValueTraits<T>::Name(); }
  static Value To(const std::optional<T>& value) { return value ? ValueTraits<T>::To(*value) : Value(); }
  static Fit Fits(const Value& value) { return ValueTraits<T>::Fits(value); }
  static std::optional<T> From(const Value& value) {
    // None means no value here, where the plain T would read it as its default: an optional int is
    // empty, an int is 0.
    if (value.IsNone()) return {};
    return ValueTraits<T>::From(value);
  }
};

// A live view of a list or map inside the program: reading and writing go to the program's own.
template <class Container>
struct LiveView : List {
  Container* items;
  std::shared_ptr<void> keep;
  Ref<Object> owner;
  bool owned = false;

  // Once the owning object is gone, `items` may point at freed memory, so an empty container takes
  // its place. That one is shared by the views of this type and cleared each time, because an
  // Insert may have written to it.
  Container& Items() const {
    static Container gone;
    if (owned && !owner) return gone.clear(), gone;
    return *items;
  }
  int Count() const override { return static_cast<int>(Items().size()); }
  const void* Identity() const override { return items; }
  void LieInside(const Ref<Object>& object) override {
    // A view is tied to one owner at most: the first object wins, and a view with `keep` set needs
    // none, since that already holds the memory.
    if (!keep && !owned) owner = object, owned = true;
  }
};

template <class T>
struct LiveList : LiveView<std::vector<T>> {
  using LiveView<std::vector<T>>::Items;
  using LiveView<std::vector<T>>::Count;
  static_assert(!IsRecord<T> || ReadAsCopy<T>, "Records<T> holds records: else changes of scripts to them are lost");

  Value Get(int index) const override {
    // Reading outside the list gives None, and removing there does nothing; Set throws
    // std::out_of_range through at().
    if (index < 0 || index >= Count()) return {};
    return ValueTraits<T>::To(Items()[index]);
  }
  void Set(int index, const Value& value) override { Items().at(index) = Taken(value); }
  void Insert(int index, const Value& value) override {
    // Converted before the list is touched, so a value that does not fit leaves it unchanged. The
    // index is clamped: in a list of 3, 9 appends and -2 inserts at the front.
    T item = Taken(value);
    Items().insert(Items().begin() + std::clamp(index, 0, Count()), std::move(item));
  }
  void Remove(int index) override {
    if (index >= 0 && index < Count()) Items().erase(Items().begin() + index);
  }

 private:
  // A list of records must not get an empty element.
  static T Taken(const Value& value) {
    T item = ValueTraits<T>::From(value);
    if constexpr (requires { typename T::element_type; })
      if (!item) ThrowMismatch(ValueTraits<T>::Name(), value);
    return item;
  }
};

template <class T>
struct ValueTraits<std::vector<T>> {
  static const char* Name() { return "list"; }
  static Value To(const std::vector<T>& value) {
    std::vector<Value> items;
    items.reserve(value.size());
    for (const auto& item : value) items.push_back(ValueTraits<T>::To(item));
    return Value::ListOf(std::move(items));
  }
  // The view does not keep the list alive. The list must outlive it, unless the caller sets `keep`
  // or ties the view to an owner with LieInside.
  static auto View(std::vector<T>& list) {
    auto view = std::make_shared<LiveList<T>>();
    view->items = &list;
    return view;
  }
  static Fit Fits(const Value& value) {
    return value.Is(Value::Kind::List) ? GoodFit : value.IsNone() ? LooseFit : NoFit;
  }
  static std::vector<T> From(const Value& value) {
    if (!Fits(value)) ThrowMismatch(Name(), value);
    std::vector<T> items;
    int count = value.Count();
    items.reserve(count);
    for (int i = 0; i < count; ++i) items.push_back(ValueTraits<T>::From(value[i]));
    return items;
  }
};

template <class T>
struct ValueTraits<Records<T>> {
  using Pointers = ValueTraits<std::vector<std::shared_ptr<T>>>;
  static const char* Name() { return Pointers::Name(); }
  static Value To(const Records<T>& value) { return Pointers::To(value.Pointers()); }
  static auto View(Records<T>& list) { return Pointers::View(list.Pointers()); }
  static Fit Fits(const Value& value) { return Pointers::Fits(value); }
  static Records<T> From(const Value& value) {
    Records<T> records;
    records.Pointers() = Pointers::From(value);
    // A None in the list converts to a null pointer without complaint, so it has to be refused
    // here. The other records are shared with the value, not copied.
    for (const auto& record : records.Pointers())
      if (!record) ThrowMismatch("record", {});
    return records;
  }
};

template <class M>
struct LiveMap : LiveView<M> {
  using Key = ValueTraits<typename M::key_type>;
  using Item = ValueTraits<typename M::mapped_type>;
  using LiveView<M>::Items;

  Value Find(const Value& key) const override {
    // A key of the wrong type is simply not found; without the test From would throw, as it does
    // in Assign.
    auto found = Key::Fits(key) ? Items().find(Key::From(key)) : Items().end();
    return found == Items().end() ? Value() : Item::To(found->second);
  }
  // None takes the entry away.
  void Assign(const Value& key, const Value& value) override {
    if (value.IsNone())
      Items().erase(Key::From(key));
    else
      Items().insert_or_assign(Key::From(key), Item::From(value));
  }
  // The index is a key here, not a position: Get(7) finds the entry with key 7, wherever it lies.
  // Insert therefore moves nothing and replaces an entry that exists; Remove assigns None, which
  // erases it.
  Value Get(int index) const override { return Find(index); }
  void Set(int index, const Value& value) override { Assign(index, value); }
  void Insert(int index, const Value& value) override { Assign(index, value); }
  void Remove(int index) override { Assign(index, {}); }
  bool HasNames() const override { return true; }
  std::shared_ptr<Map> ToMap() const override { return ValueTraits<M>::To(Items()).ToMap(); }
};

template <class M>
struct MapTraits {
  static const char* Name() { return "map"; }
  static auto View(M& map) {
    auto view = std::make_shared<LiveMap<M>>();
    view->items = &map;
    return view;
  }
  static Value To(const M& value) {
    auto map = std::make_shared<Map>();
    for (const auto& [key, item] : value)
      map->entries.emplace_back(ValueTraits<typename M::key_type>::To(key),
                                ValueTraits<typename M::mapped_type>::To(item));
    return Value(std::move(map));
  }
  static Fit Fits(const Value& value) { return value.IsNone() ? LooseFit : value.HasNames() ? GoodFit : NoFit; }
  static M From(const Value& value) {
    auto map = value.ToMap();
    if (!map && !value.IsNone()) ThrowMismatch(Name(), value);
    M result;
    // emplace keeps the first of two keys that become equal: with whole-number keys, 1 and then
    // 1.5 both give 1, and the item of 1.5 is dropped.
    if (map)
      for (const auto& [key, item] : map->entries)
        result.emplace(ValueTraits<typename M::key_type>::From(key), ValueTraits<typename M::mapped_type>::From(item));
    return result;
  }
};
template <class K, class V, class C>
struct ValueTraits<std::map<K, V, C>> : MapTraits<std::map<K, V, C>> {};
template <class K, class V, class H, class E>
struct ValueTraits<std::unordered_map<K, V, H, E>> : MapTraits<std::unordered_map<K, V, H, E>> {};

template <>
struct ValueTraits<Function> {
  static const char* Name() { return "function"; }
  static Value To(const Function& value) { return value; }
  static Fit Fits(const Value& value) {
    return value.Is(Value::Kind::Function) ? ExactFit : value.IsNone() ? LooseFit : NoFit;
  }
  static Function From(const Value& value) {
    if (value.IsNone()) return {};
    if (!Fits(value)) ThrowMismatch(Name(), value);
    return *value.If<Function>();
  }
};

template <class R, class... A>
struct ValueTraits<std::function<R(A...)>> {
  // Keeps the function it was made from, so that converting it back gives the same function.
  struct Caller {
    Function function;
    // Arguments go out through To and the result comes back through From, so a result of the wrong
    // type throws in the C++ caller.
    R operator()(A... args) const {
      if constexpr (std::is_void_v<R>)
        function(ValueTraits<std::decay_t<A>>::To(args)...);
      else
        return ValueTraits<std::decay_t<R>>::From(function(ValueTraits<std::decay_t<A>>::To(args)...));
    }
  };
  static const char* Name() { return "function"; }
  static Value To(const std::function<R(A...)>& value) {
    if (!value) return {};
    // Caller belongs to one signature, so only a function that From made for the same R(A...) is
    // unwrapped; others get a new wrapper.
    if (auto* caller = value.template target<Caller>()) return caller->function;
    return Function::Of(
        [value](Arguments arguments) { return Apply(value, arguments, std::index_sequence_for<A...>()); });
  }
  static Fit Fits(const Value& value) { return ValueTraits<Function>::Fits(value); }
  static std::function<R(A...)> From(const Value& value) {
    Function function = ValueTraits<Function>::From(value);
    if (!function) return {};
    return Caller{std::move(function)};
  }

 private:
  template <size_t... I>
  static Value Apply(const std::function<R(A...)>& call, Arguments arguments, std::index_sequence<I...>) {
    // Missing arguments count as None and extra ones are ignored: a function of int and bool
    // called with 3 alone gets 3 and false.
    auto at = [&](size_t i) { return i < arguments.size() ? arguments[i] : Value(); };
    if constexpr (std::is_void_v<R>) {
      call(ValueTraits<std::decay_t<A>>::From(at(I))...);
      return {};
    } else {
      return ValueTraits<std::decay_t<R>>::To(call(ValueTraits<std::decay_t<A>>::From(at(I))...));
    }
  }
};

// Several results of one call.
template <class... T>
struct ValueTraits<std::tuple<T...>> {
  static const char* Name() { return "results"; }
  static Value To(const std::tuple<T...>& value) {
    return std::apply(
        [](const T&... items) {
          // The braces convert the results from left to right. There is no From: a tuple is a
          // result, not a parameter.
          return Value(std::make_shared<std::vector<Value>>(std::vector<Value>{ValueTraits<T>::To(items)...}));
        },
        value);
  }
};

template <class T>
T Value::To() const {
  return ValueTraits<T>::From(*this);
}
template <class T>
T Value::Or(T otherwise) const {
  // None gives `otherwise` here, where To would give the type's default. Fits decides, and can be
  // stricter than From: Or(5) on the text "12" gives 5, because a text does not fit a 32-bit int.
  return IsNone() || !ValueTraits<T>::Fits(*this) ? otherwise : ValueTraits<T>::From(*this);
}

}  // namespace engine
