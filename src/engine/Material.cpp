/*
 * Keeps the values of a material under the property names that shaders use. The names in kKnown
 * lead straight to fields such as color and blend, and "_MainTex" to texture; other names go into
 * the lists values_ and textures_. Setters and getters ask FindKnown first and turn to the lists
 * only when it finds nothing, so a value has one home. Clone copies the fields by their
 * description and the lists by hand.
 */
#include "engine/Material.h"

#include <algorithm>

#include "engine/TemplateData.h"
#include "engine/Types.h"

namespace engine {

namespace {
template <class T>
auto Find(T& list, const std::string& property) {
  return std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.first == property; });
}
// Replaces an entry that is there, so a name occurs once in its list and Find has a single answer.
template <class T, class V>
void Put(T& list, const std::string& property, V value) {
  auto found = Find(list, property);
  if (found == list.end())
    list.emplace_back(property, std::move(value));
  else
    found->second = std::move(value);
}

// A property that our shaders use: the field behind it, as one number or the parts of a colour.
struct Known {
  const char* property;
  // Returns an address instead of naming a member, because a property may begin inside a colour,
  // as "_ColorLerp" does at blend.a.
  float* (*first)(Material& material);
  // So many floats are used from that address on, which relies on r, g, b and a lying side by side
  // in this order.
  size_t count;
};
// "_ColorMod" and "_ColorLerp" split one field: the first three parts of blend and its last.
// "_Color" and "_TintColor" are two names for the same colour.
constexpr Known kKnown[] = {
    {"_Color", [](Material& m) { return &m.color.r; }, 4},
    {"_TintColor", [](Material& m) { return &m.color.r; }, 4},
    {"_ColorAlpha", [](Material& m) { return &m.alpha; }, 1},
    {"_ColorMod", [](Material& m) { return &m.blend.r; }, 3},
    {"_ColorLerp", [](Material& m) { return &m.blend.a; }, 1},
    {"_EmissionColor", [](Material& m) { return &m.emission.r; }, 4},
    {"_Shininess", [](Material& m) { return &m.gloss; }, 1},
};
// The cast lets const and other callers share one table; the const ones only read through the
// span. Empty means that the name is not in the table.
std::span<float> FindKnown(const Material& material, const std::string& property) {
  for (const Known& known : kKnown)
    if (property == known.property) return {known.first(const_cast<Material&>(material)), known.count};
  return {};
}
}  // namespace

void Material::SetColor(const std::string& property, Color value) {
  // Copies only as many parts as the property has: "_ColorMod" leaves blend.a alone.
  if (auto known = FindKnown(*this, property); !known.empty())
    std::copy_n(&value.r, known.size(), known.begin());
  else
    Put(values_, property, value);
}
// Parts that a property lacks, and names never set, keep what a new Color holds.
Color Material::GetColor(const std::string& property) const {
  Color value;
  if (auto known = FindKnown(*this, property); !known.empty())
    std::copy(known.begin(), known.end(), &value.r);
  else if (auto found = Find(values_, property); found != values_.end())
    value = found->second;
  return value;
}
// A known colour changes only in its first part. An unknown name shares its list with SetColor, so
// the number replaces a whole colour stored there and sits in r, where GetFloat looks.
void Material::SetFloat(const std::string& property, float value) {
  if (auto known = FindKnown(*this, property); !known.empty())
    known[0] = value;
  else
    Put(values_, property, Color{value, 0, 0, 0});
}
float Material::GetFloat(const std::string& property) const {
  if (auto known = FindKnown(*this, property); !known.empty()) return known[0];
  auto found = Find(values_, property);
  return found == values_.end() ? 0 : found->second.r;
}
// Null is stored like a texture, so HasProperty still finds the name afterwards.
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
  // Both the shader and its second name may be null, and a string must not be compared with null.
  const char* second = shader ? shader->second : nullptr;
  return property == "_MainTex" || (second && property == second) || !FindKnown(*this, property).empty() ||
         Find(values_, property) != values_.end() || Find(textures_, property) != textures_.end();
}

Material* Material::Clone() const {
  auto* copy = new Material;
  // Copies what DescribeMaterials lists. The two lists are not described, so they follow by hand,
  // as a new member without a description would have to.
  TypeOf<Material>().CopyFields(copy, this);
  copy->values_ = values_;
  copy->textures_ = textures_;
  return copy;
}

void DescribeMaterials() {
  // A field added here is also copied by Clone.
  Describe<Material>("Material", "Asset")
      .Field("shader", &Material::shader)
      .Field("queue", &Material::queue)
      .Field("color", &Material::color)
      .Field("blend", &Material::blend)
      .Field("alpha", &Material::alpha)
      .Field("emission", &Material::emission)
      .Field("gloss", &Material::gloss)
      .Field("texture", &Material::texture)
      .Field("scale", &Material::scale)
      .Field("offset", &Material::offset)
      .Field("doubleSided", &Material::doubleSided)
      .Operation("SetColor", &Material::SetColor)
      .Operation("SetFloat", &Material::SetFloat)
      .Operation("SetTexture", &Material::SetTexture);
  RegisterDescribedAsset("material", TypeOf<Material>());
}

}  // namespace engine
