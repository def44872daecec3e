// How a surface looks: a shader, and its properties by name.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Shader.h"
#include "engine/Texture.h"

namespace engine {

class Material : public Asset {
 public:
  const Shader* shader = Shader::Find("Lit");  // without a shader nothing is drawn
  int queue = 0;                               // order of drawing; 0: the shader's own
  Color color;
  Color blend{0, 0, 0, 0};  // laid over colour and picture; its alpha is its strength
  float alpha = 1;          // multiplied with the colour's alpha, where the surface is transparent
  Color emission{0, 0, 0, 1};
  float gloss = 0;  // 0 dull to 1
  Ref<Texture> texture;
  Vector2 scale{1, 1}, offset;
  bool doubleSided = false;

  int Queue() const { return queue != 0 || !shader ? queue : shader->queue; }

  // Access to the fields above by the shaders' names for them ("_Color", "_ColorLerp", "_MainTex"). Values of other
  // names are kept but not drawn.
  void SetColor(const std::string& property, Color value);
  Color GetColor(const std::string& property) const;
  void SetFloat(const std::string& property, float value);
  float GetFloat(const std::string& property) const;
  void SetTexture(const std::string& property, Texture* value);
  Texture* GetTexture(const std::string& property) const;
  bool HasProperty(const std::string& property) const;

  Material* Clone() const;

 private:
  std::vector<std::pair<std::string, Color>> values_;
  std::vector<std::pair<std::string, Ref<Texture>>> textures_;
};

void DescribeMaterials();

}  // namespace engine
