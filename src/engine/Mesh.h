// Triangles in memory; drawing uploads them when it needs them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Math.h"
#include "engine/Object.h"

namespace engine {

struct Vertex {
  Vector3 position;
  uint32_t normal = 0;  // see PackNormal
  uint32_t color = 0xffffffff;
  Vector2 uv;
};
uint32_t PackNormal(Vector3 normal);
Vector3 UnpackNormal(uint32_t packed);

class Mesh : public Asset {
 public:
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  // Where the triangles of each material begin; the last part goes to the end. Empty: one material for all.
  std::vector<uint32_t> parts;
  Bounds bounds;

  int PartCount() const { return parts.empty() ? 1 : static_cast<int>(parts.size()); }
  // After writing to any of the lists.
  void Changed() {
    ++version;
    RecalculateBounds();
  }
  void RecalculateBounds();

  Bytes Write() const;
  static Mesh* Read(std::span<const uint8_t> bytes);

  uint32_t version = 1;
  uint32_t handle = 0;  // of the drawing room

 protected:
  ~Mesh() override;
};

void DescribeMeshes();

}  // namespace engine
