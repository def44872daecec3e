#include "engine/Material.h"

#include <algorithm>

#include "engine/Bundle.h"
#include "engine/TemplateData.h"
#include "engine/Types.h"

namespace engine {

int Material::Queue() const {
  if (queue != 0) return queue;
  return shader == "Transparent" || shader == "Additive" || shader == "Water" ? kTransparentQueue : kOpaqueQueue;
}

namespace {
template <class T>
auto Find(T& list, const std::string& property) {
  return std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.first == property; });
}
template <class T, class V>
void Put(T& list, const std::string& property, V value) {
  auto found = Find(list, property);
  if (found == list.end())
    list.emplace_back(property, std::move(value));
  else
    found->second = std::move(value);
}
}  // namespace

void Material::SetColor(const std::string& property, Color value) {
  if (property == "_Color")
    color = value;
  else
    Put(values_, property, Vector4{value.r, value.g, value.b, value.a});
}
Color Material::GetColor(const std::string& property) const {
  if (property == "_Color") return color;
  auto found = Find(values_, property);
  return found == values_.end() ? Color{} : Color{found->second.x, found->second.y, found->second.z, found->second.w};
}
void Material::SetFloat(const std::string& property, float value) { Put(values_, property, Vector4{value, 0, 0, 0}); }
float Material::GetFloat(const std::string& property) const {
  auto found = Find(values_, property);
  return found == values_.end() ? 0 : found->second.x;
}
void Material::SetTexture(const std::string& property, Texture* value) {
  if (property == "_MainTex")
    texture = value;
  else
    Put(textures_, property, Ref<Texture>(value));
}
Texture* Material::GetTexture(const std::string& property) const {
  if (property == "_MainTex") return texture;
  auto found = Find(textures_, property);
  return found == textures_.end() ? nullptr : found->second.Get();
}
bool Material::HasProperty(const std::string& property) const {
  return property == "_Color" || property == "_MainTex" || Find(values_, property) != values_.end() ||
         Find(textures_, property) != textures_.end();
}

Material* Material::Clone() const {
  auto* copy = new Material;
  copy->name = name;
  copy->shader = shader;
  copy->queue = queue;
  copy->color = color;
  copy->emission = emission;
  copy->gloss = gloss;
  copy->texture = texture;
  copy->scale = scale;
  copy->offset = offset;
  copy->doubleSided = doubleSided;
  copy->values_ = values_;
  copy->textures_ = textures_;
  return copy;
}

void DescribeMaterials() {
  Describe<Material>("Material", "Asset")
      .Field("shader", &Material::shader)
      .Field("queue", &Material::queue)
      .Field("color", &Material::color)
      .Field("emission", &Material::emission)
      .Field("gloss", &Material::gloss)
      .Field("texture", &Material::texture)
      .Field("scale", &Material::scale)
      .Field("offset", &Material::offset)
      .Field("doubleSided", &Material::doubleSided)
      .Operation("SetColor", &Material::SetColor)
      .Operation("SetFloat", &Material::SetFloat)
      .Operation("SetTexture", &Material::SetTexture);
  // Its fields by name, as the parts of a template are.
  RegisterAssetKind({"material", &TypeOf<Material>(),
                     [](std::span<const uint8_t> bytes, const Bundle& bundle, const std::string& name) -> Object* {
                       TemplateData fields = TemplateData::Read(bytes);
                       auto* material = new Material;
                       try {
                         ApplyFields(*material, fields.placement, bundle.name + ":" + name);
                       } catch (...) {
                         DestroyNow(material);
                         throw;
                       }
                       return material;
                     }});
}

}  // namespace engine
