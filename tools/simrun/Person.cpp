/*
 * Plays races with simulated people and sums up how the first of them did. In each step a Person
 * stores a copy of his kart, takes out the one from twelve steps ago, and makes a control word
 * from it; the world then moves on with the words of all karts. Press has to be called once for
 * each step, because the length of the queue is the reaction time. The side of the drift and the
 * key held last carry over from one step to the next.
 */
#include "simrun/Person.h"

#include <algorithm>

using namespace sim;

namespace {

constexpr size_t kDelay = 12;  // steps from the eye to the hand
constexpr float kDelaySeconds = kDelay * kStep;
constexpr float kWorthADrift = 45;  // degrees of road

// Degrees that the road turns over the next so many metres, to the right.
float TurnAhead(const World& world, const Kart& kart, float from, float to) {
  float turned = 0;
  // Bends to the left count as negative, so an S-bend adds up to little.
  for (float at = from; at < to; at += kSpacing) turned += world.track.BendAhead(kart.place, at) * kSpacing;
  return turned * kRadToDeg;
}

}  // namespace

// Both keys are either up or down: a gentle bend is driven in taps.
float Person::Wheel(const Kart& seen) {
  // At speed 20 he looks 6 + 11 = 17 metres ahead. The lower limit of 3 keeps the goal away from a
  // kart that hardly moves.
  float speed = Max(seen.speed, 3), look = 6 + speed * 0.55f;
  // He knows that he sees late, so he steers from where the kart should be by now.
  V3 expected = seen.pos + seen.motion * (speed * kDelaySeconds);
  V3 goal = world_.track.LinePoint(seen.place, look + speed * kDelaySeconds, 0);
  V3 to = Flat(goal - expected, seen.up);
  // The turn rate of the circle that leaves along the heading and meets the goal: speed 20, angle
  // 0.1 and distance 20 give about 0.2 radians a second. The clamp stays below a quarter turn,
  // beyond which the sine would fall again and a goal behind him would ask for less steering.
  float wanted = 2 * speed * Sin(Clamp(AngleAround(seen.heading, to, seen.up), -1.5f, 1.5f)) / Max(Length(to), 2);
  float can = Max(world_.TurnRate(kart_, speed), 0.1f);
  if (drift_ != 0) {
    const KartRow& row = world_.Row(kart_);
    // Multiplying by the side makes turning into the bend positive for both sides, so one
    // comparison serves left and right drifts.
    float into = static_cast<float>(drift_), over = wanted * into * kRadToDeg - row.drift_angle;
    return over > row.drift_inner_angle * 0.4f ? into : over < -row.drift_outer_angle * 0.4f ? -into : 0;
  }
  // A held key is let go at a lower value than the one that presses it, so it does not flutter: at
  // 0.4 a pressed key stays down and a released one stays up.
  float wheel = wanted / can, hold = key_ != 0 ? 0.25f : 0.5f;
  return wheel > hold ? 1.0f : wheel < -hold ? -1.0f : 0.0f;
}

// Whether the next bend is too tight for the wheel at this speed.
bool Person::MustBrake(const Kart& seen) const {
  float speed = seen.speed;
  // Starts at the distance covered before his hand reacts, since braking cannot help any earlier.
  for (float ahead = speed * kDelaySeconds; ahead < 60; ahead += kSpacing * 2) {
    float bend = Abs(world_.track.BendAhead(seen.place, ahead)), can = speed;
    while (can > 8 && can * bend > world_.TurnRate(kart_, can) * 1.15f) can -= 0.5f;
    float room = ahead - speed * kDelaySeconds;
    // Speed falls from v to c over v² - c² = 2 * deceleration * distance. With speed 20, 15
    // possible in the bend, deceleration 10 and 5 metres of room, 175 > 100 + 20, so he brakes.
    // The added speed lets small excesses pass.
    if (speed * speed - can * can > 2 * world_.desc.global.kart_brack_acc * Max(room, 0) + speed) return true;
  }
  return false;
}

void Person::Drift(const Kart& seen) {
  float turn = TurnAhead(world_, seen, seen.speed * 0.3f, seen.speed * 0.3f + 60);
  float now = TurnAhead(world_, seen, 0, seen.speed * 0.8f);
  if (drift_ == 0) {
    // The bend here and the road ahead must turn to the same side, or a drift would begin just
    // before the road swings back.
    bool begins = Abs(now) > 16 && Abs(turn) > kWorthADrift && turn * now > 0 && seen.drift == 0;
    if (begins && seen.speed > world_.Row(kart_).min_drift_speed * kKmh * 1.1f) drift_ = turn > 0 ? 1 : -1;
    return;
  }
  // A road that turns 20 degrees left gives 20 in a left drift and -20 in a right one. Ending
  // below 14 while starting above 16 keeps a drift from switching on and off at the limit.
  bool isOver = now * static_cast<float>(drift_) < 14;
  if (seen.red || isOver) drift_ = 0;
}

uint32_t Person::Press() {
  if (skill_ == Skill::None) return kSteerStraight;
  seen_.push_back(world_.state.karts[kart_]);
  // The first twelve calls only fill the queue. From the thirteenth on, the front is the kart as
  // it was twelve steps ago.
  if (seen_.size() <= kDelay) return kSteerStraight;
  const Kart seen = seen_.front();
  seen_.pop_front();
  const bool isSkilled = skill_ == Skill::Drifts;
  if (!world_.state.started) {
    const GlobalRules& rules = world_.desc.global;
    return isSkilled && seen.gauge < rules.begin_param_1 * 1.2f ? kSteerStraight | CTL_BEGIN : kSteerStraight;
  }
  // Comes before Wheel, which steers by other rules while a drift is held.
  if (isSkilled) Drift(seen);
  key_ = Wheel(seen);
  // The steering part of the word runs from 0 for left through 100 for straight to 200 for right.
  auto word = static_cast<uint32_t>(100 + key_ * 100);
  if (drift_ != 0)
    word |= CTL_JUMP | (drift_ < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
  else if (MustBrake(seen))
    word |= CTL_BRAKE;
  pause_ -= kStep;
  // Items are used only where the next 50 metres are nearly straight, with a second between
  // presses.
  if (isSkilled && pause_ < 0 && seen.item >= 0 && seen.rolling <= 0 && Abs(TurnAhead(world_, seen, 0, 50)) < 15)
    word |= CTL_FORWARD_USE_ITEM, pause_ = 1;
  if (seen.wrongWay > 2 || seen.stuck > 2) word |= CTL_RESPAWN;
  return word;
}

PersonsRace RaceAPerson(WorldDesc race, Skill skill, int number) {
  // The factor is odd, so different numbers give different seeds, and the same number repeats the
  // same race.
  race.seed ^= static_cast<uint64_t>(number) * 0x9e3779b97f4a7c15ull;
  // Long enough for everybody to finish, so that there are times to compare. Friends do not wait for ever.
  if (race.kind == MM_SIGNLE) race.global.finish_count_time = 300;
  // The description has been moved away here; what follows must read world.desc.
  World world(std::move(race));
  std::vector<Person> persons;
  // Stops at the first computer driver, so people have to be in the front karts. Each Person keeps
  // a reference to the world, which must outlive him.
  for (int i = 0; i < world.Count() && !world.desc.racers[static_cast<size_t>(i)].ai; ++i)
    persons.emplace_back(world, i, i == 0 ? skill : Skill::Drifts);
  std::array<uint32_t, MAX_KART_CNT> words;
  words.fill(kSteerStraight);
  std::span karts(world.state.karts, static_cast<size_t>(world.Count()));
  while (world.state.time < 600 && !world.state.decided &&
         !std::ranges::all_of(karts, [](const Kart& k) { return k.finished || k.gone; })) {
    // Everybody decides before the world moves, so all look at the same step. Karts without a
    // Person keep the straight word.
    std::ranges::transform(persons, words.begin(), &Person::Press);
    world.Step(kStep, words);
    world.events.clear();
  }
  std::vector<float> times;
  for (const Kart& kart : karts)
    if (kart.finished) times.push_back(kart.finishTime);
  std::ranges::sort(times);
  const Kart& own = karts[0];
  return {own.rank,
          world.Count(),
          own.finished,
          own.counters.faults,
          own.lapStart / Max(own.lap, 1),
          times.empty() ? 0 : times[std::min<size_t>(times.size(), 6) - 1] - times[0]};
}
