#include "engine/Shader.h"

#include <algorithm>

namespace engine {

static constexpr int kPictureQueue = Shader::kPictureQueue;
static constexpr Shader kShaders[] = {
    {"Lit", "LIT", 2000, Blending::None, Depth::Hides},
    {"Joined", "LIT JOINED", 2000, Blending::None, Depth::Hides},  // what CombineMeshes makes
    {"Cloth", "CLOTH", 2000, Blending::None, Depth::Hides},        // moves in the wind
    {"Crowd", "LIT CROWD", 2000, Blending::None, Depth::Hides},    // spectators, who look at the camera and jump
    {"Unlit", "", 2000, Blending::None, Depth::Hides},
    {"Flowing", "FLOWS", 2000, Blending::None, Depth::Hides},  // shines, and its picture runs to the right
    {"Ground", "GROUND", 2000, Blending::None, Depth::Hides},  // its shadows and marks are in SceneLight::cover
    {"WetGround", "GROUND WET", 2000, Blending::None, Depth::Hides},
    {"RainyGround", "GROUND RAIN", 1990, Blending::Mix, Depth::Hides},  // mixes with the reflections
    {"Decal", "", 2600, Blending::Mix, Depth::Lies},
    {"Transparent", "LIT", 3000, Blending::Mix, Depth::Hidden},
    {"Water", "LIT WATER", 3000, Blending::Mix, Depth::Hidden},
    {"Surf", "SURF", 3000, Blending::Mix, Depth::Hidden},  // foam that waves leave on a shore
    {"Additive", "ADDITIVE", 3000, Blending::Add, Depth::Hidden},
    {"Halo", "ADDITIVE HALO", 3000, Blending::Add, Depth::Hidden},        // around lamps; faces the camera
    {"Light Cone", "ADDITIVE CONE", 3000, Blending::Add, Depth::Hidden},  // in the air below a lamp
    {"Beam", "ADDITIVE", 2001, Blending::Add, Depth::Lies},               // a beam of light on the ground
    {"Mirroring Water", "LIT WATER MIRROR", 2000, Blending::Mix, Depth::Hides, false, "_ReflectionTex"},
    {"Surrounded", "LIT CUBE", 2000, Blending::None, Depth::Hides, false, "_Cube"},  // mirrors what a CubemapNode saw
    {"Two Lights", "LIT LIGHTS", 2000, Blending::None, Depth::Hides},  // lit by those of SynchronizeLights
    {"Hidden/Blur/RadiusBlur", "ZOOM", kPictureQueue, Blending::Mix, Depth::Hides, true, "_Mask"},
    {"Hidden/Blur/ChromaticAberrationBlur", "FRINGES", kPictureQueue, Blending::None, Depth::Hides, true},

    // Names that downloaded content uses.
    {"Hidden/(Ins)Normal Specular CubeReflect", "LIT", 2000, Blending::None, Depth::Hides},
    {"Mobile/Diffuse", "LIT", 2000, Blending::None, Depth::Hides},
    {"Mobile/Diffuse (Double Side)", "LIT", 2000, Blending::None, Depth::Hides, true},
    {"Mobile/Particles/Alpha Blended", "", 3000, Blending::Mix, Depth::Hidden},
    {"Mobile/Particles/Additive", "ADDITIVE", 3000, Blending::Add, Depth::Hidden},
    {"Mobile/Particles/Additive Offset", "ADDITIVE", 3000, Blending::Add, Depth::Lies},
    {"Mobile/Particles/VertexLit Blended", "LIT", 3000, Blending::Mix, Depth::Hidden},
    {"Particles/Additive", "ADDITIVE", 3000, Blending::Add, Depth::Hidden},
    {"Quorrin2/NormalSpecularCubeReflect", "LIT", 2000, Blending::None, Depth::Hides},
    {"Transparent/VertexLit", "LIT", 3000, Blending::Mix, Depth::Hidden},
    {"Transparent/ZTest (Double Side)", "LIT", 3000, Blending::Mix, Depth::Hidden, true},
    {"Transparent/Diffuse", "LIT", 3000, Blending::Mix, Depth::Hidden},
    {"Transparent/Diffuse (Double Side)", "LIT", 3000, Blending::Mix, Depth::Hidden, true},
    // These are drawn solid, without their holes.
    {"Transparent/Cutout/VertexLit", "LIT", 2450, Blending::None, Depth::Hides},
    {"Transparent/Cutout/Diffuse", "LIT", 2450, Blending::None, Depth::Hides},
    {"Transparent/Cutout/Diffuse (Double Side)", "LIT", 2450, Blending::None, Depth::Hides, true},
    {"Quorrin/LineShader", "", 3000, Blending::Mix, Depth::Hidden, true},
    {"Quorrin/WireFrame", "", 3000, Blending::Mix, Depth::Hidden, true},
    {"Tolvar/FX/Unlit Bloom", "ADDITIVE", 3000, Blending::Add, Depth::Hidden, true},
    {"Unlit/Texture", "", 2000, Blending::None, Depth::Hides},
    {"Unlit/Texture-Color", "", 2000, Blending::None, Depth::Hides},
};

std::span<const Shader> Shader::All() { return kShaders; }

const Shader* Shader::Find(std::string_view name) {
  auto found =
      std::find_if(std::begin(kShaders), std::end(kShaders), [&](const Shader& row) { return name == row.name; });
  return found == std::end(kShaders) ? nullptr : found;
}

const Shader* ValueTraits<const Shader*>::From(const Value& value) {
  if (value.IsNone()) return nullptr;
  if (const Shader* found = Shader::Find(value.ToText())) return found;
  throw ConversionError("no shader " + value.ToText());
}

}  // namespace engine
