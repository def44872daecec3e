// Fills numbered places in texts: "{0:d3}", "{1,8:N2}", "{2:yyyy-MM-dd}". Double braces give a single one. The result
// does not depend on the device's language.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/Value.h"

struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Throws FormatError for a place without an argument or without its closing brace. The format may come from data files.
std::string FormatText(std::string_view format, engine::Arguments arguments);

template <class... Args>
std::string Format(std::string_view format, const Args&... arguments) {
  const engine::Value values[] = {engine::Value(arguments)..., engine::Value()};
  return FormatText(format, {values, sizeof...(Args)});
}
