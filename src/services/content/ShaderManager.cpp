/*
 * Keeps a table of shaders by name and answers requests from it, on demand with a replacement for
 * the requested one. Init fills the table and has to run before Find, which does not search the
 * engine itself. ChangeName picks the replacement, partly according to the graphics chip, and
 * CreateMaterial always goes through it.
 */
#include "content/ShaderManager.h"

#include <map>

#include "core/Log.h"
#include "engine/Device.h"

using engine::Shader;

namespace resource {

// All replacements that ChangeName can return are in this list. A new one needs an entry too, or
// Find will not get it from Init.
constexpr const char* sdr_names[] = {
    "Mobile/Diffuse",
    "Mobile/Diffuse (Double Side)",
    "Mobile/Particles/Multiply",
    "Mobile/Particles/Alpha Blended",
    "Mobile/Particles/Additive",
    "Mobile/Particles/Additive Offset",
    "Mobile/Particles/VertexLit Blended",
    "Particles/Additive",
    "Transparent/VertexLit",
    "Transparent/ZTest (Double Side)",
    "Transparent/Diffuse",
    "Transparent/Diffuse (Double Side)",
    "Transparent/Cutout/VertexLit",
    "Transparent/Cutout/Diffuse",
    "Transparent/Cutout/Diffuse (Double Side)",
    "Morvane/Terrain/FirstPass",
    "Morvane/Terrain/FirstPass2",
    "Morvane/Terrain/FirstPass3",
    "Unlit/Texture",
    "Unlit/Texture-Color",
    "UV Anim Add",
    "Anim GUI",
    "XShield",
    "XRay",
    "pilo/illum_nofog",
    "HeatDistort",
    "TestBed/Dissolve/Dissolve Diffuse",
    "Lines/Colored Blended",
};
constexpr char kZTest[] = "Transparent/ZTest (Double Side)", kCutoutVertexLit[] = "Transparent/Cutout/VertexLit",
               kCutout[] = "Transparent/Cutout/Diffuse", kCutoutDouble[] = "Transparent/Cutout/Diffuse (Double Side)";

static std::map<std::string, const Shader*> sdr_map;

void ShaderManager::Init() {
  for (const char* name : sdr_names)
    if (const Shader* shader = Shader::Find(name))
      Add(shader);
    else
      Log::LogError("ShaderManage.Init, lost shader:{0}", name);
}

// The key is the shader's own name; a second shader of that name replaces the first.
void ShaderManager::Add(const Shader* shader) { sdr_map[shader->name] = shader; }

const Shader* ShaderManager::Find(const std::string& name, bool change_name) {
  std::string wanted = change_name ? ChangeName(name) : name;
  if (auto found = sdr_map.find(wanted); found != sdr_map.end()) return found->second;
  // The log shows the name after the change, which may differ from the one in the caller's data.
  Log::LogError("Lost shader name:{0}", wanted);
  return nullptr;
}

// Names are matched whole, and the result is not changed a second time. The four transparent
// shaders are treated as one family: where cutout can be used, "Transparent/Cutout/VertexLit"
// becomes the plain cutout shader, and "Transparent/ZTest (Double Side)" the double-sided one.
std::string ShaderManager::ChangeName(const std::string& name) {
  static const std::map<std::string, std::string> simpler = {
      {"Diffuse", "Mobile/Diffuse"},
      {"Mobile/Unlit (Supports Lightmap)", "Mobile/Diffuse"},
      {"Particles/Additive (Soft)", "Mobile/Particles/Additive"},
      {"Particles/Alpha Blended", "Mobile/Particles/Alpha Blended"}};
  if (auto found = simpler.find(name); found != simpler.end()) return found->second;
  if (name != kZTest && name != kCutoutVertexLit && name != kCutout && name != kCutoutDouble) return name;
  // Without cutout all four become the ZTest shader, even those that were single-sided.
  if (!CanUseCutout()) return kZTest;
  return name.find("(Double Side)") != name.npos ? kCutoutDouble : kCutout;
}

engine::Material* ShaderManager::CreateMaterial(const std::string& shader_name) {
  auto* material = new engine::Material;
  // If the shader is lost, the material is still returned, with a null shader.
  material->shader = Find(shader_name, true);
  return material;
}

bool ShaderManager::CanUseCutout() { return engine::Device::graphicsName != "adreno 205"; }

// Takes the three characters after the prefix: "OpenGL ES 3.1 build 7" gives "3.1". Any other text
// is kept behind "0.0 ", so the result still begins with a number. It is worked out at the first
// call and then kept, so the device's text must be known by then.
const std::string& ShaderManager::GetOpenGLVersion() {
  static const std::string version = [] {
    constexpr std::string_view before = "OpenGL ES ";
    const std::string& text = engine::Device::graphicsVersion;
    size_t found = text.find(before);
    return found == text.npos ? "0.0 " + text : text.substr(found + before.size(), 3);
  }();
  return version;
}

bool ShaderManager::IsPropertyBlockModifyMaterial(const Shader& shader) {
  return shader.name == std::string_view(kZTest) || shader.name == std::string_view(kCutoutVertexLit);
}

}  // namespace resource
