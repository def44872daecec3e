// Lets scripts start routines that the program returns, and wait for its operations.
#pragma once

#include "engine/AsyncOperation.h"
#include "engine/Routine.h"
#include "engine/Types.h"

namespace engine {

// The routine is moved into the value, and moved out again by whoever runs it.
template <>
struct ValueTraits<Routine> {
  static const char* Name() { return "routine"; }
  static Value To(const Routine& value) {
    return Record{std::make_shared<Routine>(std::move(const_cast<Routine&>(value))), &TypeOf<Routine>()};
  }
  static Fit Fits(const Value& value) { return Held(value) ? ExactFit : value.IsNone() ? LooseFit : NoFit; }
  static Routine From(const Value& value) {
    Routine* held = Held(value);
    if (!held && !value.IsNone()) ThrowMismatch(Name(), value);
    return held ? std::move(*held) : Routine();
  }
  static Routine* Held(const Value& value) {
    auto* record = value.If<Record>();
    return record && record->type == &TypeOf<Routine>() ? static_cast<Routine*>(record->Get()) : nullptr;
  }
};

// What a script may yield: nothing waits one frame, a number so many seconds, the text "EndOfFrame" until the picture
// is drawn, and a routine, handle or operation until it is done.
Yield YieldOf(const Value& value);

void DescribeRoutines();

}  // namespace engine
