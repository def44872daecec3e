// A tree of objects as content describes it. The packer writes it; the program builds templates and scenes from it.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Object.h"
#include "engine/Value.h"

namespace engine {

class SceneObject;
class TypeInfo;

// Refers to another object of the same tree by its path from the root; "" is the root itself. For a field that takes a
// component, it means that object's component of the right type.
struct LocalReference {
  std::string path;
};

struct TemplateData {
  struct Part {
    std::string type;
    bool enabled = true;
    std::vector<std::pair<std::string, Value>> fields;
    std::string source;  // file and line in the content's sources; for messages of the packer
  };
  std::string name, tag;
  int layer = 0;
  bool active = true;
  bool rect = false;
  // Fields of the transform by name, in the order in which they are set.
  std::vector<std::pair<std::string, Value>> placement;
  std::vector<Part> components;
  std::vector<TemplateData> children;
  std::string source;

  Bytes Write() const;
  // Throws when the bytes are damaged.
  static TemplateData Read(std::span<const uint8_t> bytes);
};

// A scene as an asset: the children of `content` are the scene's roots.
class SceneAsset : public Asset {
 public:
  TemplateData content;
};

// Builds the objects and sets their fields. An unknown class or field, or a value that does not fit, throws an error
// with its place in the sources if known, else with `where`. Missing assets are only error lines.
SceneObject* BuildTemplate(const TemplateData& data, const std::string& where);

// Sets fields of any described object by name; references to assets are resolved.
void ApplyFields(Object& object, const std::vector<std::pair<std::string, Value>>& fields, const std::string& where);

// Registers a kind of asset that is stored as its fields by name, like the components of a template.
void RegisterDescribedAsset(const char* kind, const TypeInfo& type);

// Describes AssetReference and LocalReference, which stand for assets and objects until a template is built.
void DescribeReferences();

}  // namespace engine
