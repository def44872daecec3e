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
  // Four corners in ring order, seen from where they run clockwise; lower left first in the picture.
  void AddQuad(const Vector3 (&corners)[4], Rect uv, uint32_t normal, uint32_t color);

  // After writing to any of the lists.
  void Changed() {
    ++version;
    RecalculateBounds();
  }
  // After adding to the ends of the lists and changing nothing else: costs only what is new.
  void Grew();
  void RecalculateBounds();

  Bytes Write() const;
  static Mesh* Read(std::span<const uint8_t> bytes);

  uint32_t version = 1;
  uint32_t handle = 0;  // of the drawing room

 protected:
  ~Mesh() override;
  size_t ContentSize() const override {
    return vertices.capacity() * sizeof(Vertex) + (indices.capacity() + parts.capacity()) * sizeof(uint32_t);
  }

 private:
  size_t measured_ = 0;  // vertices that the bounds hold
};

void DescribeMeshes();

}  // namespace engine
