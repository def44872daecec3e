// Triangles in memory. They are uploaded when they are first drawn, and again after changes.
#pragma once

#include <cstdint>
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
// Whether triangles that are placed like this go round the other way, as in a mirror.
bool TurnsInsideOut(const Matrix4& place);

class Mesh : public Asset {
 public:
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  // The index at which each material's triangles begin; they end where the next ones begin. Empty: one material for
  // all.
  std::vector<uint32_t> parts;
  Bounds bounds;

  int PartCount() const { return parts.empty() ? 1 : static_cast<int>(parts.size()); }
  // The indices of one material's triangles.
  std::span<const uint32_t> Part(int part) const {
    auto i = static_cast<size_t>(part);
    size_t begin = parts.empty() ? 0 : parts[i], end = i + 1 < parts.size() ? parts[i + 1] : indices.size();
    return std::span(indices).subspan(begin, end - begin);
  }
  // Corners go round the quad, clockwise as seen from the visible side; the first one gets the lower left of `uv`.
  void AddQuad(const Vector3 (&corners)[4], Rect uv, uint32_t normal, uint32_t color);

  // Call it after writing to any of the lists.
  void Changed() {
    ++version;
    RecalculateBounds();
  }
  // Call it instead of Changed when the lists have only grown at their ends: only the new part is uploaded.
  void Grew();
  void RecalculateBounds();

  Bytes Write() const;
  static Mesh* Read(std::span<const uint8_t> bytes);

  uint32_t version = 1;
  uint32_t handle = 0;  // set by the Graphics that draws it

 protected:
  ~Mesh() override;
  size_t ContentSize() const override {
    return vertices.capacity() * sizeof(Vertex) + (indices.capacity() + parts.capacity()) * sizeof(uint32_t);
  }

 private:
  size_t measured_ = 0;  // number of vertices that the bounds enclose
};

void DescribeMeshes();

}  // namespace engine
