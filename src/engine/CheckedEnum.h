// For enumerations that content gives by number: a number that names none of them is refused, because the program may
// take any other value for impossible.
#pragma once

#include "engine/Types.h"

namespace engine {

// To be derived from by the ValueTraits of the enumeration, whose values run from 0 to `last`.
template <auto last>
struct CheckedEnum {
  using T = decltype(last);
  using Number = ValueTraits<int>;
  static const char* Name() { return "enum"; }
  static Value To(T value) { return value; }
  static Fit Fits(const Value& value) { return Number::Fits(value); }
  static T From(const Value& value) {
    int number = Number::From(value);
    if (number < 0 || number > static_cast<int>(last))
      throw ConversionError("there is no kind " + std::to_string(number) + ", the last one is " +
                            std::to_string(static_cast<int>(last)));
    return static_cast<T>(number);
  }
};

}  // namespace engine
