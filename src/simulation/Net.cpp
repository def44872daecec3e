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

// What a client foresees of the others, in steps since the last state: so long they do what they did last, then they
// follow the road, and at last they wait.
constexpr uint32_t kGoesOn = 30, kFollows = 150;

constexpr float kLongestGlide = 40;  // metres; a kart that is put farther away jumps there
constexpr float kGlides = 5;         // of what is left, a second
constexpr float kHighStep = 0.5f;    // metres beyond its speed that a kart does not move by itself in one step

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
  client.lastEvent = std::max(client.lastEvent, std::min(input->lastEvent, number_));
  auto count = static_cast<uint32_t>(input->words.size());
  if (!client.heard && count > 0) client.heard = true, client.next = input->newest - (count - 1);
  for (uint32_t i = 0; i < count; ++i)
    if (uint32_t step = input->newest - i; step >= client.next && client.queue.size() < kFarthest)
      client.queue[step] = input->words[i];
  return true;
}

// Goes on to the input of the next step. Without one, the client does what he did last.
void NetServer::Client::TakeInput() {
  running = running || queue.size() >= kToBegin;
  if (!running) return;
  auto found = queue.find(next);
  // A lost input is skipped once enough later ones have arrived.
  if (found == queue.end() && queue.size() >= kToSkip) found = queue.begin();
  if (found == queue.end()) {
    last &= ~kTaps;
    return;
  }
  last = found->second;
  next = found->first + 1;
  queue.erase(queue.begin(), std::next(found));
  // When the client has run too far ahead, inputs are left out. Their taps still count.
  while (queue.size() > kMostWaiting) {
    last = queue.begin()->second | (last & kTaps);
    next = queue.begin()->first + 1;
    queue.erase(queue.begin());
  }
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
    client.TakeInput();
    if (!world_.desc.racers[at].ai && world_.state.started) {
      kart.weak = client.silent > kWeak;
      if (client.silent > kLost && !kart.finished) kart.lost = kart.gone = true;
    }
    bool isAbsent = client.silent > kAbsent && client.queue.empty() && world_.state.started;
    words[at] = kart.lost || isAbsent ? world_.FollowRoad(i, kStep) : client.last;
  }
}

void NetServer::Collect() {
  for (const Event& event : world_.events) {
    events_.push_back({++number_, event});
    if (events_.size() > kMostEvents) events_.pop_front();
  }
}

void NetServer::WriteState(Out& out, size_t most, uint8_t whose) const {
  NetState state{world_.state, {}, {}, whose};
  uint32_t known = number_;  // the last event that everybody it is for knows
  for (int i = 0; i < world_.Count(); ++i) {
    const Client& client = clients_[static_cast<size_t>(i)];
    state.inputs[i] = {client.heard ? client.next - 1 : 0,
                       static_cast<uint8_t>(std::min<size_t>(client.queue.size(), 255))};
    bool listens =
        i != world_.desc.self && !world_.desc.racers[static_cast<size_t>(i)].ai && !world_.state.karts[i].lost;
    if (whose == kNobody ? listens : i == whose) known = std::min(known, client.lastEvent);
  }
  std::copy_if(events_.begin(), events_.end(), std::back_inserter(state.events),
               [&](const NumberedEvent& event) { return event.number > known; });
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

// The race goes on from the new state, through all steps that this client has made since.
void NetClient::Apply(const NetState& state) {
  const NetState::Inputs inputs = state.inputs[world_.desc.self];
  const uint32_t applied = inputs.applied > step_ ? 0 : inputs.applied;  // a step that this client has made, or none
  acknowledged_ = std::max(acknowledged_, applied);
  lastState_ = state.race.step;
  RaceState& race = world_.state;
  const RaceState before = race;
  race = state.race;
  for (int i = 0; i < world_.Count(); ++i) {
    Kart& kart = race.karts[i];
    world_.track.Follow(kart.place, kart.pos);
    kart.along = world_.track.Along(kart.place);
  }
  world_.SetSilent(true);
  foreseen_ = 0;
  auto most = static_cast<size_t>(std::max<int>(world_.desc.global.max_repredict_cnt, 1));
  size_t since = applied > 0 ? std::min<size_t>({step_ - applied, words_.size(), most}) : 0;
  for (size_t i = words_.size() - since; i < words_.size(); ++i) Foresee(words_[i], kStep);
  world_.SetSilent(false);
  race.step = step_;
  // The server may get an input a little later than the one before: that does not stop the race again.
  if (before.started && !race.started) race.started = true, race.time = 0;
  if (!before.started && race.started) world_.Tell(-1, VWE_RACE_START);

  for (int i = 0; i < world_.Count(); ++i) Glide(i, before.karts[i]);
  // The server should always have two or three steps in hand.
  clock_ = inputs.queued < 2 ? 1.03f : inputs.queued > 5 ? 0.96f : 1;
  Hear(state.events);
}

// The picture of a kart stays where it was shown, and comes from there to where the kart is now.
void NetClient::Glide(int index, const Kart& shown) {
  if (world_.IsGhost(index)) return;  // a recording moves it
  Kart& kart = world_.state.karts[index];
  kart.spin = shown.spin;
  VisualWriter::Glide& glide = visual_.glides[index];
  glide.offset += shown.pos - kart.pos;
  glide.turn += AngleAround(kart.heading, shown.heading, kart.up);
  // A kart that is put back on the road is there at once.
  if ((shown.respawn > 0) != (kart.respawn > 0) || Length(glide.offset) > kLongestGlide) glide = {};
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

// Makes one step. How the race stands in it is the server's to say.
void NetClient::Foresee(uint32_t word, float dt) {
  struct Judged {
    Standing standing;
    Counters counters;
  };
  std::array<Judged, MAX_KART_CNT> judged;
  std::array<Kart, MAX_KART_CNT> waiting;
  std::array<uint32_t, MAX_KART_CNT> words;
  words.fill(kSteerStraight);
  // Behind the finish they drive on: no more states come then.
  const bool others = ++foreseen_ <= kFollows || world_.IsDone(world_.desc.self);
  for (int i = 0; i < world_.Count(); ++i) {
    auto at = static_cast<size_t>(i);
    const Kart& kart = world_.state.karts[i];
    judged[at] = {kart, kart.counters};
    if (i == world_.desc.self)
      words[at] = word;
    else if (!others)
      waiting[at] = kart;
    else if (foreseen_ <= kGoesOn || kart.drift != 0)
      words[at] = kart.applied & ~kTaps;
    else
      words[at] = world_.FollowRoad(i, dt);
  }
  world_.Step(dt, words);
  for (int i = 0; i < world_.Count(); ++i) {
    auto at = static_cast<size_t>(i);
    Kart& kart = world_.state.karts[i];
    if (i != world_.desc.self && !others) kart = waiting[at], kart.speed = 0, kart.velocity = {};
    static_cast<Standing&>(kart) = judged[at].standing;
    kart.counters = judged[at].counters;
  }
}

void NetClient::Step(float dt, uint32_t word) {
  ++step_;
  words_.push_back(word);
  while (static_cast<int>(words_.size()) > std::max<int>(world_.desc.global.max_local_move_cache_cnt, 10))
    words_.pop_front();
  std::array<V3, MAX_KART_CNT> before;
  for (int i = 0; i < world_.Count(); ++i) before[static_cast<size_t>(i)] = world_.state.karts[i].pos;
  Foresee(word, dt);
  for (int i = 0; i < world_.Count(); ++i) {
    const Kart& kart = world_.state.karts[i];
    VisualWriter::Glide& glide = visual_.glides[i];
    // Where roads of different heights part, it may be on one after this state, and on the other after the next.
    V3 step = kart.pos - before[static_cast<size_t>(i)];
    if (Length(step) > kart.speed * dt + kHighStep && kart.respawn <= 0) glide.offset -= step;
    float left = Max(1 - dt * kGlides, 0);
    glide.offset = glide.offset * left;
    glide.turn *= left;
  }
}

void NetClient::WriteInput(Out& out) {
  const GlobalRules& rules = world_.desc.global;
  if (step_ % static_cast<uint32_t>(std::max<int>(rules.client_ctrl_send_stride, 1)) != 0 || words_.empty()) return;
  // All that the server has not used yet, as far as it fits.
  NetInput input{step_, lastEvent_, {}};
  size_t unused = std::min<size_t>(words_.size(), step_ - acknowledged_);
  input.words.assign(words_.rbegin(), words_.rbegin() + static_cast<std::ptrdiff_t>(unused));
  input.Write(std::clamp<int>(rules.max_send_ctrl_cnt, 2, 40), out);
}

}  // namespace sim
