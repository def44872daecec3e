// The description of a scene that is put together from single files: what stands where, and the light and air around.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"

namespace resource {

struct CameraInfo {
  float fov = 0, size = 0;  // degrees; without them half the height of what it sees
};

struct GoInfo {
  std::string name, prefab;
  engine::Vector3 pos;
  engine::Quaternion rot;
  engine::Vector3 scale{1, 1, 1};
  std::optional<bool> mr_enabled, mc_enabled;  // none: as the template has it
  std::string group;
  std::optional<CameraInfo> camera_info;

  bool IsScalePositive() const { return scale.x >= 0 && scale.y >= 0 && scale.z >= 0; }
};

struct LightmapInfo {
  int index = 0;
  std::string near, far;  // direction and colour
};

struct LightmapAttribInfo {
  int index = 0;
  engine::Vector4 offset;  // scale, then offset
};

struct MyRenderSettings {
  enum FogMode { Linear = 1, Exponential, ExponentialSquared };
  bool fog = false;
  int fogMode = Linear;
  engine::Color fogColor;
  float fogDensity = 0, fogStartDistance = 0, fogEndDistance = 0;
  engine::Color ambientLight;
};

struct SmallMapInfo {
  size_t object;  // whose camera draws it
  int width, height;
};

struct ArtSceneFile {
  std::string name;
  std::vector<GoInfo> objects;
  std::vector<LightmapInfo> lightmaps;
  std::map<std::string, LightmapAttribInfo> lightmapUses;
  std::optional<MyRenderSettings> settings;
  std::optional<SmallMapInfo> smallMap;

  // Throws with the line of any fault. Names must be plain, because file names are made of them.
  static ArtSceneFile Read(std::string_view text, const std::string& file);
};

}  // namespace resource
