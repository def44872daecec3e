// Functions that the content's sources can use to ask about courses.
#include <algorithm>
#include <filesystem>

#include "CoursePlan.h"
#include "Packer.h"

using namespace engine;

namespace pack {

template <class T, class Make>
static Value ListOf(const std::vector<T>& items, Make make) {
  auto list = std::make_shared<Map>();
  for (const T& item : items) list->entries.emplace_back(static_cast<int>(list->entries.size()) + 1, make(item));
  return Value(std::move(list));
}
static Value TableOf(std::initializer_list<std::pair<const char*, Value>> entries) {
  auto table = std::make_shared<Map>();
  for (auto& [name, value] : entries) table->Set(name, value);
  return Value(std::move(table));
}

void Packer::DefineCourseWords() {
  auto define = [&](const char* name, std::function<Value(Arguments)> call) {
    script_.Set(name, Function::Of(std::move(call)));
  };
  script_.Set("courseTiles", kCourseTiles);
  std::vector<std::string> courses;  // by name
  std::error_code none;              // content may do without courses
  for (auto& entry : std::filesystem::directory_iterator(content_ + "/tracks", none))
    if (entry.path().extension() == ".track") courses.push_back(entry.path().stem());
  std::sort(courses.begin(), courses.end());
  script_.Set("courses", ListOf(courses, [](const std::string& name) { return Value(name); }));
  define("lookOf", [this](Arguments a) { return Look(a[0].ToText()); });
  define("lapOf", [this](Arguments a) { return Value(Course(a[0].ToText()).track.LapLength()); });  // metres
  // What stands beside a course: a list of {kind, pos, yaw, scale}.
  define("sceneryOf", [this](Arguments a) {
    return ListOf(Course(a[0].ToText()).scenery, [](const sim::Scenery& thing) {
      return TableOf({{"kind", thing.kind}, {"pos", Of(thing.pos)}, {"yaw", thing.yaw}, {"scale", thing.scale}});
    });
  });
  // Where item boxes and coins lie on a course.
  define("itemsOf", [this](Arguments a) {
    const sim::Track& track = Course(a[0].ToText()).track;
    return TableOf({{"boxes", ListOf(track.boxes, &Of)}, {"coins", ListOf(track.coins, &Of)}});
  });
  // A place on a course, for what stands on the road itself: placeOn("owl_pass", 560, offset, height, road). `left` and
  // `right` are how far its walls are from the middle.
  define("placeOn", [this](Arguments a) {
    const sim::Track& track = Course(a[0].ToText()).track;
    auto number = [&](size_t i) { return a.size() > i ? a[i].To<float>() : 0; };
    auto point = [&](float along, float aside) {
      return track.PointAt(static_cast<int>(number(4)), number(1) + along, number(2) + aside, number(3));
    };
    sim::V3 at = point(0, 0), way = sim::Normal(point(1, 0) - at);
    const auto& sections = track.roads[static_cast<size_t>(number(4))].sections;
    const float section = Repeat(number(1) / sim::kSpacing, static_cast<float>(sections.size()));
    const sim::Section& walls = sections[static_cast<size_t>(section) % sections.size()];
    return TableOf({{"pos", Of(at)},
                    {"rot", Of(sim::EulerOf(way, sim::Cross(way, point(0, 1) - at)))},
                    {"left", walls.wallLeft},
                    {"right", walls.wallRight}});
  });
  // Where the lap has no road, behind its ramp: {from, to} in metres. Nothing on a course without one.
  define("gapOf", [this](Arguments a) {
    const auto& sections = Course(a[0].ToText()).track.roads[0].sections;
    auto isGap = [](const sim::Section& section) { return (section.flags & sim::Section::Gap) != 0; };
    const auto from = std::ranges::find_if(sections, isGap), to = std::find_if_not(from, sections.end(), isGap);
    if (from == sections.end()) return Value();
    auto metres = [&](auto section) { return static_cast<float>(section - sections.begin()) * sim::kSpacing; };
    return TableOf({{"from", metres(from)}, {"to", metres(to)}});
  });
  // Height of the land at a point; none on a road.
  define("groundAt", [this](Arguments a) {
    auto height = GroundAt(a[0].ToText(), a[1].To<float>(), a[2].To<float>());
    return height ? Value(*height) : Value();
  });
  define("lampsArea", [this](Arguments a) { return Value(LampsArea(a[0].ToText())); });
  define("coverArea", [this](Arguments a) { return Value(CoverArea(a[0].ToText())); });
  // The centre line of a road from above: a list of {x, z}. Road 0 is the lap, the others are short cuts.
  define("mapOf", [this](Arguments a) {
    const sim::Track& track = Course(a[0].ToText()).track;
    size_t road = a.size() > 1 ? a[1].To<size_t>() : 0;
    if (road >= track.roads.size()) return Value();
    return ListOf(track.roads[road].sections, [](const sim::Section& section) {
      return Vector2{section.pos.x, section.pos.z};
    });
  });
}

}  // namespace pack
