/*
 * Packs a course into bytes and back, and answers where a point lies on its roads. Write and Read
 * share one layout: a 16-byte header, then the lists that its checksum covers. Read checks the
 * sections before Measure derives a box from them, and needs that box before Reaches can judge
 * what stands on the course. During a race the caller keeps a Place: Find makes one from nothing,
 * Follow and Switch bring it up to date, and the look-ups for ground, surface and racing line use
 * its indices unchecked.
 */
#include "simulation/Track.h"

#include <ranges>

#include "simulation/Packed.h"

namespace sim {

namespace {

constexpr uint32_t kMagic = 0x564c5a52;  // "RZLV"
constexpr uint16_t kVersion = 1;
constexpr float kAround = 300;  // metres beside, above and below a course
constexpr float kWidest = 200;  // metres from the centre line to a wall

// Compares the squared length, without a root: a tolerance of 0.01 there lets lengths from about
// 0.995 to 1.005 pass.
bool IsUnit(V3 v) { return Abs(Dot(v, v) - 1) < 0.01f; }

uint32_t Crc(const uint8_t* data, size_t size) {
  uint32_t crc = ~0u;
  for (size_t i = 0; i < size; ++i) {
    crc ^= data[i];
    // The common reflected CRC-32, bit by bit. `0u - (crc & 1)` is all ones when the lowest bit is
    // set and zero otherwise, so the polynomial is mixed in without a branch.
    for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (0xedb88320u & (0u - (crc & 1)));
  }
  return ~crc;
}

// Refuses numbers that are far greater than any in a course: sums of them become NaN, and a NaN as an index reads
// beyond its list.
struct LevelIn : In {
  using In::In;
  template <class T>
  T Take() {
    T value = In::Take<T>();
    if constexpr (std::is_floating_point_v<T>)
      if (Abs(value) > 1e6f) return Fail(), T{};
    return value;
  }
  V3 TakeV3() {
    V3 v;
    // These reads use the Take above, so each coordinate gets the size limit. The comma operator
    // fixes the order x, y, z.
    v.x = Take<float>(), v.y = Take<float>(), v.z = Take<float>();
    return v;
  }
};

// One list of fields for both directions.
template <class S, class F>
void Fields(S& s, F f) {
  // This order is the file's layout: 48 bytes of vectors, 16 of widths, 3 single bytes, 20 of
  // lines and 4 of bend, 91 in all. Read names that sum for its section list. Whoever adds or
  // moves a field must change it there and raise kVersion.
  f(s.pos), f(s.forward), f(s.right), f(s.up), f(s.edgeLeft), f(s.edgeRight), f(s.wallLeft), f(s.wallRight),
      f(s.surface), f(s.verge), f(s.flags);
  for (auto& line : s.line) f(line);
  f(s.bend);
}

struct Writer {
  std::vector<uint8_t> bytes;
  template <class T>
  void Put(const T& value) {
    // Copies the value as it lies in memory, in the machine's byte order and with any padding.
    auto* raw = reinterpret_cast<const uint8_t*>(&value);
    bytes.insert(bytes.end(), raw, raw + sizeof(T));
  }
  template <class T, class F>
  void List(const std::vector<T>& items, F put) {
    Put(static_cast<uint16_t>(items.size()));
    for (const T& item : items) put(item);
  }
};

}  // namespace

std::vector<uint8_t> Track::Write() const {
  // The lists get a writer of their own, because the header in front of them needs their final
  // size and checksum.
  Writer w;
  w.List(roads, [&](const Road& road) {
    w.Put(static_cast<uint8_t>(road.loop)), w.Put(road.from), w.Put(road.to);
    w.List(road.sections, [&](const Section& section) { Fields(section, [&](auto& field) { w.Put(field); }); });
  });
  w.List(pads, [&](const Pad& pad) {
    w.Put(pad.road), w.Put(pad.surface), w.Put(pad.from), w.Put(pad.to), w.Put(pad.left), w.Put(pad.right);
  });
  w.List(grid, [&](const Pose& pose) { w.Put(pose.pos), w.Put(pose.rot); });
  w.List(boxes, [&](V3 box) { w.Put(box); });
  w.List(coins, [&](V3 coin) { w.Put(coin); });
  w.List(checkpoints, [&](const Checkpoint& check) { w.Put(check.pos), w.Put(check.group), w.Put(check.radius); });
  w.List(movers, [&](const Mover& mover) {
    w.Put(mover.id), w.Put(mover.type), w.Put(static_cast<uint8_t>(mover.turns)), w.Put(mover.speed), w.Put(mover.box);
    w.List(mover.path, [&](const Pose& pose) { w.Put(pose.pos), w.Put(pose.rot); });
  });
  Writer file;
  file.Put(kMagic), file.Put(kVersion), file.Put(static_cast<uint16_t>(0));
  file.Put(static_cast<uint32_t>(w.bytes.size())), file.Put(Crc(w.bytes.data(), w.bytes.size()));
  file.bytes.insert(file.bytes.end(), w.bytes.begin(), w.bytes.end());
  return file.bytes;
}

std::optional<Track> Track::Read(const uint8_t* data, size_t size, std::string& problem) {
  auto fail = [&](const char* text) { return problem = text, std::nullopt; };
  LevelIn in(data, size);
  bool known = in.Take<uint32_t>() == kMagic;
  if (!known || in.Take<uint16_t>() != kVersion) return fail("no level file of this version");
  in.Take<uint16_t>();
  size_t length = in.Take<uint32_t>();
  uint32_t crc = in.Take<uint32_t>();
  // The order matters: once the length equals what is left, `data + size - length` points into the
  // buffer, and only then may the checksum run.
  if (!in.Ok() || length != in.Left() || crc != Crc(data + size - length, length)) return fail("damaged level file");

  Track track;
  auto pose = [&] {
    Pose p;
    p.pos = in.TakeV3(), p.rot = in.TakeQ4();
    return p;
  };
  // The first number, here and in the lists below, is the fewest bytes one item takes in the file:
  // for a road 1 + 4 + 4 + 2 = 11, with no sections.
  track.roads.resize(in.TakeCount<uint16_t>(11, kMostRoads));
  for (Road& road : track.roads) {
    road.loop = in.Take<uint8_t>() != 0, road.from = in.Take<float>(), road.to = in.Take<float>();
    road.sections.resize(in.TakeCount<uint16_t>(91, 8000));
    for (Section& section : road.sections)
      Fields(section, [&](auto& field) {
        // A V3 is no floating-point type, so a plain Take would read it without the size limit.
        if constexpr (std::is_same_v<std::remove_reference_t<decltype(field)>, V3>)
          field = in.TakeV3();
        else
          field = in.Take<std::remove_reference_t<decltype(field)>>();
      });
  }
  track.pads.resize(in.TakeCount<uint16_t>(18, 500));
  for (Pad& pad : track.pads) {
    pad.road = in.Take<uint8_t>(), pad.surface = in.Take<uint8_t>();
    pad.from = in.Take<float>(), pad.to = in.Take<float>(), pad.left = in.Take<float>(), pad.right = in.Take<float>();
  }
  track.grid.resize(in.TakeCount<uint16_t>(28, 8));
  for (Pose& slot : track.grid) slot = pose();
  track.boxes.resize(in.TakeCount<uint16_t>(12, MAX_TOOLBOX_NUM));
  for (V3& box : track.boxes) box = in.TakeV3();
  track.coins.resize(in.TakeCount<uint16_t>(12, MAX_COIN_NUM));
  for (V3& coin : track.coins) coin = in.TakeV3();
  track.checkpoints.resize(in.TakeCount<uint16_t>(17, MAX_CHECKPOINT_NUM));
  for (Checkpoint& check : track.checkpoints)
    check.pos = in.TakeV3(), check.group = in.Take<uint8_t>(), check.radius = in.Take<float>();
  track.movers.resize(in.TakeCount<uint16_t>(23, MAX_DYNAMICOBJECT_NUM * 2));
  for (Mover& mover : track.movers) {
    mover.id = in.Take<int16_t>(), mover.type = in.Take<int16_t>(), mover.turns = in.Take<uint8_t>() != 0;
    mover.speed = in.Take<float>(), mover.box = in.TakeV3();
    mover.path.resize(in.TakeCount<uint16_t>(28, 64));
    for (Pose& p : mover.path) p = pose();
    // A turner stands on one pose, but a way to and fro needs two ends.
    if (mover.path.size() < (mover.turns ? 1 : 2)) in.Fail();
  }
  // One check covers all the reads above. Bytes left over after the last list count as damage too.
  if (!in.Ok() || in.Left() != 0) return fail("damaged level file: a list does not fit");
  // The empty test comes first because roads[0] is read next. Measure needs that road, and Follow
  // relies on the main one being a loop.
  if (track.roads.empty() || !track.roads[0].loop || track.grid.empty())
    return fail("a level needs a closed road and a starting grid");
  for (const Road& road : track.roads) {
    if (road.sections.size() < 8) return fail("a road is too short");
    if (&road != &track.roads[0] && (road.from < 0 || road.to <= road.from))
      return fail("a side road leads nowhere on the main one");
    for (int i = 0; i < static_cast<int>(road.sections.size()); ++i) {
      const Section& section = road.sections[static_cast<size_t>(i)];
      // On a loop Before(0) is the last section, so the closing gap is measured like the others;
      // on an open road it is 0 itself and the step is zero.
      V3 step = section.pos - road.sections[static_cast<size_t>(road.Before(i))].pos;
      bool isNarrow = true;
      for (float width : {section.edgeLeft, section.edgeRight, section.wallLeft, section.wallRight})
        isNarrow &= Abs(width) < kWidest;
      for (float line : section.line) isNarrow &= Abs(line) < kWidest;
      if (section.surface >= kSurfaces || section.verge >= kSurfaces || !isNarrow || !IsUnit(section.up) ||
          !IsUnit(section.forward) || !IsUnit(section.right) || Length(step) > kSpacing * 4 || Abs(section.bend) > 10)
        return fail("a road section makes no sense");
    }
  }
  // Has to run before anything is asked of Reaches: until then the box spans a million metres each
  // way.
  track.Measure();
  for (const Pad& pad : track.pads)
    if (pad.road >= track.roads.size() || pad.surface >= kSurfaces) return fail("a pad lies on no road");
  bool isNear = true;
  auto check = [&](const auto& places, auto pos) {
    for (auto& place : places) isNear &= track.Reaches(pos(place));
  };
  auto itself = [](V3 pos) { return pos; };
  auto member = [](auto& place) { return place.pos; };
  check(track.boxes, itself), check(track.coins, itself), check(track.grid, member), check(track.checkpoints, member);
  for (const Mover& mover : track.movers) check(mover.path, member);
  if (!isNear) return fail("something stands far away from the course");
  return track;
}

// ---- places ----

void Track::Measure() {
  // Starts from a real point, as a start at zero would stretch the box of a distant course to the
  // origin.
  low_ = high_ = roads[0].sections[0].pos;
  for (const Road& road : roads)
    for (const Section& section : road.sections) {
      V3 pos = section.pos;
      low_ = {Min(low_.x, pos.x), Min(low_.y, pos.y), Min(low_.z, pos.z)};
      high_ = {Max(high_.x, pos.x), Max(high_.y, pos.y), Max(high_.z, pos.z)};
    }
  V3 around{kAround, kAround, kAround};
  low_ = low_ - around, high_ = high_ + around;
}

bool Track::Reaches(V3 point) const {
  // A NaN coordinate fails its comparisons and so counts as outside.
  return point.x > low_.x && point.x < high_.x && point.y > low_.y && point.y < high_.y && point.z > low_.z &&
         point.z < high_.z;
}

void Track::Follow(Place& place, V3 point) const {
  const Road& road = roads[static_cast<size_t>(place.road)];
  // The bound ends the walk where neighbouring sections in a sharp bend would send the point back
  // and forth between them.
  for (int steps = 0; steps < 64; ++steps) {
    const Section& a = road.sections[static_cast<size_t>(place.section)];
    int next = road.Next(place.section);
    const Section& b = road.sections[static_cast<size_t>(next)];
    // `since` is how far the point is past section a, `left` how far it still has to b, each along
    // that section's own forward. A negative one means the point lies outside this pair on that
    // side.
    float since = Dot(point - a.pos, a.forward), left = Dot(b.pos - point, b.forward);
    if (since < 0 && road.Before(place.section) != place.section) {
      place.section = static_cast<int16_t>(road.Before(place.section));
    } else if (left < 0 && next != place.section && (road.loop || next + 1 < static_cast<int>(road.sections.size()))) {
      // An open road stops at its last section but one, so that there is still a next one to blend
      // with.
      place.section = static_cast<int16_t>(next);
    } else {
      // Both ends of a side road lie on the main one.
      if ((since < 0 || left < 0) && !road.loop && Switch(place, point)) return;
      // With since 0.5 and left 1.5 the part is 0.25. The least divisor of 0.01 avoids a division
      // by zero, and the clamp holds a point beyond an open end at that end.
      place.part = Clamp(since / Max(since + left, 0.01f), 0.0f, 1.0f);
      break;
    }
  }
  const Section& a = road.sections[static_cast<size_t>(place.section)];
  const Section& b = road.sections[static_cast<size_t>(road.Next(place.section))];
  V3 away = point - Lerp(a.pos, b.pos, place.part);
  place.offset = Dot(away, Normal(Lerp(a.right, b.right, place.part)));
  place.height = Dot(away, Normal(Lerp(a.up, b.up, place.part)));
}

Place Track::Find(V3 point) const {
  Place best;
  // Only every second section is compared; Follow then walks the remaining step and works out
  // part, offset and height.
  float nearest = 1e30f;
  for (size_t r = 0; r < roads.size(); ++r)
    for (size_t s = 0; s < roads[r].sections.size(); s += 2) {
      V3 away = point - roads[r].sections[s].pos;
      away.y *= 3;  // a road above or below is farther away than it looks, so that bridges keep their karts
      if (float distance = Dot(away, away); distance < nearest) {
        nearest = distance;
        best.road = static_cast<int16_t>(r);
        best.section = static_cast<int16_t>(s);
      }
    }
  Follow(best, point);
  return best;
}

bool Track::Switch(Place& place, V3 point, float inside) const {
  for (size_t r = 0; r < roads.size(); ++r) {
    // Side roads meet the main road only.
    if (static_cast<int>(r) == place.road || (place.road != 0 && r != 0)) continue;
    Place other;
    other.road = static_cast<int16_t>(r);
    const Road& road = roads[r];
    if (place.road == 0) {
      float along = Along(place);
      // Tries the end whose junction is nearer: at 100 metres, a side road from 90 to 300 is
      // entered at its start.
      bool atStart = Abs(along - road.from) < Abs(along - road.to);
      other.section = static_cast<int16_t>(atStart ? 0 : static_cast<int>(road.sections.size()) - 2);
    } else {
      const Road& side = roads[static_cast<size_t>(place.road)];
      bool atStart = place.section * 2 < static_cast<int>(side.sections.size());
      // A junction at 90 metres is section 45 of the main road. The remainder below brings one at
      // the very end of the lap back to section 0.
      int section = static_cast<int>((atStart ? side.from : side.to) / kSpacing);
      other.section = static_cast<int16_t>(section % static_cast<int>(road.sections.size()));
    }
    // Follow can call Switch again at the end of a side road, but that call follows the main road,
    // which is a loop and does not switch, so the recursion ends there.
    Follow(other, point);
    if (other.road == place.road) continue;  // beyond the end of the other road, which leads back to this one
    Ground ground = GroundAt(other);
    V3 away = point - ground.point;
    // With walls 8 metres away on both sides and `inside` 1, offsets between -7 and 7 count. The
    // height limit keeps out a road on another level.
    bool beside =
        other.offset > inside - ground.wallLeft && other.offset < ground.wallRight - inside && Abs(other.height) < 3;
    // What remains along `forward` is how far the point overshoots an end. `place` is written only
    // here, so a false result leaves it as it was.
    if (beside && Abs(Dot(away, ground.forward)) < kSpacing) return place = other, true;
  }
  return false;
}

uint8_t Track::SurfaceAt(const Place& place) const {
  // Metres along the place's own road, unlike Along: section 10 and part 0.5 make 21. Going
  // backwards through the pads lets a later one cover an earlier one.
  float along = (static_cast<float>(place.section) + place.part) * kSpacing;
  for (const Pad& pad : std::views::reverse(pads))
    if (pad.road == place.road && along >= pad.from && along <= pad.to && place.offset >= pad.left &&
        place.offset <= pad.right)
      return pad.surface;
  return SurfaceBelowPads(place);
}

uint8_t Track::SurfaceBelowPads(const Place& place) const {
  const Road& road = roads[static_cast<size_t>(place.road)];
  const Section& a = road.sections[static_cast<size_t>(place.section)];
  const Section& b = road.sections[static_cast<size_t>(road.Next(place.section))];
  // edgeLeft is a distance, hence the minus: halfway between 4 and 5, offsets below -4.5 are on
  // the verge.
  bool isBeside = place.offset < -Lerp(a.edgeLeft, b.edgeLeft, place.part) ||
                  place.offset > Lerp(a.edgeRight, b.edgeRight, place.part);
  return isBeside ? a.verge : a.surface;
}

Track::Ground Track::GroundAt(const Place& place) const {
  const Road& road = roads[static_cast<size_t>(place.road)];
  const Section& a = road.sections[static_cast<size_t>(place.section)];
  const Section& b = road.sections[static_cast<size_t>(road.Next(place.section))];
  float t = place.part;
  Ground ground;
  // A blend of two different unit vectors is shorter than one, so it is brought back to length
  // before offsets are measured along it.
  ground.right = Normal(Lerp(a.right, b.right, t));
  ground.up = Normal(Lerp(a.up, b.up, t));
  ground.forward = Normal(Lerp(a.forward, b.forward, t));
  ground.point = Lerp(a.pos, b.pos, t) + ground.right * place.offset;
  ground.edgeLeft = Lerp(a.edgeLeft, b.edgeLeft, t), ground.edgeRight = Lerp(a.edgeRight, b.edgeRight, t);
  ground.wallLeft = Lerp(a.wallLeft, b.wallLeft, t), ground.wallRight = Lerp(a.wallRight, b.wallRight, t);
  ground.flags = a.flags;
  return ground;
}

V3 Track::PointAt(int road, float along, float offset, float height) const {
  const Road& way = roads[static_cast<size_t>(road)];
  float length = way.Length();
  // Rounding down also wraps negative distances: on a lap of 1000 metres, -30 becomes 970.
  if (way.loop) along -= std::floor(along / length) * length;
  // Staying just short of the end keeps the section index inside the list and, on an open road,
  // leaves a next section.
  along = Clamp(along, 0.0f, length - 0.01f);
  Place place;
  place.road = static_cast<int16_t>(road);
  place.section = static_cast<int16_t>(along / kSpacing);
  place.part = along / kSpacing - static_cast<float>(place.section);
  place.offset = offset;
  Ground ground = GroundAt(place);
  return ground.point + ground.up * height;
}

// Where a racing line is, so many metres further on. Side roads lead back to the main one.
V3 Track::LinePoint(const Place& from, float ahead, int line) const {
  int road = from.road;
  float along = (static_cast<float>(from.section) + from.part) * kSpacing + ahead;
  if (road != 0 && along > roads[static_cast<size_t>(road)].Length()) {
    // With a side road 100 metres long that rejoins at 350, a point 110 metres along it is at 360
    // on the main road.
    along += roads[static_cast<size_t>(road)].to - roads[static_cast<size_t>(road)].Length();
    road = 0;
  }
  const Road& way = roads[static_cast<size_t>(road)];
  if (way.loop) along -= std::floor(along / way.Length()) * way.Length();
  int section = Clamp(static_cast<int>(along / kSpacing), 0, static_cast<int>(way.sections.size()) - 1);
  return PointAt(road, along, way.sections[static_cast<size_t>(section)].line[line]);
}

float Track::BendAhead(const Place& from, float ahead) const {
  const Road& way = roads[static_cast<size_t>(from.road)];
  // On a loop the remainder wraps forwards only, so the sum must not be negative. A side road
  // stays at its last section instead of going on to the main one.
  int section = from.section + static_cast<int>(ahead / kSpacing), count = static_cast<int>(way.sections.size());
  return way.sections[static_cast<size_t>(way.loop ? section % count : Clamp(section, 0, count - 1))].bend;
}

float Track::Along(const Place& place) const {
  float along = (static_cast<float>(place.section) + place.part) * kSpacing;
  if (place.road == 0) return along;
  const Road& side = roads[static_cast<size_t>(place.road)];
  // Stretches the side road to the part it replaces: 50 of 100 metres, between 200 and 350, count
  // as 275.
  return side.from + (side.to - side.from) * along / side.Length();
}

}  // namespace sim
