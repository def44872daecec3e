/*
 * Turns a compiled track and its look into coloured faces. The constructor measures the main road,
 * lists the sections the land carries and reads the look's settings, then runs the painting steps
 * in a fixed order, with the lamps last. Quad adds a face to the shared list, turned to the wanted
 * side, and Paint finds its colours by name. At, Wall and IsInside answer questions about the main
 * road, which is treated as a closed loop.
 */
#include "CourseShape.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Packer.h"

using namespace engine;

namespace pack {

// Adds the cross products of both triangles, so a bent quad gets a mean direction. In a triangle
// the last two corners are one, and the second product is zero.
Vector3 Face::Normal() const {
  return (Cross(corners[1] - corners[0], corners[2] - corners[0]) +
          Cross(corners[2] - corners[0], corners[3] - corners[0]))
      .Normalized();
}

CourseShape::CourseShape(sim::CompiledTrack made, Value look)
    : course_(std::move(made)), look_(std::move(look)), main_(course_.track.roads[0]) {
  for (const Section& section : main_.sections) {
    low_ = {std::min(low_.x, section.pos.x), 0, std::min(low_.z, section.pos.z)};
    high_ = {std::max(high_.x, section.pos.x), 0, std::max(high_.z, section.pos.z)};
  }
  cell_ = look_["land"]["cell"].Or(cell_);
  trestle_ = look_["trestle"].Or(false);
  hasLamps_ = !look_["lamps"].IsNone();
  // These pointers, like main_, point into course_, so its roads and sections must stay in place.
  for (const sim::Road& road : course_.track.roads)
    for (const Section& section : road.sections)
      if (!(section.flags & Section::Bridge) && !(trestle_ && &road != &main_))
        carried_.push_back({&section, &road == &main_ ? static_cast<int>(&section - main_.sections.data()) : -1});
  if (Value level = look_["water"]["level"]; !level.IsNone()) waterLevel_ = level.To<float>();
  const Value hills = look_["land"]["hills"];
  for (int i = 0; i < hills.Count(); ++i) {
    auto n = hills[i].To<std::vector<float>>();
    // Fewer than four numbers throw; without a fifth, the edge equals the radius.
    hills_.push_back({n.at(0), n.at(1), n.at(2), n.at(3), n.size() > 4 ? n[4] : n[2]});
  }
  const Value light = look_["light"];
  sun_ = light["from"].To<Vector3>().Normalized();
  sunColor_ = ColorOf(light["sun"]), skyColor_ = ColorOf(light["sky"]), groundColor_ = ColorOf(light["ground"]);
  indoorColor_ = ColorOf(light["indoors"], groundColor_);

  PaintRoads();
  PaintMarks();
  PaintSkidMarks();
  PaintParapets();
  PaintBoards();
  PaintGaps();
  PaintTunnel();
  PaintBridge();
  if (trestle_) PaintTrestle();
  PaintLand();
  LightLamps();
}

int CourseShape::TileOf(Vector3 at) const {
  auto part = [](float t, int count) {
    // Points beyond the main road's bounds fall into the outermost tiles. At the far edge t is 1,
    // which gives row 4 of 4 and is clamped to 3.
    return std::clamp(static_cast<int>(t * static_cast<float>(count)), 0, count - 1);
  };
  return part((at.z - low_.z) / (high_.z - low_.z), kRows) * kColumns +
         part((at.x - low_.x) / (high_.x - low_.x), kColumns);
}

// `kerb = {"#ff5f58", "#ffffff", glow = 0.4}`: two colours take turns along the road.
Ink CourseShape::Paint(const char* name, bool even) const {
  Value ink = look_["paint"][name];
  if (ink.IsNone()) throw std::runtime_error(course_.track.name + " has no paint \"" + name + "\"");
  if (ink.If<std::string>()) return {ColorOf(ink)};
  return {ColorOf(ink[even || ink.Count() < 2 ? 0 : 1]), ink["glow"].Or(0.0f)};
}

Face& CourseShape::Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 towards, Ink ink) {
  Face face{{a, b, c, d}, ink};
  // Swapping two opposite corners reverses the winding and keeps the outline.
  if (Dot(face.Normal(), towards) < 0) std::swap(face.corners[1], face.corners[3]);
  // The reference holds only until the next face is added, as the vector may move.
  return faces.emplace_back(face);
}
const Section& CourseShape::At(int i) const {
  auto n = static_cast<int>(main_.sections.size());
  // The second remainder handles negative numbers: with 100 sections, -1 becomes 99.
  return main_.sections[static_cast<size_t>((i % n + n) % n)];
}
Vector3 CourseShape::Wall(const Section& s, int side, float out, float up) {
  float wall = side < 0 ? -s.wallLeft - out : s.wallRight + out;
  return Of(s.pos + s.right * wall + s.up * up);
}
bool CourseShape::IsOpen(const Section& s, int side) {
  return s.flags & (side < 0 ? Section::OpenLeft : Section::OpenRight);
}
bool CourseShape::IsInside(float x, float z) const {
  bool inside = false;
  for (int i = 0; i < static_cast<int>(main_.sections.size()); ++i) {
    sim::V3 a = At(i).pos, b = At(i + 1).pos;
    // Each edge crossed on the way towards larger x flips the answer. The first test also skips
    // edges of constant z, which would divide by zero.
    if ((a.z > z) != (b.z > z) && x < (b.x - a.x) * (z - a.z) / (b.z - a.z) + a.x) inside = !inside;
  }
  return inside;
}

}  // namespace pack
