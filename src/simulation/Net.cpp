#include "simulation/Net.h"

#include <algorithm>

namespace sim {

namespace {

// Inputs that wait on the server, one for each step of their client.
constexpr uint32_t kFarthest = 600;  // steps that a new one may be away from the next one
constexpr size_t kToBegin = 3;  // so many have to wait before one is used: more hide more of a bad line, and add lag
constexpr size_t kToSkip = 5;   // so many later ones have to wait before a lost one is skipped
constexpr size_t kMostWaiting = 12;  // a client that has run farther ahead loses some

// Seconds of silence, after which a kart drives on without its player, its line is shown as weak, and it is out.
constexpr float kAbsent = 0.3f, kWeak = 3, kLost = 10;

// What a client shows.
constexpr uint32_t kAnyNitro = KS_NITRO | KS_DRIFT_NITRO | KS_WIND_BREAK_NITRO;
constexpr float kLongestGlide = 40;  // metres; a kart that is put farther away jumps there
constexpr float kLate = 6;           // steps that others are shown after the last state: more hide more lost states
constexpr float kTooLate = 40;       // steps; farther off, the picture jumps to where it should be

}  // namespace

// ---- server ----

bool NetServer::Receive(int index, In& in) {
  std::optional<NetInput> input = NetInput::Read(in);
  if (!input || index < 0 || index >= world_.Count() || world_.desc.racers[static_cast<size_t>(index)].ai) return false;
  Client& client = clients_[static_cast<size_t>(index)];
  if (client.heard && (input->newest > client.next + kFarthest || input->newest + kFarthest < client.next)) {
    // An input from far away makes no sense, unless the client has been silent for long: then it begins anew.
    if (client.silent < 1) return false;
    client.heard = client.running = false, client.queue.clear();
  }
  client.silent = 0;
  auto count = static_cast<uint32_t>(input->words.size());
  if (!client.heard && count > 0) client.heard = true, client.next = input->newest - (count - 1);
  for (uint32_t i = 0; i < count; ++i)
    if (uint32_t step = input->newest - i; step >= client.next && client.queue.size() < kFarthest)
      client.queue[step] = input->words[i];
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
    if (!client.running) client.running = client.queue.size() >= kToBegin;
    if (client.running) {
      auto found = client.queue.find(client.next);
      // A lost input is skipped once enough later ones have arrived.
      if (found == client.queue.end() && client.queue.size() >= kToSkip) found = client.queue.begin();
      if (found != client.queue.end()) {
        client.last = found->second;
        client.next = found->first + 1;
        client.queue.erase(client.queue.begin(), std::next(found));
        // When the client has run too far ahead, inputs are left out. Their taps still count.
        while (client.queue.size() > kMostWaiting) {
          client.last = client.queue.begin()->second | (client.last & (CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM));
          client.next = client.queue.begin()->first + 1;
          client.queue.erase(client.queue.begin());
        }
      } else {
        client.last &= ~(CTL_FORWARD_USE_ITEM | CTL_BACKWARD_USE_ITEM | CTL_RESPAWN);
      }
    }
    if (!world_.desc.racers[at].ai && world_.state.started) {
      kart.weak = client.silent > kWeak;
      if (client.silent > kLost && !kart.finished) kart.lost = kart.gone = true;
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
  NetState state{world_.state, {}, {events_.begin(), events_.end()}};
  for (size_t i = 0; i < clients_.size(); ++i) {
    const Client& client = clients_[i];
    state.inputs[i] = {client.heard ? client.next - 1 : 0,
                       static_cast<uint8_t>(std::min<size_t>(client.queue.size(), 255))};
  }
  state.Write(world_, most, out);
}

// ---- client ----

NetClient::NetClient(World& world, VisualWriter& visual) : world_(world), visual_(visual) { world_.guided = true; }

bool NetClient::Receive(In& in) {
  std::optional<NetState> state = NetState::Read(in, world_);
  if (!state) return false;
  bool isLate = lastState_ != 0 && state->race.step <= lastState_;
  if (!isLate) Apply(*state);
  return true;
}

void NetClient::Apply(const NetState& state) {
  const RaceState& race = state.race;
  const int self = world_.desc.self;
  const NetState::Inputs inputs = state.inputs[self];
  const uint32_t applied = inputs.applied > step_ ? 0 : inputs.applied;  // a step that this client has made, or none
  lastState_ = race.step;
  for (int i = 0; i < world_.Count(); ++i)
    if (i != self) See(i, state);
  std::copy(std::begin(race.boxes), std::end(race.boxes), world_.state.boxes);
  std::copy(std::begin(race.coins), std::end(race.coins), world_.state.coins);
  std::copy(std::begin(race.movers), std::end(race.movers), world_.state.movers);
  std::copy(std::begin(race.things), std::end(race.things), world_.state.things);
  world_.state.over = race.over, world_.state.decided = race.decided;
  KeepTime(race, applied);
  const Kart& truth = race.karts[self];
  if (applied > 0) Correct(truth, applied);
  // The race stands as the server says, also for the own kart.
  Kart& own = world_.state.karts[self];
  static_cast<Standing&>(own) = truth;
  own.counters = truth.counters;
  acknowledged_ = std::max(acknowledged_, applied);
  // The server should always have two or three steps in hand.
  clock_ = inputs.queued < 2 ? 1.03f : inputs.queued > 5 ? 0.96f : 1;
  Hear(state.events);
}

// Another kart is shown late where it was; all else of it counts at once.
void NetClient::See(int index, const NetState& state) {
  const Kart& kart = state.race.karts[index];
  auto& seen = seen_[static_cast<size_t>(index)];
  seen.push_back({state.race.step, kart.pos, kart.heading, kart.up, kart.speed, kart.distance});
  while (static_cast<int>(seen.size()) > std::max<int>(world_.desc.global.max_remote_move_cache_cnt, 4))
    seen.pop_front();
  Kart& shown = world_.state.karts[index];
  const V3 pos = shown.pos, heading = shown.heading, up = shown.up;
  shown = kart;
  shown.pos = pos, shown.heading = heading, shown.up = up;
}

// States repeat their events: each one counts once.
void NetClient::Hear(const std::vector<NumberedEvent>& events) {
  for (const NumberedEvent& numbered : events) {
    if (numbered.number <= lastEvent_) continue;
    lastEvent_ = numbered.number;
    if (!IsToldHere(numbered.event)) world_.events.push_back(numbered.event);
  }
}

// Whether this client has seen it happen by itself, before the server could tell.
bool NetClient::IsToldHere(const Event& event) const {
  if (event.type == VWE_RACE_START) return true;
  // On a local network the program hears of the end by itself. This event would cut it off from the states that follow.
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

// This client's clock runs ahead of the server's by the steps that are on their way, so that both start the race at the
// same step of this client. A late state from before the start does not stop the race again.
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

// Compares where the own kart was at a step with where the server saw it. When they differ, the kart is put where the
// server saw it, and all steps since are made again from there.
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
  // A kart that is put back on the road is there at once, and does not glide.
  if ((then.respawn > 0) != (truth.respawn > 0) || Length(offset) > kLongestGlide) offset = {};
}

void NetClient::ShowOthers(float dt) {
  uint32_t newest = lastState_;
  if (newest == 0) return;
  // The others are shown a little late, so that they move evenly also when a state is lost.
  float goal = static_cast<float>(newest) - kLate;
  if (shown_ < 0 || Abs(shown_ - goal) > kTooLate) shown_ = goal;
  shown_ += dt / kStep * Clamp(1 + (goal - shown_) * 0.02f, 0.7f, 1.3f);
  // When no state comes any more, they drive on for a moment and wait there.
  shown_ = Min(shown_, static_cast<float>(newest) + kLate);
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
  // The client foresees how its kart drives, and nothing else: how the race stands is the server's to say.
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
  const GlobalRules& rules = world_.desc.global;
  if (step_ % static_cast<uint32_t>(std::max<int>(rules.client_ctrl_send_stride, 1)) != 0 || past_.empty()) return;
  // All that the server has not used yet, as far as it fits.
  NetInput input{step_, lastEvent_, {}};
  for (auto it = past_.rbegin(); it != past_.rend() && it->step > acknowledged_; ++it) input.words.push_back(it->word);
  input.Write(std::clamp<int>(rules.max_send_ctrl_cnt, 2, 40), out);
}

}  // namespace sim
