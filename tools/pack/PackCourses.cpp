// The road of a course as a model, from the same text as the level that karts drive on: Course "palm_bay" {}. Its first
// material is for all that is painted, its second one for the boost pads.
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

Color Hex(uint32_t rgb) {
  return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 0xff) / 255,
          static_cast<float>(rgb & 0xff) / 255, 1};
}

Color GroundColor(uint8_t surface, bool even) {
  switch (surface) {
    case sim::kSand: return Hex(even ? 0xf0d59a : 0xecd092);
    case sim::kGrass: return Hex(even ? 0x86cc5c : 0x7fc556);
    case sim::kIce: return Hex(0xd8f0fa);
    default: return Hex(even ? 0x6d7684 : 0x69727f);
  }
}

// A painted piece of the main road, from `at` on; `drift` is how far it moves to the right over its length.
void PaintOnRoad(Painter& painter, const sim::Track& track, float at, float length, float left, float width,
                 float height, Color color, float drift = 0) {
  float end = at + length, farLeft = left + drift;
  Vector3 corners[4] = {Of(track.PointAt(0, at, left, height)), Of(track.PointAt(0, end, farLeft, height)),
                        Of(track.PointAt(0, end, farLeft + width, height)),
                        Of(track.PointAt(0, at, left + width, height))};
  painter.Quad(corners, color);
}

void PaintSurfaces(Painter& painter, const RoadMesh& road) {
  for (size_t i = 0; i + 5 < road.indices.size(); i += 6) {
    const RoadMesh::Vertex& first = road.vertices[road.indices[i]];
    Vector3 corners[4];
    for (int k = 0; k < 4; ++k)
      corners[k] = Of(road.vertices[road.indices[i + static_cast<size_t>(k < 3 ? k : 5)]].pos);
    bool even = static_cast<int>(first.v / 4) % 2 == 0;
    switch (first.kind) {
      case RoadMesh::Kerb: painter.Quad(corners, Hex(even ? 0xf25a55 : 0xffffff)); break;
      case RoadMesh::Wall: painter.Quad(corners, Hex(even ? 0xfff3dc : 0x46a7e0)); break;
      case RoadMesh::PadKind: painter.Quad(corners, Hex(0xffffff), true); break;
      default: painter.Quad(corners, GroundColor(first.surface, even));
    }
  }
}

void PaintLines(Painter& painter, const sim::Track& track) {
  constexpr float kTile = 0.8f;
  for (int i = 0; i < 14; ++i)
    for (int row = 0; row < 2; ++row)
      PaintOnRoad(painter, track, static_cast<float>(row) * kTile, kTile, static_cast<float>(i) - 7, 1, 0.03f,
                  Hex((i + row) % 2 ? 0x22314f : 0xffffff));
  for (float at = 8; at < track.LapLength() - 8; at += 9) {
    const Section& section = track.roads[0].sections[static_cast<size_t>(at / sim::kSpacing)];
    if (!(section.flags & Section::Gap) && section.surface == sim::kAsphalt)
      PaintOnRoad(painter, track, at, 3, -0.13f, 0.26f, 0.025f, Hex(0xe9edf2));
  }
}

// What tyres have left where the racing lines bend.
void PaintSkidMarks(Painter& painter, const sim::Track& track) {
  constexpr float kBend = 0.009f, kTrack = 0.7f, kWidth = 0.24f;
  const sim::Road& road = track.roads[0];
  for (int s = 0; s < static_cast<int>(road.sections.size()) - 1; ++s) {
    const Section &here = road.sections[static_cast<size_t>(s)], &next = road.sections[static_cast<size_t>(s + 1)];
    if (std::abs(here.bend) < kBend || here.flags & Section::Gap || here.surface != sim::kAsphalt) continue;
    for (int line = 1; line < sim::kLines; ++line) {
      if ((s / 7 + line * 3) % 5 < 2) continue;  // not one long stripe
      for (float side : {-kTrack, kTrack})
        PaintOnRoad(painter, track, static_cast<float>(s) * sim::kSpacing, sim::kSpacing, here.line[line] + side,
                    kWidth, 0.01f + 0.002f * static_cast<float>(line), Hex(0x565e6b),
                    next.line[line] - here.line[line]);
    }
  }
}

// Slopes carry the road; bridges have sides.
void PaintSlopes(Painter& painter, const sim::Track& track, float ground) {
  for (const sim::Road& way : track.roads)
    for (int s = 0; s < static_cast<int>(way.sections.size()) - (way.loop ? 0 : 1); ++s) {
      const Section &a = way.sections[static_cast<size_t>(s)], &b = way.sections[static_cast<size_t>(way.Next(s))];
      for (int side : {-1, 1}) {
        if (a.flags & (side < 0 ? Section::OpenLeft : Section::OpenRight)) continue;
        auto edge = [&](const Section& section, float out, float down) {
          float wall = side < 0 ? section.wallLeft : section.wallRight;
          sim::V3 foot = section.pos + section.right * (static_cast<float>(side) * (wall + out));
          return Vector3{foot.x, down < 0 ? ground - 0.2f : foot.y - down, foot.z};
        };
        bool bridge = (a.flags | b.flags) & Section::Bridge;
        float reach = bridge ? 0 : 1.5f + std::max(a.pos.y - ground, 0.0f) * 1.6f, down = bridge ? 1.2f : -1;
        Vector3 corners[4] = {edge(a, 0, 0), edge(b, 0, 0), edge(b, reach, down), edge(a, reach, down)};
        uint8_t verge = a.verge == sim::kAsphalt ? uint8_t{sim::kGrass} : a.verge;
        painter.Quad(corners, bridge ? Hex(0xb9c2cf) : GroundColor(verge, s / 2 % 2 == 0));
      }
    }
}

Bytes MakeCourse(const Value& body, pack::Packer& packer) {
  sim::CompiledTrack compiled = packer.Course(body["track"].Or(packer.AssetName()));
  Painter painter;
  PaintSurfaces(painter, compiled.Mesh());
  PaintSkidMarks(painter, compiled.track);
  PaintLines(painter, compiled.track);
  PaintSlopes(painter, compiled.track, body["ground"].Or(0.0f));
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
