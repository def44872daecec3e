// A value of any kind, as content, scripts, interface events and animation clips exchange them with the program.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"

namespace engine {

class Value;
struct Map;
using Arguments = std::span<const Value>;

// Excludes bool. Enums are no arithmetic types anyway.
template <class T>
concept PlainNumber = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;
template <class T>
concept Enumeration = std::is_enum_v<T>;

// Thrown when a value cannot be converted to the wanted type.
struct ConversionError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A function of the program or of a script. Two are equal when they are the same function, so that a handler can be
// found again and removed.
class Function {
 public:
  struct Body {
    virtual ~Body() = default;
    virtual Value Call(Arguments arguments) = 0;
    // False once the script that it belongs to is closed. A call then writes a line in the console and gives none.
    virtual bool Alive() const { return true; }
    virtual const void* Identity() const { return this; }
  };

  Function() = default;
  Function(std::nullptr_t) {}
  explicit Function(std::shared_ptr<Body> body) : body_(std::move(body)) {}
  // Wraps a function that takes Arguments and returns a Value.
  static Function Of(std::function<Value(Arguments)> call);

  template <class... Args>
  Value operator()(const Args&... args) const;
  Value Call(Arguments arguments) const;

  explicit operator bool() const { return body_ != nullptr; }
  bool Alive() const { return body_ && body_->Alive(); }
  const std::shared_ptr<Body>& Shared() const { return body_; }
  friend bool operator==(const Function& a, const Function& b) {
    return (a.body_ ? a.body_->Identity() : nullptr) == (b.body_ ? b.body_->Identity() : nullptr);
  }

 private:
  std::shared_ptr<Body> body_;
};

// A list that is shared, not copied: it has values of its own, or is a live view of a list inside the program.
struct List {
  virtual ~List() = default;
  virtual int Count() const = 0;
  virtual Value Get(int index) const = 0;  // from 0; none outside the list
  virtual void Set(int index, const Value& value) = 0;
  virtual void Insert(int index, const Value& value) = 0;
  virtual void Remove(int index) = 0;
  // For maps inside the program, and for script tables, which are list and map in one. A plain list has no named
  // members.
  virtual Value Find(const Value& key) const;
  virtual void Assign(const Value& key, const Value& value);
  virtual bool HasNames() const { return false; }
  virtual std::shared_ptr<Map> ToMap() const { return nullptr; }
  // Ties a view to the object that its list is part of: when the object is destroyed, the view becomes empty.
  virtual void LieInside(const Ref<Object>&) {}
  // Two views of one list are equal.
  virtual const void* Identity() const { return this; }
};

// An instance of a described class that is not an Object, shared by all who hold the value.
struct Record {
  std::shared_ptr<void> data;
  const TypeInfo* type = nullptr;
  // The object that the record is part of, if any. When it is destroyed, the record is gone too.
  Ref<Object> owner;
  bool owned = false;

  void* Get() const { return owned && !owner ? nullptr : data.get(); }
  bool operator==(const Record& other) const { return Get() == other.Get(); }
};

// Points there without keeping anything alive.
inline std::shared_ptr<void> Borrowed(void* place) { return {std::shared_ptr<void>(), place}; }

class Value {
 public:
  enum class Kind {
    None,
    Bool,
    Number,
    Integer,
    Text,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Color,
    Object,
    Record,
    List,
    Map,
    Function,
    Tuple
  };
  using Tuple = std::shared_ptr<std::vector<Value>>;

  Value() = default;
  Value(std::nullptr_t) {}
  template <std::same_as<bool> T>
  Value(T value) : data_(value) {}
  template <PlainNumber T>
  Value(T value) {
    // 64-bit integers keep all their digits; other numbers are stored as double.
    if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
      data_ = static_cast<int64_t>(value);
    else
      data_ = static_cast<double>(value);
  }
  template <Enumeration T>
  Value(T value) : data_(static_cast<double>(static_cast<int64_t>(value))) {}
  Value(const char* text) : data_(std::string(text)) {}
  Value(std::string text) : data_(std::move(text)) {}
  Value(std::string_view text) : data_(std::string(text)) {}
  Value(Vector2 value) : data_(value) {}
  Value(Vector3 value) : data_(value) {}
  Value(Vector4 value) : data_(value) {}
  Value(Quaternion value) : data_(value) {}
  Value(Color value) : data_(value) {}
  Value(Object* object) {
    if (object) data_ = Ref<Object>(object);
  }
  Value(Record record) : data_(std::move(record)) {}
  Value(std::shared_ptr<List> list) : data_(std::move(list)) {}
  Value(std::shared_ptr<Map> map) : data_(std::move(map)) {}
  Value(Function function) {
    if (function) data_ = std::move(function);
  }
  Value(Tuple results) : data_(std::move(results)) {}
  static Value ListOf(std::vector<Value> items);

  Kind GetKind() const { return static_cast<Kind>(data_.index()); }
  bool Is(Kind kind) const { return GetKind() == kind; }
  // A destroyed object counts as none.
  bool IsNone() const;
  bool IsNumber() const { return Is(Kind::Number) || Is(Kind::Integer); }
  const char* KindName() const;

  template <class T>
  const T* If() const {
    return std::get_if<T>(&data_);
  }

  // Converts by the rules of ValueTraits (include engine/Types.h). To throws ConversionError when the value does not
  // fit; Or then gives `otherwise`.
  template <class T>
  T To() const;
  template <class T>
  T Or(T otherwise) const;

  bool HasNames() const;
  // The named members in a stable order; none when the value has no names.
  std::shared_ptr<Map> ToMap() const;
  // A member of a map or an element of a list; none when it is missing or the value is neither.
  Value operator[](std::string_view key) const;
  Value operator[](int index) const;
  int Count() const;

  bool operator==(const Value& other) const;
  // For messages: texts plain, booleans "True" and "False", numbers with all their digits.
  std::string ToText() const;

 private:
  std::variant<std::monostate, bool, double, int64_t, std::string, Vector2, Vector3, Vector4, Quaternion, Color,
               Ref<Object>, Record, std::shared_ptr<List>, std::shared_ptr<Map>, Function, Tuple>
      data_;
};

// Entries keep the order in which they were added. Keys are texts or numbers.
struct Map {
  std::vector<std::pair<Value, Value>> entries;

  const Value* Find(const Value& key) const;
  const Value* Find(std::string_view key) const;
  void Set(Value key, Value value);
};

struct ValueList : List {
  std::vector<Value> items;
  ValueList() = default;
  explicit ValueList(std::vector<Value> values) : items(std::move(values)) {}
  int Count() const override { return static_cast<int>(items.size()); }
  Value Get(int index) const override { return index >= 0 && index < Count() ? items[index] : Value(); }
  void Set(int index, const Value& value) override { items.at(index) = value; }
  void Insert(int index, const Value& value) override {
    items.insert(items.begin() + std::clamp(index, 0, Count()), value);
  }
  void Remove(int index) override {
    if (index >= 0 && index < Count()) items.erase(items.begin() + index);
  }
};

template <class... Args>
Value Function::operator()(const Args&... args) const {
  const Value values[] = {Value(args)..., Value()};
  return Call(Arguments(values, sizeof...(Args)));
}

}  // namespace engine
