// A course as models: Course "palm_bay" {} makes the water of this name, and the road and the land in tiles, palm_bay0
// and so on. A tile's first material is for all that is painted, its second one for the boost pads.
#include <cmath>
#include <map>
#include <stdexcept>

#include "CourseShape.h"
#include "Packer.h"
#include "engine/Files.h"
#include "engine/Mesh.h"
#include "engine/Types.h"

using namespace engine;

namespace {

const pack::CourseShape& ShapeOf(pack::Packer& packer, const std::string& name) {
  static std::map<std::string, std::unique_ptr<pack::CourseShape>> known;
  auto& shape = known[name];
  if (!shape) shape = std::make_unique<pack::CourseShape>(packer.Course(name), packer.Look(name));
  return *shape;
}

Bytes Finish(Mesh* mesh) {
  Bytes bytes = mesh->Write();
  DestroyNow(mesh);
  return bytes;
}

Bytes MakeTile(const pack::CourseShape& shape, int tile) {
  constexpr float kGrain = 9;  // metres that one picture of the ground covers
  auto* mesh = new Mesh;
  std::vector<uint32_t> pads;
  for (const pack::Face& face : shape.faces) {
    if (shape.TileOf(face.Middle()) != tile) continue;
    auto first = static_cast<uint32_t>(mesh->vertices.size());
    Vector3 normal = face.Normal();
    bool flat = std::abs(normal.y) > 0.5f, triangle = face.corners[2] == face.corners[3];
    const Vector2 whole[] = {{0, face.from}, {0, face.to}, {1, face.to}, {1, face.from}};
    for (int i = 0; i < (triangle ? 3 : 4); ++i) {
      Vector3 at = face.corners[i];
      Vector2 grain = face.land ? Vector2{} : flat ? Vector2{at.x, at.z} / kGrain : Vector2{at.x + at.z, at.y} / kGrain;
      mesh->vertices.push_back({at, PackNormal(normal), shape.Lit(face, at).Packed(), face.pad ? whole[i] : grain});
    }
    auto& list = face.pad ? pads : mesh->indices;
    for (uint32_t corner : {0u, 1u, 2u}) list.push_back(first + corner);
    if (!triangle)
      for (uint32_t corner : {0u, 2u, 3u}) list.push_back(first + corner);
  }
  mesh->parts = {0, static_cast<uint32_t>(mesh->indices.size())};
  mesh->indices.insert(mesh->indices.end(), pads.begin(), pads.end());
  return Finish(mesh);
}

Bytes MakeCourse(const Value&, pack::Packer& packer) {
  constexpr float kRipples = 14;  // metres that one picture of the water covers
  const pack::CourseShape& shape = ShapeOf(packer, packer.AssetName());
  for (int tile = 0; tile < pack::CourseShape::kTiles; ++tile)
    packer.Add(packer.CurrentBundle(), packer.AssetName() + std::to_string(tile), "mesh", MakeTile(shape, tile));
  auto* water = new Mesh;
  for (const auto& [at, color] : shape.water)
    water->vertices.push_back({at, PackNormal(kUp), color.Packed(), Vector2{at.x, at.z} / kRipples});
  for (uint32_t i = 0; i < water->vertices.size(); i += 4)
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) water->indices.push_back(i + corner);
  return Finish(water);
}

const pack::RegisterMaker course{{"Course", "mesh", &MakeCourse}};

}  // namespace

const sim::CompiledTrack& pack::Packer::Course(const std::string& name) {
  if (auto known = courses_.find(name); known != courses_.end()) return known->second;
  std::string file = "tracks/" + name + ".track";
  auto text = files::ReadText(content_ + "/" + file);
  if (!text) throw std::runtime_error("no course " + name);
  return courses_[name] = sim::CompileTrack(*text, "content/" + file);
}

Value pack::Packer::Look(const std::string& course) {
  Value& look = looks_[course];
  if (look.IsNone()) look = RunSource("tracks/" + course + ".lua");
  return look;
}

std::optional<float> pack::Packer::GroundAt(const std::string& course, float x, float z) {
  return ShapeOf(*this, course).GroundAt(x, z);
}
