// One scene's slots in the list of lightmaps that all scenes share.
#pragma once

#include <string>
#include <vector>

#include "engine/Renderer.h"

namespace resource {

class LightmapDataBehaviour;

class LightmapEntry {
 public:
  static constexpr int kSlots = 254;

  explicit LightmapEntry(std::string name, int count = 1)
      : name(std::move(name)), data_arr(static_cast<size_t>(std::max(count, 1))) {}
  LightmapEntry(const LightmapEntry&) = delete;
  ~LightmapEntry() { Destroy(); }

  // Takes the first free run of slots. Without one the entry stays empty, with a line in the log if `raise_error` is
  // set.
  void Create(bool raise_error);
  void Destroy();
  void SetData(int i, engine::Lightmap data);
  void SetData(int i, const LightmapDataBehaviour& data);
  void SetVisible(bool visible);
  // Adjusts the renderers of an object, whose lightmap numbers count from the scene's own first one.
  void SetLightmapProps(engine::SceneObject& object) const;

  int Start() const { return data_start; }
  bool IsCreated() const { return data_start >= 0; }
  std::string ToString() const;
  static void Dump();

 private:
  static void Apply();

  std::string name;
  std::vector<engine::Lightmap> data_arr;
  int data_start = -1;
  bool is_visible = false;
};

// Holds the two pictures of a lightmap, and adds them to the shared list while its scene is open. The renderers below
// it count from there.
class LightmapDataBehaviour : public engine::Component {
 public:
  engine::Ref<engine::Texture> far, near;  // colour and direction

  void Awake() override;
  void OnEnable() override { entry_.SetVisible(true); }
  void OnDisable() override { entry_.SetVisible(false); }

 private:
  LightmapEntry entry_{"LightmapDataBehaviour"};
};

}  // namespace resource
