// Computer drivers. They turn the same wheel and press the same buttons as a player.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

bool World::IsDriven(int kart) const {
  auto i = static_cast<size_t>(kart);
  return desc.racers[i].ai || managed_[i] || IsDone(kart);
}

namespace {

// ---- how the computer drives ----
//
// Each driver has his rows in the tables; these numbers are the same for all.

// The leash. The row of a driver says how much faster or slower it makes him at most, and from which distance on it
// pulls.
constexpr float kLeashStretches = 30;  // metres from there until it pulls fully
constexpr float kGoodForm = 45;        // metres that a driver comes farther in good form, and less far in bad form
constexpr float kOwnPace = 0.06f;      // of the top speed: what his form is worth while the leash pulls fully
constexpr float kSlowestLeash = 0.6f, kFastestLeash = 1.4f;  // times the top speed
constexpr float kLeashPulls = 0.05f;                         // a second; more is seen as a sudden boost
constexpr float kCoolingDown = 0.8f;                         // after the finish

// Mistakes.
constexpr float kWrongWheel = 0.55f;               // of a full turn, for as long as the mistake lasts
constexpr float kEarliest = 0.7f, kLatest = 1.3f;  // times the period of the table, until the next one

// Looking ahead. Drivers aim at their line so many metres and so many seconds of driving ahead: with more they cut
// corners, with less they weave.
constexpr float kLookAhead = 5, kLookSeconds = 0.42f;
constexpr float kForkBefore = 30, kForkBehind = 60;  // metres around the begin of a side road, to turn into it
constexpr float kBoostedSand = 85;  // metres of a side road, through which a boost must last to pay in sand
constexpr float kBendFrom = 0.25f, kBendTo = 0.9f;  // seconds ahead, in which the strongest bend counts

// Keeping clear of things: how far ahead they are seen, and how far beside the way they are avoided. In metres.
struct Berth {
  float ahead, beside;
};
constexpr Berth kKartBerth{9, 1.7f}, kTrapBerth{16, 1.4f};
constexpr Berth kMoverBerth{40, 2.6f};  // beyond its own size
constexpr float kSpareBerth = 0.6f;     // metres farther than needed
constexpr float kBesideMe = 0.5f;       // metres ahead, from which on it is too late
constexpr float kOtherLevel = 3;        // metres above or below: on a bridge
constexpr float kForeseeSpeed = 5;      // m/s, at least, to work out when the kart gets there
constexpr float kOffTheEdge = 1;        // metres that a driver keeps to the road's edge while he makes room
constexpr float kStepsAside = 8;        // m/s; with more the wheels twitch while another kart comes and goes
constexpr float kBesideRoad = 2;        // metres from the road's edge to who is out of the race

// Drifting.
constexpr float kDriftRoom = 3;       // metres of road inside of the bend, to drift for the boost alone
constexpr float kLeastTurn = 30;      // degrees of road that are worth a drift
constexpr float kSettled = 0.25f;     // radians of slip, after which the next drift may begin
constexpr float kSpareSpeed = 1.05f;  // times the speed that a drift needs
// A drift begins in a bend that takes so much of what the wheel can do, once the line asks for so much of it. With less
// drivers drift more often, and lose their line.
constexpr float kTightBend = 0.72f, kTurnedIn = 0.45f;
constexpr float kLongBend = 1.5f;                      // times the widest drift, to drift for the boost alone
constexpr float kTooWide = 0.8f;                       // of the widest drift: the road bends less, and the drift ends
constexpr float kTurnsOut = 0.85f, kInnerEdge = 0.7f;  // the same for the line, with so few metres left inside
constexpr float kSecondThought = 0.12f;                // seconds until a drift that is too wide ends

// The wheel and the brake.
constexpr float kSlipControl = 4;                  // a second; more holds the nose harder, and begins to swing
constexpr float kTooTight = 1.12f;                 // times what the kart can turn: brake
constexpr float kWayOff = 1.1f, kWayOffSpeed = 8;  // radians from the line, and m/s: brake as well

// Buttons. Pauses are spread, or all drivers would press at once.
constexpr float kNearlyStraight = 0.02f;                  // bend of the road in which an item is used, radians a metre
constexpr float kSoonestItem = 0.6f, kLatestItem = 1.5f;  // times the pause of the table
constexpr float kSoonestSkill = 0.8f, kLatestSkill = 1.4f;
constexpr float kSecondPress = 0.5f;  // of the time for a nitro's second stage

// Being stuck.
constexpr float kStuckSpeed = 2.5f;                             // m/s
constexpr float kStuckSeconds = 1.8f, kWrongWaySeconds = 2.5f;  // until a driver has himself put back on the road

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
  int Line() const;
  V3 Aim(float look) const;
  V3 Roadside(float look) const;
  float PastMover(size_t mover) const;
  V3 PastObstacles(V3 aim, float dt);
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

// All computer drivers keep the best human company who still races: the farther behind him, the faster a kart becomes,
// and the farther ahead, the slower. So a field stays together, and who drives better still comes farther ahead in it.
// Far from him each goes at his own pace, or they would arrive as one pack.
void Thought::FollowLeash(float dt) {
  float human = -1e9f, goal = mind_.boost;  // once the last human is home, everybody goes on as he was
  for (int i = 0; i < world_.Count(); ++i) {
    const Kart& kart = world_.state.karts[i];
    if (i != index_ && !world_.desc.racers[static_cast<size_t>(i)].ai && !world_.IsDone(i) && !kart.gone)
      human = Max(human, kart.distance);
  }
  if (world_.IsDone(index_)) {
    goal = kCoolingDown;
  } else if (human > -1e8f) {
    float ahead = kart_.distance - human - mind_.form * kGoodForm;
    auto pull = [](float distance) { return Clamp(distance / kLeashStretches, 0.0f, 1.0f); };
    auto factor = [](float value) { return value > 0 ? value : 1; };
    const float hurries = ai_.isSpeedUp ? pull(-ahead - ai_.speedUpDistance) : 0;
    const float waits = ai_.isSpeedDown ? pull(ahead - ai_.speedDownDistance) : 0;
    goal = 1 + ai_.speedUpValue * factor(action_.speedUpFactor) * hurries -
           ai_.speedDownValue * factor(action_.speedDownFactor) * waits + mind_.form * kOwnPace * Max(hurries, waits);
  }
  mind_.boost = Approach(mind_.boost, Clamp(goal, kSlowestLeash, kFastestLeash), kLeashPulls * dt);
}

void Thought::MakeMistakes() {
  if (!action_.mistakeFlag || mind_.untilMistake > 0) return;
  mind_.untilMistake = Max(action_.mistakePeriod, 1) * world_.state.chance.Between(kEarliest, kLatest);
  mind_.mistake = action_.mistakeTime;
  mind_.wobble = world_.state.chance.Below(2) ? kWrongWheel : -kWrongWheel;
}

// The side road that this driver turns into now; 0 when there is none. A flag of 1 takes each one, 2 only in every
// other lap. Through sand it pays only with a boost that lasts, and over ice nobody dares to.
int Thought::ForkAhead() const {
  int flag = std::max(ai_.forkFlag, action_.forkFlag);
  if (flag <= 0 || kart_.place.road != 0 || (flag > 1 && (kart_.lap + index_) % 2)) return 0;
  for (size_t road = 1; road < world_.track.roads.size(); ++road) {
    const Road& side = world_.track.roads[road];
    float since = kart_.along - side.from;
    if (since < -kForkBefore || since > kForkBehind) continue;
    const SurfaceRow& ground = world_.desc.surfaces[side.sections[side.sections.size() / 2].surface];
    bool isSlow = ground.slow_speed > 0, isSlippery = ground.spc_max_traction_ctrl > 0;
    const auto* boost = kart_.Running();
    bool isBoosted = boost && since + boost->left * boost->speed > kBoostedSand;
    return isSlippery || (isSlow && !isBoosted) ? 0 : static_cast<int>(road);
  }
  return 0;
}

// The racing line of this lap.
int Thought::Line() const {
  int line =
      racer_.paths.empty() ? 1 : racer_.paths[static_cast<size_t>(std::max<int>(kart_.lap, 0)) % racer_.paths.size()];
  if (action_.driftPath > 0) line = action_.driftPath;
  return Clamp(line, 0, kLines - 1);
}

V3 Thought::Aim(float look) const {
  const Track& track = world_.track;
  if (int road = ForkAhead())
    return track.PointAt(road, Max(kart_.along + look - track.roads[static_cast<size_t>(road)].from, 2), 0);
  return track.LinePoint(kart_.place, look, Line());
}

// Where who is out of the race rolls to: beside the nearer edge, since the others drive through him.
V3 Thought::Roadside(float look) const {
  const Place& place = kart_.place;
  const Track::Ground here = world_.track.GroundAt(place);
  const float offset = place.offset > 0 ? here.edgeRight + kBesideRoad : -here.edgeLeft - kBesideRoad;
  return world_.track.PointAt(place.road, (static_cast<float>(place.section) + place.part) * kSpacing + look, offset);
}

// How far to go beside the line, to pass a mover where it will be when the kart gets there.
float Thought::PastMover(size_t index) const {
  const Track& track = world_.track;
  const Mover& mover = track.movers[index];
  const V3 away = world_.MoverAt(mover, index) - kart_.pos;
  const float ahead = Dot(away, kart_.motion);
  if (ahead < kBesideMe || Dot(away, away) > kMoverBerth.ahead * kMoverBerth.ahead) return 0;
  Place place = kart_.place;
  track.Follow(place, world_.MoverAt(mover, index, ahead / Max(kart_.speed, kForeseeSpeed)));
  if (place.road != kart_.place.road || Abs(place.height) > kOtherLevel) return 0;
  const Section& there = track.roads[static_cast<size_t>(place.road)].sections[static_cast<size_t>(place.section)];
  const float line = there.line[Line()], berth = mover.box.x + kMoverBerth.beside;
  if (Abs(place.offset - line) > berth) return 0;
  const float left = place.offset - berth, right = place.offset + berth;
  const bool isLeft = right > there.edgeRight || (line < place.offset && left > -there.edgeLeft);
  return (isLeft ? left : right) - line;
}

V3 Thought::PastObstacles(V3 aim, float dt) {
  V3 side = kart_.Side(), up = world_.UpAt(kart_);
  float aside = 0;
  auto avoid = [&](V3 pos, Berth berth) {
    V3 away = pos - kart_.pos;
    float ahead = Dot(away, kart_.motion), beside = Dot(away, side);
    if (ahead > kBesideMe && ahead < berth.ahead && Abs(beside) < berth.beside && Abs(Dot(away, up)) < kOtherLevel)
      aside += (beside > 0 ? -1.0f : 1.0f) * (berth.beside + kSpareBerth);
  };
  for (int i = 0; i < world_.Count(); ++i)
    if (const Kart& other = world_.state.karts[i]; i != index_ && other.speed < kart_.speed + 1)
      avoid(other.pos, kKartBerth);
  for (const Thing& thing : world_.state.things)
    if (thing.alive && thing.speed == 0 && thing.target < 0 && thing.data == 0 && thing.owner != index_)
      avoid(thing.pos, kTrapBerth);
  for (size_t i = 0; i < world_.track.movers.size(); ++i) aside += PastMover(i);
  // There is room on the road alone, and beside it may be a wall.
  const Place& place = kart_.place;
  const Section& here =
      world_.track.roads[static_cast<size_t>(place.road)].sections[static_cast<size_t>(place.section)];
  const float line = here.line[Line()];
  aside = Clamp(aside, kOffTheEdge - here.edgeLeft - line, here.edgeRight - kOffTheEdge - line);
  mind_.aside = Approach(mind_.aside, aside, kStepsAside * dt);
  return aim + side * mind_.aside;
}

// The bend that counts is the one that the kart will be in shortly.
float Thought::StrongestBend() const {
  float bend = 0, speed = Max(kart_.speed, 1);
  for (float further = speed * kBendFrom; further < speed * kBendTo; further += kSpacing * 2)
    if (float b = world_.track.BendAhead(kart_.place, further); Abs(b) > Abs(bend)) bend = b;
  return bend;
}

// Degrees that the road goes on turning to the side to which it turns now.
float Thought::TurnAhead() const {
  constexpr float kSoon = 0.35f;           // seconds ahead, where the bend begins
  constexpr float kStraight = 1 / 110.0f;  // a wider bend than one of 110 m ends it
  constexpr float kFarthest = 160;         // metres
  float first = world_.track.BendAhead(kart_.place, kart_.speed * kSoon), turned = 0;
  for (float further = kart_.speed * kSoon; further < kFarthest; further += kSpacing * 2) {
    float bend = world_.track.BendAhead(kart_.place, further);
    if (bend * first <= 0 || Abs(bend) < kStraight) break;
    turned += Abs(bend) * kSpacing * 2;
  }
  return turned * kRadToDeg;
}

// All drivers drift where the wheel is not enough. Those who are after boosts also drift in long bends.
bool Thought::StartsDrift(float wanted, float can, float bend) const {
  if (!ai_.isDrift || action_.driftFlag < 0 || !kart_.grounded || wanted * bend <= 0 ||
      kart_.speed < row_.min_drift_speed * kKmh * kSpareSpeed)
    return false;
  float ahead = TurnAhead();
  if (ahead < kLeastTurn) return false;
  if (kart_.speed * Abs(bend) > can * kTightBend && Abs(wanted) > can * kTurnedIn) return true;
  return action_.driftFlag > 0 && Abs(wanted) > WidestDrift(row_) * kLongBend && RoomInside(bend) > kDriftRoom &&
         ahead > row_.first_drift_boost_angle * world_.desc.nitroAngle;
}

// Metres of road on the inside of a bend. A drift needs some, since it begins with a swing inwards.
float Thought::RoomInside(float bend) const {
  Track::Ground ground = world_.track.GroundAt(kart_.place);
  return bend > 0 ? ground.edgeRight - kart_.place.offset : ground.edgeLeft + kart_.place.offset;
}

uint32_t Thought::Steer(float dt) {
  float speed = Max(kart_.speed, 1);
  float look = kLookAhead + speed * kLookSeconds;
  V3 to = Flat((kart_.gone ? Roadside(look) : PastObstacles(Aim(look), dt)) - kart_.pos, kart_.up);
  float off = AngleAround(kart_.motion, to, kart_.up);
  float wanted = 2 * speed * Sin(Clamp(off, -1.5f, 1.5f)) / Max(Length(to), 2);  // radians a second that lead there
  float can = Max(world_.TurnRate(index_, speed), 0.05f), bend = StrongestBend();
  // The way of travel turns by the angle between it and the nose: the driver holds the angle that leads along the road.
  float slip = AngleAround(kart_.motion, kart_.heading, kart_.up);
  float nose = wanted + kSlipControl * (wanted / (row_.traction * kart_.grip) - slip), wheel = nose / can;

  uint32_t word = 0;
  if (kart_.drift != 0) {
    auto into = static_cast<float>(kart_.drift);
    float rate = wanted * into, over = nose * into - row_.drift_angle * kDegToRad;
    wheel = into * Clamp(over / Max((over > 0 ? row_.drift_inner_angle : row_.drift_outer_angle) * kDegToRad, 0.05f),
                         -1.0f, 1.0f);
    // A drift ends when the road bends less than the widest drift, or when the best boost is earned.
    float widest = WidestDrift(row_);
    bool isTooWide =
        speed * Abs(bend) < widest * kTooWide || (rate < widest * kTurnsOut && RoomInside(bend) < kInnerEdge);
    mind_.drifting = isTooWide || bend * into < 0 ? mind_.drifting + dt : 0;
    if (mind_.drifting < kSecondThought && !kart_.red)
      word |= CTL_JUMP | (kart_.drift < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
  } else if (Abs(slip) < kSettled && StartsDrift(wanted, can, bend)) {
    word |= CTL_JUMP | (bend < 0 ? CTL_DRIFT_LEFT : CTL_DRIFT_RIGHT);
    mind_.drifting = 0;
  }
  float most = ai_.isDrift && action_.driftFlag >= 0 ? NarrowestDrift(row_) : can;
  if (speed * Abs(bend) > most * kTooTight || (Abs(off) > kWayOff && speed > kWayOffSpeed)) word |= CTL_BRAKE;
  if (!kart_.grounded && ai_.isJumpSprint) word |= CTL_JUMP;
  if (mind_.mistake > 0) wheel += mind_.wobble;
  return word | static_cast<uint32_t>(Clamp(100 + wheel * 100, 0.0f, 200.0f) + 0.5f) | UseItem(bend);
}

uint32_t Thought::UseItem(float bend) {
  if (kart_.item < 0 || kart_.rolling > 0 || world_.IsDone(index_) || Abs(bend) >= kNearlyStraight) return 0;
  bool speedMode = world_.desc.mode == IGM_Speed;
  float& pause = speedMode ? mind_.nitro : mind_.item;
  if (!(speedMode ? ai_.isUseN2O && action_.nitroUse >= 0 : ai_.isUseTool != 0) || pause > 0) return 0;
  Pcg& chance = world_.state.chance;
  const GlobalRules& rules = world_.desc.global;
  pause = kart_.count > 1 ? chance.Between(rules.ai_use_tripletool_min_time, rules.ai_use_tripletool_max_time)
                          : (speedMode ? ai_.useN2OCD + action_.nitroDelay : ai_.useToolCD) *
                                chance.Between(kSoonestItem, kLatestItem);
  return CTL_FORWARD_USE_ITEM;
}

uint32_t Thought::UseSkills() {
  uint32_t word = 0;
  if (ai_.isUseSkill && racer_.skill >= 0 && mind_.skill <= 0 && kart_.charges > 0) {
    word |= CTL_ROLE_SKILL;
    mind_.skill = Max(ai_.useSkillCD, 1) * world_.state.chance.Between(kSoonestSkill, kLatestSkill);
  }
  if (world_.desc.mode == IGM_Speed && kart_.secondStage > 0 &&
      kart_.secondStage < world_.desc.global.sec_nitro_total_time * kSecondPress)
    word |= CTL_SPECIAL_SKILL;
  return word;
}

// Whether the kart has been stuck, or going the wrong way, for so long that the driver has it put back on the road.
bool Thought::IsLost(float dt) {
  bool held = kart_.gone || kart_.respawn > 0 || kart_.stall > 0 || kart_.Under(Spell::Stop) > 0 ||
              kart_.Under(Spell::Spin) > 0;
  kart_.stuck = kart_.speed < kStuckSpeed && !held ? kart_.stuck + dt : 0;
  return kart_.stuck > kStuckSeconds || kart_.wrongWay > kWrongWaySeconds;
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
