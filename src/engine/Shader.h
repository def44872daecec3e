// The ways in which a surface can be drawn, one row each.
#pragma once

#include <span>
#include <string_view>

#include "engine/Convert.h"

namespace engine {

enum class Blending { None, Mix, Add };
enum class Depth {
  Hides,   // and is hidden
  Hidden,  // by what is solid, and hides nothing
  Lies,    // on a surface, which it must not sink into
};

struct Shader {
  // From here on things are drawn from far to near, over what is solid.
  static constexpr int kSeeThroughQueue = 2500;

  const char* name;     // as materials say it
  const char* program;  // the words that the surface program is built with
  int queue;            // what has a lower number is drawn first; a material may have its own
  Blending blending;    // None still mixes in a material that is drawn among what one sees through
  Depth depth;
  bool doubleSided = false;  // whatever the material says

  static std::span<const Shader> All();
  // None: there is no such shader.
  static const Shader* Find(std::string_view name);
};

// Content and scripts name it; a name without a row is an error.
template <>
struct ValueTraits<const Shader*> {
  static const char* Name() { return "shader"; }
  static Value To(const Shader* shader) { return shader ? Value(std::string(shader->name)) : Value(); }
  static Fit Fits(const Value& value) { return value.Is(Value::Kind::Text) ? GoodFit : NoFit; }
  static const Shader* From(const Value& value);
};

}  // namespace engine
