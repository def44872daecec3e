// Start, laps, ranks and the end.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

constexpr float kShowGauge = 0.2f;  // seconds that the gauge stays after the start, for the record that tells of it
// Of a computer driver's form, how much he shares with all others of a race: so even a strong field has days on which
// it can be beaten.
constexpr float kSharedForm = 0.35f;

// How many seconds the first one at home waits for the last one. Friends wait less long than computer drivers, yet long
// enough for one of them who only steers: in each lap he loses five seconds, or more with bad luck.
static int16_t LongestWait(const WorldDesc& desc) {
  constexpr int kFriendsWait = 20, kInEachLap = 8;
  const int16_t longest = desc.global.finish_count_time;
  if (desc.kind == MM_SIGNLE) return longest;
  return static_cast<int16_t>(std::min<int>(longest, std::max(kFriendsWait, kInEachLap * desc.laps)));
}

World::World(WorldDesc description) : desc(std::move(description)), track(desc.track) {
  state.chance.state = desc.seed | 1;
  const float shared = state.chance.Between(-kSharedForm, kSharedForm);
  events.reserve(256);  // more than one picture brings
  for (int i = 0; i < Count(); ++i) {
    const Racer& racer = desc.racers[static_cast<size_t>(i)];
    rows_[static_cast<size_t>(i)] = racer.row;
    Kart& kart = state.karts[i];
    const Pose& slot = track.grid[std::min<size_t>(racer.startPos, track.grid.size() - 1)];
    Put(i, track.Find(slot.pos));
    kart.heading = kart.motion = Normal(Flat(Forward(slot.rot), kart.up), kart.heading);
    kart.safe = kart.place;
    kart.along = track.Along(kart.place);
    kart.distance = kart.along > LapLength() / 2 ? kart.along - LapLength() : kart.along;
    kart.rank = static_cast<int16_t>(i + 1);
    if (IsGhost(i)) kart.spells[static_cast<int>(Spell::Ghost)].left = 1e6f;  // longer than any race
    if (racer.skill >= 0) {
      const SkillRow& skill = desc.skills[static_cast<size_t>(racer.skill)];
      kart.charges = skill.init_skill_num;
      kart.skillStart = skill.start_cd;
    }
    if (racer.ai && racer.aiId >= 0 && racer.aiId < static_cast<int>(desc.ais.size()))
      state.drivers[i] = DrawDriver(desc.ais[static_cast<size_t>(racer.aiId)], shared);
  }
  if (desc.checkpointGroup > 0 || desc.subMode == SubMode_CheckPoint)
    for (size_t i = 0; i < track.checkpoints.size(); ++i)
      if (track.checkpoints[i].group == desc.checkpointGroup)
        gates_.push_back({i, track.Along(track.Find(track.checkpoints[i].pos))});
  // Ranks follow from the places on the grid, not from the order of the racers.
  Rank();
}

// The weights in a computer driver's row decide by lot how well he starts. `shared` is the form that all of them have.
Driver World::DrawDriver(const AiRow& row, float shared) {
  Driver driver;
  const int draw = state.chance.Below(100);
  driver.begin = static_cast<int8_t>(draw < row.beginSprintLv2                                        ? 2
                                     : draw < row.beginSprintLv2 + row.beginSprintLv1                 ? 1
                                     : draw < row.beginSprintLv2 + row.beginSprintLv1 + row.beginStop ? 3
                                                                                                      : 0);
  driver.item = state.chance.Between(0.5f, 2);
  driver.untilMistake = state.chance.Between(3, 12);
  driver.form = state.chance.Between(-1, 1) + shared;
  return driver;
}

// Who has revved up well gets a boost, and who has overdone it stands.
void World::Start() {
  const GlobalRules& rules = desc.global;
  state.started = true;
  state.time = 0;
  Tell(-1, VWE_RACE_START);
  for (int i = 0; i < Count(); ++i) {
    if (guided && i != desc.self) continue;
    float gauge = state.karts[i].gauge;
    if (gauge <= rules.begin_param_1) continue;
    if (gauge <= rules.begin_param_2)
      Push(i, NT_BeginEffectSmall, rules.begin_sprint_time_1, Row(i).drift_nitro_speed);
    else if (gauge <= rules.begin_param_3)
      Push(i, NT_BeginEffectBig, rules.begin_sprint_time_2, Row(i).drift_nitro_speed);
    else
      state.karts[i].stall = rules.begin_stop_time;
  }
}

void World::Step(float dt, std::span<const uint32_t, MAX_KART_CNT> words) {
  ++state.step;
  state.clock += dt;
  const GlobalRules& rules = desc.global;
  if (state.started)
    state.time += dt;
  else if (state.clock >= StartTime())
    Start();
  for (int i = 0; i < Count(); ++i) {
    if (IsGhost(i)) continue;  // a recording moves it
    bool isForeseen = guided && i != desc.self;
    uint32_t word = IsDriven(i) && !isForeseen ? Think(i, dt) : words[static_cast<size_t>(i)];
    Kart& kart = state.karts[i];
    if (!state.started) {
      kart.gauge = Clamp(kart.gauge + (word & CTL_BEGIN ? rules.begin_up_speed : -rules.begin_down_speed) * dt, 0.0f,
                         rules.begin_param_4);
      kart.applied = word;
      kart.steer = Approach(kart.steer, SteerOf(word), 7 * dt);
      continue;
    }
    if (state.time > kShowGauge) kart.gauge = 0;
    RunSpells(i, dt);
    Drive(i, word, dt);
    if (!guided) {
      UseItem(i, word, dt);
      UseSkill(i, word, dt);
      PickUp(i);
    }
    Count(i, dt);
    ScoreDrift(i, dt);
  }
  if (!state.started) return;
  MeetKarts();
  MoveMovers(dt);
  MeetMovers();
  Slipstream(dt);
  if (guided) return CarryThings(dt);
  MoveThings(dt);
  for (float& box : state.boxes) box = Max(box - dt, 0);
  Rank();
  Judge(dt);
}

void World::StepRoad(float dt) {
  MoveMovers(dt);
  for (float& box : state.boxes) box = Max(box - dt, 0);
  silent_ = true;  // the recordings tell of it
  for (int i = 0; i < Count(); ++i) {
    PickUp(i);
    Lead(state.karts[i].lap);
  }
  silent_ = false;
}

// Only the server tells of combos: a client does not know all the nitros that count.
void World::TellCombo(int index, RzComboType reason) {
  int16_t count = reason == RzComboType::CT_Reset ? int16_t{0} : state.karts[index].combo;
  if (!guided) Tell(index, VisCombo{count, reason});
}

bool Event::IsWhole() const {
  // An event of the race that names a kart, or one of a kart that names none, would make readers of the record lose
  // their place.
  if ((type < VKE_START_NITRO) != (kart < 0)) return false;
  size_t needed = 0;
  bool isSane = true;
  VisPayloads::With(type, [&]<class What>(What) {
    auto what = As<What>();
    if constexpr (std::is_same_v<What, VisToolHit>)
      if (what.count < 0 || what.count > MAX_KART_CNT) needed = sizeof data;
    what.Each([&](auto value) {
      needed += sizeof value;
      if constexpr (std::is_floating_point_v<decltype(value)>) isSane &= Abs(value) < 1e6f;  // false also for no number
    });
  });
  return size == needed && isSane;
}

// Keeps how far a kart has come, laps included. Driving backwards takes distance away again, so nobody can win a lap by
// crossing the line to and fro.
void World::Count(int index, float dt) {
  Kart& kart = state.karts[index];
  float length = LapLength(), along = track.Along(kart.place), moved = along - kart.along;
  if (moved > length / 2) moved -= length;
  if (moved < -length / 2) moved += length;
  kart.along = along;
  kart.distance += moved;
  Track::Ground ground = track.GroundAt(kart.place);
  bool backwards = kart.speed > 3 && Dot(kart.motion, ground.forward) < -0.3f;
  kart.wrongWay = backwards ? kart.wrongWay + dt : 0;
  if (kart.comboLeft > 0 && (kart.comboLeft -= dt) <= 0 && kart.combo > 1) TellCombo(index, RzComboType::CT_Reset);
  if (kart.comboLeft <= 0) kart.combo = 0;
  if (kart.speed < desc.global.break_combo_speed * kKmh) kart.comboLeft = Min(kart.comboLeft, 0.01f);
  if (IsDone(index) || kart.gone) return;
  kart.raceTime = state.time;

  VisitCheckpoint(kart);
  if (kart.distance < static_cast<float>(kart.lap + 1) * length || guided) return;
  ++kart.lap;
  // The kart crossed the line somewhere between two steps: the exact time decides a close finish.
  float beyond = kart.distance - static_cast<float>(kart.lap) * length;
  float crossed = state.time - dt * Clamp(beyond / Max(moved, 0.001f), 0.0f, 1.0f);
  kart.lastLap = crossed - kart.lapStart;
  kart.lapStart = crossed;
  Lead(kart.lap);
  if (kart.lap < desc.laps) {
    if (desc.subMode == SubMode_Eliminate) Eliminate(index);
    return;
  }
  kart.finished = true;
  kart.finishTime = crossed;
  EndDrift(index, false);
  // Whoever is home is seen as himself, not as a ghost or in a disguise.
  for (int spell = 0; spell < kSpells; ++spell) End(index, static_cast<Spell>(spell));
  kart.skillInUse = Min(kart.skillInUse, dt);
  ++state.finishers;
  // The first finish tells the others how long they have left. In a race of one player later ones are not told, but for
  // his own.
  int16_t countdown = state.finishers == 1 ? LongestWait(desc) : int16_t{0};
  if (countdown > 0 || index == desc.self || desc.kind != MM_SIGNLE)
    Tell(-1, VisKartFinish{countdown, static_cast<uint8_t>(index)});
}

// The leader's new lap brings back all coins.
void World::Lead(int lap) {
  if (lap <= state.lap) return;
  state.lap = static_cast<int16_t>(lap);
  std::fill(std::begin(state.coins), std::end(state.coins), uint8_t{0});
}

// A kart has to pass the gates in their order, each one once a lap. A gate that it misses is lost; the next one counts
// again.
void World::VisitCheckpoint(Kart& kart) const {
  int count = static_cast<int>(gates_.size()), first = count * kart.lap;
  float inLap = kart.distance - static_cast<float>(kart.lap) * LapLength();
  for (kart.gate = std::max(kart.gate, first); kart.gate < first + count; ++kart.gate) {
    const Gate& gate = gates_[static_cast<size_t>(kart.gate - first)];
    const Checkpoint& next = track.checkpoints[gate.checkpoint];
    V3 away = kart.pos - next.pos;
    if (Dot(away, away) < next.radius * next.radius)
      ++kart.checks;
    else if (inLap < gate.along + next.radius)
      return;
  }
}

bool World::IsCheckpointAhead(size_t checkpoint) const {
  auto found =
      std::find_if(gates_.begin(), gates_.end(), [&](const Gate& gate) { return gate.checkpoint == checkpoint; });
  if (found == gates_.end() || desc.self >= Count() || IsDone(desc.self)) return false;
  const Kart& kart = state.karts[desc.self];
  return kart.lap * static_cast<int>(gates_.size()) + (found - gates_.begin()) >= kart.gate;
}

// When the leader begins a lap, the last kart is out of the race.
void World::Eliminate(int leader) {
  int last = leader;
  for (int i = 0; i < Count(); ++i) {
    const Kart& kart = state.karts[i];
    if (i != leader && kart.lap >= state.karts[leader].lap) return;
    if (!kart.gone && kart.distance < state.karts[last].distance) last = i;
  }
  if (last != leader) ShutDown(last);
}

// Karts that have finished keep their ranks; the others are ranked by how far they have come.
void World::Rank() {
  if (state.decided) return;
  auto isAhead = [&](int a, int b) {
    const Kart &first = state.karts[a], &second = state.karts[b];
    if (first.finished != second.finished) return first.finished;
    if (first.finished && first.finishTime != second.finishTime) return first.finishTime < second.finishTime;
    if (!first.finished && first.gone != second.gone) return second.gone;
    if (!first.finished && first.distance != second.distance) return first.distance > second.distance;
    return a < b;
  };
  for (int i = 0; i < Count(); ++i) {
    int rank = 1;
    for (int other = 0; other < Count(); ++other) rank += isAhead(other, i);
    state.karts[i].rank = static_cast<int16_t>(rank);
  }
}

void World::Judge(float dt) {
  if (state.over || Count() == 0) return;
  bool humansDone = true, anyHuman = false, allDone = true;
  for (int i = 0; i < Count(); ++i) {
    if (IsGhost(i)) continue;
    bool done = state.karts[i].finished || state.karts[i].gone;
    allDone &= done;
    if (desc.racers[static_cast<size_t>(i)].ai) continue;
    anyHuman = true;
    humansDone &= done;
  }
  if (state.finishers > 0 && state.countdown < 0) state.countdown = Max(LongestWait(desc), 1);
  bool duel = desc.subMode == SubMode_Duel && state.finishers > 0;
  if (state.countdown > 0) state.countdown = Max(state.countdown - dt, 0);
  bool timeOut = (desc.timeLimit > 0 && state.time >= desc.timeLimit) || state.countdown == 0;
  // Who has crossed the line is cheered first; who was sent home learns it at once.
  if (state.overIn < 0 && (duel || timeOut || (anyHuman ? humansDone : allDone)))
    state.overIn = duel || timeOut || state.finishers == 0 ? 0 : 2;
  if (state.overIn < 0) return;
  state.overIn -= dt;
  if (state.overIn > 0) return;
  state.over = true;
  state.decided = duel || timeOut;
  Tell(-1, VWE_RACE_FINISH);
}

void World::ShutDown(int index) {
  Kart& kart = state.karts[index];
  if (kart.gone) return;
  kart.gone = true;
  kart.item = -1;
  kart.count = 0;
}

void World::Teleport(int index, int metres) {
  constexpr int kAhead = 40;
  Kart& kart = state.karts[index];
  kart.safe = track.Find(track.PointAt(0, kart.along + static_cast<float>(metres != 0 ? metres : kAhead), 0));
  Respawn(index, 0.1f);
}

void World::Slipstream(float dt) {
  if (guided) return;  // a client sees the others too late to judge
  const GlobalRules& rules = desc.global;
  for (int i = 0; i < Count(); ++i) {
    Kart& kart = state.karts[i];
    const KartRow& row = Row(i);
    bool inside = false;
    if (kart.windPause <= 0 && kart.speed >= rules.wind_break_min_speed * kKmh && kart.drift == 0 && kart.grounded)
      for (int k = 0; k < Count() && !inside; ++k) {
        const Kart& other = state.karts[k];
        V3 away = kart.pos - other.pos;
        float behind = -Dot(away, other.motion), reach = Row(k).wind_broken_dist;
        if (k == i || other.gone || IsGhost(k) || behind < 1.5f || behind > reach || Abs(Dot(away, UpAt(kart))) > 2)
          continue;
        inside = Length(Flat(away, other.up)) * Cos(Row(k).wind_broken_angle * kDegToRad) <= behind;
      }
    kart.windTime = inside ? kart.windTime + dt * Max(row.wind_break, 0) : Max(kart.windTime - dt * 2, 0);
    if (kart.windTime < rules.wind_break_time) continue;
    kart.windTime = 0;
    kart.windPause = rules.windbreak_disable_time + rules.wind_break_nitro_time;
    Push(i, NT_WindBreak, rules.wind_break_nitro_time, Max(rules.wind_break_nitro_speed, row.max_speed * 1.12f));
  }
}

// In drift races a kart earns points for sliding fast and far. Drifting also fills a bar, and the fuller it is the more
// points count.
void World::ScoreDrift(int index, float dt) {
  if (desc.subMode != SubMode_Drift) return;
  Kart& kart = state.karts[index];
  const GlobalRules& rules = desc.global;
  const float levels[] = {0,
                          rules.drift_mode_sker_level2,
                          rules.drift_mode_sker_level3,
                          rules.drift_mode_sker_level4,
                          rules.drift_mode_sker_level5,
                          1e9f};
  const float factors[] = {1, rules.drift_mode_sker_param2, rules.drift_mode_sker_param3, rules.drift_mode_sker_param4,
                           rules.drift_mode_sker_param5};
  if (kart.drift != 0 && kart.speed > rules.drift_mode_spd_min * kKmh && !IsDone(index)) {
    float slip = Abs(AngleAround(kart.motion, kart.heading, kart.up)) * kRadToDeg;
    float points = (slip * rules.drift_mode_k_factor + kart.speed / kKmh * rules.drift_mode_spd_factor) *
                   rules.drift_mode_score_factor * Max(factors[kart.driftLevel - 1], 1) * dt;
    kart.driftSection += points;
    kart.driftBar += rules.drift_mode_sker_up_factor * dt;
  } else {
    kart.driftTotal += kart.driftSection;
    kart.driftSection = 0;
    kart.driftBar = Max(kart.driftBar - rules.drift_mode_sker_down_factor * dt, 0);
  }
  kart.driftLevel = 1;
  while (kart.driftLevel < 5 && levels[kart.driftLevel] > 0 && kart.driftBar >= levels[kart.driftLevel])
    ++kart.driftLevel;
}

uint64_t World::Hash() const {
  uint64_t hash = 0xcbf29ce484222325ull;
  auto mix = [&](auto value) {
    uint8_t bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    for (uint8_t byte : bytes) hash = (hash ^ byte) * 0x100000001b3ull;
  };
  mix(state.step), mix(state.time), mix(state.chance.state);
  for (int i = 0; i < Count(); ++i) {
    const Kart& kart = state.karts[i];
    mix(kart.pos.x), mix(kart.pos.y), mix(kart.pos.z), mix(kart.heading.x), mix(kart.heading.z), mix(kart.speed),
        mix(kart.distance), mix(kart.item), mix(kart.rank);
  }
  for (const Thing& thing : state.things)
    if (thing.alive) mix(thing.pos.x), mix(thing.pos.z), mix(thing.state);
  return hash;
}

}  // namespace sim
