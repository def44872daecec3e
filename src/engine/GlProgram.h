// Compiled shader programs, and their sources.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Math.h"

namespace engine {

class GlProgram {
 public:
  // `words` switch parts of the sources on. Throws the driver's message when they do not compile.
  GlProgram(std::string_view words, const char* vertex, const char* fragment);
  GlProgram(GlProgram&& other) noexcept;
  ~GlProgram();

  void Use() const;
  int operator[](const char* uniform);
  void Set(const char* uniform, const Matrix4& value);
  void Set(const char* uniform, Vector3 value);
  void Set(const char* uniform, Vector4 value);
  void Set(const char* uniform, Color value);  // without its alpha
  void Set(const char* uniform, float value);

  // What materials may set by name beside their fields: a number or a colour whose name begins with "_".
  struct Own {
    std::string name;
    int place;
    bool isNumber;
  };
  const std::vector<Own>& OwnValues() const { return own_; }

 private:
  void FindOwnValues();
  unsigned id_;
  std::vector<Own> own_;
  std::unordered_map<const char*, int> places_;  // keyed by address, because the names are literals
};

// Surfaces in the world. Words LIT, WATER, ADDITIVE and others come from the shader's row; GLOSSY and PLAIN (without a
// picture) from the material. DETAIL is Screen::shaderDetail: from 400 on, paint reflects, water stands in puddles
// and the ground is not plain.
extern const char kSurfaceVertex[], kSurfaceFragment[];
extern const char kSkyVertex[], kSkyFragment[];
extern const char kUiVertex[], kUiFragment[];
// Effects on whole pictures, by their words.
extern const char kPictureVertex[], kPictureFragment[];

}  // namespace engine
