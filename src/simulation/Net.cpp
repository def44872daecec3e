#include "simulation/Net.h"

#include <algorithm>
#include <cstddef>

namespace sim {

namespace {

constexpr uint8_t kState = 'S', kInput = 'C', kVersion = 3;
constexpr size_t kMostEvents = 32;
constexpr uint32_t kFarthest = 600;     // steps that anything may be off
constexpr uint32_t kLongest = 1 << 22;  // steps of a race, most of a day
constexpr uint32_t kAnyNitro = KS_NITRO | KS_DRIFT_NITRO | KS_WIND_BREAK_NITRO;
constexpr float kLongestGlide = 40;  // metres
constexpr float kAbsent = 0.3f;      // seconds of silence, after which a kart drives on without its player

// The fields of a kart that travel, for both directions: how it moves, and how the race stands for it.
template <class K, class F>
void Fields(K& kart, F f) {
  f(kart.pos, kart.heading, kart.motion, kart.up, kart.velocity, kart.speed, kart.steer, kart.grip, kart.hop,
    kart.airTime);
  f(kart.driftAngle, kart.driftTime, kart.slideTime, kart.respawn, kart.stall, kart.wallTurn, kart.load, kart.padPause,
    kart.windTime, kart.distance, kart.raceTime, kart.visualYaw, kart.gauge);
  f(kart.drift, kart.blue, kart.red, kart.grounded, kart.applied, kart.place.road, kart.place.section);
  for (auto& push : kart.pushes) f(push.kind, push.left, push.speed);
  kart.Each(f);
}

struct PutField {
  Out& out;
  void operator()(V3 v) const { out.Put(v); }
  void operator()(RzNitroType v) const { out.Put(static_cast<uint8_t>(v)); }
  void operator()(bool v) const { out.Put(static_cast<uint8_t>(v)); }
  template <class T>
  void operator()(T v) const {
    out.Put(v);
  }
  template <class A, class... Rest>
  requires(sizeof...(Rest) > 0) void operator()(const A& first, const Rest&... rest) const {
    (*this)(first), ((*this)(rest), ...);
  }
};
struct TakeField {
  In& in;
  void operator()(V3& v) const { v = in.TakeV3(); }
  void operator()(RzNitroType& v) const {
    auto kind = in.Take<uint8_t>();
    if (kind > static_cast<uint8_t>(NT_Blink))
      in.Fail();
    else
      v = static_cast<RzNitroType>(kind);
  }
  void operator()(bool& v) const { v = in.Take<uint8_t>() != 0; }
  template <class T>
  void operator()(T& v) const {
    v = in.Take<T>();
    if constexpr (std::is_floating_point_v<T>)
      if (Abs(v) > 1e7f) in.Fail();
  }
  template <class A, class... Rest>
  requires(sizeof...(Rest) > 0) void operator()(A& first, Rest&... rest) const { (*this)(first), ((*this)(rest), ...); }
};

// The states that last, as tenths of a second; most are none.
void PutSpells(const Kart& kart, Out& out) {
  uint16_t mask = 0;
  for (int i = 0; i < kSpells; ++i) mask = static_cast<uint16_t>(mask | (kart.spells[i].left > 0) << i);
  out.Put(mask);
  for (int i = 0; i < kSpells; ++i)
    if (mask >> i & 1) out.Put(kart.spells[i].left).Put(kart.spells[i].value).Put(kart.spells[i].source);
}
void TakeSpells(Kart& kart, In& in) {
  auto mask = in.Take<uint16_t>();
  for (int i = 0; i < kSpells; ++i) {
    kart.spells[i] = {};
    if (mask >> i & 1)
      kart.spells[i].left = in.Take<float>(), kart.spells[i].value = in.Take<float>(),
      kart.spells[i].source = in.Take<int16_t>();
  }
}

// What the result counts. Numbers first, then what each item and skill has done.
constexpr size_t kSums = offsetof(Counters, tallies) / sizeof(int32_t);
void PutCounters(const Counters& counters, Out& out) {
  int32_t sums[kSums];
  std::memcpy(sums, &counters, sizeof sums);
  for (int32_t sum : sums) out.PutShort(static_cast<uint32_t>(sum));
  auto used = std::count_if(std::begin(counters.tallies), std::end(counters.tallies),
                            [](const Counters::Tally& tally) { return tally.ability >= 0; });
  out.Put(static_cast<uint8_t>(used));
  for (int i = 0; i < used; ++i) {
    const Counters::Tally& tally = counters.tallies[i];
    for (int32_t part : {tally.ability, tally.used, tally.done, tally.taken}) out.PutShort(static_cast<uint32_t>(part));
  }
}
void TakeCounters(Counters& counters, In& in) {
  int32_t sums[kSums];
  for (int32_t& sum : sums) sum = static_cast<int32_t>(in.TakeShort());
  counters = {};
  std::memcpy(static_cast<void*>(&counters), sums, sizeof sums);
  size_t used = in.TakeCount<uint8_t>(4, std::size(counters.tallies));
  for (size_t i = 0; i < used; ++i) {
    Counters::Tally& tally = counters.tallies[i];
    for (int32_t* part : {&tally.ability, &tally.used, &tally.done, &tally.taken})
      *part = static_cast<int32_t>(in.TakeShort());
  }
}

bool IsUnit(V3 v) { return Abs(Dot(v, v) - 1) < 0.1f; }

bool IsSane(const Track& track, const Kart& kart) {
  return IsUnit(kart.heading) && IsUnit(kart.motion) && IsUnit(kart.up) && Length(kart.velocity) < kTopSpeed &&
         track.Reaches(kart.pos) && kart.place.road >= 0 && kart.place.road < static_cast<int>(track.roads.size()) &&
         kart.place.section >= 0 &&
         kart.place.section < static_cast<int>(track.roads[static_cast<size_t>(kart.place.road)].sections.size()) &&
         Abs(kart.speed) < kTopSpeed && Abs(kart.steer) <= 1 && Abs(kart.load) <= 1 && kart.drift >= -1 &&
         kart.drift <= 1 && kart.lap >= 0 && kart.lap <= MAX_LAP_NUM && kart.driftLevel >= 1 && kart.driftLevel <= 5 &&
         kart.rank >= 1 && kart.rank <= MAX_KART_CNT;
}

}  // namespace

// ---- server ----

bool NetServer::Receive(int index, In& in) {
  uint8_t kind = in.Take<uint8_t>(), length = in.Take<uint8_t>();
  if (kind != kInput || length < 11 || in.Left() + 2 < length) return in.Fail(), false;
  auto payload = in.TakeBytes(length - 2u);
  In body(reinterpret_cast<const uint8_t*>(payload.data()), payload.size());
  bool known = body.Take<uint8_t>() == kVersion;
  uint32_t newest = body.Take<uint32_t>();
  body.Take<uint32_t>();  // the last event that arrived
  if (!known || !body.Ok() || index < 0 || index >= world_.Count() || world_.desc.racers[static_cast<size_t>(index)].ai)
    return false;
  Client& client = clients_[static_cast<size_t>(index)];
  if (newest > kLongest) return false;
  if (client.heard && (newest > client.next + kFarthest || newest + kFarthest < client.next)) {
    // Nonsense, unless nothing has come for long: then it begins anew.
    if (client.silent < 1) return false;
    client.heard = client.running = false, client.queue.clear();
  }
  // Runs of equal words, the newest first.
  std::vector<std::pair<uint32_t, uint32_t>> words;
  uint32_t step = newest;
  while (body.Left() >= 5 && step > 0) {
    uint8_t run = body.Take<uint8_t>();
    uint32_t word = body.Take<uint32_t>();
    if ((word & kSteerMask) > kSteerRight) return false;
    for (; run > 0 && step > 0; --run) words.emplace_back(step--, word);
  }
  if (body.Left() != 0) return false;
  client.silent = 0;
  if (!client.heard && !words.empty()) client.heard = true, client.next = words.back().first;
  for (auto& [at, word] : words)
    if (at >= client.next && client.queue.size() < kFarthest) client.queue[at] = word;
  return true;
}

void NetServer::Words(std::array<uint32_t, MAX_KART_CNT>& words, uint32_t own) {
  for (int i = 0; i < world_.Count(); ++i) {
    auto at = static_cast<size_t>(i);
    if (i == world_.desc.self) {
      words[at] = own;
      continue;
    }
    Client& client = clients_[at];
    Kart& kart = world_.state.karts[i];
    client.silent += kStep;
    if (!client.running) client.running = client.queue.size() >= 3;
    if (client.running) {
      auto found = client.queue.find(client.next);
      // What is lost is lost: on with the next that is there, once enough have come after it.
      if (found == client.queue.end() && client.queue.size() > 4) found = client.queue.begin();
      if (found != client.queue.end()) {
        client.last = found->second;
        client.next = found->first + 1;
        client.queue.erase(client.queue.begin(), std::next(found));
        // One that has run ahead catches up: taps of what is skipped still count.
        while (client.queue.size() > 12) {
          client.last = client.queue.begin()->second | (client.last & (CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM));
          client.next = client.queue.begin()->first + 1;
          client.queue.erase(client.queue.begin());
        }
      } else {
        client.last &= ~(CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM | CTL_RESPAWN);
      }
    }
    if (!world_.desc.racers[at].ai && world_.state.started) {
      kart.weak = client.silent > 3;
      if (client.silent > 10 && !kart.finished) kart.lost = kart.gone = true;
    }
    bool isAbsent = client.silent > kAbsent && client.queue.empty() && world_.state.started;
    words[at] = kart.lost ? kSteerStraight | CTL_BRAKE : isAbsent ? world_.FollowRoad(i, kStep) : client.last;
  }
}

void NetServer::Collect() {
  for (const Event& event : world_.events) {
    events_.push_back({++number_, event});
    if (events_.size() > kMostEvents) events_.pop_front();
  }
}

void NetServer::WriteState(Out& out, size_t most) const {
  const RaceState& state = world_.state;
  size_t start = out.Size();
  out.Put(uint16_t{0}).Put(kState).Put(kVersion).Put(state.step).Put(state.time).Put(state.clock);
  out.Put(static_cast<uint8_t>(state.started))
      .Put(static_cast<uint8_t>(state.over))
      .Put(static_cast<uint8_t>(state.decided))
      .Put(static_cast<uint8_t>(world_.Count()));
  for (int i = 0; i < world_.Count(); ++i) {
    const Client& client = clients_[static_cast<size_t>(i)];
    out.Put(client.heard ? client.next - 1 : 0).Put(static_cast<uint8_t>(std::min<size_t>(client.queue.size(), 255)));
    Fields(world_.state.karts[i], PutField{out});
    PutSpells(state.karts[i], out);
  }
  auto bits = [&](size_t count, auto there) {
    for (size_t i = 0; i < count; i += 8) {
      uint8_t byte = 0;
      for (size_t k = 0; k < 8 && i + k < count; ++k) byte = static_cast<uint8_t>(byte | there(i + k) << k);
      out.Put(byte);
    }
  };
  bits(world_.track.boxes.size(), [&](size_t i) { return state.boxes[i] <= 0; });
  bits(world_.track.coins.size(), [&](size_t i) { return state.coins[i] != 0; });
  for (size_t i = 0; i < world_.track.movers.size(); ++i) out.Put(state.movers[i]);

  // Events must arrive; things on the road give way to them.
  uint8_t events = static_cast<uint8_t>(events_.size());
  out.Put(events);
  for (const NumberedEvent& numbered : events_)
    out.Put(numbered.number)
        .Put(numbered.event.kart)
        .Put(numbered.event.type)
        .Put(numbered.event.size)
        .PutBytes(numbered.event.data, numbered.event.size);
  size_t countAt = out.Size();
  uint8_t things = 0;
  out.Put(things);
  for (const Thing& thing : state.things) {
    if (!thing.alive || out.Size() - start + 42 > most) continue;
    out.Put(thing.key)
        .Put(thing.skill)
        .Put(thing.owner)
        .Put(thing.target)
        .Put(thing.state)
        .Put(thing.data)
        .Put(thing.body)
        .Put(thing.pos)
        .Put(thing.forward);
    ++things;
  }
  out.Patch(countAt, things);

  // The counters of as many karts as there is room for, another one first each time.
  uint32_t number = state.step / Stride();
  countAt = out.Size();
  uint8_t counted = 0;
  out.Put(counted);
  for (int i = 0; i < world_.Count(); ++i) {
    int kart = (static_cast<int>(number) + i) % world_.Count();
    size_t before = out.Size();
    out.Put(static_cast<uint8_t>(kart));
    PutCounters(state.karts[kart].counters, out);
    if (out.Size() - start > most || !out.Ok()) {
      out.GoBack(before);
      break;
    }
    ++counted;
  }
  out.Patch(countAt, counted);
  out.Patch(start, static_cast<uint16_t>(out.Size() - start));
}

// ---- client ----

NetClient::NetClient(World& world, VisualWriter& visual) : world_(world), visual_(visual) { world_.guided = true; }

bool NetClient::Receive(In& all) {
  size_t available = all.Left();
  size_t length = all.Take<uint16_t>();
  if (length < 30 || length > available) return false;
  auto payload = all.TakeBytes(length - 2);
  In in(reinterpret_cast<const uint8_t*>(payload.data()), payload.size());
  if (in.Take<uint8_t>() != kState || in.Take<uint8_t>() != kVersion) return false;
  uint32_t step = in.Take<uint32_t>();
  if (step > kLongest) return false;
  if (lastState_ != 0 && step <= lastState_) return true;  // an older one, late
  // Into a copy first: nothing counts until the last byte has been read.
  RaceState next = world_.state;
  next.time = in.Take<float>(), next.clock = in.Take<float>();
  next.started = in.Take<uint8_t>() != 0, next.over = in.Take<uint8_t>() != 0, next.decided = in.Take<uint8_t>() != 0;
  if (in.Take<uint8_t>() != world_.Count()) return false;
  uint32_t applied[MAX_KART_CNT] = {};
  uint8_t queued[MAX_KART_CNT] = {};
  for (int i = 0; i < world_.Count(); ++i) {
    applied[i] = in.Take<uint32_t>(), queued[i] = in.Take<uint8_t>();
    if (i == world_.desc.self && applied[i] > step_) applied[i] = 0;  // no step of this client's
    Fields(next.karts[i], TakeField{in});
    TakeSpells(next.karts[i], in);
    if (!in.Ok() || !IsSane(world_.track, next.karts[i])) return false;
  }
  auto bits = [&](size_t count, auto set) {
    for (size_t i = 0; i < count; i += 8) {
      uint8_t byte = in.Take<uint8_t>();
      for (size_t k = 0; k < 8 && i + k < count; ++k) set(i + k, (byte >> k & 1) != 0);
    }
  };
  bits(world_.track.boxes.size(), [&](size_t i, bool there) { next.boxes[i] = there ? 0 : 1; });
  bits(world_.track.coins.size(), [&](size_t i, bool gone) { next.coins[i] = gone; });
  for (size_t i = 0; i < world_.track.movers.size(); ++i) {
    next.movers[i] = in.Take<float>();
    const Mover& mover = world_.track.movers[i];
    // To and fro along its legs, or an angle.
    float least = mover.turns ? -1e4f : 0, most = mover.turns ? 1e4f : static_cast<float>(mover.path.size() - 1) * 2;
    if (next.movers[i] < least || next.movers[i] > most) return false;
  }
  std::vector<NumberedEvent> events(in.TakeCount<uint8_t>(10, kMostEvents));
  for (NumberedEvent& numbered : events) {
    numbered.number = in.Take<uint32_t>(), numbered.event.kart = in.Take<int8_t>(),
    numbered.event.type = in.Take<VisEvtType>(), numbered.event.size = in.Take<uint8_t>();
    if (numbered.event.size > sizeof numbered.event.data || numbered.event.kart < -1 ||
        numbered.event.kart >= world_.Count())
      return false;
    auto data = in.TakeBytes(numbered.event.size);
    std::copy(data.begin(), data.end(), numbered.event.data);
    if (!numbered.event.IsWhole()) return false;
  }
  size_t things = in.TakeCount<uint8_t>(39, kMostThings);
  std::fill(std::begin(next.things), std::end(next.things), Thing());
  for (size_t i = 0; i < things; ++i) {
    Thing& thing = next.things[i];
    thing.alive = true;
    thing.key = in.Take<int32_t>(), thing.skill = in.Take<int16_t>(), thing.owner = in.Take<int16_t>(),
    thing.target = in.Take<int16_t>();
    thing.state = in.Take<int16_t>(), thing.data = in.Take<int16_t>(), thing.body = in.Take<uint8_t>(),
    thing.pos = in.TakeV3(), thing.forward = in.TakeV3();
    auto isKart = [&](int16_t kart) { return kart >= -1 && kart < world_.Count(); };
    if (!world_.track.Reaches(thing.pos) || !IsUnit(thing.forward) || !isKart(thing.owner) || !isKart(thing.target))
      return false;
  }
  for (size_t counted = in.TakeCount<uint8_t>(kSums + 2, MAX_KART_CNT); counted > 0; --counted) {
    int kart = in.Take<uint8_t>();
    if (kart >= world_.Count()) return false;
    TakeCounters(next.karts[kart].counters, in);
  }
  if (!in.Ok() || in.Left() != 0) return false;

  lastState_ = step;
  int self = world_.desc.self;
  Kart truth = next.karts[self];
  for (int i = 0; i < world_.Count(); ++i) {
    if (i == self) continue;
    auto& seen = seen_[static_cast<size_t>(i)];
    const Kart& kart = next.karts[i];
    seen.push_back({step, kart.pos, kart.heading, kart.up, kart.speed, kart.distance});
    while (static_cast<int>(seen.size()) > std::max<int>(world_.desc.global.max_remote_move_cache_cnt, 4))
      seen.pop_front();
    // Places are shown late; all else counts at once.
    const Kart& old = world_.state.karts[i];
    V3 pos = old.pos, heading = old.heading, up = old.up;
    world_.state.karts[i] = kart;
    world_.state.karts[i].pos = pos, world_.state.karts[i].heading = heading, world_.state.karts[i].up = up;
  }
  Kart& own = world_.state.karts[self];
  std::copy(std::begin(next.boxes), std::end(next.boxes), world_.state.boxes);
  std::copy(std::begin(next.coins), std::end(next.coins), world_.state.coins);
  std::copy(std::begin(next.movers), std::end(next.movers), world_.state.movers);
  std::copy(std::begin(next.things), std::end(next.things), world_.state.things);
  world_.state.over = next.over, world_.state.decided = next.decided;
  KeepTime(next, applied[self]);
  if (applied[self] > 0) Correct(truth, applied[self]);
  // The race stands as the server says, also for the own kart.
  static_cast<Standing&>(own) = truth;
  own.counters = truth.counters;
  acknowledged_ = std::max(acknowledged_, applied[self]);
  // The server should always have two or three steps in hand.
  clock_ = queued[self] < 2 ? 1.03f : queued[self] > 5 ? 0.96f : 1;
  for (const NumberedEvent& numbered : events)
    if (numbered.number > lastEvent_) {
      lastEvent_ = numbered.number;
      if (!IsToldHere(numbered.event)) world_.events.push_back(numbered.event);
    }
  return true;
}

// What this client sees happen by itself, before the server can tell.
bool NetClient::IsToldHere(const Event& event) const {
  if (event.type == VWE_RACE_START) return true;
  // The end comes by another way: it would cut this client off from what follows.
  if (event.type == VWE_RACE_FINISH) return world_.desc.kind == MM_LAN_CLIENT;
  if (event.kart != world_.desc.self) return false;
  if (event.type != VKE_START_NITRO)
    return event.type == VKE_CRASH_WALL || event.type == VKE_RESPAWN_EVENT || event.type == VKE_NITRO_JUMP;
  switch (event.As<VisStartNitro>().kind) {
    case NT_Normal:
    case NT_BlueFire:
    case NT_RedFire:
    case NT_Jump:
    case NT_BeginEffectSmall:
    case NT_BeginEffectBig: return true;
    default: return false;
  }
}

// The race starts here when it starts for the step that the server will use next: once, and not when a late state says
// that it has not started yet.
void NetClient::KeepTime(const RaceState& next, uint32_t applied) {
  RaceState& state = world_.state;
  if (!state.started) {
    float ahead = applied > 0 && step_ > applied ? static_cast<float>(step_ - applied) * kStep : 0;
    state.clock = next.clock + Min(ahead, 1);
  }
  if (!next.started) return;
  if (!state.started) {
    state.started = true;
    state.time = next.time;
    world_.Tell(-1, VWE_RACE_START);
  }
  if (Abs(state.time - next.time) >= 1) state.time = next.time;
}

// Where the server saw the kart at a step that this client remembers. When both agree nothing happens; else all that
// was done since is done again from there.
void NetClient::Correct(const Kart& truth, uint32_t step) {
  while (!past_.empty() && past_.front().step < step) past_.pop_front();
  if (past_.empty() || past_.front().step != step) return;
  Kart& own = world_.state.karts[world_.desc.self];
  const Kart& then = past_.front().kart;
  bool agrees = Length(then.pos - truth.pos) < 0.1f && then.drift == truth.drift && then.grounded == truth.grounded &&
                Abs(then.speed - truth.speed) < 0.6f && (then.respawn > 0) == (truth.respawn > 0) &&
                (then.Status() & kAnyNitro) == (truth.Status() & kAnyNitro);
  for (int i = 0; i < kSpells; ++i) agrees &= (then.spells[i].left > 0) == (truth.spells[i].left > 0);
  if (agrees) return;
  V3 before = own.pos;
  own = truth;
  own.along = world_.track.Along(own.place);
  world_.SetSilent(true);
  int most = std::max<int>(world_.desc.global.max_repredict_cnt, 1);
  for (size_t i = 1; i < past_.size() && most > 0; ++i, --most) {
    world_.StepAlone(world_.desc.self, past_[i].word, kStep);
    past_[i].kart = own;
  }
  world_.SetSilent(false);
  V3& offset = visual_.offsets[world_.desc.self];
  offset += before - own.pos;
  // Nobody glides to where he is put back on the road.
  if ((then.respawn > 0) != (truth.respawn > 0) || Length(offset) > kLongestGlide) offset = {};
}

void NetClient::ShowOthers(float dt) {
  uint32_t newest = lastState_;
  if (newest == 0) return;
  // A tenth of a second behind what has arrived, moving evenly.
  float goal = static_cast<float>(newest) - 6;
  if (shown_ < 0 || Abs(shown_ - goal) > 40) shown_ = goal;
  shown_ += dt / kStep * Clamp(1 + (goal - shown_) * 0.02f, 0.7f, 1.3f);
  // When nothing comes any more, everybody waits where he was seen last.
  shown_ = Min(shown_, static_cast<float>(newest) + 6);
  for (int i = 0; i < world_.Count(); ++i) {
    const auto& seen = seen_[static_cast<size_t>(i)];
    if (i == world_.desc.self || seen.empty()) continue;
    size_t after = 0;
    while (after + 1 < seen.size() && static_cast<float>(seen[after].step) < shown_) ++after;
    const Seen& b = seen[after];
    const Seen& a = after > 0 ? seen[after - 1] : b;
    float span = static_cast<float>(b.step - a.step),
          t = span > 0 ? Clamp((shown_ - static_cast<float>(a.step)) / span, 0.0f, 4.0f)
                       : 1;  // on for a moment, when states stay out
    Kart& kart = world_.state.karts[i];
    kart.pos = Lerp(a.pos, b.pos, t);
    kart.heading = Normal(Lerp(a.heading, b.heading, t), b.heading);
    kart.up = Normal(Lerp(a.up, b.up, t), b.up);
    kart.SpinWheels(dt);
    world_.track.Follow(kart.place, kart.pos);
  }
}

void NetClient::Step(float dt, uint32_t word) {
  std::array<uint32_t, MAX_KART_CNT> words;
  words.fill(kSteerStraight);
  words[world_.desc.self] = word;
  ++step_;
  // Driving is foreseen here, and nothing else.
  Kart& own = world_.state.karts[world_.desc.self];
  const Standing standing = own;
  const Counters counters = own.counters;
  world_.Step(dt, words);
  static_cast<Standing&>(own) = standing;
  own.counters = counters;
  past_.push_back({step_, word, world_.state.karts[world_.desc.self]});
  while (static_cast<int>(past_.size()) > std::max<int>(world_.desc.global.max_local_move_cache_cnt, 10))
    past_.pop_front();
  ShowOthers(dt);
  V3& offset = visual_.offsets[world_.desc.self];
  offset = offset * Max(1 - dt / 0.2f * 1.5f, 0);
}

void NetClient::WriteInput(Out& out) {
  if (step_ % static_cast<uint32_t>(std::max<int>(world_.desc.global.client_ctrl_send_stride, 1)) != 0 || past_.empty())
    return;
  size_t start = out.Size();
  out.Put(kInput).Put(uint8_t{0}).Put(kVersion).Put(step_).Put(lastEvent_);
  // All that the server has not used yet, as far as it fits.
  int runs = std::clamp<int>(world_.desc.global.max_send_ctrl_cnt, 2, 40);
  uint8_t run = 0;
  uint32_t word = past_.back().word;
  auto flush = [&] {
    if (run > 0) out.Put(run).Put(word), --runs;
    run = 0;
  };
  for (auto it = past_.rbegin(); it != past_.rend() && it->step > acknowledged_ && runs > 0; ++it) {
    if (it->word != word || run == 255) flush();
    if (runs <= 0) break;
    word = it->word;
    ++run;
  }
  if (runs > 0) flush();
  out.Patch(start + 1, static_cast<uint8_t>(out.Size() - start));
}

}  // namespace sim
