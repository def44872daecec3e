// Rain around the main camera: tiles full of streaks fall, and start at the top again. Scenes without this component
// pay nothing for it.
#pragma once

#include "engine/Renderer.h"

class RzRain : public engine::Component {
 public:
  static constexpr int MAX_PREGEN_MESH_CNT = 3;

  float rain_top_y = 3, rain_bottom_y = -3;  // a tile falls from the one height to the other
  float rain_mesh_height = 6;
  int rain_drop_cnt = 112;
  float rain_drop_size = 0.2f, rain_drop_flake_random = 0.1f;
  float rain_size = 40;  // length of a tile's edges
  float rain_fall_speed = 23;
  engine::Vector3 rain_rot;
  int rain_grid_width = 3, rain_grid_len = 4;  // how many tiles lie side by side, and how many ahead
  engine::Ref<engine::Material> rain_drop_mat;

  void CreateMesh(engine::Ref<engine::Mesh>& mesh) const;
  engine::Mesh* GetPregenMesh();
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void KeepInBounds();
  engine::Ref<engine::Mesh> pre_gen_mesh_[MAX_PREGEN_MESH_CNT];
  int pre_gen_idx_ = 0;
};

// One tile of the rain.
class RzRainDrop : public engine::Component {
 public:
  float drop_size = 0, drop_height = 0, top_y = 0, bottom_y = 0, drop_speed = 0;
  void Start() override;
  void Update() override;
};
