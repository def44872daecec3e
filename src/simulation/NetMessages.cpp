/*
 * Turns the race state that a server sends, and the inputs that a client sends, into bytes and
 * back. PutFields and TakeFields go through the same lists of fields in the same order; no names
 * or types travel, so a step that only one direction makes shifts all that comes after it. A state
 * holds the race, the karts and the road first, then events, things and counters, which are cut to
 * the room that is left. Its reader lays the message over a copy of the client's own world, so
 * whatever was not sent stays as foreseen, and a message that fails a check gives no result.
 * Inputs travel as runs of equal control words, the newest first.
 */
#include "simulation/NetMessages.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <type_traits>

namespace sim {

namespace {

// Both readers refuse another version: the bytes do not describe themselves, so a changed list of
// fields would be read as wrong values.
constexpr uint8_t kState = 'S', kInput = 'C', kVersion = 5;
// Bytes that whatever stands before leaves free: for the counters of one kart, which rarely take more, for how the race
// stands for it, and for things on the road.
constexpr size_t kRoomForCounters = 60, kRoomForStanding = 60, kRoomForThings = 300;
// The largest int16_t and int8_t, so that a part between -1 and 1 fits its type.
constexpr float kWayUnit = 32767, kRoughWayUnit = 127;  // of a direction's parts as they travel

// ---- fields ----
//
// Each record that travels has one list of its fields. Both directions visit it: PutFields writes them, TakeFields
// fills them in. A smaller message visits fewer of these lists, or one of its own.
//
// Most fields are 0 most of the time. Those are left out: before each eight fields goes a byte with a bit for every one
// that follows.

class PutFields {
 public:
  explicit PutFields(Out& out) : out_(out) {}
  void operator()(const auto&... values) { (Put(values), ...); }
  // Directions: vectors of length 1.
  void Way(const auto&... ways) { (PutWay<int16_t>(ways, kWayUnit), ...); }
  // What need not be exact travels with three digits, or as a direction to half a degree.
  void Rough(const auto&... values) { (PutRough(values), ...); }
  void RoughWay(const auto&... ways) { (PutWay<int8_t>(ways, kRoughWayUnit), ...); }
  // Whole numbers that are mostly small, in few bytes.
  void Short(const auto&... values) { (out_.PutShort(static_cast<uint32_t>(values)), ...); }
  // How many elements follow.
  void Count(const auto& count, size_t) { out_.Put(static_cast<uint8_t>(count)); }

 private:
  // As a plain byte, which the reader can compare with NT_Count before it makes a kind of it.
  void Put(RzNitroType kind) { Put(static_cast<uint8_t>(kind)); }
  // Each part is a field with its own bit: a vector along one axis sends one number.
  void Put(V3 v) { Put(v.x), Put(v.y), Put(v.z); }
  template <class Part>
  void PutWay(V3 way, float unit) {
    // The product is cut, not rounded: 0.6 and 0.8 travel roughly as 76 and 101. The reader brings
    // the vector back to length 1, which gives about 0.601 and 0.799, and so it needs no unit.
    for (float part : {way.x, way.y, way.z}) Put(static_cast<Part>(Clamp(part, -1.0f, 1.0f) * unit));
  }
  void PutRough(V3 v) { PutRough(v.x), PutRough(v.y), PutRough(v.z); }
  // The upper half of the number, rounded.
  void PutRough(float value) { Put(static_cast<uint16_t>((std::bit_cast<uint32_t>(value) + 0x8000) >> 16)); }
  // The byte of bits goes out as 0 and is patched whenever one of its eight fields is not 0.
  // Single bytes 0, 5, 0 become the two bytes 2, 5. The patch goes by position, so other output,
  // such as that of Short or Count, may stand between the bits and their fields. A float of -0
  // equals 0 and arrives as +0.
  void Put(const auto& value) {
    if (visited_ % 8 == 0) bitsAt_ = out_.Size(), bits_ = 0, out_.Put(bits_);
    if (value != std::remove_cvref_t<decltype(value)>{}) {
      bits_ = static_cast<uint8_t>(bits_ | 1 << visited_ % 8);
      out_.Put(value).Patch(bitsAt_, bits_);
    }
    ++visited_;
  }
  Out& out_;
  // Groups of eight run on over all records that one visitor sees. The reader has to begin a new
  // visitor exactly where the writer did, or it takes a value for a byte of bits.
  size_t visited_ = 0, bitsAt_ = 0;
  uint8_t bits_ = 0;
};

class TakeFields {
 public:
  explicit TakeFields(In& in) : in_(in) {}
  void operator()(auto&... values) { (Take(values), ...); }
  void Way(auto&... ways) { (TakeWay<int16_t>(ways), ...); }
  void Rough(auto&... values) { (TakeRough(values), ...); }
  void RoughWay(auto&... ways) { (TakeWay<int8_t>(ways), ...); }
  // The way back through int32_t restores negative numbers, which were written as large unsigned
  // ones.
  void Short(std::same_as<int32_t> auto&... values) { ((values = static_cast<int32_t>(in_.TakeShort())), ...); }
  // More than `most` are refused.
  template <class T>
  void Count(T& count, size_t most) {
    // The limit holds before the caller sizes a list or runs a loop by this number.
    count = static_cast<T>(in_.TakeCount<uint8_t>(1, most));
  }

 private:
  void Take(V3& value) { Take(value.x), Take(value.y), Take(value.z); }
  template <class Part>
  void TakeWay(V3& way) {
    Part parts[3];
    for (Part& part : parts) Take(part);
    way = Normal({static_cast<float>(parts[0]), static_cast<float>(parts[1]), static_cast<float>(parts[2])}, {});
  }
  void TakeRough(V3& v) { TakeRough(v.x), TakeRough(v.y), TakeRough(v.z); }
  // Gets back sign, exponent and the upper seven bits of the fraction: 0.1 arrives as
  // 0.10009765625. The comparison is negated so that NaN, for which it is false, fails as well.
  void TakeRough(float& value) {
    uint16_t half = 0;
    Take(half);
    value = std::bit_cast<float>(static_cast<uint32_t>(half) << 16);
    if (!(Abs(value) <= kFarOff)) in_.Fail();
  }
  // Goes through a byte, since a bool must not hold anything but 0 or 1.
  void Take(bool& value) {
    uint8_t byte = 0;
    Take(byte);
    value = byte != 0;
  }
  void Take(RzNitroType& kind) {
    uint8_t number = 0;
    Take(number);
    // Checked as a number first, so that no kind outside the enumeration ever reaches the kart.
    if (number >= static_cast<uint8_t>(NT_Count)) return in_.Fail();
    kind = static_cast<RzNitroType>(number);
  }
  template <class T>
  void Take(T& value) {
    if (visited_ % 8 == 0) bits_ = in_.Take<uint8_t>();
    // The lowest bit belongs to the first field of a group. A field without its bit becomes 0; it
    // does not keep the value that it had before.
    value = bits_ >> visited_++ % 8 & 1 ? in_.Take<T>() : T{};
    if constexpr (std::is_floating_point_v<T>)
      if (Abs(value) > kFarOff) in_.Fail();
  }
  static constexpr float kFarOff = 1e7f;  // no number of a race is as large
  In& in_;
  size_t visited_ = 0;
  uint8_t bits_ = 0;
};

// A record is const while it is written.
template <class Record, class Kind>
concept Is = std::is_same_v<std::remove_const_t<Record>, Kind>;

// Only the single values of the race. Its karts, boxes, coins, movers and things follow in parts
// of their own.
void Fields(Is<RaceState> auto& race, auto& visit) {
  visit(race.step, race.time, race.clock, race.started, race.over, race.decided);
}

void Fields(Is<NetState::Inputs> auto& inputs, auto& visit) { visit(inputs.applied, inputs.queued); }

// How a kart moves: what its own player needs to go on from there.
void MotionFields(Is<Kart> auto& kart, auto& visit) {
  visit.Way(kart.heading, kart.motion, kart.up);
  visit(kart.pos, kart.velocity, kart.speed, kart.steer, kart.grip, kart.hop, kart.airTime, kart.trick, kart.flight,
        kart.driftAngle, kart.driftTime, kart.slideTime, kart.respawn, kart.stall, kart.wallTurn, kart.load,
        kart.padPause, kart.crashPause, kart.windTime, kart.windPause, kart.distance, kart.raceTime, kart.wrongWay,
        kart.visualYaw, kart.gauge, kart.drift, kart.blue, kart.red, kart.grounded, kart.applied, kart.place.road,
        kart.place.section);
  for (auto& push : kart.pushes) visit(push.kind, push.left, push.speed);
}

// Names can be bound to the members of Standing only through the base itself, not through a Kart
// with members of its own. There are two versions so that a kart that is written stays const.
const Standing& StandingOf(const Kart& kart) { return kart; }
Standing& StandingOf(Kart& kart) { return kart; }
void StandingFields(Is<Kart> auto& kart, auto& visit) {
  // All members are named, so that one that is new does not compile until it stands here, too.
  auto& [lapStart, lastLap, finishTime, lap, rank, finished, gone, weak, lost, checks, gate, driftTotal, driftSection,
         driftBar, driftLevel, item, count, pickUp, coins, robbed, rolling, charge, secondStage, charges, skillStart,
         skillCharge, skillInUse, skillClick] = StandingOf(kart);
  visit(lapStart, lastLap, finishTime, lap, rank, finished, gone, weak, lost, checks, gate, driftTotal, driftSection,
        driftBar, driftLevel, item, count, pickUp, coins, robbed, rolling, charge, secondStage, charges, skillStart,
        skillCharge, skillInUse, skillClick);
}

// Few spells are at work at once: a bit for each says which ones follow. Whoever reads begins without any.
void SpellFields(Is<Kart> auto& kart, auto& visit) {
  // Spells 0 and 3 at work give 9, and only these two follow. While reading, the loop finds
  // nothing in the cleared spells, and visit then puts the sender's bits in place of the 0. There
  // is room for 16 spells.
  uint16_t atWork = 0;
  for (int i = 0; i < kSpells; ++i) atWork = static_cast<uint16_t>(atWork | (kart.spells[i].left > 0) << i);
  visit(atWork);
  for (int i = 0; i < kSpells; ++i)
    if (auto& spell = kart.spells[i]; atWork >> i & 1) visit(spell.left, spell.value, spell.source);
}

void Fields(Is<Kart> auto& kart, auto& visit) {
  MotionFields(kart, visit);
  StandingFields(kart, visit);
  SpellFields(kart, visit);
}

// A kart as the others see it: enough to show it, and to foresee what it does next. All else of it is as they foresaw.
void OutsideFields(Is<Kart> auto& kart, auto& visit) {
  // `grounded` has to stand in this first list: the reader decides by it, further down, whether
  // the values of a flight follow.
  visit(kart.pos, kart.distance, kart.finishTime, kart.applied, kart.lap, kart.rank, kart.item, kart.count,
        kart.place.road, kart.place.section, kart.grounded, kart.drift, kart.blue, kart.red, kart.finished, kart.gone,
        kart.weak, kart.lost);
  visit.RoughWay(kart.heading, kart.motion, kart.up);
  visit.Rough(kart.speed, kart.steer, kart.load, kart.grip, kart.hop, kart.visualYaw, kart.driftTime, kart.driftAngle,
              kart.slideTime, kart.windTime, kart.wallTurn, kart.respawn, kart.stall, kart.gauge);
  // A kart on the ground sends none of these; the reader then keeps the ones it has foreseen.
  if (!kart.grounded) visit.Rough(kart.velocity, kart.airTime, kart.flight, kart.trick);
  for (auto& push : kart.pushes) visit(push.kind), visit.Rough(push.left, push.speed);
  SpellFields(kart, visit);
}

void Fields(Is<NumberedEvent> auto& numbered, auto& visit) {
  auto& event = numbered.event;
  visit(numbered.number, event.kart, event.type);
  visit.Count(event.size, sizeof event.data);
  // The reader has just filled in the size, so both sides loop equally often. Each byte is a
  // field: eight bytes of which three are not 0 cost three bytes and eight bits.
  for (int i = 0; i < event.size; ++i) visit(event.data[i]);
}

void Fields(Is<Thing> auto& thing, auto& visit) {
  visit(thing.key, thing.skill, thing.owner, thing.target, thing.state, thing.data, thing.body, thing.pos, thing.speed,
        thing.place.road, thing.place.section);
  visit.Way(thing.forward);
}

void Fields(Is<Counters> auto& counters, auto& visit) {
  auto& [pads, slipstreams, reds, blues, driftNitros, jumpNitros, faults, nitros, roadCoins, itemCoins, longestCombo,
         attacks, defences, skillInDrift, nitroPastSlow, secondInDrift, tallies] = counters;
  visit.Short(pads, slipstreams, reds, blues, driftNitros, jumpNitros, faults, nitros, roadCoins, itemCoins,
              longestCombo, attacks, defences, skillInDrift, nitroPastSlow, secondInDrift);
  // The used tallies have to stand at the front without gaps, since the first `used` ones are
  // sent. The reader's own count is replaced by the one that arrives.
  auto used = std::count_if(std::begin(tallies), std::end(tallies),
                            [](const Counters::Tally& tally) { return tally.ability >= 0; });
  visit.Count(used, std::size(tallies));
  for (int i = 0; i < used; ++i) {
    auto& tally = tallies[i];
    visit.Short(tally.ability, tally.used, tally.done, tally.taken);
  }
}

// ---- lists ----

void PutBits(Out& out, size_t count, auto isSet) {
  // The lowest bit comes first, and the last byte is filled up with zeros: 10 flags take 2 bytes.
  // The number of flags is not sent, as both sides know it from the track.
  for (size_t i = 0; i < count; i += 8) {
    uint8_t byte = 0;
    for (size_t k = 0; k < 8 && i + k < count; ++k) byte = static_cast<uint8_t>(byte | isSet(i + k) << k);
    out.Put(byte);
  }
}
void TakeBits(In& in, size_t count, auto set) {
  for (size_t i = 0; i < count; i += 8) {
    uint8_t byte = in.Take<uint8_t>();
    for (size_t k = 0; k < 8 && i + k < count; ++k) set(i + k, (byte >> k & 1) != 0);
  }
}

// Takes records as long as the message does not grow beyond `end`.
class ListThatFits {
 public:
  // The byte for the number of records is written at once, so a list may be made only when the one
  // before it is complete.
  ListThatFits(Out& out, size_t end) : out_(out), end_(end), countAt_(out.Size()) { out.Put(count_); }
  // False when there is no room for what `put` writes.
  bool Add(auto put) {
    // The record is built aside and copied only when it is whole, so one that does not fit leaves
    // no trace in the message. The inner std::min keeps the room at 0 when the message is already
    // beyond `end_`; the unsigned difference would wrap otherwise.
    uint8_t bytes[1024];
    Out record(bytes, std::min(sizeof bytes, end_ - std::min(end_, out_.Size())));
    // A new visitor for each record: its patches must land in this buffer, not in the message.
    PutFields fields(record);
    put(fields);
    if (!record.Ok()) return false;
    out_.PutBytes(bytes, record.Size()).Patch(countAt_, ++count_);
    return true;
  }

 private:
  Out& out_;
  size_t end_, countAt_;
  uint8_t count_ = 0;
};

// ---- checks ----

bool IsUnit(V3 v) { return Abs(Dot(v, v) - 1) < 0.1f; }

// The road is checked first, because the section is looked up in it.
bool IsSane(const Track& track, const Place& place) {
  return place.road >= 0 && place.road < static_cast<int>(track.roads.size()) && place.section >= 0 &&
         place.section < static_cast<int>(track.roads[static_cast<size_t>(place.road)].sections.size());
}

// The comparisons of floats are all written so that NaN fails them. The place has to be valid
// before anyone follows the track from it.
bool IsSane(const Track& track, const Kart& kart) {
  return IsUnit(kart.heading) && IsUnit(kart.motion) && IsUnit(kart.up) && Length(kart.velocity) < kTopSpeed &&
         track.Reaches(kart.pos) && IsSane(track, kart.place) && Abs(kart.speed) < kTopSpeed && Abs(kart.steer) <= 1 &&
         Abs(kart.load) <= 1 && kart.drift >= -1 && kart.drift <= 1 && kart.lap >= 0 && kart.lap <= MAX_LAP_NUM &&
         kart.driftLevel >= 1 && kart.driftLevel <= 5 && kart.rank >= 1 && kart.rank <= MAX_KART_CNT;
}

bool IsSane(const World& world, const Thing& thing) {
  // -1 is allowed besides the karts of this race.
  auto isKart = [&](int16_t kart) { return kart >= -1 && kart < world.Count(); };
  return world.track.Reaches(thing.pos) && IsSane(world.track, thing.place) && IsUnit(thing.forward) &&
         Abs(thing.speed) < kTopSpeed && isKart(thing.owner) && isKart(thing.target);
}

bool IsSane(const Mover& mover, float at) {
  if (mover.turns) return Abs(at) <= 1e4f;                                // an angle
  // Four points make three legs, so the value runs from 0 to 6.
  return at >= 0 && at <= static_cast<float>(mover.path.size() - 1) * 2;  // to and fro along its legs
}

// A reader of the next bytes alone.
In TakePart(In& in, size_t size) {
  // The outer reader moves past the whole message here, whatever the inner one makes of its
  // content.
  auto bytes = in.TakeBytes(size);
  return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
}

}  // namespace

// ---- the state ----

void NetState::Write(const World& world, size_t most, Out& out) const {
  PutFields put(out);
  const Track& track = world.track;
  // Other data may already stand in `out`, so all limits count from here.
  const size_t start = out.Size(), end = start + most;
  const bool isForAll = whose == kNobody;
  // The length is not known yet; its two bytes are patched at the end. The header goes out
  // directly, without bits, and is read in the same way.
  out.Put(uint16_t{0}).Put(kState).Put(kVersion).Put(whose);
  Fields(race, put);
  put.Count(world.Count(), MAX_KART_CNT);
  for (int i = 0; i < world.Count(); ++i) {
    if (isForAll || i == whose)
      Fields(inputs[i], put), Fields(race.karts[i], put);
    else
      OutsideFields(race.karts[i], put);
  }
  PutBits(out, track.boxes.size(), [&](size_t i) { return race.boxes[i] <= 0; });
  PutBits(out, track.coins.size(), [&](size_t i) { return race.coins[i] != 0; });
  for (size_t i = 0; i < track.movers.size(); ++i) put(race.movers[i]);

  // With 1000 bytes for all, events may fill up to 640, things up to 940, and counters the rest.
  // For one kart the limits are 580 and 880, as its last record also carries a standing. `end` has
  // to be larger than what is taken off, since these numbers are unsigned.
  const size_t last = end - kRoomForCounters - (isForAll ? 0 : kRoomForStanding);
  // The oldest events first: whoever knows one knows those before it.
  ListThatFits told(out, last - kRoomForThings);
  // Stops at the first that does not fit, even if a shorter one comes later. If 5 and 7 were sent
  // without 6, the client would report 7 as its last event, and 6 would never reach it.
  for (const NumberedEvent& event : events)
    if (!told.Add([&](PutFields& record) { Fields(event, record); })) break;

  std::vector<const Thing*> there;
  for (const Thing& thing : race.things)
    if (thing.alive) there.push_back(&thing);
  // For one player the nearest things go first, so that those that find no room are the farthest.
  // The reader clears its things, so one that is left out is missing there until a later state
  // brings it.
  if (!isForAll)
    std::ranges::stable_sort(there, {}, [&](const Thing* thing) { return Length(thing->pos - race.karts[whose].pos); });
  ListThatFits things(out, last);
  for (const Thing* thing : there)
    if (!things.Add([&](PutFields& record) { Fields(*thing, record); })) break;

  // Another kart comes first each time, and finds room.
  ListThatFits counters(out, end);
  // States are due every StateStride steps, so `first` grows by one from state to state. With 6
  // karts, a stride of 3 and step 30 it is 10, which begins at kart 4; the next state begins at
  // kart 5.
  for (int i = 0, first = static_cast<int>(race.step / StateStride(world.desc)); i < world.Count(); ++i) {
    // A state for one player carries a single kart here; one for all goes on while the datagram
    // has room for another.
    if (i > 0 && (!isForAll || out.Size() - start > kDatagram - kRoomForCounters)) break;
    auto kart = static_cast<uint8_t>((first + i) % world.Count());
    bool fits = counters.Add([&](PutFields& record) {
      record(kart), Fields(race.karts[kart].counters, record);
      // The outside view of another kart holds only a few values of its standing; the rest comes
      // here, in turn.
      if (!isForAll && kart != whose) StandingFields(race.karts[kart], record);
    });
    if (!fits) break;
  }
  // The length includes its own two bytes, which the reader takes off again.
  out.Patch(start, static_cast<uint16_t>(out.Size() - start));
}

std::optional<NetState> NetState::Read(In& all, const World& world) {
  const Track& track = world.track;
  size_t length = all.Take<uint16_t>();
  if (length < sizeof(uint16_t)) return {};
  In in = TakePart(all, length - sizeof(uint16_t));
  if (in.Take<uint8_t>() != kState || in.Take<uint8_t>() != kVersion) return {};

  TakeFields take(in);
  // The copy supplies what the message leaves out. The world itself stays untouched until the
  // caller applies the result.
  NetState state{world.state, {}, {}, in.Take<uint8_t>()};
  const bool isForAll = state.whose == kNobody;
  if (!isForAll && state.whose != world.desc.self) return {};
  RaceState& race = state.race;
  Fields(race, take);
  if (race.step > kLongest || in.Take<uint8_t>() != world.Count()) return {};
  for (int i = 0; i < world.Count(); ++i) {
    Kart& kart = race.karts[i];
    // SpellFields fills in only the spells at work, so old ones would stay on.
    std::fill(std::begin(kart.spells), std::end(kart.spells), Timed());
    if (isForAll || i == state.whose)
      Fields(state.inputs[i], take), Fields(kart, take);
    else
      OutsideFields(kart, take);
    if (!in.Ok() || !IsSane(track, kart)) return {};
  }
  // Only whether the number is above 0 has travelled, so 1 stands for any such number.
  TakeBits(in, track.boxes.size(), [&](size_t i, bool isThere) { race.boxes[i] = isThere ? 0 : 1; });
  TakeBits(in, track.coins.size(), [&](size_t i, bool isGone) { race.coins[i] = isGone; });
  for (size_t i = 0; i < track.movers.size(); ++i) {
    take(race.movers[i]);
    if (!IsSane(track.movers[i], race.movers[i])) return {};
  }

  size_t count = 0;
  take.Count(count, kMostEvents);
  state.events.resize(count);
  for (NumberedEvent& numbered : state.events) {
    TakeFields record(in);
    Fields(numbered, record);
    const Event& event = numbered.event;
    if (!in.Ok() || event.kart < -1 || event.kart >= world.Count() || !event.IsWhole()) return {};
  }
  // The list replaces all things. They are packed from the front, so a thing may change its index
  // between two states.
  std::fill(std::begin(race.things), std::end(race.things), Thing());
  take.Count(count, kMostThings);
  for (size_t i = 0; i < count; ++i) {
    Thing& thing = race.things[i];
    thing.alive = true;
    TakeFields record(in);
    Fields(thing, record);
    if (!IsSane(world, thing)) return {};
  }
  for (take.Count(count, MAX_KART_CNT); count > 0; --count) {
    TakeFields record(in);
    uint8_t kart = 0;
    record(kart);
    if (kart >= world.Count()) return {};
    // Tallies beyond the number sent have to be empty, not left over from before.
    race.karts[kart].counters = {};
    Fields(race.karts[kart].counters, record);
    if (!isForAll && kart != state.whose) StandingFields(race.karts[kart], record);
    // Checked a second time, because the standing may have brought a new lap, rank or drift level.
    if (!IsSane(track, race.karts[kart])) return {};
  }
  // Reads that failed without a check of their own are caught here. Bytes left over mean that the
  // sender has visited other fields.
  if (!in.Ok() || in.Left() != 0) return {};
  return state;
}

// ---- inputs ----

void NetInput::Write(int runs, Out& out) const {
  const size_t start = out.Size();
  // The length is one byte, which limits the runs: 11 bytes of header and 5 for each run give 211
  // for 40 runs, and 48 are the most that fit.
  out.Put(kInput).Put(uint8_t{0}).Put(kVersion).Put(newest).Put(lastEvent);
  for (size_t i = 0; i < words.size() && runs > 0; --runs) {
    uint8_t run = 0;
    const uint32_t word = words[i];
    // Words A, A, A, B become (3, A), (1, B). A run of more than 255 is split and uses up another
    // of `runs`. When these are spent, the oldest words are left out.
    for (; i < words.size() && words[i] == word && run < 255; ++i) ++run;
    out.Put(run).Put(word);
  }
  out.Patch(start + 1, static_cast<uint8_t>(out.Size() - start));
}

std::optional<NetInput> NetInput::Read(In& all) {
  uint8_t kind = all.Take<uint8_t>(), length = all.Take<uint8_t>();
  // Without a usable length nobody knows where the next message begins, so the outer reader fails,
  // too. The later checks give up this message alone.
  if (length < 2) return all.Fail(), std::nullopt;
  In in = TakePart(all, length - 2u);
  if (kind != kInput) return {};
  NetInput input;
  bool isKnown = in.Take<uint8_t>() == kVersion;
  input.newest = in.Take<uint32_t>(), input.lastEvent = in.Take<uint32_t>();
  if (!isKnown || !in.Ok() || input.newest > kLongest) return {};
  while (in.Left() > 0) {
    size_t run = in.Take<uint8_t>();
    uint32_t word = in.Take<uint32_t>();
    // Words go back step by step from `newest`, and the first step is 1. So there are never more
    // words than `newest`, and a step counted back from it cannot wrap below 0.
    bool isBeforeTheFirst = input.words.size() >= input.newest;
    if (!in.Ok() || isBeforeTheFirst || (word & kSteerMask) > kSteerRight) return {};
    // With `newest` 3, a run of 5 gives three words, for the steps 3, 2 and 1; one more run after
    // it is refused.
    input.words.insert(input.words.end(), std::min(run, input.newest - input.words.size()), word);
  }
  return input;
}

}  // namespace sim
