// A value of any kind that content, scripts, interface events and animation clips exchange with the program.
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

// A bool is no number, and neither is an enum.
template <class T>
concept PlainNumber = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;
template <class T>
concept Enumeration = std::is_enum_v<T>;

// What was given does not fit what is asked for.
struct ConversionError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A function of the program or of a script. Compared by identity, so that a handler can be found again and removed.
class Function {
 public:
  struct Body {
    virtual ~Body() = default;
    virtual Value Call(Arguments arguments) = 0;
    // False once the script state it belonged to is closed; a call is then a line in the console and gives none.
    virtual bool Alive() const { return true; }
    virtual const void* Identity() const { return this; }
  };

  Function() = default;
  Function(std::nullptr_t) {}
  explicit Function(std::shared_ptr<Body> body) : body_(std::move(body)) {}
  // From anything that can be called with Arguments and returns a Value.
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

// A list by reference: its own values, or a live view of a list inside the program.
struct List {
  virtual ~List() = default;
  virtual int Count() const = 0;
  virtual Value Get(int index) const = 0;  // 0-based; outside of the list: none
  virtual void Set(int index, const Value& value) = 0;
  virtual void Insert(int index, const Value& value) = 0;
  virtual void Remove(int index) = 0;
  // A table of a script is list and map in one; a plain list has no named members.
  virtual Value Find(const Value& key) const;
  virtual void Assign(const Value& key, const Value& value);
  virtual std::shared_ptr<Map> ToMap() const { return nullptr; }
  // A view of what lies inside an object is empty once the object has gone.
  virtual void LieInside(const Ref<Object>&) {}
};

// A plain class of the program that is no Object, shared with whoever holds the value.
struct Record {
  std::shared_ptr<void> data;
  const TypeInfo* type = nullptr;
  // Set when the record lies inside an Object: it is gone together with it.
  Ref<Object> owner;
  bool owned = false;

  void* Get() const { return owned && !owner ? nullptr : data.get(); }
  bool operator==(const Record& other) const { return Get() == other.Get(); }
};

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
    // 64-bit integers are kept whole; everything smaller is a plain number.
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

  // Conversions by the rules of ValueTraits; needs engine/Types.h. To throws ConversionError, Or gives `otherwise`.
  template <class T>
  T To() const;
  template <class T>
  T Or(T otherwise) const;

  // What this holds by name, in a stable order; none when it is no map.
  std::shared_ptr<Map> ToMap() const;
  // Members of maps and elements of lists; none when missing or when this is neither.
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

// Entries keep the order in which they were added; keys are texts or numbers.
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
