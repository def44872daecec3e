// Computer drivers. They turn the same wheel and press the same buttons as a player.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

bool World::IsDriven(int kart) const {
  auto i = static_cast<size_t>(kart);
  return desc.racers[i].ai || managed_[i] || state.karts[kart].finished;
}

namespace {

const AiRow& RowOf(const WorldDesc& desc, int kart) {
  static const AiRow none;
  int id = std::max(desc.racers[static_cast<size_t>(kart)].aiId, 0);
  return id < static_cast<int>(desc.ais.size()) ? desc.ais[static_cast<size_t>(id)] : none;
}

// What the driver is told to do at this place of the lap.
const AiActionRow* ActionAt(const WorldDesc& desc, const AiRow& row, float along, bool lastLap) {
  const auto& list = lastLap && !row.final.empty() ? row.final : row.normal;
  int id = -1;
  for (auto& [from, action] : list)
    if (along >= from) id = action;
  return id >= 0 && id < static_cast<int>(desc.aiActions.size()) ? &desc.aiActions[static_cast<size_t>(id)] : nullptr;
}

}  // namespace

uint32_t World::Think(int index, float dt) {
  Kart& kart = state.karts[index];
  Driver& mind = state.drivers[index];
  const KartRow& row = Row(index);
  const AiRow& ai = RowOf(desc, index);
  const Racer& racer = desc.racers[static_cast<size_t>(index)];
  const AiActionRow* action = ActionAt(desc, ai, kart.along, kart.lap + 1 >= desc.laps);
  for (float* timer : {&mind.item, &mind.skill, &mind.nitro, &mind.mistake, &mind.untilMistake}) *timer = Max(*timer - dt, 0);

  if (!state.started) {
    // Rev up to the middle of the grade that was drawn for this start, and hold it there.
    const GlobalRules& g = desc.global;
    const float goals[] = {0, (g.begin_param_1 + g.begin_param_2) / 2, (g.begin_param_2 + g.begin_param_3) / 2, (g.begin_param_3 + g.begin_param_4) / 2};
    return control::kStraight | (kart.gauge < goals[mind.begin] ? control::kBegin : 0);
  }

  // A leash of one's own: who is far behind the best human drives a little better, who is far ahead takes it easy.
  float human = -1e9f;
  for (int i = 0; i < Count(); ++i)
    if (!desc.racers[static_cast<size_t>(i)].ai && i != index) human = Max(human, state.karts[i].distance);
  float goal = 1;
  if (human > -1e8f && !kart.finished) {
    float behind = human - kart.distance;
    float factor = action && action->speedUpFactor > 0 ? action->speedUpFactor : 1, brake = action && action->speedDownFactor > 0 ? action->speedDownFactor : 1;
    if (ai.isSpeedUp && behind > ai.speedUpDistance) goal += ai.speedUpValue * factor * Min((behind - ai.speedUpDistance) / Max(ai.speedUpDistance, 10), 1);
    if (ai.isSpeedDown && -behind > ai.speedDownDistance) goal -= ai.speedDownValue * brake * Min((-behind - ai.speedDownDistance) / Max(ai.speedDownDistance, 10), 1);
  }
  if (kart.finished) goal = 0.8f;
  mind.boost = Approach(mind.boost, Clamp(goal, 0.6f, 1.4f), 0.05f * dt);

  int line = 1;
  if (!racer.paths.empty()) line = racer.paths[static_cast<size_t>(std::max<int>(kart.lap, 0)) % racer.paths.size()];
  line = Clamp(line, 0, kLines - 1);
  float speed = Max(kart.speed, 1), look = 5 + speed * 0.42f;
  V3 aim = track.LinePoint(kart.place, look, line);

  // Past whoever is in the way.
  V3 side = kart.Side();
  for (int i = 0; i < Count(); ++i) {
    if (i == index) continue;
    V3 away = state.karts[i].pos - kart.pos;
    float ahead = Dot(away, kart.motion), beside = Dot(away, side);
    if (ahead > 0.5f && ahead < 9 && Abs(beside) < 1.7f && Abs(away.y) < 2 && state.karts[i].speed < speed + 1) aim += side * (beside > 0 ? -2.2f : 2.2f);
  }
  for (const Thing& thing : state.things) {
    if (!thing.alive || thing.body != 1) continue;
    V3 away = thing.pos - kart.pos;
    float ahead = Dot(away, kart.motion), beside = Dot(away, side);
    if (ahead > 1 && ahead < 16 && Abs(beside) < 1.4f && Abs(away.y) < 2 && thing.owner != index) aim += side * (beside > 0 ? -2.0f : 2.0f);
  }

  if (action && action->mistakeFlag) {
    if (mind.untilMistake <= 0) {
      mind.untilMistake = Max(action->mistakePeriod, 1) * state.chance.Between(0.7f, 1.3f);
      mind.mistake = action->mistakeTime;
      mind.wobble = state.chance.Below(2) ? 0.55f : -0.55f;
    }
  }

  V3 to = Flat(aim - kart.pos, kart.up);
  float off = AngleAround(kart.motion, to, kart.up), distance = Max(Length(to), 2);
  float wanted = 2 * speed * Sin(Clamp(off, -1.5f, 1.5f)) / distance;  // radians a second that lead there
  float can = Max(TurnRate(index, speed), 0.05f), wheel = wanted / can;

  uint32_t word = 0;
  // The bend that counts is the one that the kart will be in shortly.
  float bend = 0;
  for (float further = speed * 0.25f; further < speed * 0.9f; further += kSpacing * 2)
    if (float b = track.BendAhead(kart.place, further); Abs(b) > Abs(bend)) bend = b;
  bool mayDrift = ai.isDrift && (!action || action->driftFlag >= 0);
  float drift = row.drift_angle * kDegToRad, need = speed * Abs(bend);
  if (kart.drift != 0) {
    auto into = static_cast<float>(kart.drift);
    float rate = wanted * into, over = rate - drift;
    wheel = into * Clamp(over > 0 ? over / Max(row.drift_inner_angle * kDegToRad, 0.05f) : over / Max(row.drift_outer_angle * kDegToRad, 0.05f), -1.0f, 1.0f);
    // Out of it when the road asks for less than the widest drift.
    float widest = drift - row.drift_outer_angle * kDegToRad;
    mind.drifting = rate < widest * 0.85f || bend * into < 0 ? mind.drifting + dt : 0;
    if (mind.drifting < 0.12f) word |= control::kJump | (kart.drift < 0 ? control::kDriftLeft : control::kDriftRight);
  } else if (mayDrift && need > can * 0.72f && speed > row.min_drift_speed * kKmh * 1.05f && wanted * bend > 0 && Abs(wheel) > 0.45f && kart.grounded) {
    word |= control::kJump | (bend < 0 ? control::kDriftLeft : control::kDriftRight);
    mind.drifting = 0;
  }
  float most = mayDrift ? drift + row.drift_inner_angle * kDegToRad : can;
  if (need > most * 1.12f || (Abs(off) > 1.1f && speed > 8)) word |= control::kBrake;
  if (!kart.grounded && ai.isJumpSprint) word |= control::kJump;
  if (mind.mistake > 0) wheel += mind.wobble;
  word |= static_cast<uint32_t>(Clamp(100 + wheel * 100, 0.0f, 200.0f) + 0.5f);

  // Items, skill and nitro in their own time.
  if (kart.item >= 0 && kart.rolling <= 0 && !kart.finished) {
    bool speedMode = desc.mode == Mode::Speed;
    bool allowed = speedMode ? ai.isUseN2O != 0 : ai.isUseTool != 0;
    float& pause = speedMode ? mind.nitro : mind.item;
    if (allowed && pause <= 0 && Abs(bend) < 0.02f) {
      word |= control::kItem;
      pause = (speedMode ? ai.useN2OCD : ai.useToolCD) * state.chance.Between(0.6f, 1.5f);
      if (kart.count > 1) pause = state.chance.Between(desc.global.ai_use_tripletool_min_time, desc.global.ai_use_tripletool_max_time);
    }
  }
  if (ai.isUseSkill && racer.skill >= 0 && mind.skill <= 0 && kart.charges > 0) {
    word |= control::kSkill;
    mind.skill = Max(ai.useSkillCD, 1) * state.chance.Between(0.8f, 1.4f);
  }
  if (kart.secondStage > 0 && desc.mode == Mode::Speed && kart.secondStage < desc.global.sec_nitro_total_time * 0.5f) word |= control::kSpecial;

  // Nobody stands still for long.
  kart.stuck = kart.speed < 2.5f && kart.respawn <= 0 && kart.Under(Spell::Stop) <= 0 && kart.Under(Spell::Spin) <= 0 && kart.stall <= 0 ? kart.stuck + dt : 0;
  if (kart.stuck > 1.8f || kart.wrongWay > 2.5f) word |= control::kRespawn;
  return word;
}

}  // namespace sim
