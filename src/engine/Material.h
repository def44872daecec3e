// How a surface looks: a shader by name, and its properties by name.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Texture.h"

namespace engine {

// The shaders there are: "Lit", "Unlit", "Transparent" (lit, blended), "Additive", "Water". Any other name is drawn
// lit.
class Material : public Asset {
 public:
  static constexpr int kOpaqueQueue = 2000, kTransparentQueue = 3000;

  std::string shader = "Lit";
  int queue = 0;  // 0: as the shader says
  Color color;
  Color emission{0, 0, 0, 1};
  float gloss = 0;  // 0 dull to 1
  Ref<Texture> texture;
  Vector2 scale{1, 1}, offset;
  bool doubleSided = false;

  int Queue() const;
  bool IsTransparent() const { return Queue() >= kTransparentQueue; }

  // Beside the fields above ("_Color", "_MainTex"), for code that addresses properties by name.
  void SetColor(const std::string& property, Color value);
  Color GetColor(const std::string& property) const;
  void SetFloat(const std::string& property, float value);
  float GetFloat(const std::string& property) const;
  void SetTexture(const std::string& property, Texture* value);
  Texture* GetTexture(const std::string& property) const;
  bool HasProperty(const std::string& property) const;

  Material* Clone() const;

 private:
  std::vector<std::pair<std::string, Vector4>> values_;
  std::vector<std::pair<std::string, Ref<Texture>>> textures_;
};

void DescribeMaterials();

}  // namespace engine
