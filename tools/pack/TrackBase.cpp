// Writes the file that tells the game where the things of a course are.
#include <cstdio>

#include "pack/TrackCompiler.h"

namespace sim {

// Needs at least one place on the grid and one road, because the first of each is read without a
// check.
std::string CompiledTrack::TrackBase() const {
  std::string xml = "<?xml version=\"1.0\"?>\n<SceneBaseCell>\n";
  char text[256];
  auto transform = [&](V3 pos, V3 rot) {
    std::snprintf(text, sizeof text,
                  "<Pos x=\"%.3f\" y=\"%.3f\" z=\"%.3f\"/><Rot x=\"%.3f\" y=\"%.3f\" z=\"%.3f\"/><Scale x=\"1\" "
                  "y=\"1\" z=\"1\"/>",
                  pos.x, pos.y, pos.z, rot.x, rot.y, rot.z);
    xml += text;
  };
  auto slots = [&](const char* element, auto& items, auto write) {
    xml += std::string("<") + element + "><Children>\n";
    for (size_t i = 0; i < items.size(); ++i) write(items[i], i);
    xml += std::string("</Children></") + element + ">\n";
  };
  xml += "<CarCamera>";
  transform(track.grid[0].pos, EulerOf(Forward(track.grid[0].rot), Up(track.grid[0].rot)));
  xml += "</CarCamera>\n<MiniMapCamera>";
  // The limits start reversed, so that the first section replaces them.
  V3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};
  for (const Section& section : track.roads[0].sections) {
    low = {Min(low.x, section.pos.x), 0, Min(low.z, section.pos.z)};
    high = {Max(high.x, section.pos.x), Max(high.y, section.pos.y), Max(high.z, section.pos.z)};
  }
  // Half of the longer side, with a margin of 20.
  float reach = Max(high.x - low.x, high.z - low.z) / 2 + 20;
  // The camera looks straight down. 0.57735 is the tangent of 30 degrees, half of the field of
  // view written below, so the height makes `reach` just fit: a course of 400 by 300 gives 220,
  // and the camera hangs 381 above the highest section.
  transform({(low.x + high.x) / 2, high.y + reach / 0.57735f, (low.z + high.z) / 2}, {90, 0, 0});
  xml += "<Fov>60</Fov></MiniMapCamera>\n";
  auto named = [&](const std::string& name, V3 pos, V3 rot = {}) {
    xml += "<Slot Name=\"" + name + "\">";
    transform(pos, rot);
    xml += "</Slot>\n";
  };
  slots("ToolBox", track.boxes, [&](V3 pos, size_t i) { named("tb_" + std::to_string(i), pos); });
  slots("CoinsRoot", track.coins, [&](V3 pos, size_t i) { named("c_" + std::to_string(i), pos); });
  // Gates are named by group and not by index, so checkpoints of one group share a name, such as
  // CP_3_3_1_1 for group 3.
  slots("CheckPointRoot", track.checkpoints, [&](const Checkpoint& check, size_t) {
    std::string group = std::to_string(check.group);
    // A gate stands across the road, just behind the point from which on it counts as passed and is hidden.
    float along = track.Along(track.Find(check.pos)) - check.radius * 0.75f;
    // With a radius of 8, the gate stands 6 before the checkpoint's place along the road.
    V3 foot = track.PointAt(0, along, 0);
    // The direction is taken between points 2 before and 2 after the gate, and the up vector from
    // the ground at its foot, so it follows both bends and banked road.
    named("CP_" + group + "_" + group + "_1_1", foot,
          EulerOf(Normal(track.PointAt(0, along + 2, 0) - track.PointAt(0, along - 2, 0)),
                  track.GroundAt(track.Find(foot)).up));
  });
  // These slots have no names, so only their order tells them apart.
  slots("RealPlayer", track.grid, [&](const Pose& slot, size_t) {
    xml += "<Slot>";
    transform(slot.pos, EulerOf(Forward(slot.rot), Up(slot.rot)));
    xml += "</Slot>\n";
  });
  return xml + "</SceneBaseCell>\n";
}

}  // namespace sim
