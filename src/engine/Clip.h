// What an animator plays: clips, and the states between which it goes.
#pragma once

#include <string>
#include <vector>

#include "engine/CheckedEnum.h"
#include "engine/Curve.h"
#include "engine/Types.h"

namespace engine {

// Name of a state or parameter as a number. Code that uses a name often can keep the number and look it up only once.
struct NameHash {
  int value = 0;
  NameHash() = default;
  NameHash(int number) : value(number) {}
  NameHash(std::string_view name);
  NameHash(const std::string& name) : NameHash(std::string_view(name)) {}
  NameHash(const char* name) : NameHash(std::string_view(name)) {}
  bool operator==(const NameHash&) const = default;
};
template <>
struct ValueTraits<NameHash> {
  static const char* Name() { return "name"; }
  static Value To(NameHash name) { return name.value; }
  static Fit Fits(const Value& value) { return value.IsNumber() || value.Is(Value::Kind::Text) ? GoodFit : NoFit; }
  static NameHash From(const Value& value) {
    return value.IsNumber() ? NameHash(value.To<int>()) : NameHash(value.To<std::string>());
  }
};

// The curves that move one field of a node below the animator's object.
struct ClipTrack {
  std::string node;       // its path; empty for the animator's own object
  std::string component;  // by the name of its class
  std::string field;
  Records<Curve> parts;  // one for each number of the field; where a curve is empty, that number is left alone
};

// Calls an operation of the components beside the animator.
struct ClipCall {
  float time = 0;
  std::string operation;
  Value argument;
};

class Clip : public Asset {
 public:
  float length = 1;  // seconds
  bool loop = false;
  Records<ClipTrack> tracks;
  Records<ClipCall> calls;
};

struct AnimatorParameter {
  enum Kind { Float, Int, Bool, Trigger };
  std::string name;
  Kind kind = Float;
  float value = 0;  // initial value
};

struct AnimatorState {
  struct Motion {
    Ref<Clip> clip;
    float at = 0;  // value of the parameter at which this clip plays unmixed
  };
  std::string name;
  std::string blend;  // the parameter that mixes the clips; empty with a single clip
  Records<Motion> clips;
  float speed = 1;
};

struct AnimatorTransition {
  struct Condition {
    enum Test { On, Off, Above, Below, Is, IsNot };
    std::string parameter;
    Test test = On;
    float value = 0;
  };
  std::string from, to;     // an empty `from` means any state
  Records<Condition> when;  // all must hold
  float after = 0;          // the part of the state that must have played; 1 is its end
  float fade = 0;           // seconds
};

template <>
struct ValueTraits<AnimatorParameter::Kind> : CheckedEnum<AnimatorParameter::Trigger> {};
template <>
struct ValueTraits<AnimatorTransition::Condition::Test> : CheckedEnum<AnimatorTransition::Condition::IsNot> {};

class AnimatorController : public Asset {
 public:
  Records<AnimatorParameter> parameters;
  Records<AnimatorState> states;  // the first one is the initial state
  Records<AnimatorTransition> transitions;
};

void DescribeClips();

}  // namespace engine
