// Puddles "palm_bay_puddles" {course = "palm_bay"}: the water that stands on its road when it rains.
#include <cmath>

#include "CoursePlan.h"
#include "Packer.h"
#include "engine/Mesh.h"
#include "engine/Types.h"

using namespace engine;

namespace {

// Makes an oval fuller, so that it fills more of its frame.
float Full(float part) { return std::copysign(std::pow(std::abs(part), 0.85f), part); }

Bytes MakePuddles(const Value& body, pack::Packer& packer) {
  // From the middle to the shore: the part of the way there, metres less than that, and how much one sees of the water.
  constexpr struct {
    float out, less, alpha;
  } kRings[] = {{0.5f, 0, 0.4f}, {1, 0.3f, 0.5f}, {1, 0.16f, 0.95f}, {1, 0, 0}};
  constexpr int kSteps = 28;
  constexpr float kRipples = 5;     // metres that one picture of them covers
  constexpr float kHigh = 0.03f;    // metres over the road
  constexpr float kUneven = 0.12f;  // of its size, by which the shore winds
  const sim::CompiledTrack& course = packer.Course(body["course"].ToText());
  auto* mesh = new Mesh;
  for (const sim::Pad& puddle : course.puddles) {
    const float along = (puddle.from + puddle.to) / 2, right = (puddle.left + puddle.right) / 2,
                length = (puddle.to - puddle.from) / 2, width = (puddle.right - puddle.left) / 2;
    const auto middle = static_cast<uint32_t>(mesh->vertices.size());
    auto add = [&](float ahead, float aside, float alpha) {
      const sim::V3 at = course.track.PointAt(puddle.road, along + ahead, right + aside, kHigh);
      mesh->vertices.push_back(
          {pack::Of(at), PackNormal(kUp), Color{1, 1, 1, alpha}.Packed(), Vector2{at.x, at.z} / kRipples});
    };
    add(0, 0, kRings[0].alpha);
    for (const auto& ring : kRings)
      for (int i = 0; i < kSteps; ++i) {
        const float around = static_cast<float>(i) * 2 * kPi / kSteps,
                    winds = 1 - kUneven * (1 + std::sin(around * 3 + along) * std::cos(around * 2 + right));
        const Vector2 shore{Full(std::cos(around)) * length * winds, Full(std::sin(around)) * width * winds},
            at = shore * ring.out * (1 - ring.less / shore.Length());
        add(at.x, at.y, ring.alpha);
      }
    for (uint32_t ring = 0; ring < std::size(kRings); ++ring)
      for (uint32_t i = 0; i < kSteps; ++i) {
        const uint32_t outer = middle + 1 + ring * kSteps, next = (i + 1) % kSteps;
        if (ring == 0) {
          mesh->indices.insert(mesh->indices.end(), {middle, outer + i, outer + next});
          continue;
        }
        const uint32_t inner = outer - kSteps;
        mesh->indices.insert(mesh->indices.end(),
                             {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next});
      }
  }
  Bytes bytes = mesh->Write();
  DestroyNow(mesh);
  return bytes;
}

const pack::RegisterMaker puddles{{"Puddles", "mesh", &MakePuddles}};

}  // namespace
