// A character that is made from two files, a shape and a picture: "hero/body/red" is the shape "hero_body.mesh" with
// the picture "hero_body_red.tex".
#pragma once

#include "content/BaseBundle.h"
#include "engine/Renderer.h"

namespace resource {

enum class MaterialQuality { Low, High, Alpha };

class AnimatBundle : public BaseBundle {
 public:
  static constexpr char kKind[] = "AnimatBundle";
  AnimatBundle(const std::string& config, bool is_fastest) : BaseBundle(config, is_fastest, true) {}
  ~AnimatBundle() override;
  const char* Kind() const override { return kKind; }

  // Variants whose second part ends in "m1" or "m2" may use the picture of the plain variant.
  static void GetMeshAndTexName(const std::string& config, std::string& mesh_name, std::string& tex_name);
  static std::string GetSkeletonName(const std::string& config);
  static bool IsMeshNameExist(const std::string& config);
  std::string MeshName() const { return mesh_item ? mesh_item->BaseName() : ""; }

  // The bundle from which this character was built.
  static std::shared_ptr<AnimatBundle> GetBundle(const engine::SceneObject& go);
  static void SetMaterial(const engine::SceneObject& go, MaterialQuality quality);
  engine::Material* GetMaterial(MaterialQuality quality);
  // A material that bears the prefix and the bundle's name, and belongs to the caller.
  engine::Material* CreateMaterial(const char* prefix, const engine::Shader* shader, engine::Texture* texture) const;
  static bool ChangeToAlpha(engine::Renderer&) { return false; }

 protected:
  bool CollectAllItems() override;
  engine::Object* OnBuild() override;

 private:
  std::shared_ptr<DownloadItem> mesh_item, tex_item;
  engine::Ref<engine::Material> _materials[3];  // by quality
};

// Added to every character, to find its bundle again and to keep its files loaded as long as the character exists.
class AnimatBehaviour : public engine::Component {
 public:
  std::string res_name;
  engine::Ref<engine::MeshRenderer> smr;
  std::shared_ptr<AnimatBundle> bundle;
};

}  // namespace resource
