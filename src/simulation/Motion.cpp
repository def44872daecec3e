// How a kart drives: the heart of the game.
//
// The nose turns at a rate that the wheel asks for, and the way of travel follows the nose as fast as the tyres grip.
// In a drift they grip less, so that the kart slides round the bend with its nose to the inside.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

namespace {

// ---- what makes the feel ----
//
// Karts differ by their rows in the tables; these numbers are the same for all. A rate "a second" takes away that many
// times the difference in each second: more is quicker.

// The wheel follows the thumb, in full turns a second: quickly up to `kHalfTurned`, then with time to think, and back
// at once. So a tap on a button is a small correction.
constexpr float kWheelBegins = 8, kWheelGoesOn = 3, kWheelReturns = 10;
constexpr float kHalfTurned = 0.5f;
constexpr float kLoadFollows = 3;  // a second; how soon a turned wheel costs speed: quick taps cost less
// The driving aid aims at the middle of the road, so many metres and so many seconds of driving ahead, and turns the
// wheel by so much of a full turn for each radian that the nose is off: less leaves more to the player.
constexpr float kAidAhead = 8, kAidSeconds = 0.5f, kAidPulls = 0.8f;

// Turning.
constexpr float kTurnsFully = 4;     // m/s; below, a kart turns less, and on the spot not at all
constexpr float kTurnsInAir = 0.4f;  // of what the wheel does on the ground
constexpr float kWallTurn = 9;       // a second; how quickly a wall turns the nose along itself
constexpr float kFullLock = 0.98f;   // of a full turn; held beyond it, the wheel breaks the tail loose
constexpr float kSlideGrows = 3;     // a second; from the first slip of the tail to the whole slide

// Drifting.
constexpr float kDriftHolds = 0.75f;  // of the speed that a drift needs to begin; below, it ends without a boost
constexpr float kStartBends = 0.7f;   // how much farther the nose swings in with the wheel, or less far against it
// A drift turns faster the faster the kart is, so that the bend stays the same: within these parts of its turn at top
// speed.
constexpr float kSlowestDrift = 0.7f, kFastestDrift = 1.25f;

// Grip.
constexpr float kGripGoes = 8, kGripReturns = 3;      // full grip a second, when a drift begins and after it has ended
constexpr float kSlipInDrift = 0.75f, kSlip = 0.12f;  // radians between nose and way that cost no speed
constexpr float kSlipCosts = 1.6f;                    // of the speed, a second, for each squared radian beyond
constexpr float kSlipCostsMost = 0.2f;                // of the speed, in one step
constexpr float kStands = 0.5f;                       // m/s; below, the kart goes where its nose points

// Top speed, as parts of it.
// Lost with the wheel fully turned: the first over the tyres' grip, the second at most.
constexpr float kScrub = 0.9f, kMostScrub = 0.3f;
constexpr float kBestOffRoad = 0.9f;    // how far the best off-road kart ignores slow ground
constexpr float kBoostOffRoad = 0.85f;  // what slow ground leaves of a boost
constexpr float kUnderDrone = 0.8f;
constexpr float kLeastFactor = 0.05f;  // that any ground leaves of speed or turn

// Gaining speed, as parts of the kart's acceleration.
constexpr float kWeakestPull = 0.06f;  // just below top speed; more reaches it sooner
constexpr float kReversePull = 0.5f;
constexpr float kLeastBoostPull = 1.2f;
constexpr float kBoostPull = 2;  // times what the kart would have without the boost

// Losing it.
constexpr float kRollsOut = 12;                 // m/s², before the start and after the end
constexpr float kStopped = 40, kSpinning = 22;  // m/s², hit by an item
// After a boost the kart loses so many times its extra speed within the rules' time, and a little more, in m/s²,
// without which it would never quite end.
constexpr float kBoostFades = 2, kBoostEnds = 0.5f;

// In the air.
constexpr float kTakesOff = 3.2f;    // m/s away from the ground; less flies over every crest
constexpr float kRights = 1.5f;      // a second; how quickly a flying kart comes level
constexpr float kRightsHeld = 8;     // the same above an anti-gravity road, which turns below it
constexpr float kPadLeap = 7;        // m/s upwards
constexpr float kPadPause = 0.3f;    // seconds off the pad until it works again
constexpr float kStillRises = 0.5f;  // m/s; nobody lands who is faster than this upwards
constexpr float kMostBelow = 1;  // metres below the road, from which a kart that comes over a gap still gets onto it
constexpr float kComesOver = 2;  // m/s along the road; who is slower has slipped off the edge, and falls on
constexpr float kEdge = 0.05f;   // metres deeper than a step's fall: already below the edge
// Metres below the road, and seconds of flight: put back on it. Land or water lies a little deeper in a gap.
constexpr float kLostBelow = 3.5f, kLostAfter = 6;
// A landing boosts who was so many seconds in the air, with the drift button held for so many of them.
constexpr float kBoostedFlight = 0.45f, kBoostedTrick = 0.05f, kLandingBoost = 0.8f;  // the last: seconds that it lasts

// Back on the road.
constexpr int kGapAhead = 27;          // sections; who stands so near to a gap could not jump it, and goes on behind it
constexpr float kNearMiddle = 2.5f;    // metres from the centre line, at most
constexpr float kLeastRespawn = 0.1f;  // seconds

constexpr float kWheelRadius = 0.3f;     // metres
constexpr float kManyTurns = 360 * 100;  // degrees; wheels start again from 0, so that they keep turning evenly

// What a nitro adds to a combo; CT_Reset: it is none of those that do.
RzComboType ReasonOf(RzNitroType kind) {
  switch (kind) {
    case NT_Normal: return RzComboType::CT_Normal;
    case NT_BlueFire: return RzComboType::CT_DriftBrakeBlueFire;
    case NT_RedFire: return RzComboType::CT_DriftBrakeRedFire;
    case NT_Jump: return RzComboType::CT_Jump;
    case NT_WindBreak: return RzComboType::CT_WindBreak;
    case NT_Skill:
    case NT_SkillSpeedMode: return RzComboType::CT_Skill;
    case NT_SkillSpeedModeSec: return RzComboType::CT_SkillSec;
    case NT_MarlaJump: return RzComboType::CT_MarlaJump;
    case NT_Combo: return RzComboType::CT_ComboDonut;
    default: return RzComboType::CT_Reset;
  }
}

// Tables leave a factor at 0 when nothing changes.
float Damped(float factor) { return Clamp(1 - factor, kLeastFactor, 1.0f); }

}  // namespace

const Kart::Push* Kart::Running() const {
  const struct Push* best = nullptr;
  for (auto& push : pushes)
    if (push.left > 0 && (!best || push.speed > best->speed)) best = &push;
  return best;
}

const SurfaceRow& World::SurfaceAt(const Kart& kart) const { return desc.surfaces[track.SurfaceAt(kart.place)]; }

bool World::IsHeld(const Kart& kart) const {
  const SurfaceRow& below = desc.surfaces[track.SurfaceBelowPads(kart.place)];
  return SurfaceAt(kart).Type() == RzRoadMatType::AntiGravity || below.Type() == RzRoadMatType::AntiGravity;
}

V3 World::UpAt(const Kart& kart) const { return IsHeld(kart) ? track.GroundAt(kart.place).up : kUp; }

void World::Push(int index, RzNitroType kind, float seconds, float kmh) {
  Kart& kart = state.karts[index];
  if (seconds <= 0 || kart.gone || kart.Under(Spell::Nightmare) > 0) return;
  auto* place = &kart.pushes[0];
  for (auto& push : kart.pushes) {
    if (push.left > 0 && push.kind == kind) {
      place = &push;
      break;
    }
    if (push.left < place->left) place = &push;
  }
  *place = {kind, Max(seconds, place->kind == kind ? place->left : 0), kmh * kKmh};
  if (IsDone(index) || state.over || kind == NT_SkillDebuff) return Tell(index, VisStartNitro{kind, seconds});
  Counters& counters = kart.counters;
  ++counters.nitros;
  counters.pads += kind == NT_Normal, counters.slipstreams += kind == NT_WindBreak, counters.reds += kind == NT_RedFire,
      counters.blues += kind == NT_BlueFire;
  counters.driftNitros += IsDriftNitro(kind), counters.jumpNitros += kind == NT_Jump;
  bool pastSlow = SurfaceAt(kart).slow_speed > 0,
       inDrift = kart.drift != 0 && (kind == NT_Skill || kind == NT_SkillSpeedMode);
  bool secondInDrift = kart.drift != 0 && kind == NT_SkillSpeedModeSec;
  counters.nitroPastSlow += pastSlow, counters.skillInDrift += inDrift, counters.secondInDrift += secondInDrift;
  Tell(index, VisStartNitro{kind, seconds});
  // One nitro soon after the other is a combo.
  RzComboType reason = ReasonOf(kind);
  if (reason == RzComboType::CT_Reset) return;
  // A race's goals count these three by their events, so they are told even without a combo.
  if (pastSlow) reason = RzComboType::CT_NitroPassSlow;
  if (inDrift) reason = RzComboType::CT_SkillInDrift;
  if (secondInDrift) reason = RzComboType::CT_SkillSecInDrift;
  float pause = IsDriven(index) ? desc.global.ai_combo_cd_time : desc.global.combo_cd_time;
  kart.combo = static_cast<int16_t>(kart.comboLeft > 0 ? kart.combo + 1 : 1);
  kart.comboLeft = pause + seconds;
  counters.longestCombo = std::max<int32_t>(counters.longestCombo, kart.combo);
  if (kart.combo > 1 || reason >= RzComboType::CT_NitroPassSlow) TellCombo(index, reason);
}

float World::TopSpeed(int index) const {
  const Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  const float leash = IsDriven(index) ? state.drivers[index].boost : 1;
  float top = row.max_speed * kKmh * leash;
  const SurfaceRow& surface = SurfaceAt(kart);
  bool shielded = kart.Under(Spell::IgnoreSlow) > 0 || kart.Under(Spell::Invincible) > 0;
  top *= Damped(surface.spc_max_speed_dumping);
  if (surface.slow_speed > 0 && !shielded && kart.grounded)
    top = Min(top, Lerp(surface.slow_speed * kKmh, top, Clamp(row.suv / 100, 0.0f, kBestOffRoad)));
  if (const auto* push = kart.Running()) {
    float pushed = push->speed * Min(leash, 1);  // who waits for others does so in a boost, too
    top = Max(top, surface.slow_speed > 0 && !shielded ? pushed * kBoostOffRoad : pushed);
  }
  if (kart.Under(Spell::Invincible) > 0) top = Max(top, kart.spells[static_cast<int>(Spell::Invincible)].value * kKmh);
  if (kart.Under(Spell::Slow) > 0) top *= kart.spells[static_cast<int>(Spell::Slow)].value;
  if (kart.Under(Spell::Drone) > 0) top *= kUnderDrone;
  // Tyres that are turned hold the kart back: a wide line is fast, and so is a drift.
  if (kart.drift == 0 && kart.grounded)
    top *= 1 - kart.load * kart.load * Min(kScrub / Max(row.traction, 1), kMostScrub);
  return Clamp(top, 0.1f, kTopSpeed);  // tables and messages may say anything
}

float World::TurnRate(int index, float speed) const {
  const KartRow& row = Row(index);
  const SurfaceRow& surface = SurfaceAt(state.karts[index]);
  float t = Clamp(speed / (row.max_speed * kKmh), 0.0f, 1.0f);
  float slow = row.min_speed_angle * Damped(surface.spc_min_speed_angle_dumping),
        fast = row.max_speed_angle * Damped(surface.spc_max_speed_angle_dumping);
  // Standing, a kart does not turn on the spot.
  return Lerp(slow, fast, t) * kDegToRad * Clamp(Abs(speed) / kTurnsFully, 0.0f, 1.0f);
}

void World::Drive(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  kart.applied = word;
  for (auto& push : kart.pushes) push.left = Max(push.left - dt, 0);
  for (float* timer : {&kart.windPause, &kart.padPause, &kart.crashPause, &kart.stall}) *timer = Max(*timer - dt, 0);
  if (kart.respawn > 0) {
    kart.respawn -= dt;
    kart.speed = 0;
    kart.velocity = {};
    if (kart.respawn <= 0) Tell(index, VisRespawn{VisRespawn::Back});
    return;
  }
  if ((word & CTL_RESPAWN) && kart.grounded) {
    kart.safe = kart.place;  // on a short cut, too; who falls off one begins it again
    return Respawn(index, desc.global.respawn_delay_time);
  }
  Turn(index, word, dt);
  Accelerate(index, word, dt);
  Travel(index, dt);
  MeetPad(index);
  // What the eye sees beyond the pose: the body swings further out, and the wheels turn.
  Swing swing = SwingOf(index);
  kart.visualYaw = Approach(kart.visualYaw, swing.body, swing.speed * dt);
  kart.SpinWheels(dt);
}

void Kart::SpinWheels(float dt) {
  spin += speed / kWheelRadius * kRadToDeg * dt;
  if (Abs(spin) > kManyTurns) spin = 0;
}

World::Swing World::SwingOf(int index) const {
  const Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  if (kart.drift != 0) {
    const float most = row.drift_wheel_vis_max_angle;
    return {static_cast<float>(kart.drift) * row.drift_chassis_vis_angle,
            Clamp(kart.steer * row.drift_wheel_vis_angle, -most, most), row.drift_vis_angle_speed};
  }
  if (kart.slideTime > row.slide_delay)
    return {kart.steer * row.slide_chassis_vis_angle, kart.steer * row.slide_wheel_vis_angle,
            row.slide_vis_angle_speed};
  return {kart.steer * row.turn_chassis_vis_angle, kart.steer * row.turn_wheel_vis_angle, row.turn_vis_angle_speed};
}

static void TurnWheel(Kart& kart, float wheel, float dt) {
  bool returns = kart.steer * wheel < 0 || Abs(wheel) < Abs(kart.steer);
  float rate = returns ? kWheelReturns : Abs(kart.steer) < kHalfTurned ? kWheelBegins : kWheelGoesOn;
  kart.steer = Approach(kart.steer, wheel, rate * dt);
  // The load is the mean of the last moments: many taps on a key cost no more than a steady hand on a stick.
  kart.load += (kart.steer - kart.load) * Min(dt * kLoadFollows, 1);
}

// Where the driver wants the wheel, after confusion and the driving aid.
float World::WheelOf(int index, uint32_t word) const {
  const Kart& kart = state.karts[index];
  float wheel = SteerOf(word);
  if (kart.Under(Spell::Confuse) > 0) wheel = -wheel;
  if (!(word & CTL_USE_DRIVE_FIXER) || !kart.grounded || kart.drift != 0) return wheel;
  // The aid leads gently back to the middle of the road.
  V3 goal = track.LinePoint(kart.place, kAidAhead + kart.speed * kAidSeconds, 0);
  return Clamp(wheel + AngleAround(kart.heading, Flat(goal - kart.pos, kart.up), kart.up) * kAidPulls, -1.0f, 1.0f);
}

void World::Turn(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  const float wheel = WheelOf(index, word);
  TurnWheel(kart, wheel, dt);
  const bool helpless = kart.Under(Spell::Spin) > 0 || kart.Under(Spell::Stop) > 0;
  HopAndDrift(index, word, helpless, dt);
  float rate = kart.drift != 0 ? DriftRate(index, wheel, dt) : SteerRate(index, dt);
  if (helpless) rate = 0;
  if (!kart.grounded) rate *= kTurnsInAir;
  // A wall turns the nose over several steps.
  float turned = kart.wallTurn * Min(dt * kWallTurn, 1);
  kart.wallTurn -= turned;
  kart.heading = Normal(Flat(Rotate(kart.heading, kart.up, rate * dt + turned), kart.up), kart.heading);
  FollowNose(index, dt);
}

// The button makes the kart hop, and with the wheel turned it lands in a drift, which lasts as long as the button is
// held.
void World::HopAndDrift(int index, uint32_t word, bool helpless, float dt) {
  Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  const bool jumps = (word & CTL_JUMP) != 0;
  if (kart.hop >= 0) {
    kart.hop += dt;
    if (kart.hop > row.jump_up_time * 2) kart.hop = -1;
  }
  int side = word & CTL_DRIFT_LEFT ? -1 : word & CTL_DRIFT_RIGHT ? 1 : 0;
  if (helpless || kart.speed < row.min_drift_speed * kKmh * kDriftHolds) {
    if (kart.drift != 0) EndDrift(index, false);
  } else if (kart.drift != 0 && !jumps) {
    EndDrift(index, true);
  } else if (kart.drift == 0 && jumps && kart.grounded && kart.speed >= row.min_drift_speed * kKmh) {
    if (kart.hop < 0 && kart.driftTime == 0) kart.hop = 0;
    kart.driftTime += dt;  // more than 0: this press of the button has had its hop
    if (side != 0) {
      kart.drift = static_cast<int8_t>(side);
      kart.driftAngle = kart.driftTime = 0;
    }
  }
  if (!jumps && kart.drift == 0) kart.driftTime = 0;
}

// How fast the nose turns in a drift, and what the drift has earned by it.
float World::DriftRate(int index, float wheel, float dt) {
  Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  const SurfaceRow& surface = SurfaceAt(kart);
  kart.driftTime += dt;
  auto into = static_cast<float>(kart.drift);
  float inner = row.drift_inner_angle * Damped(surface.spc_drift_inner_angle_dumping),
        outer = row.drift_outer_angle * Damped(surface.spc_drift_outer_angle_dumping);
  float with = kart.steer * into;
  float rate =
      into * (row.drift_angle * Damped(surface.spc_drift_angle_dumping) + (with > 0 ? with * inner : with * outer));
  // The nose swings in while the kart hops, the farther the more the wheel asks for.
  if (kart.driftTime < row.jump_up_time * 2)
    rate += into * (1 + into * wheel * kStartBends) * row.drift_start_angle *
            Damped(surface.spc_drift_start_angle_dumping) / (row.jump_up_time * 2);
  rate *= kDegToRad;
  // A faster kart draws the same bend.
  rate *= Clamp(kart.speed / (row.max_speed * kKmh), kSlowestDrift, kFastestDrift);
  kart.driftAngle += Abs(rate) * kRadToDeg * dt;
  kart.blue = kart.driftAngle >= row.first_drift_boost_angle * desc.nitroAngle;
  kart.red = kart.driftAngle >= row.second_drift_boost_angle * desc.nitroAngle;
  return rate;
}

float World::SteerRate(int index, float dt) {
  Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  float rate = kart.steer * TurnRate(index, kart.speed);
  // Held long enough, the wheel breaks the tail loose.
  bool sliding = Abs(kart.steer) > kFullLock && kart.speed > row.min_slide_speed * kKmh && kart.grounded;
  kart.slideTime = sliding ? kart.slideTime + dt : 0;
  if (kart.slideTime > row.slide_delay)
    rate +=
        kart.steer * row.slide_angle * kDegToRad * Clamp((kart.slideTime - row.slide_delay) * kSlideGrows, 0.0f, 1.0f);
  return kart.speed < 0 ? -rate : rate;
}

// Turns the way of travel towards the nose, as fast as the tyres grip.
void World::FollowNose(int index, float dt) {
  Kart& kart = state.karts[index];
  const SurfaceRow& surface = SurfaceAt(kart);
  float grip = Row(index).traction;
  if (surface.spc_max_traction_ctrl > 0) {
    float t = Clamp((kart.speed / kKmh - surface.spc_min_traction_speed) /
                        Max(surface.spc_max_traction_speed - surface.spc_min_traction_speed, 1),
                    0.0f, 1.0f);
    grip *= Lerp(surface.spc_min_traction_ctrl, surface.spc_max_traction_ctrl, t);
  }
  kart.grip = Approach(kart.grip, kart.drift != 0 ? kDriftGrip : 1, (kart.drift != 0 ? kGripGoes : kGripReturns) * dt);
  grip *= kart.grip;
  if (!kart.grounded) return;
  // Backwards, the speed is negative and the way of travel still follows the nose.
  float slip = AngleAround(kart.motion, kart.heading, kart.up);
  if (Abs(kart.speed) < kStands) {
    kart.motion = kart.heading;
  } else {
    float turn = slip * Min(grip * dt, 1);
    kart.motion = Normal(Flat(Rotate(kart.motion, kart.up, turn), kart.up), kart.motion);
    // Sliding sideways costs speed, the more the farther the nose is off.
    float beyond = Max(Abs(slip) - (kart.drift != 0 ? kSlipInDrift : kSlip), 0);
    kart.speed -= kart.speed * Min(beyond * beyond * kSlipCosts * dt, kSlipCostsMost);
  }
}

void World::EndDrift(int index, bool paid) {
  Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  if (paid && kart.red)
    Push(index, NT_RedFire, row.second_boost_time, row.drift_nitro_speed);
  else if (paid && kart.blue)
    Push(index, NT_BlueFire, row.first_boost_time, row.drift_nitro_speed);
  kart.drift = 0;
  kart.blue = kart.red = false;
  kart.driftAngle = kart.driftTime = 0;
}

void World::Accelerate(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  const KartRow& row = Row(index);
  const GlobalRules& global = desc.global;
  if (!kart.grounded) return;
  if (!state.started || kart.stall > 0 || kart.gone) {
    kart.speed = Approach(kart.speed, 0, kRollsOut * dt);
    return;
  }
  if (kart.Under(Spell::Stop) > 0 || kart.Under(Spell::Spin) > 0) {
    kart.speed = Approach(kart.speed, 0, (kart.Under(Spell::Stop) > 0 ? kStopped : kSpinning) * dt);
    return;
  }
  if (word & CTL_BRAKE) {
    float reverse = global.kart_brack_speed * kKmh;
    kart.speed = Approach(kart.speed, -reverse, (kart.speed > 0 ? global.kart_brack_acc : row.acc * kReversePull) * dt);
    return;
  }
  float top = TopSpeed(index);
  if (kart.speed < top) {
    // The pull is strong at first, and fades towards the top speed without ever ending before it.
    float left = 1 - Max(kart.speed, 0) / top, force = row.acc * Max(left * (2 - left), kWeakestPull);
    const SurfaceRow& surface = SurfaceAt(kart);
    if (surface.slow_max_acc > 0) force = Min(force, Lerp(surface.slow_min_acc, surface.slow_max_acc, left));
    if (kart.Running()) force = Max(force * kBoostPull, row.acc * kLeastBoostPull);
    kart.speed = Min(kart.speed + force * dt, top);
  } else {
    // Extra speed, mostly from a boost, runs out over the time that the rules give it.
    kart.speed = Max(
        kart.speed - (kart.speed - top) / Max(global.nitro_end_time, 0.1f) * dt * kBoostFades - kBoostEnds * dt, top);
  }
}

// ---- along the ground, and off it ----

void World::Travel(int index, float dt) {
  Kart& kart = state.karts[index];
  if (kart.grounded) {
    kart.velocity = kart.motion * kart.speed;
    kart.pos += kart.velocity * dt;
  } else {
    kart.airTime += dt;
    kart.velocity -= UpAt(kart) * (Gravity() * dt);
    kart.pos += kart.velocity * dt;
    if (kart.applied & CTL_JUMP) kart.trick += dt;
  }
  track.Follow(kart.place, kart.pos);
  Track::Ground ground = track.GroundAt(kart.place);
  MeetWall(index, ground);
  ground = track.GroundAt(kart.place);
  const bool gap = ground.flags & Section::Gap ||
                   ((ground.flags & Section::Collapses) && desc.collapseTime >= 0 && state.time > desc.collapseTime);
  kart.grounded ? KeepToRoad(index, ground, gap) : Fly(index, ground, gap, dt);
}

void World::KeepToRoad(int index, const Track::Ground& ground, bool gap) {
  Kart& kart = state.karts[index];
  // Where the ground drops away faster than the kart can follow, it flies. An anti-gravity road holds it.
  float away = Dot(kart.velocity, ground.up);
  if (gap || (away > kTakesOff && !IsHeld(kart))) {
    kart.grounded = false;
    kart.airTime = kart.trick = kart.flight = 0;
    return;
  }
  kart.pos = ground.point;
  kart.place.height = 0;
  kart.up = ground.up;
  kart.heading = Normal(Flat(kart.heading, kart.up), ground.forward);
  kart.motion = Normal(Flat(kart.motion, kart.up), kart.heading);
  if (!(ground.flags & Section::NoRespawn) && kart.place.road == 0) kart.safe = kart.place;
}

// Until it lands, or falls so deep that it is put back on the road.
void World::Fly(int index, const Track::Ground& ground, bool gap, float dt) {
  Kart& kart = state.karts[index];
  const float gravity = Gravity();
  const V3 up = UpAt(kart);
  kart.up = Normal(Lerp(kart.up, up, Min(dt * (IsHeld(kart) ? kRightsHeld : kRights), 1)));
  kart.heading = Normal(Flat(kart.heading, kart.up), kart.heading);
  // A kart that falls below the road is not flying any more.
  if (float rise = Dot(kart.velocity, up), above = Max(kart.place.height, 0); rise > 0 || above > 0)
    kart.flight = Max(kart.flight, kart.airTime + (rise + std::sqrt(rise * rise + 2 * gravity * above)) / gravity);
  // A kart farther below the road than one step can fall has met the wall on the far side of a gap.
  bool isDown = !gap && kart.place.height <= 0 && Dot(kart.velocity, ground.up) <= kStillRises;
  bool slipsOff = Abs(Dot(kart.velocity, ground.forward)) < kComesOver &&
                  kart.place.height < Dot(kart.velocity, ground.up) * dt - kEdge;
  if (isDown && kart.place.height > -kMostBelow) {
    if (!slipsOff) Land(index);
  } else if (isDown || kart.place.height < -kLostBelow || kart.airTime > kLostAfter) {
    Respawn(index, desc.global.respawn_delay_time);
  }
}

// A pad boosts a kart once each time that it drives over it.
void World::MeetPad(int index) {
  Kart& kart = state.karts[index];
  const SurfaceRow& surface = SurfaceAt(kart);
  if (!kart.grounded || surface.nitro_time <= 0) return;
  bool isNew = kart.padPause <= 0;
  kart.padPause = kPadPause;
  if (!isNew) return;
  Push(index, NT_Normal, surface.nitro_time, surface.nitro_speed);
  if (surface.Type() != RzRoadMatType::JumpPad) return;
  Tell(index, VisNitroJump{TF_JPN_TYPE_2});
  Leap(index, kPadLeap);
}

void World::Land(int index) {
  Kart& kart = state.karts[index];
  Track::Ground ground = track.GroundAt(kart.place);
  V3 along = Flat(kart.velocity, ground.up);
  kart.grounded = true;
  kart.up = ground.up;
  kart.pos = ground.point;
  kart.speed = Length(along);
  kart.motion = Normal(along, ground.forward);
  kart.heading = Normal(Flat(kart.heading, kart.up), kart.motion);
  if (kart.airTime > kBoostedFlight && kart.trick > kBoostedTrick)
    Push(index, NT_Jump, kLandingBoost, Row(index).drift_nitro_speed);
  kart.airTime = kart.trick = kart.flight = 0;
}

void World::Put(int index, Place place) {
  Kart& kart = state.karts[index];
  Track::Ground ground = track.GroundAt(place);
  kart.place = place;
  kart.place.height = 0;
  kart.pos = ground.point;
  kart.up = ground.up;
  kart.heading = kart.motion = ground.forward;
}

void World::Respawn(int index, float delay) {
  Kart& kart = state.karts[index];
  if (kart.respawn > 0) return;
  if (kart.drift != 0) EndDrift(index, false);
  if (kart.item >= 0) kart.item = -1, kart.count = 0;
  kart.place = kart.safe;
  // Nobody can jump a gap from a standing start: a kart that fell into it goes on behind it, and not from its very
  // edge.
  const Road& road = track.roads[static_cast<size_t>(kart.place.road)];
  int at = road.Before(road.Before(kart.place.section));
  for (int step = 0; step < kGapAhead; ++step, at = road.Next(at))
    if ((road.sections[static_cast<size_t>(at)].flags & Section::Gap) &&
        !(road.sections[static_cast<size_t>(road.Next(at))].flags & Section::Gap))
      kart.place.section = static_cast<int16_t>(road.Next(road.Next(road.Next(at))));
  kart.place.offset = Clamp(kart.place.offset, -kNearMiddle, kNearMiddle);
  Put(index, kart.place);
  kart.speed = 0;
  kart.velocity = {};
  kart.grounded = true;
  kart.airTime = kart.stuck = kart.wrongWay = kart.wallTurn = 0;
  kart.respawn = Max(delay, kLeastRespawn);
  for (auto& push : kart.pushes) push.left = 0;
  Tell(index, VisRespawn{VisRespawn::Gone});
}

}  // namespace sim
