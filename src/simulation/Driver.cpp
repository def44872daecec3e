// Computer drivers. They turn the same wheel and press the same buttons as a player.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

bool World::IsDriven(int kart) const {
  auto i = static_cast<size_t>(kart);
  return desc.racers[i].ai || managed_[i] || IsDone(kart);
}

namespace {

const AiRow& RowOf(const WorldDesc& desc, int kart) {
  static const AiRow none;
  int id = std::max(desc.racers[static_cast<size_t>(kart)].aiId, 0);
  return id < static_cast<int>(desc.ais.size()) ? desc.ais[static_cast<size_t>(id)] : none;
}

// What the driver is told to do at this place of the lap.
const AiActionRow& ActionAt(const WorldDesc& desc, const AiRow& row, float along, bool lastLap) {
  static const AiActionRow none;
  const auto& list = lastLap && !row.final.empty() ? row.final : row.normal;
  int id = -1;
  for (auto& [from, action] : list)
    if (along >= from) id = action;
  return id >= 0 && id < static_cast<int>(desc.aiActions.size()) ? desc.aiActions[static_cast<size_t>(id)] : none;
}

// What one driver sees and decides in one step.
class Thought {
 public:
  Thought(World& world, int index)
      : world_(world),
        index_(index),
        kart_(world.state.karts[index]),
        mind_(world.state.drivers[index]),
        row_(world.Row(index)),
        ai_(RowOf(world.desc, index)),
        racer_(world.desc.racers[static_cast<size_t>(index)]),
        action_(ActionAt(world.desc, ai_, kart_.along, kart_.lap + 1 >= world.desc.laps)) {}

  uint32_t Decide(float dt);
  uint32_t Steer(float dt);

 private:
  uint32_t RevUp() const;
  void FollowLeash(float dt);
  void MakeMistakes();
  int ForkAhead() const;
  V3 Aim(float look) const;
  V3 PastObstacles(V3 aim) const;
  float StrongestBend() const;
  float TurnAhead() const;
  bool StartsDrift(float wanted, float can, float bend) const;
  float RoomInside(float bend) const;
  uint32_t UseItem(float bend);
  uint32_t UseSkills();
  bool IsLost(float dt);

  World& world_;
  int index_;
  Kart& kart_;
  Driver& mind_;
  const KartRow& row_;
  const AiRow& ai_;
  const Racer& racer_;
  const AiActionRow& action_;
};

constexpr float kSlipControl = 4;  // a second
constexpr float kDriftRoom = 3;    // metres
constexpr float kLeastTurn = 30;   // degrees of road that are worth a drift
constexpr float kSettled = 0.25f;  // slip, after which the next drift may begin

// The widest and the narrowest bend that a drift can follow, as radians a second.
float WidestDrift(const KartRow& row) { return (row.drift_angle - row.drift_outer_angle) * kDegToRad; }
float NarrowestDrift(const KartRow& row) { return (row.drift_angle + row.drift_inner_angle) * kDegToRad; }

// Revs up to the middle of the grade that was drawn for this start, and holds it there.
uint32_t Thought::RevUp() const {
  const GlobalRules& g = world_.desc.global;
  const float goals[] = {0, (g.begin_param_1 + g.begin_param_2) / 2, (g.begin_param_2 + g.begin_param_3) / 2,
                         (g.begin_param_3 + g.begin_param_4) / 2};
  bool revs = kart_.gauge < goals[mind_.begin];
  return revs ? kSteerStraight | CTL_BEGIN : kSteerStraight;
}

// A leash of one's own: who is far behind the best human drives a little better, who is far ahead takes it easy.
void Thought::FollowLeash(float dt) {
  float human = -1e9f, goal = 1;
  for (int i = 0; i < world_.Count(); ++i)
    if (!world_.desc.racers[static_cast<size_t>(i)].ai && i != index_)
      human = Max(human, world_.state.karts[i].distance);
  if (human > -1e8f && !world_.IsDone(index_)) {
    float behind = human - kart_.distance;
    auto pull = [](float distance, float leash) { return Clamp((distance - leash) / Max(leash, 10), 0.0f, 1.0f); };
    auto factor = [](float value) { return value > 0 ? value : 1; };
    if (ai_.isSpeedUp) goal += ai_.speedUpValue * factor(action_.speedUpFactor) * pull(behind, ai_.speedUpDistance);
    if (ai_.isSpeedDown)
      goal -= ai_.speedDownValue * factor(action_.speedDownFactor) * pull(-behind, ai_.speedDownDistance);
  }
  if (world_.IsDone(index_)) goal = 0.8f;
  mind_.boost = Approach(mind_.boost, Clamp(goal, 0.6f, 1.4f), 0.05f * dt);
}

void Thought::MakeMistakes() {
  if (!action_.mistakeFlag || mind_.untilMistake > 0) return;
  mind_.untilMistake = Max(action_.mistakePeriod, 1) * world_.state.chance.Between(0.7f, 1.3f);
  mind_.mistake = action_.mistakeTime;
  mind_.wobble = world_.state.chance.Below(2) ? 0.55f : -0.55f;
}

// The side road that this driver turns into now; 0 when there is none. A flag of 1 takes each one, 2 only in every
// other lap. Through sand it pays only with a nitro.
int Thought::ForkAhead() const {
  int flag = std::max(ai_.forkFlag, action_.forkFlag);
  if (flag <= 0 || kart_.place.road != 0 || (flag > 1 && (kart_.lap + index_) % 2)) return 0;
  for (size_t road = 1; road < world_.track.roads.size(); ++road) {
    const Road& side = world_.track.roads[road];
    float since = kart_.along - side.from;
    if (since < -30 || since > 60) continue;
    bool slow = world_.desc.surfaces[side.sections[side.sections.size() / 2].surface].slow_speed > 0;
    return slow && !kart_.Running() ? 0 : static_cast<int>(road);
  }
  return 0;
}

V3 Thought::Aim(float look) const {
  const Track& track = world_.track;
  if (int road = ForkAhead())
    return track.PointAt(road, Max(kart_.along + look - track.roads[static_cast<size_t>(road)].from, 2), 0);
  int line =
      racer_.paths.empty() ? 1 : racer_.paths[static_cast<size_t>(std::max<int>(kart_.lap, 0)) % racer_.paths.size()];
  if (action_.driftPath > 0) line = action_.driftPath;
  return track.LinePoint(kart_.place, look, Clamp(line, 0, kLines - 1));
}

V3 Thought::PastObstacles(V3 aim) const {
  V3 side = kart_.Side();
  auto avoid = [&](V3 pos, float reach, float width) {
    V3 away = pos - kart_.pos;
    float ahead = Dot(away, kart_.motion), beside = Dot(away, side);
    if (ahead > 0.5f && ahead < reach && Abs(beside) < width && Abs(away.y) < 3)
      aim += side * ((beside > 0 ? -1.0f : 1.0f) * (width + 0.6f));
  };
  for (int i = 0; i < world_.Count(); ++i)
    if (const Kart& other = world_.state.karts[i]; i != index_ && other.speed < kart_.speed + 1)
      avoid(other.pos, 9, 1.7f);
  for (const Thing& thing : world_.state.things)
    if (thing.alive && thing.speed == 0 && thing.target < 0 && thing.data == 0 && thing.owner != index_)
      avoid(thing.pos, 16, 1.4f);
  for (size_t i = 0; i < world_.track.movers.size(); ++i) {
    const Mover& mover = world_.track.movers[i];
    V3 pos = world_.MoverPose(mover, i).pos, away = pos - kart_.pos;
    // Where it will be when the kart gets there.
    if (float ahead = Dot(away, kart_.motion); !mover.turns && ahead > 0 && ahead < 30) {
      bool returning = world_.state.movers[i] > static_cast<float>(mover.path.size() - 1);
      V3 way = Normal(mover.path.back().pos - mover.path.front().pos) * (returning ? -1.0f : 1.0f);
      pos += way * (mover.speed * ahead / Max(kart_.speed, 5));
    }
    avoid(pos, 26, mover.box.x + 1.4f);
  }
  return aim;
}

// The bend that counts is the one that the kart will be in shortly.
float Thought::StrongestBend() const {
  float bend = 0, speed = Max(kart_.speed, 1);
  for (float further = speed * 0.25f; further < speed * 0.9f; further += kSpacing * 2)
    if (float b = world_.track.BendAhead(kart_.place, further); Abs(b) > Abs(bend)) bend = b;
  return bend;
}

// Degrees that the road goes on turning to the side to which it turns now.
float Thought::TurnAhead() const {
  constexpr float kStraight = 1 / 110.0f, kFarthest = 160;
  float first = world_.track.BendAhead(kart_.place, kart_.speed * 0.35f), turned = 0;
  for (float further = kart_.speed * 0.35f; further < kFarthest; further += kSpacing * 2) {
    float bend = world_.track.BendAhead(kart_.place, further);
    if (bend * first <= 0 || Abs(bend) < kStraight) break;
    turned += Abs(bend) * kSpacing * 2;
  }
  return turned * kRadToDeg;
}

// Where the wheel is not enough, everybody drifts; who is after boosts also does it in long bends.
bool Thought::StartsDrift(float wanted, float can, float bend) const {
  if (!ai_.isDrift || action_.driftFlag < 0 || !kart_.grounded || wanted * bend <= 0 ||
      kart_.speed < row_.min_drift_speed * kKmh * 1.05f)
    return false;
  float ahead = TurnAhead();
  if (ahead < kLeastTurn) return false;
  if (kart_.speed * Abs(bend) > can * 0.72f && Abs(wanted) > can * 0.45f) return true;
  return action_.driftFlag > 0 && Abs(wanted) > WidestDrift(row_) * 1.5f && RoomInside(bend) > kDriftRoom &&
         ahead > row_.first_drift_boost_angle * world_.desc.nitroAngle;
}

// Metres of road towards the inside of a bend: the begin of a drift takes some.
float Thought::RoomInside(float bend) const {
  Track::Ground ground = world_.track.GroundAt(kart_.place);
  return bend > 0 ? ground.edgeRight - kart_.place.offset : ground.edgeLeft + kart_.place.offset;
}

uint32_t Thought::Steer(float dt) {
  float speed = Max(kart_.speed, 1);
  V3 to = Flat(PastObstacles(Aim(5 + speed * 0.42f)) - kart_.pos, kart_.up);
  float off = AngleAround(kart_.motion, to, kart_.up);
  float wanted = 2 * speed * Sin(Clamp(off, -1.5f, 1.5f)) / Max(Length(to), 2);  // radians a second that lead there
  float can = Max(world_.TurnRate(index_, speed), 0.05f), bend = StrongestBend();
  // The way follows the nose by the angle between them: hold the angle that leads where the road goes.
  float slip = AngleAround(kart_.motion, kart_.heading, kart_.up);
  float nose = wanted + kSlipControl * (wanted / (row_.traction * kart_.grip) - slip), wheel = nose / can;

  uint32_t word = 0;
  if (kart_.drift != 0) {
    auto into = static_cast<float>(kart_.drift);
    float rate = wanted * into, over = nose * into - row_.drift_angle * kDegToRad;
    wheel = into * Clamp(over / Max((over > 0 ? row_.drift_inner_angle : row_.drift_outer_angle) * kDegToRad, 0.05f),
                         -1.0f, 1.0f);
    // Out of it when the road asks for less than the widest drift, or when there is nothing more to earn.
    float widest = WidestDrift(row_);
    bool isTooWide = speed * Abs(bend) < widest * 0.8f || (rate < widest * 0.85f && RoomInside(bend) < 0.7f);
    mind_.drifting = isTooWide || bend * into < 0 ? mind_.drifting + dt : 0;
    if (mind_.drifting < 0.12f && !kart_.red) word |= CTL_JUMP | (kart_.drift < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
  } else if (Abs(slip) < kSettled && StartsDrift(wanted, can, bend)) {
    word |= CTL_JUMP | (bend < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
    mind_.drifting = 0;
  }
  float most = ai_.isDrift && action_.driftFlag >= 0 ? NarrowestDrift(row_) : can;
  if (speed * Abs(bend) > most * 1.12f || (Abs(off) > 1.1f && speed > 8)) word |= CTL_BRAKE;
  if (!kart_.grounded && ai_.isJumpSprint) word |= CTL_JUMP;
  if (mind_.mistake > 0) wheel += mind_.wobble;
  return word | static_cast<uint32_t>(Clamp(100 + wheel * 100, 0.0f, 200.0f) + 0.5f) | UseItem(bend);
}

uint32_t Thought::UseItem(float bend) {
  constexpr float kNearlyStraight = 0.02f;
  if (kart_.item < 0 || kart_.rolling > 0 || world_.IsDone(index_) || Abs(bend) >= kNearlyStraight) return 0;
  bool speedMode = world_.desc.mode == IGM_Speed;
  float& pause = speedMode ? mind_.nitro : mind_.item;
  if (!(speedMode ? ai_.isUseN2O && action_.nitroUse >= 0 : ai_.isUseTool != 0) || pause > 0) return 0;
  Pcg& chance = world_.state.chance;
  const GlobalRules& rules = world_.desc.global;
  pause = kart_.count > 1
              ? chance.Between(rules.ai_use_tripletool_min_time, rules.ai_use_tripletool_max_time)
              : (speedMode ? ai_.useN2OCD + action_.nitroDelay : ai_.useToolCD) * chance.Between(0.6f, 1.5f);
  return CTL_FORWARD_USE_ITEM;
}

uint32_t Thought::UseSkills() {
  uint32_t word = 0;
  if (ai_.isUseSkill && racer_.skill >= 0 && mind_.skill <= 0 && kart_.charges > 0) {
    word |= CTL_ROLE_SKILL;
    mind_.skill = Max(ai_.useSkillCD, 1) * world_.state.chance.Between(0.8f, 1.4f);
  }
  if (world_.desc.mode == IGM_Speed && kart_.secondStage > 0 &&
      kart_.secondStage < world_.desc.global.sec_nitro_total_time * 0.5f)
    word |= CTL_SPECIAL_SKILL;
  return word;
}

// Nobody stands still for long.
bool Thought::IsLost(float dt) {
  bool held = kart_.respawn > 0 || kart_.Under(Spell::Stop) > 0 || kart_.Under(Spell::Spin) > 0 || kart_.stall > 0;
  kart_.stuck = kart_.speed < 2.5f && !held ? kart_.stuck + dt : 0;
  return kart_.stuck > 1.8f || kart_.wrongWay > 2.5f;
}

uint32_t Thought::Decide(float dt) {
  for (float* timer : {&mind_.item, &mind_.skill, &mind_.nitro, &mind_.mistake, &mind_.untilMistake})
    *timer = Max(*timer - dt, 0);
  if (!world_.state.started) return RevUp();
  FollowLeash(dt);
  MakeMistakes();
  mind_.tank = action_.nitroAccumFactor > 0 ? action_.nitroAccumFactor : 1;
  uint32_t word = Steer(dt) | UseSkills();
  return IsLost(dt) ? word | CTL_RESPAWN : word;
}

}  // namespace

uint32_t World::FollowRoad(int index, float dt) { return Thought(*this, index).Steer(dt) & (kSteerMask | CTL_BRAKE); }

uint32_t World::Think(int index, float dt) { return Thought(*this, index).Decide(dt); }

}  // namespace sim
