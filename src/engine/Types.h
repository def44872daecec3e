// Names for classes, their fields and operations. A class that content, scripts, interface events or animation clips
// reach by name is described once, at the end of its .cpp:
//
//   void DescribeMiniMap() {
//     Describe<MiniMap>("MiniMap", "Component")
//         .Field("picture", &MiniMap::picture)
//         .Operation("OnSwitchMinimapRank", &MiniMap::OnSwitchMinimapRank);
//   }
//
// A described class derives from one described class at most, as its first base.
#pragma once

#include <cstring>
#include <typeinfo>

#include "engine/Convert.h"
#include "engine/Event.h"

namespace engine {

// Makes references point into the copy while a tree is being copied.
struct Cloning {
  // The object's copy if it is part of the tree being copied, else the object itself.
  static Object* Counterpart(Object* object) { return object && object->copy_ ? object->copy_ : object; }
  static void Forget(Object& object) { object.copy_ = nullptr; }
};

struct FieldInfo;
struct FieldKind {
  const char* valueName;  // name of the kind of value, for messages
  Value (*get)(void* field, const Value& owner);
  void (*set)(void* field, const Value& value);
  void (*copy)(void* to, const void* from);  // none when the type cannot be copied
  void (*repoint)(void* field);              // none when the type holds no references
  const TypeInfo* (*type)();  // gives the type of the object, record or list element; none for plain values
  size_t plainSize;           // size in bytes if copying the bytes is enough, else 0
};

struct FieldInfo {
  std::string name;
  size_t offset = 0;  // in the object; a static field has `address` instead
  void* address = nullptr;
  const FieldKind* kind = nullptr;
  bool readOnly = false;
  // Properties have these functions instead of an address.
  std::function<Value(void* self)> getter;
  std::function<void(void* self, const Value& value)> setter;
  bool staticProperty = false;

  bool IsStatic() const { return address != nullptr || staticProperty; }
  bool IsProperty() const { return kind == nullptr; }
  Value Get(void* self, const Value& owner = {}) const;
  void Set(void* self, const Value& value) const;
};

struct OperationInfo {
  std::string name;
  bool isStatic = false;
  int parameters = 0;
  bool takesRest = false;                     // the last parameter receives all remaining arguments
  int (*fit)(Arguments arguments) = nullptr;  // how well the arguments fit; 0: not at all
  Value (*call)(const OperationInfo& operation, void* self, Arguments arguments) = nullptr;
  alignas(void*) unsigned char target[2 * sizeof(void*)] = {};
};

// How well an operation fits these arguments: by the number of parameters first, then by how well each argument fits.
// 0: not at all.
int RankOf(const OperationInfo& operation, Arguments arguments);

struct EventInfo {
  std::string name;
  size_t offset = 0;
  void (*add)(void* event, const Function& handler) = nullptr;
  // Removes the first handler that equals this one; does nothing when there is none.
  void (*remove)(void* event, const Function& handler) = nullptr;
};

// Tells which life-cycle callbacks a component class overrides; see Component.h.
using CallbackMask = uint32_t;

class TypeInfo {
 public:
  const std::string& Name() const { return name; }
  const TypeInfo* Base() const;
  bool IsA(const TypeInfo& other) const;

  // These also search the bases, from the nearest on.
  const FieldInfo* FindField(std::string_view name) const;
  const EventInfo* FindEvent(std::string_view name) const;
  // The overload that fits these arguments best. None when the name is unknown; throws ConversionError when none fits.
  const OperationInfo* FindOperation(std::string_view name, Arguments arguments) const;
  bool HasOperation(std::string_view name) const;
  const Value* FindConstant(std::string_view name) const;

  // The fields that are copied with an object, those of its bases first.
  const std::vector<const FieldInfo*>& CopiedFields() const;
  void CopyFields(void* to, const void* from) const;

  std::string name;
  std::string baseName;
  std::vector<FieldInfo> fields;
  std::vector<OperationInfo> operations;  // overloads stand one after the other in the order of description
  std::vector<OperationInfo> constructors;
  std::vector<EventInfo> events;
  std::vector<std::pair<std::string, Value>> constants;
  Object* (*create)() = nullptr;  // none for classes that cannot be made without arguments
  CallbackMask callbacks = 0;
  const std::type_info* cppType = nullptr;
  size_t size = 0;  // bytes of one object

 private:
  mutable const TypeInfo* base_ = nullptr;
  mutable std::vector<const FieldInfo*> copied_;
  mutable size_t copiedCount_ = 0;
};

// Calls an operation by name on an object or a record; CallOn also calls static operations, with `self` null.
Value Call(const Value& self, std::string_view operation, Arguments arguments);
Value CallOn(const TypeInfo& type, void* self, std::string_view operation, Arguments arguments);
Value GetField(const Value& self, std::string_view field);
void SetField(const Value& self, std::string_view field, const Value& value);

const TypeInfo* FindType(std::string_view name);
std::vector<const TypeInfo*> AllTypes();  // all described types, in the order of description
void* SelfOf(const Value& value, const TypeInfo*& type);
// Marks a record or list in an object's answer as lying inside that object, so that it is gone when the object is.
Value AnswerOf(const Value& object, Value answer);

namespace detail {

TypeInfo& RegisterType(const std::type_info& cppType, size_t size, Object* (*create)(), CallbackMask callbacks);
void NameType(TypeInfo& type, std::string_view name, std::string_view base);
TypeInfo& NamedType(std::string_view name);

template <class T>
CallbackMask CallbacksOf();  // Component.h

template <class T>
concept Repoints = requires(T& value) {
  value.Repoint();
};
template <class T>
void Repoint(T& value) {
  if constexpr (Repoints<T>) value.Repoint();
}
template <class T>
void Repoint(Ref<T>& reference) {
  reference = static_cast<T*>(Cloning::Counterpart(reference.Get()));
}
template <class T>
void Repoint(std::vector<T>& list) {
  for (T& item : list) Repoint(item);
}
template <class T>
void Repoint(Records<T>& list) {
  for (T& record : list) Repoint(record);
}

template <class T>
struct HoldsReferences : std::bool_constant<Repoints<T>> {};
template <class T>
struct HoldsReferences<Ref<T>> : std::true_type {};
template <class T>
struct HoldsReferences<std::vector<T>> : HoldsReferences<T> {};
template <class T>
struct HoldsReferences<Records<T>> : HoldsReferences<T> {};

template <class T>
struct Element {
  using Type = T;
};
template <class T>
struct Element<std::vector<T>> : Element<T> {};
template <class T>
struct Element<Ref<T>> {
  using Type = T;
};
template <class T>
struct Element<std::shared_ptr<T>> {
  using Type = T;
};
template <class T>
struct Element<Records<T>> {
  using Type = T;
};

template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::bool_constant<!std::is_same_v<T, uint8_t> && !std::is_same_v<T, bool>> {};
template <class T>
struct IsVector<Records<T>> : std::true_type {};
template <class T>
concept IsMap = requires {
  typename T::mapped_type;
};

template <class T>
Value GetFieldOf(void* field, const Value& owner) {
  T& value = *static_cast<T*>(field);
  if constexpr (IsVector<T>::value || IsMap<T>) {
    auto view = ValueTraits<T>::View(value);
    if (auto* object = owner.If<Ref<Object>>()) view->owner = *object, view->owned = true;
    if (auto* record = owner.If<Record>())
      view->keep = record->data, view->owner = record->owner, view->owned = record->owned;
    return Value(std::static_pointer_cast<List>(view));
  } else if constexpr (IsRecord<T> && !ReadAsCopy<T>) {
    Record inside{Borrowed(field), &TypeOf<T>(), {}, false};
    if (auto* object = owner.If<Ref<Object>>()) inside.owner = *object, inside.owned = true;
    if (auto* record = owner.If<Record>())
      inside.data = std::shared_ptr<void>(record->data, field), inside.owner = record->owner,
      inside.owned = record->owned;
    return inside;
  } else {
    return ValueTraits<T>::To(value);
  }
}

template <class T>
const TypeInfo* ElementType() {
  using E = typename Element<T>::Type;
  if constexpr (IsObject<E> || IsRecord<E>)
    return &TypeOf<E>();
  else
    return nullptr;
}

template <class T>
const FieldKind& KindOf() {
  static const FieldKind kind = {
      ValueTraits<T>::Name(),
      &GetFieldOf<T>,
      [](void* field, const Value& value) {
        T& present = *static_cast<T*>(field);
        if constexpr (requires { ValueTraits<T>::From(value, present); })
          present = ValueTraits<T>::From(value, present);
        else
          present = ValueTraits<T>::From(value);
      },
      std::is_copy_assignable_v<T> ? +[](void* to, const void* from) {
        if constexpr (std::is_copy_assignable_v<T>) *static_cast<T*>(to) = *static_cast<const T*>(from);
      } : nullptr,
      HoldsReferences<T>::value ? +[](void* field) { Repoint(*static_cast<T*>(field)); } : nullptr,
      &ElementType<T>,
      std::is_trivially_copyable_v<T> ? sizeof(T) : 0,
  };
  return kind;
}

template <class C, class T>
size_t OffsetOf(T C::*member) {
  // Each class has a single line of bases, so a member has the same offset in every object.
  alignas(C) static unsigned char room[sizeof(C)];
  const auto* object = reinterpret_cast<const C*>(room);
  return static_cast<size_t>(reinterpret_cast<const unsigned char*>(&(object->*member)) - room);
}

// One argument of a call. It is converted; a described record is passed by reference, so that changes reach the
// caller's.
template <class P>
struct Argument {
  using Plain = std::remove_cvref_t<P>;
  static constexpr bool kByReference = std::is_lvalue_reference_v<P> && IsRecord<Plain>;
  static constexpr bool kLate = !kByReference && !std::is_default_constructible_v<Plain>;
  static constexpr bool kCopies = std::is_copy_constructible_v<Plain> && std::is_default_constructible_v<Plain>;

  explicit Argument(const Value& value) {
    if constexpr (kByReference) {
      found = ValueTraits<Plain>::Find(value);
      if constexpr (kCopies) {
        if (value.IsNone()) ThrowMismatch(ValueTraits<Plain>::Name(), value);
        if (!found) own = ValueTraits<Plain>::From(value);
      } else {
        if (!found) ThrowMismatch(ValueTraits<Plain>::Name(), value);
      }
    } else {
      own = ValueTraits<Plain>::From(value);
    }
  }
  P Get() {
    if constexpr (kByReference && kCopies)
      return found ? *found : *own;
    else if constexpr (kByReference)
      return *found;
    else if constexpr (std::is_lvalue_reference_v<P>)
      return own;
    else if constexpr (kLate)
      return *own;
    else
      return static_cast<P>(std::move(own));
  }
  using Own = std::conditional_t<kByReference, std::conditional_t<kCopies, std::optional<Plain>, char>,
                                 std::conditional_t<std::is_same_v<Plain, std::string_view>, std::string,
                                                    std::conditional_t<kLate, std::optional<Plain>, Plain>>>;
  Own own{};
  std::conditional_t<kByReference, Plain*, char> found{};
};
template <>
struct Argument<Arguments> {
  Arguments rest;
  Arguments Get() const { return rest; }
};

template <class R>
Value ResultOf(R&& result) {
  using Plain = std::remove_cvref_t<R>;
  if constexpr (std::is_lvalue_reference_v<R> && IsVector<Plain>::value)
    return Value(std::static_pointer_cast<List>(ValueTraits<Plain>::View(const_cast<Plain&>(result))));
  else if constexpr (std::is_lvalue_reference_v<R> && IsRecord<Plain> && !ReadAsCopy<Plain>)
    return ValueTraits<Plain*>::To(const_cast<Plain*>(&result));
  else
    return ValueTraits<Plain>::To(result);
}

template <class... A>
struct Signature {
  static constexpr int kCount = sizeof...(A);
  static constexpr bool kRest = [] {
    bool rest = false;
    ((rest = std::is_same_v<std::remove_cvref_t<A>, Arguments>), ...);
    return rest;
  }();

  template <class P>
  static int FitOf(Arguments arguments, size_t index) {
    if constexpr (std::is_same_v<std::remove_cvref_t<P>, Arguments>)
      return LooseFit;
    else
      return index < arguments.size() ? ValueTraits<std::remove_cvref_t<P>>::Fits(arguments[index]) : LooseFit;
  }
  static int Fit(Arguments arguments) {
    if (!kRest && arguments.size() > kCount) return 0;
    int sum = 1;
    size_t index = 0;
    [[maybe_unused]] auto add = [&](int fit) { sum = sum == 0 || fit == 0 ? 0 : sum + fit; };
    (add(FitOf<A>(arguments, index++)), ...);
    return sum;
  }
  template <class P>
  static auto Make(Arguments arguments, size_t index) {
    static const Value none;
    if constexpr (std::is_same_v<std::remove_cvref_t<P>, Arguments>)
      return Argument<Arguments>{index < arguments.size() ? arguments.subspan(index) : Arguments()};
    else
      return Argument<P>(index < arguments.size() ? arguments[index] : none);
  }
  template <class F, size_t... I>
  static Value Invoke(F&& call, Arguments arguments, std::index_sequence<I...>) {
    auto made = std::tuple<decltype(Make<A>(arguments, I))...>{Make<A>(arguments, I)...};
    using R = decltype(call(std::get<I>(made).Get()...));
    if constexpr (std::is_void_v<R>) {
      call(std::get<I>(made).Get()...);
      return {};
    } else {
      return ResultOf<R>(call(std::get<I>(made).Get()...));
    }
  }
};

template <class F>
void Store(OperationInfo& operation, F function) {
  static_assert(sizeof(F) <= sizeof operation.target);
  std::memcpy(operation.target, &function, sizeof(F));
}
template <class F>
F Load(const OperationInfo& operation) {
  F function;
  std::memcpy(&function, operation.target, sizeof(F));
  return function;
}

template <class S>
OperationInfo Make(std::string_view name, bool isStatic) {
  OperationInfo operation;
  operation.name = name;
  operation.isStatic = isStatic;
  operation.parameters = S::kCount;
  operation.takesRest = S::kRest;
  operation.fit = &S::Fit;
  return operation;
}

}  // namespace detail

template <class T>
TypeInfo& TypeOf() {
  static TypeInfo& type = detail::RegisterType(
      typeid(T), sizeof(T),
      [] {
        if constexpr (IsObject<T> && std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
          return +[]() -> Object* { return new T; };
        else
          return static_cast<Object* (*)()>(nullptr);
      }(),
      detail::CallbacksOf<T>());
  return type;
}

template <class T>
class Describe {
 public:
  explicit Describe(std::string_view name, std::string_view base = {}) : type_(TypeOf<T>()) {
    detail::NameType(type_, name, base);
  }

  // Adds to the description of a class in another file.
  Describe() : type_(TypeOf<T>()) {}

  // A member variable: content can set it, copies keep it, scripts can read and write it.
  template <class F, class C>
  Describe& Field(std::string_view name, F C::*member) {
    type_.fields.push_back(
        {std::string(name), detail::OffsetOf<C>(member), nullptr, &detail::KindOf<F>(), false, {}, {}});
    return *this;
  }
  template <class F, class C>
  Describe& ReadOnly(std::string_view name, F C::*member) {
    Field(name, member);
    type_.fields.back().readOnly = true;
    return *this;
  }
  template <class F>
  Describe& StaticField(std::string_view name, F* variable) {
    type_.fields.push_back({std::string(name), 0, variable, &detail::KindOf<F>(), false, {}, {}});
    return *this;
  }
  // A pair of functions used like a field. Content and scripts can set it, but copying an object does not copy it.
  template <class G, class C>
  Describe& Property(std::string_view name, G (C::*get)() const) {
    return AddProperty(
        name, [get](void* self) { return detail::ResultOf<G>((static_cast<C*>(self)->*get)()); }, nullptr);
  }
  template <class G, class C>
  Describe& Property(std::string_view name, G (C::*get)()) {
    return AddProperty(
        name, [get](void* self) { return detail::ResultOf<G>((static_cast<C*>(self)->*get)()); }, nullptr);
  }
  template <class G, class C, class S, class D, class R>
  Describe& Property(std::string_view name, G (C::*get)() const, R (D::*set)(S)) {
    return AddProperty(
        name, [get](void* self) { return detail::ResultOf<G>((static_cast<C*>(self)->*get)()); },
        [set](void* self, const Value& value) {
          detail::Argument<S> argument(value);
          (static_cast<D*>(self)->*set)(argument.Get());
        });
  }
  template <class G>
  Describe& StaticProperty(std::string_view name, G (*get)()) {
    AddProperty(
        name, [get](void*) { return detail::ResultOf<G>(get()); }, nullptr);
    type_.fields.back().staticProperty = true;
    return *this;
  }
  template <class G, class S>
  Describe& StaticProperty(std::string_view name, G (*get)(), void (*set)(S)) {
    AddProperty(
        name, [get](void*) { return detail::ResultOf<G>(get()); },
        [set](void*, const Value& value) {
          detail::Argument<S> argument(value);
          set(argument.Get());
        });
    type_.fields.back().staticProperty = true;
    return *this;
  }

  template <class R, class C, class... A>
  Describe& Operation(std::string_view name, R (C::*function)(A...)) {
    return AddMember<R (C::*)(A...), C, A...>(name, function);
  }
  template <class R, class C, class... A>
  Describe& Operation(std::string_view name, R (C::*function)(A...) const) {
    return AddMember<R (C::*)(A...) const, C, A...>(name, function);
  }
  // A free function that takes the object as its first parameter.
  template <class R, class C, class... A>
  Describe& Operation(std::string_view name, R (*function)(C&, A...)) {
    using S = detail::Signature<A...>;
    auto operation = detail::Make<S>(name, false);
    detail::Store(operation, function);
    operation.call = [](const OperationInfo& info, void* self, Arguments arguments) {
      auto function = detail::Load<R (*)(C&, A...)>(info);
      return S::Invoke(
          [self, function](A... a) -> decltype(auto) {
            return function(*static_cast<C*>(self), std::forward<A>(a)...);
          },
          arguments, std::index_sequence_for<A...>());
    };
    type_.operations.push_back(std::move(operation));
    return *this;
  }
  template <class R, class... A>
  Describe& Static(std::string_view name, R (*function)(A...)) {
    using S = detail::Signature<A...>;
    auto operation = detail::Make<S>(name, true);
    detail::Store(operation, function);
    operation.call = [](const OperationInfo& info, void*, Arguments arguments) {
      return S::Invoke(detail::Load<R (*)(A...)>(info), arguments, std::index_sequence_for<A...>());
    };
    type_.operations.push_back(std::move(operation));
    return *this;
  }
  // Lets scripts make a shared record with `T(A...)`.
  template <class... A>
  Describe& Constructor() {
    static_assert(!IsObject<T>, "objects are created by the engine");
    using S = detail::Signature<A...>;
    auto operation = detail::Make<S>("new", true);
    operation.call = [](const OperationInfo&, void*, Arguments arguments) {
      return S::Invoke([](A... a) { return std::make_shared<T>(std::forward<A>(a)...); }, arguments,
                       std::index_sequence_for<A...>());
    };
    type_.constructors.push_back(std::move(operation));
    return *this;
  }
  Describe& Constant(std::string_view name, Value value) {
    type_.constants.emplace_back(name, std::move(value));
    return *this;
  }
  template <class C, class... A>
  Describe& Event(std::string_view name, engine::Event<A...> C::*member) {
    type_.events.push_back({std::string(name), detail::OffsetOf<C>(member), &AddHandler<A...>, &RemoveHandler<A...>});
    return *this;
  }

 private:
  template <class F, class C, class... A>
  Describe& AddMember(std::string_view name, F function) {
    using S = detail::Signature<A...>;
    auto operation = detail::Make<S>(name, false);
    detail::Store(operation, function);
    operation.call = [](const OperationInfo& info, void* self, Arguments arguments) {
      auto member = detail::Load<F>(info);
      return S::Invoke(
          [self, member](A... a) -> decltype(auto) { return (static_cast<C*>(self)->*member)(std::forward<A>(a)...); },
          arguments, std::index_sequence_for<A...>());
    };
    type_.operations.push_back(std::move(operation));
    return *this;
  }
  Describe& AddProperty(std::string_view name, std::function<Value(void*)> get,
                        std::function<void(void*, const Value&)> set) {
    bool readOnly = !set;
    type_.fields.push_back({std::string(name), 0, nullptr, nullptr, readOnly, std::move(get), std::move(set)});
    return *this;
  }
  template <class... A>
  static void AddHandler(void* event, const Function& handler) {
    static_cast<engine::Event<A...>*>(event)->Add(ValueTraits<std::function<void(A...)>>::From(handler));
  }
  template <class... A>
  static void RemoveHandler(void* event, const Function& handler) {
    using Caller = typename ValueTraits<std::function<void(A...)>>::Caller;
    static_cast<engine::Event<A...>*>(event)->RemoveFirst([&](const std::function<void(A...)>& added) {
      auto* caller = added.template target<Caller>();
      return caller && caller->function == handler;
    });
  }

  TypeInfo& type_;
};

// Define a static variable of this type beside a function that describes classes, and MakeAll will call that function.
// So no other file has to name the class.
struct Description {
  // `more`: the function adds to classes that other files describe, so it is called after those.
  explicit Description(void (*describe)(), bool more = false);
  static void MakeAll();
};

// Describes an enumeration: names for its constants. Its values travel as numbers.
class DescribeEnum {
 public:
  explicit DescribeEnum(std::string_view name) : type_(detail::NamedType(name)) {}
  template <class E>
  DescribeEnum& Constant(std::string_view name, E value) {
    type_.constants.emplace_back(name, Value(value));
    return *this;
  }

 private:
  TypeInfo& type_;
};

template <class T>
const char* ValueTraits<Ref<T>>::TypeName() {
  const TypeInfo& type = TypeOf<T>();
  return type.Name().empty() ? "object" : type.Name().c_str();
}

}  // namespace engine

#include "engine/Component.h"
