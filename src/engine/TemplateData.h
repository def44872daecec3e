// A tree of objects as content describes it: what the packer writes and the program builds templates and scenes from.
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
struct Scene;

// Another object of the same tree, by its path from the root; "" is the root itself. Where a component is wanted, the
// object's component of that type is meant.
struct LocalReference {
  std::string path;
};

struct TemplateData {
  struct Part {
    std::string type;
    bool enabled = true;
    std::vector<std::pair<std::string, Value>> fields;
    std::string source;  // file and line, while packing
  };
  std::string name, tag;
  int layer = 0;
  bool active = true;
  bool rect = false;
  // Members of the transform by their described names, in order.
  std::vector<std::pair<std::string, Value>> placement;
  std::vector<Part> components;
  std::vector<TemplateData> children;
  std::string source;

  Bytes Write() const;
  // Throws when the bytes are damaged.
  static TemplateData Read(std::span<const uint8_t> bytes);
};

// A scene's content: the children are its roots.
class SceneAsset : public Asset {
 public:
  TemplateData content;
};

// Sets every field through the class descriptions. An unknown class, field or a value that does not fit throws, with
// the place in the sources when it is known, else with `where`. Assets that are missing are error lines, not failures.
SceneObject* BuildTemplate(const TemplateData& data, const std::string& where);

// Sets fields of any described object by name; references to assets are resolved.
void ApplyFields(Object& object, const std::vector<std::pair<std::string, Value>>& fields, const std::string& where);

// A kind of asset whose bytes are its fields by name, as the parts of a template are.
void RegisterDescribedAsset(const char* kind, const TypeInfo& type);

// Records that stand for objects until a template is built.
void DescribeReferences();

}  // namespace engine
