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
  // Of one material.
  std::span<const uint32_t> Part(int part) const {
    auto i = static_cast<size_t>(part);
    size_t begin = parts.empty() ? 0 : parts[i], end = i + 1 < parts.size() ? parts[i + 1] : indices.size();
    return std::span(indices).subspan(begin, end - begin);
  }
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
