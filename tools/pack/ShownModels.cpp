/*
 * Walks a tree of objects and calls back once for each part of each mesh that a renderer shows.
 * Placements are multiplied on the way down, so a part arrives with its full matrix. Meshes are
 * read through the packer at first use and kept by name until the destructor, so the reference in
 * a part must not outlive this object. Meshes and materials must have been packed before, because
 * Find throws otherwise.
 */
#include "ShownModels.h"

#include <algorithm>

#include "engine/Types.h"

using namespace engine;

namespace pack {

ShownModels::~ShownModels() {
  for (auto& [name, mesh] : meshes_) DestroyNow(mesh);
}

void ShownModels::ForEach(const TemplateData& node, const Matrix4& above,
                          const std::function<void(const ShownPart&)>& call) {
  // An inactive object hides its children too.
  if (!node.active) return;
  Vector3 at, angles, scale = kOne;
  for (auto& [name, value] : node.placement) {
    if (name == "localPosition") at = value.To<Vector3>();
    if (name == "localEulerAngles") angles = value.To<Vector3>();
    if (name == "localScale") scale = value.To<Vector3>();
  }
  // The parent's matrix stands on the left, so a child's own placement applies first.
  Matrix4 place = above * Matrix4::TRS(at, Quaternion::Euler(angles), scale);
  for (const auto& part : node.components)
    if (part.type == "MeshRenderer") Show(part, place, call);
  for (const TemplateData& child : node.children) ForEach(child, place, call);
}

void ShownModels::Show(const TemplateData::Part& renderer, const Matrix4& place,
                       const std::function<void(const ShownPart&)>& call) {
  AssetReference name;
  std::vector<AssetReference> materials;
  Color tint;
  float from = 0, to = 1e9f;
  bool castsShadow = true;
  for (auto& [field, value] : renderer.fields) {
    if (field == "mesh") name = value.To<AssetReference>();
    if (field == "sharedMaterials")
      for (int i = 0; i < value.Count(); ++i) materials.push_back(value[i].To<AssetReference>());
    if (field == "tint") tint = value.To<Color>();
    if (field == "showFrom") from = value.To<float>();
    if (field == "showTo") to = value.To<float>();
    if (field == "castShadows") castsShadow = value.To<bool>();
  }
  // Without materials nothing is shown, and the mesh is not even looked up.
  if (materials.empty()) return;
  auto& mesh = meshes_[name.ToText()];
  if (!mesh) mesh = Mesh::Read(packer_.Find(name, "mesh"));
  for (int i = 0; i < mesh->PartCount(); ++i) {
    ShownPart shown{*mesh, i, place, tint, "Lit", {}, from, to, castsShadow};
    // The last material serves all remaining parts: with two materials and four parts, the parts
    // take 0, 1, 1, 1.
    const AssetReference& material = materials[std::min(static_cast<size_t>(i), materials.size() - 1)];
    for (auto& [field, value] : TemplateData::Read(packer_.Find(material, "material")).placement) {
      if (field == "shader") shown.shader = value.ToText();
      if (field == "texture") shown.picture = value.To<AssetReference>();
    }
    call(shown);
  }
}

}  // namespace pack
