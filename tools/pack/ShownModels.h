// The models that objects show, for photographs and shades that are made while packing.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "Packer.h"
#include "engine/Mesh.h"

namespace pack {

// The part of a model that has one material, with its place.
struct ShownPart {
  const engine::Mesh& mesh;
  int part;
  engine::Matrix4 place;
  engine::Color tint;
  std::string shader;
  engine::AssetReference picture;  // nameless without one
  float from, to;                  // metres between which it is shown
  bool castsShadow;
};

class ShownModels {
 public:
  explicit ShownModels(Packer& packer) : packer_(packer) {}
  ShownModels(const ShownModels&) = delete;
  ~ShownModels();

  // Calls back for the models of an object and all objects below it.
  void ForEach(const engine::TemplateData& node, const engine::Matrix4& above,
               const std::function<void(const ShownPart&)>& call);

 private:
  void Show(const engine::TemplateData::Part& renderer, const engine::Matrix4& place,
            const std::function<void(const ShownPart&)>& call);

  Packer& packer_;
  std::map<std::string, engine::Mesh*> meshes_;
};

}  // namespace pack
