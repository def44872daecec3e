// The shaders that materials can name, one row each.
#pragma once

#include <span>
#include <string_view>

#include "engine/Convert.h"

namespace engine {

enum class Blending { None, Mix, Add };
enum class Depth {
  Hides,   // hides what is behind it, and can be hidden
  Hidden,  // can be hidden, but hides nothing
  Lies,    // a decal: drawn slightly in front of the surface it lies on
};

struct Shader {
  // For effects on whole pictures, which no surface can have.
  static constexpr int kPictureQueue = 0;
  // Things with a higher queue are transparent: they are drawn after the solid ones, from far to near.
  static constexpr int kSeeThroughQueue = 2500;

  const char* name;     // the name that materials use
  const char* program;  // words that switch on parts of the surface program
  int queue;            // lower numbers are drawn first; a material may override it
  Blending blending;    // in a transparent queue, None is drawn as Mix
  Depth depth;
  bool doubleSided = false;      // true overrides the material
  const char* second = nullptr;  // the material's name for a picture that the program takes beside the usual one

  // Whether the light of the scene changes its colours.
  bool IsLit() const { return std::string_view(program).find("LIT") != std::string_view::npos; }
  static std::span<const Shader> All();
  // None when there is no such shader.
  static const Shader* Find(std::string_view name);
};

// Content and scripts name a shader as text, or give none; an unknown name is an error.
template <>
struct ValueTraits<const Shader*> {
  static const char* Name() { return "shader"; }
  static Value To(const Shader* shader) { return shader ? Value(std::string(shader->name)) : Value(); }
  static Fit Fits(const Value& value) {
    return value.Is(Value::Kind::Text) ? GoodFit : value.IsNone() ? LooseFit : NoFit;
  }
  static const Shader* From(const Value& value);
};

}  // namespace engine
