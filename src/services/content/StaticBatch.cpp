#include "content/StaticBatch.h"

#include "engine/Types.h"

using namespace engine;

static bool CanBeJoined(const MeshRenderer& renderer) {
  return renderer.IsRunning() && renderer.mesh && renderer.tint == Color() && renderer.blend.a == 0 &&
         renderer.showFrom == 0 && renderer.showTo == 0;
}

static void AddPart(Mesh& to, const Mesh& from, int part, const Matrix4& place) {
  auto turned = [&](Vector3 v) { return (place.Point(v) - place.Translation()).Normalized(); };
  constexpr uint32_t kNotThere = 0xffffffff;
  std::vector<uint32_t> copies(from.vertices.size(), kNotThere);
  auto copyOf = [&](uint32_t index) {
    if (copies[index] != kNotThere) return copies[index];
    Vertex vertex = from.vertices[index];
    vertex.position = place.Point(vertex.position);
    vertex.normal = PackNormal(turned(UnpackNormal(vertex.normal)));
    to.vertices.push_back(vertex);
    return copies[index] = static_cast<uint32_t>(to.vertices.size() - 1);
  };
  // A mirrored object's triangles are turned round, so that they face the right side.
  size_t second = TurnsInsideOut(place) ? 2 : 1;
  std::span<const uint32_t> indices = from.Part(part);
  for (size_t i = 0; i + 2 < indices.size(); i += 3)
    for (size_t corner : {size_t{0}, second, 3 - second}) to.indices.push_back(copyOf(indices[i + corner]));
}

MeshRenderer& StaticBatch::SheetFor(const MeshRenderer& source, Material* material) {
  for (MeshRenderer* sheet : sheets_)
    if (sheet->SharedMaterial() == material && sheet->lightmapIndex == source.lightmapIndex &&
        sheet->lightmapScaleOffset == source.lightmapScaleOffset)
      return *sheet;
  auto& sheet = *Owner().AddComponent<MeshRenderer>();
  sheet.mesh = meshes_.emplace_back(new Mesh);
  sheet.sharedMaterials = {material};
  sheet.lightmapIndex = source.lightmapIndex;
  sheet.lightmapScaleOffset = source.lightmapScaleOffset;
  sheets_.emplace_back(&sheet);
  return sheet;
}

void StaticBatch::Combine() {
  Matrix4 toOwn = GetTransform().LocalToWorld().Inverse();
  for (MeshRenderer* renderer : Owner().GetComponentsInChildren<MeshRenderer>()) {
    if (!CanBeJoined(*renderer) || &renderer->Owner() == &Owner()) continue;
    for (int part = 0; part < renderer->mesh->PartCount(); ++part) {
      if (Material* material = renderer->MaterialOf(part))
        AddPart(*SheetFor(*renderer, material).mesh, *renderer->mesh, part,
                toOwn * renderer->GetTransform().LocalToWorld());
    }
    renderer->SetEnabled(false);
  }
  for (Mesh* mesh : meshes_) mesh->Changed();
}

void StaticBatch::OnDestroy() {
  for (Mesh* mesh : meshes_) DestroyNow(mesh);
}

static const Description kStaticBatchTypes([] { Describe<StaticBatch>("StaticBatch", "Component"); });
