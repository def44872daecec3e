// The road of a course as a model, from the same text as the level that karts drive on: Course "palm_bay" {}. Part 1 is
// everything painted, part 2 the boost pads.
#include <stdexcept>

#include "Packer.h"
#include "engine/Files.h"
#include "engine/Mesh.h"
#include "engine/Types.h"
#include "simulation/TrackCompiler.h"

using namespace engine;

namespace {

using sim::RoadMesh;
using sim::Section;

Vector3 Of(sim::V3 v) { return {v.x, v.y, v.z}; }

constexpr float kGrain = 9;  // metres that one picture of the ground covers

struct Painter {
  Mesh* mesh = new Mesh;
  std::vector<uint32_t> pads;

  void Quad(const Vector3 (&corners)[4], Color color, bool pad = false) {
    Vector3 normal = Cross(corners[1] - corners[0], corners[3] - corners[0]).Normalized();
    if (normal.y < 0 && std::abs(normal.y) > 0.2f) normal = normal * -1.0f;
    auto first = static_cast<uint32_t>(mesh->vertices.size());
    constexpr Vector2 whole[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
      const Vector3& at = corners[i];
      Vector2 grain = Vector2{at.x, at.z} / kGrain;  // runs on over all the ground
      mesh->vertices.push_back({at, PackNormal(normal), color.Packed(), pad ? whole[i] : grain});
    }
    auto& list = pad ? pads : mesh->indices;
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) list.push_back(first + corner);
  }
};

Color Hex(uint32_t rgb) { return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 0xff) / 255, static_cast<float>(rgb & 0xff) / 255, 1}; }

Color GroundColor(uint8_t surface, bool even) {
  switch (surface) {
    case sim::kSand: return Hex(even ? 0xf0d59a : 0xecd092);
    case sim::kGrass: return Hex(even ? 0x86cc5c : 0x7fc556);
    case sim::kIce: return Hex(0xd8f0fa);
    default: return Hex(even ? 0x6d7684 : 0x69727f);
  }
}

Bytes MakeCourse(const Value& body, pack::Packer& packer) {
  auto compiled = packer.Course(body["track"].Or(packer.AssetName()));
  RoadMesh road = compiled.Mesh();
  Painter painter;
  for (size_t i = 0; i + 5 < road.indices.size(); i += 6) {
    const RoadMesh::Vertex* v[4] = {&road.vertices[road.indices[i]], &road.vertices[road.indices[i + 1]], &road.vertices[road.indices[i + 2]], &road.vertices[road.indices[i + 5]]};
    Vector3 corners[4] = {Of(v[0]->pos), Of(v[1]->pos), Of(v[2]->pos), Of(v[3]->pos)};
    int stripe = static_cast<int>(v[0]->v / 4);
    bool even = stripe % 2 == 0;
    switch (v[0]->kind) {
      case RoadMesh::Kerb: painter.Quad(corners, Hex(even ? 0xf25a55 : 0xffffff)); break;
      case RoadMesh::Wall: painter.Quad(corners, Hex(even ? 0xfff3dc : 0x46a7e0)); break;
      case RoadMesh::PadKind: painter.Quad(corners, Hex(0xffffff), true); break;
      case RoadMesh::Verge: painter.Quad(corners, GroundColor(v[0]->surface, even)); break;
      default: painter.Quad(corners, GroundColor(v[0]->surface, even));
    }
  }
  const sim::Track& track = compiled.track;
  // The finish line, and a dashed line along the middle.
  for (int i = 0; i < 14; ++i)
    for (int row = 0; row < 2; ++row) {
      float offset = static_cast<float>(i) - 7, at = static_cast<float>(row) * 0.8f;
      Vector3 corners[4] = {Of(track.PointAt(0, at, offset, 0.03f)), Of(track.PointAt(0, at + 0.8f, offset, 0.03f)), Of(track.PointAt(0, at + 0.8f, offset + 1, 0.03f)), Of(track.PointAt(0, at, offset + 1, 0.03f))};
      painter.Quad(corners, Hex((i + row) % 2 ? 0x22314f : 0xffffff));
    }
  for (float at = 8; at < track.LapLength() - 8; at += 9) {
    const Section& section = track.roads[0].sections[static_cast<size_t>(at / sim::kSpacing)];
    if (section.flags & Section::Gap || section.surface != sim::kAsphalt) continue;
    Vector3 corners[4] = {Of(track.PointAt(0, at, -0.13f, 0.025f)), Of(track.PointAt(0, at + 3, -0.13f, 0.025f)), Of(track.PointAt(0, at + 3, 0.13f, 0.025f)), Of(track.PointAt(0, at, 0.13f, 0.025f))};
    painter.Quad(corners, Hex(0xe9edf2));
  }
  // Slopes carry the road; bridges have sides.
  float ground = body["ground"].Or(0.0f);
  for (const sim::Road& way : track.roads)
    for (int s = 0; s < static_cast<int>(way.sections.size()) - (way.loop ? 0 : 1); ++s) {
      const Section &a = way.sections[static_cast<size_t>(s)], &b = way.sections[static_cast<size_t>(way.Next(s))];
      for (int side : {-1, 1}) {
        if (a.flags & (side < 0 ? Section::OpenLeft : Section::OpenRight)) continue;
        auto edge = [&](const Section& section, float out, float down) {
          sim::V3 foot = section.pos + section.right * (static_cast<float>(side) * ((side < 0 ? section.wallLeft : section.wallRight) + out));
          return Vector3{foot.x, down < 0 ? ground - 0.2f : foot.y - down, foot.z};
        };
        bool bridge = (a.flags | b.flags) & Section::Bridge;
        float reach = 1.5f + std::max(a.pos.y - ground, 0.0f) * 1.6f;
        Vector3 corners[4] = {edge(a, 0, 0), edge(b, 0, 0), edge(b, bridge ? 0 : reach, bridge ? 1.2f : -1), edge(a, bridge ? 0 : reach, bridge ? 1.2f : -1)};
        painter.Quad(corners, bridge ? Hex(0xb9c2cf) : GroundColor(a.verge == sim::kAsphalt ? uint8_t{sim::kGrass} : a.verge, s / 2 % 2 == 0));
      }
    }
  Mesh* mesh = painter.mesh;
  mesh->parts = {0, static_cast<uint32_t>(mesh->indices.size())};
  mesh->indices.insert(mesh->indices.end(), painter.pads.begin(), painter.pads.end());
  Bytes bytes = mesh->Write();
  DestroyNow(mesh);
  return bytes;
}

const pack::RegisterMaker course{{"Course", "mesh", &MakeCourse}};

}  // namespace

sim::CompiledTrack pack::Packer::Course(const std::string& name) {
  std::string file = "tracks/" + name + ".track";
  auto text = files::ReadText(content_ + "/" + file);
  if (!text) throw std::runtime_error("no course " + name);
  return sim::CompileTrack(*text, "content/" + file);
}
