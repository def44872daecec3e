/*
 * Builds a character from a name of the form skeleton/body/number: it downloads a mesh and a
 * texture, copies the mesh's object and attaches an AnimatBehaviour. CollectAllItems sets the two
 * items that OnBuild and GetMaterial read, so it has to run first. The behaviour holds a shared
 * pointer to the bundle, which keeps the bundle and its materials alive and lets the static
 * functions find them from the scene object.
 */
#include "content/AnimatBundle.h"

#include "content/GameObjectCache.h"
#include "content/ShaderManager.h"
#include "core/Log.h"
#include "core/StringUtils.h"

using namespace engine;

namespace resource {

// The materials come from `new` in CreateMaterial and are kept in this cache, so they end with the
// bundle.
AnimatBundle::~AnimatBundle() {
  for (const auto& material : _materials) AssetDestroyer::Destroy(material);
}

static std::vector<std::string> PartsOf(const std::string& config, size_t least) {
  auto parts = StringUtils::Split(config, '/');
  // Callers index the parts without a test of their own and rely on this minimum.
  if (parts.size() < least) throw std::invalid_argument("no name of a character: " + config);
  return parts;
}

// "hero/coatm1/3" gives hero_coatm1.mesh and hero_coatm1_3.tex. If that texture is not known, the
// name becomes hero_coat_3.tex, while the mesh keeps its variant.
void AnimatBundle::GetMeshAndTexName(const std::string& config, std::string& mesh_name, std::string& tex_name) {
  auto parts = PartsOf(config, 3);
  std::string& body = parts[1];
  mesh_name = Format("{0}_{1}.mesh", parts[0], body);
  // Captures the body by reference, so the second call sees the shortened one.
  auto picture = [&] { return Format("{0}_{1}_{2}.tex", parts[0], body, parts[2]); };
  tex_name = picture();
  if ((!body.ends_with("m1") && !body.ends_with("m2")) || FileManager::HasFileInfo(tex_name)) return;
  // Erases both variants wherever they occur, not only at the end: "m1coatm2" becomes "coat".
  for (const char* variant : {"m2", "m1"})
    for (size_t at; (at = body.find(variant)) != body.npos;) body.erase(at, 2);
  tex_name = picture();
}

std::string AnimatBundle::GetSkeletonName(const std::string& config) { return PartsOf(config, 2)[0]; }

// Looks for the mesh only. A name with fewer than three parts throws instead of giving false.
bool AnimatBundle::IsMeshNameExist(const std::string& config) {
  std::string mesh, texture;
  GetMeshAndTexName(config, mesh, texture);
  return FileManager::HasFileInfo(mesh);
}

bool AnimatBundle::CollectAllItems() {
  std::string mesh, texture;
  GetMeshAndTexName(Config(), mesh, texture);
  mesh_item = AddDownload(mesh);
  tex_item = AddDownload(texture);
  return true;
}

Object* AnimatBundle::OnBuild() {
  // Null both for a missing item and for a main object of another type.
  auto* prefab = dynamic_cast<SceneObject*>(mesh_item ? mesh_item->MainObj() : nullptr);
  if (!prefab) return Log::LogError("no mainobj, config:{0}", Config()), nullptr;
  // The loaded object serves as a template, and everything below changes only the copy.
  SceneObject* copy = Instantiate(*prefab);
  InitGO(copy, true);
  auto* behaviour = copy->AddComponent<AnimatBehaviour>();
  behaviour->res_name = Config();
  behaviour->smr = copy->GetComponentInChildren<MeshRenderer>(true);
  // Works only while a shared_ptr owns the bundle; otherwise shared_from_this throws.
  behaviour->bundle = std::static_pointer_cast<AnimatBundle>(shared_from_this());
  return copy;
}

// ---- what it wears ----

std::shared_ptr<AnimatBundle> AnimatBundle::GetBundle(const SceneObject& go) {
  auto* behaviour = go.GetComponent<AnimatBehaviour>();
  return behaviour ? behaviour->bundle : nullptr;
}

void AnimatBundle::SetMaterial(const SceneObject& go, MaterialQuality quality) {
  auto* behaviour = go.GetComponent<AnimatBehaviour>();
  // An object that was not built here, or has no renderer, is left as it is.
  if (behaviour && behaviour->smr && behaviour->bundle)
    behaviour->smr->sharedMaterials = {behaviour->bundle->GetMaterial(quality)};
}

Material* AnimatBundle::GetMaterial(MaterialQuality quality) {
  struct Row {
    const char* prefix;
    const Shader* shader;
  };
  constexpr char kZTest[] = "Transparent/ZTest (Double Side)";
  // In the order of MaterialQuality. The shaders are looked up once, at the first call for any
  // bundle, and the result is kept, so ShaderManager must be ready by then.
  static const Row rows[] = {
      {"Animat-low", ShaderManager::Find(kZTest, true)},
      {"Animat-hi", ShaderManager::Find("Transparent/Cutout/Diffuse (Double Side)", true)},
      {"Animat-alpha", ShaderManager::Find(kZTest, false)},
  };
  auto index = static_cast<size_t>(quality);
  if (index >= std::size(rows)) return nullptr;
  auto& material = _materials[index];
  // Made at the first request and then shared by all objects of this bundle with the same quality.
  // The texture is the one present at that moment.
  if (!material)
    material = CreateMaterial(rows[index].prefix, rows[index].shader,
                              dynamic_cast<Texture*>(tex_item ? tex_item->MainObj() : nullptr));
  return material;
}

Material* AnimatBundle::CreateMaterial(const char* prefix, const Shader* shader, Texture* texture) const {
  auto* material = new Material;
  material->name = prefix + Config();
  material->shader = shader;
  material->texture = texture;
  return material;
}

static const Description kAnimatTypes([] {
  Describe<AnimatBehaviour>("resource.AnimatBehaviour", "Component")
      .Field("res_name", &AnimatBehaviour::res_name)
      .Field("smr", &AnimatBehaviour::smr)
      .ReadOnly("bundle", &AnimatBehaviour::bundle);
});

}  // namespace resource
