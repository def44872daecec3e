// The shaders that bundles' materials name, and replacements for those that a device draws badly.
#pragma once

#include <string>

#include "engine/Material.h"

namespace resource {

struct ShaderManager {
  // Before this call no shader is found, except those given to Add.
  static void Init();
  static void Add(const engine::Shader* shader);
  static const engine::Shader* Find(const std::string& name, bool change_name);
  static std::string ChangeName(const std::string& name);
  static engine::Material* CreateMaterial(const std::string& shader_name);

  // Whether this device may draw surfaces with holes.
  static bool CanUseCutout();
  static const std::string& GetOpenGLVersion();
  static bool IsPropertyBlockModifyMaterial(const engine::Shader& shader);
};

}  // namespace resource
