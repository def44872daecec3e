// A course as models: Course "palm_bay" {} makes the water of this name, whose second part is the surf, and the road
// and the land in tiles, palm_bay0 and so on. A tile's first material is for all that is painted, the others are for
// the boost pads, the road, rock, ice, and roads of light.
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "CourseCover.h"
#include "CourseLight.h"
#include "Packer.h"
#include "engine/Files.h"
#include "engine/Mesh.h"
#include "engine/Texture.h"
#include "engine/Types.h"

using namespace engine;

namespace {

// The course is divided into tiles, seen from above, so that tiles out of view need not be drawn.
constexpr int kColumns = 3, kRows = pack::kCourseTiles / kColumns;

// All that is worked out from one track, shared by its tiles, lamps, cover and height queries.
// `land` is made from `plan`, so `plan` has to stay declared before it.
struct Course {
  pack::CoursePlan plan;
  pack::CourseLand land;
  pack::CourseFaces faces;
  std::unique_ptr<pack::CourseLight> light;
  // Starts inside out, so the first section sets both corners. Height is not used.
  Vector3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};

  Course(const sim::CompiledTrack& made, const Value& look) : plan(made, look), land(plan) {
    BuildRoad(plan, faces);
    BuildBarriers(plan, faces);
    BuildTunnels(plan, faces);
    BuildBridges(plan, faces);
    BuildRibbons(plan, faces);
    land.BuildLand(faces);
    // Comes after the builders, since they fill faces.lamps and the light needs the whole list.
    light = std::make_unique<pack::CourseLight>(plan, land, faces.lamps);
    for (const pack::Section& s : plan.lap.sections) {
      low = {std::min(low.x, s.pos.x), 0, std::min(low.z, s.pos.z)};
      high = {std::max(high.x, s.pos.x), 0, std::max(high.z, s.pos.z)};
    }
  }
  // Gives the row times kColumns plus the column. With 3 columns, 0.9 of the width is column 2;
  // exactly 1 would be 3 and is clamped to 2. Land outside the lap's box falls into the outer
  // tiles the same way. The lap must have some extent in both directions.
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
  // The entry exists before the course does. If building throws, it stays empty and the next call
  // tries again. References stay valid because the map holds pointers.
  auto& course = known[name];
  if (!course) course = std::make_unique<Course>(packer.Course(name), packer.Look(name));
  return *course;
}

// Takes over the mesh and destroys it once its bytes are written.
Bytes Finish(Mesh* mesh) {
  Bytes bytes = mesh->Write();
  DestroyNow(mesh);
  return bytes;
}

Bytes MakeTile(const Course& course, int tile) {
  constexpr float kGrain = 9, kLayers = 34;  // metres that one picture of the ground covers, and one of rock
  auto* mesh = new Mesh;
  std::vector<uint32_t> pads, road, cliffs, ice, light;
  for (const pack::Face& face : course.faces.all) {
    // A face belongs to the tile of its middle, so one that crosses a border is neither cut nor
    // drawn twice.
    if (course.TileOf(face.Middle()) != tile) continue;
    auto first = static_cast<uint32_t>(mesh->vertices.size());
    Vector3 normal = face.Normal();
    // A triangle is stored as a quad whose last two corners are equal.
    bool flat = std::abs(normal.y) > 0.5f, triangle = face.corners[2] == face.corners[3];
    for (int i = 0; i < (triangle ? 3 : 4); ++i) {
      Vector3 at = face.corners[i];
      // Pictures follow the position in the world, so they run on across faces and tiles: x = 18
      // is 2 pictures along. Rock uses the direction along the wall and the height instead, and
      // other steep faces get zeros.
      Vector2 grain = flat ? Vector2{at.x, at.z} / kGrain : Vector2{};
      if (face.cliff) grain = Vector2{Dot(at, Cross(kUp, normal)), at.y} / kLayers;
      mesh->vertices.push_back({at, PackNormal(normal), course.light->Lit(face, at).Packed(),
                                face.pad || face.road || face.flows ? face.picture[i] : grain});
    }
    // The first match wins, so a boost pad that is also road goes to the pads.
    auto& list = face.pad     ? pads
                 : face.road  ? road
                 : face.cliff ? cliffs
                 : face.ice   ? ice
                 : face.flows ? light
                              : mesh->indices;
    for (uint32_t corner : {0u, 1u, 2u}) list.push_back(first + corner);
    if (!triangle)
      for (uint32_t corner : {0u, 2u, 3u}) list.push_back(first + corner);
  }
  mesh->parts = {0};
  for (const auto* list : {&pads, &road, &cliffs, &ice, &light}) {
    // A part is added even if its list is empty. That keeps the numbers of the materials fixed in
    // each tile: 1 pads, 2 road, 3 rock, 4 ice, 5 light.
    mesh->parts.push_back(static_cast<uint32_t>(mesh->indices.size()));
    mesh->indices.insert(mesh->indices.end(), list->begin(), list->end());
  }
  return Finish(mesh);
}

// Pictures of a course as seen from above, for SceneLight.
constexpr float kLampPixel = 2;  // metres

// The area that a picture covers. The code that paints and the code that reports the area both
// build it from the same course and pixel size, so they agree.
struct FromAbove {
  Vector3 low, high;
  int width, height;
  float pixel;

  FromAbove(const Course& course, float metres) : low(course.low), high(course.high), pixel(metres) {
    constexpr Vector3 kAround{20, 0, 20};
    low = low - kAround, high = high + kAround;
    // Cuts off what does not fill a pixel: 341 metres at 2 metres each give 170 pixels.
    width = static_cast<int>((high.x - low.x) / pixel), height = static_cast<int>((high.z - low.z) / pixel);
  }
  Vector4 Area() const {
    // Corner and one over the size, so (x - low.x) times the third number runs from 0 to 1. The
    // size is taken from the pixels, 340 metres in the example above, or the picture would be
    // stretched a little.
    return {low.x, low.z, 1 / (static_cast<float>(width) * pixel), 1 / (static_cast<float>(height) * pixel)};
  }
};

Bytes MakeLamps(const Course& course) {
  const FromAbove seen(course, kLampPixel);
  std::vector<uint32_t> pixels;
  for (int y = 0; y < seen.height; ++y)
    for (int x = 0; x < seen.width; ++x)
      pixels.push_back(course.light
                           ->LampsAt(seen.low.x + (static_cast<float>(x) + 0.5f) * kLampPixel,
                                     seen.low.z + (static_cast<float>(y) + 0.5f) * kLampPixel)
                           .Packed());
  return EncodePng(seen.width, seen.height, pixels);
}

// GroundCover "palm_bay_cover" {course = "palm_bay", objects...}: what lies on its ground, with the shades of those
// objects. With `cloudy = true` no sun throws any.
Bytes MakeCover(const Value& body, pack::Packer& packer) {
  constexpr float kLow = -30, kHigh = 90;  // metres, of all that counts
  const Course& course = CourseOf(packer, body["course"].ToText());
  FromAbove seen(course, pack::CourseCover::kPixel);
  // The course's box has no height, so it is set here before the cover is made.
  seen.low.y = kLow, seen.high.y = kHigh;
  auto cover =
      std::make_shared<pack::CourseCover>(course.plan, course.faces, seen.low, seen.high, body["cloudy"].Or(false));
  pack::ShownModels models(packer);
  for (int i = 0; i < body.Count(); ++i)
    models.ForEach(pack::ReadNode(body[i]), Matrix4(), [&](const pack::ShownPart& shown) { cover->Add(shown); });
  // The job holds copies and a share of the cover, so it needs none of this function's own
  // variables later.
  return packer.Later([=] { return EncodePng(seen.width, seen.height, cover->Paint(seen.width, seen.height)); });
}

Bytes MakeCourse(const Value&, pack::Packer& packer) {
  constexpr float kRipples = 14;  // metres that one picture of the water covers
  const Course& course = CourseOf(packer, packer.AssetName());
  // The tiles are added as assets of their own; what this function returns is the water.
  for (int tile = 0; tile < pack::kCourseTiles; ++tile)
    packer.Add(packer.CurrentBundle(), packer.AssetName() + std::to_string(tile), "mesh", MakeTile(course, tile));
  if (course.plan.isNight)
    packer.Add(packer.CurrentBundle(), packer.AssetName() + "_lamps", "texture", MakeLamps(course));
  auto* water = new Mesh;
  for (const auto& quads : {course.land.Water(), course.land.Surf(course.faces)}) {
    // An empty list makes no part, so a course without surf has water of one part.
    if (quads.empty()) continue;
    water->parts.push_back(static_cast<uint32_t>(water->indices.size()));
    const auto first = static_cast<uint32_t>(water->vertices.size());
    for (const auto& [at, color] : quads)
      water->vertices.push_back({at, PackNormal(kUp), color.Packed(), Vector2{at.x, at.z} / kRipples});
    // Each four corners make two triangles. Counting from `first` keeps the surf's indexes apart
    // from the water's, as both share one list of vertices.
    for (uint32_t i = first; i < water->vertices.size(); i += 4)
      for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) water->indices.push_back(i + corner);
  }
  return Finish(water);
}

const pack::RegisterMaker course{{"Course", "mesh", &MakeCourse}};
const pack::RegisterMaker cover{{"GroundCover", "texture", &MakeCover}};

}  // namespace

const sim::CompiledTrack& pack::Packer::Course(const std::string& name) {
  if (auto known = courses_.find(name); known != courses_.end()) return known->second;
  std::string file = "tracks/" + name + ".track";
  auto text = files::ReadText(content_ + "/" + file);
  if (!text) throw std::runtime_error("no course " + name);
  // The track is compiled before courses_ gets its entry, so a track that fails leaves nothing
  // behind that a later call could take for a course.
  return courses_[name] = sim::CompileTrack(*text, "content/" + file);
}

Value pack::Packer::Look(const std::string& course) {
  Value& look = looks_[course];
  // The source runs once for a course. A result that is no table is kept too, and is refused again
  // at each call.
  if (look.IsNone()) look = RunSource("tracks/" + course + ".lua");
  if (!look.ToMap()) throw std::runtime_error("content/tracks/" + course + ".lua returns no look");
  return look;
}

// Must use the same pixel size as MakeLamps, or the lights would be shifted on the ground.
Vector4 pack::Packer::LampsArea(const std::string& name) { return FromAbove(CourseOf(*this, name), kLampPixel).Area(); }
Vector4 pack::Packer::CoverArea(const std::string& name) {
  return FromAbove(CourseOf(*this, name), CourseCover::kPixel).Area();
}

std::optional<float> pack::Packer::GroundAt(const std::string& course, float x, float z) {
  // The first question about a course builds all of it, with its faces and light; later ones use
  // the kept one.
  return CourseOf(*this, course).land.GroundAt(x, z);
}
