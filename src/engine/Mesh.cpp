/*
 * Keeps a mesh's lists, its bounds and its stored form in step. Bounds grow with the vertices
 * through Grew, which remembers how many it has measured; RecalculateBounds starts that count
 * again. Write and Read mirror each other block by block, and Read refuses data whose indices or
 * parts would lead outside the lists.
 */
#include "engine/Mesh.h"

#include <algorithm>

#include "engine/Bundle.h"
#include "engine/Graphics.h"
#include "engine/Types.h"

namespace engine {

uint32_t PackNormal(Vector3 normal) {
  // The detour through int8_t and uint8_t keeps a negative sign out of the neighbouring bytes: -1
  // becomes 0x81. The top byte stays 0, and CombineMeshes puts a node number there.
  auto byte = [](float v) {
    return static_cast<uint32_t>(
        static_cast<uint8_t>(static_cast<int8_t>(std::lround(std::clamp(v, -1.0f, 1.0f) * 127))));
  };
  return byte(normal.x) | byte(normal.y) << 8 | byte(normal.z) << 16;
}
Vector3 UnpackNormal(uint32_t packed) {
  auto part = [&](int shift) { return static_cast<float>(static_cast<int8_t>(packed >> shift)) / 127; };
  return Vector3{part(0), part(8), part(16)}.Normalized();
}
bool TurnsInsideOut(const Matrix4& place) {
  // The sign of the determinant: scaling by (-1, 1, 1) gives -1, a mirror.
  return Dot(Cross(place.Direction(kRight), place.Direction(kUp)), place.Direction(kForward)) < 0;
}

Mesh::~Mesh() {
  if (handle) Graphics::Get().Forget(*this);
}

void Mesh::AddQuad(const Vector3 (&corners)[4], Rect uv, uint32_t normal, uint32_t color) {
  auto first = static_cast<uint32_t>(vertices.size());
  vertices.push_back({corners[0], normal, color, {uv.x, uv.y}});
  vertices.push_back({corners[1], normal, color, {uv.x, uv.YMax()}});
  vertices.push_back({corners[2], normal, color, {uv.XMax(), uv.YMax()}});
  vertices.push_back({corners[3], normal, color, {uv.XMax(), uv.y}});
  // Two triangles share the diagonal from corner 0 to 2. Bounds are not touched, so Grew or
  // Changed has to follow.
  for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
}

void Mesh::RecalculateBounds() {
  measured_ = 0;
  bounds = {};
  Grew();
}
void Mesh::Grew() {
  // Starts at a real vertex; zero bounds would wrongly enclose the origin.
  if (measured_ == 0 && !vertices.empty()) bounds = {vertices[0].position, vertices[0].position};
  for (; measured_ < vertices.size(); ++measured_) bounds.Add(vertices[measured_].position);
}

Bytes Mesh::Write() const {
  ByteWriter writer;
  auto block = [&](const auto& list) {
    writer.Write(static_cast<uint32_t>(list.size()));
    // Raw memory is the format, so changing Vertex or the order of the blocks makes stored meshes
    // unreadable.
    writer.WriteBytes({reinterpret_cast<const uint8_t*>(list.data()), list.size() * sizeof list[0]});
  };
  block(vertices);
  block(indices);
  block(parts);
  return writer.Take();
}

Mesh* Mesh::Read(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  auto* mesh = new Mesh;
  auto block = [&](auto& list) {
    list.resize(reader.ReadCount<uint32_t>(sizeof list[0]));
    auto part = reader.ReadBytes(list.size() * sizeof list[0]);
    if (!part.empty()) std::memcpy(static_cast<void*>(list.data()), part.data(), part.size());
  };
  block(mesh->vertices);
  block(mesh->indices);
  block(mesh->parts);
  bool whole = reader.Ok() && mesh->indices.size() % 3 == 0;
  for (uint32_t index : mesh->indices) whole &= index < mesh->vertices.size();
  // Part subtracts neighbouring entries; out of order, the unsigned length would wrap round.
  whole &= std::is_sorted(mesh->parts.begin(), mesh->parts.end());
  for (uint32_t part : mesh->parts) whole &= part <= mesh->indices.size();
  mesh->RecalculateBounds();
  if (whole) return mesh;
  DestroyNow(mesh);
  throw std::runtime_error("damaged mesh");
}

void DescribeMeshes() {
  Describe<Mesh>("Mesh", "Asset");
  RegisterAssetKind(
      {"mesh", &TypeOf<Mesh>(),
       [](std::span<const uint8_t> bytes, const Bundle&, const std::string&) -> Object* { return Mesh::Read(bytes); }});
}

}  // namespace engine
