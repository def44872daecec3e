#include "simrun/Person.h"

#include <algorithm>
#include <cstdio>

#include "config/ConfigHelper.h"
#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

constexpr size_t kDelay = 12;  // steps from the eye to the hand
constexpr float kDelaySeconds = kDelay * kStep;
constexpr float kWorthADrift = 45;  // degrees of road

// Degrees that the road turns over the next so many metres, to the right.
float TurnAhead(const World& world, const Kart& kart, float from, float to) {
  float turned = 0;
  for (float at = from; at < to; at += kSpacing) turned += world.track.BendAhead(kart.place, at) * kSpacing;
  return turned * kRadToDeg;
}

}  // namespace

// Both keys are either up or down: a gentle bend is driven in taps.
float Person::Wheel(const Kart& seen) {
  float speed = Max(seen.speed, 3), look = 6 + speed * 0.55f;
  V3 expected = seen.pos + seen.motion * (speed * kDelaySeconds);
  V3 goal = world_.track.LinePoint(seen.place, look + speed * kDelaySeconds, 0);
  V3 to = Flat(goal - expected, seen.up);
  float wanted = 2 * speed * Sin(Clamp(AngleAround(seen.heading, to, seen.up), -1.5f, 1.5f)) / Max(Length(to), 2);
  float can = Max(world_.TurnRate(kart_, speed), 0.1f);
  if (drift_ != 0) {
    const KartRow& row = world_.Row(kart_);
    float into = static_cast<float>(drift_), over = wanted * into * kRadToDeg - row.drift_angle;
    return over > row.drift_inner_angle * 0.4f ? into : over < -row.drift_outer_angle * 0.4f ? -into : 0;
  }
  float wheel = wanted / can, hold = key_ != 0 ? 0.25f : 0.5f;
  return wheel > hold ? 1.0f : wheel < -hold ? -1.0f : 0.0f;
}

// Whether the next bend is too tight for the wheel at this speed.
bool Person::MustBrake(const Kart& seen) const {
  float speed = seen.speed;
  for (float ahead = speed * kDelaySeconds; ahead < 60; ahead += kSpacing * 2) {
    float bend = Abs(world_.track.BendAhead(seen.place, ahead)), can = speed;
    while (can > 8 && can * bend > world_.TurnRate(kart_, can) * 1.15f) can -= 0.5f;
    float room = ahead - speed * kDelaySeconds;
    if (speed * speed - can * can > 2 * world_.desc.global.kart_brack_acc * Max(room, 0) + speed) return true;
  }
  return false;
}

void Person::Drift(const Kart& seen) {
  float turn = TurnAhead(world_, seen, seen.speed * 0.3f, seen.speed * 0.3f + 60);
  float now = TurnAhead(world_, seen, 0, seen.speed * 0.8f);
  if (drift_ == 0) {
    bool begins = Abs(now) > 16 && Abs(turn) > kWorthADrift && turn * now > 0 && seen.drift == 0;
    if (begins && seen.speed > world_.Row(kart_).min_drift_speed * kKmh * 1.1f) drift_ = turn > 0 ? 1 : -1;
    return;
  }
  bool isOver = now * static_cast<float>(drift_) < 14;
  if (seen.red || isOver) drift_ = 0;
}

uint32_t Person::Press() {
  seen_.push_back(world_.state.karts[kart_]);
  if (seen_.size() <= kDelay) return kSteerStraight;
  const Kart seen = seen_.front();
  seen_.pop_front();
  if (!world_.state.started) {
    const GlobalRules& rules = world_.desc.global;
    return isSkilled_ && seen.gauge < rules.begin_param_1 * 1.2f ? kSteerStraight | CTL_BEGIN : kSteerStraight;
  }
  if (isSkilled_) Drift(seen);
  key_ = Wheel(seen);
  auto word = static_cast<uint32_t>(100 + key_ * 100);
  if (drift_ != 0)
    word |= CTL_JUMP | (drift_ < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
  else if (MustBrake(seen))
    word |= CTL_BRAKE;
  pause_ -= kStep;
  if (isSkilled_ && pause_ < 0 && seen.item >= 0 && seen.rolling <= 0 && Abs(TurnAhead(world_, seen, 0, 50)) < 15)
    word |= CTL_FORWARD_USE_ITEM, pause_ = 1;
  if (seen.wrongWay > 2 || seen.stuck > 2) word |= CTL_RESPAWN;
  return word;
}

namespace {

struct Outcome {
  float place = 0, lap = 0, faults = 0;
  float rival = 0;  // seconds by which the first computer driver who drifts like the person (or does not) comes later
  float field = 0, widest = 0;  // seconds from the first kart home to the last one: mean and most
  int wins = 0, karts = 0, rivals = 0;
};

Outcome RaceOften(const RaceSetup& setup, bool isSkilled, int seeds) {
  Outcome all;
  for (int seed = 1; seed <= seeds; ++seed) {
    WorldDesc desc = setup.Read();
    desc.seed ^= static_cast<uint64_t>(seed) * 0x9e3779b97f4a7c15ull;
    desc.global.finish_count_time = 300;  // long enough for everybody to finish, so that there are times to compare
    if (desc.racers.size() == 1) desc.odds.clear();  // without items the times show what drifting alone is worth
    World world(std::move(desc));
    Person person(world, 0, isSkilled);
    std::array<uint32_t, MAX_KART_CNT> words;
    words.fill(kSteerStraight);
    const Kart& own = world.state.karts[0];
    std::vector<const Kart*> rivals;
    for (int i = 1; i < world.Count(); ++i) {
      auto behaviour = static_cast<size_t>(world.desc.racers[static_cast<size_t>(i)].aiId);
      if ((world.desc.ais[behaviour].isDrift != 0) == isSkilled) rivals.push_back(&world.state.karts[i]);
    }
    auto isAnybodyOut = [&] {
      for (int i = 0; i < world.Count(); ++i)
        if (!world.state.karts[i].finished) return true;
      return false;
    };
    while (world.state.time < 400 && isAnybodyOut()) {
      words[0] = person.Press();
      world.Step(kStep, words);
      world.events.clear();
    }
    auto count = static_cast<float>(seeds);
    all.place += static_cast<float>(own.rank) / count, all.wins += own.rank == 1;
    all.lap += own.finishTime / static_cast<float>(world.desc.laps) / count;
    all.faults += static_cast<float>(own.counters.faults) / count;
    all.karts = world.Count(), all.rivals = static_cast<int>(rivals.size());
    float winner = 1e9f, last = 0;
    for (int i = 0; i < world.Count(); ++i)
      winner = Min(winner, world.state.karts[i].finishTime), last = Max(last, world.state.karts[i].finishTime);
    all.field += (last - winner) / count, all.widest = Max(all.widest, last - winner);
    float first = 1e9f;
    for (const Kart* rival : rivals)
      if (rival->finished) first = Min(first, rival->finishTime);
    all.rival += (first - own.finishTime) / count;
  }
  return all;
}

}  // namespace

void RaceAPerson(int seeds) {
  std::printf("%-34s %-7s place      wins  seconds a lap  walls  field: mean, most  first of his strength\n", "", "");
  auto tell = [&](const char* what, const RaceSetup& setup) {
    double laps[2];
    for (bool isSkilled : {false, true}) {
      Outcome o = RaceOften(setup, isSkilled, seeds);
      laps[isSkilled] = static_cast<double>(o.lap);
      std::printf("%-34s %-7s %5.2f of %d  %4d  %13.2f  %5.1f  %11.1f  %4.1f", what, isSkilled ? "drifts" : "steers",
                  static_cast<double>(o.place), o.karts, o.wins, laps[isSkilled], static_cast<double>(o.faults),
                  static_cast<double>(o.field), static_cast<double>(o.widest));
      if (o.rivals > 0) std::printf("  %+.1f s", static_cast<double>(o.rival));
      if (o.karts == 1 && isSkilled) std::printf("  drifting gains %.1f %%", 100 * (1 - laps[1] / laps[0]));
      std::puts("");
    }
  };
  RaceSetup setup;
  setup.humans = 1;
  for (int race : {0, 1, 2, 5, 7}) {  // those of the career that are driven against several rivals
    setup.section = race;
    tell(("the career's race " + std::to_string(race + 1)).c_str(), setup);
  }
  // What the race menu offers.
  for (int id = 0; auto section = LuaSystem::ConfigHelper::GetSectionById(id); ++id) {
    if (!section->sectionInfo.starts_with("Race_") || section->lap != 3 || section->mode != 0) continue;
    setup.section = id;
    auto track = LuaSystem::ConfigHelper::GetTrackById(section->sectionTrackId);
    tell((section->sectionInfo + " on " + track->trackLevelName).c_str(), setup);
  }
  setup.section = -1;
  setup.track = "owl_pass";
  setup.strength = 0;
  tell("seven strong drivers on Owl Pass", setup);
  setup.karts = 1;
  setup.skipCountDown = true;  // and no boost at the start
  for (const char* track : {"palm_bay", "owl_pass", "shell_beach", "frost_fair", "kite_heights"}) {
    setup.track = track;
    tell((std::string("alone on ") + track).c_str(), setup);
  }
}
