// A course as models: Course "palm_bay" {} makes the water of this name, and the road and the land in tiles, palm_bay0
// and so on. A tile's first material is for all that is painted, its second one for the boost pads.
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "CourseLight.h"
#include "Packer.h"
#include "engine/Files.h"
#include "engine/Mesh.h"
#include "engine/Texture.h"
#include "engine/Types.h"

using namespace engine;

namespace {

// The faces come in tiles, seen from above like the squares of a map, so that the camera leaves out what lies behind.
constexpr int kColumns = 3, kRows = pack::kCourseTiles / kColumns;

struct Course {
  pack::CoursePlan plan;
  pack::CourseLand land;
  pack::CourseFaces faces;
  std::unique_ptr<pack::CourseLight> light;
  Vector3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};

  Course(const sim::CompiledTrack& made, const Value& look) : plan(made, look), land(plan) {
    BuildRoad(plan, faces);
    BuildBarriers(plan, faces);
    BuildTunnels(plan, faces);
    BuildBridges(plan, faces);
    land.BuildLand(faces);
    land.BuildSurf(faces);
    light = std::make_unique<pack::CourseLight>(plan, land, faces.lamps);
    for (const pack::Section& s : plan.lap.sections) {
      low = {std::min(low.x, s.pos.x), 0, std::min(low.z, s.pos.z)};
      high = {std::max(high.x, s.pos.x), 0, std::max(high.z, s.pos.z)};
    }
  }
  int TileOf(Vector3 at) const {
    auto part = [](float t, int count) {
      return std::clamp(static_cast<int>(t * static_cast<float>(count)), 0, count - 1);
    };
    return part((at.z - low.z) / (high.z - low.z), kRows) * kColumns +
           part((at.x - low.x) / (high.x - low.x), kColumns);
  }
};

const Course& CourseOf(pack::Packer& packer, const std::string& name) {
  static std::map<std::string, std::unique_ptr<Course>> known;
  auto& course = known[name];
  if (!course) course = std::make_unique<Course>(packer.Course(name), packer.Look(name));
  return *course;
}

Bytes Finish(Mesh* mesh) {
  Bytes bytes = mesh->Write();
  DestroyNow(mesh);
  return bytes;
}

Bytes MakeTile(const Course& course, int tile) {
  constexpr float kGrain = 9;  // metres that one picture of the ground covers
  auto* mesh = new Mesh;
  std::vector<uint32_t> pads;
  for (const pack::Face& face : course.faces.all) {
    if (course.TileOf(face.Middle()) != tile) continue;
    auto first = static_cast<uint32_t>(mesh->vertices.size());
    Vector3 normal = face.Normal();
    bool flat = std::abs(normal.y) > 0.5f, triangle = face.corners[2] == face.corners[3];
    const auto& [from, to] = face.picture;
    const Vector2 picture[] = {from, {from.x, to.y}, to, {to.x, from.y}};
    for (int i = 0; i < (triangle ? 3 : 4); ++i) {
      Vector3 at = face.corners[i];
      Vector2 grain = face.land || !flat ? Vector2{} : Vector2{at.x, at.z} / kGrain;
      mesh->vertices.push_back(
          {at, PackNormal(normal), course.light->Lit(face, at).Packed(), face.pad ? picture[i] : grain});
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

// A picture of its lamps from above, for SceneLight.
constexpr float kLampPixel = 2, kAround = 20;  // metres

Bytes MakeLamps(const Course& course) {
  const Vector3 size = course.high - course.low + kOne * (2 * kAround);
  const int width = static_cast<int>(size.x / kLampPixel), height = static_cast<int>(size.z / kLampPixel);
  std::vector<uint32_t> pixels;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      pixels.push_back(course.light
                           ->LampsAt(course.low.x - kAround + (static_cast<float>(x) + 0.5f) * kLampPixel,
                                     course.low.z - kAround + (static_cast<float>(y) + 0.5f) * kLampPixel)
                           .Packed());
  return EncodePng(width, height, pixels);
}

Bytes MakeCourse(const Value&, pack::Packer& packer) {
  constexpr float kRipples = 14;  // metres that one picture of the water covers
  const Course& course = CourseOf(packer, packer.AssetName());
  for (int tile = 0; tile < pack::kCourseTiles; ++tile)
    packer.Add(packer.CurrentBundle(), packer.AssetName() + std::to_string(tile), "mesh", MakeTile(course, tile));
  if (course.plan.isNight)
    packer.Add(packer.CurrentBundle(), packer.AssetName() + "_lamps", "texture", MakeLamps(course));
  auto* water = new Mesh;
  for (const auto& [at, color] : course.land.Water())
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

Vector4 pack::Packer::LampsArea(const std::string& name) {
  const ::Course& course = CourseOf(*this, name);
  const Vector3 size = course.high - course.low + kOne * (2 * kAround);
  return {course.low.x - kAround, course.low.z - kAround, 1 / (std::floor(size.x / kLampPixel) * kLampPixel),
          1 / (std::floor(size.z / kLampPixel) * kLampPixel)};
}

std::optional<float> pack::Packer::GroundAt(const std::string& course, float x, float z) {
  return CourseOf(*this, course).land.GroundAt(x, z);
}
