// The models that objects show, for what looks at them while packing: photographs, and the shades that they throw.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "Packer.h"
#include "engine/Mesh.h"

namespace pack {

// One material's part of a model, where it stands.
struct ShownPart {
  const engine::Mesh& mesh;
  int part;
  engine::Matrix4 place;
  engine::Color tint;
  std::string shader;
  float from, to;  // metres between which it is shown
};

class ShownModels {
 public:
  explicit ShownModels(const Packer& packer) : packer_(packer) {}
  ShownModels(const ShownModels&) = delete;
  ~ShownModels();

  // Of an object and all below it.
  void ForEach(const engine::TemplateData& node, const engine::Matrix4& above,
               const std::function<void(const ShownPart&)>& call);

 private:
  void Show(const engine::TemplateData::Part& renderer, const engine::Matrix4& place,
            const std::function<void(const ShownPart&)>& call);
  std::string ShaderOf(const engine::AssetReference& material) const;

  const Packer& packer_;
  std::map<std::string, engine::Mesh*> meshes_;
};

}  // namespace pack
